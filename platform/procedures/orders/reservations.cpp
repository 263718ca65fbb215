#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include <algorithm>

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

// By how much a position holds less than it wants.
const std::string lacking =
    "round(case when TYP = Zamowienie::fromCustomer and TRYBREJESTRACJI = Zamowienie::mainRegister then max(0, min(DO_REZERWACJI,"
    " ZAMOWIONO - ZREALIZOWANO)) else 0 end - ZAREZERWOWANO, 6)";

struct Need {
    ref position, article, delivery;  // the chosen one, or none
    decimal missing;
};
std::vector<Need> needsWhere(Server& db, const std::string& condition)
{
    std::vector<Need> needs;
    for (auto [position, article, delivery, missing] :
         db.select<ref, ref, ref, decimal>("select ID_POZYCJI_ZAMOWIENIA, ID_ARTYKULU, " CHOSEN_DELIVERY("p") ", " + lacking
                                           + " from POZYCJA_ZAMOWIENIA p where " + condition + " order by 1"))
        if (missing != 0) needs.push_back({position, article, delivery, missing});
    return needs;
}

// Those that hold too much let go first, so that the others may have it.
void reserveWhere(Server& db, const std::string& condition, text withdrawal = {})
{
    std::vector<Need> needs = needsWhere(db, condition);
    std::ranges::stable_partition(needs, [](const Need& need) { return need.missing < 0; });
    for (auto [position, article, delivery, missing] : needs) {
        if (missing < 0) release(db, position, -missing);
        else
            for (const Share& share : firstOf(warehouse::freeDeliveries(db, article, withdrawal, delivery), missing))
                hold(db, position, share.delivery, share.quantity);
        warehouse::countHeld(db, sqlText("({})", article));
    }
}

void returnToWishWhere(Server& db, const std::string& condition)
{
    db.execute("update POZYCJA_ZAMOWIENIA as p set DO_REZERWACJI = case when not " + reservesGoods
               + " then 0 else max(0, min(round(ZAMOWIONO - ZREALIZOWANO, 6), case (select AUTO_REZERWACJA from ZAMOWIENIE z"
                 " where z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA) when 1 then ZAMOWIONO else DO_REZ_USER end)) end where "
               + condition);
    reserveWhere(db, condition);
}

std::string ofPosition(ref position) { return sqlText("ID_POZYCJI_ZAMOWIENIA = {}", position); }
std::string ofOrder(ref order) { return sqlText("ID_ZAMOWIENIA = {}", order); }

bool standsOnOpenDocument(Server& db, ref order, ref user)
{
    for (std::string tie : {"ID_POZ_ZAM", "ID_POZ_ZAM_ZAL"})
        if (anyRow(db,
                   "from POZYCJA_ZAMOWIENIA o cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p." + tie
                       + " = o.ID_POZYCJI_ZAMOWIENIA cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                         " where o.ID_ZAMOWIENIA = {} and d.SEMAFOR = {}",
                   order, user))
            return true;
    return false;
}

// The user may work in another program too: what that one holds is not ours to end.
std::string realizedBy(ref user)
{
    return sqlText("from ZAMOWIENIE z where SEMAFOR = {} and FLAGA_STANU = {} and not ", user, +beingRealized)
           + heldElsewhere("ZAMOWIENIE", "z.ID_ZAMOWIENIA");
}

