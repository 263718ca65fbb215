// The settings of the generator of orders to suppliers.
#include "dokument/frame/trackbar.hpp"
#include "dokument/order_generator/selections.hpp"
#include "dokument/orders.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/orders/generator/formula.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_genzam_listazm.hpp"
#include "platform/tables/waluty.hpp"

namespace order_generator {
namespace {
constexpr byte issues = 2;
constexpr int perCentOfTic = 5;

// A part of the window, over some of the settings.
class Page : public Component {
public:
    Page(WINDOWMANAGER& window, Settings& settings) : Component(window), window(window), GZC(settings) {}
protected:
    WINDOWMANAGER& window;
    Settings& GZC;
};

class Suppliers : public Page {
public:
    using Page::Page;
    Node place() override
    {
        return row(group("Wybierz dostawców", column(row(Automatic, Chosen, stretch()), Selection)),
                   group(Proposals, column(form(Proposed), InPeriod, group(Period, row(From, To, stretch())), stretch())));
    }
    void prepare() override
    {
        Selection.Frame.disabled = !GZC.RODZAJ_DOSTAWCY;
        Proposals.disabled = onlyOne();
        Period.disabled = !GZC.UWZGLEDNIAJ_ZAKRES;
        if (!onlyOne()) GZC.TOWAR_OD_DOSTAWCOW = 1;
    }
    bool onlyOne() const { return GZC.RODZAJ_DOSTAWCY && Selection.isOneChosen(); }

