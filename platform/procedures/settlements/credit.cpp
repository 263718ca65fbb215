#include "platform/procedures/settlements/credit.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/tables/kontrahent.hpp"

namespace credit {
Terms termsOf(Server& db, ref contractor)
{
    return readOne<Terms>(db, "from KONTRAHENT where ID_KONTRAHENTA = {}", contractor).value_or(Terms());
}

ref payerOf(Server& db, ref contractor)
{
    return db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", contractor);
}

bool isBlockedOrLate(Server& db, ref contractor, date day)
{
    using enum Kontrahent::Blocking;
    const ref payer = payerOf(db, contractor);
    const Terms terms = termsOf(db, payer);
    if (terms.BLOKOWANIE == blocked || termsOf(db, contractor).BLOKOWANIE == blocked) return true;
    if (terms.BLOKOWANIE == unblocked || terms.BLOKOWANIE == allAboveLimit) return false;
    return usedBy(db, payer, day - terms.DNI_PO_TERMINIE).overdue > (terms.BLOKOWANIE == overdueAboveLimit ? terms.LIMIT_KUPIECKI : 0);
}

// Packaging that came back on another document lowers what is owed for packaging, whichever deposit is still open.
Used usedBy(Server& db, ref payer, date overdueBefore, const Document& except)
{
    const text kind = except.object == warehouseDocument ? "m" : except.object == commercialDocument ? "h" : "";
    const auto sumOf = [](const std::string& counted) {
        return "round(total(iif(not DEPOSIT and " + counted + ", AMOUNT, 0)) + max(0, total(iif(DEPOSIT and (AMOUNT < 0 or " + counted
               + "), AMOUNT, 0))), 2)";
    };
    auto [owed, overdue] =
        db.select<decimal, decimal>("select " + sumOf("1") + ", " + sumOf("LATE")
                                        + " from (select TYP_DOK = 'm' as DEPOSIT, iif(RODZAJ = 'N', POZOSTALO, -POZOSTALO) as AMOUNT,"
                                          " TERMIN_PLATNOSCI < {} as LATE from ROZRACHUNEK_OTWARTY where ID_PLATNIKA = {}"
                                          " and TYP_PLATNIKA = 'k' and (TYP_DOK <> {} or ID_DOKUMENTU is not {}) and (TYP_DOK <> 'm'"
                                          " or ID_DOKUMENTU not in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
                                          " where ID_FAKTURY_RO and ID_FAKTURY_RO = {}))) where DEPOSIT or AMOUNT > 0",
                                    overdueBefore, payer, kind, std::int64_t(except.id), except.invoice())
            .at(0);
    return {owed, overdue};
}

// An issue that an open edit has attached to an invoice is owed for there only once that is approved. A correction counts, with its
// difference, where the document that it corrects does.
decimal issuesToInvoice(Server& db, ref payer, const Document& except)
{
    return db.value<decimal>(
        "with buyers (ID) as (select ID_KONTRAHENTA from KONTRAHENT where ID_KONTRAHENTA = {}"
        " and coalesce(ID_PLATNIKA, ID_KONTRAHENTA) = ID_KONTRAHENTA union select ID_KONTRAHENTA from KONTRAHENT where ID_PLATNIKA = {}),"
        " issues (ID) as (select d.ID_DOK_MAGAZYNOWEGO from buyers cross join DOKUMENT_MAGAZYNOWY d on d.ID_KONTRAHENTA = buyers.ID"
        " where d.ID_DOKUMENTU_HANDLOWEGO is null union all select d.ID_DOK_MAGAZYNOWEGO from T_DOKUMENT_MAGAZYNOWY t"
        " cross join DOKUMENT_MAGAZYNOWY a on a.ID_DOK_MAGAZYNOWEGO = t.ID_DOK_MAGAZYNOWEGO"
        " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_ORYGINALNEGO = a.ID_DOK_ORYGINALNEGO where t.ID_DOKUMENTU_HANDLOWEGO is null"
        " and a.ID_DOKUMENTU_HANDLOWEGO <> {} and +a.ID_KONTRAHENTA in (select ID from buyers))"
        " select total(d.WARTOSC_BRUTTO) from issues cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = issues.ID"
        " cross join DOKUMENT_MAGAZYNOWY o on o.ID_DOK_MAGAZYNOWEGO = coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO)"
        " cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = o.ID_TYPU"
        " where d.ID_FZAL_ORG is null and d.RODZAJ_DOKUMENTU = 'WZ' and d.TRYBREJESTRACJI = Registration::ordinary and"
        " d.FLAGA_STANU <> EditState::added and t.FAKTURA = 1 and d.ID_DOK_MAGAZYNOWEGO <> {}",
        payer, payer, std::int64_t(except.invoice()), std::int64_t(except.object == warehouseDocument ? except.id : ref()));
}

static decimal onOrders(Server& db, ref payer, const std::string& which)
{
    return db.value<decimal>(
        "select round(total(i.KWOTA), 2) from ROZRACHUNEK_OTWARTY r cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU"
        " where r.ID_PLATNIKA = {} and r.TYP_DOK = {} and r.RODZAJ = 'Z' and i.ID_ZAMOWIENIA "
            + which + " and not i.ID_FAKTURY",
        payer, settlements::ofPayment);
}

static decimal linkedTo(Server& db, ref invoice)
{
    if (!invoice) return 0;
    const auto linked = db.value<decimal>("select total(KWOTA) from INTER_FIN_ROZRACH where ID_FAKTURY = {}"
                                          " and CZY_POWSTAJE_ROZRACHUNEK = {} and FLAGA_STANU <> {}",
                                          invoice, +settlements::makesSettlement, +prepayments::unlinked);
    return linked + std::max(0.0, settlements::paidDeposits(db, invoice));
}

decimal paidBefore(Server& db, ref payer, const Document& document)
{
    return money(onOrders(db, payer, "is not null") + linkedTo(db, document.invoice()));
}

decimal paidFor(Server& db, ref payer, const Document& document)
{
    if (!document.id || document.object > commercialDocument) return paidBefore(db, payer);
    const text column = document.invoice() ? "ID_DOK_HANDLOWEGO" : "ID_DOK_MAGAZYNOWEGO";
    return money(onOrders(db, payer, "in " + prepayments::ordersOfGoods(column, document.id)) + linkedTo(db, document.invoice()));
}
}
