// Numbers are given once; states, locks and copies agree.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
std::vector<Check> checksOfNumbersAndLocks()
{
    const std::string withCopies = "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
                                   " where (FLAGA_STANU = EditState::changed or (FLAGA_STANU = EditState::added and DOK_KOREKTY = 1))";
    return {
        {"number given twice: document",
         "select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where NUMER <> '<auto>' group by ID_FIRMY, ID_TYPU, NUMER,"
         " strftime('%Y', '1800-12-28', DATA || ' days') having count(*) > 1"},
        {"numbered by its series, yet without a number: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where NUMER = '' or (AUTONUMER > 0 and NUMER = '<auto>')"},
        {"numbered beyond the counter: document",
         "select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY d where AUTONUMER > (select coalesce(max(n.NUMER), 0) from NUMERACJA n"
         " where n.RODZAJ = Numeracja::warehouseDocument and n.ID_FIRMY = d.ID_FIRMY and n.ID_TYPU = d.ID_TYPU and n.ID_MAGAZYNU in (0,"
         " d.ID_MAGAZYNU))"},
        {"state and lock disagree: document", badLock("DOKUMENT_MAGAZYNOWY", "ID_DOK_MAGAZYNOWEGO")},
        // One made over a warehouse document has lost its lock with the printing, and waits for that document. An approved sale is held
        // until its fiscal receipt is printed.
        {"state and lock disagree: invoice",
         badLock("(select * from DOKUMENT_HANDLOWY where case FLAGA_STANU when EditState::atRest then FISKALNY_OK = 1 or SEMAFOR is null"
                 " when EditState::added then NUMER = '' or SEMAFOR is not null else 1 end)",
                 "ID_DOKUMENTU_HANDLOWEGO")},
        {"state and lock disagree: order", badLock("ZAMOWIENIE", "ID_ZAMOWIENIA")},
        {"a change and its copy disagree: document",
         withCopies
             + " and ID_DOK_MAGAZYNOWEGO not in"
               " (select ID_DOK_MAGAZYNOWEGO from T_DOKUMENT_MAGAZYNOWY) union select ID_DOK_MAGAZYNOWEGO from T_DOKUMENT_MAGAZYNOWY"
               " where ID_DOK_MAGAZYNOWEGO not in ("
             + withCopies + ")"},
        {"locked for a realization that nobody has open: order",
         "select ID_ZAMOWIENIA from ZAMOWIENIE z where FLAGA_STANU = Zamowienie::beingRealized and not exists (select 1 from"
         " DOKUMENT_MAGAZYNOWY d where d.SEMAFOR = z.SEMAFOR) and not exists (select 1 from DOKUMENT_HANDLOWY h where h.SEMAFOR ="
         " z.SEMAFOR)"},
    };
}
const Subject registered{checksOfNumbersAndLocks};
}
}
