#include "platform/procedures/warehouse/header.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/shipping/address.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/values/workingdays.hpp"

namespace warehouse {
namespace {
constexpr text headers = "DOKUMENT_MAGAZYNOWY";

struct Contractor : Group {
    COLUMN(bool,        exciseExempt, "= AKCYZA_ZWOLNIONY = 1");
    COLUMN(std::string, country, "= rtrim(SYM_KRAJU)");
};
Contractor termsOf(Server& db, ref contractor)
{
    return readOne<Contractor>(db, "from KONTRAHENT where ID_KONTRAHENTA = {}", contractor).value_or(Contractor{});
}

// Over positions `p`, to stand after "from".
const std::string realizedOrders = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join POZYCJA_ZAMOWIENIA o"
                                   " on o.ID_POZYCJI_ZAMOWIENIA = coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL)"
                                   " cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA = o.ID_ZAMOWIENIA where p.ILOSC > 0 and ";

void leaveOrders(Server& db, const Document& d)
{
    const auto left = readIds(
        db, "select distinct o.ID_POZYCJI_ZAMOWIENIA from " + realizedOrders + "p.ID_DOK_MAGAZYNOWEGO = {} and z.ID_KONTRAHENTA = {}",
        d.id(), d.ID_KONTRAHENTA);
    for (ref ordered : left) {
        for (std::string tie : {"ID_POZ_ZAM", "ID_POZ_ZAM_ZAL"})
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + tie + " = null where ID_DOK_MAGAZYNOWEGO = {} and +" + tie + " = {}",
                       d.id(), ordered);
        orders::followRealization(db, ordered);
    }
    if (!left.empty()) orders::endRealizations(db, d.SEMAFOR);
}

// By column. What is not the contractor's was typed, and stays so where it happens to agree with the next one's.
enum Typed { exciseMark = 1, country = 2 };  // WPISANE
void followMark(Server& db, const Document& d, Typed mark, text column, const Value& before, const Value& now, const std::string& given)
{
    if (before == now) return;
    const std::string update = "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set ", name(column),
                      own = sqlText(" where ID_DOK_MAGAZYNOWEGO = {} and WPISANE & {} = 0 and ", d.id(), +mark) + given + " and " + name;
    db.execute(update + "WPISANE = WPISANE + {}" + own + " <> {}", +mark, before);
    db.execute(update + name + " = {}" + own + " = {}", now, before);
}

void followMarks(Server& db, const Document& d, const Contractor& before, const Contractor& now)
{
    followMark(db, d, exciseMark, "AKCYZA", toValue(before.exciseExempt), toValue(now.exciseExempt),
               "(select a.AKCYZA from ARTYKUL a where a.ID_ARTYKULU = p.ID_ARTYKULU) = 1");
    followMark(db, d, country, "I_KOD_KRAJU_PRZEZ_WYS", toValue(before.country), toValue(now.country),
               "(I_PODLEGA_DEKLARACJI = 1 or I_KOD_KRAJU_PRZEZ_WYS <> '')");
}
}

