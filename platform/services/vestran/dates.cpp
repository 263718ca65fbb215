#include "platform/services/vestran/dates.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/values/fields.hpp"
#include <algorithm>
#include <fmt/format.h>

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

date PODAJOSTATNIDZIENROBOCZY(date day)
{
    for (day -= 1; day > 0; day -= 1)
        if (isWorkingDay(day)) return day;
    return 0;
}

std::string PODAJFILTRODCIECIA(text column)
{
    int32 days = settingNumber("s", "DniOdciecia");
    return days > 0 ? std::string(column) + sqlText(">={}", TODAY() - days) : "";
}

std::string momentOf(double databaseTime)
{
    constexpr int secondsInDay = 24 * 60 * 60;
    std::int64_t seconds = std::llround(databaseTime * secondsInDay), minutes = seconds % secondsInDay / 60;
    return fmt::format("{} {:02}:{:02}", isoDate(dateOf(1900, 1, 1) + seconds / secondsInDay), minutes / 60, minutes % 60);
}
