#include "dokument/costs/costform.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/figures.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/inter_koszt_poz_v.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/koszt_dok_handl.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/stawka_vat.hpp"
#include "zelkorin/contractors.hpp"

namespace {
constexpr auto costQuantity = "@n14_`4";
using enum KosztDokHandl::Effect;

// 0 = none was chosen.
ref Pod_Dok_Mag_Brw(ref document)
{
    GLOBALREQUEST = selectRecord;
    POZKOR.clear();
    Picker window("Pod_Dok_Mag_Brw", "Wybierz pozycje", POZKOR,
                  {{.header = "Nazwa", .field = POZKOR.NAZWA, .width = 30, .group = "Pozycje dokumentu"},
                   {.header = "Indeks katalogowy", .field = POZKOR.INDEKS_KATALOGOWY, .group = "Pozycje dokumentu"},
                   {"Ilość", POZKOR.ILOSC, costQuantity},
                   {"j.m.", POZKOR.JEDNOSTKA, "", 5},
                   {"Cena netto", POZKOR.CENA_NETTO, amountPicture},
                   {"VAT", POZKOR.KOD_VAT},
                   {"Cena brutto", POZKOR.CENA_BRUTTO, amountPicture}},
                  {.sorts = {{"kolejność", {POZKOR.ID_POZ_DOK_MAG}, Locator::None}},
                   .filter = sqlText("A.ID_DOK_HANDLOWEGO={} and A.ILOSC>0", document)});
    window.help("dok_handl.htm");
    return window.Run() == completed ? ref(POZKOR.ID_POZ_DOK_MAG) : ref();
}

// The positions that bear the cost in KOSDH. Links are stored at once.
class Bearers : public Component {
public:
    using Component::Component;
    Node place() override { return column(Rows, row(Add, Remove, stretch(), AddAll, RemoveAll)); }
    void open() override { Rows.key = INTPKV.ID_POZ_DOK_MAG; }
    void prepare() override
    {
        Add.disabled = AddAll.disabled = window().Request == viewRecord;
        if (Rows.inSight()) Remove.disabled = RemoveAll.disabled = Add.disabled || Rows.empty();
    }

    static bool linkAll()
    {
        return runOrWarn(
            "insert into INTER_KOSZT_POZ (ID_KOSZTU, ID_POZ_DOK_MAG) select {}, ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
            " where ID_DOK_HANDLOWEGO={} and ID_POZ_DOK_MAG not in (select ID_POZ_DOK_MAG from INTER_KOSZT_POZ where ID_KOSZTU={})",
            KOSDH.ID_KOSZTU, KOSDH.ID_DOKUMENTU_HANDLOWEGO, KOSDH.ID_KOSZTU);
    }
    static bool unlinkAll()
    {
        return runOrWarn("delete from INTER_KOSZT_POZ where ID_KOSZTU={}", KOSDH.ID_KOSZTU)
               && runOrWarn("delete from KOSZT_BEZ_POZYCJI where ID_KOSZTU={}", KOSDH.ID_KOSZTU);
    }
private:
    WINDOWMANAGER& window() { return static_cast<WINDOWMANAGER&>(owner); }

    void add()
    {
        const ref position = Pod_Dok_Mag_Brw(KOSDH.ID_DOKUMENTU_HANDLOWEGO);
        if (!position) return;
        if (one<bool>("select 1 from INTER_KOSZT_POZ where ID_POZ_DOK_MAG={} and ID_KOSZTU={}", position, KOSDH.ID_KOSZTU))
            return MSG_OSTRZEZENIE("Wybrana pozycja jest już związana z pozycją kosztu!");
        follow(runOrWarn("insert into INTER_KOSZT_POZ (ID_POZ_DOK_MAG, ID_KOSZTU) values ({},{})", position, KOSDH.ID_KOSZTU));
    }

    void remove()
    {
        follow(runOrWarn("delete from INTER_KOSZT_POZ where ID_KOSZTU={} and ID_POZ_DOK_MAG={}", KOSDH.ID_KOSZTU, INTPKV.ID_POZ_DOK_MAG));
    }

    void follow(bool changed)
    {
        if (changed) Rows.reload();
    }

    // In the document's currency.
    static void showPrices(Row&)
    {
        if (DOKH.DOK_WAL) return;
        for (const auto& prices : rows<decimal, decimal>(
                 "select CENA_NETTO, CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", INTPKV.ID_POZ_DOK_MAG))
            std::tie(INTPKV.CENA_NETTO_WAL, INTPKV.CENA_BRUTTO_WAL) = prices;
    }

