// Carries the system's SQL over to SQLite. SQLite's own syntax passes as it stands.
//   statements.cpp    forms that SQLite rejects: dbo., hints, top, delete without from, update … from, if not exists
//   expressions.cpp   what it would answer wrongly: + of texts, sums of decimals, ids that are none, Polish comparison
#pragma once
#include "platform/engine/schema.hpp"
#include "platform/engine/tokens.hpp"

namespace engine {

std::string translate(const Tokens&);  // lifted values stand as ?1, ?2 …

// A statement nested by its parentheses.
struct Node {
    enum Kind : byte {
        Word,  // with its qualifier: "a.NAZWA"
        Number,
        String,
        Sign,
        Parentheses,
        Call,
        Case,
        Phrase  // several nodes that count as one operand
    } kind;
    std::string spelling;
    std::vector<Node> inner;
    enum Yields : byte { Unknown, Texts, Numbers, Decimals } yields = Unknown;
    const ColumnInfo* column = nullptr;  // of the dictionary, when the node is nothing but that
    bool prefixPattern = false;
    bool is(text word) const { return (kind == Word || kind == Sign) && sameName(spelling, word); }
    bool isAny(std::initializer_list<text> words) const { return (kind == Word || kind == Sign) && isOneOf(spelling, words); }
    bool isOperand() const;
    bool isName() const { return kind == Word && isOperand() && !is("null"); }
};
using Nodes = std::vector<Node>;

inline Node word(text spelling) { return {Node::Word, std::string(spelling)}; }
inline Node sign(text spelling) { return {Node::Sign, std::string(spelling)}; }
inline Node number(int n) { return {Node::Number, std::to_string(n), {}, Node::Numbers}; }
inline Node call(text function, Nodes arguments) { return {Node::Call, std::string(function), std::move(arguments)}; }
inline Node parenthesised(Nodes inner) { return {Node::Parentheses, {}, std::move(inner)}; }

Nodes nest(const Tokens&);
std::string spell(const Nodes&);
std::size_t find(const Nodes&, std::initializer_list<text> words, std::size_t from = 0);  // the size when there is none
Nodes slice(const Nodes&, std::size_t from, std::size_t to);
void splice(Nodes&, std::size_t from, std::size_t to, Nodes replacement);
std::vector<Nodes> items(const Nodes&);  // what stands between the commas
Nodes joined(const std::vector<Nodes>&, const Node& separator);
text unqualified(text name);

void rewriteStatements(Nodes&);
void rewriteExpressions(Nodes&);

}
