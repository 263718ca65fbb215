#include "dokument/order_form/pozycja_zamowienia_upd/entry.hpp"
#include "dokument/frame/positionoffer.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/form.hpp"
#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/services/subjects.hpp"

namespace order_form {
namespace {
using By = PositionRequest::By;

PositionOutcome turnedDown(text why)
{
    MSG_OSTRZEZENIE(why);
    return {};
}

PositionOutcome remove(ref position)
{
    const std::string article = subjectsOf("POZYCJA_ZAMOWIENIA_V", sqlText("ID_POZYCJI_ZAMOWIENIA={}", position));
    if (!surely("Czy na pewno chcesz usunąć pozycję zamówienia?|" + article)) return {.position = position};
    return {.done = runOrWarn("call WU_UsunPozycjeZamowienia({})", position), .position = position};
}

// Some may have been added also when the run was stopped or a row refused.
PositionOutcome addMarked()
{
    const auto newest = [] {
        return one<ref>("select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", orderId());
    };
    const ref before = newest();
    if (!runOrWarn("call HX_ZaznaczPrzepiszIlosc({},{},{})", GLO::ID_UZYTKOWNIKA, MarkKind::articles, MarkKind::articleQuantities))
        return {};
    EXECSQLWINASK(
        sqlText("call WU_DodajAsortymentNaZam({},{},#1#,{},{},#2#)", orderId(), GLO::ID_UZYTKOWNIKA, ZAM.AUTO_REZERWACJA, ZAM.DATA),
        "Dodawanie pozycji zamówienia na podstawie zaznaczonych artykułów ...", "Artykuł #3#",
        sqlText("select z.ID, isnull(z.ILOSC,0), rtrim(a.NAZWA) || ' (' || rtrim(a.INDEKS_KATALOGOWY) || ') ' from ZAZNACZONE z"
                " join ARTYKUL a on a.ID_ARTYKULU = z.ID where z.UZYCIE={} and isnull(z.ILOSC,1) > 0 and z.ID_SESJI={}"
                " order by z.ID_AUTO",
                MarkKind::articles, GLO::ID_UZYTKOWNIKA),
        "dodawanie pozycji zamówienia na podstawie zaznaczonych artykułów");
    const ref after = newest();
    return {.done = after != before, .position = after};
}

std::optional<Chosen> chooseFromList()
{
    GLO::KONTEKST_ARTYKULU = fromCustomer() ? "Rozchód" : "Przychód";
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.ID = ZAM.ID_KONTRAHENTA;
    CallingDocument document;
    document.ID_DOKUMENTU = orderId();
    document.ID_TYPU = orderType();
    document.RODZAJ = "ZAM";
    document.SYGNATURA = fromCustomer() ? "ZO" : "ZD";
    document.UZYCIE = MarkKind::orders;
    if (fromCustomer() && (ZAM.TRYBREJESTRACJI == Zamowienie::mainRegister || inBuffer())) document.deliveriesOf = TODAY();
    return chooseArticle(document);
}

class Entrance {
public:
    Entrance(const PositionRequest& asked, std::vector<std::string> scanSlots, byte& limitLifted)
        : asked(asked), scanSlots(std::move(scanSlots)), limitLifted(limitLifted)
    {}

    PositionOutcome run()
    {
        const MarkSet articles(MarkKind::articles), quantities(MarkKind::articleQuantities);
        if (asked.request == deleteRecord) return remove(asked.position);
        if (asked.by == By::row || asked.by == By::step) return change(asked.position);
        if (asked.by == By::scanner) return scanned() ? takeArticle() : PositionOutcome{};
        scan.chosen = asked.chosen;
        if (asked.by == By::articleList) {
            const auto picked = chooseFromList();
            if (!picked) return {};
            if (picked->marked) return addMarked();
            if (!picked->article) return {.done = true};  // the list has put cartons on the order
            scan.chosen = *picked;
        }
        weighLabel(scan.chosen, isGross(), fromCustomer());
        scan.storageUnits = portionOf(scan.chosen, fromCustomer() ? TradeSide::sale : TradeSide::purchase).storageUnits;
        return takeArticle();
    }
private:
    // True: the article is in ART.
    bool scanned()
    {
        const bool byHand = code.empty();
        bool confirmed = !byHand || OKNOKODUKRESKOWEGO(code, 1) == 1;
        if (confirmed) lookUp();
        if (!byHand && unknown()) {
            confirmed = OKNOKODUKRESKOWEGO(code, 0) == 1;
            if (confirmed) lookUp();
        }
        tellScanSlots(confirmed);
        if (confirmed && unknown()) MSG_OSTRZEZENIE("Artykuł o wprowadzonym kodzie kreskowym " + code + " nie został znaleziony!");
        return confirmed && (scan.result == ScanResult::position || scan.result == ScanResult::article);
    }

    bool unknown() const { return scan.result == ScanResult::failed || scan.result == ScanResult::unknown; }
    void lookUp() { scan = ODBIERZKODKRESKOWY(ScanContext::order, code); }

