#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>

namespace {

std::string ofKind(int32 kind) { return sqlText("UZYCIE={} and ID_SESJI={}", kind, GLO::ID_UZYTKOWNIKA); }

std::string idsOf(text select, text keyColumn)
{
    return fmt::format("select q.{} as ID from ({}) q", keyColumn.substr(keyColumn.find('.') + 1), select);
}

std::string markMissing(int32 kind, text ids)
{
    return sqlText("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) select {}, r.ID, 0, {}", kind, GLO::ID_UZYTKOWNIKA)
           + fmt::format(" from ({}) r where r.ID is not null and r.ID not in ({})", ids, markedSelect(kind));
}

}

std::string markedSelect(int32 kind) { return "select ID from ZAZNACZONE where " + ofKind(kind); }

void ZAZNACZSQL(int32 kind, ref id, ref id2)
{
    if (id == 0) return;
    runOrWarn("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, {}, {})", kind, id, std::int64_t(id2),
              GLO::ID_UZYTKOWNIKA);
}

void ODZNACZSQL(int32 kind, ref id) { runOrWarn("delete from ZAZNACZONE where " + ofKind(kind) + " and ID={}", id); }

void ODZNACZALLSQL(int32 kind) { runOrWarn("delete from ZAZNACZONE where " + ofKind(kind)); }

int32 ILEZAZNACZONYCH(int32 kind) { return one<int32>("select count(*) from ZAZNACZONE where " + ofKind(kind)); }
bool isMarked(int32 kind, ref id) { return one<bool>("select 1 from ZAZNACZONE where " + ofKind(kind) + " and ID={}", id); }

std::vector<ref> markedIds(int32 kind)
{
    std::vector<ref> ids;
    for (auto [id] : rows<ref>(markedSelect(kind) + " order by ID_AUTO")) ids.push_back(id);
    return ids;
}

std::vector<ref> markedOr(int32 kind, ref id)
{
    std::vector<ref> ids = markedIds(kind);
    if (ids.empty() && id > 0) ids.push_back(id);
    return ids;
}

int32 ZAZNACZALLSQL(int32 kind, text select, text keyColumn)
{
    runOrWarn(markMissing(kind, idsOf(select, keyColumn)));
    return ILEZAZNACZONYCH(kind);
}

int32 INWERSJASQL(int32 kind, text select, text keyColumn)
{
    std::string ids = idsOf(select, keyColumn);
    auto newest = one<std::int64_t>("select max(ID_AUTO) from ZAZNACZONE");
    if (runOrWarn(markMissing(kind, ids)))
        runOrWarn(fmt::format("delete from ZAZNACZONE where {} and ID_AUTO<={} and ID in ({})", ofKind(kind), newest, ids));
    return ILEZAZNACZONYCH(kind);
}
