#include "platform/engine/plans.hpp"
#include "platform/engine/body.hpp"
#include "platform/engine/dialect.hpp"
#include <algorithm>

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

DataState stateOfData(Server& db)
{
    Server::Body& body = db.body();
    return {fromValue<std::int64_t>(body.control("pragma data_version").rows[0][0]),
            sqlite3_total_changes64(body.handle()) - body.changesBesides};
}
