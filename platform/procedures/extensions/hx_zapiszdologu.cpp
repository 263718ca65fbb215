// Adds a line to the log of changes.
#include "platform/engine/server.hpp"

namespace {

struct Change : Group {
    COLUMN(ref,       company);
    COLUMN(ref,       warehouse);
    COLUMN(ref,       user);
    COLUMN(ref,       row);
    COLUMN(Text<30>,  table);
    COLUMN(byte,      request);
    COLUMN(Text<100>, label);
    COLUMN(int32,     unused);
    COLUMN(Text<255>, description, "optional");
};

Rows logChange(Server& db, const Change& a)
{
    db.execute("insert into LOG_ZMIAN (ID_FIRMY, ID_MAGAZYNU, ID_UZYTKOWNIKA, DATA_CZAS, OBIEKT, ID_OBIEKTU, OPERACJA, NAZWA, OPIS)"
               " values ({}, {}, {}, getdate(), {}, {}, {}, {}, {})",
               a.company, a.warehouse, a.user, a.table, a.row, a.request, a.label, a.description);
    return {};
}
const Procedure registered{"HX_ZapiszDoLogu", logChange};

}
