// The corrections of one warehouse document, oldest first. Only the last can be changed or deleted.
#include "dokument/corrections/listparts.hpp"
#include "dokument/corrections/windows.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/figures.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include <utility>

namespace {

class WarehouseCorrections final : public WINDOWMANAGER {
public:
    WarehouseCorrections() : WINDOWMANAGER("KorektaDokMag_Brw", "Korekty dokumentu " + CLIP(DOKMAG.NUMER))
    {
        help("mag_dok_lis.htm");
        Corrections.emptyText = "Dokument nie ma korekt";
        Buttons.View.hidden = false;
        Buttons.needRows({&Print, &MarkChain});
        Corrections.Popup.add(Print);
        Corrections.Popup.add(MarkChain);
        layout(column(Original, Corrections, row(MarkChain, stretch(), Print), Buttons));
    }
    bool marked = false;  // the document and all its corrections
private:
    void fill(Row& row) { state = showHolding(row, KORDM.SEMAFOR != 0); }

    void runRequest()
    {
        const byte request = std::exchange(GLOBALREQUEST, 0);
        if (request == insertRecord) return add();
        DOKMAG = KORDM;
        if (request == viewRecord ? !mayView() : !isLast()) return;
        if (request == deleteRecord) return remove();
        if (request == viewRecord || KontrolaEdycjiDokMag()) KOREKTADOKMAG2_UPD(request, KORDM.ID_DOK_MAGAZYNOWEGO);
    }

    void add()
    {
        if (!mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów magazynowych!", original.ID_MAGAZYNU, original.ID_TYPU)) return;
        KOREKTADOKMAG2_UPD(insertRecord, original.ID_DOK_MAGAZYNOWEGO);
        if (GLOBALRESPONSE == completed) KORDM.read(DOKMAG.ID_DOK_MAGAZYNOWEGO);
    }

    void remove()
    {
        if (KontrolaUsuwaniaDokMag() && confirmed("Czy usunąć korektę " + CLIP(KORDM.NUMER) + "?")
            && runOrWarn("call HX_UsunKorekteDokMag({},{})", DOKMAG.ID_DOK_MAGAZYNOWEGO, GLO::ID_UZYTKOWNIKA))
            GLOBALRESPONSE = completed;
    }

    bool isLast() { return !isCorrected(KORDM) || !refuse(notLastCorrection); }
    bool mayView() { return maySee(KORDM) || !refuse(withMissingRight("Brak uprawnień na oglądanie dokumentów magazynowych!", "ODokMag")); }

    void print() { WYBIERZ_RAPORT("QZ_" + CLIP(original.RODZAJ_DOKUMENTU) + "k", "", Corrections.id()); }

    void markChain()
    {
        ZaznaczDokumentyOryginalu(MarkKind::warehouseDocuments, WarehouseOrCommercial::warehouse, original.ID_DOK_MAGAZYNOWEGO);
        marked = true;
        closes();
    }

    DokumentMagazynowy original = DOKMAG;
    std::string state;

    CorrectedDocument Original{*this, original.NUMER, original.DATA, original.KONTRAHENT};
    Browse Corrections{*this,
                       KORDM,
                       {{"Numer", KORDM.NUMER, "", 18},
                        {"Data", KORDM.DATA},
                        {"Wartość netto", KORDM.WARTOSC_NETTO, amountPicture},
                        {"Wartość brutto", KORDM.WARTOSC_BRUTTO, amountPicture},
                        {"Stan", state, "", 9},
                        {"Uwagi/podstawa korekty", KORDM.UWAGI, "", 34}},
                       {.sorts = {{"", {KORDM.DATA}, Locator::None}},
                        .range = {{KORDM.ID_DOK_ORYGINALNEGO, original.ID_DOK_MAGAZYNOWEGO}},
                        .filter = "A.DOK_KOREKTY=1",
                        .row = &WarehouseCorrections::fill,
                        .form = {askedByWindow, &WarehouseCorrections::runRequest}}};
    Button MarkChain{*this, "Z&aznacz dokument i jego korekty", &WarehouseCorrections::markChain, {.icon = "_zaznall"}};
    Button Print{*this, command::print, &WarehouseCorrections::print};
    ListButtons Buttons{*this, Corrections};
};

}

bool KOREKTADOKMAG_BRW()
{
    WarehouseCorrections window;
    window.Run();
    return window.marked;
}
