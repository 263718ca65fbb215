// The two halves of a transfer tell the same of their goods, until the receiver has approved his own.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfTransfers()
{
    const std::string codes = "(select group_concat(KOD_EGZEMPLARZA, '|') from (select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA"
                              " where ID_POZYCJI_DOK_MAG = ";
    const auto codesOf = [&](const std::string& position) { return codes + position + ".ID_POZ_DOK_MAG order by 1))"; };
    const std::string halves =
        " from DOKUMENT_MAGAZYNOWY d join DOKUMENT_MAGAZYNOWY m on m.ID_DOK_MAGAZYNOWEGO = d.ID_MM"
        " where d.RODZAJ_DOKUMENTU = 'MP' and d.FLAGA_STANU = EditState::atRest and m.FLAGA_STANU = EditState::atRest";
    return {
        {"its other half names another document: transfer",
         "select d.ID_DOK_MAGAZYNOWEGO" + halves + " and m.ID_MM <> d.ID_DOK_MAGAZYNOWEGO"},
        {"other goods wait for their receipt than were sent: position",
         "select p.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG ="
         " p.ID_POZ_OBROTOWEJ where p.ID_DOK_MAGAZYNOWEGO in (select d.ID_DOK_MAGAZYNOWEGO"
             + halves + " and d.TRYBREJESTRACJI = Registration::deferred) and (p.ILOSC is not s.ILOSC or " + codesOf("p") + " is not "
             + codesOf("s") + " or (s.NR_SERII <> '' and s.NR_SERII <> p.NR_SERII))"},
        {"goods have become a service: position",
         "select p.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.RODZAJ_ARTYKULU = 'U' and p.ID_DOK_MAGAZYNOWEGO in"
         " (select d.ID_DOK_MAGAZYNOWEGO"
             + halves + ")"},
    };
}
const Subject registered{checksOfTransfers};
}
}
