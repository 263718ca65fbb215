// Forms of statements that SQLite rejects.
#include "platform/engine/body.hpp"
#include "platform/engine/dialect.hpp"
#include <algorithm>

namespace engine {
namespace {

// In a union the limit belongs to its own select alone.
void topBecomesLimit(Nodes& nodes)
{
    for (std::size_t top; (top = find(nodes, {"top"})) + 1 < nodes.size();) {
        std::size_t start = top;
        while (start > 0 && !nodes[start].is("select")) --start;
        std::size_t end = find(nodes, {"union", "except", "intersect"}, top + 2);
        bool compound = find(nodes, {"union", "except", "intersect"}) < nodes.size();
        Nodes select = slice(nodes, start, end);
        select.insert(select.end(), {word("limit"), nodes[top + 1]});
        splice(select, top - start, top - start + 2, {});
        splice(nodes, start, end, compound ? Nodes{word("select"), sign("*"), word("from"), parenthesised(select)} : select);
    }
}

// A left join B join C on (c1) on (c2)
void nestJoins(Nodes& nodes)
{
    std::vector<std::size_t> open;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        if (nodes[i].is("join") && !(i > 0 && nodes[i - 1].isAny({"cross", "natural"}))) open.push_back(i);
        if (nodes[i].isAny({"where", "select"})) open.clear();
        if (!nodes[i].isAny({"on", "using"}) || open.empty()) continue;
        std::size_t first = open.back() + 1;
        open.pop_back();
        if (find(nodes, {"join"}, first) > i) continue;
        splice(nodes, first, i, {parenthesised(slice(nodes, first, i))});
        i = first + 1;
    }
}

// if not exists (q) insert into T(…) select …, or values (…)
void conditionMovesIntoInsert(Nodes& nodes)
{
    std::size_t insert = find(nodes, {"insert"});
    std::size_t source = find(nodes, {"select", "values"}, insert);
    if (source + 1 >= nodes.size()) return;
    Nodes rewritten = slice(nodes, insert, source);
    rewritten.insert(rewritten.end(), {word("select"), sign("*"), word("from"), parenthesised(slice(nodes, source, nodes.size())),
                                       word("where"), parenthesised(slice(nodes, 1, insert))});
    nodes = rewritten;
}

// The sources of a list; the conditions of its joins are added to `conditions`.
std::vector<Nodes> flattened(const Nodes& from, std::vector<Nodes>& conditions)
{
    std::vector<Nodes> sources;
    for (std::size_t at = 0; at < from.size();) {
        std::size_t end = find(from, {",", "inner", "left", "right", "full", "outer", "cross", "join"}, at);
        std::size_t on = std::min(find(from, {"on"}, at), end);
        if (on > at) sources.push_back(slice(from, at, on));
        if (on < end) conditions.push_back({parenthesised(slice(from, on + 1, end))});
        at = end + 1;
    }
    return sources;
}

void dropQualifiersOfTargets(Nodes& assignments)
{
    for (std::size_t i = 0; i < assignments.size(); ++i)
        if (assignments[i].kind == Node::Word && (i == 0 || assignments[i - 1].is(",")))
            assignments[i] = word(unqualified(assignments[i].spelling));
}

// update p set p.x=… from T p join F f on (c) where w: SQLite wants the changed table out of the sources.
void targetLeavesSources(Nodes& nodes)
{
    constexpr std::size_t set = 2;
    if (nodes.size() <= set || !nodes[set].is("set")) return;
    std::size_t where = find(nodes, {"where"});
    std::size_t from = std::min(find(nodes, {"from"}), where);
    Nodes assignments = slice(nodes, set + 1, from);
    dropQualifiersOfTargets(assignments);
    splice(nodes, set + 1, from, assignments);

    const Nodes list = slice(nodes, from + 1, where);
    std::vector<Nodes> conditions;
    std::vector<Nodes> sources = flattened(list, conditions);
    auto target = std::ranges::find_if(sources, [&](const Nodes& source) { return source.back().is(nodes[1].spelling); });
    if (target == sources.end()) target = std::ranges::find_if(sources, [&](const Nodes& s) { return s[0].is(nodes[1].spelling); });
    if (target == sources.end()) return;
    Node table = target->front();
    Node alias = target->back();
    sources.erase(target);
    if (find(list, {"left", "right", "full"}) < list.size()) {  // outer joins need it where it is
        const TableInfo* known = findTable(table.spelling);
        std::string id(known && known->id() ? known->id()->name : "rowid");
        sources = {list};
        conditions = {{word("changed." + id), sign("="), word(alias.spelling + "." + id)}};
        alias = word("changed");
    }
    if (where < nodes.size()) conditions.push_back({parenthesised(slice(nodes, where + 1, nodes.size()))});

    std::vector<Nodes> parts{{word("update"), table, word("as"), alias, word("set")}, assignments};
    if (!sources.empty()) parts.insert(parts.end(), {{word("from")}, joined(sources, sign(","))});
    if (!conditions.empty()) parts.insert(parts.end(), {{word("where")}, joined(conditions, word("and"))});
    nodes.clear();
    for (const Nodes& part : parts) nodes.insert(nodes.end(), part.begin(), part.end());
}

void rewriteSelects(Nodes& nodes)
{
    for (Node& node : nodes) {
        if (node.kind == Node::Call) checkTableFunction(node.spelling, items(node.inner).size());
        rewriteSelects(node.inner);
    }
    topBecomesLimit(nodes);
    nestJoins(nodes);
}

}

void rewriteStatements(Nodes& nodes)
{
    if (!nodes.empty() && nodes.back().is(";")) nodes.pop_back();
    if (nodes.size() < 2) return;
    if (nodes[0].is("if")) conditionMovesIntoInsert(nodes);
    if (nodes[0].is("delete") && !nodes[1].is("from")) splice(nodes, 1, 1, {word("from")});
    if (nodes[0].is("update")) targetLeavesSources(nodes);
    rewriteSelects(nodes);
}

}
