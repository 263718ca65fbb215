// Opens a change of the last correction of a document. What the user left open passes unchanged.
#include "platform/procedures/warehouse/corrections.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref, correction);
    COLUMN(ref, user);
};

Rows begin(Server& db, const Arguments& a)
{
    corrections::beginChange(db, corrections::readCorrection(db, a.correction), a.user);
    return {};
}
const Procedure registered{"HX_PoprawKorekteDokMag", begin};
}
