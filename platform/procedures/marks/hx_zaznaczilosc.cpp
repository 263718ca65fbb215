// Marks an article with a quantity; quantity 0 takes the mark away.
#include "platform/engine/server.hpp"

namespace {

struct MarkedQuantity : Group {
    COLUMN(ref,        user);
    COLUMN(int32,      kind);
    COLUMN(ref,        article);
    COLUMN(Decimal<6>, quantity);
};

Rows markQuantity(Server& db, const MarkedQuantity& a)
{
    std::string mark = sqlText(" where UZYCIE={} and ID_SESJI={} and ID={}", a.kind, a.user, a.article);
    if (a.quantity == 0) db.execute("delete from ZAZNACZONE" + mark);
    else if (db.execute("update ZAZNACZONE set ILOSC={}" + mark, a.quantity) == 0)
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI, ILOSC) values ({}, {}, 0, {}, {})", a.kind, a.article, a.user,
                   a.quantity);
    return {};
}
const Procedure registered{"HX_ZaznaczIlosc", markQuantity};

}
