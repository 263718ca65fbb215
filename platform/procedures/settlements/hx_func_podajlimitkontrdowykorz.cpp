// What is left of a payer's credit limit once a document of the given amount is issued; 0 or less = nothing.
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"

namespace {

constexpr decimal unlimited = 999999999;
enum Blocking { never, always, whenOverdue, overdueAboveLimit, allAboveLimit, allAboveLimitOrOverdue };
enum Object { warehouseDocument = 1, commercialDocument = 2 };

struct Terms : Group {
    COLUMN(int32,   BLOKOWANIE);
    COLUMN(decimal, LIMIT_KUPIECKI);
    COLUMN(int32,   DNI_PO_TERMINIE);
};

// The document being checked is left out everywhere: its amount comes with the call.
std::string receivablesOf(ref payer, ref document, int32 object)
{
    text kind = object == warehouseDocument ? "m" : object == commercialDocument ? "h" : "";
    return sqlText("from ROZRACHUNEK_OTWARTY where ID_PLATNIKA = {} and TYP_PLATNIKA = 'k' and RODZAJ = 'N' and POZOSTALO > 0 "
                   "and not (TYP_DOK = {} and ID_DOKUMENTU = {})",
                   payer, kind, std::int64_t(document));
}

// A correction counts, with its difference, where the document that it corrects does.
decimal uninvoicedIssues(Server& db, ref payer, ref except)
{
    return db.value<decimal>(
        "select sum(d.WARTOSC_BRUTTO) from DOKUMENT_MAGAZYNOWY d "
        "cross join DOKUMENT_MAGAZYNOWY o on o.ID_DOK_MAGAZYNOWEGO = coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO) "
        "cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = o.ID_TYPU "
        "where d.ID_KONTRAHENTA = {} and d.ID_DOKUMENTU_HANDLOWEGO is null and d.ID_FZAL_ORG is null and d.RODZAJ_DOKUMENTU = 'WZ' "
        "and d.TRYBREJESTRACJI = 0 and d.FLAGA_STANU <> 1 and t.FAKTURA = 1 and d.ID_DOK_MAGAZYNOWEGO <> {}",
        payer, std::int64_t(except));
}

decimal limitLeft(Server& db, ref payer, ref document, int32 object, decimal amount, date day, bool issuesCount)
{
    Terms terms = readOne<Terms>(db, "from KONTRAHENT where ID_KONTRAHENTA = {}", payer).value_or(Terms());
    if (terms.BLOKOWANIE == never) return unlimited;
    if (terms.BLOKOWANIE == always) return 0;

    std::string receivables = receivablesOf(payer, document, object);
    std::string overdue = receivables + sqlText(" and TERMIN_PLATNOSCI < {}", day - terms.DNI_PO_TERMINIE);
    if (terms.BLOKOWANIE == whenOverdue) return anyRow(db, overdue) ? 0 : unlimited;
    if (terms.BLOKOWANIE == allAboveLimitOrOverdue && anyRow(db, overdue)) return 0;

    decimal used = db.value<decimal>("select sum(POZOSTALO) " + (terms.BLOKOWANIE == overdueAboveLimit ? overdue : receivables));
    if (issuesCount) used += uninvoicedIssues(db, payer, object == warehouseDocument ? document : ref());
    return money(terms.LIMIT_KUPIECKI - used - amount);
}
const ScalarFunction registered{"HX_Func_PodajLimitKontrDoWykorz", limitLeft};

}
