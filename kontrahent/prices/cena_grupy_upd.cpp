// The price column and discount that a price group gets for a whole category, and the list of these in the current warehouse.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/kadris/browse.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/cena_grupy.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"
#include "platform/tables/kategoria_artykulu.hpp"

namespace {

constexpr text usualColumn = "(domyślna cena artykułu)";

class CenaGrupyUpd final : public WINDOWMANAGER {
public:
    CenaGrupyUpd() : WINDOWMANAGER("Cena_Grupy_Upd", "Cena dla grupy")
    {
        edits(CENGR);
        std::vector<Choice> columns = choicesOf(pricing::columnsQuery());
        columns.insert(columns.begin(), {std::string(usualColumn), ref()});
        Column.setChoices(std::move(columns));
        layout(column(form(PriceGroup, Category, Column, Discount), Buttons));
    }
private:
    byte check() { return CENGR.UPUST >= -100 ? goOn : refuse("Rabat nie może przekraczać 100%!", Discount); }

    std::string groupName = one<std::string>("select NAZWA from GRUPA_KONTRAHENTA where ID_GRUPY={}", CENGR.ID_GRUPY);
    std::string categoryName = one<std::string>("select NAZWA from KATEGORIA_ARTYKULU where ID_KATEGORII={}", CENGR.ID_KATEGORII);
    Label PriceGroup{*this, "Grupa cenowa", groupName, {.bold = true}};
    Label Category{*this, "Kategoria", categoryName};
    DropList Column{*this, "&Cena", CENGR.ID_CENY};
    Entry Discount{*this, "&Rabat (-) lub narzut [%]", CENGR.UPUST, {.picture = pricing::percentPicture}};
    FormButtons Buttons{*this, &CenaGrupyUpd::check};
};

class CategoryPrices final : public WINDOWMANAGER {
public:
    CategoryPrices() : WINDOWMANAGER("Cena_Grupy_Brw", "Ceny grupy na kategorie asortymentowe")
    {
        help("kar_tow_ceny.htm");
        Rows.VIEWMANAGER::key = CENGR.ID_KATEGORII;
        layout(column(Heading, Rows, Buttons));
    }
private:
    void fill(Row&)
    {
        category = one<std::string>("select NAZWA from KATEGORIA_ARTYKULU where ID_KATEGORII={}", CENGR.ID_KATEGORII);
        price = CENGR.ID_CENY ? one<std::string>("select NAZWA from CENA where ID_CENY={}", CENGR.ID_CENY) : std::string(usualColumn);
    }
    // Picking a category that has its terms already opens those.
    void edit()
    {
        if (GLOBALREQUEST == insertRecord) {
            if (!picked([] { KATEGORIA_ARTYKULOW_BRW(GLO::ID_MAGAZYNU); })) return;
            CENGR.clear();
            CENGR.ID_GRUPY = group;
            CENGR.ID_KATEGORII = KATART.ID_KATEGORII;
            GLOBALREQUEST = CENGR.fetch(CENGR.ID_KATEGORII, CENGR.ID_GRUPY) == 0 ? changeRecord : insertRecord;
        }
        CENA_GRUPY_UPD();
    }

    ref group = GRU.ID_GRUPY;
    std::string groupName = GRU.NAZWA, category, price;
    Label Heading{*this, "Grupa cenowa", groupName, {.bold = true}};
    Browse Rows{
        *this,
        CENGR,
        {{"Kategoria", category, "", 30}, {"Cena", price, "", 24}, {"Rab./Narz.", CENGR.UPUST, pricing::percentPicture}},
        {.range = {{CENGR.ID_GRUPY, group}},
         .filter = sqlText("A.ID_KATEGORII in (select ID_KATEGORII from KATEGORIA_ARTYKULU where ID_MAGAZYNU={})", GLO::ID_MAGAZYNU),
         .row = &CategoryPrices::fill,
         .form = {only("ArtykCenES", GLO::ID_MAGAZYNU), &CategoryPrices::edit}}};
    ListButtons Buttons{*this, Rows};
};

}

void CENA_GRUPY_UPD() { CenaGrupyUpd{}.Run(); }
void pricing::showGroupsCategoryPrices() { CategoryPrices{}.Run(); }