    Radio Automatic{owner, "proponowani automatycznie", GZC.RODZAJ_DOSTAWCY, 0};
    Radio Chosen{owner, "w&ybrani", GZC.RODZAJ_DOSTAWCY, 1, {.accepted = {this, &Suppliers::chosen}}};
    SelectionList Selection{owner, SelectionList::Of::Suppliers, GZC.ID_FILTRA, {this, &Suppliers::chosen}};
private:
    void chosen() { GZC.TOWAR_OD_DOSTAWCOW = !onlyOne(); }
    Panel Proposals{owner, "Propozycje"};
    DropList Proposed{owner, "Proponuj dostawców", GZC.PROPOZYCJE_DOSTAWCOW,
                      "ostatnio dostarczających|#0|najtańszych|#1|najszybciej dostarczających|#2|najszybszych z najtańszych|#3|"
                      "najtańszych z najszybszych|#4|producentów asortymentu|#5|preferowanych dla asortymentu|#6"};
    Check InPeriod{owner, "uwzględniaj tylko dostawców dostarczających w okresie", GZC.UWZGLEDNIAJ_ZAKRES};
    Panel Period{owner};
    DateEntry From{owner, "od", GZC.DATA_OD}, To{owner, "do", GZC.DATA_DO};
};

class Assortment : public Page {
public:
    using Page::Page;
    Node place() override
    {
        return row(group("Zamawiać", column(Goods, Services, Products, Materials, Packaging, stretch())),
                   group("Zamawiać towary od", column(FromChosen, FromAll, stretch())), group("Asortyment", column(Narrowed, Selection)));
    }
    void prepare() override { Selection.Frame.disabled = !GZC.FILTR_TOWAROW; }
    void load()
    {
        for (std::size_t i = 0; i < kinds.size(); ++i) kinds[i] = i < GZC.RODZAJE_TOWAROW.size() && GZC.RODZAJE_TOWAROW[i] == '1';
        Selection.load();
    }
    void store()
    {
        GZC.RODZAJE_TOWAROW.clear();
        for (byte ticked : kinds) GZC.RODZAJE_TOWAROW += ticked ? "1" : "0";
    }
private:
    std::array<byte, 5> kinds{};
    Check Goods{owner, "towary", kinds[0]}, Services{owner, "usługi", kinds[1]}, Products{owner, "produkty", kinds[2]};
    Check Materials{owner, "materiały", kinds[3]}, Packaging{owner, "opakowania", kinds[4]};
    Radio FromChosen{owner, "wybranych dostawców", GZC.TOWAR_OD_DOSTAWCOW, 1};
    Check Narrowed{owner, "wy&brane", GZC.FILTR_TOWAROW};
public:
    Radio FromAll{owner, "wszystkich dostawców", GZC.TOWAR_OD_DOSTAWCOW, 0};
    SelectionList Selection{owner, SelectionList::Of::Articles, GZC.ID_FILTRA_ARTYKULU};
};

class Currency : public Page {
public:
    using Page::Page;
    Node place() override { return row(Foreign, group(Terms, row(Symbol, group(Rates, row(Rate, Day, FreeOfVat)))), stretch()); }
    void prepare() override
    {
        if (!GZC.W_WALUCIE) {
            GZC.SYMWAL = "";
            GZC.PRZELICZNIKWAL = 1;
        }
        if (!GZC.W_WALUCIE || !GZC.DATAWAL) GZC.DATAWAL = TODAY();
        if (GZC.SYMWAL.blank()) GZC.BEZVAT = 0;
        Terms.disabled = !GZC.W_WALUCIE;
        Rates.disabled = GZC.SYMWAL.blank();
    }
    byte check()
    {
        if (!GZC.W_WALUCIE) return goOn;
        if (!one<bool>("select 1 from WALUTY where SYM_WALUTY={}", GZC.SYMWAL))
            return window.refuse("Proszę wybrać walutę zamówień!", Symbol.Value);
        return GZC.PRZELICZNIKWAL > 0 ? goOn : window.refuse("Proszę wprowadzić przelicznik waluty zamówienia!", Rate);
    }
private:
    void takeRate()
    {
        GZC.SYMWAL = UPPER(GZC.SYMWAL);
        GZC.PRZELICZNIKWAL = WAL_POBIERZPRZELICZNIK("", GZC.SYMWAL, GZC.DATAWAL);
        prepare();  // so that the focus goes on to the rate
    }
    void pick()
    {
        if (!picked(WALUTY_BRW)) return;
        GZC.SYMWAL = WAL.SYM_WALUTY;
        takeRate();
        owner.select(Rate);
    }
    Check Foreign{owner, "g&eneruj zamówienia w walucie", GZC.W_WALUCIE};
    Panel Terms{owner}, Rates{owner};
    PickEntry Symbol{owner, "Waluta", GZC.SYMWAL, {this, &Currency::pick}, {.accepted = {this, &Currency::takeRate}}};
    Entry Rate{owner, "Kurs", GZC.PRZELICZNIKWAL, {.picture = "@n12_`6"}};
    DateEntry Day{owner, "z dnia", GZC.DATAWAL};
    Check FreeOfVat{owner, "VAT 0%", GZC.BEZVAT};
};

// Knows where its caret stood when the focus left it.
class FormulaMemo : public Memo {
public:
    using Memo::Memo;
    void insert(const std::string& name)
    {
        const std::string before = cut(shown, lastCaret < 0 ? shown.size() : std::size_t(lastCaret));
        type(before + name + CLIP(shown.substr(before.size())));
        update();
        lastCaret = caret = int(lengthOf(before + name));
    }
    void noteCaret(const screen::Input& input)
    {
        if (input.focus == number) lastCaret = input.caret;
    }
private:
    void takeTyped(const screen::Input& input) override { noteCaret(input), Memo::takeTyped(input); }
    bool takeKey(const screen::Input& input) override { return noteCaret(input), Memo::takeKey(input); }
    int lastCaret = -1;
};

// A click on it tells where the formula's caret stands.
class InsertButton : public Button {
public:
    InsertButton(FormulaMemo& memo, text caption, Handler insert) : Button(memo.window(), caption, insert), memo(memo) {}
private:
    void takeGesture(const screen::Input& input) override { memo.noteCaret(input), Button::takeGesture(input); }
    FormulaMemo& memo;
};

class FormulaPage : public Page {
public:
    using Page::Page;
    Node place() override { return group(Frame, column(Written, Example, row(Names, Verify, stretch()))); }
    void prepare() override { Frame.disabled = !GZC.DOWOLNY_WZOR; }
    void open() override
    {
        if (one<bool>("select 1 from TORVAN_GENZAM_LISTAZM")) return;
        for (const VariableName& variable : variables)
            runOrWarn("insert or ignore into TORVAN_GENZAM_LISTAZM (ZMIENNA, OPIS) values ({}, {})", variable.name, variable.description);
    }
    void enter()
    {
        prepare();
        owner.select(Written);
    }
    byte check()
    {
        Written.update();
        if (GZC.WZOR.blank()) return window.refuse("Proszę wprowadzić wzór na obliczenie ilości!", Written);
        std::vector<std::string> offered;
        for (const auto& [name] : rows<std::string>("select ZMIENNA from TORVAN_GENZAM_LISTAZM")) offered.push_back(name);
        std::string fault;
        try {
            const Formula parsed(GZC.WZOR, offered);
            return goOn;
        } catch (const Refusal& refusal) {
            fault = refusal.what();
        }
        return window.refuse("Wzór na obliczenie ilości jest niepoprawny!|" + fault, Written);
    }
private:
    void insertVariable()
    {
        if (!picked(GenZam_ListaZmiennych)) return;
        owner.select(Written);
        Written.insert(CLIP(MLZ.ZMIENNA));
    }
    void verify()
    {
        if (check() == goOn) MSG_INFORMACJA("Brawo! Wzór jest poprawny!");
    }
    Panel Frame{owner, "Wzór na ilość do zamówienia u dostawców"};
    FormulaMemo Written{owner, "", GZC.WZOR, {.lines = 2, .tip = "Wzór na ilość"}};
    Label Example{owner, "np.   ZAM_ODBIORCY+SMIN-STAN-ZAM_DOSTAWCY+(1/100)*SMAX+(0,25*ZAP_SUR)"};
    InsertButton Names{Written, "Możliwe zmie&nne do wykorzystania", {this, &FormulaPage::insertVariable}};
    Button Verify{owner, "Sprawdź poprawność wzoru", {this, &FormulaPage::verify}};
};

// What the quantity follows from, and what it is reduced by.
class Bases : public Page {
public:
    using Page::Page;
    Node place() override
    {
        return column(
            row(group("Zamawiać na podstawie", grid(2, ByOrders, ByProduction, ByLevels, ByFormula, ByIssues)),
                group("Zamawianą ilość pomniejszać", LessOrdered, LessStock, LessBoth, Whole)),
            tabs(
                Pages,
                tab(OrdersTab,
                    group(Orders, row(group("Zamówienia od odbiorców", column(All, row(Due, Deadline, stretch()), Marked, stretch())),
                                      group("Zamawiać do poziomu", column(row(OrdersLevel, OrdersShare), stretch()))))),
                tab(LevelsTab,
                    group(Levels, row(group("Zamawiać towary", column(Below, BelowLevel, FreeBelow, FreeBelowLevel, stretch())),
                                      group("Zamawiać do poziomu", column(row(Least, StockLevel, Most, StockShare), stretch()))))),
                tab(IssuesTab, group(Issues, column(row(group("Okres analizy", row(From, To)), group("Prognoza na", form(Days)), stretch()),
                                                    row(Types, stretch()), stretch()))),
                tab(FormulaTab, Own)));
    }
    void prepare() override
    {
        Orders.disabled = !GZC.ZAM_OD_ODBIORCOW;
        Deadline.Value.disabled = GZC.JAKIE_ZAM_OD_ODBIORCOW != dueOrders;
        if (!GZC.TERMIN_REALIZACJI) GZC.TERMIN_REALIZACJI = TODAY();
        Levels.disabled = !GZC.ZAPASOW_MIN_MAX;
        LessStock.disabled = LessBoth.disabled = GZC.ZAPASOW_MIN_MAX;
        if (GZC.ZAPASOW_MIN_MAX && GZC.SPOSOB_POMNIEJSZANIA >= byStock) GZC.SPOSOB_POMNIEJSZANIA = byOrdered;
        Issues.disabled = !GZC.ANALIZA_ROZCHODOW && !GZC.DOWOLNY_WZOR;
        OrdersShare.caption = std::to_string(GZC.POZIOM_ZAMAWIANIA_ZAMODB) + "%";
        StockShare.caption = std::to_string(GZC.POZIOM_ZAMAWIANIA_MINMAX) + "%";
    }
    void load(bool preferMarked)
    {
        Marked.disabled = !one<bool>("select 1 from ZAMOWIENIE where TYP+0=1 and ID_MAGAZYNU+0={} and ID_ZAMOWIENIA in ("
                                         + markedSelect(MarkKind::orders) + ") limit 1",
                                     GLO::ID_MAGAZYNU);
        if (Marked.disabled && GZC.JAKIE_ZAM_OD_ODBIORCOW == markedOrders) GZC.JAKIE_ZAM_OD_ODBIORCOW = allOrders;
        if (!Marked.disabled && preferMarked) GZC.JAKIE_ZAM_OD_ODBIORCOW = markedOrders;
        for (TrackbarControl* level : {&OrdersLevel, &StockLevel}) {
            level->SetRangeMin(0);
            level->SetTicFrequency(perCentOfTic);
        }
        Pages.bringForward(tabInUse());
    }
    byte check() { return GZC.DOWOLNY_WZOR ? Own.check() : goOn; }
private:
    const Tab& tabInUse() const
    {
        if (GZC.DOWOLNY_WZOR) return FormulaTab;
        if (GZC.ZAM_OD_ODBIORCOW) return OrdersTab;
        return GZC.ZAPASOW_MIN_MAX ? LevelsTab : GZC.ANALIZA_ROZCHODOW ? IssuesTab : OrdersTab;
    }
    Setup basis(const byte& ticked, const Tab* page)
    {
        return {.accepted = [this, &ticked, page] {
            if (!ticked) return;
            GZC.DOWOLNY_WZOR = 0;
            if (page) Pages.bringForward(*page);
        }};
    }
    void takeFormula()
    {
        if (!GZC.DOWOLNY_WZOR) return;
        GZC.ZAM_OD_ODBIORCOW = GZC.ZAPASOW_MIN_MAX = GZC.ANALIZA_ROZCHODOW = GZC.ZLECENIA_PROD = 0;
        GZC.SPOSOB_POMNIEJSZANIA = notReduced;
        Pages.bringForward(FormulaTab);
        Own.enter();
    }
    void chooseTypes() { Wybor_typu_dokumentu_magazynowego(issues, GZC.DOK_ROZCHODU.maximum, GZC.DOK_ROZCHODU, false); }

