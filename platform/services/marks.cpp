#include "platform/services/marks.hpp"
#include "platform/engine/withoutviews.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/eachrow.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <fmt/ranges.h>
#include <map>
#include <random>
#include <set>

// The marks that the thread with the turn sees have the kind's number in the table, all others one of their own.
struct MarkSets {
    std::vector<MarkSet*> open;      // the newest last
    std::map<int32, int32> inPlace;  // by kind; 0 = marks that belong to no list
    std::set<std::int64_t> kept;     // that criteria name
    int32 last = firstNumber();

    static MarkSets& all()
    {
        static MarkSets& only = *new MarkSets;
        return only;
    }

    MarkSets()
    {
        whenTurnPasses([this] {
            for (const auto& [kind, rows] : inPlace) putInPlace(kind);
        });
    }

    // So that a number in a saved filter means nothing to another program.
    static int32 firstNumber()
    {
        std::random_device random;
        return std::uniform_int_distribution<int32>(1'000'000'000, 2'000'000'000)(random);
    }

    template <class Condition> MarkSet* newest(int32 kind, Condition holds) const
    {
        const auto found = std::find_if(open.rbegin(), open.rend(), [&](const MarkSet* set) { return set->kind == kind && holds(*set); });
        return found == open.rend() ? nullptr : *found;
    }

    MarkSet* seen(int32 kind) const
    {
        MarkSet* own = newest(kind, [](const MarkSet& set) { return set.thread == THREAD(); });
        return own ? own : newest(kind, [](const MarkSet& set) { return set.owner == MarkSet::ofRegister; });
    }

    static int32 resting(int32 kind, int32 rows) { return rows ? -rows : -kind; }

    void putInPlace(int32 kind)
    {
        const MarkSet* set = seen(kind);
        const int32 wanted = set ? set->rows : 0;
        int32& present = inPlace[kind];
        if (present == wanted) return;
        move(kind, resting(kind, present));
        present = wanted;
        move(resting(kind, wanted), kind);
    }

    static void move(int32 from, int32 to)
    {
        database().execute("update ZAZNACZONE set UZYCIE={} where UZYCIE={} and ID_SESJI={}", to, from, GLO::ID_UZYTKOWNIKA);
    }
};

MarkSet::MarkSet(int32 kind, Owner owner) : kind(kind), thread(THREAD()), owner(owner), rows(++MarkSets::all().last)
{
    MarkSets::all().open.push_back(this);
    MarkSets::all().putInPlace(kind);
}

MarkSet::~MarkSet()
{
    MarkSets& sets = MarkSets::all();
    std::erase(sets.open, this);
    try {
        sets.putInPlace(kind);
        database().execute("delete from ZAZNACZONE where UZYCIE={}", -rows);
    } catch (const std::exception&) {
        sets.inPlace.erase(kind);  // the database is closed, and its marks are gone
    }
}

void MarkSet::handOn(int32 thread)
{
    MarkSets& sets = MarkSets::all();
    MarkSet* waiting = sets.newest(kind, [&](const MarkSet& set) { return &set != this && set.thread == thread; });
    if (!waiting || waiting->owner != ofWork) return;
    std::swap(rows, waiting->rows);
    sets.putInPlace(kind);
}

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

ref rowsMarkedNow(int32 kind)
{
    MarkSets& sets = MarkSets::all();
    const std::int64_t number = ++sets.last;
    if (!runOrWarn(
            sqlText("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) select {}, ID, ID2, ID_SESJI from ZAZNACZONE where ", -number)
            + ofKind(kind) + " order by ID_AUTO"))
        return 0;
    sets.kept.insert(-number);
    return -number;
}

std::string selectMarkedThen(int32 kind, ref rows)
{
    if (rows >= 0) return "";
    const ref known = MarkSets::all().kept.contains(std::int64_t(rows)) ? rows : rowsMarkedNow(kind);
    return sqlText("select ID from ZAZNACZONE where UZYCIE={}", std::int64_t(known));
}

void ZAZNACZSQL(int32 kind, ref id, ref id2)
{
    if (id == 0) return;
    runOrWarn("insert into ZAZNACZONE (UZYCIE, ID, ID2, ID_SESJI) values ({}, {}, {}, {})", kind, id, std::int64_t(id2),
              GLO::ID_UZYTKOWNIKA);
}

void ODZNACZSQL(int32 kind, ref id) { runOrWarn("delete from ZAZNACZONE where " + ofKind(kind) + " and ID={}", id); }

void ODZNACZALLSQL(int32 kind) { runOrWarn("delete from ZAZNACZONE where " + ofKind(kind)); }

void unmarkAmong(int32 kind, text select)
{
    runOrWarn("delete from ZAZNACZONE where " + ofKind(kind) + " and ID in (" + std::string(select) + ")");
}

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
