// The window of the filter of orders.
#include "kontrahent/articlecriterion.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/orders/filter.hpp"
#include "platform/common/dialogs/period.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/lists.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/pracownik.hpp"
#include <utility>

OrderCriteria GLOFZ;
const OfUser ordersFilter{GLOFZ};

namespace order_filter {
namespace {

constexpr auto amountPicture = "@n-16_`2";

// The list of states with a box for each.
class StateChoice final : public Component {
public:
    StateChoice(Window& window, OrderCriteria& criteria, Handler changed)
        : Component(window), criteria(criteria), changed(std::move(changed)), states(Q_STATUSY.begin(), Q_STATUSY.end()),
          Rows(window, states, state, {{"", state.ZNACZNIK, Column::iconOnly}, {"S", state.LITERA, "", 2}, {"Status", state.NAZWA, "", 26}},
               [this](Row& row) { row[state.ZNACZNIK].icon = isChosen(this->criteria, state.LITERA) ? "boxon" : "boxoff"; })
    {
        const Handler all = [this] { chooseThose([](text) { return true; }); }, none = [this] { chooseThose([](text) { return false; }); };
        Rows.ControlState::lines = 7;
        Rows.onKey(Key::Space, {this, &StateChoice::toggle});
        Rows.onKey(Key::Plus, all);
        Rows.onKey(Key::Minus, none);
        Rows.clicked = [this](const Column& column) {
            if (column.field == Field(state.ZNACZNIK)) toggle();
        };
        Rows.Popup.add("Zaznacz wszystko", all, "_zaznall");
        Rows.Popup.add("Odznacz wszystko", none, "_odznall");
    }
    Node place() override { return group("&Status zamówień", Rows); }
    void prepare() override
    {
        if (std::exchange(shown, criteria.STANZAM) != std::string(criteria.STANZAM)) Rows.reload();
    }
    bool onlyRealized() const { return replaced(criteria.STANZAM, " ", "") == "Z"; }
private:
    void toggle()
    {
        const std::string turned = CLIP(state.LITERA);
        chooseThose([&](text letter) { return isChosen(criteria, letter) != (letter == turned); });
    }
    void chooseThose(const std::function<bool(text)>& wanted)
    {
        std::vector<std::string> letters;
        for (const OrderStateMark& each : states)
            if (wanted(CLIP(each.LITERA))) letters.push_back(CLIP(each.LITERA));
        choose(criteria, letters);
        Rows.reload();
        changed(owner);
    }
    OrderCriteria& criteria;
    Handler changed;
    std::vector<OrderStateMark> states;
    OrderStateMark state;
    std::string shown;
    MemoryList Rows;
};

class OrderFilter final : public WINDOWMANAGER {
public:
    OrderFilter(OrderCriteria& kept, Use use) : WINDOWMANAGER("FiltrZamowien", "Filtr zamówień"), kept(kept), use(use)
    {
        help("mag_zam.htm");
        Frame.Cancel.caption = "Anuluj";
        Frame.cleared = [this] { KOPIA.TYLKO_POZ_NIEZREALIZOWANE = 1; };
        Frame.replaced = &OrderFilter::takeValues;
        Frame.check = [this] { return acceptTyped(); };
        Amount.keepsOrder();
        Advances.keepsOrder();
        Days.followsDays = Days.keepsOrder = Employee.picksWhenTicked = true;
        Article.Choice.Frame.disabled = use != Use::orders;
        ContractorFrame.hidden = use == Use::orders;
        std::vector<Choice> currencies = choicesOf("select SYM_WALUTY, SYM_WALUTY from WALUTY order by SYM_WALUTY");
        currencies.insert(currencies.begin(), {KOPIA.anyForeignCurrency, std::string(KOPIA.anyForeignCurrency)});
        Currency.setChoices(std::move(currencies));
        if (use == Use::positionsOfArticle) leaveOutListsOwn();
        else takesScans(&OrderFilter::takeInstanceCode);
        OnlyOpen.hidden = use != Use::positionsOfArticle;
        layout(Frame.around(tabs(Pages, firstPage(), secondPage(), positionsPage()), row(Fields, Tables)));
    }
private:
    void leaveOutListsOwn()
    {
        for (Control* control : std::initializer_list<Control*>{&Payment.Value, &Origin, &CustomersNumber, &Preferred.Frame, &PositionsPage,
                                                                &Fields.Box, &Tables.Box})
            control->hidden = true;
    }

