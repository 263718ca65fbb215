// The form of a position of returnable packaging: what was issued less what came back gives its direction and quantity.
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"
#include <utility>

namespace {
using namespace position_calls;

struct Call {
    FormMode mode;
    Text<3> currency;
    decimal rate;
    ArticleSource source;
    decimal quantity;
    PackagingDirection direction;
    ref delivery;
};

bool agreed(text question, text icon)
{
    return MESSAGE(question, "TORVAN: Pytanie", icon, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES;
}

class PackagingForm final : public WINDOWMANAGER {
public:
    explicit PackagingForm(const Call& given) : WINDOWMANAGER("Pozycja_Dokumentu_Magazynowego_Op", "Edycja pozycji dokumentu"), call(given)
    {
        if (Request == byte(FormMode::view)) Request = viewRecord;
        if (Request == insertRecord) title = "Dodawanie pozycji dokumentu";
        if (Request == viewRecord) title = "Podgląd pozycji dokumentu";
        help("mag_dok_lis.htm");
        refusesScans("Trwa edycja pozycji.");
        layout(column(form(Index, Name, Available), group("Opakowania", form(Issued, Received, Unit)), Buttons));
    }
private:
    byte Init() override
    {
        if (Request == deleteRecord) return endWith(remove());
        prepare();
        if (Request == changeRecord && call.source == ArticleSource::retailQuantity) return endWith(takeCorrection() && change(""));
        if (Request == insertRecord && call.source == ArticleSource::buffer && POZDMAG.ILOSC > 0 && add(false)) return endWith(true);
        if (Request == insertRecord && returning && POZDMAG.ILOSC == 0) received = 1;
        compute();
        return goOn;
    }

    byte endWith(bool done)
    {
        Response = done ? completed : cancelled;
        return notifyLevel;
    }

    void prepare()
    {
        if (Request != insertRecord) ART.read(POZDMAG.ID_ARTYKULU);
        if (POZDMAG.PRZELICZNIK == 0) POZDMAG.PRZELICZNIK = 1;
        const decimal factor = POZDMAG.PRZELICZNIK;
        Issued.picture = Received.picture = pictureOfUnits(!readUnit(0, POZDMAG.JEDNOSTKA) || JED.PODZIELNA == 1);
        if (Request != insertRecord) {
            issued = POZDMAG.OPAKOWANIA_WYDANO / factor;
            received = POZDMAG.OPAKOWANIA_PRZYJETO / factor;
        } else if (call.direction != PackagingDirection::none)
            (call.direction == PackagingDirection::issued ? issued : received) = call.quantity;
        if (call.currency.blank()) price = documentIsGross() ? POZDMAG.CENA_BRUTTO : POZDMAG.CENA_NETTO;
        else price = documentIsGross() ? POZDMAG.CENA_BRUTTO_WAL : POZDMAG.CENA_NETTO_WAL;
        available = availableQuantity();
        compute();
    }

    // A retail correction lowers the balance to the given quantity, and never to nothing.
    bool takeCorrection()
    {
        if (call.direction != PackagingDirection::issued && call.direction != PackagingDirection::received) return true;
        Decimal<4>& larger = call.direction == PackagingDirection::issued ? issued : received;
        const decimal smaller = call.direction == PackagingDirection::issued ? received : issued;
        if (call.quantity <= 0 || call.quantity >= larger - smaller) return false;
        larger = call.quantity + smaller;
        compute();
        return true;
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Issued.disabled = documentIs("MP") || returning;
        Received.disabled = documentIs("MW");
    }

    void compute()
    {
        auto& p = POZDMAG;
        p.OPAKOWANIA_WYDANO = issued * p.PRZELICZNIK;
        p.OPAKOWANIA_PRZYJETO = received * p.PRZELICZNIK;
        p.ILOSC = std::fabs(issued - received) * p.PRZELICZNIK;
        p.RODZAJ_POZYCJI = issued > received ? "R" : "P";
        const decimal net = documentIsGross() ? OBLICZNETTO(price, p.KOD_VAT, grosz) : +price;
        const decimal gross = documentIsGross() ? +price : OBLICZBRUTTO(price, p.KOD_VAT, grosz);
        const bool foreign = !call.currency.blank();
        p.CENA_NETTO_WAL = foreign ? net : 0;
        p.CENA_BRUTTO_WAL = foreign ? gross : 0;
        p.CENA_NETTO = ROUND(net * (foreign ? call.rate : 1), grosz);
        p.CENA_BRUTTO = ROUND(gross * (foreign ? call.rate : 1), grosz);
    }

    // Only one of the article's own; the price follows its factor.
    byte takeUnit()
    {
        if (acceptingAll) return goOn;
        if (!readTypedUnit(POZDMAG.JEDNOSTKA)) {
            const std::string typed = CLIP(POZDMAG.JEDNOSTKA);
            Unit.revert();
            return refuse("Artykuł nie ma jednostki miary " + typed + "!", Unit);
        }
        price *= JED.PRZELICZNIK / POZDMAG.PRZELICZNIK;
        POZDMAG.JEDNOSTKA = JED.SKROT;
        POZDMAG.PRZELICZNIK = decimal(JED.PRZELICZNIK);
        Issued.picture = Received.picture = pictureOfUnits(JED.PODZIELNA == 1);
        compute();
        return goOn;
    }

    Entry& firstQuantity() { return Issued.disabled ? Received : Issued; }

    byte check()
    {
        if (issued == 0 && received == 0) return refuse("Ilości wydano i przyjęto nie mogą być zerowe!", firstQuantity());
        if (issued == received) return refuse("Ilości wydano i przyjęto nie mogą być równe!", firstQuantity());
        if (issued < 0) return refuse("Wartość nie moży być ujemna!", Issued);
        if (received < 0) return refuse("Wartość nie moży być ujemna!.", Received);
        if (Request == changeRecord && POZDMAG.RODZAJ_POZYCJI != previousDirection)
            return refuse("Zmiana kierunku pozycji jest niemożliwa!|Proszę usunąć błędną pozycję i wprowadzić ją ponownie.",
                          firstQuantity());
        const std::string question = stockLimitQuestion(POZDMAG.JEDNOSTKA, POZDMAG.PRZELICZNIK);
        return question.empty() || agreed(question, ICON::QUESTION) ? goOn : notifyLevel;
    }

    byte TakeCompleted() override
    {
        return (Request == insertRecord ? add(true) : change("Upd")) ? WINDOWMANAGER::TakeCompleted() : notifyLevel;
    }

    bool add(bool typed) { return answered(storeNew(typed, 0, call.delivery)); }

    bool change(text action)
    {
        if ((isReceipt() || POZDMAG.RODZAJ_ARTYKULU == "U") && POZDMAG.ILOSC < disposedQuantity())
            return !refuse("Nie możesz zmodyfikować pozycji do takiej ilość, ponieważ towar został już częściowo rozdysponowany!",
                           firstQuantity());
        return answered(storeChange(action, Request == deleteRecord ? 0 : previousQuantity));
    }

    bool answered(bool stored)
    {
        if (stored) {
            POZDMAG.read(POZDMAG.ID_POZ_DOK_MAG);
            return true;
        }
        refuse(FILEERRORMSG(), firstQuantity());
        ART.read(POZDMAG.ID_ARTYKULU);
        available = availableQuantity();
        return false;
    }

    bool remove()
    {
        if (call.source != ArticleSource::buffer && !agreed("Czy usunąć zaznaczony rekord?|" + subjectOf(ART), ICON::WARNING)) return false;
        if (call.mode == FormMode::change && (isReceipt() || POZDMAG.RODZAJ_ARTYKULU != "U")) {
            POZDMAG.ILOSC = 0;
            return change("Del");
        }
        if ((documentIs("PZ") || documentIs("MP")) && disposedQuantity() > 0)
            return !refuse("Nie można usunąć pozycji ponieważ, towar został z niej rozdysponowany lub zarezerowowany!");
        return cancelStored() || !refuse(FILEERRORMSG());
    }

    const Call call;
    const bool returning = std::exchange(GLO::KONTEKST, "") == "Zwrot";
    const Text<1> previousDirection = POZDMAG.RODZAJ_POZYCJI;
    const decimal previousQuantity = POZDMAG.ILOSC;
    Decimal<4> issued, received, available, price;

    static constexpr int quantityWidth = 14;
    Entry Name{*this, "Nazwa artykułu", ART.NAZWA, {.bold = true, .readOnly = true}};
    Entry Index{*this, "Indeks katalog.", ART.INDEKS_KATALOGOWY, {.readOnly = true}};
    Entry Available{*this, "Ilość dostępna", available, {.picture = "@n-16_`4", .readOnly = true, .width = quantityWidth}};
    Entry Issued{*this, "&Wydano", issued, {.accepted = &PackagingForm::compute, .bold = true, .width = quantityWidth}};
    Entry Received{*this, "&Przyjęto", received, {.accepted = &PackagingForm::compute, .bold = true, .width = quantityWidth}};
    Entry Unit{
        *this, "&Jednostka miary", POZDMAG.JEDNOSTKA, {.accepted = &PackagingForm::takeUnit, .skipped = true, .width = quantityWidth}};
    FormButtons Buttons{*this, &PackagingForm::check, "Zatwierdź"};
};

}

void POZYCJA_DOKUMENTU_MAGAZYNOWEGO_OP(FormMode mode, ref, text currency, decimal rate, ArticleSource source, decimal quantity,
                                       PackagingDirection direction, ref delivery)
{
    PackagingForm({mode, currency, rate, source, quantity, direction, delivery}).Run();
}
