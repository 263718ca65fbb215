// The procedures that move whole orders between statuses and registers, or out of them. An order of 0 means the user's marked ones.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/orders.hpp"

namespace {
using namespace orders;

void note(Server& db, ref order, text letter, text comment, ref user)
{
    insertRow(db, "ZAMOWIENIE_STATUS",
              {{"ID_ZAMOWIENIA", order},
               {"LITERA", letter},
               {"KOMENTARZ", CLIP(comment)},
               {"DATA_CZAS", db.value<double>("select getdate()")},
               {"ID_UZYTKOWNIKA", user}});
}

void setComment(Server& db, const Zamowienie& z, text letter, text comment, ref user)
{
    if (!db.execute("update ZAMOWIENIE_STATUS set KOMENTARZ = {} where ID_WPISU = (select max(ID_WPISU) from ZAMOWIENIE_STATUS"
                    " where ID_ZAMOWIENIA = {} and LITERA = {})",
                    CLIP(comment), z.ID_ZAMOWIENIA, letter))
        note(db, z.ID_ZAMOWIENIA, letter, comment, user);
}

// A blank letter, or one that realization gives, returns to the automatic status. Answers the letter that the order then shows.
std::string setStatus(Server& db, const Zamowienie& z, text letter, ref user)
{
    std::string status = UPPER(CLIP(letter));
    if (status == "N" || status == "C" || status == "Z") status.clear();
    const std::string shown = status.empty() ? CLIP(z.STAN_REALIZ) : status;
    if (status == CLIP(z.STATUS_ZAM)) return shown;
    if (!status.empty() && !anyRow(db, "from SLOWNIK_STATUSOW where LITERA = {}", status))
        throw Refusal("Nieznany status zamówienia: " + status + "!");
    if (z.TRYBREJESTRACJI == buffer) throw Refusal("Nie można zmienić statusu zamówienia, które znajduje się w buforze!");
    freeOrder(db, z.ID_ZAMOWIENIA);
    const int registration = status == "Y" ? closed : status == "A" ? cancelled : mainRegister;
    updateRow(db, "ZAMOWIENIE", z.ID_ZAMOWIENIA, {{"STATUS_ZAM", status}, {"TRYBREJESTRACJI", registration}});
    if (registration != z.TRYBREJESTRACJI) returnToWishes(db, z.ID_ZAMOWIENIA);
    note(db, z.ID_ZAMOWIENIA, shown, "", user);
    return shown;
}

struct OfOrder : Group {
    COLUMN(ref, order);
};

struct NewStatus : OfOrder {
    COLUMN(ref,        user);
    COLUMN(Text<1>,    status);
    COLUMN(bool,       commented, "optional");
    COLUMN(Text<1000>, comment, "optional");
};

Rows approveStatus(Server& db, const NewStatus& a)
{
    const Zamowienie z = ownOrder(db, a.order, a.user);
    const std::string shown = setStatus(db, z, a.status, a.user);
    if (a.commented) setComment(db, z, shown, a.comment, a.user);
    return {};
}

struct Comment : OfOrder {
    COLUMN(Text<1>,    status);
    COLUMN(Text<1000>, comment);
};

Rows storeComment(Server& db, const Comment& a)
{
    const Zamowienie z = readOrder(db, a.order);
    setComment(db, z, a.status.blank() ? z.STAN_REALIZ : a.status, a.comment, z.SEMAFOR);
    return {};
}

std::string lastComment(Server& db, ref order, std::string status)
{
    return db.value<std::string>("select KOMENTARZ from ZAMOWIENIE_STATUS where ID_ZAMOWIENIA = {} and LITERA = {} order by ID_WPISU desc",
                                 order, status);
}

struct Ending : OfOrder {
    COLUMN(ref,     user);
    COLUMN(ref,     company);
    COLUMN(Text<1>, status);  // A or Y
};

// Locked orders and those of the buffer are left out, and those that have ended already: taking back one end must not undo the other.
Rows endOrders(Server& db, const Ending& a)
{
    for (ref id : chosenOrders(db, a.order, a.user)) {
        const Zamowienie z = readOrder(db, id);
        if (!z.SEMAFOR && z.TRYBREJESTRACJI != buffer && z.STATUS_ZAM != "A" && z.STATUS_ZAM != "Y") setStatus(db, z, a.status, a.user);
    }
    return {};
}

Rows reopenOrders(Server& db, const Ending& a)
{
    for (ref id : chosenOrders(db, a.order, a.user))
        if (const Zamowienie z = freeOrder(db, id); z.STATUS_ZAM == a.status) setStatus(db, z, "", a.user);
    return {};
}

struct Registering : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   user);
    COLUMN(ref,   order);
    COLUMN(int32, registration);
};

