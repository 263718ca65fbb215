// Chains of corrections of warehouse documents.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfCorrections()
{
    const std::string returns = " from ZWROT_DO_DOSTAWY z where z.ID_POZ_ROZCH_KOR = p.ID_POZ_DOK_MAG";
    return {
        {"the history of its chain is not what was approved: position",
         positionsWhere(
             "POZ_KOREKTY = 1 and"
             + differs(
                 "BOOKED",
                 "select total(h.ILOSC2) from DOKUMENT_MAGAZYNOWY c join HISTORIA_MAGAZYNU h on h.ID_DOKUMENTU = c.ID_DOK_MAGAZYNOWEGO"
                 " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO e on e.ID_POZ_DOK_MAG = h.ID_POZYCJI"
                 " where c.ID_DOK_ORYGINALNEGO = p.CHAIN and e.ID_POZ_ORYGINALNEJ = p.ID_POZ_ORYGINALNEJ"))},
        {"corrected, yet it holds goods: position",
         "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_OST_KOREKTY <> ID_POZ_DOK_MAG"
         " and (POZ_PRZYCHODU_OK or WYDANO <> 0 or ZAREZERWOWANO <> 0 or exists (select 1 from TABELA_POWIAZAN_POZYCJI l"
         " where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG or l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG))"},
        {"returns are not what its deliveries got back: position",
         positionsWhere(
             "STATE = EditState::atRest and exists (select 1" + returns + " and"
             + differs(
                 "z.ILOSC_ZWRACANA",
                 "max(0, z.ILOSC - (select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l where l.ID_POZ_DOK_ROZCH = z.ID_POZ_ROZCH_KOR"
                 " and l.ID_POZ_DOK_PRZYCH = z.ID_POZ_PRZYCH))")
             + ")")},
        {"does not name the last correction of its chain: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where ID_OST_KOREKTY <> (select max(c.ID_DOK_MAGAZYNOWEGO)"
         " from DOKUMENT_MAGAZYNOWY c where c.ID_DOK_ORYGINALNEGO = d.ID_DOK_ORYGINALNEGO)"},
        {"a chain of corrections ends in missing position", noPosition("POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ID_OST_KOREKTY")},
        {"a return outlives issue position", noPosition("ZWROT_DO_DOSTAWY", "ID_POZ_ROZCH_KOR")},
        {"a return outlives delivery position", noPosition("ZWROT_DO_DOSTAWY", "ID_POZ_PRZYCH")},
    };
}
const Subject registered{checksOfCorrections};
}
}
