#include "platform/values/numbers.hpp"
#include <chrono>
#include <cstdio>

namespace {
constexpr long double powers[] = {1, 1e1L, 1e2L, 1e3L, 1e4L, 1e5L, 1e6L, 1e7L, 1e8L, 1e9L, 1e10L};
constexpr double quickPowers[] = {1, 1e1, 1e2, 1e3, 1e4, 1e5, 1e6, 1e7, 1e8, 1e9, 1e10};
constexpr int epoch1970 = 61730;  // 1 January 1970 as a day number
date chosenToday;

std::tm localNow(long& nanoseconds)
{
    timespec now{};
    clock_gettime(CLOCK_REALTIME, &now);
    std::tm local{};
    localtime_r(&now.tv_sec, &local);
    nanoseconds = now.tv_nsec;
    return local;
}
}

decimal toPlaces(decimal value, int places)
{
    // Most values lie far from a half, and need none of the care below.
    if (const double rough = value * quickPowers[places]; std::fabs(rough) < 1e12) {
        const auto nearest = static_cast<double>(static_cast<std::int64_t>(rough + std::copysign(0.5, rough)));
        if (std::fabs(rough - nearest) < 0.49) return nearest / quickPowers[places];
    }
    if (!std::isfinite(value)) return 0;
    const long double power = powers[places];
    // Lifts what lies a hair under a half because doubles could not hold it, nor the few amounts that it is the product of.
    long double exact = value * power, hair = std::fmin(std::fabs(exact) * 1e-15L, 0.05L);
    long double scaled = std::roundl(exact + std::copysign(hair, exact));
    return static_cast<double>(scaled / power) + 0.0;
}

decimal ROUND(decimal value, decimal unit)
{
    if (unit <= 0) return value;
    for (int places = 0; places <= 10; ++places)
        if (std::fabs(unit * quickPowers[places] - 1) < 1e-9) return toPlaces(value, places);
    return toPlaces(value / unit, 0) * unit;
}

date dateOf(int year, int month, int day)
{
    if (year < 1801 || year > 9999 || month < 1 || month > 12 || day < 1 || day > 31) return 0;  // the calendar's own types wrap round
    std::chrono::year_month_day when{std::chrono::year(year), std::chrono::month(unsigned(month)), std::chrono::day(unsigned(day))};
    if (!when.ok()) return 0;
    return std::chrono::sys_days(when).time_since_epoch().count() + epoch1970;
}

Calendar calendarOf(date d)
{
    std::chrono::year_month_day when{std::chrono::sys_days(std::chrono::days(int32(d) - epoch1970))};
    return {int(when.year()), int(unsigned(when.month())), int(unsigned(when.day()))};
}

std::string isoDate(date d)
{
    if (d <= 0) return {};
    auto [year, month, day] = calendarOf(d);
    char shown[32];
    std::snprintf(shown, sizeof shown, "%04d-%02d-%02d", year, month, day);
    return shown;
}

date TODAY()
{
    if (chosenToday > 0) return chosenToday;
    long unused;
    std::tm now = localNow(unused);
    return dateOf(now.tm_year + 1900, now.tm_mon + 1, now.tm_mday);
}

timeOfDay CLOCK()
{
    long nanoseconds;
    std::tm now = localNow(nanoseconds);
    return ((now.tm_hour * 60 + now.tm_min) * 60 + now.tm_sec) * 100 + nanoseconds / 10'000'000 + 1;
}

void setToday(date d) { chosenToday = d; }
