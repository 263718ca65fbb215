#include "platform/values/workingdays.hpp"
#include <algorithm>

namespace {

// The anonymous Gregorian computus.
date easterOf(int year)
{
    int cycle = year % 19, century = year / 100, rest = year % 100;
    int moon = (19 * cycle + century - century / 4 - (century - (century + 8) / 25 + 1) / 3 + 15) % 30;
    int sunday = (32 + 2 * (century % 4) + 2 * (rest / 4) - moon - rest % 4) % 7;
    int offset = moon + sunday - 7 * ((cycle + 11 * moon + 22 * sunday) / 451) + 114;
    return dateOf(year, offset / 31, offset % 31 + 1);
}

bool isWorkingDay(date day)
{
    constexpr int sunday = 0, saturday = 6, easterMonday = 1, corpusChristi = 60;
    constexpr struct {
        int month, day, since;
    } holidays[] = {{1, 1}, {1, 6, 2011}, {5, 1}, {5, 3}, {8, 15}, {11, 1}, {11, 11}, {12, 24, 2025}, {12, 25}, {12, 26}};
    if (day % 7 == sunday || day % 7 == saturday) return false;
    Calendar when = calendarOf(day);
    int afterEaster = day - easterOf(when.year);
    if (afterEaster == easterMonday || afterEaster == corpusChristi) return false;
    auto falls = [&](auto free) { return free.month == when.month && free.day == when.day && free.since <= when.year; };
    return std::ranges::none_of(holidays, falls);
}

}

date lastWorkingDayBefore(date day)
{
    for (day -= 1; day > 0; day -= 1)
        if (isWorkingDay(day)) return day;
    return 0;
}
