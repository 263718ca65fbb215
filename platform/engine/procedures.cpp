// The procedures that have registered themselves, and "[&code =] call NAME(…)".
#include "platform/engine/body.hpp"
#include "platform/engine/programs.hpp"
#include "platform/engine/registry.hpp"
#include "platform/engine/schema.hpp"
#include <filesystem>
#include <fmt/format.h>

namespace engine {
namespace {

struct Registered {
    const Layout* arguments;
    Procedure::Body body;
    const char* source;
};
ByName<Registered>& procedures()
{
    static ByName<Registered> all;
    return all;
}

const Registered& procedureFor(text name, std::size_t given)
{
    auto found = procedures().find(name);
    if (found == procedures().end()) throw DatabaseError(fmt::format("Baza danych nie ma procedury {}.", name));
    const std::vector<ColumnInfo>& arguments = found->second.arguments->columns;
    std::size_t least = arguments.size();
    while (least > 0 && (hasNote(arguments[least - 1], "optional") || hasNote(arguments[least - 1], "out"))) --least;
    if (given < least || given > arguments.size())
        throw DatabaseError(fmt::format("Zła liczba argumentów procedury {}: {} zamiast {}.", found->first, given,
                                        given < least ? least : arguments.size()));
    return found->second;
}

// Afterwards the arguments are as the procedure has left them.
Rows invoke(Server& db, text name, std::vector<Value>& arguments)
{
    const Registered& procedure = procedureFor(name, arguments.size());
    for (std::size_t i = arguments.size(); i < procedure.arguments->columns.size(); ++i) {
        text preset = noteAfter(procedure.arguments->columns[i], "default");
        arguments.push_back(preset.empty() ? Value{} : toValue(preset));
    }
    Rows rows;
    lockingLate(db, [&] {
        Counted inside(db.body().procedures);
        rows = procedure.body(db, arguments);
    });
    return rows;
}

struct Call {
    struct Argument {
        std::span<const Token> tokens;
        text variable() const { return tokens.size() > 1 && tokens[0].is("&") ? tokens[1].spelling : text(); }
        bool isOutput() const { return tokens.back().is("[out]"); }
    };
    text name, codeVariable;
    std::vector<Argument> arguments;
};

Call parse(std::span<const Token> tokens)
{
    Call call;
    if (tokens[0].is("&")) call.codeVariable = tokens[1].spelling;
    tokens = tokens.subspan(tokens[0].is("&") ? 4 : 1);
    if (tokens.size() > 2 && tokens[1].is(".")) tokens = tokens.subspan(2);
    if (tokens.empty()) throw DatabaseError("W wywołaniu brakuje nazwy procedury.");
    call.name = tokens[0].spelling;
    if (tokens.size() == 1 || (tokens.size() == 3 && tokens[1].is("(") && tokens[2].is(")"))) return call;
    const DatabaseError malformed(fmt::format("Niepoprawne wywołanie procedury {}.", call.name));
    if (!tokens[1].is("(") || !tokens.back().is(")")) throw malformed;
    int depth = 0;
    for (std::size_t first = 2, i = first; i < tokens.size(); ++i) {
        depth += tokens[i].is("(") - tokens[i].is(")");
        if (depth < 0 && i + 1 < tokens.size()) throw malformed;
        if (depth > 0 || (depth == 0 && !tokens[i].is(","))) continue;
        if (i == first) throw malformed;
        call.arguments.push_back({tokens.subspan(first, i - first)});
        first = i + 1;
    }
    if (depth >= 0) throw malformed;
    return call;
}

Value& variable(const Server::Bound& bound, text name)
{
    Value* found = bound ? bound(name) : nullptr;
    if (!found) throw DatabaseError(fmt::format("Nieznana zmienna &{} w wywołaniu procedury.", name));
    return *found;
}

Value evaluate(Server& db, const Call::Argument& argument, const Server::Bound& bound)
{
    if (!argument.variable().empty()) return variable(bound, argument.variable());
    const Token& first = argument.tokens.front();
    const Token& last = argument.tokens.back();
    if (argument.tokens.size() == 1) return first.value();
    return db.value<Value>("select " + std::string(first.spelling.data(), last.spelling.data() + last.spelling.size()));
}

}

bool isCall(const Tokens& tokens)
{
    return tokens[0].is("call") || (tokens.size() > 3 && tokens[0].is("&") && tokens[2].is("=") && tokens[3].is("call"));
}

Rows runCall(Server& db, const Tokens& tokens, const Server::Bound& bound)
{
    const Call call = parse(tokens);
    if (!call.codeVariable.empty()) variable(bound, call.codeVariable);  // must be known before anything is done
    std::vector<Value> values;
    for (const Call::Argument& argument : call.arguments) values.push_back(evaluate(db, argument, bound));
    Rows rows = invoke(db, call.name, values);
    for (std::size_t i = 0; i < call.arguments.size(); ++i)
        if (call.arguments[i].isOutput()) variable(bound, call.arguments[i].variable()) = values[i];
    if (!call.codeVariable.empty()) variable(bound, call.codeVariable) = toValue(rows.code);
    return rows;
}

void checkCall(const Tokens& tokens)
{
    const Call call = parse(tokens);
    procedureFor(call.name, call.arguments.size());
}

}

std::vector<RegisteredProcedure> registeredProcedures()
{
    std::vector<RegisteredProcedure> all;
    for (const auto& [name, procedure] : engine::procedures())
        all.push_back({std::string(name), std::filesystem::path(procedure.source).parent_path().filename().string()});
    return all;
}

Rows Server::callWith(text procedure, std::vector<Value> arguments) { return engine::invoke(*this, procedure, arguments); }

Procedure::Procedure(const char* name, const Layout& arguments, Body body, const Place& source)
{
    if (!engine::procedures().emplace(name, engine::Registered{&arguments, std::move(body), source.file_name()}).second)
        throw std::logic_error(fmt::format("Procedura {} jest zdefiniowana dwa razy.", name));
}

std::string callText(text procedure, const std::vector<Value>& arguments)
{
    std::string listed;
    const std::vector<ColumnInfo>& columns = engine::procedureFor(procedure, arguments.size()).arguments->columns;
    for (std::size_t i = 0; i < arguments.size(); ++i)
        listed += (i ? "," : "") + (hasNote(columns[i], "out") ? fmt::format("&{}[OUT]", columns[i].name) : literalOf(arguments[i]));
    return "call " + std::string(procedure) + "(" + listed + ")";
}
