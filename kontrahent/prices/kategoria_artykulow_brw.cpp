// The flat categories of a warehouse, with what they preset in a new article.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/cena_kategorii.hpp"
#include "platform/tables/kategoria_artykulu.hpp"

namespace {

void completeArticlesOf(ref category) { runOrWarn("call HX_UzupelnijCenyKategorii({})", category); }

// A new category uses every price column, with the markups of the default category; any category at least its default one.
void categoryStored(byte request)
{
    ART_DRZEWKO_LOADED = 0;
    ref category = KATART.ID_KATEGORII;
    if (request == deleteRecord) {
        runOrWarn("delete from CENA_KATEGORII where ID_KATEGORII={}", category);
        return;
    }
    runOrWarn("insert into CENA_KATEGORII (ID_KATEGORII, ID_CENY, NARZUT) select {}, c.ID_CENY, coalesce((select max(m.NARZUT)"
              " from CENA_KATEGORII m join KATEGORIA_ARTYKULU k on k.ID_KATEGORII=m.ID_KATEGORII"
              " where k.ID_MAGAZYNU={} and k.DOMYSLNA=1 and m.ID_CENY=c.ID_CENY), 0) from CENA c where ID_FIRMY={} and ({}=1 or ID_CENY={})"
              " and ID_CENY not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII={})",
              category, KATART.ID_MAGAZYNU, GLO::ID_FIRMY, request == insertRecord, KATART.ID_DOMYSLNEJ_CENY, category);
    completeArticlesOf(category);
    if (KATART.DOMYSLNA)
        runOrWarn("update KATEGORIA_ARTYKULU set DOMYSLNA=0 where ID_MAGAZYNU={} and ID_KATEGORII<>{}", KATART.ID_MAGAZYNU, category);
}

// The price columns of the category in KATART, and the markups with which its new articles start.
void editMarkups()
{
    ref category = KATART.ID_KATEGORII;
    const ref usualColumn = KATART.ID_DOMYSLNEJ_CENY;
    const std::string title = "Ceny kategorii " + CLIP(KATART.NAZWA), columns = pricing::columnsQuery();
    std::string name;
    auto fill = [&](Row& row) {
        name = one<std::string>("select NAZWA from CENA where ID_CENY={}", CENK.ID_CENY);
        row.bold = CENK.ID_CENY == usualColumn;
    };
    ref edited;
    auto fault = [&]() -> std::string {
        if (CENK.NARZUT < -100) return "Narzut nie może być mniejszy niż -100%!";
        bool twice = CENK.ID_CENY != edited
                     && one<bool>("select 1 from CENA_KATEGORII where ID_KATEGORII={} and ID_CENY={}", category, CENK.ID_CENY);
        return twice ? "Kategoria ma już tę cenę!" : "";
    };
    DictionaryWindow(
        {.procedure = "Cena_Kategorii_Brw",
         .title = title,
         .formTitle = "Cena kategorii",
         .record = CENK,
         .columns = {{"Nazwa ceny", name, "", 30}, {"Narzut %", CENK.NARZUT, "@n-10_`2"}},
         .list = {.range = {{CENK.ID_KATEGORII, category}}, .row = fill},
         .inputs = {{"&Cena", CENK.ID_CENY, Dictionary::required | Dictionary::fixedInUse, Dictionary::Look::Choice, columns},
                    {"&Narzut na cenę zakupu [%]", CENK.NARZUT, Dictionary::optional, Dictionary::Look::Entry, "", "@n-10_`2"}},
         .rights = only("Konfig"),
         .key = CENK.ID_CENY,
         .kept = [&] { return CENK.ID_CENY == usualColumn; },
         .prepare = [&](byte request) { edited = request == insertRecord ? ref() : CENK.ID_CENY; },
         .fault = fault,
         .stored =
             [&](byte request) {
                 if (request != deleteRecord) completeArticlesOf(category);
             }})
        .Run();
}

class FlatCategories final : public DictionaryWindow {
public:
    explicit FlatCategories(Dictionary described) : DictionaryWindow(std::move(described))
    {
        Buttons.needRows({&Markups});
        Rows.Popup.add(Markups);
        layout(column(row(Sorting, stretch(), Markups), Rows, Buttons));
    }
private:
    // A markup and a sale price tell the purchase price.
    Button Markups{
        *this, "Ceny i &narzuty", editMarkups, {.hidden = !may("ArtykCenOZ", GLO::ID_MAGAZYNU), .icon = "marza", .key = Key::Ctrl + 'N'}};
};

}

void KATEGORIA_ARTYKULOW_BRW(ref warehouse, text condition)
{
    using enum Dictionary::Look;
    constexpr text rates = "select KOD_VAT, KOD_VAT from STAWKA_VAT where AKTYWNY=1 order by STAWKA desc, KOD_VAT";
    const std::string columns = pricing::columnsQuery();
    FlatCategories({.procedure = "Kategoria_Artykulow_Brw",
                    .title = "Kategorie asortymentowe",
                    .formTitle = "Kategoria asortymentowa",
                    .record = KATART,
                    .columns = {{"Nazwa", KATART.NAZWA, "", 40}, {"VAT sprzedaży", KATART.KOD_VAT}, {"VAT zakupu", KATART.KOD_VAT_ZAK}},
                    .list = {.sorts = {{"nazwa", {KATART.NAZWA}}},
                             .range = {{KATART.ID_MAGAZYNU, warehouse}},
                             .filter = std::string(condition),
                             .row = [](Row& row) { row.bold = KATART.DOMYSLNA; }},
                    .inputs = {{"&Nazwa", KATART.NAZWA, Dictionary::unique},
                               {"VAT &sprzedaży", KATART.KOD_VAT, Dictionary::optional, Choice, rates},
                               {"VAT za&kupu", KATART.KOD_VAT_ZAK, Dictionary::optional, Choice, rates},
                               {"&Cena domyślna", KATART.ID_DOMYSLNEJ_CENY, Dictionary::optional, Choice, columns},
                               {"Wzór &indeksu katalogowego", KATART.MASKA_I_KATALOG},
                               {"Wzór indeksu &handlowego", KATART.MASKA_I_HANDL},
                               {"&Domyślna", KATART.DOMYSLNA, Dictionary::optional, Check}},
                    .rights = only("Konfig"),
                    .uses = {{"ID_KATEGORII", "ARTYKUL"}, {"ID_KATEGORII", "CENA_GRUPY"}},
                    .stored = categoryStored})
        .Run();
}