    void tellScanSlots(bool confirmed)
    {
        constexpr text modes[] = {"dodawanie", "usuwanie", "szukanie", "nadpisanie", "nadpisanie"};
        std::string lentCode;  // the slots may write these two, but the code has been looked up already
        decimal lentQuantity = 0;
        const auto publish = [&](SlotVariables& slot) {
            publishOrderOfPosition(slot, asked.request);
            slot.give("$CzyKodKreskowyOK", "tinyint", confirmed);
            slot.share("$Kod_Kreskowy", "varchar(50)", lentCode = code);
            slot.share("$KodKreskowyIlosc", "numeric(14,4)", lentQuantity = quantityForSlots());
            slot.give("$TrybCzytnika", "varchar(10)", modes[int(asked.reader)]);
        };
        Window unseen{"pozycja_zamowienia_upd", ""};  // slots belong to a window
        Hooks slots{unseen, "XGZO", MarkKind::orderPositions, publish};
        for (text slot : scanSlots) slots.runSlot(slot, scan.position, orderId());
    }

    // In the unit of the position that it would change.
    decimal quantityForSlots() const
    {
        const bool changes = scan.result == ScanResult::position && asked.reader != ReaderMode::addsNew;
        return changes ? toPlaces(scan.storageUnits / POZZ.PRZELICZNIK, 4) : scan.chosen.quantity.amount();
    }

    PositionOutcome takeArticle()
    {
        constexpr byte editionWithoutRepeats = 1;
        if (ART.read(scan.chosen.article)) return {};
        if (ART.MARZOWY) return turnedDown("Artykułów podlegających VAT marża nie można wprowadzać na zamówienie!");
        const bool byScanner = asked.by == By::scanner;
        const auto present = byScanner ? std::optional(takesAnew(asked.reader, scan) ? ref() : scan.position) : presentPosition();
        if (!present) return turnedDown(FILEERRORMSG());
        if (!*present && byScanner && asked.reader != ReaderMode::adds && asked.reader != ReaderMode::addsNew)
            return turnedDown("Nie znaleziono pozycji zamówienia o kodzie kreskowym " + code + "!");
        if (!*present) return add();
        if (byScanner && asked.reader == ReaderMode::searches) return {.position = *present};
        if (GLO::WARIANTDEDYKOWANY == editionWithoutRepeats)
            return turnedDown(
                "Asortyment występuje już na zamówieniu!|Proszę zmodyfikować istniejącą pozycję zamówienia o odpowiednią ilość.");
        const auto repeated = byScanner ? RepeatedArticle::change : askAboutRepeated("Towar/Usługa występuje już na zamówieniu.|Dodać?");
        if (repeated == RepeatedArticle::leave) return {};
        return repeated == RepeatedArticle::add ? add() : change(*present);
    }

    static std::optional<ref> presentPosition()
    {
        return tryOne<ref>("select min(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA"
                           " where ID_ZAMOWIENIA={} and ID_ARTYKULU={} and ZAMOWIONO > 0",
                           orderId(), ART.ID_ARTYKULU);
    }

    // Who picks the article from its list has seen its warning there.
    PositionOutcome add()
    {
        const bool warns = asked.by != By::articleList && ART.POKAZUJ_OSTRZEZENIE && !ART.OSTRZEZENIE.blank();
        if (warns && OSTRZEZENIE(1, ART.ID_ARTYKULU) == 0) return {};
        return open(Draft::proposed(scan.chosen));
    }

    PositionOutcome change(ref position)
    {
        if (POZZ.read(position)) return {};
        if (asked.by != By::row && POZZ.ZAMOWIONO == POZZ.ZREALIZOWANO && !mayChangeRealized()) return {.position = position};
        Draft draft = Draft::stored();
        draft.chosen = scan.chosen;
        if (scan.chosen.delivery && !withoutWindow()) POZZ.ID_POZ_DOSTAWY = scan.chosen.delivery;
        if (withoutWindow()) draft.orderInstead(steppedQuantity());
        return POZZ.ZAMOWIONO == 0 ? remove(position) : open(std::move(draft));
    }

    decimal steppedQuantity() const
    {
        if (asked.by == By::step) return POZZ.ZAMOWIONO + asked.step * POZZ.PRZELICZNIK;
        if (asked.reader == ReaderMode::overwrites) return scan.storageUnits;
        return POZZ.ZAMOWIONO + (asked.reader == ReaderMode::subtracts ? -scan.storageUnits : scan.storageUnits);
    }

    // The code of goods that are measured tells no quantity: the window asks for it.
    bool withoutWindow() const
    {
        return asked.by == By::scanner ? scan.chosen.quantity.known() : asked.by == By::quickCode || asked.by == By::step;
    }

    PositionOutcome open(Draft draft)
    {
        GLOBALREQUEST = draft.adding() ? insertRecord : changeRecord;
        const bool done = PositionForm{std::move(draft), {withoutWindow(), asked.by == By::scanner}, limitLifted}.Run() == completed;
        return {done, done && asked.by == By::articleList, POZZ.ID_POZYCJI_ZAMOWIENIA};
    }

    const PositionRequest& asked;
    const std::vector<std::string> scanSlots;
    byte& limitLifted;
    std::string code = CLIP(asked.code);
    ScannedCode scan;  // or what was chosen otherwise
};

}

PositionOutcome pozycja_zamowienia_upd(const PositionRequest& asked, std::vector<std::string> scanSlots, byte& limitLifted)
{
    return Entrance{asked, std::move(scanSlots), limitLifted}.run();
}

}