    Node firstPage()
    {
        Node amounts = group("Zakres &kwot na zamówieniu",
                             grid(2, Amount.Box, row(Amount.From, Amount.To, Gross, stretch()), Advances.Box, Advances.bounds()));
        return tab(FirstPage, column(row(column(form(Side, Priority, Reserving, Payment), Days), States),
                                     row(Overdue, OverdueDays, DaysWord, stretch()), OnlyOpen, amounts,
                                     group("Przypisane pracownikowi", Employee), form(Origin)));
    }
    Node secondPage()
    {
        return tab(SecondPage, column(form(Remarks, Description, Person, CustomersNumber), Article,
                                      group(ContractorFrame, row(OfContractor, Contractor, stretch())),
                                      row(InCurrency, Currency, stretch()), Preferred.across(), stretch()));
    }
    Node positionsPage()
    {
        Node flags = column(WithoutFinal, Uninvoiced, PaidInAdvance, Ready, PartlyReady, WhollyReady);
        auto& choices = Carried.Buttons;
        return tab(PositionsPage,
                   column(form(InstanceCode), PositionFields,
                          group(Carried.Frame, column(choices[0], choices[1], choices[2], choices[3], form(DocumentNumber), flags)),
                          stretch()));
    }

    // The working copy was replaced as a whole.
    void takeValues()
    {
        if (use != Use::orders)
            std::tie(KOPIA.ASORTYMENT, KOPIA.KATEGORIA, KOPIA.KATEGORIA_TREE) = std::tuple(kept.ASORTYMENT, ref(), ref());
        KOPIA.FLAGADATARLZ = std::max<byte>(KOPIA.FLAGADATARLZ, Period::fullRange);
        std::tie(KOPIA.DATARLZOD, KOPIA.DATARLZDO) = Period::daysOf(KOPIA.FLAGADATARLZ, KOPIA.DATARLZOD, KOPIA.DATARLZDO);
        Article.takeValues();
        followSide();
        FirstField = &Side;
        if (isOpen()) select(Side);
    }

    void Reset() override
    {
        Priority.disabled = Reserving.disabled = KOPIA.ZAMTYP == KOPIA.toSuppliers;
        Overdue.disabled = States.onlyRealized();
        if (Overdue.disabled && KOPIA.FLAGAPRZETERM) {
            KOPIA.FLAGAPRZETERM = 0;
            switchOverdue();
        }
        followOverdue();
        Gross.disabled = !KOPIA.FLAGAKWOTAZAM;
        if (Gross.disabled) KOPIA.BRUTTO = 0;
        Contractor.enable(KOPIA.FLAGAKONTR);
        if (!KOPIA.FLAGAKONTR) KOPIA.ID_KONTRAHENTA = 0;
        Currency.disabled = !KOPIA.ZAMWALUTOWE;
        if (Currency.disabled) KOPIA.SYMWALUTY = KOPIA.anyForeignCurrency;
        DocumentNumber.hidden = !KOPIA.NADOKONUMERZE;
        if (DocumentNumber.hidden) KOPIA.NUMERDOKMH.clear();
    }

    // Only orders from customers have a priority and reserve goods.
    void followSide()
    {
        if (KOPIA.ZAMTYP == KOPIA.fromCustomers) return;
        KOPIA.PRIORYTET = 0;
        KOPIA.TRYBREZ = KOPIA.anyReserving;
    }
    void followReserving()
    {
        if (KOPIA.PRIORYTET || KOPIA.TRYBREZ != KOPIA.anyReserving) KOPIA.ZAMTYP = KOPIA.fromCustomers;
    }

    void followStates()
    {
        if (States.onlyRealized()) Days.clear();
    }
    void switchOverdue()
    {
        if (!KOPIA.FLAGAPRZETERM) Days.clear();
    }
    void followOverdue()
    {
        Days.Frame.disabled = KOPIA.FLAGAPRZETERM;
        OverdueDays.disabled = !KOPIA.FLAGAPRZETERM;
        if (!KOPIA.FLAGAPRZETERM) KOPIA.PRZETERM = 0;
        else std::tie(KOPIA.FLAGADATARLZ, KOPIA.DATARLZOD, KOPIA.DATARLZDO) = std::tuple(Period::anyDays, date(), TODAY() - KOPIA.PRZETERM);
    }

