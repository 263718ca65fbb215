// Ids, decimals and dates.
#pragma once
#include <cmath>
#include <concepts>
#include <cstdint>
#include <string>

using byte = std::uint8_t;
using int16 = std::int16_t;
using int32 = std::int32_t;
using real = double;
using decimal = double;  // between the steps of a computation; Decimal<places> stores it

template <class T> concept Number = std::is_arithmetic_v<T>;

// A row's id; 0 = none, which the database keeps as NULL.
class ref {
public:
    constexpr ref() = default;
    constexpr ref(Number auto n) : id(static_cast<std::int64_t>(n)) {}
    constexpr operator std::int64_t() const { return id; }
private:
    std::int64_t id = 0;
};

// `value` to a multiple of `unit` (0.01, 1 …), a half away from zero. What a decimal means counts, not
// what a double makes of it: 1.005 gives 1.01.
decimal ROUND(decimal value, decimal unit);
decimal toPlaces(decimal value, int places);

template <int P> class Decimal {
public:
    static constexpr int places = P;
    constexpr Decimal() = default;
    Decimal(Number auto v) : value(toPlaces(static_cast<double>(v), P)) {}
    constexpr operator double() const { return value; }
    Decimal& operator+=(double v) { return *this = value + v; }
    Decimal& operator-=(double v) { return *this = value - v; }
    Decimal& operator*=(double v) { return *this = value * v; }
private:
    double value = 0;
};

// A day: days since 28 December 1800, 0 = none.
class date {
public:
    constexpr date() = default;
    constexpr date(Number auto n) : day(static_cast<int32>(n)) {}
    constexpr operator int32() const { return day; }
    date& operator+=(int32 days)
    {
        day += days;
        return *this;
    }
    date& operator-=(int32 days)
    {
        day -= days;
        return *this;
    }
    date& operator++()
    {
        ++day;
        return *this;
    }
private:
    int32 day = 0;
};
// Hundredths of a second since midnight + 1, 0 = none.
class timeOfDay {
public:
    constexpr timeOfDay() = default;
    constexpr timeOfDay(Number auto n) : hundredths(static_cast<int32>(n)) {}
    constexpr operator int32() const { return hundredths; }
private:
    int32 hundredths = 0;
};

struct Calendar {
    int year, month, day;
};
date dateOf(int year, int month, int day);  // 0 for a day that does not exist
Calendar calendarOf(date);
std::string isoDate(date);  // 2014-12-31, empty for none
date TODAY();
timeOfDay CLOCK();
void setToday(date);  // tests: 0 = the real day again
