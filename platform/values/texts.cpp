#include "platform/values/texts.hpp"
#include <algorithm>
#include <array>
#include <unicode/uchar.h>
#include <unicode/ucol.h>
#include <unicode/utf8.h>

namespace {

text clipped(text t)
{
    auto end = t.find_last_not_of(' ');
    return end == text::npos ? text() : t.substr(0, end + 1);
}

bool isPlain(text t)
{
    return std::ranges::all_of(t, [](unsigned char c) { return c < 128; });
}

char lowerPlain(char c) { return c >= 'A' && c <= 'Z' ? char(c + 32) : c; }

template <class Map> std::string mapped(text t, Map map)
{
    std::string result;
    result.reserve(t.size());
    for (int32_t i = 0, n = int32_t(t.size()); i < n;) {
        UChar32 c;
        U8_NEXT_OR_FFFD(t.data(), i, n, c);
        char bytes[4];
        int32_t length = 0;
        UBool failed = false;
        U8_APPEND(bytes, length, 4, map(c), failed);
        result.append(bytes, failed ? 0 : length);
    }
    return result;
}

const UCollator* polish()
{
    static const UCollator* collator = [] {
        UErrorCode status = U_ZERO_ERROR;
        UCollator* made = ucol_open("pl", &status);
        ucol_setStrength(made, UCOL_SECONDARY);
        return made;
    }();
    return collator;
}

// Bytes 128 to 255 of windows-1250; 0 = not assigned.
constexpr std::array<char16_t, 128> windows1250 = {
    0x20AC, 0,      0x201A, 0,      0x201E, 0x2026, 0x2020, 0x2021, 0,      0x2030, 0x0160, 0x2039, 0x015A, 0x0164, 0x017D, 0x0179,
    0,      0x2018, 0x2019, 0x201C, 0x201D, 0x2022, 0x2013, 0x2014, 0,      0x2122, 0x0161, 0x203A, 0x015B, 0x0165, 0x017E, 0x017A,
    0x00A0, 0x02C7, 0x02D8, 0x0141, 0x00A4, 0x0104, 0x00A6, 0x00A7, 0x00A8, 0x00A9, 0x015E, 0x00AB, 0x00AC, 0x00AD, 0x00AE, 0x017B,
    0x00B0, 0x00B1, 0x02DB, 0x0142, 0x00B4, 0x00B5, 0x00B6, 0x00B7, 0x00B8, 0x0105, 0x015F, 0x00BB, 0x013D, 0x02DD, 0x013E, 0x017C,
    0x0154, 0x00C1, 0x00C2, 0x0102, 0x00C4, 0x0139, 0x0106, 0x00C7, 0x010C, 0x00C9, 0x0118, 0x00CB, 0x011A, 0x00CD, 0x00CE, 0x010E,
    0x0110, 0x0143, 0x0147, 0x00D3, 0x00D4, 0x0150, 0x00D6, 0x00D7, 0x0158, 0x016E, 0x00DA, 0x0170, 0x00DC, 0x00DD, 0x0162, 0x00DF,
    0x0155, 0x00E1, 0x00E2, 0x0103, 0x00E4, 0x013A, 0x0107, 0x00E7, 0x010D, 0x00E9, 0x0119, 0x00EB, 0x011B, 0x00ED, 0x00EE, 0x010F,
    0x0111, 0x0144, 0x0148, 0x00F3, 0x00F4, 0x0151, 0x00F6, 0x00F7, 0x0159, 0x016F, 0x00FA, 0x0171, 0x00FC, 0x00FD, 0x0163, 0x02D9};

}

std::string CLIP(text t) { return std::string(clipped(t)); }
std::string UPPER(text t) { return mapped(t, u_toupper); }
std::string LOWER(text t) { return mapped(t, u_tolower); }
std::string folded(text t) { return LOWER(clipped(t)); }

int compareTexts(text a, text b)
{
    a = clipped(a);
    b = clipped(b);
    if (a == b) return 0;
    UErrorCode status = U_ZERO_ERROR;
    return ucol_strcollUTF8(polish(), a.data(), int32_t(a.size()), b.data(), int32_t(b.size()), &status);
}

bool same(text a, text b)
{
    a = clipped(a);
    b = clipped(b);
    if (isPlain(a) && isPlain(b)) return std::ranges::equal(a, b, {}, lowerPlain, lowerPlain);
    return compareTexts(a, b) == 0;
}

std::string cut(text t, std::size_t characters)
{
    std::size_t end = 0;
    for (std::size_t n = 0; n < characters && end < t.size(); ++n) do
            ++end;
        while (end < t.size() && (t[end] & 0xC0) == 0x80);
    return std::string(t.substr(0, end));
}

std::size_t lengthOf(text t)
{
    return std::size_t(std::ranges::count_if(clipped(t), [](char c) { return (c & 0xC0) != 0x80; }));
}

bool contains(text whole, text part) { return LOWER(whole).find(LOWER(part)) != std::string::npos; }
bool startsWith(text whole, text beginning) { return LOWER(whole).starts_with(LOWER(beginning)); }

std::string replaced(text source, text searched, text replacement)
{
    if (searched.empty()) return std::string(source);
    std::string result;
    std::size_t at = 0;
    for (std::size_t found; (found = source.find(searched, at)) != text::npos; at = found + searched.size())
        result.append(source.substr(at, found - at)).append(replacement);
    return result.append(source.substr(at));
}

std::vector<std::string> split(text source, char separator)
{
    std::vector<std::string> parts;
    for (std::size_t at = 0;;) {
        auto end = source.find(separator, at);
        parts.emplace_back(source.substr(at, end - at));
        if (end == text::npos) return parts;
        at = end + 1;
    }
}

std::string fromWindows1250(text t)
{
    std::string result;
    for (unsigned char c : t) {
        UChar32 code = c < 128 ? c : windows1250[c - 128];
        char bytes[4];
        int32_t length = 0;
        U8_APPEND_UNSAFE(bytes, length, code ? code : 0xFFFD);
        result.append(bytes, length);
    }
    return result;
}

std::string toWindows1250(text t)
{
    std::string result;
    for (int32_t i = 0, n = int32_t(t.size()); i < n;) {
        UChar32 c;
        U8_NEXT_OR_FFFD(t.data(), i, n, c);
        auto found = std::ranges::find(windows1250, c);
        result += c < 128 ? char(c) : found == windows1250.end() ? '?' : char(128 + (found - windows1250.begin()));
    }
    return result;
}
