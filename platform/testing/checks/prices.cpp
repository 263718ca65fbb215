// Prices know the latest delivery of their article, and what was bought before internal receipts. What an open edit may still change is
// left out.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfPrices()
{
    const std::string latest =
        "(select p.ID_ARTYKULU as ARTICLE, p.ID_POZ_ORYGINALNEJ as FIRST, round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4) as PRICE,"
        " row_number() over (partition by p.ID_ARTYKULU order by o.ID_TYPU in (select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO"
        " where SYGNATURA = 'PW'), p.DATA desc, p.ID_POZ_ORYGINALNEJ desc) as TURN from A1_POZYCJA p"
        " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO join DOKUMENT_MAGAZYNOWY o"
        " on o.ID_DOK_MAGAZYNOWEGO = coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO) where d.RODZAJ_DOKUMENTU in ('PZ', 'MP')"
        " and p.ID_OST_KOREKTY = p.ID_POZ_DOK_MAG and p.TRYBREJESTRACJI = Registration::ordinary and p.ILOSC > 0"
        " and iif(p.CENA_NETTO_WAL <> 0, p.CENA_NETTO_WAL_R, p.CENA_NETTO_R) > 0.01"
        " and p.AKT_CEN_PRZY_DOSTAWIE)";
    return {{"follows another delivery than the latest: article",
             "select a.ID_ARTYKULU from ARTYKUL a left join " + latest
                 + " l on l.ARTICLE = a.ID_ARTYKULU and l.TURN = 1 left join CENA_Z_DOSTAWY n on n.ID_ARTYKULU = a.ID_ARTYKULU"
                   " where (l.FIRST is not n.ID_POZ_DOK_MAG or l.PRICE <> n.CENA_NETTO) and not exists (select 1"
                   " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                   " where p.ID_ARTYKULU = a.ID_ARTYKULU and p.RODZAJ_POZYCJI = 'P' and d.FLAGA_STANU <> EditState::atRest)"}};
}
const Subject registered{checksOfPrices};
}
}
