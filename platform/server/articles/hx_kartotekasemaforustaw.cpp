// Locks an article for its form.
#include "platform/server/articles/articles.hpp"

namespace {

struct Lock : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         article);
    COLUMN(ref,         user);
    COLUMN(byte,        state);
};

Rows lock(Server& db, const Lock& a)
{
    articles::requireTable(a.table);
    articles::requireFree(db, a.article, a.user);
    updateRow(db, "ARTYKUL", a.article, {{"SEMAFOR", a.user}, {"FLAGA_STANU", a.state}});
    return {};
}
const Procedure registered{"HX_KartotekaSemaforUstaw", lock};

}
