// What the engine knows of tables and views: it makes them and brings older files up to date.
#pragma once
#include "platform/values/fields.hpp"

struct TableKey {
    const char* name;
    const char* columns;                             // "ID_FIRMY, SKROT", "DATA desc"
    enum Sort : byte { Index, Unique, UniqueIgnore } sort = Index;
};

// Notes of a column: "key" the row's own id, "zero" none is stored as 0, "null" may be NULL, "default N",
// "= expression" in a view.
struct TableInfo {
    text name;
    const Layout* layout = nullptr;
    std::vector<TableKey> keys;
    text from;                                       // views: everything from "from" on
    text writes;                                     // the table behind a view, or a table's own name
    std::vector<const char*> triggers;               // "NAME after update of NAZWA on KONTRAHENT begin … end"
    bool isView() const { return !from.empty(); }
    const ColumnInfo* id() const;                    // the column noted "key"
};

const std::vector<const TableInfo*>& tables();       // in order of their names
const TableInfo* findTable(text name);               // letter case ignored; null when there is none

// A group with `static constexpr auto table = "NAME"` and perhaps `keys`; a view has `from` too, and `writes`
// when its rows can be written.
template <class T> const TableInfo& tableOf()
{
    static const TableInfo info = [] {
        TableInfo made{T::table, &layoutOf<T>()};
        if constexpr (requires { T::keys; }) made.keys.assign(std::begin(T::keys), std::end(T::keys));
        if constexpr (requires { T::triggers; }) made.triggers.assign(std::begin(T::triggers), std::end(T::triggers));
        if constexpr (requires { T::from; }) made.from = T::from;
        if constexpr (requires { T::writes; }) made.writes = T::writes;
        else if constexpr (!requires { T::from; }) made.writes = T::table;
        return made;
    }();
    return info;
}
struct TableRegistration { explicit TableRegistration(const TableInfo& (*info)()); };
// In the table's own source: TABLE(Jednostka), or BUFFERS(Jednostka, JED, JED1), which includes it.
#define TABLE(TYPE) static const TableRegistration registered##TYPE{&tableOf<TYPE>}
