// An empty transmission; answers its id.
#include "platform/procedures/common/rows.hpp"

namespace {

struct Header : Group {
    COLUMN(ref,       company);
    COLUMN(date,      day);
    COLUMN(timeOfDay, time);
    COLUMN(int32,     windowKind);
    COLUMN(ref,       employee);
    COLUMN(ref,       user);
};

Rows addHeader(Server& db, const Header& a)
{
    return Rows::of(insertRow(
        db, "BUFOR",
        {{"ID_FIRMY", a.company}, {"DATA", a.day}, {"GODZINA", a.time}, {"ID_PRACOWNIKA", a.employee}, {"ID_UZYTKOWNIKA", a.user}}));
}
const Procedure registered{"HX_DodajNaglowekBufora", addHeader};

}
