// Refuses a number that a document of the year already bears.
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/numbering/numbering.hpp"

namespace {
Rows check(Server& db, const WU_SprawdzUnikalnoscNumeru& a)
{
    numbering::refuseTaken(db, {a.family, a.company, a.warehouse, a.type, a.year ? dateOf(a.year, 1, 1) : TODAY()}, a.number, 0,
                           a.contractor);
    return {};
}
const Procedure registered{check};
}
