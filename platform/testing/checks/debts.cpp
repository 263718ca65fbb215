// What is owed on a document with its corrections, and by each contractor, is the documents less the payments.
#include "platform/testing/checks/checks.hpp"

namespace checks {
namespace {
// Settlements `r` of documents, in their own currency and positive when owed to us; CHAIN is the same for a document's corrections, and
// for the deposits that it has replaced.
const std::string settlements =
    "(select r.ID_ROZRACHUNKU, r.ID_PLATNIKA, r.SYM_WAL, r.ID_POZYCJI, coalesce(h.ID_DOK_ORYGINALNEGO,"
    " (select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = r.ID_DOKUMENTU and ID_FAKTURY_RO and r.DO_ZAPLATY = 0),"
    " -r.ID_DOKUMENTU) as CHAIN,"
    " r.KIERUNEK_ZAPLATY * iif(r.SYM_WAL = '', r.DO_ZAPLATY, r.DO_ZAPLATY_WAL) as DUE,"
    " r.KIERUNEK_ZAPLATY * iif(r.SYM_WAL = '', r.POZOSTALO, r.POZOSTALO_WAL) as OPEN,"
    " r.KIERUNEK_ZAPLATY * (select total(iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL)) from INTER_FIN_ROZRACH i"
    " where i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::paysSettlement) as PAID"
    " from ROZRACHUNEK r left join DOKUMENT_HANDLOWY h on r.TYP_DOK = 'h' and h.ID_DOKUMENTU_HANDLOWEGO = r.ID_DOKUMENTU"
    " where r.TYP_DOK in ('h', 'm'))";

// Payments `f` in the currency of what they pay or advance, positive when they came in. In other money they count as what they paid:
// at the rate of the day, and without change that was too little to give back. An advance that has paid an invoice is linked to it twice.
const std::string payments =
    "(select f.ID_KONTRAHENTA, r.SYM_WAL, iif(t.SYGNATURA in ('KP', 'IW'), 1, -1) * iif(f.SYM_WAL = r.SYM_WAL,"
    " iif(f.SYM_WAL = '', f.KWOTA, f.KWOTA_WAL), (select abs(total(iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL))) from INTER_FIN_ROZRACH i"
    " where i.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO and not (i.CZY_POWSTAJE_ROZRACHUNEK = InterFinRozrach::paysSettlement"
    " and i.ID_FAKTURY > 0))) as AMOUNT from DOKUMENT_FINANSOWY f join TYP_DOKUMENTU_FINANSOWEGO t on t.ID_TYPU = f.ID_TYPU join"
    " ROZRACHUNEK r on r.ID_ROZRACHUNKU = (select min(i.ID_ROZRACHUNKU) from INTER_FIN_ROZRACH i where i.ID_DOKUMENTU_FINANSOWEGO ="
    " f.ID_DOKUMENTU_FINANSOWEGO))";

const std::string unused = "(select ID_PLATNIKA, SYM_WAL, KIERUNEK_ZAPLATY * iif(SYM_WAL = '', POZOSTALO, POZOSTALO_WAL) as OPEN"
                           " from ROZRACHUNEK where TYP_DOK = 'f')";

std::vector<Check> checksOfDebts()
{
    return {
        {"what is left is not due less payments: debt of settlement",
         "select min(ID_ROZRACHUNKU) from " + settlements
             + " group by CHAIN, ID_PLATNIKA, SYM_WAL, ID_POZYCJI = 0 having abs(total(DUE - PAID - OPEN)) > 0.001"},
        {"asks for money and owes it at once: debt of settlement",
         "select min(ID_ROZRACHUNKU) from " + settlements
             + " where ID_POZYCJI = 0 group by CHAIN, ID_PLATNIKA, SYM_WAL having min(OPEN) < 0 and max(OPEN) > 0"},
        {"owes something else than documents less payments: contractor",
         "select CONTRACTOR from (select ID_PLATNIKA as CONTRACTOR, SYM_WAL, OPEN - DUE as AMOUNT from " + settlements
             + " union all select * from " + unused + " union all select * from " + payments
             + ") group by CONTRACTOR, SYM_WAL having abs(total(AMOUNT)) > 0.001"},
    };
}
const Subject registered{checksOfDebts};
}
}
