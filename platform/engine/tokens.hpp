// A statement as words, values and signs.
#pragma once
#include "platform/values/fields.hpp"
#include <unordered_map>

namespace engine {

struct Token {
    enum Kind : byte { Word, Number, String, Bytes, Sign } kind;
    text spelling;      // points into the statement; a text with its quotes
    int parameter = 0;  // a value lifted out of the statement: its number from 1
    text code{};        // the number for which a name stands (codes.hpp)
    text plain() const { return code.empty() ? spelling : code; }
    bool is(text lowerCase) const;
    Value value() const;
};
using Tokens = std::vector<Token>;

Tokens scan(text sql, Tokens reused = {});  // throws for a text that never ends
// Makes parameters of the values that can be. Statements of the same shape differ in nothing but those.
std::string liftValues(Tokens&);
bool beginsWithPlainText(const Token& pattern);  // of a LIKE

// With numbers in place of the names of codes, and otherwise letter by letter as it is.
std::string withoutNames(text sql);

// Names of SQL: plain letters, their case ignored.
bool sameName(text, text);
bool isOneOf(text name, std::initializer_list<text>);
struct NameHash {
    using is_transparent = void;
    std::size_t operator()(text) const;
};
struct NameEqual {
    using is_transparent = void;
    bool operator()(text a, text b) const { return sameName(a, b); }
};
template <class T> using ByName = std::unordered_map<text, T, NameHash, NameEqual>;

}
