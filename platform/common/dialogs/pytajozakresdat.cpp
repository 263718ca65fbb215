#include "platform/common/dialogs/daterange.hpp"
#include "platform/common/dialogs/dialogs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/settings.hpp"
#include <deque>
#include <fmt/format.h>

namespace {

enum Period : byte { Everything = 1, Today, Yesterday, Week, Month, LastMonth, Year, LastYear, Own };
constexpr text periodNames[] = {"",
                                "pełny zakres",
                                "dzisiaj",
                                "wczoraj",
                                "bieżący tydzień",
                                "bieżący miesiąc",
                                "poprzedni miesiąc",
                                "bieżący rok",
                                "poprzedni rok",
                                "własny zakres"};
constexpr text parameters = "PytajOZakresDat";
constexpr int rangesKept = 3;

date firstOfMonth(date today, int monthsFromNow)
{
    Calendar now = calendarOf(today);
    int months = now.year * 12 + now.month - 1 + monthsFromNow;
    return dateOf(months / 12, months % 12 + 1, 1);
}

DateRange rangeOf(byte period, date today = TODAY())
{
    date monday = today - (today + 6) % 7;
    int year = calendarOf(today).year;
    switch (period) {
    case Today: return {period, today, today};
    case Yesterday: return {period, today - 1, today - 1};
    case Week: return {period, monday, monday + 6};
    case Month: return {period, firstOfMonth(today, 0), firstOfMonth(today, 1) - 1};
    case LastMonth: return {period, firstOfMonth(today, -1), firstOfMonth(today, 0) - 1};
    case Year: return {period, dateOf(year, 1, 1), dateOf(year, 12, 31)};
    case LastYear: return {period, dateOf(year - 1, 1, 1), dateOf(year - 1, 12, 31)};
    default: return {};
    }
}

std::string descriptionOf(const DateRange& range)
{
    if (range.period == Everything) return std::string(periodNames[Everything]);
    return fmt::format("od {} do {}", isoDate(range.from), isoDate(range.to));
}

std::string nameOf(const DateRange& range)  // fits GLO::ZAKRES
{
    if (range.period != Own) return std::string(periodNames[range.period]);
    return isoDate(range.from).substr(2) + " – " + isoDate(range.to).substr(2);
}

std::vector<DateRange> lastRanges()
{
    std::vector<DateRange> ranges;
    for (int i = 0; i < rangesKept; ++i)
        if (int32 from = windowNumber(parameters, fmt::format("od{}", i)); from > 0)
            ranges.push_back({Own, from, windowNumber(parameters, fmt::format("do{}", i), from)});
    return ranges;
}

void keep(const DateRange& range)
{
    std::vector<DateRange> ranges = lastRanges();
    std::erase(ranges, range);
    ranges.insert(ranges.begin(), range);
    for (int i = 0; i < std::min<int>(rangesKept, ranges.size()); ++i) {
        ZAPISZPARAMETROKNA(parameters, fmt::format("od{}", i), int32(ranges[i].from));
        ZAPISZPARAMETROKNA(parameters, fmt::format("do{}", i), int32(ranges[i].to));
    }
}

date chosenOn, chosenOnLocally;

void use(const DateRange& range, bool global)
{
    if (range.period == Own) keep(range);
    (global ? chosenOn : chosenOnLocally) = TODAY();
    (global ? GLO::ZAKRESPOS : GLO::ZAKRESPOS_LOC) = range.period;
    (global ? GLO::DATA_OD : GLO::DATA_OD_LOC) = range.from;
    (global ? GLO::DATA_DO : GLO::DATA_DO_LOC) = range.to;
    (global ? GLO::ZAKRES : GLO::ZAKRES_LOC) = nameOf(range);
    if (global) GLO::ZAKRESOPIS = descriptionOf(range);
}

class ZakresDat final : public WINDOWMANAGER {
public:
    explicit ZakresDat(DateRange& range) : WINDOWMANAGER("PytajOZakresDat", "Zakres dat"), range(range)
    {
        Node choices = column();
        for (byte period = Everything; period <= Own; ++period) {
            Radio& radio =
                periods.emplace_back(*this, periodNames[period], range.period, period, Setup{.accepted = &ZakresDat::takePeriod});
            choices.parts.push_back(radio);
            if (period == range.period) FirstField = &radio;
        }
        layout(column(row(group("Okres", choices), group("Daty", form(From, To), stretch())), Buttons));
    }
private:
    void takePeriod()
    {
        if (range.period != Own) range = rangeOf(range.period);
    }

    void takeDate()
    {
        if (range != rangeOf(range.period)) range.period = Own;
    }

    byte check()
    {
        if (range.period != Own) return goOn;
        if (range.from <= 0) return refuse("Podaj datę początkową!", From.Value);
        if (range.to <= 0) range.to = std::max(range.from, TODAY());
        return range.from <= range.to ? goOn : refuse("Data końcowa nie może być wcześniejsza niż początkowa!", To.Value);
    }

    DateRange& range;
    std::deque<Radio> periods;
    DateEntry From{*this, "&Od dnia", range.from, {.accepted = &ZakresDat::takeDate}};
    DateEntry To{*this, "&Do dnia", range.to, {.accepted = &ZakresDat::takeDate}};
    FormButtons Buttons{*this, &ZakresDat::check, "&Zastosuj"};
};

}

byte PYTAJOZAKRESDAT(byte global)
{
    DateRange range = global ? DateRange::chosen() : DateRange{GLO::ZAKRESPOS_LOC, GLO::DATA_OD_LOC, GLO::DATA_DO_LOC};
    if (range.period <= Everything) range = {};
    else if (range != rangeOf(range.period)) range.period = Own;
    GLOBALREQUEST = 0;
    if (ZakresDat{range}.Run() != completed) return 0;
    use(range, global);
    return 1;
}

bool PYTAJOZAKRES3DAT()
{
    std::vector<DateRange> ranges = lastRanges();
    for (byte period = Everything; period < Own; ++period) ranges.push_back(rangeOf(period));
    std::vector<std::string> items;
    for (const DateRange& range : ranges) items.push_back(range.period == Own ? descriptionOf(range) : nameOf(range));
    items.push_back("inny zakres…");
    auto present = std::ranges::find(ranges, DateRange::chosen());
    int chosen = askMenu(items, present == ranges.end() ? 0 : int(present - ranges.begin()) + 1);
    if (chosen > std::ssize(ranges)) return PYTAJOZAKRESDAT(1);
    if (chosen > 0) use(ranges[chosen - 1], true);
    return chosen > 0;
}

void renewDateRanges()
{
    for (bool global : {true, false}) {
        const DateRange present = global ? DateRange::chosen() : DateRange{GLO::ZAKRESPOS_LOC, GLO::DATA_OD_LOC, GLO::DATA_DO_LOC};
        const date chosen = global ? chosenOn : chosenOnLocally;
        if (chosen != TODAY() && present.period > Everything && present.period < Own && present == rangeOf(present.period, chosen))
            use(rangeOf(present.period), global);
    }
}
