#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include <charconv>
#include <fmt/format.h>

namespace {

// The column that "#2#" at the beginning of `rest` names, which is then taken off; null when none stands there.
const Value* takeColumn(text& rest, const std::vector<Value>& columns)
{
    if (rest[0] != '#') return nullptr;
    std::size_t number = 0;
    const char* end = std::from_chars(rest.data() + 1, rest.data() + rest.size(), number).ptr;
    if (number < 1 || number > columns.size() || end == rest.data() + rest.size() || *end != '#') return nullptr;
    rest.remove_prefix(end + 1 - rest.data());
    return &columns[number - 1];
}

std::string filled(text pattern, const std::vector<Value>& columns, bool isSql)
{
    std::string result;
    bool inLiteral = false;
    while (!pattern.empty()) {
        if (const Value* column = takeColumn(pattern, columns)) {
            result += !isSql ? textOf(*column) : inLiteral ? replaced(textOf(*column), "'", "''") : literalOf(*column);
            continue;
        }
        inLiteral ^= pattern[0] == '\'';
        result += pattern[0];
        pattern.remove_prefix(1);
    }
    return result;
}

// false = the user wants no further rows.
bool tellFailure(text caption, bool more)
{
    std::string failure = FILEERRORMSG(), told = caption.empty() ? failure : fmt::format("{}|{}", caption, failure);
    bool goesOn = more && confirmed(told + "||Czy kontynuować dla pozostałych?");
    if (!more) MSG_OSTRZEZENIE(told);
    fileError() = failure;
    return goesOn;
}

}

bool EXECSQLWIN(text call, text title, text rowCaption, text rowQuery, text actionName)
{
    CLOSESQL();
    auto found = rowQuery.empty() ? std::optional(Rows::of()) : runSql(rowQuery);
    if (!found) return tellFailure("", false);
    std::int64_t all = std::ssize(found->rows);
    PleaseWait wait(title.empty() ? "Proszę czekać" : title, actionName.empty() ? "Trwa wykonywanie operacji…" : actionName, all > 1);
    bool whole = true;
    for (std::int64_t done = 0; done < all; ++done) {
        std::string caption = filled(rowCaption, found->rows[done], false);
        if (!wait.step(done, all, caption)) return false;
        if (runSql(filled(call, found->rows[done], true))) continue;
        whole = false;
        if (!tellFailure(caption, done + 1 < all)) break;
    }
    return whole;
}

bool EXECSQLWINASK(text call, text title, text rowCaption, text rowQuery, text actionName)
{
    std::string question = fmt::format("{}{}Czy wykonać operację?", title, title.empty() ? "" : "|");
    return confirmed(question) && EXECSQLWIN(call, title, rowCaption, rowQuery, actionName);
}