void followPriceDay(Server& db, const Document& d, const PricedBy& former)
{
    if (!d.sells()) return;
    const prices::Deal now = prices::dealOf(db, d);
    prices::Deal before = now;
    before.day = former.day ? former.day : former.issued;
    if (now.currency.empty()) before.rateDay = lastWorkingDayBefore(former.issued);
    else if (former.rate > 0) {
        before.rate = former.rate;
        before.rateDay = former.rateDay;
    }
    const std::string added = sqlText("p.ID_DOK_MAGAZYNOWEGO = {} and coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) is null and not exists"
                                      " (select 1 from T_POZYCJA_MAG t where t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG)",
                                      d.id());
    if (const std::string anew = prices::pricedAnew(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", added, before, now); !anew.empty())
        prices::takePresent(db, "p.ID_POZ_DOK_MAG in " + anew);
}

void changeContractor(Server& db, const Document& d, ref contractor)
{
    if (d.ID_KONTRAHENTA == contractor) return;
    leaveOrders(db, d);
    updateRow(db, headers, d.id(), {{"ID_KONTRAHENTA", contractor}});
    shipping::followContractor(db, shipping::ofDocument, d.id(), d.ID_KONTRAHENTA, contractor, shipping::UsualPlace::taken);
    followMarks(db, d, termsOf(db, d.ID_KONTRAHENTA), termsOf(db, contractor));
}

void changeDay(Server& db, const Document& d, date day, Prices prices)
{
    if (!day) throw Refusal("Data dokumentu nie może być pusta!");
    if (d.DATA == day) return;
    Document now = d;
    now.DATA = day;
    updateRow(db, headers, d.id(), {{"DATA", day}});
    db.execute("update DOKUMENT_MAGAZYNOWY set DATA_DH_WYMAGANA = {} where ID_DOK_MAGAZYNOWEGO = {} and DATA_DH_WYMAGANA = {}",
               invoiceDayFor(db, d.ID_TYPU, d.ID_UZYTKOWNIKA, day), d.id(), invoiceDayFor(db, d.ID_TYPU, d.ID_UZYTKOWNIKA, d.DATA));
    takeByDay(db, d.id());
    if (prices == Prices::follow) followPriceDay(db, now, {.day = d.DATA, .issued = d.DATA});
}

date invoiceDayFor(Server& db, ref type, ref author, date day)
{
    if (!anyRow(db, "from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU = {} and FAKTURA = 1", type)) return 0;
    return day + fromValue<int32>(userSetting(db, author, "DMDniDoFaktury"));
}

void setInvoiceDay(Server& db, const Document& d)
{
    db.execute("update DOKUMENT_MAGAZYNOWY set DATA_DH_WYMAGANA = {} where ID_DOK_MAGAZYNOWEGO = {} and DATA_DH_WYMAGANA = 0",
               invoiceDayFor(db, d.ID_TYPU, d.ID_UZYTKOWNIKA, d.DATA), d.id());
}

std::string tiesToContractor(Server& db, ref contractor, const std::string& positions, const std::string& documents)
{
    const auto numbers = [&](const std::string& select) {
        std::string all;
        for (auto [number] : db.select<std::string>(select)) all += (all.empty() ? "" : ", ") + CLIP(number);
        return all;
    };
    std::string ties;
    if (const auto orders =
            numbers("select distinct z.NUMER from " + realizedOrders + positions + sqlText(" and z.ID_KONTRAHENTA = {}", contractor));
        !orders.empty())
        ties += "|Pozycje przestaną realizować jego zamówienia: " + orders + ".";
    if (const auto loans = numbers("select NUMER from DOKUMENT_MAGAZYNOWY where ID_RO in (" + documents
                                   + sqlText(") and ID_KONTRAHENTA = {} and RODZAJ_DOKUMENTU = 'RO'", contractor));
        !loans.empty())
        ties += "|Opakowania i kaucja pozostaną na nim: " + loans + ".";
    return ties;
}

static Rows store(Server& db, const HX_ZmienNaglowekDokMag& a)
{
    const Document d = openDocument(db, a.ID_DOK_MAGAZYNOWEGO);
    updateRow(db, headers, d.id(),
              {{"DATA_DH_WYMAGANA", a.DATA_DH_WYMAGANA}, {"ODEBRAL", a.ODEBRAL}, {"TRYBREJESTRACJI", a.TRYBREJESTRACJI}});
    if (!d.ID_MAGAZYNU_DOCELOWEGO) changeContractor(db, d, a.ID_KONTRAHENTA);
    changeDay(db, readDocument(db, d.id()), a.DATA);
    if (a.WYROZNIK != numbering::pending) updateRow(db, headers, d.id(), {{"WYROZNIK", a.WYROZNIK}});
    return {};
}
static const Procedure registered{store};
}
