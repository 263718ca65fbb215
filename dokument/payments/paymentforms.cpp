#include "dokument/payments/paymentforms.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

ref payerOfPaymentForm(text form) { return settlements::agentOf(database(), GLO::ID_FIRMY, form); }

bool settlesAtOnce(text form) { return settlements::meansOf(database(), GLO::ID_FIRMY, form) != settlements::Means::later; }

std::string paymentFormsToChoose(bool mayChooseTerms, ref contractor)
{
    const std::string active = sqlText("AKTYWNA=1 and ID_FIRMY in (0,{})", GLO::ID_FIRMY);
    if (mayChooseTerms) return active;
    return active
           + sqlText(" and (KOD in ('g','k') or NAZWA=(select FORMA_PLATNOSCI from KONTRAHENT where ID_KONTRAHENTA={}))", contractor);
}

void dropCardPayments(ref document)
{
    database().execute("delete from ZAPLATA_WIELO_WAL where ID_DOKUMENTU_HANDLOWEGO={}"
                       " and FORMA_PLAT in (select NAZWA from FORMA_PLATNOSCI where TERMINAL=1 and ID_FIRMY in (0,{}))",
                       document, GLO::ID_FIRMY);
}
