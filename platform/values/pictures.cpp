#include "platform/values/pictures.hpp"
#include "platform/values/typed.hpp"
#include <fmt/format.h>
#include <limits>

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

char kindOf(text picture, const Type& type)
{
    char kind = kindOf(picture);
    return kind ? kind : kindOf(defaultPicture(type));
}

// Whole numbers are kept in variables of one, two, four or eight bytes.
bool holds(const Type& type, double number)
{
    if (type.kind != Kind::Integer) return true;
    std::int64_t place = 0;
    type.set(&place, std::int64_t(number));
    return numberOf(type.get(&place)) == number;
}

std::string numberFault(text typed, const NumberPicture& picture, const Type& type)
{
    const TypedNumber number = typedNumber(typed);
    const int places = type.kind == Kind::Integer ? 0 : type.kind == Kind::Decimal ? std::min(picture.places, type.places) : picture.places;
    if (!number.readable) return fmt::format("Nieprawidłowa liczba: {}", typed);
    if (number.ambiguous) return fmt::format("Niejednoznaczna liczba: {}\nUłamek oddziel przecinkiem, a tysiące wpisz bez kropki.", typed);
    if (number.value < 0 && !picture.negative)
        return fmt::format("Nieprawidłowa liczba: {}\nW tym polu liczba nie może być ujemna.", typed);
    if (number.places > 0 && places == 0) return fmt::format("Nieprawidłowa liczba: {}\nW tym polu liczba musi być całkowita.", typed);
    if (number.places > places) return fmt::format("Nieprawidłowa liczba: {}\nDozwolona liczba miejsc po przecinku: {}.", typed, places);
    if (number.digits > std::numeric_limits<double>::digits10 || !holds(type, number.value))
        return fmt::format("Nieprawidłowa liczba: {}\nTa liczba nie mieści się w tym polu.", typed);
    return {};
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

std::string faultOf(text typed, text picture, const Type& type)
{
    if (typed.find_first_not_of(' ') == text::npos) return {};
    switch (kindOf(picture, type)) {
    case 'd': return typedDate(typed) ? "" : fmt::format("Nieprawidłowa data: {}\nWpisz ją jako RRRR-MM-DD albo DD.MM.RRRR.", typed);
    case 't': return typedTime(typed) ? "" : fmt::format("Nieprawidłowa godzina: {}\nWpisz ją jako GG:MM.", typed);
    case 'n': return numberFault(typed, numberPicture(picture.empty() ? defaultPicture(type) : picture), type);
    default: return {};
    }
}

Value parse(text typed, text picture, const Type& type)
{
    char kind = kindOf(picture, type);
    if (kind == 'd') return toValue(typedDate(typed));
    if (kind == 't') return toValue(typedTime(typed));
    if (type.kind != Kind::Text) return typedNumber(typed).value;
    if (kind == 'n') return textOf(typedNumber(typed).value);
    return CLIP(kind == 'k' ? formatMask(typed, picture) : typed);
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
