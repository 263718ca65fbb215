// The storage unit and all prices.
#pragma once
#include "kontrahent/articles/artykul_upd/editing.hpp"
#include "kontrahent/articles/artykul_upd/saleprices.hpp"
#include "platform/kadris/lists.hpp"

namespace article_form {

class PurchasePrices : public Page {
public:
    PurchasePrices(Editing& editing, SalePrices& prices) : Page(editing), prices(prices) {}
    Node place() override;
    void open() override;
    void reset() override;
    byte checkCurrency();
private:
    using Money = SalePrices::Money;
    using Side = SalePrices::Side;
    Setup price(Entry&, Money, Side);
    void switchCurrency();
    void chooseCurrency();
    void convert();
    SalePrices& prices;
    byte inCurrency = 0;
    Panel All{window, "Ceny zakupu w jedn. mag.", {.column = ART.CENA_ZAKUPU_NETTO}}, Base{window, "Cennik w walucie bazowej"};
    Check FollowDeliveries{window, "Modyfikacja cen przy dostawach", ART.AKT_CEN_PRZY_DOSTAWIE};
    DateEntry ChangedOn{window, "Data ostatniej zmiany", ART.DATA_ZM_CZ};
    Entry Net{window, "Cena zakupu &netto", ART.CENA_ZAKUPU_NETTO, price(Net, Money::base, Side::net)};
    Entry Gross{window, "Cena zakupu &brutto", ART.CENA_ZAKUPU_BRUTTO, price(Gross, Money::base, Side::gross)};
    Check InCurrency{window, "&Waluta", inCurrency, {.accepted = {this, &PurchasePrices::switchCurrency}}};
    PickEntry Currency{window, "Symbol", ART.SYM_WAL, {this, &PurchasePrices::chooseCurrency}, shownName(4)};
    Button Convert{
        window, "Przelicz", {this, &PurchasePrices::convert}, {.icon = "refresh2", .tip = "Ceny w walucie bazowej po aktualnym kursie"}};
    Entry CurrencyNet{window, "Netto w walucie", ART.C_ZAKUPU_NETTO_WAL, price(CurrencyNet, Money::currency, Side::net)};
    Entry CurrencyGross{window, "Brutto w walucie", ART.C_ZAKUPU_BRUTTO_WAL, price(CurrencyGross, Money::currency, Side::gross)};
    DropList Kept{window,
                  "Ceny sprzedaży przeliczą się &algorytmem",
                  prices.keepSalePrices,
                  "narzuty i marże|#0|ceny sprzedaży|#1",
                  {.tip = "Przy zmianie cen zakupu, ceny sprzedaży przeliczą się algorytmem, który zachowuje to, co tu wybrano"}};
};

// A row for each price column of the article's category.
class SalePriceList : public Page {
public:
    SalePriceList(Editing& editing, SalePrices& prices) : Page(editing), prices(prices) {}
    Node place() override;
    void open() override;
    void reset() override;
    byte checkDefault();
    Control* saleVat = nullptr;  // gets the focus when it is missing
private:
    struct Line {
        ref column;
        std::string name, currency;
        bool dependent = false;
        byte followsDeliveries = 1;
        Decimal<2> net, gross, markup, margin;
    };
    void read();
    void fill(Row&);
    const Line* highlighted();
    void change();
    void toggleDefault();
    SalePrices& prices;
    std::vector<Line> lines;
    Line line;
    std::string readFor;
    Panel All{window, "Ceny sprzedaży w jedn. mag."};
    MemoryList Lines{window,
                     lines,
                     line,
                     {{"Nazwa ceny", line.name, "", 18},
                      {"Wal.", line.currency, "", 4},
                      {.header = "M", .field = line.followsDeliveries, .picture = Column::iconOnly, .tip = "Modyfikacja przy dostawach"},
                      {"Cena netto", line.net, "@n11_`2"},
                      {"Cena brutto", line.gross, "@n11_`2"},
                      {"Narzut %", line.markup, "@n-9_`2"},
                      {"Marża %", line.margin, "@n-9_`2"}},
                     {this, &SalePriceList::fill}};
    Button Change{window, command::change, {this, &SalePriceList::change}, {.column = ART.ID_CENY_DOM}};
    Button Default{
        window, "Ustaw domyślną", {this, &SalePriceList::toggleDefault}, {.column = ART.ID_CENY_DOM, .icon = "32redchk", .key = Key::F4}};
    Entry LeastMarkup{window, "Min. narzut [%]", ART.MIN_NARZUT, {.picture = "@n-9_`2"}};
    Check Discounted{window, "Włącz rabatowanie", ART.PODLEGA_RABATOWANIU};
};

class Promotion : public Page {
public:
    explicit Promotion(Editing& editing) : Page(editing) {}
    Node place() override;
    void open() override;
    void reset() override;
    byte check();
private:
    void takeSwitch();
    void takeNet();
    void takeGross();
    byte inForce = 0;
    Check InForce{window, "Cena p&romocyjna", inForce, {.accepted = {this, &Promotion::takeSwitch}, .column = ART.PROMOCJA_OD}};
    Panel Terms{window, "Zakres promocji"};
    DateEntry From{window, "Data od", ART.PROMOCJA_OD}, To{window, "Data do", ART.PROMOCJA_DO};
    Entry Net{window, "Cena netto", ART.CENA_PROMOCJI_N, {.accepted = {this, &Promotion::takeNet}, .picture = pricePicture, .width = 11}};
    Entry Gross{
        window, "Cena brutto", ART.CENA_PROMOCJI_B, {.accepted = {this, &Promotion::takeGross}, .picture = pricePicture, .width = 11}};
    Check Discounted{window, "Cena promocyjna podlega rabatom", ART.PROMOCJA_RABAT};
    Entry Percent{window, "Narzut/rabat % [+/-]", ART.PROMOCJA_PROCENT, {.picture = "@n-7_`2"}};
};

class PricesPage : public Page {
public:
    PricesPage(Editing& editing, SalePrices& prices) : Page(editing), Purchase(editing, prices), Sale(editing, prices) {}
    Node place() override;
    void open() override;

    Tab Own{window, "&2) Jednostki i ceny"};
    PickEntry Unit{window, "Jedn. &magazynowania", unitName, {this, &PricesPage::chooseUnit}, shownName(14)};
    PurchasePrices Purchase;
    SalePriceList Sale;
    Promotion Promoted{editing};
private:
    void chooseUnit();
    void followUnit(ref former);
    Handler opening(void (*list)());
    std::string unitName;
    Button OtherUnits{window, "Inne &jednostki", {}, {.key = Key::Ctrl + 'J'}};
    Button ForGroups{window, "Dla grup kontrahentów", {}, {.key = Key::Ctrl + 'G'}};
    Button ForContractors{window, "Dla kontrahentów", {}, {.key = Key::Ctrl + 'K'}};
    Check NoIndividualPrices{window, "Wyłącz cenniki indywidualne", ART.WYLACZ_CENY_IND};
};

}
