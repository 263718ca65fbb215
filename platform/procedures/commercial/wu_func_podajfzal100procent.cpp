// Chains of advance invoices that cover the whole value: 0 all, 1 those without issues, 2 those with them.
#include "platform/engine/server.hpp"

namespace {
Rows chains(Server& db, int issues)
{
    enum { without = 1, with = 2 };
    return db.query(
        "select ID from (select h.ID_FZAL_ORG as ID, sum(v.NETTO + v.VAT) as PAID from INTER_DOKH_VAT_FZAL v"
        " cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = v.ID_DOKUMENTU_HANDLOWEGO where h.TRYBREJESTRACJI = 3 group by 1) c"
        " join DOKUMENT_HANDLOWY f on f.ID_DOKUMENTU_HANDLOWEGO = c.ID where c.PAID >= f.WARTOSC_BRUTTO and {} <> case when c.ID in"
        " (select ID_FZAL_ORG from DOKUMENT_MAGAZYNOWY where ID_FZAL_ORG is not null) then {} else {} end",
        issues, +without, +with);
}
const TableFunction registered{"WU_Func_PodajFzal100procent", "id_fzal_org", chains};
}
