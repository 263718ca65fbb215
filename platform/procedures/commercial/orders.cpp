// Orders onto an invoice or a receipt. The document's own discount is for its form to give afterwards.
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/realization.hpp"

namespace invoices {
namespace {

std::string carryOnto(Server& db, const Invoice& h, const Zamowienie& order, orders::Chosen chosen)
{
    if (order.ID_FIRMY != h.ID_FIRMY || h.DOK_KOREKTY || !h.isRegistered())
        throw Refusal("Tego zamówienia nie można realizować dokumentem tego rodzaju!");
    const orders::Destination to{.documentFor =
                                     [&](bool services) {
                                         warehouse::Document d = documentFor(db, h, order.ID_MAGAZYNU, services);
                                         d.BRUTTO_NETTO = h.OBLICZANIE_WG_CEN;
                                         return std::optional(d);
                                     },
                                 .currency = {{h.currency(), h.sells() ? h.PRZELICZNIK_WAL : h.costRate}},
                                 .advance = h.isAdvance()};
    std::string leftOut = orders::carryOver(db, order, to, chosen);
    payments::takeAdvancesOfOrders(db, h.id());
    return leftOut;
}

Rows realizeMarked(Server& db, QZ_RealizacjaZamowien& a)
{
    const Invoice onto = openInvoice(db, a.document, a.user);
    a.info_msg = orders::leftOutMessage(carryOnto(db, onto, orders::lockForRealization(db, a.order, a.user), orders::Chosen::marked));
    return {};
}

struct ByNumber : Group {
    COLUMN(Text<30>, number);
    COLUMN(ref,      document);
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(ref,      user);
};

Rows realizeWhole(Server& db, const ByNumber& a)
{
    const Invoice onto = openInvoice(db, a.document, a.user);
    const ref id = db.value<ref>("select ID_ZAMOWIENIA from ZAMOWIENIE where NUMER = {} and ID_MAGAZYNU = {} and TYP = {}", a.number,
                                 a.warehouse, +orders::fromCustomer);
    const Zamowienie order = orders::lockForRealization(db, id, a.user);
    if (!anyRow(db, "from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} and ZAMOWIONO > ZREALIZOWANO", id))
        throw Refusal("Zamówienie jest już całkowicie zrealizowane!");
    if (const std::string lacking = carryOnto(db, onto, order, orders::Chosen::all); !lacking.empty())
        throw Refusal("Nie można zrealizować zamówienia w całości!|Brakuje towaru lub obrót jest zablokowany: " + lacking);
    return {};
}

struct Paying : Group {
    COLUMN(ref,      document);
    COLUMN(ref,      payer);
    COLUMN(date,     day);
    COLUMN(Text<50>, form);
    COLUMN(int32,    days);
};

// The document's terms, the payer's and each order's; nothing while the orders agree with the document.
Rows termsOfOrders(Server& db, const Paying& a)
{
    return db.query(
        "with o as (select NUMER, FORMA_PLATNOSCI, DNI_PLATNOSCI from ZAMOWIENIE where FORMA_PLATNOSCI <> '' and ID_ZAMOWIENIA in"
        " (select z.ID_ZAMOWIENIA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join POZYCJA_ZAMOWIENIA z"
        " on z.ID_POZYCJI_ZAMOWIENIA = coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) where p.ID_DOK_HANDLOWEGO = {})),"
        " t (Nr, Nazwa, FormaPlatnosci, TerminDni) as (select 1, 'Obecna forma płatności dokumentu', {}, {} union all"
        " select 2, 'Domyślna forma płatności płatnika', FORMA_PLATNOSCI, case {} when 1 then TERMIN_NALEZNOSCI else TERMIN_ZOBOWIAZAN end"
        " from KONTRAHENT where ID_KONTRAHENTA = {} and FORMA_PLATNOSCI <> '' union all select 3, * from o)"
        " select row_number() over (order by Nr, Nazwa) NrKol, Nazwa, FormaPlatnosci, TerminDni, {} + TerminDni TerminData from t"
        " where exists (select 1 from o where FORMA_PLATNOSCI <> {} or DNI_PLATNOSCI <> {}) order by 1",
        a.document, a.form, a.days, readInvoice(db, a.document).sells(), a.payer, a.day, a.form, a.days);
}

const Procedure registered[] = {
    {QZ_RealizacjaZamowien::procedure, realizeMarked},
    {"WU_RealizacjaZamowieniawCalosci", realizeWhole},
    {"WU_Func_PodajFormyPlatnosciZamowienNaDH", termsOfOrders},
};
}
}
