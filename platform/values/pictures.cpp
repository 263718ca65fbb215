#include "platform/values/pictures.hpp"
#include <fmt/format.h>

namespace {

struct NumberPicture {
    bool negative = false, zeros = false, grouped = false, blank = false;
    int width = 0, places = 0;
};

char kindOf(text picture)
{
    if (picture.starts_with('@')) picture.remove_prefix(1);
    return picture.empty() ? 0 : char(picture[0] | 32);
}

text body(text picture)
{
    if (picture.starts_with('@')) picture.remove_prefix(1);
    if (!picture.empty()) picture.remove_prefix(1);
    if (picture.ends_with('@')) picture.remove_suffix(1);
    return picture;
}

// Stays at a number too large for any picture, day or hour.
int withDigit(int number, char digit) { return std::min(number * 10 + digit - '0', 99'999'999); }

int readNumber(text& rest)
{
    int n = 0;
    for (; !rest.empty() && rest[0] >= '0' && rest[0] <= '9'; rest.remove_prefix(1)) n = withDigit(n, rest[0]);
    return n;
}

NumberPicture numberPicture(text picture)
{
    text rest = body(picture);
    NumberPicture p;
    if (rest.starts_with('-')) p.negative = true, rest.remove_prefix(1);
    if (rest.starts_with('0')) p.zeros = true;
    p.width = readNumber(rest);
    if (rest.starts_with('_')) p.grouped = true, rest.remove_prefix(1);
    if (rest.starts_with('`') || rest.starts_with('.')) rest.remove_prefix(1), p.places = readNumber(rest);
    p.blank = rest.ends_with('b') || rest.ends_with('B');
    return p;
}

std::string formatNumber(double value, const NumberPicture& p)
{
    std::string digits = fmt::format("{:.{}f}", toPlaces(std::fabs(value), p.places), p.places);
    auto point = digits.find('.');
    std::string whole = digits.substr(0, point);
    if (p.zeros && int(whole.size()) < p.width) whole.insert(0, p.width - whole.size(), '0');
    if (p.grouped)
        for (int at = int(whole.size()) - 3; at > 0; at -= 3) whole.insert(at, " ");
    std::string shown = point == std::string::npos ? whole : whole + "," + digits.substr(point + 1);
    bool nothing = shown.find_first_of("123456789") == std::string::npos;
    if (nothing && p.blank) return "";
    return value < 0 && !nothing ? "-" + shown : shown;
}

struct Mask {
    text pattern;
    bool blankWhenEmpty;
};

Mask maskOf(text picture)
{
    text rest = body(picture);
    bool blank = false;
    if (rest.size() > 1 && (rest.back() | 32) == 'b' && (rest[rest.size() - 2] | 32) == 'k') blank = true, rest.remove_suffix(1);
    if (!rest.empty() && (rest.back() | 32) == 'k') rest.remove_suffix(1);
    return {rest, blank};
}

std::string formatMask(text value, text picture)
{
    auto [pattern, blank] = maskOf(picture);
    if (pattern.empty() || (value.empty() && blank)) return std::string(value);
    std::string shown;
    for (char c : pattern) {
        bool open = c == '#' || c == '?';
        if (!open) {
            if (value.starts_with(c)) value.remove_prefix(1);
            shown += c;
        } else if (!value.empty()) {
            std::string character = cut(value, 1);
            value.remove_prefix(character.size());
            shown += character;
        } else break;
    }
    return shown.append(value);
}

date parseDate(text typed)
{
    int parts[3] = {0, 0, 0}, digits[3] = {0, 0, 0}, n = 0;
    for (char c : typed) {
        if (c >= '0' && c <= '9') parts[n] = withDigit(parts[n], c), ++digits[n];
        else if (digits[n] && n < 2) ++n;
    }
    if (!digits[0]) return 0;
    if (!digits[1] && digits[0] == 8) return dateOf(parts[0] / 10000, parts[0] / 100 % 100, parts[0] % 100);
    if (!digits[1]) return 0;
    Calendar today = calendarOf(TODAY());
    if (digits[0] == 4) return dateOf(parts[0], parts[1], digits[2] ? parts[2] : 1);
    int year = !digits[2] ? today.year : parts[2] < 100 ? 2000 + parts[2] : parts[2];
    return dateOf(year, parts[1], parts[0]);
}

timeOfDay parseTime(text typed)
{
    int hours = readNumber(typed);
    if (!typed.empty()) typed.remove_prefix(1);
    int minutes = readNumber(typed);
    return hours > 23 || minutes > 59 ? 0 : (hours * 60 + minutes) * 6000 + 1;
}

}

