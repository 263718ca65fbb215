// Prices know each delivery that counts for them, by its last correction. What an open edit may still change is left out.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfPrices()
{
    const std::string counts =
        "(p.RODZAJ_POZYCJI = 'P' and p.TRYBREJESTRACJI = Registration::ordinary and p.ILOSC > 0 and p.AKT_CEN_PRZY_DOSTAWIE"
        " and iif(p.CENA_NETTO_WAL <> 0, p.CENA_NETTO_WAL_R, p.CENA_NETTO_R) > 0.01)";
    return {{"prices go by another day or price than it has: delivery",
             "select p.ID_POZ_ORYGINALNEJ from A1_POZYCJA p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
             " left join CENA_DOSTAWY n on n.ID_POZ_DOK_MAG = p.ID_POZ_ORYGINALNEJ where d.RODZAJ_DOKUMENTU in ('PZ', 'MP')"
             " and d.FLAGA_STANU = EditState::atRest and p.ID_OST_KOREKTY = p.ID_POZ_DOK_MAG and (ifnull(n.DATA, 0) <> iif("
                 + counts + ", p.DATA, 0) or (" + counts + " and n.CENA_NETTO <> round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4)))"},
            {"a price outlives delivery", noPosition("CENA_DOSTAWY", "ID_POZ_DOK_MAG") + " union "
                                              + missing("CENA_SPRZED_DOSTAWY", "ID_POZ_DOK_MAG", "CENA_DOSTAWY", "ID_POZ_DOK_MAG")},
            {"two discounts begin at the same value, or one exceeds it: threshold",
             "select max(ID_PROGU) from PROGI_RABATOWE group by ID_FIRMY, WARTOSC_OD having count(*) > 1 or min(RABAT) < -100"}};
}
const Subject registered{checksOfPrices};
}
}
