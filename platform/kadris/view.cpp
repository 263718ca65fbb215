#include "platform/kadris/view.hpp"
#include "platform/engine/plans.hpp"
#include "platform/engine/withoutviews.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/secrets.hpp"
#include <algorithm>
#include <fmt/ranges.h>
#include <unordered_map>

namespace {

void append(std::string& list, text separator, text item)
{
    if (item.empty()) return;
    if (!list.empty()) list += separator;
    list += item;
}

void addCondition(std::string& all, text condition)
{
    if (condition.find_first_not_of(' ') != text::npos) append(all, " AND ", "(" + std::string(condition) + ")");
}

constexpr int patience = 50'000;  // steps of SQLite that a page may take along its key

bool inName(char c) { return std::isalnum(static_cast<unsigned char>(c)) || c == '_'; }
// A view that must be computed whole, even for a single row.
bool gathers(const TableInfo& table) { return contains(table.from, "group by") || contains(table.from, "union"); }

std::vector<std::int64_t> idsOf(const std::vector<std::vector<Value>>& rows)
{
    std::vector<std::int64_t> ids;
    for (const auto& row : rows) ids.push_back(std::int64_t(numberOf(row[0])));
    return ids;
}

bool isNull(const Value& value) { return std::holds_alternative<std::monostate>(value); }

// A page must go on from exactly the value that was read.
std::string exactly(const Value& value)
{
    auto* number = std::get_if<double>(&value);
    return number && numberOf(textOf(value)) != *number ? fmt::format("{:.17g}", *number) : literalOf(value);
}

}

VIEWMANAGER::VIEWMANAGER(FILEMANAGER& buffer, std::vector<Range> range, std::vector<Join> joins)
    : buffer(buffer), range(std::move(range)), key(buffer.id()), joins(std::move(joins))
{}

// --- Fields

const std::vector<VIEWMANAGER::Source>& VIEWMANAGER::sources() const
{
    if (!known.empty()) return known;
    auto add = [&](const FILEMANAGER& file, char alias) {
        Record record = file.record();
        for (std::size_t i = 0; i < record.size(); ++i) {
            const ColumnInfo& column = record.layout().columns[i];
            if (column.type->kind == Kind::Blob) continue;
            bool nullable = alias != 'A' || column.note.starts_with('=') || hasNote(column, "null")
                            || (column.type->kind == Kind::Ref && !hasNote(column, "key"));
            known.push_back({record.field(i), fmt::format("{}.{}", alias, column.name), &file, nullable});
            append(selected, ",", known.back().name);
        }
    };
    add(buffer, 'A');
    for (char alias = 'B'; const Join& join : joins) add(join.buffer, alias++);
    return known;
}

std::size_t VIEWMANAGER::placeOf(const Field& field) const
{
    auto found = std::ranges::find(sources(), field, &Source::field);
    if (found == sources().end()) throw std::logic_error("Pole nie należy do widoku " + std::string(buffer.prefix()));
    return std::size_t(found - sources().begin());
}

std::string VIEWMANAGER::nameOf(const Field& field) const
{
    auto found = std::ranges::find(sources(), field, &Source::field);
    return found == sources().end() ? "" : found->name;
}

void VIEWMANAGER::load(const Values& values) const
{
    const auto& all = sources();
    for (std::size_t i = 0; i < all.size(); ++i) all[i].field.set(values[i]);
}

VIEWMANAGER::Values VIEWMANAGER::loaded() const
{
    Values values;
    for (const Source& one : sources()) values.push_back(one.field.value());
    return values;
}

std::vector<Field> VIEWMANAGER::secrets() const
{
    if (readAloud) return {};
    std::vector<Field> all = secretsIn(buffer);
    for (const Join& join : joins) std::ranges::copy(secretsIn(join.buffer), std::back_inserter(all));
    return all;
}

byte VIEWMANAGER::PrimeRecord()
{
    Values fixed;
    for (const Range& one : range) fixed.push_back(one.variable.value());
    buffer.clear();
    for (std::size_t i = 0; i < range.size(); ++i) range[i].column.set(fixed[i]);
    return 0;
}

