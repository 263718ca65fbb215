// Gives each marked article its whole free stock as quantity, and unmarks those without any.
#include "platform/engine/server.hpp"

namespace {

struct Marked : Group {
    COLUMN(int32, kind);
    COLUMN(ref,   user);
};

Rows takeFreeStock(Server& db, const Marked& a)
{
    db.execute("update ZAZNACZONE set ILOSC=(select round(a.STAN-a.ILOSC_EDYTOWANA-a.ZAREZERWOWANO, 6) from ARTYKUL a"
               " where a.ID_ARTYKULU=ZAZNACZONE.ID) where UZYCIE={} and ID_SESJI={}",
               a.kind, a.user);
    db.execute("delete from ZAZNACZONE where UZYCIE={} and ID_SESJI={} and coalesce(ILOSC, 0)<=0", a.kind, a.user);
    return {};
}
const Procedure registered{"HX_PrzygotujWszystkoDoRozchodu", takeFreeStock};

}
