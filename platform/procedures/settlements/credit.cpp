#include "platform/procedures/settlements/credit.hpp"

namespace credit {
ref payerOf(Server& db, ref contractor)
{
    return db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", contractor);
}

Used usedBy(Server& db, ref payer, date overdueBefore, const Document& except)
{
    const text kind = except.object == warehouseDocument ? "m" : except.object == commercialDocument ? "h" : "";
    auto [owed, overdue] =
        db.select<decimal, decimal>(
              "select round(total(POZOSTALO), 2), round(total(iif(TERMIN_PLATNOSCI < {}, POZOSTALO, 0)), 2) from ROZRACHUNEK_OTWARTY"
              " where ID_PLATNIKA = {} and TYP_PLATNIKA = 'k' and RODZAJ = 'N' and POZOSTALO > 0"
              " and (TYP_DOK <> {} or ID_DOKUMENTU is not {})",
              overdueBefore, payer, kind, std::int64_t(except.id))
            .at(0);
    return {owed, overdue};
}

// A correction counts, with its difference, where the document that it corrects does.
decimal issuesToInvoice(Server& db, ref payer, const Document& except)
{
    return db.value<decimal>(
        "select total(d.WARTOSC_BRUTTO) from (select ID_KONTRAHENTA from KONTRAHENT where ID_KONTRAHENTA = {}"
        " and coalesce(ID_PLATNIKA, ID_KONTRAHENTA) = ID_KONTRAHENTA union select ID_KONTRAHENTA from KONTRAHENT where ID_PLATNIKA = {}) k"
        " cross join DOKUMENT_MAGAZYNOWY d on d.ID_KONTRAHENTA = k.ID_KONTRAHENTA"
        " cross join DOKUMENT_MAGAZYNOWY o on o.ID_DOK_MAGAZYNOWEGO = coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO)"
        " cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = o.ID_TYPU"
        " where d.ID_DOKUMENTU_HANDLOWEGO is null and d.ID_FZAL_ORG is null and d.RODZAJ_DOKUMENTU = 'WZ' and d.TRYBREJESTRACJI = 0"
        " and d.FLAGA_STANU <> 1 and t.FAKTURA = 1 and d.ID_DOK_MAGAZYNOWEGO <> {}",
        payer, payer, std::int64_t(except.object == warehouseDocument ? except.id : ref()));
}
}
