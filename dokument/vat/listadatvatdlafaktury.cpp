#include "dokument/vat.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/workingdays.hpp"
#include <algorithm>

namespace {
bool isForeign(text currency) { return !same(currency, GLO::WAL_BAZOWA); }

struct Moment {
    date day, rateDay;
    Decimal<6> rate;

    void takeRateOfDay(text currency)
    {
        if (!isForeign(currency) || day <= 0) return;
        const date working = lastWorkingDayBefore(day);
        const decimal listed = WAL_POBIERZPRZELICZNIK("", currency, working);
        if (listed <= 0) return;
        rateDay = working;
        rate = listed;
    }
};
struct TaxPoint {
    ref document;
    Text<30> number;
    Text<5> signature;
    date documentDay;
    Moment moment;
    bool changed = false, marked = false;
};

class MomentForm final : public WINDOWMANAGER {
public:
    // A correction is taxed at the rate of what it corrects, on whichever day.
    MomentForm(const Moment& present, text currency, bool keepsRate, bool ofMarked)
        : WINDOWMANAGER("ListaDatVATdlaFaktury_upd", "Ustaw moment obowiązku podatkowego"), moment(present), currency(currency),
          keepsRate(keepsRate)
    {
        Heading.caption = (isForeign(currency) ? "Waluta: " + this->currency : "Data VAT") + (ofMarked ? " (dla zaznaczonych)" : "");
        RateDay.Value.disabled = Rate.disabled = !isForeign(currency);
        layout(column(Heading, form(Day, RateDay, Rate), Buttons));
    }

    Moment moment;
private:
    void readRate()
    {
        if (!acceptingAll) moment.rate = WAL_POBIERZPRZELICZNIK("", currency, moment.rateDay);
    }

    void takeDay()
    {
        if (!acceptingAll && !keepsRate) moment.takeRateOfDay(currency);
    }

    byte check()
    {
        if (moment.day <= 0) return refuse("Data VAT musi być większa od zera!", Day.Value);
        if (!isForeign(currency)) return goOn;
        if (moment.rateDay <= 0) return refuse("Data kursu musi być większa od zera!", RateDay.Value);
        return moment.rate > 0 ? goOn : refuse("Kurs musi być większy od zera!", Rate);
    }

    const std::string currency;
    const bool keepsRate;
    Label Heading{*this, "", {.bold = true}};
    // The latest of these days becomes that of the sale.
    DateEntry Day{*this, "Data &VAT", moment.day, {.accepted = &MomentForm::takeDay, .column = DOKH.DATA_SPRZEDAZY}};
    DateEntry RateDay{*this, "&Data kursu", moment.rateDay, {.accepted = &MomentForm::readRate}};
    Entry Rate{*this, "&Kurs", moment.rate, {.picture = "@n14_`6"}};
    FormButtons Buttons{*this, &MomentForm::check, "&Zatwierdź"};
};

class TaxPoints final : public WINDOWMANAGER {
public:
    TaxPoints(const TaxedDocument& document, date& day)
        : WINDOWMANAGER("ListaDatVATdlaFaktury", "Moment obowiązku podatkowego VAT"), document(document), day(day),
          currency(CLIP(CLIP(document.currency).empty() ? text(GLO::WAL_BAZOWA) : text(document.currency)))
    {
        Heading.caption = isForeign(currency) ? "Określ daty i kurs waluty " + currency + " dla momentów podatkowych"
                                              : "Określ daty VAT dla momentów podatkowych";
        Change.disabled = Request == viewRecord;
        if (!isForeign(currency)) Change.column = DOKH.DATA_SPRZEDAZY;  // else there is a rate to change
        Buttons.Cancel.caption = "Za&mknij";
        Rows.chosen = &TaxPoints::change;
        Rows.clicked = [this](const Column& column) {
            if (column.field == current.marked) toggle();
        };
        Rows.onKey(Key::Space, &TaxPoints::toggle);
        Rows.Popup.add(
            "Zaznacz wszystko", [this] { markAll([](bool) { return true; }); }, "_zaznall");
        Rows.Popup.add(
            "Odznacz wszystko", [this] { markAll([](bool) { return false; }); }, "_odznall");
        Rows.Popup.add(
            "Odwróć zaznaczone", [this] { markAll([](bool marked) { return !marked; }); }, "_odznacz");
        onKey(Key::F5, &TaxPoints::load);
        layout(column(Heading, Rows, row(Change, Buttons)));
    }
private:
    void Ask() override { post(Handler(&TaxPoints::load)); }

