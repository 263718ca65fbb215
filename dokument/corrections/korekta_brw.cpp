// The corrections of one commercial document, oldest first. Only the last can be changed or deleted.
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/corrections/listparts.hpp"
#include "dokument/corrections/windows.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/figures.hpp"
#include "dokument/payments.hpp"
#include "dokument/vat.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include <utility>

namespace {

class CommercialCorrections final : public WINDOWMANAGER {
public:
    CommercialCorrections() : WINDOWMANAGER("Korekta_Brw", "")
    {
        help("han_dok.htm");
        Corrections.emptyText = "Dokument nie ma korekt";
        Buttons.View.hidden = false;
        Buttons.needRows({&Print, &MarkChain, &Vat});
        Corrections.Popup.add(Print);
        Corrections.Popup.add(MarkChain);
        layout(column(Original, Corrections, row(MarkChain, Outside, stretch(), Vat, Print), Buttons));
    }
    bool marked = false;  // the document and all its corrections
private:
    void Reset() override
    {
        title = "Korekty dokumentu " + CLIP(original.NUMER);
        Vat.hidden = original.TYP_DOKUMENTU != "z";
    }

    void fill(Row& row)
    {
        net = KOR.DOK_WAL ? +KOR.WARTOSC_NETTO_WAL : +KOR.WARTOSC_NETTO;
        gross = KOR.DOK_WAL ? +KOR.WARTOSC_BRUTTO_WAL : +KOR.WARTOSC_BRUTTO;
        currency = KOR.DOK_WAL ? CLIP(KOR.SYM_WAL) : CLIP(GLO::WAL_BAZOWA);
        state = showHolding(row, KOR.SEMAFOR != 0);
    }

    void runRequest()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        if (request == insertRecord) return add();
        if (DOKH.read(KOR.ID_DOKUMENTU_HANDLOWEGO))
            return MSG_OSTRZEZENIE("Korekta nie istnieje. Mogła zostać usunięta przez innego użytkownika.");
        if (request == viewRecord ? !mayView() : !isLast()) return;
        if (request == deleteRecord) return remove();
        if (request == viewRecord || KontrolaEdycjiDokHandl()) KOREKTA_UPD(request);
    }

    void add()
    {
        if (!original.ID_DOKUMENTU_HANDLOWEGO) return correctOutsider();
        const auto type = one<ref>("select dbo.HX_Func_PodajTypKorekty({})", original.ID_TYPU);
        if (!mayOrWarned("DDokHandl", "Brak uprawnień na dodawanie dokumentów handlowych!", original.ID_MAGAZYNU, type)) return;
        DOKH = original;
        KOREKTA_UPD(insertRecord);
        if (GLOBALRESPONSE == completed) KOR.read(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    }

    void remove()
    {
        const std::string money = moneyThatStays(DOKH.ID_DOKUMENTU_HANDLOWEGO);
        if (KontrolaUsuwaniaDokHandl(true) && confirmed("Czy usunąć korektę " + CLIP(KOR.NUMER) + "?" + (money.empty() ? "" : "|" + money))
            && runOrWarn("call HX_UsunKorekteDokHandl({},{})", DOKH.ID_DOKUMENTU_HANDLOWEGO, GLO::ID_UZYTKOWNIKA))
            GLOBALRESPONSE = completed;
    }

    bool isLast() { return DOKH.ID_OST_KOREKTY == DOKH.ID_DOKUMENTU_HANDLOWEGO || !refuse(notLastCorrection); }
    bool mayView() { return maySee(DOKH) || !refuse(withMissingRight("Brak uprawnień na podgląd dokumentów handlowych!", "ODokHandl")); }

    // A document that was issued before this program is entered first; the list then shows its corrections.
    void correctOutsider()
    {
        if (!mayOrWarned("DDokHandl", "Brak uprawnień na dodawanie dokumentów handlowych!", GLO::ID_MAGAZYNU)
            || !confirmed(
                "Najpierw wprowadź korygowany dokument. Nie trafi on do rejestru VAT ani do rozrachunków.|"
                "Ani on, ani jego korekta nie zmienią stanu magazynu: zwrócony towar przyjmij osobnym dokumentem.|Czy kontynuować?"))
            return;
        GLOBALREQUEST = insertRecord;
        DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::unregistered);
        if (GLOBALRESPONSE != completed || DOKH.read(DOKH.ID_DOKUMENTU_HANDLOWEGO)) return;
        original = DOKH;
        add();
        Corrections.reload();
    }

    void print() { WYBIERZ_RAPORT(ownOrPlainReportOf(KOR), "", Corrections.id()); }

    void showVat()
    {
        if (DOKH.read(Corrections.id()) || !mayView()) return;
        if (!maySeePrices(DOKH)) return MSG_OSTRZEZENIE(withMissingRight("Brak uprawnień na oglądanie cen zakupu!", "ArtykCenOZ"));
        GLOBALREQUEST = viewRecord;
        KONTROLAVATZPZ(DOKH.ID_DOKUMENTU_HANDLOWEGO);
    }

    void markChain()
    {
        ZaznaczDokumentyOryginalu(MarkKind::commercialDocuments, WarehouseOrCommercial::commercial, original.ID_DOKUMENTU_HANDLOWEGO);
        marked = true;
        closes();
    }

    DokumentHandlowyV original = DOKH;
    Decimal<2> net, gross;
    std::string currency, state;

    CorrectedDocument Original{*this, original.NUMER, original.DATA_WYSTAWIENIA, original.KONTRAHENT};
    Browse Corrections{*this,
                       KOR,
                       {{"Numer", KOR.NUMER, "", 18},
                        {"Data", KOR.DATA_WYSTAWIENIA},
                        {"Wartość netto", net, amountPicture},
                        {"Wartość brutto", gross, amountPicture},
                        {"Wal.", currency, "", 4},
                        {"Stan", state, "", 9},
                        {"Uwagi/podstawa korekty", KOR.UWAGI, "", 30}},
                       {.sorts = {{"", {KOR.DATA_WYSTAWIENIA}, Locator::None}},
                        .range = {{KOR.ID_DOK_ORYGINALNEGO, original.ID_DOKUMENTU_HANDLOWEGO}},
                        .filter = "A.DOK_KOREKTY=1",
                        .row = &CommercialCorrections::fill,
                        .form = {askedByWindow, &CommercialCorrections::runRequest}}};
    Button MarkChain{*this, "Z&aznacz dokument i jego korekty", &CommercialCorrections::markChain, {.icon = "_zaznall"}};
    Button Outside{*this, "Korekta dokumentu &spoza programu", &CommercialCorrections::correctOutsider, {.icon = "korekta2"}};
    Button Vat{*this, "Kwoty &VAT", &CommercialCorrections::showVat, {.icon = "suma"}};
    Button Print{*this, command::print, &CommercialCorrections::print};
    ListButtons Buttons{*this, Corrections};
};

}

bool KOREKTA_BRW()
{
    GLOBALREQUEST = 0;
    CommercialCorrections window;
    window.Run();
    return window.marked;
}
