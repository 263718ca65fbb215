#include "platform/engine/tokens.hpp"
#include "platform/engine/codes.hpp"
#include "platform/engine/server.hpp"
#include <algorithm>
#include <array>
#include <charconv>

namespace engine {
namespace {

constexpr int mostParameters = 900;  // a longer list of values is hardly ever repeated

constexpr char lower(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }
constexpr bool isDigit(char c) { return c >= '0' && c <= '9'; }
constexpr bool isLetter(char c) { return (lower(c) >= 'a' && lower(c) <= 'z') || c == '_' || (c & 0x80); }

// Most of a statement is names, so their characters are looked up.
template <class Test> constexpr std::array<bool, 256> tableOf(Test test)
{
    std::array<bool, 256> table{};
    for (std::size_t c = 0; c < table.size(); ++c) table[c] = test(char(c));
    return table;
}
constexpr auto beginsWord = tableOf([](char c) { return isLetter(c) && lower(c) != 'x'; });  // x may begin bytes
constexpr auto inWord = tableOf([](char c) { return isLetter(c) || isDigit(c); });

class Scanner {
public:
    explicit Scanner(text sql) : sql(sql) {}
    void all(Tokens& tokens)
    {
        while (skipBlanks()) {
            std::size_t start = at;
            Token::Kind kind = next();
            text code;
            if (kind == Token::Word && namesCode()) kind = Token::Number, code = codeFrom(start);
            tokens.push_back({kind, text(sql.data() + start, at - start), 0, code});
        }
    }
private:
    bool namesCode() const { return peek() == ':' && peek(1) == ':' && isLetter(peek(2)); }
    text codeFrom(std::size_t start)
    {
        while (namesCode()) at += 2, word();
        return codeOf(sql.substr(start, at - start));
    }
    char peek(std::size_t ahead = 0) const { return at + ahead < sql.size() ? sql[at + ahead] : '\0'; }
    void skipPast(text end) { at = std::min(sql.find(end, at + 2), sql.size() - end.size()) + end.size(); }
    bool skipBlanks()
    {
        while (at < sql.size()) {
            if (static_cast<unsigned char>(peek()) <= ' ') ++at;
            else if (peek() == '/' && peek(1) == '*') skipPast("*/");
            else if (peek() == '-' && peek(1) == '-' && peek(2) == ' ') skipPast("\n");  // "STAN--5" subtracts a negative value
            else return true;
        }
        return false;
    }
    Token::Kind next()
    {
        char c = peek();
        if (beginsWord[static_cast<unsigned char>(c)]) return word();
        if (c == '\'') return quoted('\'', Token::String);
        if (c == '"' || c == '`') return quoted(c, Token::Word);
        if (c == '[') return quoted(']', Token::Word);
        if (lower(c) == 'x' && peek(1) == '\'') {
            ++at;
            return quoted('\'', Token::Bytes);
        }
        if (isDigit(c) || (c == '.' && isDigit(peek(1)))) return number();
        return isLetter(c) ? word() : sign();
    }
    Token::Kind word()
    {
        const char* letter = sql.data() + at;
        const char* const end = sql.data() + sql.size();
        do ++letter;
        while (letter != end && inWord[static_cast<unsigned char>(*letter)]);
        at = std::size_t(letter - sql.data());
        return Token::Word;
    }
    Token::Kind quoted(char closing, Token::Kind kind)
    {
        do {
            at = sql.find(closing, at + 1);
            if (at == text::npos) throw DatabaseError("Niezamknięty tekst w poleceniu SQL: " + cut(sql, 200));
            ++at;
        } while (peek() == closing);
        return kind;
    }
    void digits()
    {
        while (isDigit(peek())) ++at;
    }
    Token::Kind number()
    {
        digits();
        if (peek() == '.') ++at;
        digits();
        if (lower(peek()) == 'e' && (isDigit(peek(1)) || ((peek(1) == '-' || peek(1) == '+') && isDigit(peek(2))))) at += 2;
        digits();
        return Token::Number;
    }
    Token::Kind sign()
    {
        char first = peek(), second = peek(1);
        const bool angle = first == '<' || first == '>';
        const bool pair = (second == '=' && (angle || first == '!' || first == '=')) || (first == '<' && second == '>')
                          || (first == second && (angle || first == '|'));
        at += pair ? 2 : 1;
        return Token::Sign;
    }
    text sql;
    std::size_t at = 0;
};

// Values that are part of the grammar: places of columns in an order, sizes of types, names in quotes.
bool mustStay(const Tokens& tokens, std::size_t i, bool ordering)
{
    if (i < 2) return false;
    const Token& before = tokens[i - 1];
    if (tokens[i].kind != Token::Number) return before.is("as");
    if (ordering && (before.is("by") || before.is(","))) return true;
    std::size_t opening = i > 3 && before.is(",") ? i - 3 : i - 1;
    return tokens[opening].is("(") && isOneOf(tokens[opening - 1].spelling, {"numeric", "decimal", "varchar", "nvarchar", "char"});
}

}

bool sameName(text a, text b) { return a.size() == b.size() && std::ranges::equal(a, b, {}, lower, lower); }

bool isOneOf(text name, std::initializer_list<text> names)
{
    return std::ranges::any_of(names, [&](text other) { return sameName(name, other); });
}

std::size_t NameHash::operator()(text name) const
{
    std::size_t hash = 0;
    for (char c : name) hash = hash * 131 + std::size_t(c | 32);
    return hash;
}

bool Token::is(text lowerCase) const { return sameName(spelling, lowerCase); }

Value Token::value() const
{
    const char* end = spelling.data() + spelling.size();
    if (kind == String) return replaced(spelling.substr(1, spelling.size() - 2), "''", "'");
    if (kind == Bytes) {
        Blob blob;
        for (const char* digits = spelling.data() + 2; digits + 2 < end; digits += 2) {
            unsigned char code = 0;
            std::from_chars(digits, digits + 2, code, 16);
            blob.bytes += char(code);
        }
        return blob;
    }
    if (kind != Number) return is("null") ? Value{} : toValue(spelling);
    const text digits = plain();
    end = digits.data() + digits.size();
    std::int64_t whole = 0;
    if (auto read = std::from_chars(digits.data(), end, whole); read.ptr == end && read.ec == std::errc()) return whole;
    double number = 0;
    std::from_chars(digits.data(), end, number);
    return number;
}

Tokens scan(text sql, Tokens reused)
{
    reused.clear();
    Scanner(sql).all(reused);
    return reused;
}

std::string withoutNames(text sql)
{
    if (sql.find("::") == text::npos) return std::string(sql);
    std::string plain;
    std::size_t done = 0;
    for (const Token& token : scan(sql)) {
        if (token.code.empty()) continue;
        const auto start = std::size_t(token.spelling.data() - sql.data());
        plain.append(sql, done, start - done).append(token.code);
        done = start + token.spelling.size();
    }
    return plain.append(sql, done);
}

bool beginsWithPlainText(const Token& pattern)
{
    return pattern.kind == Token::String && text("%_['").find(pattern.spelling[1]) == text::npos;
}

std::string liftValues(Tokens& tokens)
{
    std::size_t longest = 0;
    for (const Token& token : tokens) longest += token.spelling.size() + 1;
    std::string shape(longest, ' ');
    char* end = shape.data();
    int lifted = 0;
    bool ordering = false;
    for (std::size_t i = 0; i < tokens.size(); ++i) {
        Token& token = tokens[i];
        bool isValue = token.kind != Token::Word && token.kind != Token::Sign;
        if (isValue && lifted < mostParameters && !mustStay(tokens, i, ordering)) {
            token.parameter = ++lifted;
            *end++ = char(token.kind);
            if (i > 0 && beginsWithPlainText(token) && tokens[i - 1].is("like")) *end++ = '%';
        } else end += token.plain().copy(end, token.plain().size());
        ++end;
        ordering = ordering || (token.spelling.size() == 2 && token.is("by"));
    }
    shape.resize(std::size_t(end - shape.data()));
    return shape;
}

}
