// Stores copies of marks for a company under another kind; answers how many. Source kind 0 keeps none.
#include "platform/engine/server.hpp"

namespace {

struct Keeping : Group {
    COLUMN(ref,   company);
    COLUMN(ref,   user);
    COLUMN(int32, source);
    COLUMN(int32, target);
};

Rows keepMarks(Server& db, const Keeping& a)
{
    db.execute("delete from ZAZNACZONE_ZACHOWANE where UZYCIE={} and ID_UZYTKOWNIKA={} and ID_FIRMY={}", a.target, a.user, a.company);
    return Rows::of(db.execute("insert into ZAZNACZONE_ZACHOWANE (UZYCIE, ID, ID_FIRMY, ID_UZYTKOWNIKA)"
                               " select {}, ID, {}, ID_SESJI from ZAZNACZONE"
                               " where UZYCIE={} and ID_SESJI={} order by ID_AUTO",
                               a.target, a.company, a.source, a.user));
}
const Procedure registered{"WU_ZachowajFiltrZaznaczonych", keepMarks};

}
