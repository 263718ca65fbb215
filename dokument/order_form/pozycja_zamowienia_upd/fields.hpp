// The two groups of the position's form: each shows its part of the draft, takes what is typed and checks it.
#pragma once
#include "dokument/order_form/pozycja_zamowienia_upd/draft.hpp"

namespace order_form {

constexpr int amountWidth = 14;

class Quantities : public Component {
public:
    // `entered` may refuse the ordered quantity with 5, before it is checked.
    Quantities(WINDOWMANAGER&, Draft&, Handler entered);
    Node place() override { return formOf(2, Ordered, row(Unit, ChooseUnit), ToReserve, InStorageUnits); }
    void open() override;
    void prepare() override;
    byte check();  // 5 = refused and told
private:
    byte takeOrdered();
    byte takeInStorageUnits();
    void chooseUnit();
    WINDOWMANAGER& window;
    Draft& draft;
    Handler entered;
public:
    Entry Ordered{
        owner, "Ilość &zamówiono", draft.ordered, {.accepted = {this, &Quantities::takeOrdered}, .bold = true, .width = amountWidth}};
    Entry ToReserve{owner, "Ilość do r&ezerwacji", draft.toReserve, {.accepted = {&draft, &Draft::compute}, .width = amountWidth}};
private:
    Entry Unit{owner, "Jednostka miary", POZZ.JEDNOSTKA, {.readOnly = true, .skipped = true, .width = 10}};
    Button ChooseUnit{owner,
                      "",
                      {this, &Quantities::chooseUnit},
                      {.icon = "folder", .key = Key::Alt + 'J', .skipped = true, .tip = "Wybierz lub przelicz jednostki Alt+J"}};
    Entry InStorageUnits{
        owner, "Il. zam. w j.magazyn.", POZZ.ZAMOWIONO, {.accepted = {this, &Quantities::takeInStorageUnits}, .width = amountWidth}};
};

class Prices : public Component {
public:
    Prices(WINDOWMANAGER&, Draft&);
    Node place() override;
    void open() override;
    void prepare() override;
    byte check();             // 5 = refused and told
    void show(byte request);  // the article's prices, to choose from or to view
    Panel Whole{owner, "Cena i wartość"};
private:
    byte takePrice();
    byte takeOtherPrice();
    void takeStoragePrice();
    void chooseVat();
    void convertDiscount();
    Draft& draft;
    std::optional<decimal> agreed;  // a price below the purchase price that the user has stood by

    Entry Name{owner, "Cena z rubryki", draft.NAZWA_CENY, {.readOnly = true, .skipped = true, .width = 24}};
    Button Choose{
        owner, "", [this] { show(selectRecord); }, {.icon = "folder", .key = Key::Alt + 'C', .skipped = true, .tip = "Wybór ceny Alt+C"}};
    Label ListCurrency{owner, "", draft.WAL_CENY};
    Label Source{owner, "", {.tip = "Opis ceny"}};
    Entry Price{owner, "Cena &netto", draft.price, {.accepted = {this, &Prices::takePrice}, .bold = true, .width = amountWidth}};
    Label Currency{owner, "", ZAM.SYM_WAL};
    Entry Vat{owner, "Stawka VAT [kod]", POZZ.KOD_VAT, {.readOnly = true, .skipped = true, .width = 6}};
    Button ChooseVat{
        owner, "", {this, &Prices::chooseVat}, {.icon = "folder", .key = Key::Alt + 'S', .skipped = true, .tip = "Wybierz stawkę VAT"}};
    Entry OtherPrice{owner, "Cena &brutto", draft.otherPrice, {.accepted = {this, &Prices::takeOtherPrice}, .width = amountWidth}};
    Spin Discount{owner, "Rabat/N&arzut [-/+]", POZZ.NARZUT, {.accepted = {&draft, &Draft::compute}, .picture = "@n-9_`2", .width = 8}};
    Label Percent{owner, "%"};
    Button Convert{owner,
                   "",
                   {this, &Prices::convertDiscount},
                   {.icon = "rozlicz2", .key = Key::Alt + 'R', .skipped = true, .tip = "<Alt+R> Ustaw rabat / narzut"}};
    Entry StorageNet{
        owner, "C. netto w j. magaz.", draft.CENANETTOJM, {.accepted = {this, &Prices::takeStoragePrice}, .width = amountWidth}};
    Entry StorageGross{
        owner, "C. brutto w j.magaz.", draft.CENABRUTTOJM, {.accepted = {this, &Prices::takeStoragePrice}, .width = amountWidth}};
    Entry DiscountedNet{owner, "", draft.CENA_NETTO_ZRABATEM, {.readOnly = true, .skipped = true, .width = amountWidth}};
    Entry DiscountedGross{owner, "", draft.CENA_BRUTTO_ZRABATEM, {.readOnly = true, .skipped = true, .width = amountWidth}};
    Entry NetValue{owner,
                   "Wartość netto",
                   draft.WART_NETTO,
                   {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = amountWidth}};
    Entry GrossValue{owner,
                     "Wartość brutto",
                     draft.WART_BRUTTO,
                     {.bold = true, .picture = money, .readOnly = true, .skipped = true, .width = amountWidth}};
};

}
