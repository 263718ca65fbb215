#include "platform/common/printouts/bars.hpp"
#include <algorithm>

namespace {
bool allDigits(text code) { return code.find_first_not_of("0123456789") == text::npos; }

bool isEan(text code)
{
    if ((code.size() != 13 && code.size() != 8) || !allDigits(code)) return false;
    int sum = 0;
    for (std::size_t i = 0; i < code.size(); ++i) sum += (code[i] - '0') * ((code.size() - i) % 2 ? 1 : 3);
    return sum % 10 == 0;
}

std::string ean(text code)
{
    constexpr text digits[] = {"3211", "2221", "2122", "1411", "1132", "1231", "1114", "1312", "1213", "3112"};
    // The first of thirteen digits has no bars: it shows in which of the next six are mirrored.
    constexpr text mirrors[] = {"......", "..m.mm", "..mm.m", "..mmm.", ".m..mm", ".mm..m", ".mmm..", ".m.m.m", ".m.mm.", ".mm.m."};
    const text mirrored = mirrors[code.size() == 13 ? code[0] - '0' : 0];
    code.remove_prefix(code.size() % 2);

    std::string bars = "111";
    for (std::size_t i = 0; i < code.size(); ++i) {
        if (i == code.size() / 2) bars += "11111";
        std::string digit(digits[code[i] - '0']);
        if (i < mirrored.size() && mirrored[i] == 'm') std::ranges::reverse(digit);
        bars += digit;
    }
    return bars + "111";
}

std::string code128(text code)
{
    constexpr text symbols =
        "212222 222122 222221 121223 121322 131222 122213 122312 132212 221213 221312 231212 112232 122132 122231 113222 "
        "123122 123221 223211 221132 221231 213212 223112 312131 311222 321122 321221 312212 322112 322211 212123 212321 "
        "232121 111323 131123 131321 112313 132113 132311 211313 231113 231311 112133 112331 132131 113123 113321 133121 "
        "313121 211331 231131 213113 213311 213131 311123 311321 331121 312113 312311 332111 314111 221411 431111 111224 "
        "111422 121124 121421 141122 141221 112214 112412 122114 122411 142112 142211 241211 221114 413111 241112 134111 "
        "111242 121142 121241 114212 124112 124211 411212 421112 421211 212141 214121 412121 111143 111341 131141 114113 "
        "114311 411113 411311 113141 114131 311141 411131 211412 211214 211232";
    constexpr int startLetters = 104, startPairs = 105, checkModulus = 103, symbolLength = 6;
    constexpr text stop = "2331112";

    const bool pairs = allDigits(code) && code.size() % 2 == 0;
    std::vector<int> values{pairs ? startPairs : startLetters};
    for (std::size_t i = 0; i < code.size(); i += pairs ? 2 : 1)
        values.push_back(pairs ? (code[i] - '0') * 10 + code[i + 1] - '0' : code[i] - ' ');
    int check = values[0];
    for (std::size_t i = 1; i < values.size(); ++i) check += values[i] * int(i);
    values.push_back(check % checkModulus);

    std::string bars;
    for (int value : values) bars += symbols.substr(value * (symbolLength + 1), symbolLength);
    return bars.append(stop);
}
}

std::string barsOf(text code)
{
    if (code.empty() || std::ranges::any_of(code, [](unsigned char c) { return c < ' ' || c > '~'; })) return {};
    return isEan(code) ? ean(code) : code128(code);
}
