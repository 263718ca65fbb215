// Reading and copying rows, as the procedures of all subjects do it.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/tables/zaznaczone.hpp"
#include <optional>

struct TableInfo;

// The select list of a group: a column's name, or the SQL of its note "= …".
std::string selectListOf(const Layout&);

// `from` is the statement from that word on.
template <std::derived_from<Group> G, class... V> std::vector<G> readAll(Server& db, text from, const V&... values)
{
    static const std::string select = "select " + selectListOf(layoutOf<G>()) + " ";
    Rows found = db.run(select + sqlText(from, values...));
    std::vector<G> all(found.rows.size());
    for (std::size_t row = 0; row < all.size(); ++row) {
        Record record(all[row]);
        for (std::size_t column = 0; column < record.size(); ++column) record.field(column).set(found.rows[row][column]);
    }
    return all;
}
template <std::derived_from<Group> G, class... V> std::optional<G> readOne(Server& db, text from, const V&... values)
{
    std::vector<G> all = readAll<G>(db, from, values...);
    return all.empty() ? std::nullopt : std::optional<G>(std::move(all[0]));
}
template <class... V> std::vector<ref> readIds(Server& db, text sql, const V&... values)
{
    std::vector<ref> ids;
    for (const auto& row : db.query(sql, values...).rows) ids.push_back(fromValue<ref>(row[0]));
    return ids;
}
template <class... V> bool anyRow(Server& db, text from, const V&... values)
{
    return !db.run("select 1 " + sqlText(from, values...) + " limit 1").empty();
}

const TableInfo& tableNamed(text name);   // throws when there is none
std::string whereId(text table, ref id);  // " where ID_ARTYKULU = 15"
// "A, B, C": the columns of a table but those named.
std::string columnsOf(text table, std::initializer_list<text> except = {});

struct Assigned {
    template <class V> Assigned(text column, const V& given) : column(column), value(toValue(given)) {}
    text column;
    Value value;
};
ref insertRow(Server&, text table, std::initializer_list<Assigned>);  // answers the row's id
void updateRow(Server&, text table, ref id, std::initializer_list<Assigned>);
// Answers the id of the copy. `source` stands after "from" when the row is not read from the table itself.
ref copyRow(Server&, text table, ref id, std::initializer_list<Assigned> otherwise, const std::string& source = {});
void copyRows(Server&, const std::string& from, const std::string& into, const std::string& where);  // into a table of the same columns
void copyColumns(Server&, const std::string& table, const std::string& idColumn, ref from, ref to, const std::string& columns);
inline const std::string additionalFieldColumns = "POLE1, POLE2, POLE3, POLE4, POLE5, POLE6, POLE7, POLE8, POLE9, POLE10";

// The user's marks of a kind, to stand after "in".
std::string marked(int kind, ref user);
// Its id may be given again, so nothing must be left pointing at it: marks, attachments, places in named lists.
void forgetObject(Server&, int32 kind, ref id);
// A setting of the company or of a user, or its standard value.
std::string companySetting(Server&, ref company, text key);
std::string userSetting(Server&, ref user, text key);
