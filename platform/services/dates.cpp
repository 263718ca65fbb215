#include "platform/services/dates.hpp"
#include "platform/services/settings.hpp"
#include "platform/values/fields.hpp"
#include "platform/values/workingdays.hpp"
#include <algorithm>
#include <fmt/format.h>

date PODAJOSTATNIDZIENROBOCZY(date day) { return lastWorkingDayBefore(day); }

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