void unlock(Server& db, ref order) { updateRow(db, "ZAMOWIENIE", order, {{"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}}); }
}

void reserve(Server& db, ref position, text withdrawal) { reserveWhere(db, ofPosition(position), withdrawal); }
void reserveAll(Server& db, ref order, text withdrawal) { reserveWhere(db, ofOrder(order), withdrawal); }

void reserveFrom(Server& db, ref position, decimal quantity, const std::vector<Share>& preferred)
{
    for (const Need& need : needsWhere(db, ofPosition(position))) {
        std::vector<Share> free = warehouse::freeDeliveries(db, need.article, {}, need.delivery), offered;
        for (const Share& wanted : preferred)
            if (auto there = std::ranges::find(free, wanted.delivery, &Share::delivery); there != free.end()) {
                offered.push_back({wanted.delivery, std::min(wanted.quantity, there->quantity)});
                there->quantity = quantityOf(there->quantity - offered.back().quantity);
            }
        offered.insert(offered.end(), free.begin(), free.end());
        std::erase_if(offered, [](const Share& share) { return share.quantity <= 0; });
        for (const Share& share : firstOf(offered, std::min(quantity, need.missing))) hold(db, position, share.delivery, share.quantity);
        warehouse::countHeld(db, sqlText("({})", need.article));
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

decimal lackingOfChosen(Server& db, ref position)
{
    for (const Need& need : needsWhere(db, ofPosition(position)))
        if (need.delivery) return std::max(0.0, need.missing);
    return 0;
}

std::string withoutChosenDelivery(Server& db, ref order)
{
    return db.value<std::string>(
        "select group_concat(a.NAZWA, ', ') from POZYCJA_ZAMOWIENIA p cross join ARTYKUL a on a.ID_ARTYKULU ="
        " p.ID_ARTYKULU where p.ID_ZAMOWIENIA = {} and p.ZAMOWIONO > p.ZREALIZOWANO and p.ID_POZ_DOSTAWY > 0 and " CHOSEN_DELIVERY(
            "p") " is null",
        order);
}

void releaseAll(Server& db, const std::string& positions)
{
    const std::string these = " where ID_POZYCJI_ZAMOWIENIA in " + positions;
    const std::string ties = " from TABELA_POWIAZAN_ZAMOWIEN" + these + sqlText(" and +REZ_REALIZ = {}", +reservation);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZAREZERWOWANO = round(ZAREZERWOWANO - held.quantity, 6)"
               " from (select ID_POZ_DOK_MAG as delivery, sum(ZAREZERWOWANO) as quantity"
               + ties + " group by 1) held where ID_POZ_DOK_MAG = held.delivery");
    db.execute("delete" + ties);
    warehouse::countHeld(db, "(select ID_ARTYKULU from POZYCJA_ZAMOWIENIA" + these + " and ZAREZERWOWANO > 0)");
    db.execute("update POZYCJA_ZAMOWIENIA set ZAREZERWOWANO = 0" + these);
}

void wishEverything(Server& db, ref order, text withdrawal)
{
    db.execute("update POZYCJA_ZAMOWIENIA as p set DO_REZERWACJI = round(ZAMOWIONO - ZREALIZOWANO, 6), DO_REZ_USER = ZAMOWIONO,"
               " DO_REZ_POP = ZAMOWIONO where "
               + ofOrder(order) + " and " + reservesGoods);
    reserveAll(db, order, withdrawal);
}

void countRealized(Server& db, ref position)
{
    ref order = db.value<ref>("select ID_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where " + ofPosition(position));
    if (!order) return;
    const std::string realizing = sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_ZAM = {} and ILOSC > 0", position);
    db.execute("delete from TABELA_POWIAZAN_ZAMOWIEN where ID_POZYCJI_ZAMOWIENIA = {} and REZ_REALIZ = {}", position, +realization);
    db.execute("insert into TABELA_POWIAZAN_ZAMOWIEN (ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, REZ_REALIZ, ZREALIZOWANO)"
               " select {}, ID_POZ_ZAM, ID_POZ_DOK_MAG, {}, ILOSC"
                   + realizing,
               order, +realization);
    db.execute("update POZYCJA_ZAMOWIENIA set ZREALIZOWANO = min(ZAMOWIONO, (select round(total(ILOSC), 6)" + realizing + ")) where "
               + ofPosition(position));
    storeProgress(db, order);
}

void storeProgress(Server& db, ref order)
{
    auto [stored, begun, open] =
        db.select<std::string, bool, bool>(
              "select STAN_REALIZ, exists (select 1 from POZYCJA_ZAMOWIENIA p where p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA and p.ZREALIZOWANO > 0),"
              " exists (select 1 from POZYCJA_ZAMOWIENIA p where p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA and p.ZAMOWIONO > p.ZREALIZOWANO)"
              " from ZAMOWIENIE z where "
              + ofOrder(order))
            .at(0);
    const text progress = !begun ? "N" : open ? "C" : "Z";
    if (stored != progress) updateRow(db, "ZAMOWIENIE", order, {{"STAN_REALIZ", progress}});
}

void followRealization(Server& db, ref position)
{
    countRealized(db, position);
    returnToWishWhere(db, ofPosition(position));
}

void returnToWishes(Server& db, ref order)
{
    db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = 0 where DO_REALIZACJI <> 0 and " + ofOrder(order));
    returnToWishWhere(db, ofOrder(order));
}

void stopRealizing(Server& db, ref order, ref user)
{
    if (!anyRow(db, realizedBy(user) + " and " + ofOrder(order))) return;
    returnToWishes(db, order);
    if (!standsOnOpenDocument(db, order, user)) unlock(db, order);
}

void endRealizations(Server& db, ref user)
{
    for (ref order : readIds(db, "select ID_ZAMOWIENIA " + realizedBy(user)
                                     + " and not exists (select 1 from POZYCJA_ZAMOWIENIA p where p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA"
                                       " and p.DO_REALIZACJI > 0)"))
        if (!standsOnOpenDocument(db, order, user)) unlock(db, order);
}
}
