#include "platform/procedures/orders/header.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/shipping/address.hpp"

namespace orders {
namespace {
constexpr int32 ordinaryPriority = 2;

struct Terms : Group {
    COLUMN(Text<50>,   paymentForm, "= FORMA_PLATNOSCI");
    COLUMN(int32,      saleDays, "= TERMIN_NALEZNOSCI");
    COLUMN(int32,      purchaseDays, "= TERMIN_ZOBOWIAZAN");
    COLUMN(int32,      priority, "= PRIORYTET");
    COLUMN(Decimal<2>, discount, "= DOMYSLNY_RABAT");
};
Terms termsOf(Server& db, ref contractor)
{
    Terms terms = readOne<Terms>(db, "from KONTRAHENT where ID_KONTRAHENTA = {}", contractor).value_or(Terms{});
    if (terms.priority <= 0) terms.priority = ordinaryPriority;
    return terms;
}

// What is not the contractor's was typed, and stays so where it happens to agree with the next one's.
enum Typed { typedTerms = 1, typedPriority = 2, typedDiscount = 4 };  // WPISANE
bool isTyped(Zamowienie& z, Typed what, bool contractors)
{
    if (!contractors) z.WPISANE = byte(z.WPISANE | what);
    return (z.WPISANE & what) != 0;
}

template <class T> void follow(T& value, const T& before, const T& now)
{
    if (value == before) value = now;
}

void followAddress(Server& db, const Zamowienie& before, const Zamowienie& now)
{
    const bool sale = now.TYP == fromCustomer;
    shipping::followContractor(db, shipping::ofOrder, now.ID_ZAMOWIENIA, before.ID_KONTRAHENTA, now.ID_KONTRAHENTA,
                               sale ? shipping::UsualPlace::taken : shipping::UsualPlace::left);
    if (sale) shipping::addUsualPlace(db, shipping::ofOrder, now.ID_ZAMOWIENIA, now.ID_KONTRAHENTA);
}

// Those that positions have got from the price list in this edit; what was approved stands.
void followPrices(Server& db, const Zamowienie& before, const Zamowienie& now)
{
    const std::string added = sqlText("p.ID_ZAMOWIENIA = {} and not exists"
                                      " (select 1 from T_POZYCJA_ZAMOWIENIA t where t.ID_POZYCJI_ZAMOWIENIA = p.ID_POZYCJI_ZAMOWIENIA)",
                                      now.ID_ZAMOWIENIA);
    if (const std::string anew = prices::pricedAnew(db, "POZYCJA_ZAMOWIENIA", added, dealOf(db, before), dealOf(db, now)); !anew.empty())
        takePresent(db, dealOf(db, now), "ID_POZYCJI_ZAMOWIENIA in " + anew);
}

Rows store(Server& db, const WU_ZmienNaglowekZamowienia& typed)
{
    Zamowienie before = typed.ID_ZAMOWIENIA ? openOrder(db, typed.ID_ZAMOWIENIA) : Zamowienie{};
    Zamowienie now = before;
    Record(now).copyFrom(typed);
    if (!typed.ID_ZAMOWIENIA) {
        before = now;
        before.ID_KONTRAHENTA = typed.formerContractor;
        before.DATA = typed.formerDay;
    }
    if (now.ID_KONTRAHENTA != before.ID_KONTRAHENTA) followContractor(db, before, now);
    if (now.DATA != before.DATA) followDay(db, before, now);
    WU_ZmienNaglowekZamowienia answer = typed;
    const Record columns(answer);
    columns.copyFrom(now);
    Rows rows{.rows = {columns.values()}};
    for (const ColumnInfo& column : columns.layout().columns) rows.names.emplace_back(column.name);
    if (!typed.ID_ZAMOWIENIA) return rows;
    std::string changes;
    for (const ColumnInfo& column : layoutOf<Zamowienie>().columns)
        if (const Field value = columns.field(column.name); value && column.name != "ID_ZAMOWIENIA")
            changes += (changes.empty() ? "" : ", ") + std::string(column.name) + sqlText(" = {}", storedValue(column, value.value()));
    db.run("update ZAMOWIENIE set " + changes + sqlText(", WPISANE = {} where ID_ZAMOWIENIA = {}", now.WPISANE, typed.ID_ZAMOWIENIA));
    return rows;
}
const Procedure registered{store};
}

void followContractor(Server& db, const Zamowienie& before, Zamowienie& now)
{
    const bool sale = now.TYP == fromCustomer;
    const Terms was = termsOf(db, before.ID_KONTRAHENTA), is = termsOf(db, now.ID_KONTRAHENTA);
    const auto daysOf = [&](const Terms& terms) { return sale ? terms.saleDays : terms.purchaseDays; };
    if (now.FORMA_PLATNOSCI.blank()
        || !isTyped(now, typedTerms, now.FORMA_PLATNOSCI == was.paymentForm && now.DNI_PLATNOSCI == daysOf(was))) {
        now.FORMA_PLATNOSCI = is.paymentForm;
        now.DNI_PLATNOSCI = daysOf(is);
    }
    if (now.ID_KONTAKTU) now.OSOBA_ZAMAWIAJACA.clear();
    now.ID_KONTAKTU = 0;
    if (sale) {
        if (!isTyped(now, typedPriority, now.PRIORYTET_ZAMOWIENIA == was.priority)) now.PRIORYTET_ZAMOWIENIA = is.priority;
        if (!isTyped(now, typedDiscount, now.RABAT_NARZUT == was.discount)) now.RABAT_NARZUT = is.discount;
    } else now.ID_RACHUNKU = 0;
    if (!now.ID_ZAMOWIENIA) return;
    if (now.RABAT_NARZUT == 0)
        db.execute("update POZYCJA_ZAMOWIENIA set NARZUT = 0 where ID_ZAMOWIENIA = {} and NARZUT = {}", now.ID_ZAMOWIENIA,
                   before.RABAT_NARZUT);
    followAddress(db, before, now);
    followVat(db, before, now);
}

void followDay(Server& db, const Zamowienie& before, Zamowienie& now)
{
    if (now.DATA < before.DATA) follow(now.DATA_REALIZACJI, before.DATA, now.DATA);  // whoever moves the day on is told
    if (now.ID_ZAMOWIENIA) followPrices(db, before, now);
}
}
