// Adds a line to the log of changes.
#include "platform/procedures/common/calls.hpp"

namespace {

Rows logChange(Server& db, const HX_ZapiszDoLogu& a)
{
    db.execute("insert into LOG_ZMIAN (ID_FIRMY, ID_MAGAZYNU, ID_UZYTKOWNIKA, DATA_CZAS, OBIEKT, ID_OBIEKTU, OPERACJA, NAZWA, OPIS)"
               " values ({}, {}, {}, getdate(), {}, {}, {}, {}, {})",
               a.company, a.warehouse, a.user, a.table, a.row, a.request, a.label, a.description);
    return {};
}
const Procedure registered{logChange};

}