    Browse Rows{window(),
                INTPKV,
                {{"Lp", Rows.rowNumber, "@n3"},
                 {"Nazwa", INTPKV.NAZWA, "", 26},
                 {"Indeks katalogowy", INTPKV.INDEKS_KATALOGOWY, "", 15},
                 {"Ilość", INTPKV.ILOSC, costQuantity, 10},
                 {"j.m.", INTPKV.JEDNOSTKA, "", 5},
                 {"Cena netto", INTPKV.CENA_NETTO_WAL, amountPicture, 10},
                 {"VAT", INTPKV.KOD_VAT},
                 {"Cena brutto", INTPKV.CENA_BRUTTO_WAL, amountPicture, 10}},
                {.sorts = {{"nazwa", {INTPKV.NAZWA}, Locator::Step}},
                 .range = {{INTPKV.ID_KOSZTU, KOSDH.ID_KOSZTU}},
                 .row = showPrices,
                 .whole = true}};
    Button Add{owner, command::add, {this, &Bearers::add}};
    Button Remove{owner, command::remove, {this, &Bearers::remove}};
    Button AddAll{owner, "Dodaj wszystkie", [this] { follow(linkAll()); }};
    Button RemoveAll{owner, "Usuń wszystkie", [this] { follow(unlinkAll()); }};
};

// What is owed for the cost to a payer of its own.
class OwnSettlement : public Component {
public:
    OwnSettlement(WINDOWMANAGER& window, bool fixed) : Component(window), window(window)
    {
        Whole.disabled = fixed;
        Wanted.disabled = window.Request != insertRecord;
        Means.setChoices(
            choicesOf(sqlText("select NAZWA, NAZWA from FORMA_PLATNOSCI where ID_FIRMY in (0,{}) and (AKTYWNA=1 or NAZWA={}) order by 1",
                              GLO::ID_FIRMY, KOSDH.FORMA_PLAT)));
        if (!KOSDH.ID_PLATNIKA) return;
        CZY_ROZRACH = 1;
        NAZWA_KON = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", KOSDH.ID_PLATNIKA);
        ILOSC_DNI = KOSDH.TERMIN_PLAT - issued();
    }

    Node place() override
    {
        return group(Whole, Wanted,
                     group(Details, formOf(2, Payer, Number, Issued, Means, Days, Due, Received, Operation),
                           row(Basis, FromNet, FromGross, stretch())));
    }
    void prepare() override { Details.disabled = !CZY_ROZRACH; }

    byte check()
    {
        if (CZY_ROZRACH && (!KOSDH.ID_PLATNIKA || NAZWA_KON.blank())) return window.refuse("Proszę wybrać kontrahenta!", Payer.Pick);
        if (CZY_ROZRACH && KOSDH.NUMER.blank()) return window.refuse("Proszę wypełnić numer rozrachunku!", Number);
        if (CZY_ROZRACH) return goOn;
        KOSDH.ID_PLATNIKA = 0;
        KOSDH.FORMA_PLAT = KOSDH.NUMER = "";
        KOSDH.TERMIN_PLAT = 0;
        return goOn;
    }
private:
    static date issued() { return KOSDH.DATA_WYST_FAK ? KOSDH.DATA_WYST_FAK : DOKH.DATA_WYSTAWIENIA; }
    void followDays() { KOSDH.TERMIN_PLAT = issued() + ILOSC_DNI; }
    void followDue() { ILOSC_DNI = KOSDH.TERMIN_PLAT - issued(); }

    void takePayer(ref payer)
    {
        for (const auto& [name, form, days] : rows<std::string, Text<50>, int32>(
                 "select NAZWA, FORMA_PLATNOSCI, TERMIN_ZOBOWIAZAN from KONTRAHENT where ID_KONTRAHENTA={}", payer)) {
            KOSDH.ID_PLATNIKA = payer;
            NAZWA_KON = name;
            if (!form.blank()) KOSDH.FORMA_PLAT = form;
            ILOSC_DNI = days;
        }
        followDays();
    }

