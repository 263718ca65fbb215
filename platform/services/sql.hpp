// SQL for windows. Each {} of a text takes the next value as a literal; without values the text runs as it stands.
// A failure leaves its words in FILEERRORMSG and 90 in ERRORCODE, a success clears both. `rows`, `records` and `one` throw it besides, and the
// window tells it: a statement that fails must not look like an empty result. Nothing else here throws.
#pragma once
#include "platform/tables/record.hpp"
#include <optional>

constexpr int32 sqlRefused = 90;
int32 ERRORCODE();  // 0 or 90: how this thread's last statement ended

Refusal::Kind refusalKind();  // of this thread's last statement, beside its words

// The whole result, nothing on a failure. Leaves VAX and VAX2 as they are.
std::optional<Rows> runSql(text sql);
[[noreturn]] void throwFailure();  // of the last statement

// --- Typed results: for (auto [name, day] : rows<std::string, date>("select … where ID={}", id))
template <class Row> struct Found : std::vector<Row> {
    bool failed = false;  // empty because the statement failed: whoever asks for `try…` looks at it
};
template <class... T, class... V> Found<std::tuple<T...>> tryRows(text sql, const V&... values)
{
    Found<std::tuple<T...>> typed;
    auto found = runSql(sqlText(sql, values...));
    typed.failed = !found;
    if (!found) return typed;
    for (auto& row : found->rows) {
        row.resize(sizeof...(T));
        [&]<std::size_t... I>(std::index_sequence<I...>) { typed.emplace_back(fromValue<T>(row[I])...); }
        (std::index_sequence_for<T...>());
    }
    return typed;
}
template <class... T, class... V> std::vector<std::tuple<T...>> rows(text sql, const V&... values)
{
    auto typed = tryRows<T...>(sql, values...);
    if (typed.failed) throwFailure();
    return typed;
}
template <std::derived_from<Group> G, class... V> Found<G> tryRecords(text sql, const V&... values)  // columns by name
{
    Found<G> typed;
    auto found = runSql(sqlText(sql, values...));
    typed.failed = !found;
    if (found) typed.resize(found->rows.size());
    for (std::size_t i = 0; i < typed.size(); ++i) Server::read(*found, i, typed[i]);
    return typed;
}
template <std::derived_from<Group> G, class... V> std::vector<G> records(text sql, const V&... values)
{
    auto typed = tryRecords<G>(sql, values...);
    if (typed.failed) throwFailure();
    return typed;
}

// First column of the first row, the empty value when there is no row. On a failure `tryOne` gives nothing:
// if (tryOne<int>("select count(*) …") != 0) refuses in both cases.
std::optional<Value> firstValue(text sql);
template <class T, class... V> T one(text sql, const V&... values)
{
    const auto found = firstValue(sqlText(sql, values...));
    if (!found) throwFailure();
    return fromValue<T>(*found);
}
template <class T, class... V> std::optional<T> tryOne(text sql, const V&... values)
{
    auto found = firstValue(sqlText(sql, values...));
    return found ? std::optional<T>(fromValue<T>(*found)) : std::nullopt;
}

// --- Statements and calls
// false = failed, and the user has seen why in a warning. Leaves VAX as it is.
bool succeededOrWarned(text sql);
template <class... V> bool runOrWarn(text sql, const V&... values) { return succeededOrWarned(sqlText(sql, values...)); }

// 0 or 90. The rows wait: while (nextRow()) … VAX.P1 …; a later EXECSQL drops them.
enum class Result : byte { Vax, Vax2 };
int32 openResult(Result, text sql);
template <class... V> int32 EXECSQL(text sql, const V&... values) { return openResult(Result::Vax, sqlText(sql, values...)); }
template <class... V> int32 EXECSQL2(text sql, const V&... values) { return openResult(Result::Vax2, sqlText(sql, values...)); }
bool nextRow(Result = Result::Vax);  // fills VAX or VAX2; false = no more
void CLOSESQL();

// While it lives, "&name" in this thread's statements reads the variable, "&name[OUT]" and "&name = call …" write it:
//   BoundVariable bound{"Numer", number};  EXECSQL("call P({}, &Numer[OUT])", id);
class BoundVariable {
public:
    BoundVariable(text name, Field variable);
    ~BoundVariable();
    BoundVariable(const BoundVariable&) = delete;
};

// All statements of `work` or none: they are undone when it answers false. It must not show or ask anything.
bool inTransaction(const std::function<bool()>& work);

// Progress window: runs `call` once for each row of `rowQuery`, or once without one. "#1#", "#2#" … stand for the row's
// columns, also in `rowCaption`; in `call` a column can never end the literal that it stands in. false = a failure, which
// was shown, or stopped by the user. The second asks first.
bool EXECSQLWIN(text call, text title = "", text rowCaption = "", text rowQuery = "", text actionName = "");
bool EXECSQLWINASK(text call, text title = "", text rowCaption = "", text rowQuery = "", text actionName = "");
