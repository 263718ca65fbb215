// One correction of a warehouse document: every position before and after it. Positions change in their ordinary form.
#include "dokument/corrections/windows.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/services/vestran/amounts.hpp"
#include "platform/services/vestran/documentrights.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/halveto/printouts.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"
#include "platform/values/positionvalue.hpp"

namespace {

constexpr auto amount = "@n-14_`2", quantity = "@n-12_`4";
constexpr int16 unapprovedKind = 11;  // in DOKNIEZATWQ
constexpr int16 beingAdded = 1;       // FLAGA_STANU

// A position in its own unit and on the document's basis, after discounts.
struct Side {
    Side() = default;
    explicit Side(const PozycjaDokumentuMagazynowego& p)
    {
        const PositionValue worth(p, DOKMAG.BRUTTO_NETTO == "Brutto" ? p.CENA_BRUTTO : p.CENA_NETTO);
        const bool against = p.RODZAJ_POZYCJI == (DOKMAG.ROZCHOD ? "P" : "R");
        quantity = worth.quantity;
        price = worth.price;
        value = against ? -worth.value : worth.value;
    }
    Decimal<4> quantity;
    Decimal<2> price, value;
};

class Korekta final : public WINDOWMANAGER {
public:
    explicit Korekta(ref document) : WINDOWMANAGER("KorektaDokMag2_Upd", "Korekta dokumentu magazynowego"), id(document)
    {
        help("mag_dok_lis.htm");
        Cancel.abandons = true;
        FirstField = &Positions;
        Positions.emptyText = "Brak pozycji";
        Positions.Popup.add(Change);
        layout(column(formOf(2, Number, Day, Corrected, Contractor), form(Remarks), Positions,
                      row(Change, stretch(), group(Totals, row(Net, Gross))), row(Print, stretch(), Save, Cancel)));
    }
private:
    bool viewing() const { return Request == viewRecord; }
    bool isNew() const { return DOKMAG.FLAGA_STANU == beingAdded; }

    byte Init() override
    {
        if (!viewing() && !takeIntoEdit()) return notifyLevel;
        if (DOKMAG.read(id)) return refuse("Korekta nie istnieje. Mogła zostać usunięta przez innego użytkownika.");
        corrected = FUNCSQL("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_DOK_KORYGOWANEGO);
        title = std::string(viewing() ? "Podgląd korekty" : isNew() ? "Nowa korekta" : "Zmiana korekty") + " dokumentu " + CLIP(corrected);
        atOpening = DOKMAG;
        if (!viewing()) readCreditLimit();
        return goOn;
    }

    bool takeIntoEdit()
    {
        if (Request == insertRecord) {
            id = one<ref>("call HX_DodajKorekteDokMag({},{},{},{})", id, TODAY(), GLO::ID_UZYTKOWNIKA, GLO::ID_PRACOWNIKA);
            return editing = id || !refuse(FILEERRORMSG());
        }
        // What was entered before the program closed is as unsaved as what is entered now.
        positionsChanged = one<bool>("select 1 from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={} and SEMAFOR>0", id);
        std::erase_if(DOKNIEZATWQ, [this](const UnapprovedDocument& left) { return left.RODZAJ == unapprovedKind && left.ID == id; });
        return editing = runOrWarn("call HX_PoprawKorekteDokMag({},{})", id, GLO::ID_UZYTKOWNIKA);
    }

    void readCreditLimit()
    {
        if (DOKMAG.ROZCHOD)
            KontrolaLimituKupieckiego(DOKMAG.ID_KONTRAHENTA, LimitObject::warehouseDocument, DOKMAG.DATA, LimitKind::warehouseIssue, 0, 0,
                                      true, limitLifted);
    }

    void Open() override
    {
        WINDOWMANAGER::Open();
        Number.readOnly = Number.skipped = viewing() || numberedByServer();
        Save.hidden = viewing();
        Print.hidden = !viewing();
        if (viewing()) {
            Change.caption = "&Pokaż";
            Change.icon = "pokaz2";
            Cancel.caption = "&Zamknij";
        }
        Totals.hidden = !maySeePrices(DOKMAG);
        for (Field price : {Field(before.price), Field(after.price), Field(valueChange)})
            Positions.columnOf(price).forbidden = Totals.hidden;
        const std::string basis = LOWER(CLIP(DOKMAG.BRUTTO_NETTO));
        Positions.columnOf(before.price).header = "Cena " + basis + " przed";
        Positions.columnOf(after.price).header = "Cena " + basis + " po";
        sum();
    }

    static bool numberedByServer()
    {
        constexpr byte automatic = 1;
        std::string format;
        byte perWarehouse = 0, mode = 0, restart = 0;
        return POBIERZFORMATNUMERACJI(MarkKind::warehouseDocuments, DOKMAG.ID_TYPU, DOKMAG.ID_MAGAZYNU, format, perWarehouse, mode, restart)
               && mode == automatic;
    }

    // --- Positions

    void fill(Row& row)
    {
        auto found = records<PozycjaDokumentuMagazynowego>("select * from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}",
                                                           POZKOR.ID_POZ_KORYGOWANEJ);
        before = found.empty() ? Side() : Side(found[0]);
        after = Side(POZKOR);
        quantityChange = after.quantity - before.quantity;
        valueChange = after.value - before.value;
        row.bold = quantityChange != 0 || after.price != before.price;
    }

    void sum()
    {
        for (const auto& sums :
             rows<decimal, decimal>("call QZ_SumujDokumentMagazynowy({},{},1,{})", id, DOKMAG.RODZAJ_DOKUMENTU, DOKMAG.BRUTTO_NETTO))
            std::tie(net, gross) = sums;
    }

    // The position's form looks at DOKH, KON and TYPDMAG, which belong to whoever opened this one.
    void changePosition()
    {
        if (acceptTyped() || Positions.empty() || POZDMAG.read(Positions.id())) return;
        const short invoice = DOKH.saveBuffer();
        DOKH.clear();
        KON.clear();
        KON.read(DOKMAG.ID_KONTRAHENTA);
        TYPDMAG.read(one<ref>("select ID_TYPU from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", DOKMAG.ID_DOK_ORYGINALNEGO));
        KontekstPozycjiDokumentu = {DocumentFamily::warehouse, limitLifted};
        GLOBALREQUEST = viewing() ? viewRecord : changeRecord;
        POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD(viewing() ? FormMode::view : FormMode::change, 0, "", true);
        positionsChanged = positionsChanged || GLOBALRESPONSE == completed;
        limitLifted = KontekstPozycjiDokumentu.limitLifted;
        DOKH.restoreBuffer(invoice);
        sum();
        Positions.reload();
        select(Positions);
    }

    // --- Ending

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
        const int32 answer = MESSAGE("Wartości korekty uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?", "TORVAN: Pytanie",
                                     ICON::QUESTION, BUTTON::YES + BUTTON::NO + BUTTON::CANCEL);
        if (answer == BUTTON::YES) press(Key::F10);
        return answer == BUTTON::NO ? goOn : notifyLevel;
    }