// --- Conditions

void VIEWMANAGER::setFilter(text condition, text id)
{
    auto found = std::ranges::find(filters, id, &std::pair<std::string, std::string>::first);
    if (found == filters.end()) filters.emplace_back(id, condition);
    else found->second = condition;
}

std::string VIEWMANAGER::filter(text id) const
{
    auto found = std::ranges::find(filters, id, &std::pair<std::string, std::string>::first);
    return found == filters.end() ? "" : found->second;
}

void VIEWMANAGER::setSqlFilter(text condition) { given = condition; }
void VIEWMANAGER::setSource(text from) { source = from; }

std::string VIEWMANAGER::rangeText(bool byPrefix) const
{
    std::string all;
    for (const Range& one : range) {
        const Source& column = sources()[placeOf(one.column)];
        Value value = one.variable.value();
        std::string name = byPrefix ? fmt::format("{}:{}", column.buffer->prefix(), column.name.substr(2)) : column.name;
        addCondition(all, name + (isNull(value) ? " = 0" : "=" + literalOf(value)));  // "=0" would test for none, off every key
    }
    return all;
}

std::string VIEWMANAGER::filterText() const
{
    std::string all = rangeText(true);
    addCondition(all, orderCondition);
    for (const auto& named : filters) addCondition(all, named.second);
    addCondition(all, locatorCondition);
    return all;
}

std::string VIEWMANAGER::translated(text condition) const
{
    std::string sql;
    bool literal = false;
    for (std::size_t at = 0; at < condition.size();) {
        if (condition[at] == '\'') literal = !literal;
        if (literal || !inName(condition[at])) {
            sql += condition[at++];
            continue;
        }
        auto word = [&] {
            std::size_t first = at;
            while (at < condition.size() && inName(condition[at])) ++at;
            return condition.substr(first, at - first);
        };
        text name = word(), next = condition.substr(at, 1);
        FILEMANAGER* file = next == ":" ? bufferNamed(name) : nullptr;
        if (!file) {
            if (next != "(" || name.size() != 3 || !same(name, "sql")) sql += name;
            continue;
        }
        ++at;
        Field field = file->record().field(word());
        if (!field) throw std::logic_error("Nieznane pole w warunku: " + std::string(condition));
        std::string own = nameOf(field);
        text rest = condition.substr(at);
        bool testsNone = field.type().kind == Kind::Ref && (rest.starts_with("=0") || rest.starts_with("<>0"));
        sql += own.empty() ? literalOf(field.value()) : testsNone ? "ifnull(" + own + ",0)" : own;
    }
    return sql;
}

std::string VIEWMANAGER::condition() const
{
    bool replaces = !given.empty() && !given.starts_with('+');
    std::string all = replaces ? "" : filterText();
    addCondition(all, text(given).substr(given.starts_with('+')));
    if (replaces) addCondition(all, locatorCondition);
    return all.empty() ? "1=1" : translated(all);
}

// --- Order

void VIEWMANAGER::orderBy(std::vector<Term> order) { terms = std::move(order); }

void VIEWMANAGER::SetOrder(text order)
{
    terms.clear();
    for (std::string part : split(replaced(replaced(order, " ", ""), "+", ""), ',')) {
        if (part.empty()) continue;
        bool descending = part.starts_with('-');
        std::string name = translated(text(part).substr(descending));
        auto found = std::ranges::find_if(sources(), [&](const Source& s) { return same(s.name, name); });
        if (found == sources().end()) throw std::logic_error("Nieznane pole w kolejności: " + part);
        terms.push_back({found->field, descending});
    }
}

std::vector<VIEWMANAGER::Term> VIEWMANAGER::totalOrder() const
{
    std::vector<Term> all = terms;
    if (key && std::ranges::find(all, key, &Term::field) == all.end()) all.push_back({key, !all.empty() && all.back().descending});
    return all;
}

