#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/totals.hpp"

namespace orders {
namespace {
using warehouse::Share;

// A negative quantity lets go.
void hold(Server& db, ref position, ref delivery, decimal quantity)
{
    const std::string more = sqlText(" set ZAREZERWOWANO = round(ZAREZERWOWANO + {}, 6) where ", quantity);
    std::string tie = sqlText("ID_POZYCJI_ZAMOWIENIA = {} and ID_POZ_DOK_MAG = {} and REZ_REALIZ = {}", position, delivery, +reservation);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO" + more + "ID_POZ_DOK_MAG = {}", delivery);
    db.execute("update POZYCJA_ZAMOWIENIA" + more + "ID_POZYCJI_ZAMOWIENIA = {}", position);
    if (!db.execute("update TABELA_POWIAZAN_ZAMOWIEN" + more + tie))
        db.execute("insert into TABELA_POWIAZAN_ZAMOWIEN (ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, REZ_REALIZ, ZAREZERWOWANO)"
                   " select ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, {}, {}, {} from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}",
                   delivery, +reservation, quantity, position);
    if (quantity < 0) db.execute("delete from TABELA_POWIAZAN_ZAMOWIEN where ZAREZERWOWANO <= 0 and " + tie);
}

void returnToWish(Server& db, ref position)
{
    db.execute("update POZYCJA_ZAMOWIENIA as p set DO_REZERWACJI = max(0, min(ZAMOWIONO - ZREALIZOWANO,"
               " case when (select RODZAJ like 'U%' from ARTYKUL x where x.ID_ARTYKULU = p.ID_ARTYKULU) then 0"
               " when (select AUTO_REZERWACJA from ZAMOWIENIE z where z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA) = 1 then ZAMOWIONO"
               " else DO_REZ_USER end)) where ID_POZYCJI_ZAMOWIENIA = {}",
               position);
    reserve(db, position);
}

void countOrdered(Server& db, ref article)
{
    db.execute("update ARTYKUL set (DO_ODBIORCOW, OD_DOSTAWCOW) = (select round(total((p.TYP = {}) * (p.ZAMOWIONO - p.ZREALIZOWANO)), 6),"
               " round(total((p.TYP = {}) * (p.ZAMOWIONO - p.ZREALIZOWANO)), 6) from POZYCJA_ZAMOWIENIA p"
               " where p.ID_ARTYKULU = {} and p.TRYBREJESTRACJI = 0 and p.ZAMOWIONO > p.ZREALIZOWANO) where ID_ARTYKULU = {}",
               +fromCustomer, +toSupplier, article, article);
}
}

std::vector<ref> positionsOf(Server& db, ref order)
{
    return readIds(db, "select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} order by 1", order);
}

void reserve(Server& db, ref position, text withdrawal)
{
    for (auto [article, wanted, held] : db.select<ref, decimal, decimal>(
             "select ID_ARTYKULU, case when TYP = {} and TRYBREJESTRACJI = 0 then max(0, min(DO_REZERWACJI, ZAMOWIONO - ZREALIZOWANO))"
             " else 0 end, ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}",
             +fromCustomer, position)) {
        decimal missing = quantityOf(wanted - held);
        if (missing == 0) return;
        if (missing < 0) release(db, position, -missing);
        else
            for (const Share& share : firstOf(warehouse::freeDeliveries(db, article, withdrawal), missing))
                hold(db, position, share.delivery, share.quantity);
        warehouse::countHeld(db, sqlText("({})", article));
    }
}

std::vector<Share> release(Server& db, ref position, decimal quantity, ref delivery)
{
    std::vector<Share> held;
    for (auto [on, reserved] : db.select<ref, decimal>("select ID_POZ_DOK_MAG, ZAREZERWOWANO from TABELA_POWIAZAN_ZAMOWIEN"
                                                       " where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {} order by 1",
                                                       position, +reservation))
        if (!delivery || on == delivery) held.push_back({on, reserved});
    held = firstOf(held, quantity);
    for (const Share& share : held) hold(db, position, share.delivery, -share.quantity);
    return held;
}

void followRealization(Server& db, ref position)
{
    for (auto [order, article] : db.select<ref, ref>("select ID_ZAMOWIENIA, ID_ARTYKULU from POZYCJA_ZAMOWIENIA"
                                                     " where ID_POZYCJI_ZAMOWIENIA = {}",
                                                     position)) {
        std::string realizing = sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_ZAM = {} and ILOSC > 0", position);
        db.execute("delete from TABELA_POWIAZAN_ZAMOWIEN where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {}", position, +realization);
        db.execute("insert into TABELA_POWIAZAN_ZAMOWIEN (ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, REZ_REALIZ, ZREALIZOWANO)"
                   " select {}, ID_POZ_ZAM, ID_POZ_DOK_MAG, {}, ILOSC"
                       + realizing,
                   order, +realization);
        db.execute("update POZYCJA_ZAMOWIENIA set ZREALIZOWANO = min(ZAMOWIONO, (select round(total(ILOSC), 6)" + realizing
                       + "))"
                         " where ID_POZYCJI_ZAMOWIENIA = {}",
                   position);
        db.execute("update ZAMOWIENIE set STAN_REALIZ = (select case when total(ZREALIZOWANO) = 0 then 'N'"
                   " when max(ZAMOWIONO > ZREALIZOWANO) then 'C' else 'Z' end from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {})"
                   " where ID_ZAMOWIENIA = {}",
                   order, order);
        returnToWish(db, position);
        countOrdered(db, article);
    }
}

void returnToWishes(Server& db, ref order)
{
    db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = 0 where ID_ZAMOWIENIA = {}", order);
    for (ref position : positionsOf(db, order)) returnToWish(db, position);
}

void unlockRealization(Server& db, ref order, ref user)
{
    db.execute("update ZAMOWIENIE set FLAGA_STANU = 0, SEMAFOR = null where ID_ZAMOWIENIA = {} and SEMAFOR = {} and FLAGA_STANU = {}",
               order, user, beingRealized);
}

void endRealizations(Server& db, ref user)
{
    if (!user) return;
    for (ref order :
         readIds(db,
                 "select ID_ZAMOWIENIA from ZAMOWIENIE z where SEMAFOR = {} and FLAGA_STANU = {} and not exists (select 1"
                 " from POZYCJA_ZAMOWIENIA o cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM = o.ID_POZYCJI_ZAMOWIENIA"
                 " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                 " where o.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA and d.SEMAFOR = z.SEMAFOR)",
                 user, beingRealized)) {
        returnToWishes(db, order);
        unlockRealization(db, order, user);
    }
}

void recompute(Server& db, ref order)
{
    warehouse::completePrices(db, "POZYCJA_ZAMOWIENIA", sqlText("p.ID_ZAMOWIENIA = {}", order),
                              db.value<std::string>("select OBLICZANIE_WG_CEN from ZAMOWIENIE where ID_ZAMOWIENIA = {}", order));
    db.execute("update ZAMOWIENIE set (WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_NETTO_WAL, WARTOSC_BRUTTO_WAL) ="
               " (select round(total(v.WARTOSC_NETTO), 2), round(total(v.WARTOSC_BRUTTO), 2), round(total(v.WARTOSC_NETTO_WAL), 2),"
               " round(total(v.WARTOSC_BRUTTO_WAL), 2) from POZYCJA_ZAMOWIENIA_V v where v.ID_ZAMOWIENIA = {}) where ID_ZAMOWIENIA = {}",
               order, order);
}
}
