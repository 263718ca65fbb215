#include "platform/values/tips.hpp"
#include <regex>

std::string withoutKeyName(text tip)
{
    static const std::string key = R"([<(]?((Ctrl|Alt|Shift)\+(\w+\+)*\w+|F[0-9]{1,2})[>)]?)";
    static const std::regex named("^" + key + R"(( +|$)| +(\([^()]* - )?)" + key + R"(\.?$)");
    return tip.find_first_of("+F") == text::npos ? std::string(tip) : std::regex_replace(std::string(tip), named, "");
}