    Sheet Pages{owner};
    Tab OrdersTab{owner, "Analiza zamówień od &odbiorców"}, LevelsTab{owner, "Analiza s&tanów: minimalnego i maksymalnego"};
    Tab IssuesTab{owner, "Analiza roz&chodów"}, FormulaTab{owner, "&Wzór"};
    Check ByOrders{owner, "analizy &zamówień od odbiorców", GZC.ZAM_OD_ODBIORCOW, basis(GZC.ZAM_OD_ODBIORCOW, &OrdersTab)};
    Check ByLevels{owner, "analizy stanów: m&inimalnego i maksymalnego", GZC.ZAPASOW_MIN_MAX, basis(GZC.ZAPASOW_MIN_MAX, &LevelsTab)};
    Check ByIssues{owner, "analizy &rozchodów w magazynie", GZC.ANALIZA_ROZCHODOW, basis(GZC.ANALIZA_ROZCHODOW, &IssuesTab)};
    Check ByProduction{owner, "analizy zleceń &produkcyjnych", GZC.ZLECENIA_PROD, basis(GZC.ZLECENIA_PROD, nullptr)};
    Check ByFormula{owner, "o&kreślonego wzoru obliczenia ilości", GZC.DOWOLNY_WZOR, {.accepted = {this, &Bases::takeFormula}}};
    Radio LessOrdered{owner, "o sumę towarów zamówionych u dostawców [A]", GZC.SPOSOB_POMNIEJSZANIA, +byOrdered};
    Radio LessStock{owner, "o aktualny stan magazynu [B]", GZC.SPOSOB_POMNIEJSZANIA, +byStock};
    Radio LessBoth{owner, "[A] + [B]", GZC.SPOSOB_POMNIEJSZANIA, +byBoth};
    Radio Whole{owner, "zamawiać pełną ilość (nie pomniejszać)", GZC.SPOSOB_POMNIEJSZANIA, +notReduced};

