// Takes back the edit of a correction: a new one goes, a changed one is as it was approved.
#include "platform/procedures/warehouse/corrections.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref, correction);
    COLUMN(ref, user);
};

Rows cancel(Server& db, const Arguments& a)
{
    Document d = heldDocument(db, corrections::readCorrection(db, a.correction).id(), a.user);
    if (d.FLAGA_STANU == added) corrections::remove(db, d);
    else cancelChange(db, d);
    return {};
}
const Procedure registered{"HX_AnulujKorekteDokMag", cancel};
}