    void pickPayment()
    {
        Update();
        FORP.clear();
        FORP.NAZWA = KOPIA.FORMA_PLATNOSCI;
        FORP.fetch(FORP.NAZWA);
        if (picked([] { FORMA_PLATNOSCI_BRW(); })) KOPIA.FORMA_PLATNOSCI = FORP.NAZWA;
    }
    void pickEmployee()
    {
        if (picked(PRACOWNIK_BRW)) KOPIA.ID_PRACOWNIKA = PRA.ID_PRACOWNIKA;
    }
    void switchContractor()
    {
        Contractor.enable(KOPIA.FLAGAKONTR);
        if (KOPIA.FLAGAKONTR) select(Contractor.Name.Value);
    }
    void findContractor(text name)
    {
        KOPIA.ID_KONTRAHENTA = one<ref>("select ID_KONTRAHENTA from KONTRAHENT where ID_FIRMY={} and NAZWA={}", GLO::ID_FIRMY, name);
    }
    void pickContractor()
    {
        if (picked(KONTRAHENT1_BRW, KOPIA.ID_KONTRAHENTA)) KOPIA.ID_KONTRAHENTA = KON1.ID_KONTRAHENTA;
    }
    void takeInstanceCode(text code) { takeScanInto(*this, InstanceCode, code); }

    OrderCriteria& kept;
    const Use use;
    OrderCriteria KOPIA;
    FilterFrame Frame{*this, OrderCriteria::listKey, kept, KOPIA};
    Sheet Pages{*this};
    FieldsCriterion Fields{*this, "Zamowienie", KOPIA.TAB_USE, KOPIA.TAB_OPER};
    TablesCriterion Tables{*this, "Zamowienie", KOPIA.ID_TABELI, KOPIA.FILTRTABELI};

    Tab FirstPage{*this, "&1) Parametry"};
    DropList Side{
        *this, "Rodzaj &zamówień", KOPIA.ZAMTYP, "wszystkie|#0|od odbiorców|#1|do dostawców|#2", {.accepted = &OrderFilter::followSide}};
    DropList Priority{*this,
                      "&Priorytet rezerwacji",
                      KOPIA.PRIORYTET,
                      "dowolny|#0|wysoki|#1|średni|#2|niski|#3",
                      {.accepted = &OrderFilter::followReserving}};
    DropList Reserving{
        *this, "&Tryb rezerwacji", KOPIA.TRYBREZ, "dowolny|#2|ręczny|#0|automatyczny|#1", {.accepted = &OrderFilter::followReserving}};
    PickEntry Payment{*this, "Forma płatności", KOPIA.FORMA_PLATNOSCI, &OrderFilter::pickPayment, {.width = 20}};
    Period Days{Frame, "Zakres &dat zamówienia", "Termin realizacji od", KOPIA.FLAGADATARLZ, KOPIA.DATARLZOD, KOPIA.DATARLZDO};
    StateChoice States{*this, KOPIA, &OrderFilter::followStates};
    Check Overdue{*this,
                  "Zamówienia niezrealizowane z przekroczonym terminem realizacji o",
                  KOPIA.FLAGAPRZETERM,
                  {.accepted = &OrderFilter::switchOverdue}};
    Entry OverdueDays{*this, "", KOPIA.PRZETERM, {.picture = "@n5", .tip = "Liczba dni po terminie"}};
    Label DaysWord{*this, "dni"};
    Check OnlyOpen{*this, "Tylko zamówienia z niezrealizowanymi pozycjami", KOPIA.TYLKO_POZ_NIEZREALIZOWANE, 0, 1};
    RangeCriterion Amount{*this, "Wartość", KOPIA.FLAGAKWOTAZAM, KOPIA.KWOTAZAMOD, KOPIA.KWOTAZAMDO, amountPicture};
    Check Gross{*this, "brutto", KOPIA.BRUTTO};
    RangeCriterion Advances{*this, "Suma zaliczek", KOPIA.FLAGAZAL, KOPIA.KWOTAZALOD, KOPIA.KWOTAZALDO, amountPicture};
    ChosenCriterion Employee{Frame, "P&racownik", KOPIA.ID_PRACOWNIKA, &OrderFilter::pickEmployee,
                             "select NAZWISKO+' '+IMIE_1 from PRACOWNIK where ID_PRACOWNIKA={}"};
    DropList Origin{*this, "Zamówienia", KOPIA.ZAMOWIENIE_INTERNETOWE,
                    "wszystkie|#0|ze sklepu internetowego Brivel|#1|z modułu  Kelvaro (Allegro)|#2|"
                    "ze sklepu internetowego Brivel lub z modułu Kelvaro (Allegro)|#3"};

