// The marked rows become the elements of a named list.
#include "platform/engine/server.hpp"

namespace {

struct Saving : Group {
    COLUMN(ref,   list);
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

Rows saveMarked(Server& db, const Saving& a)
{
    if (!db.value<bool>("select 1 from TORVAN_LISTA_OBIEKTOW where ID_LISTY={}", a.list)) throw Refusal("Nie ma takiej listy!");
    db.execute("delete from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY={}", a.list);
    db.execute("insert into TORVAN_ELEMENTY_LISTY_OBIEKTOW (ID_LISTY, ID_ELEMENTU)"
               " select distinct {}, ID from ZAZNACZONE where UZYCIE={} and ID_SESJI={}",
               a.list, a.kind, a.user);
    return {};
}
const Procedure registered{"WU_ZapiszZaznaczoneObiekty", saveMarked};

}
