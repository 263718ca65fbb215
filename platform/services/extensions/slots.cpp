#include "platform/services/extensions/slots.hpp"
#include "platform/engine/programs.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <fmt/format.h>
#include <map>

namespace {

constexpr std::size_t sharedPrefix = 5;

struct Variable {
    std::string value;
    bool number = false, readBack = false;
    // In parentheses, so that a minus in front of a negative number makes no comment of the rest.
    std::string literal() const { return number ? "(" + literalOf(asNumber()) + ")" : literalOf(value); }
    Value asNumber() const
    {
        double n = numberOf(value);
        return n == std::trunc(n) && std::abs(n) < 1e15 ? Value{std::int64_t(n)} : Value{n};
    }
};
using Variables = std::map<std::string, Variable>;  // by folded name without "$"
std::map<std::string, Variables> published;         // by code

std::string codeOf(text slot)
{
    if (!CLIP(slot).empty() && !startsWith(slot, "XG")) throw std::logic_error("To nie jest kod gniazda: " + std::string(slot));
    return UPPER(CLIP(slot));
}

std::string nameOf(text variable) { return folded(variable.substr(variable.starts_with('$'))); }
bool isNameLetter(unsigned char c) { return std::isalnum(c) || c == '_' || c > 127; }

Variables variablesOf(const std::string& code)
{
    Variables seen;
    for (const std::string& key : {code, code.substr(0, sharedPrefix)})
        if (auto found = published.find(key); found != published.end()) seen.insert(found->second.begin(), found->second.end());
    return seen;
}

void addStandard(Variables& variables, ref id, int32 context, ref id2)
{
    const std::pair<text, std::int64_t> standard[] = {
        {"IdObiektu", id},
        {"IdObiektu2", id2},
        {"Kontekst", context},
        {"IdFirmy", GLO::ID_FIRMY},
        {"IdMagazynu", GLO::ID_MAGAZYNU},
        {"IdUzytkownika", GLO::ID_UZYTKOWNIKA},
    };
    for (auto [name, value] : standard) variables.try_emplace(nameOf(name), Variable{std::to_string(value), true});
}

// Takes the script up to its next semicolon, with literals in place of variables and without comments.
std::string takeStatement(text& script, const Variables& variables)
{
    std::string statement;
    while (!script.empty() && script[0] != ';') {
        std::size_t length = 1;
        if (script.starts_with("--")) {
            length = script.find('\n');
        } else if (script[0] == '$') {
            while (length < script.size() && isNameLetter(script[length])) ++length;
            auto found = variables.find(nameOf(script.substr(0, length)));
            if (found == variables.end()) throw Refusal(fmt::format("Nieznana zmienna {}.", script.substr(0, length)));
            statement += " " + found->second.literal() + " ";
        } else {
            if (script[0] == '\'') length = std::min(script.find('\'', 1), script.size()) + 1;
            statement += script.substr(0, length);
        }
        script.remove_prefix(std::min(length, script.size()));
    }
    script.remove_prefix(!script.empty());
    return statement;
}

// false = the result refuses.
bool takeResult(const Rows& result, Variables& variables, std::string& message)
{
    if (result.empty()) return true;
    bool allows = true;
    for (std::size_t i = 0; i < result.rows[0].size(); ++i) {
        std::string name = i < result.names.size() ? nameOf(result.names[i]) : "", value = textOf(result.rows[0][i]);
        auto variable = variables.find(name);
        if (name == "komunikat") message = value;
        else if (variable != variables.end() && variable->second.readBack) variable->second.value = value;
        else if (i == 0) allows = value != "0";
    }
    return allows;
}

// False = it refuses.
bool runStatements(text script, Variables& variables, std::string& message)
{
    while (!script.empty()) {
        const std::string statement = takeStatement(script, variables);
        if (statement.find_first_not_of(" \t\r\n") == std::string::npos) continue;
        if (!takeResult(database().run(statement), variables, message)) return false;
    }
    return true;
}

// A script that refuses or fails leaves nothing in the database. Others wait for it only from its first write on.
bool run(text script, Variables& variables)
{
    struct Refused {};
    std::string message;
    Variables after;
    bool done = false;
    try {
        lockingLate(database(), [&] {
            after = variables;  // it may start over
            message.clear();
            if (!runStatements(script, after, message)) throw Refused();
        });
        done = true;
    } catch (const Refused&) {
    } catch (const Done& told) {
        done = true;
        message += (message.empty() ? "" : "|") + std::string(told.what());
    } catch (const std::runtime_error& failure) {
        message = "Rozszerzenie zgłosiło błąd:|" + std::string(failure.what());
    }
    if (done) variables = after;
    if (!message.empty()) MESSAGE(message, "", done ? ICON::INFO : ICON::WARNING);
    return done;
}

}

bool SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(text slot)
{
    return database().value<bool>("select 1 from GNIAZDO where KOD={} and AKTYWNE=1", codeOf(slot));
}

void SLOTY_USTAWZMIENNA(text slot, text name, text sqlType, text value, byte readBack)
{
    bool isText = contains(sqlType, "char") || contains(sqlType, "text");
    published[codeOf(slot)][nameOf(name)] = {std::string(value), !isText, readBack != 0};
}

std::string SLOTY_POBIERZZMIENNA(text slot, text name) { return variablesOf(codeOf(slot))[nameOf(name)].value; }
void SLOTY_KASUJZMIENNEGNIAZDA(text slot) { published.erase(codeOf(slot)); }

bool SLOTY_RUN(text slot, ref id, int32 context, ref id2)
{
    std::string code = codeOf(slot);
    auto scripts =
        database().select<std::string>("select TRESC from GNIAZDO where KOD={} and AKTYWNE=1 order by KOLEJNOSC, ID_GNIAZDA", code);
    if (scripts.empty()) return true;
    Variables variables = variablesOf(code);
    addStandard(variables, id, context, id2);
    for (const auto& [script] : scripts)
        if (!run(script, variables)) return false;
    for (const auto& [name, variable] : variables)
        if (variable.readBack) published[code][name] = variable;
    return true;
}

bool runScript(text script, ref id, int32 context, ref id2)
{
    Variables variables;
    addStandard(variables, id, context, id2);
    return run(script, variables);
}

std::string SLOTY_PODAJKODGNIAZDAOPERACJIDODATKOWEJ(text prefix, text, text operation, text phase)
{
    if (phase != "Przed" && phase != "Po") throw std::logic_error("Nieznany moment operacji: " + std::string(phase));
    std::string code = fmt::format("{}{}{}", prefix, phase, CLIP(operation));
    return SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(code) ? code : "";
}