Rows leaveBuffer(Server& db, const Registering& a)
{
    for (ref id : chosenOrders(db, a.order, a.user)) {
        if (readOrder(db, id).TRYBREJESTRACJI != buffer) continue;
        freeOrder(db, id);
        updateRow(db, "ZAMOWIENIE", id, {{"TRYBREJESTRACJI", +mainRegister}});
        numberOrder(db, id);
        returnToWishes(db, id);
    }
    return {};
}

struct GroupDeleting : Group {
    COLUMN(ref,   user);
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(int32, marks);
};

bool deletesOnlyOwn(Server& db, ref user, ref type)
{
    return db.value<bool>("select min(TYLKO_WLASNE) from UPRAWNIENIE where KOD = 'UZam' and ID_TYPU in (0, {}) and (ID_UZYTKOWNIKA = {}"
                          " or ID_GRUPY in (select ID_GRUPY from UZYTKOWNIKGRUPY where ID_UZYTKOWNIKA = {}))",
                          type, user, user);
}

// The latest first, so that the numbers return to their series.
Rows deleteMarked(Server& db, const GroupDeleting& a)
{
    for (ref id : readIds(db, "select ID_ZAMOWIENIA from ZAMOWIENIE where ID_ZAMOWIENIA in " + marked(a.marks, a.user)
                                  + " order by AUTONUMER desc")) {
        const Zamowienie z = freeOrder(db, id);
        try {
            if (z.ID_UZYTKOWNIKA != a.user && deletesOnlyOwn(db, a.user, orders::typeOf(db, z)))
                throw Refusal("Twoje uprawnienia pozwalają na kasowanie jedynie własnych zamówień!");
            deleteOrder(db, z);
        } catch (const Refusal& why) {
            throw Refusal("Zamówienie " + CLIP(z.NUMER) + ":|" + why.what());
        }
    }
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {}", a.marks, a.user);
    return {};
}

bool hasOpenOrders(Server& db, ref contractor, ref company, bool sale, bool)
{
    return anyRow(db,
                  "from ZAMOWIENIE where NIETYPOWE and ID_KONTRAHENTA = {} and +ID_FIRMY = {} and TYP = {} and TRYBREJESTRACJI = {}"
                  " and STAN_REALIZ <> 'Z' and FLAGA_STANU <> {}",
                  contractor, company, sale ? +fromCustomer : +toSupplier, +mainRegister, +added);
}

const Procedure registered[] = {
    {"WU_ZatwierdzStatusZamowienia", approveStatus},
    {"WU_UstawKomentarzDoStatusuZamowienia", storeComment},
    {"WU_UstawStanZamowien", endOrders},
    {"WU_PrzywrocStanZamowien", reopenOrders},
    {"WU_PrzeniesZaznZamZbufora", leaveBuffer},
    {"WU_KasujGrupowoZamowienia", deleteMarked},
};
const ScalarFunction functions[] = {
    {"WU_Func_PodajKomentarzDoOstStatusu", lastComment},
    {"WU_Func_CzyJestZamowieniedlaKontrahenta", hasOpenOrders},
};
}
