// The flat categories of a warehouse, with what they preset in a new article.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/mirsalo/dictionary.hpp"
#include "platform/tables/kategoria_artykulu.hpp"

namespace {

// A new category uses every price column; any category at least its default one.
void afterStoring(byte request)
{
    ART_DRZEWKO_LOADED = 0;
    ref category = KATART.ID_KATEGORII;
    if (request == deleteRecord) {
        runOrWarn("delete from CENA_KATEGORII where ID_KATEGORII={}", category);
        return;
    }
    runOrWarn("insert into CENA_KATEGORII (ID_KATEGORII, ID_CENY) select {}, ID_CENY from CENA where ID_FIRMY={} and ({}=1 or ID_CENY={}) "
              "and ID_CENY not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII={})",
              category, GLO::ID_FIRMY, request == insertRecord, KATART.ID_DOMYSLNEJ_CENY, category);
    if (KATART.DOMYSLNA)
        runOrWarn("update KATEGORIA_ARTYKULU set DOMYSLNA=0 where ID_MAGAZYNU={} and ID_KATEGORII<>{}", KATART.ID_MAGAZYNU, category);
}

}

void KATEGORIA_ARTYKULOW_BRW(ref warehouse, text condition)
{
    using enum Dictionary::Look;
    constexpr text rates = "select KOD_VAT, KOD_VAT from STAWKA_VAT where AKTYWNY=1 order by STAWKA desc, KOD_VAT";
    const std::string columns = pricing::columnsQuery();
    DictionaryWindow({.procedure = "Kategoria_Artykulow_Brw",
                      .title = "Kategorie artykułów",
                      .formTitle = "Kategoria artykułów",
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
                      .uses = {{"ID_KATEGORII", "ARTYKUL"}, {"ID_KATEGORII", "CENA_GRUPY"}},
                      .stored = afterStoring})
        .Run();
}
