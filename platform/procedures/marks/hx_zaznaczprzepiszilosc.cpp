// Copies quantities to the marks of another kind that have the same id.
#include "platform/engine/server.hpp"

namespace {

struct Copying : Group {
    COLUMN(ref,   user);
    COLUMN(int32, target);
    COLUMN(int32, source);
};

Rows copyQuantities(Server& db, const Copying& a)
{
    std::string source = sqlText("from ZAZNACZONE s where s.UZYCIE={} and s.ID_SESJI={} and s.ID=ZAZNACZONE.ID", a.source, a.user);
    db.execute("update ZAZNACZONE set ILOSC=(select s.ILOSC " + source
                   + ") where UZYCIE={} and ID_SESJI={}"
                     " and exists (select 1 "
                   + source + ")",
               a.target, a.user);
    return {};
}
const Procedure registered{"HX_ZaznaczPrzepiszIlosc", copyQuantities};

}
