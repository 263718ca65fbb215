// The procedures that reserve for whole orders and move reservations between positions.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/realization.hpp"

namespace {
using namespace orders;

struct AutoReserving : Group {
    COLUMN(ref,     order);
    COLUMN(Text<6>, withdrawal);
    COLUMN(int32,   purpose);
    COLUMN(ref,     user, "optional");  // who realizes; left out, it is whoever holds the lock
};

Rows reserveOrder(Server& db, const AutoReserving& a)
{
    constexpr int32 forRealization = 3;
    if (a.purpose == forRealization) {
        chooseAll(db, lockForRealization(db, a.order, a.user ? a.user : readOrder(db, a.order).SEMAFOR), a.withdrawal);
        return {};
    }
    if (!isInForm(ownOrder(db, a.order, a.user))) freeOrder(db, a.order);
    wishEverything(db, a.order, a.withdrawal);
    return {};
}

struct OfOrder : Group {
    COLUMN(ref, order);
    COLUMN(ref, user);
    COLUMN(ref, company, "optional");
};

// False for an order to a supplier, which reserves nothing.
bool setMode(Server& db, ref order, Zamowienie::Reserving mode)
{
    if (freeOrder(db, order).TYP != fromCustomer) return false;
    updateRow(db, "ZAMOWIENIE", order, {{"AUTO_REZERWACJA", +mode}});
    return true;
}

Rows reserveAutomatically(Server& db, const OfOrder& a)
{
    if (setMode(db, a.order, automatic)) wishEverything(db, a.order);
    return {};
}

Rows withdraw(Server& db, const OfOrder& a)
{
    if (!setMode(db, a.order, byHand)) return {};
    db.execute("update POZYCJA_ZAMOWIENIA set DO_REZ_USER = 0, DO_REZ_POP = 0 where ID_ZAMOWIENIA = {}", a.order);
    returnToWishes(db, a.order);
    return {};
}

// --- A reservation moves between the chosen position and listed ones. The user's marks say how much: ID is listed, ID2 chosen.

struct Noting : Group {
    COLUMN(ref,     listed);
    COLUMN(ref,     chosen);
    COLUMN(decimal, quantity);  // storage units
    COLUMN(ref,     user);
};

std::string markOf(ref listed, ref user)
{
    return sqlText(" from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID = {}", MarkKind::reservationQuantities, user, listed);
}

Rows noteQuantity(Server& db, const Noting& a)
{
    db.execute("delete" + markOf(a.listed, a.user));
    if (a.quantity > 0)
        insertRow(db, "ZAZNACZONE",
                  {{"UZYCIE", MarkKind::reservationQuantities},
                   {"ID", a.listed},
                   {"ID2", a.chosen},
                   {"ID_SESJI", a.user},
                   {"ILOSC", quantityOf(a.quantity)}});
    return {};
}

struct Summing : Group {
    COLUMN(ref, chosen);
    COLUMN(ref, user);
};

Rows sumNoted(Server& db, const Summing& a)
{
    return db.query("select round(total(ILOSC), 6) from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID2 = {}",
                    MarkKind::reservationQuantities, a.user, a.chosen);
}

struct Holder : Group {
    COLUMN(ref,     id, "= ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,     order, "= ID_ZAMOWIENIA");
    COLUMN(ref,     delivery, "= " CHOSEN_DELIVERY("p"));
    COLUMN(ref,     article, "= ID_ARTYKULU");
    COLUMN(bool,    reserves, "= TYP = Zamowienie::fromCustomer and TRYBREJESTRACJI = Zamowienie::mainRegister");
    COLUMN(decimal, open, "= ZAMOWIONO - ZREALIZOWANO");
    COLUMN(decimal, wanted, "= min(DO_REZERWACJI, ZAMOWIONO - ZREALIZOWANO)");
    COLUMN(decimal, held, "= ZAREZERWOWANO");
};

Holder holder(Server& db, ref position)
{
    auto found = readOne<Holder>(db, "from POZYCJA_ZAMOWIENIA p where ID_POZYCJI_ZAMOWIENIA = {}", position);
    if (!found) throw Refusal("Nie znaleziono pozycji zamówienia!");
    if (!found->reserves) throw Refusal("Rezerwacje mogą mieć tylko otwarte zamówienia od odbiorców z głównego rejestru!");
    return *found;
}

struct Moving : Group {
    COLUMN(ref,  listed);
    COLUMN(ref,  user);
    COLUMN(bool, ontoChosen);
};

// The goods keep their deliveries. The quantity is cut to what the one still holds and the other can still take.
Rows moveNoted(Server& db, const Moving& a)
{
    for (auto [position, noted] : db.select<ref, decimal>("select ID2, ILOSC" + markOf(a.listed, a.user))) {
        const Holder listed = holder(db, a.listed), chosen = holder(db, position);
        if (listed.article != chosen.article) throw Refusal("Rezerwację można przenieść tylko między pozycjami tego samego artykułu!");
        if (!isInForm(ownOrder(db, chosen.order, a.user))) freeOrder(db, chosen.order);
        if (listed.order != chosen.order) freeOrder(db, listed.order);
        const Holder &from = a.ontoChosen ? listed : chosen, &to = a.ontoChosen ? chosen : listed;
        const decimal quantity = quantityOf(std::min({noted, from.held, (a.ontoChosen ? to.open : to.wanted) - to.held}));
        if (quantity <= 0) continue;
        const std::vector<warehouse::Share> moved = release(db, from.id, quantity, to.delivery);
        if (moved.empty()) throw Refusal("Ta rezerwacja leży na innej dostawie niż wybrana dla pozycji zamówienia!");
        if (listed.order != chosen.order && isInForm(readOrder(db, chosen.order)))
            for (const warehouse::Share& share : moved)
                db.execute("insert into T_PRZENIESIONA_REZERWACJA (ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, ILOSC,"
                           " DO_REZERWACJI, DO_REZ_USER, DO_REZ_POP) select {}, ID_POZYCJI_ZAMOWIENIA, {}, {}, DO_REZERWACJI, DO_REZ_USER,"
                           " DO_REZ_POP from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}",
                           chosen.order, share.delivery, a.ontoChosen ? share.quantity : -share.quantity, listed.id);
        db.execute("update POZYCJA_ZAMOWIENIA set (DO_REZERWACJI, DO_REZ_USER, DO_REZ_POP) = (select max(DO_REZERWACJI, HELD),"
                   " max(DO_REZ_USER, HELD), max(DO_REZ_USER, HELD) from (select {} as HELD)) where ID_POZYCJI_ZAMOWIENIA = {}",
                   quantityOf(to.held + sumOf(moved)), to.id);
        reserveFrom(db, to.id, sumOf(moved), moved);
    }
    db.execute("delete" + markOf(a.listed, a.user));
    return {};
}

const Procedure registered[] = {
    {"WU_AutoRezerwacja", reserveOrder},
    {"WU_ZarezerwujDlaZazZamowien", reserveAutomatically},
    {"WU_WycofajRezerwacjeDlaZaznZamowien", withdraw},
    {"WU_ZapiszPozycjeDoPrzeniesieniaRezerwacji", noteQuantity},
    {"WU_SumujRezerwacjeDoPrzeniesienia", sumNoted},
    {"WU_PrzeniesRezerwacjewgKierunku", moveNoted},
};
}
