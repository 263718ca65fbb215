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