    void toggle()
    {
        if (window.acceptingAll) return;
        NAZWA_KON = "";
        KOSDH.ID_PLATNIKA = 0;
        if (!CZY_ROZRACH) return;
        KOSDH.DATA_WYST_FAK = KOSDH.DATA_OTRZ_FAK = KOSDH.DATA_OPER_GOSP = DOKH.DATA_WYSTAWIENIA;
        KOSDH.ROZRACH_NB = DOKH.POZ_KOSZTOWE_BAZOWE == 1;
        takePayer(DOKH.ID_PLATNIKA);
    }

    // KON stays the document's contractor.
    void pickPayer()
    {
        const KeptBuffers kept{KON};
        GLO::KONTEKST = "Zakup";
        if (picked([] { KONTRAHENT_BRW(); })) takePayer(KON.ID_KONTRAHENTA);
        GLO::KONTEKST = "";
    }

    WINDOWMANAGER& window;
    byte CZY_ROZRACH = 0;
    Text<50> NAZWA_KON;
    int32 ILOSC_DNI = 0;
    Panel Whole{owner, "Rozrachunek"}, Details{owner};
    Check Wanted{owner, "&Płatnik", CZY_ROZRACH, {.accepted = {this, &OwnSettlement::toggle}}};
    PickEntry Payer{owner, "Kontrahent", NAZWA_KON, {this, &OwnSettlement::pickPayer}, {.key = Key::F7, .readOnly = true, .width = 26}};
    Entry Number{owner, "Nume&r", KOSDH.NUMER, {.width = 20}};
    DateEntry Issued{owner, "Data wystawienia", KOSDH.DATA_WYST_FAK, {.accepted = {this, &OwnSettlement::followDays}}};
    DropList Means{owner, "&Forma płatności", KOSDH.FORMA_PLAT};
    Entry Days{owner, "Ilość dni", ILOSC_DNI, {.accepted = {this, &OwnSettlement::followDays}, .picture = "@n-5"}};
    DateEntry Due{owner, "Termin płatności", KOSDH.TERMIN_PLAT, {.accepted = {this, &OwnSettlement::followDue}}};
    DateEntry Received{owner, "Data otrzymania", KOSDH.DATA_OTRZ_FAK};
    DateEntry Operation{owner, "Data operacji gosp.", KOSDH.DATA_OPER_GOSP};
    Label Basis{owner, "Rozrachunek od wartości"};
    Radio FromNet{owner, "netto", KOSDH.ROZRACH_NB, 0}, FromGross{owner, "brutto", KOSDH.ROZRACH_NB, 1};
};

class CostForm final : public WINDOWMANAGER {
public:
    explicit CostForm(bool ofCorrection) : WINDOWMANAGER("Koszt_dok_han_upd", ""), ofCorrection(ofCorrection)
    {
        title = Request == insertRecord ? "Dodawanie składnika kosztu"
                : Request == viewRecord ? "Podgląd składnika kosztu"
                                        : "Edycja składnika kosztu";
        help("koszty_ue.htm");
        edits(KOSDH, true);
        FirstField = &Name;
        Code.Pick.skipped = true;  // the price follows the quantity
        layout(column(tabs(Pages,
                           tab(General, form(Name), formOf(2, Quantity, Code, NetPrice, GrossPrice, NetValue, GrossValue), OutsideVat,
                               group("Wpływ na pozycje przychodu", row(OnNone, OnAll, OnChosen, stretch())), Settlement),
                           tab(Linked, Positions)),
                      Buttons));
    }
private:
    void PrimeFields() override
    {
        KOSDH.ID_DOKUMENTU_HANDLOWEGO = DOKH.ID_DOKUMENTU_HANDLOWEGO;
        KOSDH.KOD_VAT = one<std::string>("select top 1 KOD_VAT from STAWKA_VAT where AKTYWNY=1 order by STAWKA desc");
        KOSDH.RODZAJ_KOSZTU = onAll;
        KOSDH.BEZ_WPLYWU_NA_VAT = 1;
    }

    void Reset() override { Linked.hidden = KOSDH.RODZAJ_KOSZTU != onChosen; }

    byte Kill() override
    {
        if (Request == insertRecord && Response != completed) Bearers::unlinkAll();
        return WINDOWMANAGER::Kill();
    }

    static decimal grossOf(decimal net) { return OBLICZBRUTTO(net, KOSDH.KOD_VAT, 0.01); }
    static decimal netOf(decimal gross) { return OBLICZNETTO(gross, KOSDH.KOD_VAT, 0.01); }
    static decimal priceOf(decimal value) { return KOSDH.ILOSC != 0 ? value / KOSDH.ILOSC : 0; }