std::string format(const Value& value, text picture)
{
    switch (kindOf(picture)) {
    case 'n':
        if (numberOf(value) == 0 && body(picture).ends_with('b')) return "";
        return formatNumber(numberOf(value), numberPicture(picture));
    case 'd': return isoDate(date(numberOf(value)));
    case 't': {
        int minutes = (int(numberOf(value)) - 1) / 6000;
        return numberOf(value) <= 0 ? "" : fmt::format("{:02}:{:02}", minutes / 60, minutes % 60);
    }
    case 's': {
        text rest = body(picture);
        int length = readNumber(rest);
        return length ? cut(textOf(value), length) : textOf(value);
    }
    case 'k': return formatMask(textOf(value), picture);
    default: return textOf(value);
    }
}

Value parse(text typed, text picture, const Type& type)
{
    char kind = kindOf(picture);
    if (kind == 'd' || (!kind && type.kind == Kind::Date)) return toValue(parseDate(typed));
    if (kind == 't' || (!kind && type.kind == Kind::Time)) return toValue(parseTime(typed));
    if (kind == 'n') {
        decimal number = toPlaces(numberOf(std::string(typed)), numberPicture(picture).places);
        if (type.kind == Kind::Text) return textOf(number);
        return number;
    }
    if (type.kind == Kind::Text) return CLIP(kind == 'k' ? formatMask(typed, picture) : typed);
    return numberOf(std::string(typed));
}

text defaultPicture(const Type& type)
{
    switch (type.kind) {
    case Kind::Date: return "d17";
    case Kind::Time: return "t7";
    case Kind::Integer:
    case Kind::Ref: return "n-14";
    case Kind::Real: return "n-16_`4";
    case Kind::Decimal: return type.places <= 2 ? "n-14_`2" : "n-14_`4";
    default: return "";
    }
}

bool fitsPicture(text typed, text picture)
{
    char kind = kindOf(picture);
    if (kind == 'd' || kind == 't') return typed.find_first_not_of("0123456789-./: ") == text::npos && typed.size() <= 10;
    if (kind == 's') {
        text rest = body(picture);
        int length = readNumber(rest);
        return !length || lengthOf(typed) <= std::size_t(length);
    }
    if (kind != 'n') return true;
    auto p = numberPicture(picture);
    text digits = typed;
    if (digits.starts_with('-')) {
        if (!p.negative) return false;
        digits.remove_prefix(1);
    }
    auto point = digits.find_first_of(",.");
    if (point != text::npos && (!p.places || digits.substr(point + 1).find_first_not_of("0123456789") != text::npos)) return false;
    return digits.substr(0, point).find_first_not_of("0123456789 ") == text::npos
           && (point == text::npos || digits.size() - point - 1 <= std::size_t(p.places));
}

std::size_t widthOf(text picture)
{
    text rest = body(picture);
    switch (kindOf(picture)) {
    case 'd': return 10;
    case 't': return 5;
    case 'n': return std::size_t(numberPicture(picture).width);
    case 's': return std::size_t(readNumber(rest));
    case 'k': return maskOf(picture).pattern.size();
    default: return 0;
    }
}
