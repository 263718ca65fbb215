// The system's own functions in SQL texts. One that gives rows is a virtual table whose hidden columns are its arguments.
#include "platform/engine/body.hpp"
#include <fmt/format.h>

namespace engine {
namespace {

struct Scalar {
    int arguments;
    ScalarFunction::Body body;
};
struct Tabular {
    std::vector<std::string> columns;
    int arguments;
    TableFunction::Body body;
};
template <class Function> ByName<Function>& registered()
{
    static ByName<Function> all;
    return all;
}

template <class Function> struct Attached {
    Server& db;
    const Function& function;
    static void drop(void* self) { delete static_cast<Attached*>(self); }
};

std::vector<Value> valuesOf(int count, sqlite3_value** values)
{
    std::vector<Value> all;
    for (int i = 0; i < count; ++i) all.push_back(valueOf(values[i]));
    return all;
}

// No exception may pass through SQLite: it is kept, and thrown again when the statement has ended.
void callScalar(sqlite3_context* context, int count, sqlite3_value** values)
{
    auto& [db, function] = *static_cast<Attached<Scalar>*>(sqlite3_user_data(context));
    try {
        answer(context, function.body(db, valuesOf(count, values)));
    } catch (...) {
        db.body().thrown = std::current_exception();
        sqlite3_result_error_code(context, SQLITE_ERROR);
    }
}

struct Table : sqlite3_vtab {
    Attached<Tabular> attached;
};
struct Cursor : sqlite3_vtab_cursor {
    std::vector<Value> arguments;
    Rows result;
    std::size_t row = 0;
    const Attached<Tabular>& attached() const { return static_cast<Table*>(pVtab)->attached; }
};
Cursor& own(sqlite3_vtab_cursor* cursor) { return *static_cast<Cursor*>(cursor); }

int openTable(sqlite3* connection, void* data, int, const char* const*, sqlite3_vtab** table, char**) noexcept
{
    const auto& attached = *static_cast<Attached<Tabular>*>(data);
    std::string columns;
    for (const std::string& name : attached.function.columns) columns += fmt::format(",\"{}\"", name);
    for (int i = 0; i < attached.function.arguments; ++i) columns += fmt::format(",argument_{} hidden", i);
    int code = sqlite3_declare_vtab(connection, ("create table x(" + columns.substr(1) + ")").c_str());
    if (code == SQLITE_OK) *table = new Table{{}, attached};
    return code;
}

int plan(sqlite3_vtab* table, sqlite3_index_info* info)
{
    const Tabular& function = static_cast<Table*>(table)->attached.function;
    std::vector<bool> given(std::size_t(function.arguments));
    int missing = function.arguments;
    for (int i = 0; i < info->nConstraint; ++i) {
        const auto& constraint = info->aConstraint[i];
        int argument = constraint.iColumn - int(function.columns.size());
        if (argument < 0 || !constraint.usable || constraint.op != SQLITE_INDEX_CONSTRAINT_EQ || given[std::size_t(argument)]) continue;
        given[std::size_t(argument)] = true;
        info->aConstraintUsage[i] = {argument + 1, true};
        --missing;
    }
    info->estimatedCost = 1e6;  // so that a join calls it once rather than for each row
    info->estimatedRows = 10;
    return missing == 0 ? SQLITE_OK : SQLITE_CONSTRAINT;
}

int start(sqlite3_vtab_cursor* base, int, const char*, int count, sqlite3_value** values)
{
    Cursor& cursor = own(base);
    auto& [db, function] = cursor.attached();
    try {
        cursor.arguments = valuesOf(count, values);
        cursor.result = function.body(db, cursor.arguments);
        cursor.row = 0;
        return SQLITE_OK;
    } catch (...) {
        db.body().thrown = std::current_exception();
        return SQLITE_ERROR;
    }
}

int column(sqlite3_vtab_cursor* base, sqlite3_context* context, int number)
{
    const Cursor& cursor = own(base);
    const std::size_t place = std::size_t(number), shown = cursor.attached().function.columns.size();
    const std::vector<Value>& row = cursor.result.rows[cursor.row];
    if (place >= shown) answer(context, cursor.arguments[place - shown]);
    else if (place < row.size()) answer(context, row[place]);
    return SQLITE_OK;
}

const sqlite3_module tableModule{
    .xConnect = openTable,
    .xBestIndex = plan,
    .xDisconnect =
        [](sqlite3_vtab* table) {
            delete static_cast<Table*>(table);
            return SQLITE_OK;
        },
    .xOpen =
        [](sqlite3_vtab*, sqlite3_vtab_cursor** cursor) {
            *cursor = new (std::nothrow) Cursor{};
            return *cursor ? SQLITE_OK : SQLITE_NOMEM;
        },
    .xClose =
        [](sqlite3_vtab_cursor* cursor) {
            delete &own(cursor);
            return SQLITE_OK;
        },
    .xFilter = start,
    .xNext =
        [](sqlite3_vtab_cursor* cursor) {
            ++own(cursor).row;
            return SQLITE_OK;
        },
    .xEof = [](sqlite3_vtab_cursor* cursor) { return int(own(cursor).row >= own(cursor).result.rows.size()); },
    .xColumn = column,
    .xRowid =
        [](sqlite3_vtab_cursor* cursor, sqlite3_int64* id) {
            *id = sqlite3_int64(own(cursor).row);
            return SQLITE_OK;
        },
};

template <class Function> void enter(const char* name, Function function)
{
    if (!registered<Function>().emplace(name, std::move(function)).second)
        throw std::logic_error(fmt::format("Funkcja {} jest zdefiniowana dwa razy.", name));
}

}

void addRegisteredFunctions(Server& db)
{
    sqlite3* connection = db.body().handle();
    for (const auto& [name, function] : registered<Scalar>())
        sqlite3_create_function_v2(connection, name.data(), function.arguments, SQLITE_UTF8, new Attached<Scalar>{db, function}, callScalar,
                                   nullptr, nullptr, Attached<Scalar>::drop);
    for (const auto& [name, function] : registered<Tabular>())
        sqlite3_create_module_v2(connection, name.data(), &tableModule, new Attached<Tabular>{db, function}, Attached<Tabular>::drop);
}

void checkTableFunction(text name, std::size_t arguments)
{
    auto found = registered<Tabular>().find(name);
    if (found != registered<Tabular>().end() && std::size_t(found->second.arguments) != arguments)
        throw DatabaseError(
            fmt::format("Zła liczba argumentów funkcji {}: {} zamiast {}.", found->first, arguments, found->second.arguments));
}

}

ScalarFunction::ScalarFunction(const char* name, int arguments, Body body)
{
    engine::enter(name, engine::Scalar{arguments, std::move(body)});
}

TableFunction::TableFunction(const char* name, const char* columns, int arguments, Body body)
{
    engine::enter(name, engine::Tabular{split(replaced(columns, " ", ""), ','), arguments, std::move(body)});
}