    Panel Orders{owner}, Levels{owner}, Issues{owner};
    Radio All{owner, "wszystkie", GZC.JAKIE_ZAM_OD_ODBIORCOW, +allOrders};
    Radio Due{owner, "z terminem realizacji upływającym dnia", GZC.JAKIE_ZAM_OD_ODBIORCOW, +dueOrders};
    DateEntry Deadline{owner, "", GZC.TERMIN_REALIZACJI, {.tip = "Termin realizacji"}};
    Radio Marked{owner, "aktualnie zaznaczone", GZC.JAKIE_ZAM_OD_ODBIORCOW, +markedOrders};
    TrackbarControl OrdersLevel{owner, "", GZC.POZIOM_ZAMAWIANIA_ZAMODB, {.tip = "Część sumy zamówień"}};
    Label OrdersShare{owner, "", {.bold = true, .width = 5}};

    Radio Below{owner, "o stanie poniżej minimum", GZC.ZAM_TOWARY_MINMAX, +stockBelowMinimum};
    Radio BelowLevel{owner, "o stanie poniżej zaznaczonego", GZC.ZAM_TOWARY_MINMAX, +stockBelowLevel};
    Radio FreeBelow{owner, "o ilości dostępnej poniżej minimum", GZC.ZAM_TOWARY_MINMAX, +availableBelowMinimum};
    Radio FreeBelowLevel{owner, "o ilości dost. poniżej zaznaczonej", GZC.ZAM_TOWARY_MINMAX, +availableBelowLevel};
    TrackbarControl StockLevel{owner, "", GZC.POZIOM_ZAMAWIANIA_MINMAX, {.tip = "Poziom między minimum a maksimum"}};
    Label Least{owner, "Stan minimum"}, Most{owner, "Stan maksimum"}, StockShare{owner, "", {.bold = true, .width = 5}};

