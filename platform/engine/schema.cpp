// Makes a file's tables, keys, views and triggers those of this build. Tables and columns are only ever added.
#include "platform/engine/schema.hpp"
#include "platform/engine/body.hpp"
#include "platform/engine/storage.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <map>
#include <optional>
#include <unicode/uvernum.h>

text storageOf(const ColumnInfo& column)
{
    switch (column.type->kind) {
    case Kind::Text: return "text";
    case Kind::Blob: return "blob";
    case Kind::Real:
    case Kind::Decimal: return "real";
    default: return "integer";
    }
}

namespace engine {
namespace {

// Raise it with every change of a table, key, view or trigger: an older build must know to leave the file alone.
constexpr int edition = 30;
constexpr int wording = 1;  // raise it when this file words the same tables differently
constexpr int collationVersions = 1000;

// The file's stamp: a hash of all definitions, and the version of the collation that its indexes are sorted by.
int stampOfThisBuild()
{
    std::size_t hash = wording;
    auto add = [&](text part) { hash = hash * 1000003 + std::hash<std::string>()(withoutNames(part)); };
    for (const TableInfo* table : tables()) {
        add(table->name);
        add(table->from);
        for (const ColumnInfo& column : table->layout->columns) {
            add(column.name);
            add(column.note);
            hash += std::size_t(column.type->kind);
        }
        for (const TableKey& key : table->keys)
            add(fmt::format("{} {} {} {}", key.name, key.columns, int(key.sort), key.where ? key.where : ""));
        for (const char* trigger : table->triggers) add(trigger);
    }
    return int(hash % 2'000'003 + 1) * collationVersions + U_ICU_VERSION_MAJOR_NUM;
}

int stampOf(Server::Body& body) { return int(numberOf(body.native("pragma user_version").rows[0][0])); }
int editionOf(Server::Body& body) { return int(numberOf(body.native("pragma application_id").rows[0][0])) - firstApplicationId; }

// A table whose own id is noted "session", or a view over one.
bool livesInProgram(const TableInfo& table)
{
    auto isSessions = [](const TableInfo* t) { return !t->isView() && t->id() && hasNote(*t->id(), "session"); };
    static const std::vector<const TableInfo*> own = [&] {
        std::vector<const TableInfo*> found;
        std::ranges::copy_if(tables(), std::back_inserter(found), isSessions);
        return found;
    }();
    return std::ranges::any_of(
        own, [&](const TableInfo* t) { return t == &table || table.from.find(fmt::format(" {} ", t->name)) != text::npos; });
}

// Ids are never given twice, so that a mark or a link that outlives its row points at no other.
// A NULL written where none may stand becomes the default.
std::string columnText(const ColumnInfo& column)
{
    if (hasNote(column, "key")) return fmt::format("\"{}\" integer primary key autoincrement", column.name);
    const std::string type = std::string(storageOf(column)) + (column.type->kind == Kind::Text ? " collate polish" : "");
    Value empty = storedValue(column, {});
    std::string preset(noteAfter(column, "default"));
    return fmt::format("\"{}\" {}{} default {}", column.name, type, empty.index() == 0 ? "" : " not null on conflict replace",
                       preset.empty() ? literalOf(empty) : preset);
}

std::string viewColumnText(const ColumnInfo& column)
{
    std::string source(noteAfter(column, "="));
    if (source.empty()) source = fmt::format("a.\"{}\"", column.name);
    else if (column.type->kind == Kind::Text && source.find_first_of(" (|'") != text::npos) source = "(" + source + ") collate polish";
    else if (column.type->kind == Kind::Decimal && (source.find_first_of("+-") != text::npos || source.find("sum(") != text::npos))
        source = fmt::format("round({}, {})", source, std::max(column.type->places, 6));
    return fmt::format("{} as \"{}\"", source, column.name);
}

std::string listOf(const TableInfo& table, std::string (*describe)(const ColumnInfo&))
{
    std::string list;
    for (const ColumnInfo& column : table.layout->columns) list += (list.empty() ? "" : ", ") + describe(column);
    return list;
}

std::string viewText(const TableInfo& view)
{
    return fmt::format("view {} as select {} {}", view.name, listOf(view, viewColumnText), view.from);
}

void makeOrWiden(Server::Body& body, const TableInfo& table)
{
    Rows present = body.native(sqlText("select name from pragma_table_info({})", table.name));
    if (present.empty()) {
        body.native(fmt::format("create table {}({})", table.name, listOf(table, columnText)));
        return;
    }
    for (const ColumnInfo& column : table.layout->columns)
        if (std::ranges::none_of(present.rows, [&](const auto& row) { return sameName(::textOf(row[0]), column.name); }))
            body.native(fmt::format("alter table {} add column {}", table.name, columnText(column)));
}

// Names of keys repeat between tables. The words are as SQLite keeps them, so that an unchanged index is recognised.
void alignIndexes(Server::Body& body, const TableInfo& table)
{
    std::map<std::string, std::string> wanted;
    for (const TableKey& key : table.keys) {
        std::string name = fmt::format("{}__{}", table.name, key.name);
        text unique = key.sort == TableKey::Index ? "" : "UNIQUE ";
        wanted[name] = fmt::format("CREATE {}INDEX {} on {}({})", unique, name, table.name, key.columns);
        if (key.where) wanted[name] += " where " + withoutNames(key.where);
    }
    auto present = sqlText("select name, sql from sqlite_master where type='index' and tbl_name={} and sql is not null", table.name);
    for (const auto& row : body.native(present).rows) {
        auto same = wanted.find(::textOf(row[0]));
        if (same != wanted.end() && same->second == ::textOf(row[1])) wanted.erase(same);
        else body.native(fmt::format("drop index \"{}\"", ::textOf(row[0])));
    }
    for (const auto& [name, sql] : wanted) body.native(sql);
}

void makeTriggers(Server::Body& body, const TableInfo& table)
{
    for (const char* trigger : table.triggers) body.native(std::string("create trigger ") + trigger);
    for (const TableKey& key : table.keys) {
        if (key.sort != TableKey::UniqueIgnore) continue;
        std::string same = "1";
        for (const std::string& name : split(replaced(key.columns, " ", ""), ',')) {
            Value empty = storedValue(*findColumn(table, name), {});
            same += fmt::format(" and {0} is ifnull(new.{0}, {1})", name, literalOf(empty));
        }
        body.native(fmt::format("create trigger {0}__{1}_ONCE before insert on {0} when exists (select 1 from {0} where {2}) "
                                "begin select raise(ignore); end",
                                table.name, key.name, same));
    }
}

bool setsKeptColumn(text trigger, const TableInfo& table, bool isNew)
{
    auto at = trigger.find(fmt::format("update {} set", table.name));
    return at != text::npos && std::ranges::any_of(table.layout->columns, [&](const ColumnInfo& column) {
               return (hasNote(column, "kept") || (isNew && hasNote(column, "cleared"))) && trigger.find(column.name, at) != text::npos;
           });
}

// The older rows get what a new trigger keeps: it runs once over all of them, while no other trigger can follow. One that is only worded
// otherwise leaves cleared columns alone, which hold what it had left there.
void fillKeptColumns(Server::Body& body, text trigger, bool isNew)
{
    enum Word { name, after, update, of, firstColumn };
    auto words = split(replaced(trigger.substr(0, std::min(trigger.find(" when "), trigger.find(" begin "))), ",", ""), ' ');
    if (words.size() <= firstColumn || words[of] != "of" || words[words.size() - 2] != "on") return;
    if (std::ranges::none_of(tables(), [&](const TableInfo* table) { return setsKeptColumn(trigger, *table, isNew); })) return;
    body.native(fmt::format("create trigger {}", trigger));
    body.native(fmt::format("update {0} set {1} = {1}", words.back(), words[firstColumn]));
    body.native("drop trigger " + words[name]);
}

// Answers the triggers that the file had: their texts, by name. Views made at run time stay.
std::map<std::string, std::string> dropTriggersAndViews(Server::Body& body)
{
    std::map<std::string, std::string> triggers;
    for (const auto& row : body.native("select type, name, sql from sqlite_master where type in ('trigger', 'view') order by type").rows) {
        bool isTrigger = ::textOf(row[0]) == "trigger";
        if (isTrigger) triggers[::textOf(row[1])] = ::textOf(row[2]);
        if (isTrigger || findTable(::textOf(row[1]))) body.native(fmt::format("drop {} \"{}\"", ::textOf(row[0]), ::textOf(row[1])));
    }
    return triggers;
}

void rebuild(Server::Body& body)
{
    const std::map<std::string, std::string> hadTriggers = dropTriggersAndViews(body);
    std::vector<const TableInfo*> stored;
    for (const TableInfo* table : tables()) {
        if (!livesInProgram(*table)) stored.push_back(table);
        else if (!table->isView()) body.native(fmt::format("drop table if exists main.{}", table->name));
    }
    for (const TableInfo* table : stored) {
        if (table->isView()) continue;
        makeOrWiden(body, *table);
        alignIndexes(body, *table);
    }
    for (const TableInfo* view : stored)
        if (view->isView()) body.native("create " + viewText(*view));
    for (const TableInfo* table : stored)
        for (text trigger : table->triggers) {
            const auto had = hadTriggers.find(std::string(trigger.substr(0, trigger.find(' '))));
            const bool isNew = had == hadTriggers.end();
            if (isNew || had->second != "CREATE TRIGGER " + withoutNames(trigger)) fillKeptColumns(body, trigger, isNew);
        }
    for (const TableInfo* table : stored) makeTriggers(body, *table);
}

void refuseForeign(Server::Body& body)
{
    const Rows names = body.native("select name from sqlite_schema where type='table'");
    auto isOurs = [](const auto& row) { return std::ranges::any_of(tables(), [&](auto* t) { return same(t->name, textOf(row[0])); }); };
    if (!names.rows.empty() && std::ranges::none_of(names.rows, isOurs))
        throw DatabaseError(fmt::format("Plik {} jest bazą danych innego programu.", body.file));
}

// Read by a connection of its own, because this one holds the write lock.
void keepCopyOfEdition(const Server::Body& body, int had)
try {
    keepCopy(connect(body.file).get(), fmt::format("{}.kopia-wersji-{}", body.file, had));
} catch (const std::exception& failure) {
    throw DatabaseError(fmt::format("Baza danych wymaga aktualizacji, a nie udało się zrobić jej kopii. {}", failure.what()));
}

void refuseNewer(Server::Body& body)
{
    if (editionOf(body) > edition)
        throw DatabaseError(fmt::format("Baza danych {} pochodzi z nowszej wersji programu Torvan. Zaktualizuj program.", body.file));
}

}

static void refuseOthers(const Server::Body& body)
{
    if (body.presence.anyOtherRuns())
        throw DatabaseError("Baza danych wymaga aktualizacji. Zamknij najpierw starszą wersję programu na wszystkich stanowiskach.");
}

bool isSortedAsHere(Server::Body& body) { return stampOf(body) % collationVersions == U_ICU_VERSION_MAJOR_NUM; }

void bringUpToDate(Server& db)
{
    Server::Body& body = db.body();
    const int wanted = stampOfThisBuild();
    auto isCurrent = [&] {
        refuseNewer(body);
        return stampOf(body) == wanted && editionOf(body) == edition;
    };
    if (isCurrent()) return;
    refuseForeign(body);
    std::optional<Presence::Turn> last;  // until all is written
    db.atomic([&] {
        if (isCurrent()) return;  // another program may have been quicker
        refuseOthers(body);
        const int had = editionOf(body);
        if (had >= 0) tellOpening("Przygotowuję firmę do pracy z nową wersją programu. Duża firma potrzebuje na to nawet minuty…");
        if (had >= 0 && had < edition) keepCopyOfEdition(body, had);
        if (!isSortedAsHere(body)) body.native("reindex polish");
        rebuild(body);
        body.native(fmt::format("pragma application_id={}", firstApplicationId + edition));
        body.native(fmt::format("pragma user_version={}", wanted));
        last.emplace(body.presence);
        refuseOthers(body);  // who has opened the file meanwhile found the older one
    });
}

void joinOthers(Server::Body& body)
{
    const Presence::Turn turn(body.presence);
    body.presence.announce();
    refuseNewer(body);  // whoever brought it up to date until now has not seen this program
}

// Keys and triggers follow their table out of the file.
void makeOwnTables(Server::Body& body)
{
    for (const TableInfo* table : tables()) {
        if (!livesInProgram(*table)) continue;
        body.native(table->isView() ? "create temp " + viewText(*table)
                                    : fmt::format("create temp table {}({})", table->name, listOf(*table, columnText)));
        alignIndexes(body, *table);
        makeTriggers(body, *table);
    }
}

}
