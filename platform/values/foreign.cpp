#include "platform/values/foreign.hpp"
#include <charconv>
#include <cstdio>
#include <unicode/unistr.h>
#include <unicode/utf8.h>

namespace {
constexpr decimal largestNumber = 1e15, largestPrice = 1e9;

std::string withoutBlanks(text written)
{
    std::string plain = replaced(replaced(written, "\u00a0", ""), "\u202f", "");
    std::erase_if(plain, [](char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; });
    return plain;
}

bool setWhole(const Field& field, std::optional<decimal> number)
{
    if (!number || *number != std::trunc(*number)) return false;
    const Value before = field.value();
    field.set(std::int64_t(*number));
    if (field.asNumber() == *number) return true;
    field.set(before);
    return false;
}
}

bool isUtf8(text bytes)
{
    const auto* start = reinterpret_cast<const std::uint8_t*>(bytes.data());
    UChar32 character = 0;
    for (std::int64_t at = 0, size = std::ssize(bytes); at < size && character >= 0;) U8_NEXT(start, at, size, character);
    return character >= 0;
}

// A file that says by its first bytes that it is in UTF-16 is believed.
std::string fromUtf8OrWindows1250(text bytes)
{
    constexpr text byteOrderMark = "\xEF\xBB\xBF";
    if (std::string converted; bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xFE\xFF"))
        return icu::UnicodeString(bytes.data(), int32(bytes.size()), "UTF-16").toUTF8String(converted);
    if (bytes.starts_with(byteOrderMark)) bytes.remove_prefix(byteOrderMark.size());
    return isUtf8(bytes) ? std::string(bytes) : fromWindows1250(bytes);
}

// "1.234,56" and "1,234.56" mean the same: of two different signs the first parts thousands.
static std::string withoutThousands(const std::string& number)
{
    constexpr std::size_t digitsOfGroup = 3;
    const auto first = number.find_first_of(".,"), point = number.find_last_of(".,");
    if (first == std::string::npos || number[first] == number[point]) return number;
    std::string plain = number.substr(0, first);
    for (auto at = first; at < point; at += digitsOfGroup + 1) {
        if (number[at] != number[first] || number.find_first_of(".,", at + 1) != at + digitsOfGroup + 1) return number;
        plain += number.substr(at + 1, digitsOfGroup);
    }
    return plain + number.substr(point);
}

std::optional<decimal> foreignNumber(text written)
{
    std::string plain = replaced(withoutThousands(withoutBlanks(written)), ",", ".");
    if (plain.empty()) return 0;
    if (plain.starts_with('+')) plain.erase(0, 1);
    decimal number = 0;
    const auto [end, failure] = std::from_chars(plain.data(), plain.data() + plain.size(), number, std::chars_format::fixed);
    const bool sound = failure == std::errc() && end == plain.data() + plain.size() && std::fabs(number) < largestNumber;
    return sound ? std::optional(number) : std::nullopt;
}

std::optional<decimal> foreignPrice(text written)
{
    const auto price = foreignNumber(written);
    return price && *price >= 0 && *price < largestPrice ? price : std::nullopt;
}

std::optional<date> foreignDate(text written)
{
    constexpr std::size_t digitsOfDate = 8;
    const std::string plain = withoutBlanks(written);
    const bool digits = plain.find_first_not_of("0123456789") == text::npos;
    if (digits && plain.size() < digitsOfDate) {
        const date day = numberOf(plain);
        return day <= dateOf(9999, 12, 31) ? std::optional(day) : std::nullopt;
    }
    int year = 0, month = 0, day = 0, end = 0;
    if (digits) std::sscanf(plain.c_str(), "%4d%2d%2d%n", &year, &month, &day, &end);
    else if (plain.find('.') != text::npos) std::sscanf(plain.c_str(), "%2d.%2d.%4d%n", &day, &month, &year, &end);
    else std::sscanf(plain.c_str(), "%4d-%2d-%2d%n", &year, &month, &day, &end);
    const date found = dateOf(year, month, day);
    return found && end == std::ssize(plain) ? std::optional(found) : std::nullopt;
}

bool setForeign(const Field& field, text written)
{
    auto set = [&](const auto& value) {
        if (value) field.set(toValue(*value));
        return value.has_value();
    };
    switch (field.type().kind) {
    case Kind::Text:
    case Kind::Blob: return set(std::optional(written));
    case Kind::Date: return set(foreignDate(written));
    case Kind::Real:
    case Kind::Decimal: return set(foreignNumber(written));
    default: return setWhole(field, foreignNumber(written));
    }
}