    DateEntry From{owner, "od daty", GZC.OKRES_ANALIZY_OD}, To{owner, "do daty", GZC.OKRES_ANALIZY_DO};
    Entry Days{owner, "ilość dni", GZC.DNI_PROGNOZY, {.picture = "@n4"}};
    Button Types{owner, "&Lista uwzględnianych typów dokumentów", {this, &Bases::chooseTypes}};
    FormulaPage Own{window, GZC};
};

class GenZam final : public WINDOWMANAGER {
public:
    GenZam() : WINDOWMANAGER("GenZam", "Generator zamówień do dostawców")
    {
        help("magzamgen.htm");
        Cancel.abandons = true;
        layout(column(tabs(Scope, tab(SuppliersTab, From), tab(AssortmentTab, Articles), tab(WarehousesTab, column(Stores, stretch()))),
                      Quantities, Money, row(Defaults, stretch(), Generate, Cancel)));
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        settingsRow = POBIERZIDFILTRAXML(subsystem, subsystem, "filtr", subsystem);
        takeStandards();
        const std::string kept = one<std::string>("select OPIS_DEFINICJI from TORVAN_FILTR_UZYTKOWNIKA where ID_FILTRA={} and ID_FIRMY={}"
                                                  " and ID_UZYTKOWNIKA={}",
                                                  settingsRow, GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA);
        if (!kept.empty()) XMLDOGRUPY(kept, GZC);
        GZC.WZOR = replaced(GZC.WZOR, ".", ",");
        load(false);
    }
    void Reset() override { Articles.FromAll.disabled = !From.onlyOne(); }