std::string VIEWMANAGER::orderText() const
{
    std::string order;
    auto add = [&](const Field& field, bool descending) {
        const Source& column = sources()[placeOf(field)];
        append(order, ",", fmt::format("{}{}:{}", descending ? "-" : "", column.buffer->prefix(), column.name.substr(2)));
    };
    for (const Range& one : range)
        if (std::ranges::find(terms, one.column, &Term::field) == terms.end()) add(one.column, false);
    for (const Term& term : totalOrder()) add(term.field, term.descending);
    return order;
}

std::string VIEWMANAGER::orderSql() const { return orderSql(false); }

// The sign "+" keeps off the order's key.
std::string VIEWMANAGER::orderSql(bool backwards, text sign) const
{
    std::string order;
    for (const Term& term : totalOrder())
        append(order, ",", fmt::format("{}{}{}", sign, sources()[placeOf(term.field)].name, term.descending != backwards ? " desc" : ""));
    return order.empty() ? sources().front().name : order;
}

// --- Statements

std::string VIEWMANAGER::from() const
{
    std::string tables = (source.empty() ? buffer.source() : source) + " A";
    for (char alias = 'B'; const Join& join : joins)
        tables += fmt::format(" left join {} {} on {}", join.buffer.source(), alias++, translated(join.on));
    return tables;
}

std::string VIEWMANAGER::selectOf(text columns) const { return fmt::format("SELECT {} FROM {} WHERE {}", columns, from(), condition()); }
std::string VIEWMANAGER::statement() const { return selectOf("A.*") + " ORDER BY " + orderSql(); }
std::int64_t VIEWMANAGER::rows() { return database().value<std::int64_t>(withoutViews(selectOf("count(*)"))); }

// What must be sorted is picked by its ids: a key that holds conditions and order then spares reading every row.
std::string VIEWMANAGER::pageSql(text condition, int count, bool backwards) const
{
    const std::string order = " ORDER BY " + orderSql(backwards), limited = fmt::format("{} limit {}", order, count);
    std::string sql = fmt::format("SELECT {} FROM {} WHERE {}{}", selected, from(), condition, limited);
    if (hasOwnKey() && !gathers(buffer.table()) && count < INT32_MAX && sorts(database(), sql))
        sql = fmt::format("SELECT {} FROM {} WHERE {} in (SELECT {} FROM {} WHERE {}{}){}", selected, from(), nameOf(key), nameOf(key),
                          from(), condition, limited, order);
    return sql;
}

bool VIEWMANAGER::hasOwnKey() const { return key && key == buffer.id() && source.empty(); }
bool VIEWMANAGER::readsPages(int count) const { return key && key.type().kind == Kind::Ref && source.empty() && count < INT32_MAX; }

std::optional<std::vector<VIEWMANAGER::Values>> VIEWMANAGER::soon(text condition, text step, int count, bool backwards) const
{
    const std::string sql = pageSql(fmt::format("{} AND ({})", condition, step), count, backwards);
    auto found = runWithin(database(), patience, sql);
    if (!found && !sorts(database(), sql) && isCommon(condition)) found = database().run(sql);
    return found ? std::optional(std::move(found->rows)) : std::nullopt;
}

// True when many of the table's rows meet the condition, by a sample. The order's key then comes upon some, even if it begins far from them.
bool VIEWMANAGER::isCommon(text condition) const
{
    constexpr std::int64_t sample = 200, stride = 79'197'919;  // a prime, so that no regularity of the ids shows
    constexpr double many = 0.2;
    if (!hasOwnKey() || gathers(buffer.table())) return false;
    const auto ends = database().select<std::int64_t, std::int64_t>(
        fmt::format("select (select min({0}) from {1} A), (select max({0}) from {1} A)", nameOf(key), buffer.source()));
    const auto [least, most] = ends[0];
    std::vector<std::int64_t> ids;
    for (std::int64_t i = 0; i < sample; ++i) ids.push_back(least + i * stride % (most - least + 1));
    const auto share = runWithin(database(), patience, fmt::format("SELECT avg({}) FROM {} WHERE {}", condition, from(), oneOf(ids)));
    return share && numberOf(share->rows[0][0]) > many;
}

