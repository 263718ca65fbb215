// Refuses all but addresses of the form name@host.domain, parted by semicolons.
#include "platform/engine/server.hpp"
#include <algorithm>

namespace {

struct Arguments : Group {
    COLUMN(Text<255>, addresses);
};

bool isDotted(text part, std::size_t leastWords)
{
    const auto words = split(part, '.');
    const auto isWord = [](const std::string& word) { return !word.empty() && word.find_first_of(" \t\r\n@,:<>()[]\\\"") == word.npos; };
    return words.size() >= leastWords && std::ranges::all_of(words, isWord);
}

Rows check(Server&, const Arguments& a)
{
    if (a.addresses.blank()) throw Refusal("Proszę wprowadzić adres e-mail!");
    for (std::string address : split(a.addresses, ';')) {
        address = CLIP(address.erase(0, address.find_first_not_of(' ')));
        const auto at = address.find('@');
        if (at == address.npos || !isDotted(address.substr(0, at), 1) || !isDotted(address.substr(at + 1), 2))
            throw Refusal("Niepoprawny adres e-mail: \"" + address
                          + "\".|Adres ma postać nazwa@firma.pl, a kilka adresów rozdziela średnik.");
    }
    return {};
}
const Procedure registered{"WU_KontrolaPoprawnosciEmail", check};

}
