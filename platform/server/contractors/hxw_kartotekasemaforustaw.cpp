// Locks a contractor for its form.
#include "platform/server/contractors/contractors.hpp"

namespace {

struct Lock : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         contractor);
    COLUMN(ref,         user);
    COLUMN(byte,        state);
};

Rows lock(Server& db, const Lock& a)
{
    contractors::requireTable(a.table);
    contractors::requireFree(db, a.contractor, a.user);
    updateRow(db, "KONTRAHENT", a.contractor, {{"SEMAFOR", a.user}, {"FLAGA_STANU", a.state}});
    return {};
}
const Procedure registered{"HXW_KartotekaSemaforUstaw", lock};

}
