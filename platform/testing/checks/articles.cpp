// Nothing hangs on an article that is gone, and an article names nothing that is.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::string noArticle(const std::string& table, const std::string& column = "ID_ARTYKULU")
{
    return missing(table, column, "ARTYKUL", "ID_ARTYKULU");
}
std::string noUnit(const std::string& table, const std::string& column) { return missing(table, column, "JEDNOSTKA", "ID_JEDNOSTKI"); }

std::vector<Check> checksOfArticles()
{
    return {
        {"a price outlives article", noArticle("CENA_ARTYKULU")},
        {"rows as they were before a change outlive it: form",
         "select FORMULARZ from T_KARTOTEKA where FORMULARZ not in (select 'ARTYKUL ' || ID_ARTYKULU from ARTYKUL where SEMAFOR is not null"
         " union select 'KONTRAHENT ' || ID_KONTRAHENTA from KONTRAHENT where SEMAFOR is not null)"},
        {"a unit outlives article", noArticle("JEDNOSTKA")},
        {"a barcode outlives article", noArticle("KOD_KRESKOWY")},
        {"two articles of a warehouse have one number for the scales: PLU",
         "select PLU from ARTYKUL where PLU > 0 group by ID_MAGAZYNU, PLU having count(*) > 1"},
        {"shows the barcode of another: article",
         "select a.ID_ARTYKULU from ARTYKUL a join KOD_KRESKOWY k using (ID_MAGAZYNU, KOD_KRESKOWY) where k.ID_ARTYKULU <> a.ID_ARTYKULU"},
        {"a substitute outlives article", noArticle("ZAMIENNIK") + " union " + noArticle("ZAMIENNIK", "ID_ZAMIENNIKA")},
        {"a link outlives article", noArticle("ARTYKUL_WIAZANY") + " union " + noArticle("ARTYKUL_WIAZANY", "ID_ARTYKULU_WIAZ")},
        {"a variant outlives product", noArticle("PRODUKT_WARIANT")},
        {"a component outlives variant", missing("DEFINICJA_PRODUKTU", "ID_WARIANTU", "PRODUKT_WARIANT", "ID_WARIANTU")},
        {"a packaging is invoiced as missing article", noArticle("ARTYKUL", "ID_OPAKOWANIA_REF")},
        {"a barcode names missing unit", noUnit("KOD_KRESKOWY", "ID_JEDNOSTKI")},
        {"an article is kept in a unit that the dictionary lacks",
         missing("ARTYKUL", "ID_JEDNOSTKI", "JEDNOSTKA_PODSTAWOWA", "ID_JEDNOSTKI")},
        {"an article proposes missing unit", noUnit("ARTYKUL", "ID_JEDNOSTKI_ZAK") + " union " + noUnit("ARTYKUL", "ID_JEDNOSTKI_SPRZ")
                                                 + " union " + noUnit("ARTYKUL", "ID_JEDNOSTKI_REF")},
    };
}
const Subject registered{checksOfArticles};
}
}