// Another `key` tells apart only the rows of the list.
std::string VIEWMANAGER::oneOf(const std::vector<std::int64_t>& ids) const
{
    return fmt::format("{} in (select value from json_each('[{}]')){}", nameOf(key), fmt::join(ids, ","),
                       hasOwnKey() ? "" : " AND " + condition());
}

std::vector<std::int64_t> VIEWMANAGER::idsWhere(text condition, text rest) const
{
    const std::string sql = fmt::format("SELECT {} FROM {} WHERE {}{}", nameOf(key), from(), condition, rest);
    return idsOf(database().run(withoutViews(sql)).rows);
}

std::vector<VIEWMANAGER::Values> VIEWMANAGER::rowsOf(const std::vector<std::int64_t>& ids) const
{
    std::unordered_map<std::int64_t, Values> found;
    for (Values& row : database().run(fmt::format("SELECT {} FROM {} WHERE {}", selected, from(), oneOf(ids))).rows)
        found.emplace(std::int64_t(numberOf(row[placeOf(key)])), std::move(row));
    std::vector<Values> rows;
    for (const std::int64_t id : ids)
        if (const auto row = found.find(id); row != found.end()) rows.push_back(std::move(row->second));
    return rows;
}

bool VIEWMANAGER::keeps() const
{
    return kept.condition == selectOf("") && kept.order == orderSql() && kept.state == stateOfData(database());
}

// None when the kept rows end before the page does. `from` may have left the list since it was read, or moved in it.
std::optional<std::vector<VIEWMANAGER::Values>> VIEWMANAGER::keptPage(const Values* from, int count, bool backwards, bool inclusive) const
{
    if (!keeps()) return std::nullopt;
    const std::ptrdiff_t end = std::ssize(kept.ids), step = backwards ? -1 : 1;
    const auto placeOfId = [&](std::int64_t id) { return std::ranges::find(kept.ids, id) - kept.ids.begin(); };
    const auto rowsAt = [&](std::ptrdiff_t at, std::ptrdiff_t most) -> std::optional<std::vector<Values>> {
        std::vector<std::int64_t> wanted;
        for (; at >= 0 && at < end && std::ssize(wanted) < most; at += step) wanted.push_back(kept.ids[std::size_t(at)]);
        if (std::ssize(wanted) < most && !(backwards ? kept.fromStart : kept.toEnd)) return std::nullopt;
        return rowsOf(wanted);
    };
    if (!from) return (backwards ? kept.toEnd : kept.fromStart) ? rowsAt(backwards ? end - 1 : 0, count) : std::nullopt;
    if (const auto at = placeOfId(std::int64_t(numberOf((*from)[placeOf(key)]))); at < end) {
        auto rows = rowsAt(at, count + !inclusive);
        if (!rows) return std::nullopt;
        const auto unmoved = [&](const Term& term) { return rows->front()[placeOf(term.field)] == (*from)[placeOf(term.field)]; };
        if (!rows->empty() && std::ranges::all_of(terms, unmoved)) {
            if (!inclusive) rows->erase(rows->begin());
            return rows;
        }
    }
    if (!kept.fromStart || !kept.toEnd) return std::nullopt;
    const std::string later =
        fmt::format("{} AND ({})", oneOf(kept.ids), fmt::join(stepsAfter(*from, false, inclusive != backwards), " or "));
    const auto next = idsWhere(later, fmt::format(" ORDER BY {} limit 1", kept.order));
    return rowsAt((next.empty() ? end : placeOfId(next[0])) - backwards, count);
}

