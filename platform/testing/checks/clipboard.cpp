// The users' clipboards of positions.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfClipboard()
{
    const std::string rowsWhere = "select ID_POZYCJI_SCHOWKA from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU s where ";
    return {
        {"a clipboard row outlives article", missing("TORVAN_SCHOWEK_POZYCJI_DOKUMENTU", "ID_ARTYKULU", "ARTYKUL", "ID_ARTYKULU")},
        {"is listed in another warehouse than its article's: clipboard row",
         rowsWhere + "ID_MAGAZYNU is not (select a.ID_MAGAZYNU from ARTYKUL a where a.ID_ARTYKULU = s.ID_ARTYKULU)"},
        {"has no quantity, or more than all of it unrealized: clipboard row",
         rowsWhere + "ILOSC <= 0 or PRZELICZNIK <= 0 or NIEZREALIZOWANO < 0 or NIEZREALIZOWANO > ILOSC"},
        {"has no owner, source or valuation: clipboard row",
         rowsWhere + "ID_UZYTKOWNIKA is null or RODZAJ_DOKUMENTU not in ('ZAM', 'DM', 'DH') or WYCENA not in ('Z', 'S')"},
    };
}
const Subject registered{checksOfClipboard};
}
}