    void followNetPrice()
    {
        if (acceptingAll) return;
        KOSDH.WARTOSC_NETTO = KOSDH.CENA_NETTO * KOSDH.ILOSC;
        completeGross();
    }
    void followGrossPrice()
    {
        if (acceptingAll) return;
        KOSDH.WARTOSC_BRUTTO = KOSDH.CENA_BRUTTO * KOSDH.ILOSC;
        completeNet();
    }
    void followNetValue()
    {
        if (acceptingAll) return;
        KOSDH.CENA_NETTO = priceOf(KOSDH.WARTOSC_NETTO);
        completeGross();
    }
    void followGrossValue()
    {
        if (acceptingAll) return;
        KOSDH.CENA_BRUTTO = priceOf(KOSDH.WARTOSC_BRUTTO);
        completeNet();
    }
    static void completeGross()
    {
        KOSDH.CENA_BRUTTO = grossOf(KOSDH.CENA_NETTO);
        KOSDH.WARTOSC_BRUTTO = grossOf(KOSDH.WARTOSC_NETTO);
    }
    static void completeNet()
    {
        KOSDH.CENA_NETTO = netOf(KOSDH.CENA_BRUTTO);
        KOSDH.WARTOSC_NETTO = netOf(KOSDH.WARTOSC_BRUTTO);
    }

    void pickCode()
    {
        if (acceptTyped() || !picked(WYBIERZVAT)) return;
        KOSDH.KOD_VAT = VAT.KOD_VAT;
        followNetPrice();
        select(NetPrice);
    }

    byte check()
    {
        if (KOSDH.NAZWA.blank()) return refuse("Nie można dodać pozycji kosztowej o pustej nazwie!", Name);
        if (KOSDH.ILOSC == 0 && !ofCorrection) return refuse("Nie można dodać pozycji kosztowej z zerową ilością!", Quantity);
        if (Settlement.check()) return notifyLevel;
        if (KOSDH.RODZAJ_KOSZTU == onChosen) return goOn;
        return (KOSDH.RODZAJ_KOSZTU == onAll ? Bearers::linkAll() : Bearers::unlinkAll()) ? goOn : notifyLevel;
    }

    const bool ofCorrection;
    Sheet Pages{*this};
    Tab General{*this, "&1) Składnik kosztu"}, Linked{*this, "&2) Pozycje PZ, na które koszt ma wpływ"};
    Entry Name{*this, "&Nazwa", KOSDH.NAZWA};
    Entry Quantity{*this, "&Ilość", KOSDH.ILOSC, {.accepted = &CostForm::followNetPrice, .picture = costQuantity}};
    PickEntry Code{*this, "Stawka VAT", KOSDH.KOD_VAT, &CostForm::pickCode, {.key = Key::F6, .readOnly = true, .skipped = true}};
    Entry NetPrice{*this, "&Cena netto", KOSDH.CENA_NETTO, {.accepted = &CostForm::followNetPrice, .picture = amountPicture}};
    Entry GrossPrice{*this, "Cena &brutto", KOSDH.CENA_BRUTTO, {.accepted = &CostForm::followGrossPrice, .picture = amountPicture}};
    Entry NetValue{*this, "&Wartość netto", KOSDH.WARTOSC_NETTO, {.accepted = &CostForm::followNetValue, .picture = amountPicture}};
    Entry GrossValue{*this, "Wartość brutto", KOSDH.WARTOSC_BRUTTO, {.accepted = &CostForm::followGrossValue, .picture = amountPicture}};
    Check OutsideVat{*this, "Pozycja kosztu nie wpływa na &VAT", KOSDH.BEZ_WPLYWU_NA_VAT};
    Radio OnNone{*this, "bez wpływu", KOSDH.RODZAJ_KOSZTU, +onNone};
    Radio OnAll{*this, "wszystkie pozycje", KOSDH.RODZAJ_KOSZTU, +onAll};
    Radio OnChosen{*this, "wybrane pozycje", KOSDH.RODZAJ_KOSZTU, +onChosen};
    OwnSettlement Settlement{*this, ofCorrection&& Request == changeRecord};
    Bearers Positions{*this};
    FormButtons Buttons{*this, &CostForm::check};
};
}

void Koszt_dok_han_upd(bool ofCorrection) { CostForm(ofCorrection).Run(); }
