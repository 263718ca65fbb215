#include "platform/services/marks.hpp"
#include "platform/engine/withoutviews.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <fmt/ranges.h>

namespace {

std::string ofKind(int32 kind) { return sqlText("UZYCIE={} and ID_SESJI={}", kind, GLO::ID_UZYTKOWNIKA); }

std::vector<ref> idsOf(text select, text keyColumn)
{
    std::vector<ref> ids;
    text name = keyColumn.substr(keyColumn.find('.') + 1);
    const std::string lean = withoutViews(inTableOrder(select));
    for (auto [id] : rows<ref>(fmt::format("select q.{0} from ({1}) q where q.{0} is not null", name, lean))) ids.push_back(id);
    // Marks are kept by id: in that order they are written several times quicker.
    std::ranges::sort(ids);
    ids.erase(std::ranges::unique(ids).begin(), ids.end());
    return ids;
}

// One statement a step: quick for any list, and a person who stops it waits for no more than these rows.
constexpr std::ptrdiff_t rowsInStep = 20'000;

int32 inSteps(int32 kind, const std::vector<ref>& ids, const MarkingStep& goesOn, const std::function<bool(const std::string&)>& step)
{
    for (std::ptrdiff_t done = 0, all = std::ssize(ids); done < all; done += rowsInStep) {
        if (done > 0 && goesOn && !goesOn(done, all)) {
            ODZNACZALLSQL(kind);
            break;
        }
        auto first = ids.begin() + done, last = first + std::min(rowsInStep, all - done);
        if (!step(sqlText("select value from json_each({})", fmt::format("[{}]", fmt::join(first, last, ","))))) break;
    }
    return ILEZAZNACZONYCH(kind);
}

bool markMissing(int32 kind, const std::string& ids)
{
    return runOrWarn(sqlText("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) select {}, r.value, 0, {}", kind, GLO::ID_UZYTKOWNIKA)
                     + fmt::format(" from ({}) r where not exists (select 1 from ZAZNACZONE where {} and ID=r.value)", ids, ofKind(kind)));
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
    return inSteps(kind, idsOf(select, keyColumn), goesOn, [&](const std::string& ids) { return markMissing(kind, ids); });
}

int32 INWERSJASQL(int32 kind, text select, text keyColumn, const MarkingStep& goesOn)
{
    auto newest = one<std::int64_t>("select max(ID_AUTO) from ZAZNACZONE");
    return inSteps(kind, idsOf(select, keyColumn), goesOn, [&](const std::string& ids) {
        return markMissing(kind, ids)
               && runOrWarn(fmt::format("delete from ZAZNACZONE where {} and ID_AUTO<={} and ID in ({})", ofKind(kind), newest, ids));
    });
}