    Tab SecondPage{*this, "&2) Parametry cd."};
    Entry Remarks{*this, "&Uwagi zawierają tekst", KOPIA.UWAGI, {.width = 44}};
    Entry Description{*this, "&Opis pozycji zawiera tekst", KOPIA.OPIS_POZYCJI, {.width = 44}};
    Entry Person{*this, "Osoba zamawiająca", KOPIA.OSOBA_ZAMAWIAJACA, {.width = 44}};
    Entry CustomersNumber{*this, "&Nr zam. klienta lub dane generacji zamówienia", KOPIA.NR_ZAM_KLIENTA, {.width = 44}};
    ArticleCriterion Article{*this,
                             {"Zamówienia zawierające &asortyment", "wybrany artykuł", "wybrana kategoria", "kategoria drzewiasta"},
                             KOPIA.ASORTYMENT,
                             KOPIA.KATEGORIA,
                             KOPIA.KATEGORIA_TREE};
    Panel ContractorFrame{*this, "&Zamówienia dotyczą"};
    Check OfContractor{*this, "Kontrahenta", KOPIA.FLAGAKONTR, {.accepted = &OrderFilter::switchContractor}};
    Lookup Contractor{*this,
                      "Nazwa kontrahenta",
                      "Wybierz kontrahenta",
                      KOPIA.ID_KONTRAHENTA,
                      {&OrderFilter::findContractor, &OrderFilter::pickContractor, "select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}"}};
    Check InCurrency{*this, "tylko zamówienia walutowe w &walucie", KOPIA.ZAMWALUTOWE};
    DropList Currency{*this, "", KOPIA.SYMWALUTY, "", {.tip = "Waluta"}};
    Options Preferred{*this, "Preferowany dokument handlowy do zamówień", KOPIA.FAKTURA_DO_ZAMOWIENIA,
                      "dowolny|faktura|paragon|brak określenia preferencji"};

    Tab PositionsPage{*this, "&3) Pozycje"};
    Entry InstanceCode{*this, "Kod egzemplarza", KOPIA.KOD_EGZEMPLARZOWY, {.width = 44}};
    FieldsCriterion PositionFields{
        *this, "Pozycja_zamowienia", KOPIA.TAB_USE_POZ, KOPIA.TAB_OPER_POZ, "Pola dodatkowe pozycji", Key::Ctrl + Key::Shift + 'P'};
    Options Carried{*this, "Zamówienia zawierające pozycje", KOPIA.NADOKONUMERZE,
                    "wszystkie|zrealizowane na dokument handlowy o numerze|zrealizowane na dokument magazynowy o numerze|"
                    "przeniesione na fakturę zaliczkową nie końcową o numerze"};
    Entry DocumentNumber{*this, "Numer dokumentu", KOPIA.NUMERDOKMH};
    Check WithoutFinal{*this, "przeniesione na faktury zaliczkowe, do których nie wystawiono końcowych", KOPIA.FZALBEZKON};
    Check Uninvoiced{*this, "zrealizowane na dokumenty magazynowe, do których nie wystawiono dokumentów handlowych", KOPIA.DOKMAGBEZHANDL};
    Check PaidInAdvance{*this, "przeniesione na faktury zaliczkowe nie końcowe dokumentujące zapłatę na 100% zamówienia",
                        KOPIA.FZALNA100PROC};
    Check Ready{*this, "od odbiorców gotowe do realizacji", KOPIA.GOTOWEDOREALIZ};
    Check PartlyReady{*this, "od odbiorców przynajmniej częściowo gotowe do realizacji", KOPIA.CZESCOWOGOTOWEDOREALIZ};
    Check WhollyReady{*this, "od odbiorców gdzie wszystkie pozycje zamówienia są gotowe do realizacji", KOPIA.CALEGOTOWEDOREALIZ};
};

}

bool edit(OrderCriteria& criteria, Use use)
{
    GLOBALREQUEST = 0;
    return OrderFilter(criteria, use).Run() == completed;
}

bool chooseSaved(OrderCriteria& criteria) { return picked(LISTAFILTROWAPLIKACJI_BRW, OrderCriteria::listKey, criteria); }

}

byte LADUJKOLEJKESTATUSOW() { return INICJUJKOLEJKESTATUSOW(); }

std::string FiltrZamowien(byte silent, byte mode)
{
    using namespace order_filter;
    if (silent != 1 && !edit(GLOFZ, mode == 1 ? Use::ordersOfArticle : Use::orders)) return "";
    OrderCriteria applied = meantThere(GLOFZ, GLO::ID_MAGAZYNU);
    if (mode == 0) applied.FLAGAKONTR = 0;  // its window does not show the contractor, so he could not be taken away
    const std::string condition = conditionOnOrders(applied);
    GLOBALREQUEST = 0;
    GLOBALRESPONSE = completed;
    return condition;
}

void clearOrderCriteria() { GLOFZ = {}; }
bool chooseSavedOrderCriteria() { return order_filter::chooseSaved(GLOFZ); }
