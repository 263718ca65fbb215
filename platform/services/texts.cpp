#include "platform/services/texts.hpp"
#include <algorithm>
#include <fmt/format.h>

std::string DODAJKOMPONENTFILTRA(text filter, text condition)
{
    std::string left = CLIP(filter), right = CLIP(condition);
    if (right.empty()) return left;
    return left.empty() ? fmt::format("({})", right) : fmt::format("({}) and ({})", left, right);
}

std::string REPLACEALLSPACE(text source) { return replaced(source, " ", ""); }

std::string plainAccount(text typed)
{
    const std::string plain = UPPER(REPLACEALLSPACE(replaced(typed, "-", "")));
    return plain.starts_with("PL") ? plain.substr(2) : plain;
}

std::string DODAJTEKSTJESLINIEMA(text present, text addition, int32 maximum)
{
    std::string whole = CLIP(present), added = CLIP(addition);
    if (!contains(whole, added)) whole += whole.empty() ? added : " " + added;
    return maximum > 0 ? cut(whole, maximum) : whole;
}

std::string WYTNIJZNAKIZOPISU(text source)
{
    std::string line = replaced(source, "\r\n", " ");
    std::ranges::replace_if(
        line, [](unsigned char c) { return c < ' ' || c == '\x7f'; }, ' ');
    return CLIP(line);
}

std::string TEKSTZPOLNAANG(text source)
{
    constexpr text polish = "ąćęłńóśźżĄĆĘŁŃÓŚŹŻ", plain = "acelnoszzACELNOSZZ";
    constexpr std::size_t bytesOfLetter = 2;
    std::string result(source);
    for (std::size_t i = 0; i < plain.size(); ++i)
        result = replaced(result, polish.substr(i * bytesOfLetter, bytesOfLetter), plain.substr(i, 1));
    return result;
}

bool NIPOK(text nip)
{
    constexpr int weights[] = {6, 5, 7, 2, 3, 4, 5, 6, 7};
    std::string digits = replaced(REPLACEALLSPACE(nip), "-", "");
    if (digits.empty()) return true;
    if (startsWith(digits, "PL")) digits.erase(0, 2);
    if (digits.size() != std::size(weights) + 1 || digits.find_first_not_of("0123456789") != digits.npos) return false;
    int sum = 0;
    for (std::size_t i = 0; i < std::size(weights); ++i) sum += weights[i] * (digits[i] - '0');
    return sum % 11 == digits.back() - '0';
}
