#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/packaging/returnedpositions.hpp"
#include "dokument/packaging/zatwierdzro.hpp"
#include "dokument/payments.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/printouts.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pracownik.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

namespace {
constexpr int32 packagingPrintout = 54, cashPrintout = 111;

ref returnId() { return DOKMAG.ID_DOK_MAGAZYNOWEGO; }

void printCashDocument()
{
    const auto found = tryRows<ref, ref, std::string>(
        "select f.ID_DOKUMENTU_FINANSOWEGO, t.ID_TYPU, t.SYGNATURA from ROZRACHUNEK r"
        " cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU=r.ID_ROZRACHUNKU"
        " cross join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO=i.ID_DOKUMENTU_FINANSOWEGO"
        " cross join TYP_DOKUMENTU_FINANSOWEGO t on t.ID_TYPU=f.ID_TYPU"
        " where r.TYP_DOK='m' and r.ID_DOKUMENTU={} and r.ID_POZYCJI=0 and i.CZY_POWSTAJE_ROZRACHUNEK=InterFinRozrach::paysSettlement"
        " order by 1 desc",
        returnId());
    if (found.empty()) return MSG_OSTRZEZENIE(found.failed ? FILEERRORMSG() : "Nie znaleziono dokumentu finansowego!");
    PARAMETRYRPORTUG = {};
    EXECRAP(cashPrintout, std::get<0>(found[0]));
}

class PackagingReturn final : public WINDOWMANAGER {
public:
    PackagingReturn() : WINDOWMANAGER("ZwrotOpakowan", "Zwrot opakowań")
    {
        parameters = "Zwrot_Opakowan";
        refusesScans("Trwa zwrot opakowań.");
        remember("DrukujRoPoZapisie", DrukujRoPoZapisie);
        remember("DrukujKwPoZapisie", DrukujKwPoZapisie);
        remember("Fiskalizuj", Fiskalizuj);
        Positions.Rows.onKey(Key::Enter, &PackagingReturn::save);
        onKey(Key::F5, [this] { Positions.Rows.reload(); });
        onKey(Key::Ctrl + Key::Shift + 'S', OPENDRAWER);
        FirstField = &Positions.Rows;
        Save.standard = Cancel.abandons = true;
        layout(column(formOf(3, Number, Day, Mode, Contractor, Employee), Positions,
                      row(column(PrintReturn, PrintCash, Fiscalise), stretch(), Total), row(stretch(), Save, Cancel)));
    }
private:
    bool isNew() const { return mode == FormMode::create; }

    byte Init() override
    {
        if (!DOKMAG.ID_TYPU) return refuse("W firmie nie zdefiniowano typu dokumentu RO!");
        numbering = Numbering::read(Numbering::Of::warehouseDocument, DOKMAG.ID_TYPU, DOKMAG.ID_MAGAZYNU);
        if (isNew()) numbering.prepare(DOKMAG.NUMER);
        Number.disabled = numbering.automatic();
        contractorName = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", DOKMAG.ID_KONTRAHENTA);
        employeeName = one<std::string>("select NAZWISKO || ' ' || IMIE_1 from PRACOWNIK where ID_PRACOWNIKA={}", DOKMAG.ID_PRACOWNIKA);
        addHeader();
        Positions.sum();
        headerAtStart = DOKMAG.record().values();
        return WINDOWMANAGER::Init();
    }

    void Reset() override { toPayBack = 0 - DOKMAG.WARTOSC_BRUTTO; }

    byte Kill() override
    {
        releaseArticleList();
        return WINDOWMANAGER::Kill();
    }

    void addHeader()
    {
        auto& d = DOKMAG;
        if (returnId() || !d.ID_KONTRAHENTA) return;
        const auto id = tryOne<ref>(call(QZ_DodajDokumentMagazynowy{.warehouse = d.ID_MAGAZYNU,
                                                                    .day = d.DATA,
                                                                    .type = d.ID_TYPU,
                                                                    .contractor = d.ID_KONTRAHENTA,
                                                                    .receipt = true,
                                                                    .issue = true,
                                                                    .kind = "RO",
                                                                    .valuation = d.WYCENA,
                                                                    .mode = d.BRUTTO_NETTO,
                                                                    .user = GLO::ID_UZYTKOWNIKA}));
        if (id) d.ID_DOK_MAGAZYNOWEGO = *id;
        else MSG_OSTRZEZENIE(FILEERRORMSG());
    }

    void pickContractor()
    {
        if (!pickContractorFor("Sprzedaż")) return;
        DOKMAG.ID_KONTRAHENTA = KON.ID_KONTRAHENTA;
        contractorName = CLIP(KON.NAZWA);
        addHeader();
        select(Positions.Rows);
    }

    void pickEmployee()
    {
        if (!picked(PRACOWNIK_BRW)) return;
        DOKMAG.ID_PRACOWNIKA = PRA.ID_PRACOWNIKA;
        employeeName = pickedEmployeeName();
    }

