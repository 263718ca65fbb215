// The tables that have registered themselves, and the notes of their columns.
#include "platform/engine/schema.hpp"
#include "platform/engine/tokens.hpp"
#include <algorithm>

using namespace engine;

namespace {

std::vector<const TableInfo& (*)()>& registered()
{
    static std::vector<const TableInfo& (*)()> all;
    return all;
}

struct Catalogue {
    std::size_t known = 0;
    std::vector<const TableInfo*> inOrder;
    ByName<const TableInfo*> byName;
    std::unordered_map<const TableInfo*, ByName<const ColumnInfo*>> columns;  // filled when first asked
};

Catalogue& catalogue()
{
    static Catalogue all;
    if (all.known == registered().size()) return all;
    for (; all.known < registered().size(); ++all.known) {
        const TableInfo& table = registered()[all.known]();
        if (!table.inMemory && all.byName.emplace(table.name, &table).second) all.inOrder.push_back(&table);
    }
    std::ranges::sort(all.inOrder, {}, &TableInfo::name);
    return all;
}

// The notes from the word on; empty when it is not among them. What follows "=" is SQL.
text notesFrom(const ColumnInfo& column, text word)
{
    for (text rest = column.note; !rest.empty();) {
        text first = rest.substr(0, rest.find(' '));
        if (first == word) return rest;
        if (first == "=") break;
        rest.remove_prefix(std::min(first.size() + 1, rest.size()));
    }
    return {};
}

}

bool hasNote(const ColumnInfo& column, text word) { return !notesFrom(column, word).empty(); }

text noteAfter(const ColumnInfo& column, text word)
{
    text rest = notesFrom(column, word);
    rest.remove_prefix(std::min(word.size() + 1, rest.size()));
    return word == "=" ? rest : rest.substr(0, rest.find(' '));
}

Value storedValue(const ColumnInfo& column, Value value)
{
    const Kind kind = column.type->kind;
    if (kind == Kind::Blob) return value;
    if (kind == Kind::Text ? !textOf(value).empty() : numberOf(value) != 0) return value;
    if (kind == Kind::Ref ? !hasNote(column, "zero") : hasNote(column, "null")) return {};
    return kind == Kind::Text ? toValue("") : toValue(0);
}

const ColumnInfo* TableInfo::id() const
{
    for (const ColumnInfo& column : layout->columns)
        if (hasNote(column, "key")) return &column;
    const TableInfo* behind = isView() ? findTable(writes) : nullptr;
    return behind && behind->id() ? findColumn(*this, behind->id()->name) : nullptr;
}

const ColumnInfo* findColumn(const TableInfo& table, text name)
{
    ByName<const ColumnInfo*>& columns = catalogue().columns[&table];
    if (columns.empty())
        for (const ColumnInfo& column : table.layout->columns) columns.emplace(column.name, &column);
    auto found = columns.find(name);
    return found == columns.end() ? nullptr : found->second;
}

const std::vector<const TableInfo*>& tables() { return catalogue().inOrder; }

const TableInfo* findTable(text name)
{
    auto found = catalogue().byName.find(name);
    return found == catalogue().byName.end() ? nullptr : found->second;
}

TableRegistration::TableRegistration(const TableInfo& (*info)()) { registered().push_back(info); }
