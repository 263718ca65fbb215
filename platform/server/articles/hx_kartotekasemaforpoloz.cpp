// Frees an article that the user holds; another user's lock stays.
#include "platform/server/articles/articles.hpp"

namespace {

struct Unlock : Group {
    COLUMN(std::string, table);
    COLUMN(ref,         article);
    COLUMN(ref,         user);
};

Rows unlock(Server& db, const Unlock& a)
{
    articles::requireTable(a.table);
    db.execute("update ARTYKUL set SEMAFOR = null, FLAGA_STANU = 0 where ID_ARTYKULU = {} and (SEMAFOR is null or SEMAFOR = {})",
               a.article, a.user);
    return {};
}
const Procedure registered{"HX_KartotekaSemaforPoloz", unlock};

}
