#include "platform/engine/codes.hpp"
#include "platform/engine/server.hpp"
#include "platform/engine/tokens.hpp"

namespace engine {
namespace {

auto& codes()
{
    static std::unordered_map<std::string, std::string, NameHash, NameEqual> all;
    return all;
}

}

void addCodes(text place, std::initializer_list<const char*> spelled)
{
    int number = 0;
    for (text code : spelled) {
        const text name = code.substr(code.rfind(':') + 1, code.rfind(']') - code.rfind(':') - 1);
        if (code[code.rfind('=') + 2] != '(') codes().emplace(std::string(place).append("::").append(name), std::to_string(number));
        ++number;
    }
}

text codeOf(text name)
{
    auto found = codes().find(name);
    if (found == codes().end()) throw DatabaseError("Nieznana nazwa w poleceniu SQL: " + std::string(name));
    return found->second;
}

}
