#include "platform/engine/dialect.hpp"
#include "platform/engine/server.hpp"
#include <algorithm>

namespace engine {
namespace {

constexpr int deepestNesting = 200;

bool isKeyword(text name)
{
    return isOneOf(name,
                   {"all",   "and",      "as",     "asc",    "between",   "by",           "collate", "conflict", "cross",     "delete",
                    "desc",  "distinct", "do",     "else",   "escape",    "except",       "exists",  "filter",   "from",      "full",
                    "glob",  "group",    "having", "if",     "in",        "indexed",      "inner",   "insert",   "intersect", "into",
                    "is",    "join",     "left",   "like",   "limit",     "materialized", "natural", "not",      "offset",    "on",
                    "or",    "order",    "outer",  "over",   "returning", "right",        "select",  "set",      "then",      "top",
                    "union", "update",   "using",  "values", "when",      "where",        "window",  "with"});
}

bool isHint(const Node& node)
{
    return node.kind == Node::Parentheses && !node.inner.empty() && node.inner[0].isAny({"nolock", "rowlock", "updlock"});
}

class Nester {
public:
    explicit Nester(const Tokens& tokens) : tokens(tokens) {}
    Nodes until(text closing, int depth)
    {
        if (depth > deepestNesting) throw DatabaseError("Polecenie SQL jest zbyt złożone.");
        Nodes nodes;
        while (at < tokens.size()) {
            const Token& token = tokens[at++];
            if (token.is(closing)) return nodes;
            if (token.is("(")) addParentheses(nodes, parenthesised(until(")", depth + 1)));
            else if (token.is("case")) nodes.push_back({Node::Case, {}, until("end", depth + 1)});
            else if (token.kind == Token::Word) nodes.push_back(name(token));
            else nodes.push_back(plain(token));
        }
        if (depth > 0) throw DatabaseError("W poleceniu SQL brakuje \"" + std::string(closing) + "\".");
        return nodes;
    }
private:
    Node name(const Token& first)
    {
        Node node = word(first.spelling);
        for (; at + 1 < tokens.size() && tokens[at].is("."); at += 2)
            node.spelling = (node.is("dbo") ? "" : node.spelling + ".") + std::string(tokens[at + 1].spelling);
        return node;
    }
    static Node plain(const Token& token)
    {
        if (token.kind == Token::Sign) return sign(token.spelling);
        std::string spelling = token.parameter ? "?" + std::to_string(token.parameter) : std::string(token.plain());
        if (token.kind == Token::String) return {Node::String, spelling, {}, Node::Texts, nullptr, beginsWithPlainText(token)};
        return {Node::Number, spelling, {}, token.kind == Token::Number ? Node::Numbers : Node::Unknown};
    }
    static void addParentheses(Nodes& nodes, Node group)
    {
        if (nodes.empty()) nodes.push_back(std::move(group));
        else if (isHint(group)) nodes.resize(nodes.size() - nodes.back().is("with"));
        else if (nodes.back().isName() || nodes.back().isAny({"left", "right"})) nodes.back() = call(nodes.back().spelling, group.inner);
        else nodes.push_back(std::move(group));
    }
    const Tokens& tokens;
    std::size_t at = 0;
};

}

bool Node::isOperand() const { return kind == Word ? !isKeyword(spelling) : kind != Sign; }

Nodes nest(const Tokens& tokens) { return Nester(tokens).until({}, 0); }

std::string spell(const Nodes& nodes)
{
    std::string sql;
    for (const Node& node : nodes) {
        if (!sql.empty()) sql += ' ';
        if (node.kind == Node::Case) sql += "case " + spell(node.inner) + " end";
        else if (node.kind == Node::Call || node.kind == Node::Parentheses) sql += node.spelling + "(" + spell(node.inner) + ")";
        else sql += node.spelling + spell(node.inner);
    }
    return sql;
}

std::size_t find(const Nodes& nodes, std::initializer_list<text> words, std::size_t from)
{
    while (from < nodes.size() && !nodes[from].isAny(words)) ++from;
    return std::min(from, nodes.size());
}

Nodes slice(const Nodes& nodes, std::size_t from, std::size_t to)
{
    to = std::min(to, nodes.size());
    return {nodes.begin() + std::ptrdiff_t(std::min(from, to)), nodes.begin() + std::ptrdiff_t(to)};
}

void splice(Nodes& nodes, std::size_t from, std::size_t to, Nodes replacement)
{
    auto place = nodes.erase(nodes.begin() + std::ptrdiff_t(from), nodes.begin() + std::ptrdiff_t(to));
    nodes.insert(place, std::move_iterator(replacement.begin()), std::move_iterator(replacement.end()));
}

std::vector<Nodes> items(const Nodes& nodes)
{
    std::vector<Nodes> all(nodes.empty() ? 0 : 1);
    for (const Node& node : nodes) {
        if (node.is(",")) all.emplace_back();
        else all.back().push_back(node);
    }
    return all;
}

Nodes joined(const std::vector<Nodes>& parts, const Node& separator)
{
    Nodes all;
    for (const Nodes& part : parts) {
        if (&part != parts.data()) all.push_back(separator);
        all.insert(all.end(), part.begin(), part.end());
    }
    return all;
}

text unqualified(text name) { return name.substr(name.rfind('.') + 1); }

std::string translate(const Tokens& tokens)
{
    Nodes nodes = nest(tokens);
    rewriteStatements(nodes);
    rewriteExpressions(nodes);
    return spell(nodes);
}

}
