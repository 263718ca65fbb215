// Transmissions, cartons and instance codes.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfCollector()
{
    const std::string lines = "exists (select 1 from BUFOR_POZYCJA p where p.ID_BUFORA = b.ID_BUFORA";
    return {
        {"has less than nothing or more than all left to settle: line",
         "select ID_POZYCJI from BUFOR_POZYCJA where DO_ROZLICZENIA < 0 or DO_ROZLICZENIA > ILOSC"},
        {"its state does not say whether a line is open: transmission",
         "select ID_BUFORA from BUFOR b where " + lines + ") and (STAN_BUFORA = 2) = " + lines + " and p.DO_ROZLICZENIA > 0)"},
        {"a line outlives transmission", missing("BUFOR_POZYCJA", "ID_BUFORA", "BUFOR", "ID_BUFORA")},
        {"goods outlive carton", missing("TORVAN_KARTON_TOWAR", "ID_KARTONU", "TORVAN_KARTON", "ID_KARTONU")},
        {"pending, while its document is at rest: instance code",
         "select k.ID_KODU from KOD_EGZEMPLARZA k join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = k.ID_POZYCJI_DOK_MAG"
         " join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where k.FLAGA_STANU <> 0 and d.FLAGA_STANU = 0"},
    };
}
const Subject registered{checksOfCollector};
}
}
