#include "platform/values/address.hpp"
#include <fmt/format.h>

std::string percentEncoded(text part, text kept)
{
    std::string safe;
    for (unsigned char c : part) {
        const bool plain = (c < 0x80 && std::isalnum(c)) || text("-._").find(char(c)) != text::npos || kept.find(char(c)) != text::npos;
        safe += plain ? std::string(1, char(c)) : fmt::format("%{:02X}", c);
    }
    return safe;
}
