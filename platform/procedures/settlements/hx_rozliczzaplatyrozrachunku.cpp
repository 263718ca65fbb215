// Books the payments that a user entered for a settlement after its document was approved. They are then financial documents, and leave
// his list.
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,  settlement);
    COLUMN(date, day);
    COLUMN(ref,  till);
    COLUMN(ref,  user);
    COLUMN(ref,  employee);
    COLUMN(decimal, rate, "optional");  // of the day, for a settlement in a currency
};

Rows book(Server& db, const Arguments& a)
{
    const std::string where = sqlText(" where ID_ROZRACHUNKU = {} and ID_UZYTKOWNIKA = {}", a.settlement, a.user);
    if (!anyRow(db, "from ZAPLATA_WIELO_WAL" + where + " and KWOTA > 0"))
        throw Refusal("Nie ma wpłat do zaksięgowania. Proszę wprowadzić je ponownie!");
    const settlements::Cashier cashier{.till = a.till, .user = a.user, .employee = a.employee, .day = a.day};
    if (!anyRow(db, "from ROZRACHUNEK where ID_ROZRACHUNKU = {} and TYP_DOK <> 'f'", a.settlement)
        || settlements::leftToPay(db, a.settlement) <= 0)
        throw Refusal("Tego rozrachunku nie można opłacić. Mógł zostać rozliczony przez innego użytkownika!");
    if (anyRow(db, "from ROZRACHUNEK where ID_ROZRACHUNKU = {} and SYM_WAL <> ''", a.settlement))
        settlements::payInCurrencyAsListed(db, a.settlement, where, a.rate, cashier);
    else if (db.value<decimal>("select round(total(KWOTA), 2) from ZAPLATA_WIELO_WAL" + where + " and SYM_WAL = ''")
             > settlements::leftToPay(db, a.settlement))
        throw Refusal("Suma wpłat jest większa niż kwota pozostała do zapłaty!");
    else settlements::payAsListed(db, a.settlement, where, true, cashier);
    db.execute("delete from ZAPLATA_WIELO_WAL" + where);
    invoices::payments::taxWhenPaid(db, a.settlement);
    return {};
}
const Procedure registered{"HX_RozliczZaplatyRozrachunku", book};
}