    byte Kill() override
    {
        if (editing) runOrWarn("call HX_AnulujKorekteDokMag({},{})", id, GLO::ID_UZYTKOWNIKA);
        return WINDOWMANAGER::Kill();
    }

    ref id;
    DokumentMagazynowy atOpening;
    bool editing = false, positionsChanged = false;
    byte limitLifted = 0;
    Text<30> corrected;
    Side before, after;
    Decimal<4> quantityChange;
    Decimal<2> valueChange, net, gross;

    Entry Number{*this, "&Numer", DOKMAG.NUMER, {.bold = true, .width = 20}};
    DateEntry Day{*this, "&Data", DOKMAG.DATA, {.required = true}};
    Entry Corrected{*this, "Korekta do", corrected, {.readOnly = true, .skipped = true, .width = 20}};
    Entry Contractor{*this, "Kontrahent", DOKMAG.KONTRAHENT, {.readOnly = true, .skipped = true, .width = 40}};
    Memo Remarks{*this, "&Uwagi/podstawa korekty", DOKMAG.UWAGI, {.lines = 2}};
    Browse Positions{*this,
                     POZKOR,
                     {{"Nazwa artykułu", POZKOR.NAZWA, "", 28},
                      {"j.m.", POZKOR.JEDNOSTKA, "", 5},
                      {"Ilość przed", before.quantity, quantity},
                      {"Ilość po", after.quantity, quantity},
                      {"Zmiana ilości", quantityChange, quantity},
                      {"Cena przed", before.price, amount, 15},
                      {"Cena po", after.price, amount, 13},
                      {"VAT", POZKOR.KOD_VAT},
                      {"Zmiana wartości", valueChange, amount}},
                     {.range = {{POZKOR.ID_DOK_MAGAZYNOWEGO, id}}, .row = &Korekta::fill, .chosen = &Korekta::changePosition}};
    Button Change{*this, "&Popraw", &Korekta::changePosition, {.icon = "popraw2", .key = Key::F2}};
    Panel Totals{*this};
    Entry Net{*this, "Wartość korekty netto", net, {.picture = amount, .readOnly = true, .skipped = true}};
    Entry Gross{*this, "brutto", gross, {.bold = true, .picture = amount, .readOnly = true, .skipped = true}};
    Button Print{*this, "D&rukuj", &Korekta::print, {.icon = "wydruki2", .key = Key::Ctrl + 'D'}};
    Button Save{*this, "&Zatwierdź", &Korekta::save, {.icon = "zapisz", .key = Key::F10}};
    Button Cancel{*this, "&Anuluj", &Korekta::cancels, {.icon = "anuluj", .key = Key::Esc}};
};

}

void KOREKTADOKMAG2_UPD(byte request, ref document)
{
    GLOBALREQUEST = request;
    Korekta{document}.Run();
}
