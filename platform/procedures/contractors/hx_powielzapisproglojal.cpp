// Copies a loyalty entry as one made by hand.
#include "platform/procedures/common/rows.hpp"

namespace {

struct Arguments : Group {
    COLUMN(ref,  company);
    COLUMN(date, day);
    COLUMN(ref,  entry);
    COLUMN(ref,  user);
};

Rows duplicate(Server& db, const Arguments& a)
{
    if (!anyRow(db, "from PROGRAM_LOJAL where ID_PROGRAMU = {} and ID_FIRMY = {}", a.entry, a.company))
        throw Refusal("Zapis został usunięty przez innego użytkownika!");
    return Rows::of(
        copyRow(db, "PROGRAM_LOJAL", a.entry, {{"RODZAJ", "R"}, {"ID_DOKUMENTU", ref()}, {"DATA_DOK", a.day}, {"ID_UZYTKOWNIKA", a.user}}));
}
const Procedure registered{"HX_PowielZapisProgLojal", duplicate};

}
