// Orders that came from the web shop and wait to be accepted.
#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/frame/lists/filters.hpp"
#include "dokument/orders.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/int_pozycja_zamowienia_v.hpp"
#include "platform/tables/int_zamowienie_v.hpp"
#include "platform/tables/kontrahent.hpp"
#include "zelkorin/contractors.hpp"

namespace {

constexpr text allContractors = "Wszyscy kontrahenci";

bool agreesTo(text question)
{
    return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) == BUTTON::YES;
}

class Preview final : public WINDOWMANAGER {
public:
    Preview() : WINDOWMANAGER("Int_Zamowienie_Upd", "Podgląd zamówienia internetowego")
    {
        help("mag_zam.htm");
        Rows.emptyText = "Brak pozycji";
        Sort.kept = false;
        FirstField = &Rows;
        onKey(Key::F10, &Preview::closes);
        layout(column(formOf(2, Number, Kind, Contractor, CustomersNumber), form(Remarks),
                      tabs(Pages, tab(Positions, column(row(Sort, stretch()), Rows))), row(Total, Net, Vat, Gross, stretch(), Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        for (auto [netSum, grossSum] : rows<decimal, decimal>(Rows.selectOf("total(A.WARTOSC_NETTO), total(A.WARTOSC_BRUTTO)")))
            std::tie(net, gross, vat) = std::tuple(netSum, grossSum, grossSum - netSum);
    }

    IntZamowienie order = INZ;
    std::string kind = "internetowe od odbiorcy",
                contractor = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", order.ID_KONTRAHENTA);
    Decimal<2> net, vat, gross;
    int32 ordinal = 0;

    Entry Number{*this, "&Numer", order.NUMER, {.readOnly = true}};
    Entry Kind{*this, "Rodzaj", kind, {.readOnly = true, .width = 30}};
    Entry Contractor{*this, "&Kontrahent", contractor, {.readOnly = true, .width = 40}};
    Entry CustomersNumber{*this, "Nr zam. kli&enta", order.NR_ZAMOWIENIA_KLIENTA, {.readOnly = true}};
    Entry Remarks{*this, "Uwagi", order.UWAGI, {.readOnly = true, .width = 90}};
    Sheet Pages{*this};
    Tab Positions{*this, "&Pozycje zamówienia"};
    Browse Rows{*this,
                IPV,
                {{"LP", ordinal, "@n4"},
                 {"Nazwa", IPV.NAZWA, "", 28},
                 {"Indeks katalogowy", IPV.INDEKS_KATALOGOWY, "", 16},
                 {"Zamowiono", IPV.ILOSC, "@n-14_`4", 11},
                 {"j.m.", IPV.JEDNOSTKA, "", 5},
                 {"Cena netto", IPV.CENA_NETTO, amountPicture, 11},
                 {"Cena brutto", IPV.CENA_BRUTTO, amountPicture, 11},
                 {"Wartość netto", IPV.WARTOSC_NETTO, amountPicture},
                 {"VAT", IPV.KOD_VAT, "", 4},
                 {"Wartość brutto", IPV.WARTOSC_BRUTTO, amountPicture},
                 {"Indeks handlowy", IPV.INDEKS_HANDLOWY, "", 16}},
                {.sorts = {{"wg porządku dodawania", {IPV.ID_POZYCJI_ZAMOWIENIA}, Locator::None},
                           {"wg nazwy", {IPV.NAZWA}},
                           {"wg indeksu katalogowego", {IPV.INDEKS_KATALOGOWY}},
                           {"wg indeksu handlowego", {IPV.INDEKS_HANDLOWY}}},
                 .range = {{IPV.ID_ZAMOWIENIA, order.ID_ZAMOWIENIA}},
                 .row = [this](Row&) { ordinal = Rows.rowNumber; },
                 .whole = true}};
    SortBox Sort{*this, Rows};
    Label Total{*this, "RAZEM", {.bold = true}};
    Label Net{*this, "Netto:", net, {.picture = amountPicture}};
    Label Vat{*this, "VAT:", vat, {.picture = amountPicture}};
    Label Gross{*this, "Brutto:", gross, {.bold = true, .picture = amountPicture}};
    Button Close{*this, command::close, &Preview::closes};
};

class ShopOrders final : public WINDOWMANAGER {
public:
    ShopOrders() : WINDOWMANAGER("Int_Zamowienie_brw", "Zamówienia internetowe")
    {
        help("mag_zam.htm");
        registeredAs("ZamInt");
        Rows.chosen = &ShopOrders::view;
        Sort.kept = false;
        FirstField = &Rows;
        onKey(Key::F5, [this] { Rows.reload(); });
        layout(column(row(Sort, stretch(), OfContractor, Contractor), Rows, row(Accept, Delete, View, stretch(), Marked, Close)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        Rows.setFilter(document_list::permittedContractors(), "permitted contractors");
        Marked.addItems(Rows.Popup);
    }

    void Reset() override
    {
        const bool narrowed = GLO::ZAKRESPOS > 1;
        Rows.setFilter(narrowed ? "A.DATA " + withinGlobalDates() : "", "dates");
        Rows.emptyText = "Żadne zamówienie" + std::string(narrowed ? " z wybranego zakresu dat" : "") + " nie czeka na akceptację";
        Accept.disabled = Delete.disabled = View.disabled = Rows.empty();
    }

    void switchContractor()
    {
        if (ofContractor && KON.read(IZV.ID_KONTRAHENTA) != 0) KON.clear();
        ofContractor = ofContractor && pickOneContractor();
        contractor = ofContractor ? CLIP(KON.NAZWA) : std::string(allContractors);
        Rows.setFilter(ofContractor ? sqlText("A.ID_KONTRAHENTA={}", KON.ID_KONTRAHENTA) : "", "contractor");
        select(Rows);
    }

    void accept()
    {
        select(Rows);
        if (!mayOrWarned("DZam", "Brak uprawnień na dodawanie zamówień!")) return;
        if (Marked.count() == 0) return MSG_OSTRZEZENIE("Proszę zaznaczyć zamówienia, które należy zaakceptować!");
        if (Marked.meant() && agreesTo("Czy na pewno chcesz zaakceptować zaznaczone zamówienia?")
            && runOrWarn("call WU_Mirel_ZamowieniaInternetowe({},{},{})", GLO::ID_UZYTKOWNIKA, GLO::ID_PRACOWNIKA, Marked.kind))
            Marked.clear();
    }

    void remove()
    {
        select(Rows);
        if (!mayOrWarned("UZam", "Brak uprawnień na usuwanie zamówień!")) return;
        if (Marked.count() == 0) return MSG_OSTRZEZENIE("Proszę zaznaczyć zamówienia, które zostaną bezpowrotnie usunięte!");
        if (!Marked.meant() || !agreesTo("Czy na pewno chcesz usunąć zaznaczone zamówienia?")) return;
        if (runSql("delete from INT_ZAMOWIENIE where ID_ZAMOWIENIA in (" + markedSelect(Marked.kind) + ")")) Marked.clear();
        else MSG_OSTRZEZENIE("Wystąpił problem: " + FILEERRORMSG() + " podczas usuwania zamówień.|Spróbuj ponownie.");
    }

    void view()
    {
        select(Rows);
        if (INZ.read(Rows.id()) != 0) return Rows.reload();
        GLOBALREQUEST = viewRecord;
        INT_ZAMOWIENIE_UPD();
    }

    byte ofContractor = 0;
    std::string contractor{allContractors};

    Browse Rows{*this,
                IZV,
                {{.field = IZV.ID_ZAMOWIENIA, .picture = Column::iconOnly},
                 {"Numer", IZV.NUMER, "", 18},
                 {"Data", IZV.DATA},
                 {"Kontrahent", IZV.NAZWA, "", 32},
                 {"Nr zam. klienta", IZV.NR_ZAMOWIENIA_KLIENTA, "", 18},
                 {"Wartość netto", IZV.WARTOSC_NETTO, amountPicture},
                 {"Wartość brutto", IZV.WARTOSC_BRUTTO, amountPicture}},
                {.sorts = {{"data wystawienia", {IZV.DATA}}, {"numer", {IZV.NUMER}}, {"nr zam. klienta", {IZV.NR_ZAMOWIENIA_KLIENTA}}},
                 .range = {{IZV.ID_MAGAZYNU, GLO::ID_MAGAZYNU}}}};
    SortBox Sort{*this, Rows};
    Marks Marked{*this, Rows, MarkKind::shopOrders, "zamówień"};
    Check OfContractor{*this, "F7 Kontrahent", ofContractor, {.accepted = &ShopOrders::switchContractor, .key = Key::F7, .skipped = true}};
    Entry Contractor{*this, "", contractor, {.readOnly = true, .skipped = true, .tip = "Wybrany kontrahent", .width = 26}};
    Button Accept{*this, "Akceptuj zaznaczone", &ShopOrders::accept, {.icon = "wybierz", .key = Key::Ctrl + 'A'}};
    Button Delete{*this, "Usuń zaznaczone", &ShopOrders::remove, {.icon = "usun2", .key = Key::Delete}};
    Button View{*this, command::view, &ShopOrders::view};
    Button Close{*this, command::close, &ShopOrders::closes};
};

}

void INT_ZAMOWIENIE_BRW() { ShopOrders{}.Run(); }
void INT_ZAMOWIENIE_UPD() { Preview{}.Run(); }
