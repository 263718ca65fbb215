// Expressions that SQLite would answer wrongly. What they yield is known from the dictionary.
#include "platform/engine/dialect.hpp"
#include <algorithm>

namespace engine {
namespace {

// Sums of decimals are rounded to shed what doubles add: 0.8 - 0.1 - 0.7 is 0. Products and rates keep more places.
constexpr int placesOfSums = 6, placesOfProducts = 10;

// The tables that one select or statement names, inside those of the statements around it.
class Scope {
public:
    Scope(const Nodes& nodes, const Scope* outer) : outer(outer)
    {
        bool listing = !nodes.empty() && find(nodes, {"select"}) > find(nodes, {"join"});
        collect(nodes, listing);
    }
    const ColumnInfo* column(text name) const
    {
        auto* found = search(name, [](const TableInfo& table, text own) { return findColumn(table, own); });
        return found ? found : search(name, bySecondName);
    }
private:
    void collect(const Nodes& nodes, bool listing)
    {
        for (std::size_t i = 0; i < nodes.size(); ++i) {
            if (nodes[i].isAny({"from", "update", "into"})) listing = true;
            if (nodes[i].isAny({"select", "set", "where", "group", "order", "values"})) listing = false;
            if (!listing || (i > 0 && !nodes[i - 1].isAny({"from", "update", "into", "join", ",", "ignore", "replace"}))) continue;
            if (nodes[i].kind == Node::Parentheses && find(nodes[i].inner, {"select"}) > 0) collect(nodes[i].inner, true);
            std::size_t alias = i + 1 + (i + 1 < nodes.size() && nodes[i + 1].is("as"));
            bool aliased = alias < nodes.size() && nodes[alias].isName();
            if (const TableInfo* table = findTable(nodes[i].spelling)) sources.push_back({nodes[aliased ? alias : i].spelling, table});
        }
    }
    static const ColumnInfo* bySecondName(const TableInfo& table, text name)
    {
        for (const ColumnInfo& column : table.layout->columns)
            if (!column.note.empty() && sameName(noteAfter(column, "also"), name)) return &column;
        return nullptr;
    }
    const ColumnInfo* search(text name, const ColumnInfo* (*in)(const TableInfo&, text)) const
    {
        text own = unqualified(name);
        for (const auto& [alias, table] : sources) {
            if (own.size() < name.size() && !sameName(alias, name.substr(0, name.size() - own.size() - 1))) continue;
            if (const ColumnInfo* found = in(*table, own)) return found;
        }
        return outer ? outer->search(name, in) : nullptr;
    }
    std::vector<std::pair<std::string, const TableInfo*>> sources;
    const Scope* outer;
};

Node phrase(Nodes inner, Node::Yields yields = Node::Unknown) { return {Node::Phrase, {}, std::move(inner), yields}; }
Node polish(const Node& node) { return phrase({node, word("collate"), word("polish")}, Node::Texts); }

Node rounded(Nodes value, int places)
{
    value.insert(value.end(), {sign(","), number(places)});
    return {Node::Call, "round", std::move(value), Node::Decimals};
}

int placesOf(const Nodes& terms)
{
    int places = placesOfSums;
    for (const Node& term : terms) {
        if (term.isAny({"*", "/"})) return placesOfProducts;
        places = std::max({places, term.column ? term.column->type->places : 0, placesOf(term.inner)});
    }
    return places;
}

void resolve(Node& name, const Scope& scope)
{
    name.column = scope.column(name.spelling);
    if (!name.column) return;
    text own = unqualified(name.spelling);
    if (!sameName(own, name.column->name)) name.spelling.replace(name.spelling.size() - own.size(), own.size(), name.column->name);
    Kind kind = name.column->type->kind;
    name.yields = kind == Kind::Text ? Node::Texts : kind == Kind::Decimal ? Node::Decimals : Node::Numbers;
}

// What the alternatives yield that follow one of the words, or stand first.
Node::Yields yieldOfAlternatives(const Nodes& nodes, std::initializer_list<text> after, bool firstToo)
{
    Node::Yields yields = Node::Unknown;
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        if (i == 0 ? !firstToo : !nodes[i - 1].isAny(after)) continue;
        if (yields == Node::Unknown || (yields == Node::Numbers && nodes[i].yields == Node::Decimals)) yields = nodes[i].yields;
    }
    return yields;
}

Node::Yields yieldOfParentheses(const Nodes& inner)
{
    if (inner.size() == 1) return inner[0].yields;
    return inner.size() > 1 && inner[0].is("select") ? inner[1].yields : Node::Unknown;
}

Node::Yields yieldOfCall(const Node& node)
{
    text name = node.spelling;
    if (isOneOf(name, {"rtrim", "ltrim", "trim", "space", "char", "replace", "upper", "lower", "substring", "substr", "left_of", "right_of",
                       "group_concat", "printf"}))
        return Node::Texts;
    if (isOneOf(name, {"ifnull", "coalesce", "nullif", "min", "max", "sum", "abs"})) return yieldOfAlternatives(node.inner, {","}, true);
    if (sameName(name, "round")) return Node::Decimals;
    if (isOneOf(name, {"count", "len", "length", "isnumeric", "numeric_of", "year", "month", "day"})) return Node::Numbers;
    if (!sameName(name, "cast") || node.inner.empty()) return Node::Unknown;
    return isOneOf(node.inner.back().spelling, {"text", "char", "varchar", "nvarchar"}) ? Node::Texts : Node::Numbers;
}

void renameFunction(Node& node)
{
    if (sameName(node.spelling, "isnull")) node.spelling = "ifnull";
    if (isOneOf(node.spelling, {"left", "right"})) node.spelling = LOWER(node.spelling) + "_of";
    if (!sameName(node.spelling, "convert") || node.inner.size() < 3) return;
    Node type = node.inner[0];
    Nodes value = items(node.inner).at(1);
    if (isOneOf(type.spelling, {"numeric", "decimal"})) node = call("numeric_of", value);
    else if (type.is("datetime")) node = parenthesised(value);
    else node = call("cast", joined({value, {type}}, word("as")));
}

// So that "sum(x) over (…)" and "exists (…)" are not torn apart by the arithmetic around them.
void bindSuffixes(Nodes& nodes)
{
    for (std::size_t i = 0; i + 1 < nodes.size(); ++i) {
        if (nodes[i].is("exists") && nodes[i + 1].kind == Node::Parentheses) splice(nodes, i, i + 2, {phrase(slice(nodes, i, i + 2))});
        while (i + 2 < nodes.size() && nodes[i + 1].isAny({"over", "filter", "collate"})) {
            Node::Yields yields = nodes[i].yields;
            splice(nodes, i, i + 3, {phrase(slice(nodes, i, i + 3), yields)});
        }
    }
}

// One past the operand at `at` with the signs before it; `at` when there is none.
std::size_t endOfTerm(const Nodes& nodes, std::size_t at)
{
    std::size_t end = at;
    while (end < nodes.size() && nodes[end].isAny({"+", "-"})) ++end;
    return end < nodes.size() && nodes[end].isOperand() ? end + 1 : at;
}

Node chainOf(Nodes chain)
{
    auto has = [&](std::initializer_list<text> signs) { return find(chain, signs, 1) < chain.size(); };
    auto holds = [&](Node::Yields yields) { return std::ranges::count(chain, yields, &Node::yields) > 0; };
    if (chain.size() == 2) return phrase(chain, chain[1].yields);
    if (has({"||"})) return polish(phrase(chain));
    if (holds(Node::Texts) && !has({"-", "*", "/", "%"})) {
        for (std::size_t i = 1; i < chain.size(); ++i)
            if (chain[i].is("+") && chain[i - 1].isOperand()) chain[i] = sign("||");
        return polish(phrase(chain));
    }
    if (!holds(Node::Decimals)) return phrase(chain, Node::Numbers);
    if (!has({"+", "-"})) return phrase(chain, Node::Decimals);
    return rounded(chain, placesOf(chain));
}

void bindArithmetic(Nodes& nodes)
{
    for (std::size_t i = 0; i < nodes.size(); ++i) {
        std::size_t end = endOfTerm(nodes, i);
        while (end > i && end < nodes.size() && nodes[end].isAny({"+", "-", "*", "/", "%", "||"}) && endOfTerm(nodes, end + 1) > end + 1)
            end = endOfTerm(nodes, end + 1);
        if (end > i + 1) splice(nodes, i, end, {chainOf(slice(nodes, i, end))});
    }
}

// The value as the column keeps it.
void fitToColumn(Node& value, const ColumnInfo* column)
{
    if (!column || !value.isOperand() || value.is("null")) return;
    if (column->type->kind == Kind::Decimal) value = rounded({value}, column->type->places);
    if (column->type->kind == Kind::Ref && !hasNote(*column, "zero")) value = call("nullif", {value, sign(","), number(0)});
}

bool endsItem(const Nodes& nodes, std::size_t at)
{
    return at >= nodes.size() || nodes[at].isAny({",", "from", "where", "returning", "as", "union"}) || nodes[at].isName();
}

// Their "=" is no comparison, so it is tucked away with the column.
void bindAssignments(Nodes& nodes)
{
    for (std::size_t i = find(nodes, {"set"}) + 1; i + 2 < nodes.size() && nodes[i + 1].is("=");) {
        if (endsItem(nodes, i + 3)) fitToColumn(nodes[i + 2], nodes[i].column);
        splice(nodes, i, i + 2, {phrase(slice(nodes, i, i + 2))});
        i = find(nodes, {",", "from", "where", "returning"}, i);
        if (i == nodes.size() || !nodes[i++].is(",")) return;
    }
}

void fitRow(Nodes& nodes, std::size_t at, const std::vector<Nodes>& columns)
{
    std::size_t end = find(nodes, {"from", "where", "union"}, at);
    if (items(slice(nodes, at, end)).size() != columns.size()) return;
    for (const Nodes& column : columns) {
        if (at < end && !column.empty() && endsItem(nodes, at + 1)) fitToColumn(nodes[at], column[0].column);
        at = find(nodes, {","}, at) + 1;
    }
}

void fitRows(Nodes& nodes, std::size_t at, const std::vector<Nodes>& columns)
{
    if (at + 3 < nodes.size() && nodes[at + 1].is("*")) return fitRows(nodes[at + 3].inner, 0, columns);  // select * from (…)
    if (at + 1 >= nodes.size()) return;
    if (nodes[at].is("select")) fitRow(nodes, at + 1, columns);
    if (!nodes[at].is("values")) return;
    for (std::size_t row = at + 1; row < nodes.size() && nodes[row].kind == Node::Parentheses; row += 2)
        fitRow(nodes[row].inner, 0, columns);
}

void fitInsertedValues(Nodes& nodes)
{
    std::size_t table = find(nodes, {"into"}) + 1;
    if (table < nodes.size() && nodes[table].kind == Node::Call) fitRows(nodes, table + 1, items(nodes[table].inner));
}

// An id that is none arrives as null and is compared as 0: it names no row, so that a missing id can never reach all the
// rows that have none. Only "is not none" also has to find the ids beside the NULLs.
void compareWithNone(Node& other, Node& relation, Node& none)
{
    bool storesNull = other.column ? std::holds_alternative<std::monostate>(storedValue(*other.column, {})) : other.kind == Node::Word;
    if (storesNull && relation.isAny({"<>", "!="})) {
        relation = word("is not");
        return;
    }
    none = number(0);
    if (!other.column && !storesNull) other = call("ifnull", {other, sign(","), number(0)});
}

// Columns of the dictionary bring their own collation and turn a quoted number into a number; expressions do not.
void compareWithText(const Node& other, Node& value)
{
    if (other.column || value.column || value.yields != Node::Texts) return;
    bool numeric = other.yields == Node::Numbers || other.yields == Node::Decimals;
    value = numeric && value.kind == Node::String ? call("cast", {value, word("as"), word("numeric")}) : polish(value);
}

// A LIKE of our own uses no index, but the range of its beginning does.
Node likeWithRange(const Node& column, const Node& pattern)
{
    return parenthesised({column, sign(">="), call("like_from", {pattern}), word("and"), column, sign("<"), call("like_to", {pattern}),
                          word("and"), column, word("like"), pattern});
}

void rewriteComparisons(Nodes& nodes)
{
    for (std::size_t i = 1; i + 1 < nodes.size(); ++i) {
        Node& left = nodes[i > 1 && nodes[i - 1].is("not") ? i - 2 : i - 1];
        Node& right = nodes[i + 1];
        if (nodes[i].isAny({"=", "<>", "!=", "<", ">", "<=", ">="}) && left.isOperand()) {
            if (right.is("null")) compareWithNone(left, nodes[i], right);
            else if (left.is("null")) compareWithNone(right, nodes[i], left);
            compareWithText(left, right);
            compareWithText(right, left);
        } else if (nodes[i].isAny({"in", "between"}) && left.isOperand() && !left.column) {
            bool texts = right.yields == Node::Texts || (!right.inner.empty() && right.inner[0].kind == Node::String);
            if (texts) left = polish(left);
        } else if (nodes[i].is("like") && nodes[i - 1].column && left.yields == Node::Texts && right.prefixPattern) {
            if (i + 2 < nodes.size() && nodes[i + 2].is("escape")) continue;
            splice(nodes, i - 1, i + 2, {likeWithRange(left, right)});
        }
    }
}

void orderSubselectsAsPolish(Nodes& nodes)
{
    for (std::size_t i = find(nodes, {"by"}) + 1; i < nodes.size(); ++i)
        if (nodes[i].kind == Node::Parentheses && nodes[i].yields == Node::Texts && nodes[i - 1].isAny({"by", ","}))
            nodes[i] = polish(nodes[i]);
}

void rewrite(Nodes& nodes, const Scope* outer);

void rewriteOperand(Nodes& nodes, std::size_t i, const Scope& scope)
{
    Node& node = nodes[i];
    bool isAlias = i > 0 && (nodes[i - 1].isAny({"as", "from", "join", "update", "into"}) || nodes[i - 1].isOperand());
    if (node.isName() && !isAlias) resolve(node, scope);
    if (node.kind == Node::Call) renameFunction(node);
    if (node.inner.empty()) return;
    rewrite(node.inner, &scope);
    if (node.kind == Node::Parentheses) {
        node.yields = yieldOfParentheses(node.inner);
        return;
    }
    node.yields = node.kind == Node::Case ? yieldOfAlternatives(node.inner, {"then", "else"}, false) : yieldOfCall(node);
    if (isAlias || (i + 1 < nodes.size() && nodes[i + 1].isAny({"over", "filter"}))) return;
    if (node.yields == Node::Texts) node = polish(node);
    else if (node.yields == Node::Decimals && sameName(node.spelling, "sum")) node = rounded({node}, placesOf(node.inner));
}

void rewrite(Nodes& nodes, const Scope* outer)
{
    const Scope scope(nodes, outer);
    for (std::size_t i = 0; i < nodes.size(); ++i) rewriteOperand(nodes, i, scope);
    bindSuffixes(nodes);
    bindArithmetic(nodes);
    bindAssignments(nodes);
    rewriteComparisons(nodes);
    fitInsertedValues(nodes);
    orderSubselectsAsPolish(nodes);
}

}

void rewriteExpressions(Nodes& nodes) { rewrite(nodes, nullptr); }

}