    void takeStandards()
    {
        constexpr int analysedDays = 30, forecastDays = 21, deliveryDays = 365;
        GZC = {};
        GZC.RODZAJE_TOWAROW = "10111";
        GZC.ZAM_OD_ODBIORCOW = 1;
        GZC.POZIOM_ZAMAWIANIA_ZAMODB = GZC.POZIOM_ZAMAWIANIA_MINMAX = 100;
        GZC.TERMIN_REALIZACJI = GZC.OKRES_ANALIZY_DO = GZC.DATA_DO = TODAY();
        GZC.OKRES_ANALIZY_OD = TODAY() - analysedDays;
        GZC.DATA_OD = TODAY() - deliveryDays;
        GZC.DNI_PROGNOZY = forecastDays;
        Wybor_typu_dokumentu_magazynowego(issues, GZC.DOK_ROZCHODU.maximum, GZC.DOK_ROZCHODU, true);
    }
    void load(bool preferMarked)
    {
        From.Selection.load();
        Articles.load();
        Stores.load();
        Quantities.load(preferMarked);
    }
    void restoreDefaults()
    {
        Update();
        if (!runOrWarn("delete from TORVAN_FILTR_UZYTKOWNIKA where ID_UZYTKOWNIKA={} and ID_FIRMY={}"
                       " and ID_FILTRA in (select ID_FILTRA from TORVAN_DEFINICJA_FILTRA where PODSYSTEM={})",
                       GLO::ID_UZYTKOWNIKA, GLO::ID_FIRMY, subsystem))
            return;
        takeStandards();
        load(true);
    }

    byte check()
    {
        if (GZC.RODZAJ_DOSTAWCY && !From.Selection.defined()) return refuse("Proszę zdefiniować wartość wybranego filtra dostawców!");
        if (GZC.FILTR_TOWAROW && !Articles.Selection.defined()) return refuse("Proszę zdefiniować wartość wybranego filtra asortymentu!");
        if (GZC.MAGAZYNY == markedWarehouses && !Stores.defined()) return refuse("Proszę zdefiniować filtr magazynów!", Stores.Which);
        return Quantities.check() == goOn ? Money.check() : notifyLevel;
    }
    void generate()
    {
        if (acceptTyped() != goOn || check() != goOn) return;
        Articles.store();
        Settings stored = GZC;
        stored.WZOR = replaced(GZC.WZOR, ",", ".");
        if (ZAPISZXMLFILTRUZYTKOWNIKA(settingsRow, subsystem, GRUPADOXML(stored)) && GenZam_Generuj(stored)) finish(completed);
    }

    Settings GZC;
    ref settingsRow;
    Sheet Scope{*this};
    Tab SuppliersTab{*this, "&Dostawcy"}, AssortmentTab{*this, "A&sortyment"}, WarehousesTab{*this, "&Magazyny"};
    Suppliers From{*this, GZC};
    Assortment Articles{*this, GZC};
    WarehouseSelection Stores{*this, GZC};
    Bases Quantities{*this, GZC};
    Currency Money{*this, GZC};
    Button Defaults{*this, "&Ustawienia domyślne", &GenZam::restoreDefaults, {.key = Key::Ctrl + 'U'}};
    Button Generate{*this, "&Generuj zamówienia", &GenZam::generate, {.key = Key::F10}};
    Button Cancel{*this, command::cancel, [this] { cancels(); }};
};
}
}

void GENZAM() { order_generator::GenZam{}.Run(); }
