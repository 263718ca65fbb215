// The price column and discount that a price group gets for a whole category.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/cena_grupy.hpp"

namespace {

class CenaGrupyUpd final : public WINDOWMANAGER {
public:
    CenaGrupyUpd() : WINDOWMANAGER("Cena_Grupy_Upd", "Cena dla grupy")
    {
        edits(CENGR);
        Column.setChoices(choicesOf(pricing::columnsQuery()));
        layout(column(form(PriceGroup, Category, Column, Discount), Buttons));
    }
private:
    byte check() { return CENGR.UPUST >= -100 ? goOn : refuse("Rabat nie może przekraczać 100%!", Discount); }

    std::string groupName = FUNCSQL("select NAZWA from GRUPA_KONTRAHENTA where ID_GRUPY={}", CENGR.ID_GRUPY);
    std::string categoryName = FUNCSQL("select NAZWA from KATEGORIA_ARTYKULU where ID_KATEGORII={}", CENGR.ID_KATEGORII);
    Label PriceGroup{*this, "Grupa cenowa", groupName, {.bold = true}};
    Label Category{*this, "Kategoria", categoryName};
    DropList Column{*this, "&Cena", CENGR.ID_CENY};
    Entry Discount{*this, "&Rabat (-) lub narzut [%]", CENGR.UPUST, {.picture = pricing::percentPicture}};
    FormButtons Buttons{*this, &CenaGrupyUpd::check};
};

}

void CENA_GRUPY_UPD() { CenaGrupyUpd{}.Run(); }
