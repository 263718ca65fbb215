#include "platform/engine/plans.hpp"
#include "platform/engine/body.hpp"
#include "platform/engine/dialect.hpp"
#include "platform/engine/eachrow.hpp"
#include "platform/engine/withoutviews.hpp"
#include <algorithm>
#include <ranges>

using namespace engine;

bool sorts(Server& db, text select)
{
    Server::Body& body = db.body();
    Tokens tokens = scan(select);
    const std::string explain = "explain query plan ", shape = explain + liftValues(tokens);
    if (!body.prepared.contains(shape)) body.prepared.emplace(shape, body.prepare(explain + translate(tokens)));
    return std::ranges::any_of(body.step(body.prepared[shape].get()).rows, [](const std::vector<Value>& step) {
        const bool ofTheWhole = numberOf(step[1]) == 0;  // and not of a select inside
        return ofTheWhole && ::textOf(step[3]) == "USE TEMP B-TREE FOR ORDER BY";
    });
}

namespace {

// SQLite counts on in a statement that is used again, so only whole parts of the allowance are certain.
struct Allowance {
    static constexpr int parts = 8;
    Server::Body& body;
    int used = 0;
    static int usePart(void* allowance)
    {
        auto& [body, used] = *static_cast<Allowance*>(allowance);
        return body.writing == 0 && ++used > parts;  // cut short, a write would undo its transaction
    }
    explicit Allowance(Server::Body& body, int steps) : body(body)
    {
        sqlite3_progress_handler(body.handle(), std::max(steps / parts, 1), usePart, this);
    }
    ~Allowance() { sqlite3_progress_handler(body.handle(), 0, nullptr, nullptr); }
    bool exceeded() const { return used > parts; }
};

}

std::optional<Rows> runWithin(Server& db, int steps, text select)
{
    Allowance allowance(db.body(), steps);
    try {
        return db.run(select);
    } catch (const std::exception&) {
        if (!allowance.exceeded()) throw;
        return std::nullopt;
    }
}

namespace {

// Then each row of the view is one of its table.
bool onlyJoinsColumns(const TableInfo& view)
{
    return view.isView() && !view.writes.empty() && !contains(view.from, " where ")
           && !contains(replaced(view.from, " left join ", " "), " join ");
}

}

std::string withoutViews(text select)
{
    const auto names = [](const Token& token, text column) {
        const text word = token.spelling;
        const bool quoted = word.size() > 2 && text("[\"`").find(word[0]) != text::npos;
        return sameName(quoted ? word.substr(1, word.size() - 2) : word, column);
    };
    const Tokens tokens = scan(select);
    const auto isNamed = [&](const ColumnInfo& column) {
        return column.note.starts_with('=') && std::ranges::any_of(tokens, [&](const Token& token) { return names(token, column.name); });
    };
    std::string lean(select);
    for (const Token& token : std::views::reverse(tokens)) {  // so the places of those before stay as they are
        const TableInfo* view = token.kind == Token::Word ? findTable(token.spelling) : nullptr;
        if (view && onlyJoinsColumns(*view) && std::ranges::none_of(view->layout->columns, isNamed))
            lean.replace(std::size_t(token.spelling.data() - select.data()), token.spelling.size(), view->writes);
    }
    return lean;
}

void eachRow(Server& db, text select, const std::function<void(std::span<const decimal>)>& take)
{
    const Statement statement = db.body().prepare(translate(scan(select)));
    std::vector<decimal> row(std::size_t(sqlite3_column_count(statement.get())));
    int code = 0;
    while ((code = sqlite3_step(statement.get())) == SQLITE_ROW) {
        for (std::size_t i = 0; i < row.size(); ++i) row[i] = sqlite3_column_double(statement.get(), int(i));
        take(row);
    }
    if (code != SQLITE_DONE) db.body().fail(select);
}

DataState stateOfData(Server& db)
{
    Server::Body& body = db.body();
    return {fromValue<std::int64_t>(body.control("pragma data_version").rows[0][0]),
            sqlite3_total_changes64(body.handle()) - body.changesBesides};
}
