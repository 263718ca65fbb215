// One correction of a warehouse document: every position before and after it. Positions change in their ordinary form.
#include "dokument/corrections/correctedpositions.hpp"
#include "dokument/corrections/windows.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/frame/unapproved.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

class WarehouseCorrection final : public WINDOWMANAGER {
public:
    explicit WarehouseCorrection(ref document) : WINDOWMANAGER("KorektaDokMag2_Upd", "Korekta dokumentu magazynowego"), id(document)
    {
        help("mag_dok_lis.htm");
        FirstField = &Positions.Rows;
        layout(
            column(formOf(2, Number, Day, Corrected, Contractor), form(Remarks), Positions.place(), row(Print, stretch(), Save, Cancel)));
    }
private:
    bool viewing() const { return Request == viewRecord; }
    bool isNew() const { return DOKMAG.FLAGA_STANU == int16(FormMode::create); }

    byte Init() override
    {
        if (!viewing() && !takeIntoEdit()) return notifyLevel;
        if (DOKMAG.read(id)) return refuse("Korekta nie istnieje. Mogła zostać usunięta przez innego użytkownika.");
        corrected = one<std::string>("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_DOK_KORYGOWANEGO);
        title = std::string(viewing() ? "Podgląd korekty" : isNew() ? "Nowa korekta" : "Zmiana korekty") + " dokumentu " + CLIP(corrected);
        atOpening = DOKMAG;
        if (!viewing()) readCreditLimit();
        return goOn;
    }

    bool takeIntoEdit()
    {
        if (Request == insertRecord) {
            id = tryOne<ref>("call HX_DodajKorekteDokMag({},{},{},{})", id, TODAY(), GLO::ID_UZYTKOWNIKA, GLO::ID_PRACOWNIKA)
                     .value_or(ref());
            return editing = id || !refuse(FILEERRORMSG());
        }
        // What was entered before the program closed is as unsaved as what is entered now.
        positionsChanged = one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={} and SEMAFOR>0", id);
        forgetUnapproved(Unapproved::warehouseCorrection, id);
        return editing = runOrWarn("call HX_PoprawKorekteDokMag({},{})", id, GLO::ID_UZYTKOWNIKA);
    }

    void readCreditLimit()
    {
        if (DOKMAG.ROZCHOD)
            KontrolaLimituKupieckiego(DOKMAG.ID_KONTRAHENTA, LimitObject::warehouseDocument, DOKMAG.DATA, DocumentFamily::warehouse, 0, 0,
                                      true, Positions.limitLifted);
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Number.readOnly = Number.skipped =
            viewing() || Numbering::read(Numbering::Of::warehouseDocument, DOKMAG.ID_TYPU, DOKMAG.ID_MAGAZYNU).automatic();
        Day.Value.disabled = viewing();
        Save.hidden = viewing();
        Print.hidden = !viewing();
        if (viewing()) Cancel.caption = "&Zamknij";
        Positions.show({viewing(), DOKMAG.ROZCHOD == 1, DOKMAG.BRUTTO_NETTO == "Brutto", maySeePrices(DOKMAG)});
        sum();
    }

    void sum()
    {
        for (const auto& sums :
             rows<decimal, decimal>("call QZ_SumujDokumentMagazynowy({},{},1,{})", id, DOKMAG.RODZAJ_DOKUMENTU, DOKMAG.BRUTTO_NETTO))
            std::tie(Positions.net, Positions.gross) = sums;
    }

    void positionStored()
    {
        positionsChanged = true;
        sum();
    }

    void save()
    {
        if (acceptAll()
            || !runOrWarn("call HX_ZatwierdzKorekteDokMag({},{},{},{},{})", id, DOKMAG.DATA, CLIP(DOKMAG.NUMER), CLIP(DOKMAG.UWAGI),
                          GLO::ID_UZYTKOWNIKA))
            return;
        editing = false;
        DOKMAG.read(id);
        if (confirmed("Czy wydrukować korektę " + CLIP(DOKMAG.NUMER) + "?")) print();
        finish(completed);
    }

    void print() { WYBIERZ_RAPORT("QZ_" + CLIP(DOKMAG.RODZAJ_DOKUMENTU) + "k_Dom", "", id); }

    byte TakeCloseEvent() override
    {
        if (!editing) return goOn;
        Update();
        if (!positionsChanged && DOKMAG.NUMER == atOpening.NUMER && DOKMAG.DATA == atOpening.DATA && DOKMAG.UWAGI == atOpening.UWAGI)
            return goOn;
        return givesUpChanges(*this, Save, "Wartości korekty uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?") ? goOn : notifyLevel;
    }

    byte Kill() override
    {
        if (editing) runOrWarn("call HX_AnulujKorekteDokMag({},{})", id, GLO::ID_UZYTKOWNIKA);
        return WINDOWMANAGER::Kill();
    }

    ref id;
    DokumentMagazynowy atOpening;
    bool editing = false, positionsChanged = false;
    Text<30> corrected;

    Entry Number{*this, "&Numer", DOKMAG.NUMER, {.bold = true, .width = 20}};
    DateEntry Day{*this, "&Data", DOKMAG.DATA, {.required = true}};
    Entry Corrected{*this, "Korekta do", corrected, {.readOnly = true, .skipped = true, .width = 20}};
    Entry Contractor{*this, "Kontrahent", DOKMAG.KONTRAHENT, {.readOnly = true, .skipped = true, .width = 40}};
    Memo Remarks{*this, "&Uwagi/podstawa korekty", DOKMAG.UWAGI, {.lines = 2}};
    CorrectedPositions Positions{*this, DocumentFamily::warehouse, POZKOR.ID_DOK_MAGAZYNOWEGO, id, [this] { positionStored(); }};
    Button Print{*this, command::print, &WarehouseCorrection::print};
    Button Save{*this, command::save, &WarehouseCorrection::save};
    Button Cancel{*this, command::cancel, &WarehouseCorrection::cancels};
};

}

void KOREKTADOKMAG2_UPD(byte request, ref document)
{
    GLOBALREQUEST = request;
    WarehouseCorrection{document}.Run();
}
