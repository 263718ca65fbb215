#include "platform/services/marks.hpp"
#include "platform/engine/withoutviews.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/eachrow.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <fmt/ranges.h>

namespace {

std::string ofKind(int32 kind) { return sqlText("UZYCIE={} and ID_SESJI={}", kind, GLO::ID_UZYTKOWNIKA); }

// In ascending order, in which marks are also kept: so they are written several times quicker.
std::vector<std::int64_t> idsOf(const std::string& select)
{
    std::vector<std::int64_t> ids;
    eachRow(select, [&](std::span<const decimal> row) { ids.push_back(std::int64_t(row[0])); });
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    return ids;
}

std::string listOf(std::span<const std::int64_t> ids)
{
    return sqlText("(select value as ID from json_each({}))", fmt::format("[{}]", fmt::join(ids, ",")));
}

bool mark(int32 kind, std::span<const std::int64_t> ids)
{
    return ids.empty()
           || runOrWarn(sqlText("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) select {}, ID, 0, {}", kind, GLO::ID_UZYTKOWNIKA)
                        + " from " + listOf(ids));
}

bool unmark(int32 kind, std::span<const std::int64_t> ids)
{
    return ids.empty() || runOrWarn("delete from ZAZNACZONE where " + ofKind(kind) + " and ID in " + listOf(ids));
}

enum class Marked : byte { stay, go };

// One statement a step: quick for any list, and a person who stops it waits for no more than these rows.
int32 markInSteps(int32 kind, text select, text keyColumn, Marked marked, const MarkingStep& goesOn)
{
    constexpr std::size_t rowsInStep = 20'000;
    const text name = keyColumn.substr(keyColumn.find('.') + 1);
    const auto all = idsOf(fmt::format("select q.{0} from ({1}) q where q.{0} is not null", name, withoutViews(readingAll(select))));
    const auto before = idsOf(markedSelect(kind));
    for (std::size_t done = 0; done < all.size(); done += rowsInStep) {
        if (done > 0 && goesOn && !goesOn(std::int64_t(done), std::int64_t(all.size()))) {
            ODZNACZALLSQL(kind);
            break;
        }
        const auto rows = std::span(all).subspan(done, std::min(rowsInStep, all.size() - done));
        std::vector<std::int64_t> fresh, known;
        std::ranges::set_difference(rows, before, std::back_inserter(fresh));
        if (marked == Marked::go) std::ranges::set_intersection(rows, before, std::back_inserter(known));
        if (!mark(kind, fresh) || !unmark(kind, known)) break;
    }
    return ILEZAZNACZONYCH(kind);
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

int32 ZAZNACZALLSQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn)
{
    return markInSteps(kind, select, keyColumn, Marked::stay, goesOn);
}

int32 INWERSJASQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn)
{
    return markInSteps(kind, select, keyColumn, Marked::go, goesOn);
}
