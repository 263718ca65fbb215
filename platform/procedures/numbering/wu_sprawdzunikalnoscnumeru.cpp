// Refuses a number that a document of the year already bears.
#include "platform/procedures/numbering/numbering.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(Text<30>, number);
    COLUMN(int32,    family);
    COLUMN(ref,      type);
    COLUMN(int32,    unused, "optional");
    COLUMN(ref,      contractor, "optional");
    COLUMN(int32,    year, "optional");
};
Rows check(Server& db, const Arguments& a)
{
    numbering::refuseTaken(db, {a.family, a.company, a.warehouse, a.type, a.year ? dateOf(a.year, 1, 1) : TODAY()}, a.number, 0,
                           a.contractor);
    return {};
}
const Procedure registered{"WU_SprawdzUnikalnoscNumeru", check};
}