// An order's key passes all rows of the list before it has found the few that a rare condition lets through, or many that lie at its other
// end, and an order without a key sorts them for every page. When that takes long, the table is read once as it lies. What is found beside
// the page serves the next ones, until somebody writes to the database.
std::vector<VIEWMANAGER::Values> VIEWMANAGER::pageOfAll(const Values* from, int count, bool backwards, bool inclusive) const
{
    constexpr std::size_t few = 10'000, ahead = 100;
    const std::string all = readingAll(condition());
    kept = {selectOf(""), orderSql(), stateOfData(database())};
    if (from) {  // the rows on its other side will be asked for too
        kept.ids = idsWhere(all, fmt::format(" limit {}", few + 1));
        if (kept.ids.size() <= few) {
            kept.ids = idsWhere(oneOf(kept.ids), " ORDER BY " + kept.order);
            kept.fromStart = kept.toEnd = true;
            if (auto found = keptPage(from, count, backwards, inclusive)) return *std::move(found);
        }
    }
    const std::size_t most = std::max(ahead, std::size_t(count));
    const std::string beyond = from ? fmt::format(" AND +({})", fmt::join(stepsAfter(*from, backwards, inclusive), " or ")) : "";
    kept.ids = idsWhere(all + beyond, fmt::format(" ORDER BY {} limit {}", orderSql(backwards, "+"), most));
    const bool last = kept.ids.size() < most;
    auto rows = rowsOf({kept.ids.begin(), kept.ids.begin() + std::min(std::ssize(kept.ids), std::ptrdiff_t(count))});
    if (backwards) std::ranges::reverse(kept.ids);
    kept.fromStart = backwards ? last : !from;
    kept.toEnd = backwards ? !from : last;
    return rows;
}

std::optional<VIEWMANAGER::Values> VIEWMANAGER::again(const Values& row) const
{
    sources();
    const std::string same = nameOf(key) + "=" + exactly(row[placeOf(key)]);
    auto now = database().run(fmt::format("SELECT {} FROM {} WHERE {}", selected, from(), same)).rows;
    const auto unmoved = [&](const Term& term) { return now[0][placeOf(term.field)] == row[placeOf(term.field)]; };
    if (now.size() != 1 || !std::ranges::all_of(terms, unmoved)) now = fetch(same, 1);
    return now.empty() ? std::nullopt : std::optional(std::move(now[0]));
}

std::optional<VIEWMANAGER::Values> VIEWMANAGER::rowWithin(const Value& id) const
{
    sources();
    std::string wanted = nameOf(key) + "=" + exactly(id);
    addCondition(wanted, rangeText(false));
    auto found = database().run(fmt::format("SELECT {} FROM {} WHERE {}", selected, from(), wanted)).rows;
    return found.empty() ? std::nullopt : std::optional(std::move(found[0]));
}

std::vector<VIEWMANAGER::Values> VIEWMANAGER::fetch(text also, int count, bool backwards) const
{
    sources();
    const std::string all = fmt::format("{} AND ({})", condition(), also);
    if (!readsPages(count)) return database().run(pageSql(all, count, backwards)).rows;
    if (auto found = soon(all, "1=1", count, backwards)) return *std::move(found);
    const bool keepsAll = kept.fromStart && kept.toEnd && keeps();
    return rowsOf(idsWhere(keepsAll ? fmt::format("{} AND ({})", oneOf(kept.ids), also) : readingAll(all),
                           fmt::format(" ORDER BY {} limit {}", orderSql(backwards, "+"), count)));
}

// The columns of the table itself are searched one by one where all rows are read: most have a key, which is read several times quicker.
std::string VIEWMANAGER::holding(const std::vector<std::string>& columns, text pattern) const
{
    const text table = source.empty() ? buffer.table().writes : "";
    std::string any, links;
    for (const std::string& column : columns) {
        const std::string holds = fmt::format("{} like {}", column, literalOf(toValue(pattern)));
        const ColumnInfo* own = column.starts_with("A.") ? findColumn(buffer.table(), text(column).substr(2)) : nullptr;
        if (!hasOwnKey() || table.empty() || !own || own->note.starts_with('=')) append(any, " or ", holds);
        else
            append(links, " union all ",
                   fmt::format("select {} as LINK from {} A where ({}>'' and {})", nameOf(key), table, column, holds));
    }
    if (!links.empty()) append(any, " or ", testedAmong(nameOf(key), links));
    return any;
}