    bool numberIsFree()
    {
        if (numbering.automatic()) return true;
        if (DOKMAG.NUMER.blank()) return !refuse("Numer dokumentu nie może być pusty. Proszę wprowadzić numer dokumentu!", Number);
        return !isNew()
               || runOrWarn(call(WU_SprawdzUnikalnoscNumeru{.company = GLO::ID_FIRMY,
                                                            .warehouse = DOKMAG.ID_MAGAZYNU,
                                                            .number = DOKMAG.NUMER,
                                                            .family = int32(DocumentFamily::warehouse),
                                                            .type = DOKMAG.ID_TYPU}));
    }

    bool valid()
    {
        if (!numberIsFree()) return false;
        if (Positions.Rows.empty()) return !refuse("Nie wprowadzono żadnej pozycji!", Positions.Rows);
        if (!DOKMAG.DATA) {
            DOKMAG.DATA = TODAY();
            return !refuse("Data dokumentu nie może być pusta.Proszę wprowadzić datę dokumentu!", Day.Value);
        }
        if (isNew()
                ? !mayOrWarned("DDokMag", "Brak uprawnień na dodawanie dokumentów wybranego typu!", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU)
                : !mayOrWarned("EDokMag", "Brak uprawnień na modyfikowanie dokumentów wybranego typu!", DOKMAG.ID_MAGAZYNU, DOKMAG.ID_TYPU))
            return false;
        return DOKMAG.ID_KONTRAHENTA || !refuse("Proszę wybrać kontrahenta!");
    }

    void save()
    {
        if (acceptTyped() || !valid()) return;
        if (isNew() ? approve() : approveChange()) finish(completed);
    }

    bool approve()
    {
        const std::optional<PackagingPayout> payout = ZatwierdzRO(DOKMAG.WARTOSC_BRUTTO);
        const auto& d = DOKMAG;
        if (!payout) return false;
        const QZ_ZatwierdzDokumentMagazynowy approval{.document = returnId(),
                                                      .day = d.DATA,
                                                      .contractor = payout->contractor,
                                                      .number = d.NUMER,
                                                      .format = numbering.format,
                                                      .perWarehouse = numbering.perWarehouse != 0,
                                                      .numberingMode = numbering.mode,
                                                      .restart = numbering.restart,
                                                      .mode = d.BRUTTO_NETTO,
                                                      .till = GLO::ID_KASY,
                                                      .user = GLO::ID_UZYTKOWNIKA,
                                                      .employee = d.ID_PRACOWNIKA,
                                                      .remarks = d.UWAGI,
                                                      .packagingOf = d.ID_RO,
                                                      .packagingPayment = payout->form,
                                                      .packagingDays = payout->days};
        if (!approveWithDeposit(returnId(), [&] { database().run(call(approval)); })) return false;
        Response = completed;  // from here on nothing may take the document back
        if (Fiskalizuj == "Tak" && ISDEFAULTFPRN()) XPRINTFISCALPAYBACK(id(), std::abs(d.WARTOSC_BRUTTO));
        if (DrukujKwPoZapisie == "Tak" && payout->days == 0) printCashDocument();
        if (DrukujRoPoZapisie == "Tak") EXECRAP(packagingPrintout, returnId());
        return true;
    }

    // On the terms that its deposit has.
    bool approveChange() const
    {
        const auto& d = DOKMAG;
        QZ_ZatwierdzZmianyDokumentuMagazynowego change{.document = returnId(),
                                                       .day = d.DATA,
                                                       .number = d.NUMER,
                                                       .contractor = d.ID_KONTRAHENTA,
                                                       .mode = d.BRUTTO_NETTO,
                                                       .user = GLO::ID_UZYTKOWNIKA,
                                                       .employee = d.ID_PRACOWNIKA,
                                                       .remarks = d.UWAGI,
                                                       .packagingOf = d.ID_RO,
                                                       .vatDay = d.DATA_VAT};
        for (const auto& terms : rows<std::string, int32>(
                 "select FORMA_PLATNOSCI, TERMIN_PLATNOSCI-DATA from ROZRACHUNEK where TYP_DOK='m' and ID_DOKUMENTU={}", returnId()))
            std::tie(change.packagingPayment, change.packagingDays) = terms;
        return approveWithDeposit(returnId(), [&] { database().run(call(change)); });
    }

    byte TakeCloseEvent() override
    {
        if (Response == completed || !returnId()) return goOn;
        if ((Positions.changed || DOKMAG.record().values() != headerAtStart)
            && !givesUpChanges(*this, Save, "Wartości dokumentu magazynowego uległy zmianie.|Czy chcesz zapisać wprowadzone zmiany?"))
            return notifyLevel;
        if (isNew()) runOrWarn(call(QZ_AnulujDokumentMagazynowy{.document = returnId(), .action = "Upd", .user = GLO::ID_UZYTKOWNIKA}));
        else runOrWarn("call QZ_AnulujZmianyDokumentuMagazynowego({},0,{},0)", returnId(), POBIERZPARAMKONF("s", "FIFO_LIFO"));
        return goOn;
    }

