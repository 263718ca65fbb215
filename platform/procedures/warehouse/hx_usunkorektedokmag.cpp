// Deletes the last correction of a document and undoes what it moved; refuses when the goods for that are gone.
#include "platform/procedures/warehouse/corrections.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref, correction);
    COLUMN(ref, user);
};

Rows remove(Server& db, const Arguments& a)
{
    Document d = corrections::readCorrection(db, a.correction);
    refuseForeignLock(db, d.SEMAFOR, a.user);
    demand(db, Action::remove, d);
    db.commitDurably();
    corrections::remove(db, d);
    return {};
}
const Procedure registered{"HX_UsunKorekteDokMag", remove};
}
