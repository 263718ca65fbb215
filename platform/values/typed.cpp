#include "platform/values/typed.hpp"
#include <algorithm>
#include <charconv>

namespace {

constexpr text figures = "0123456789";
constexpr std::size_t groupLength = 3;

bool allFigures(text part) { return part.find_first_not_of(figures) == text::npos; }

// Spreadsheets and web pages write blanks and the minus in their own ways.
std::string tidied(text typed, std::initializer_list<text> endings = {})
{
    std::string plain = replaced(replaced(replaced(typed, "\u00A0", " "), "\u202F", " "), "\u2212", "-");
    plain.erase(plain.find_last_not_of(" \t\r\n") + 1);
    plain.erase(0, plain.find_first_not_of(" \t\r\n"));
    for (text ending : endings)
        if (plain.ends_with(ending)) return CLIP(text(plain).substr(0, plain.size() - ending.size()));
    return plain;
}

bool inThousands(text whole, char separator)
{
    const auto groups = split(whole, separator);
    return groups.size() > 1 && !groups[0].empty() && groups[0].size() <= groupLength && groups[0][0] != '0'
           && std::all_of(groups.begin() + 1, groups.end(), [](text group) { return group.size() == groupLength; });
}

// -1 for anything but a few figures.
int wholeNumber(text part)
{
    constexpr std::size_t longest = 4;
    int number = -1;
    if (part.size() <= longest && allFigures(part)) std::from_chars(part.data(), part.data() + part.size(), number);
    return number;
}

date dayOf(text year, text month, text day) { return dateOf(wholeNumber(year), wholeNumber(month), wholeNumber(day)); }

std::string yearEndingIn(int lastFigures)
{
    constexpr int century = 100, yearsAhead = 30;
    const int latest = calendarOf(TODAY()).year + yearsAhead;
    return lastFigures < 0 ? "" : std::to_string(latest - (latest - lastFigures) % century);
}

}

TypedNumber typedNumber(text typed)
{
    std::string whole = replaced(tidied(typed, {"zł", "PLN", "%"}), " ", ""), fraction;
    const bool negative = whole.starts_with('-');
    if (negative || whole.starts_with('+')) whole.erase(0, 1);
    TypedNumber number;
    if (const auto last = whole.find_last_of(",."); last != text::npos) {
        const char mark = whole[last];
        const bool repeated = whole.find(mark) != last;
        const char separator = repeated ? mark : mark == ',' ? '.' : ',';
        number.ambiguous = !repeated && inThousands(whole, '.');
        if (!repeated) {
            fraction = whole.substr(last + 1);
            whole.erase(last);
        }
        if (inThousands(whole, separator)) std::erase(whole, separator);
    }
    if (!allFigures(whole) || !allFigures(fraction) || (whole.empty() && fraction.empty())) return {};
    whole.erase(0, whole.find_first_not_of('0'));
    fraction.erase(fraction.find_last_not_of('0') + 1);
    const std::string plain = "0" + whole + "." + fraction;
    std::from_chars(plain.data(), plain.data() + plain.size(), number.value);
    if (negative && number.value != 0) number.value = -number.value;
    number.readable = true;
    number.digits = int(whole.size() + fraction.size());
    number.places = int(fraction.size());
    return number;
}

date typedDate(text typed)
{
    const std::string plain = tidied(typed, {"r.", "r", "."});
    const text all = plain;
    if (all.size() == 8 && allFigures(all)) {
        const date yearFirst = dayOf(all.substr(0, 4), all.substr(4, 2), all.substr(6));
        return yearFirst ? yearFirst : dayOf(all.substr(4), all.substr(2, 2), all.substr(0, 2));
    }
    const auto at = all.find_first_not_of(figures);
    if (at == text::npos || text("-./, ").find(all[at]) == text::npos) return 0;
    const auto parts = split(all, all[at]);
    if (parts.size() == 3 && parts[0].size() == 4) return dayOf(parts[0], parts[1], parts[2]);
    if (parts.size() == 3 && parts[2].size() == 4) return dayOf(parts[2], parts[1], parts[0]);
    if (all[at] == '-') return 0;  // the screen puts the year first, habit puts it last
    if (parts.size() == 2) return dayOf(std::to_string(calendarOf(TODAY()).year), parts[1], parts[0]);
    return parts.size() == 3 && parts[2].size() == 2 ? dayOf(yearEndingIn(wholeNumber(parts[2])), parts[1], parts[0]) : date();
}

timeOfDay typedTime(text typed)
{
    constexpr int hundredthsInMinute = 6000;
    std::string plain = tidied(typed);
    if (allFigures(plain)) plain.size() > 2 ? plain.insert(plain.size() - 2, ":") : plain.append(":00");
    const auto at = plain.find_first_of(":.,");
    if (at == text::npos || plain.size() != at + 3) return 0;
    const int hours = wholeNumber(text(plain).substr(0, at)), minutes = wholeNumber(text(plain).substr(at + 1));
    return hours < 0 || hours > 23 || minutes < 0 || minutes > 59 ? 0 : (hours * 60 + minutes) * hundredthsInMinute + 1;
}
