#include "platform/procedures/common/copying.hpp"
#include "platform/engine/schema.hpp"
#include <algorithm>
#include <map>
#include <tuple>

namespace {
// Besides its terms: article, quantity, unit and price go with the call that adds a position, so that the rules of a new one see them.
const std::string ofPosition =
    "OPIS, NR_SERII, DATA_WAZNOSCI, OPIS_CENY, AKT_CEN_PRZY_DOSTAWIE, CN_SPRZ_PZ, CB_SPRZ_PZ, CENA_N_KGO, CENA_B_KGO, I_PODLEGA_DEKLARACJI,"
    " AKCYZA, I_KOD_KRAJU_PRZEZ_WYS, I_KOD_DOSTAWY, I_KOD_TRANSAKCJI, I_KOD_CN, I_KOD_TRANSPORTU, I_KOD_KRAJU_POCH, I_MASA_NETTO, "
    + additionalFieldColumns;
// Whose, when, how numbered and in what state is for the copy itself.
const std::string ofHeader =
    "ID_PLATNIKA, ID_KONTRAHENTA2, ID_PRACOWNIKA, ID_RACHUNKU, ID_BANKU, OBLICZANIE_WG_CEN, FORMA_PLATNOSCI, MIEJSCE, ODEBRAL, UWAGI,"
    " NARZUT_RABAT, DOK_WAL, DOK_WAL_KRAJOWY, SYM_WAL, PRZELICZNIK_WAL, DATA_KURS_WAL, PRZELICZNIK_WAL_PZ, DATA_KURS_WAL_PZ, SYM_WAL_DM,"
    " PRZELICZNIK_WAL_DM, MP, GRUPUJ_POZYCJE, TROJSTRONNY_UE, WEWNETRZNY, MARZOWY, MARZOWY_OPIS, UPROSZCZONY, METODA_KASOWA, ODWROTNY, "
    + additionalFieldColumns;

std::vector<std::string> namesIn(text list) { return split(replaced(list, " ", ""), ','); }
}

std::string detailsOf(text from, text into, text leftOut)
{
    // Asked for each position that is copied.
    static thread_local std::map<std::tuple<std::string, std::string, std::string>, std::string> known;
    std::string& list = known[{std::string(from), std::string(into), std::string(leftOut)}];
    if (!list.empty()) return list;
    const std::vector<std::string> besides = namesIn(leftOut);
    for (const std::string& name : namesIn(startsWith(from, "DOKUMENT") ? ofHeader : ofPosition))
        if (std::ranges::find(besides, name) == besides.end() && findColumn(tableNamed(from), name) && findColumn(tableNamed(into), name))
            list += (list.empty() ? "" : ", ") + name;
    return list;
}

void copyDetails(Server& db, text from, ref original, text into, ref copy, text leftOut)
{
    copyThese(db, from, original, into, copy, detailsOf(from, into, leftOut));
}

void copyThese(Server& db, text from, ref original, text into, ref copy, const std::string& columns)
{
    db.run("update " + std::string(into) + " set (" + columns + ") = (select " + columns + " from " + std::string(from)
           + whereId(from, original) + ")" + whereId(into, copy));
}
