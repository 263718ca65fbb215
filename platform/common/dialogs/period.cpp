#include "platform/common/dialogs/period.hpp"
#include <utility>

namespace {

enum Preset { unchosen, full, thisDay, lastWeek, thisMonth, thisYear, other, january };
constexpr int december = 12, week = 7;

std::string presets(Period::Days days)
{
    const std::string recent = "bieżący dzień|ostatni tydzień|bieżący miesiąc|bieżący rok";
    return "pełny zakres|" + (days == Period::Days::Fixed ? "dowolny zakres|" + recent : recent + "|inny")
           + "|styczeń|luty|marzec|kwiecień|maj|czerwiec|lipiec|sierpień|wrzesień|październik|listopad|grudzień";
}

std::pair<date, date> months(int year, int first, int last)
{
    return {dateOf(year, first, 1), (last == december ? dateOf(year + 1, 1, 1) : dateOf(year, last + 1, 1)) - 1};
}

}

std::pair<date, date> Period::daysOf(int preset, date from, date to, date today)
{
    const Calendar now = calendarOf(today);
    switch (preset) {
    case full: return {0, 0};
    case thisDay: return {today, today};
    case lastWeek: return {today - week, today};
    case thisMonth: return months(now.year, now.month, now.month);
    case thisYear: return months(now.year, 1, december);
    case other: return from == 0 && to == 0 ? std::pair(today, today) : std::pair(from, to);
    default: return months(now.year, preset - january + 1, preset - january + 1);
    }
}

void Period::renew(text name, date& from, date& to)
{
    const std::vector<std::string> names = split(presets(Days::Open), '|');
    const int preset = int(std::ranges::find(names, CLIP(name)) - names.begin()) + 1;
    const bool usual = preset != full && preset != other && preset <= std::ssize(names);
    if (!usual || daysOf(preset, from, to, to) != std::pair(from, to)) return;
    auto present = daysOf(preset, from, to);
    if (const date today = TODAY(); present.first > today)  // in January "grudzień" is the one that has just passed
        present = daysOf(preset, from, to, dateOf(calendarOf(today).year - 1, 1, 1));
    if (present.first > from) std::tie(from, to) = present;
}

// "bieżący miesiąc" is the month in which the filter is used, not the one in which it was chosen or saved.
void Period::renewAll(const Record& criteria)
{
    static constexpr text periods[][3] = {{"ZAKRESOKRES", "ZAKRESDATAOD", "ZAKRESDATADO"},
                                          {"DHZAKRESOKRES", "DHZAKRESDATAOD", "DHZAKRESDATADO"},
                                          {"WPLYWOKRES", "WPLYWDATAOD", "WPLYWDATADO"},
                                          {"DATAVATOKRES", "DATAVATOD", "DATAVATDO"},
                                          {"DATAVATOKRES", "DATA_VAT_OD", "DATA_VAT_DO"},
                                          {"DATA_OTRZYMANIA_OKRES", "DATA_OTRZYMANIA_OD", "DATA_OTRZYMANIA_DO"},
                                          {"OKRES_TERMINU", "TERMIN_WAZNOSCI1", "TERMIN_WAZNOSCI2"}};
    for (auto [name, first, last] : periods) {
        const Field period = criteria.field(name), from = criteria.field(first), to = criteria.field(last);
        if (!period || !from || !to) continue;
        date start = fromValue<date>(from.value()), end = fromValue<date>(to.value());
        renew(period.asText(), start, end);
        from.set(toValue(start));
        to.set(toValue(end));
    }
}

Period::Period(FilterFrame& filter, text title, text fromCaption, Field name, date& from, date& to, Days days)
    : Component(filter.window), Frame(owner, title), Name(owner, "Okres", name, presets(days), {.accepted = [this] { choose(); }}),
      From(owner, fromCaption, from, {.accepted = [this] { takeDay(From.Value); }}),
      To(owner, "do", to, {.accepted = [this] { takeDay(To.Value); }}), filter(filter), from(from), to(to), days(days)
{
    Name.tip = std::string(title) + ": okres";
    From.Value.tip = std::string(title) + ": od";
    To.Value.tip = std::string(title) + ": do";
}

int Period::preset() const
{
    const int place = Name.choice();
    if (days == Days::Open || place <= full || place >= january) return place;
    return place == full + 1 ? other : place - 1;
}

void Period::prepare()
{
    if (std::exchange(version, filter.version()) == filter.version()) return;
    if (CLIP(Name.variable.asText()).empty()) Name.choose(full);
    From.Value.disabled = To.Value.disabled = opensEditable ? preset() == full : preset() != other;
}

void Period::choose()
{
    std::tie(from, to) = daysOf(preset(), from, to);
    From.Value.disabled = To.Value.disabled = days == Days::Open ? preset() == full : preset() != other;
}

void Period::clear()
{
    Name.choose(full);
    choose();
}

void Period::takeDay(const Entry& day)
{
    if (keepsOrder && from > to) (&day == &From.Value ? to : from) = &day == &From.Value ? from : to;
    // "bieżący dzień" with another day in it would move to the present one.
    date first = from, last = to;
    renew(Name.variable.asText(), first, last);
    const bool misnamed = std::pair(first, last) != std::pair(from, to);
    if ((followsDays || misnamed) && day.variable.value() != day.previous()) Name.choose(other);
}
