#include "platform/kadris/library.hpp"
#include "platform/runtime/window.hpp"
#include "platform/tables/globals.hpp"
#include <cstdio>
#include <fstream>
#include <unistd.h>
#include <utility>

Library KADRIS{"KADRIS"}, VESTRAN{"VESTRAN"}, PELDOR{"PELDOR"}, MIRSALO{"MIRSALO"}, QUENTIS{"QUENTIS"}, DARVONE{"DARVONE"},
    GRISTAN{"GRISTAN"}, FOLMERA{"FOLMERA"}, HALVETO{"HALVETO"}, JURMEL{"JURMEL"}, LORVISK{"LORVISK"}, NOSTREL{"NOSTREL"},
    PRAVELT{"PRAVELT"}, RUSKEL{"RUSKEL"}, SAVORN{"SAVORN"}, TEMBRIX{"TEMBRIX"};

namespace {

thread_local std::string procedureName;
int starts = 0, stops = 0;

std::string trimmed(text line)
{
    auto first = line.find_first_not_of(" \t\r");
    return first == text::npos ? "" : std::string(line.substr(first, line.find_last_not_of(" \t\r") - first + 1));
}

}

std::string ERRORCLASS::SETPROCEDURENAME(text name) { return std::exchange(procedureName, std::string(name)); }

byte ERRORCLASS::THROWMESSAGE(text what)
{
    sayFailure(procedureName.empty() ? std::string(what) : std::string(what) + "\n\n(" + procedureName + ")");
    return notifyLevel;
}

void INICLASS::INIT(text path)
{
    file = path;
    load();
}

void INICLASS::load()
{
    std::ifstream in(file);
    std::string section;
    for (std::string raw; std::getline(in, raw);) {
        std::string line = trimmed(raw);
        auto equals = line.find('=');
        if (line.starts_with('[') && line.ends_with(']')) section = line.substr(1, line.size() - 2);
        else if (equals != std::string::npos && equals > 0 && !line.starts_with(';'))
            sections[section][trimmed(line.substr(0, equals))] = trimmed(line.substr(equals + 1));
    }
}

std::string INICLASS::get(text section, text key) const
{
    auto values = sections.find(std::string(section));
    if (values == sections.end()) return {};
    auto value = values->second.find(std::string(key));
    return value == values->second.end() ? "" : value->second;
}

// Another program may share the file: what it wrote is read first, and the file is replaced whole.
bool INICLASS::put(text section, text key, text value)
{
    if (get(section, key) == value) return true;
    load();
    sections[std::string(section)][std::string(key)] = replaced(value, "\n", " ");
    if (file.empty()) return true;
    std::string draft = file + "." + std::to_string(getpid());
    std::ofstream out(draft);
    for (const auto& [name, values] : sections) {
        out << '[' << name << "]\n";
        for (const auto& [k, v] : values) out << k << '=' << v << '\n';
    }
    out.close();
    if (out && std::rename(draft.c_str(), file.c_str()) == 0) return true;
    std::remove(draft.c_str());
    return false;
}

void INICLASS::FETCH(text procedure, Window& window) const
{
    window.position = get(procedure, "Pozycja");
    if (std::string state = get(procedure, "Maksymalizuj"); !state.empty()) window.maximised = state == "1" && GLO::RIBBONOKNAMAX;
}

// A position that cannot be kept is no reason to trouble the user.
void INICLASS::UPDATE(text procedure, const Window& window)
{
    if (window.position.empty()) return;
    put(procedure, "Pozycja", window.position);
    put(procedure, "Maksymalizuj", window.maximised ? "1" : "0");
}

void Library::INIT(ERRORCLASS* errors, INICLASS* ini)
{
    if (startedAs) return;
    startedAs = ++starts;
    if (errors) LibraryErrors = errors;
    if (ini) LibraryIni = ini;
    else LibraryOwnIni.INIT(GLO::PATH_INI);
    for (Library* imported : imports) imported->INIT(errors, ini);
}

void Library::KILL()
{
    if (stoppedAs) return;
    stoppedAs = ++stops;
    for (Library* imported : imports) imported->KILL();
}