    void backToList() { select(Positions.Rows); }

    const FormMode mode = FormMode(DOKMAG.FLAGA_STANU) == FormMode::change ? FormMode::change : FormMode::create;
    Numbering numbering;
    std::vector<Value> headerAtStart;
    Text<50> contractorName, employeeName;
    Text<3> DrukujRoPoZapisie = "Tak", DrukujKwPoZapisie = "Tak", Fiskalizuj = "Tak";
    Decimal<2> toPayBack;
    Entry Number{*this, "&Numer", DOKMAG.NUMER, {.width = 20}};
    DateEntry Day{*this, "Da&ta", DOKMAG.DATA};
    DropList Mode{*this,
                  "Sumowanie",
                  DOKMAG.BRUTTO_NETTO,
                  "Netto|Brutto",
                  {.accepted = [this] { Positions.sum(); },
                   .key = Key::Ctrl + 'N',
                   .tip = "Ctrl+N Algorytm obliczania wartości dokumentu (netto/brutto)"}};
    PickEntry Contractor{*this,
                         "Kontrahent",
                         contractorName,
                         &PackagingReturn::pickContractor,
                         {.key = Key::F7, .readOnly = true, .tip = "F7 Wybór kontrahenta.", .width = 26}};
    PickEntry Employee{*this,
                       "Pracownik",
                       employeeName,
                       &PackagingReturn::pickEmployee,
                       {.key = Key::F8, .readOnly = true, .tip = "F8 Wybór pracownika.", .width = 20}};
    ReturnedPositions Positions{*this, mode};
    Check PrintReturn{*this, "Drukuj dokument magazynowy po zapisie.",  DrukujRoPoZapisie, "Tak",
                      "Nie", {.accepted = &PackagingReturn::backToList}};
    Check PrintCash{*this,
                    "Ctrl+K Drukuj dokument finansowy po zapisie.",
                    DrukujKwPoZapisie,
                    "Tak",
                    "Nie",
                    {.accepted = &PackagingReturn::backToList, .key = Key::Ctrl + 'K'}};
    Check Fiscalise{*this,      "Ctrl+F Drukuj na drukarce fiskalnej.",
                    Fiskalizuj, "Tak",
                    "Nie",      {.accepted = &PackagingReturn::backToList, .key = Key::Ctrl + 'F'}};
    LargeAmount Total{*this, "Do zwrotu", toPayBack, GLO::WAL_BAZOWA};
    Button Save{*this, command::save, &PackagingReturn::save};
    Button Cancel{*this, command::cancel, &PackagingReturn::cancels};
};

void primeReturn(ref contractor, ref employee)
{
    auto& d = DOKMAG;
    d.clear();
    for (const auto& type : rows<ref, std::string, std::string>(
             "select ID_TYPU, SUMOWANIE, WYCENA from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY={} and SYGNATURA='RO'", GLO::ID_FIRMY))
        std::tie(d.ID_TYPU, d.BRUTTO_NETTO, d.WYCENA) = type;
    d.ID_FIRMY = GLO::ID_FIRMY;
    d.ID_MAGAZYNU = GLO::ID_MAGAZYNU;
    d.ID_KONTRAHENTA = contractor;
    d.ID_PRACOWNIKA = employee;
    d.RODZAJ_DOKUMENTU = "RO";
    d.PRZYCHOD = d.ROZCHOD = 1;
    d.DATA = TODAY();
}

// Refuses what is no RO; an approved one gets a pending change.
bool openReturn(ref document)
{
    if (DOKMAG.read(document) || DOKMAG.RODZAJ_DOKUMENTU != "RO") {
        MSG_OSTRZEZENIE("Nie znaleziono dokumentu RO!");
        return false;
    }
    return DOKMAG.SEMAFOR == GLO::ID_UZYTKOWNIKA
           || (runOrWarn("call QZ_PoprawDokumentMagazynowyPre({},{},{})", document, 0, GLO::ID_UZYTKOWNIKA) && !DOKMAG.read(document));
}
}

byte ZWROTOPAKOWAN(ref document, ref contractor, ref employee)
{
    const KeptBuffers ofCaller{DOKMAG, DOKH, TYPDMAG, KON};
    const PositionContext context = KontekstPozycjiDokumentu;
    if (!document) primeReturn(contractor, employee);
    else if (!openReturn(document)) return 0;
    GLOBALREQUEST = 0;
    const bool saved = PackagingReturn().Run() == completed;
    KontekstPozycjiDokumentu = context;
    return saved;
}
