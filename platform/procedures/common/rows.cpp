#include "platform/procedures/common/rows.hpp"
#include "platform/engine/schema.hpp"
#include "platform/tables/settingkeys.hpp"
#include <algorithm>

namespace {
void append(std::string& list, text item)
{
    if (!list.empty()) list += ", ";
    list += item;
}
}

const TableInfo& tableNamed(text name)
{
    const TableInfo* table = findTable(name);
    if (!table) throw DatabaseError("Nie ma tabeli " + std::string(name) + ".");
    return *table;
}

std::string whereId(text table, ref id) { return " where " + std::string(tableNamed(table).id()->name) + sqlText(" = {}", id); }

std::string selectListOf(const Layout& layout)
{
    std::string list;
    for (const ColumnInfo& column : layout.columns) append(list, column.note.starts_with("= ") ? column.note.substr(2) : column.name);
    return list;
}

std::string columnsOf(text table, std::initializer_list<text> except)
{
    std::string list;
    for (const ColumnInfo& column : tableNamed(table).layout->columns)
        if (std::ranges::find(except, column.name) == except.end()) append(list, column.name);
    return list;
}

ref insertRow(Server& db, text table, std::initializer_list<Assigned> fields)
{
    std::string columns, values;
    for (const Assigned& field : fields) {
        append(columns, field.column);
        append(values, literalOf(field.value));
    }
    db.run("insert into " + std::string(table) + " (" + columns + ") values (" + values + ")");
    return db.lastId();
}

void updateRow(Server& db, text table, ref id, std::initializer_list<Assigned> fields)
{
    std::string changes;
    for (const Assigned& field : fields) append(changes, std::string(field.column) + " = " + literalOf(field.value));
    db.run("update " + std::string(table) + " set " + changes + whereId(table, id));
}

ref copyRow(Server& db, text table, ref id, std::initializer_list<Assigned> otherwise, const std::string& source)
{
    const TableInfo& info = tableNamed(table);
    std::string columns, values;
    for (const ColumnInfo& column : info.layout->columns) {
        if (&column == info.id()) continue;
        auto given = std::ranges::find(otherwise, column.name, &Assigned::column);
        append(columns, column.name);
        append(values, given == otherwise.end() ? std::string(column.name) : literalOf(given->value));
    }
    const std::string name(table);
    db.run("insert into " + name + " (" + columns + ") select " + values + " from " + (source.empty() ? name : source)
           + whereId(table, id));
    return db.lastId();
}

void copyRows(Server& db, const std::string& from, const std::string& into, const std::string& where)
{
    std::string columns = columnsOf(from);
    db.run("insert into " + into + " (" + columns + ") select " + columns + " from " + from + where);
}

std::string marked(int kind, ref user) { return sqlText("(select ID from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {})", kind, user); }

void forgetObject(Server& db, int32 kind, ref id)
{
    db.execute("delete from ZAZNACZONE where UZYCIE = {} and ID = {}", kind, id);
    db.execute("delete from EDOKUMENT where UZYCIE = {} and ID_OBIEKTU = {}", kind, id);
    db.execute("delete from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_ELEMENTU = {}"
               " and ID_LISTY in (select ID_LISTY from TORVAN_LISTA_OBIEKTOW where UZYCIE = {})",
               id, kind);
}

static std::string settingAt(Server& db, text scope, ref company, ref user, text key)
{
    const Setting& setting = settingOf(key);
    const std::string stored = CLIP(db.value<std::string>(
        "select WARTOSC from PARAMETR_KONFIGURACJI where ZAKRES = {} and ID_FIRMY = {} and ID_UZYTKOWNIKA = {} and KLUCZ = {}", scope,
        std::int64_t(company), std::int64_t(user), setting.key));
    return stored.empty() ? std::string(setting.standard) : stored;
}
std::string companySetting(Server& db, ref company, text key) { return settingAt(db, "s", company, 0, key); }
std::string userSetting(Server& db, ref user, text key) { return settingAt(db, "u", 0, user, key); }

void copyColumns(Server& db, const std::string& table, const std::string& idColumn, ref from, ref to, const std::string& columns)
{
    db.execute("update " + table + " set (" + columns + ") = (select " + columns + " from " + table + " s where s." + idColumn
                   + " = {}) where " + idColumn + " = {}",
               from, to);
}
