#include "kontrahent/articles.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"

// A category that names no columns takes no prices away.
bool lossOfPricesRefused(ref category, const std::string& articles)
{
    std::string lost;
    for (const auto& [column] : rows<std::string>(
             "select NAZWA from CENA where ID_CENY in (select ID_CENY from CENA_ARTYKULU where CENA_NETTO<>0 and ID_ARTYKULU in " + articles
             + sqlText(") and ID_CENY not in (select ID_CENY from CENA_KATEGORII where ID_KATEGORII={})"
                       " and exists (select 1 from CENA_KATEGORII where ID_KATEGORII={}) order by KOLEJNOSC, ID_CENY",
                       category, category)))
        lost += (lost.empty() ? "" : ", ") + CLIP(column);
    return !lost.empty()
           && !confirmed("Wybrana kategoria nie ma cen: " + lost + ".|Zostaną one usunięte z kartoteki. Czy mimo to zmienić kategorię?");
}