    void load()
    {
        const auto found = tryRows<std::string, date, date, date, decimal, ref, bool, std::string>(
            "select NUMER, DATA, DATA_VAT, DATA_KURS_WAL_VAT, PRZELICZNIK_WAL_VAT, ID_DOK_MAGAZYNOWEGO, BYL_UPD, SYGNATURA"
            " from dbo.WU_Func_UstalMomentyVAT({},{},{},{},{},{},{},{},{},{})",
            GLO::ID_FIRMY, document.id, document.issued, document.arrived, document.signature, document.kind, currency, GLO::WAL_BAZOWA,
            day, document.received);
        if (found.failed) MSG_OSTRZEZENIE(FILEERRORMSG());
        points.clear();
        for (const auto& [number, documentDay, vatDay, rateDay, rate, id, changed, signature] : found)
            points.push_back({id, CLIP(number).empty() ? "<auto>" : number, signature, documentDay, {vatDay, rateDay, rate}, changed});
        for (TaxPoint& point : points)
            if (Request != viewRecord && point.moment.day < point.documentDay) offerDocumentDay(point);
        Rows.reload();
    }

    void offerDocumentDay(TaxPoint& point) const
    {
        if (!confirmed("Dla dokumentu " + (point.number == "<auto>" ? CLIP(point.signature) : "") + " " + CLIP(point.number)
                       + " wykryto datę VAT wcześniejszą niż data dokumentu.|Czy zmienić datę VAT na "
                       + format(toValue(point.documentDay), "@d17") + "?"))
            return;
        point.moment.day = point.documentDay;
        if (!keepsRate) point.moment.takeRateOfDay(currency);
        point.changed = true;
    }

    void toggle()
    {
        if (points.empty()) return;
        points[std::size_t(Rows.selectedRow())].marked = !current.marked;
        Rows.reload();
    }

    void markAll(bool (*mark)(bool))
    {
        for (TaxPoint& point : points) point.marked = mark(point.marked);
        Rows.reload();
    }

    void change()
    {
        if (!Change.usable() || points.empty()) return;
        const bool ofMarked = std::ranges::any_of(points, &TaxPoint::marked);
        MomentForm form(current.moment, currency, keepsRate, ofMarked);
        if (form.Run() != completed) return;
        for (TaxPoint& point : points) {
            if (ofMarked ? !point.marked : point.document != current.document) continue;
            point.moment = form.moment;
            point.changed = true;
        }
        Rows.reload();
    }

    void store()
    {
        date latest;
        for (const auto& point : points) {
            if (point.changed)
                runOrWarn("call HX_KopiaDataVAT_DokMag({},{},{},{},{},{})", document.id, point.document, point.moment.day,
                          point.moment.rateDay, point.moment.rate, currency);
            if (point.moment.day > latest) latest = point.moment.day;
        }
        if (latest) day = latest;
    }

    const TaxedDocument& document;
    date& day;
    const std::string currency;
    const bool keepsRate = one<bool>("select DOK_KOREKTY from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", document.id);
    std::vector<TaxPoint> points;
    TaxPoint current;
    Label Heading{*this, "", {.bold = true}};
    MemoryList Rows{*this,
                    points,
                    current,
                    {{"", current.marked, Column::iconOnly},
                     {"Numer", current.number, "", 20},
                     {"Sygn.", current.signature, "", 5},
                     {"Data", current.documentDay},
                     {"Data VAT", current.moment.day},
                     {.header = "Data kursu", .field = current.moment.rateDay, .forbidden = !isForeign(currency)},
                     {.header = "Kurs", .field = current.moment.rate, .picture = "@n12_`6", .forbidden = !isForeign(currency)}},
                    [this](Row& row) { row[current.marked].icon = current.marked ? "boxon" : "boxoff"; }};
    Button Change{*this, command::change, &TaxPoints::change};
    FormButtons Buttons{*this, &TaxPoints::store, "&Zatwierdź"};
};
}

byte LISTADATVATDLAFAKTURY(byte request, const TaxedDocument& document, date& day)
{
    GLOBALREQUEST = request == viewRecord ? viewRecord : 0;
    return TaxPoints(document, day).Run() == completed;
}
