// What the engine knows of tables and views: it makes them and brings older files up to date.
#pragma once
#include "platform/engine/codes.hpp"
#include "platform/values/fields.hpp"

struct TableKey {
    const char* name;
    const char* columns;  // "ID_FIRMY, SKROT", "DATA desc"
    enum Sort : byte { Index, Unique, UniqueIgnore } sort = Index;
    const char* where = nullptr;  // only these rows; serves statements that repeat the terms, so it holds no values
};

// Notes of a column, separated by blanks:
//   key         the row's own id, given by the database
//   zero        none is stored as 0, because statements test = 0
//   null        may be NULL, which stands for the empty value
//   kept        follows other columns by triggers: buffers read it and never write it
//   cleared     a trigger ends it once it disagrees with other columns
//   default N
//   also NAME   a second name that statements may read
//   = SQL       in a view: what stands there. A view's column without it is the one of its source `a`
struct TableInfo {
    text name;
    const Layout* layout = nullptr;
    std::vector<TableKey> keys;
    text from;                          // views: everything from "from" on
    text writes;                        // the table behind a view, or a table's own name
    std::vector<const char*> triggers;  // "NAME after update of NAZWA on KONTRAHENT begin … end"
    bool inMemory = false;              // only buffers, nothing in the database
    bool isView() const { return !from.empty(); }
    const ColumnInfo* id() const;  // the column noted "key"
};

bool hasNote(const ColumnInfo&, text word);
text noteAfter(const ColumnInfo&, text word);               // "1" of "default 1"; empty when the word is not there
Value storedValue(const ColumnInfo&, Value);                // as the column keeps it: none is 0 or NULL by its notes
const ColumnInfo* findColumn(const TableInfo&, text name);  // letter case ignored; null when there is none

const std::vector<const TableInfo*>& tables();  // in order of their names
const TableInfo* findTable(text name);          // letter case ignored; null when there is none

// A group with `static constexpr auto table = "NAME"` and perhaps `keys`; a view has `from` too, and `writes`
// when its rows can be written.
template <class T> const TableInfo& tableOf()
{
    static const TableInfo info = [] {
        TableInfo made{T::table, &layoutOf<T>()};
        if constexpr (requires { T::from; }) {  // may inherit keys and triggers that are its table's
            made.from = T::from;
            if constexpr (requires { T::writes; }) made.writes = T::writes;
            return made;
        }
        made.writes = T::table;
        made.inMemory = requires { T::inMemory; };
        if constexpr (requires { T::keys; }) made.keys.assign(std::begin(T::keys), std::end(T::keys));
        if constexpr (requires { T::triggers; }) made.triggers.assign(std::begin(T::triggers), std::end(T::triggers));
        return made;
    }();
    return info;
}
// The columns of another table without its keys and triggers.
template <class T> struct Copy : T {
    static constexpr std::initializer_list<TableKey> keys{};
    static constexpr std::initializer_list<const char*> triggers{};
};
struct TableRegistration {
    explicit TableRegistration(const TableInfo& (*info)());
};
// The build writes this line for every table in platform/kadris/tables.
#define TABLE(TYPE)                                                                                                                        \
    static const TableRegistration registered##TYPE { &tableOf<TYPE> }