// What follows a row in the order (a, b, id) is: the same a and b with a later id, the same a with a later b, a later a.
// Each is one seek in an index, however many rows share a value. NULL sorts first.
std::vector<std::string> VIEWMANAGER::stepsAfter(const Values& from, bool backwards, bool inclusive) const
{
    std::vector<std::string> steps;
    std::vector<Term> order = totalOrder();
    std::string equal;
    for (const Term& term : order) {
        const Source& column = sources()[placeOf(term.field)];
        const Value& value = from[placeOf(term.field)];
        bool down = term.descending != backwards, orEqual = inclusive && &term == &order.back();
        if (down && column.nullable && (orEqual || !isNull(value))) steps.push_back(equal + column.name + " is null");
        if (!isNull(value)) steps.push_back(equal + column.name + (down ? "<" : ">") + (orEqual ? "=" : "") + exactly(value));
        else if (!down) steps.push_back(equal + (orEqual ? "1=1" : column.name + " is not null"));
        equal += column.name + (isNull(value) ? " is null" : "=" + exactly(value)) + " and ";
    }
    std::ranges::reverse(steps);
    return steps;
}

std::vector<VIEWMANAGER::Values> VIEWMANAGER::page(const Values* from, int count, bool backwards, bool inclusive) const
{
    sources();
    const std::string all = condition();
    const bool pages = readsPages(count);
    if (pages)
        if (auto found = keptPage(from, count, backwards, inclusive)) return *std::move(found);
    std::vector<Values> found;
    for (const std::string& step : from ? stepsAfter(*from, backwards, inclusive) : std::vector<std::string>{"1=1"}) {
        const int missing = count - int(found.size());
        if (missing <= 0) break;
        auto more = pages ? soon(all, step, missing, backwards)
                          : database().run(pageSql(fmt::format("{} AND ({})", all, step), missing, backwards)).rows;
        if (!more) return pageOfAll(from, count, backwards, inclusive);
        std::ranges::move(*more, std::back_inserter(found));
    }
    return found;
}

std::optional<VIEWMANAGER::Values> VIEWMANAGER::rowAt(std::int64_t place, bool backwards) const
{
    auto id = database().value<Value>(fmt::format("{} ORDER BY {} limit 1 offset {}", selectOf(nameOf(key)), orderSql(backwards), place));
    auto found = fetch(nameOf(key) + "=" + literalOf(id), 1);
    return found.empty() ? std::nullopt : std::optional(std::move(found[0]));
}

std::int64_t VIEWMANAGER::rowsBeyond(const Values& from, bool backwards) const
{
    std::string any;
    for (const std::string& step : stepsAfter(from, backwards, false)) append(any, " or ", step);
    return any.empty() ? 0 : database().value<std::int64_t>(fmt::format("{} AND ({})", selectOf("count(*)"), any));
}

bool VIEWMANAGER::sourceHoldsAtMost(int most) const
{
    const std::string beyond = fmt::format("SELECT 1 FROM {} A limit 1 offset {}", source.empty() ? buffer.source() : source, most);
    return database().run(withoutViews(beyond)).rows.empty();
}

void VIEWMANAGER::each(const std::function<bool()>& visit)
{
    const auto visitAll = [&](const std::vector<Values>& rows) {
        return std::ranges::all_of(rows, [&](const Values& row) { return load(row), visit(); });
    };
    constexpr std::ptrdiff_t batch = 500;
    if (!readsPages(batch)) return void(visitAll(page(nullptr, INT32_MAX, false)));
    const auto ids = idsWhere(readingAll(condition()), " ORDER BY " + orderSql());
    for (std::ptrdiff_t at = 0, end = std::ssize(ids); at < end; at += batch)
        if (!visitAll(rowsOf({ids.begin() + at, ids.begin() + std::min(at + batch, end)}))) return;
}
