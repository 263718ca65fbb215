// Substitutes, variants of a product, linked articles, and the order in which deliveries are issued.
#pragma once
#include "kontrahent/articles/artykul_upd/editing.hpp"
#include "kontrahent/articles/artykul_upd/saleprices.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/tables/artykul_wiazany_v.hpp"

namespace article_form {

class DefinitionsPage : public Page {
public:
    DefinitionsPage(Editing& editing, SalePrices& prices) : Page(editing), prices(prices) {}
    Node place() override;
    void open() override;
    void reset() override;
    byte checkInvoicedGoods();
    Control* storageUnit = nullptr;  // gets the focus when it is missing
private:
    void showVariants();
    void takeCost();
    void deleteDefinition();
    void switchGoods();
    void chooseGoods();
    void fill(Row&);
    void editLink();

    SalePrices& prices;
    ref article;
    bool invoicesPackaging = false;
    byte hasGoods = 0;
    std::string goodsName;
    Decimal<4> ilosc_w_jed;
    Tab Own{window, "&3) Definicje"};
    Button Substitutes{window, "Lista zamienników", {}, {.key = Key::Ctrl + 'M'}};
    Entry FirstSubstitute{window, "Pierwszy zamiennik", ART.IND_KAT_TOWAR_ZAST, shownName(16)};
    Button Variants{
        window, "Definicja wariantów produktu", {this, &DefinitionsPage::showVariants}, {.icon = "skladnik", .key = Key::Ctrl + 'D'}};
    Button DeleteVariants{window, "", {this, &DefinitionsPage::deleteDefinition}, {.icon = "usun2", .tip = "Usuń definicję produktu"}};
    Panel Goods{window, "Towar skojarzony (fakturowanie opakowań)"};
    Check HasGoods{window, "&Opakowanie", hasGoods, {.accepted = {this, &DefinitionsPage::switchGoods}}};
    PickEntry GoodsName{window, "Towar", goodsName, {this, &DefinitionsPage::chooseGoods}, shownName(40)};
    Label IsGoods{window, "Towar skojarzony (fakturowanie opakowań)", {.bold = true}};
    Panel Linked{window};
    Sheet LinkKinds{window};
    Tab LinkedSale{window, "&Sprzedaż wiązana"}, LinkedPackaging{window, "Po&wiązane opakowania"};
    Browse Links{window,
                 ARTWV,
                 {{"Magazyn", ARTWV.MAGAZYN, "", 16},
                  {"Nazwa art.", ARTWV.NAZWA, "", 26},
                  {"Indeks kat.", ARTWV.INDEKS_KATALOGOWY, "", 12},
                  {"Ilość", ARTWV.ILOSC, "@n10_`4"},
                  {"Ilość min.", ARTWV.ILOSC_MIN, "@n10_`4"},
                  {"j.m.", ARTWV.JEDNOSTKA_WIAZ, "", 5},
                  {"Z.", ARTWV.ZAOKRAGLENIE, Column::iconOnly},
                  {"Ilość powiąz. w j.m.", ilosc_w_jed, "@n12_`4"},
                  {"Ilość powiąz. w j. mag.", ARTWV.ILOSC_WIAZ, "@n12_`4"}},
                 {.sorts = {{"nazwa", {ARTWV.NAZWA}, Locator::Step}},
                  .range = {{ARTWV.ID_ARTYKULU, article}},
                  .row = {this, &DefinitionsPage::fill},
                  .form = {askedByWindow, {this, &DefinitionsPage::editLink}}}};
    ListButtons LinkButtons{window, Links};
    DropList Withdrawal{window, "&Zasada zdejmowania", ART.ZASADA_ZDEJMOWANIA_ZE_STANU};
    Check ChosenDeliveries{window, "Wymuszaj wybór z dostawy", ART.WYMUSZAJ_DOSTAWY};
};

}
