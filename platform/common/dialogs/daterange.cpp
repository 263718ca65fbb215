#include "platform/common/dialogs/daterange.hpp"
#include "platform/services/dates.hpp"
#include <map>
#include <set>
#include <utility>

namespace {

constexpr byte fullRange = 1, forAllLists = 1;
constexpr int rangeStatusZone = 5;

std::map<const DateRangeFilter*, int> threadsOfOpen;

}

DateRangeFilter::DateRangeFilter(WINDOWMANAGER& window, Browse& list, text column)
    : Component(window), FILTRCZASU(window, "", [this] { take(PYTAJOZAKRESDAT(forAllLists)); },
                                    {.icon = "filtrdaty", .key = Key::F9, .skipped = true, .tip = "F9 Filtr zakresu dat."}),
      FILTRDROPD(window, "", [this] { take(PYTAJOZAKRES3DAT()); }, {.icon = "rozwin2", .skipped = true, .tip = "Wariantowy filtr dat."}),
      list(list), column(column)
{}

DateRange DateRange::chosen() { return {GLO::ZAKRESPOS, GLO::DATA_OD, GLO::DATA_DO}; }

// Whoever chose the range, and whatever stood over the list meanwhile. After midnight the lists go on with the new day.
void DateRangeFilter::prepare()
{
    if (!day) return;
    const bool newDay = std::exchange(day, TODAY()) != TODAY();
    if (std::exchange(followed, DateRange::chosen()) == DateRange::chosen() && !newDay) return;
    owner.post({this, &DateRangeFilter::follow});
    if (newDay) post(Event::Reload, THREAD());
}

void DateRangeFilter::follow()
{
    day = TODAY();
    renewDateRanges();
    followed = DateRange::chosen();
    if (column.empty()) return list.reload();
    const bool narrowed = GLO::ZAKRESPOS > fullRange;
    const ref highlighted = narrowed && owner.isOpen() ? list.id() : ref();
    list.setFilter(narrowed     ? column + sqlText(" between {} and {}", GLO::DATA_OD, GLO::DATA_DO)
                   : cutsOffOld ? PODAJFILTRODCIECIA(column)
                                : "",
                   "dates");
    FILTRCZASU.on = narrowed;
    FILTRCZASU.icon = narrowed ? "filtrdatyyes" : "filtrdaty";
    if (highlighted && !list.locate(highlighted)) list.first();  // from outside the range the way to it may lead over years
}

void DateRangeFilter::clear()
{
    GLO::ZAKRESPOS = fullRange;
    GLO::DATA_OD = GLO::DATA_DO = 0;
    GLO::ZAKRES = "pełny zakres";
    GLO::ZAKRESOPIS = GLO::ZAKRES;
    take(true);
}

void DateRangeFilter::take(bool chosen)
{
    owner.select(list);
    if (!chosen) return;
    hostStatus(rangeStatusZone, GLO::ZAKRES);
    follow();
    tellAll();
}

void DateRangeFilter::open()
{
    threadsOfOpen[this] = THREAD();
    follow();
}

void DateRangeFilter::close() { threadsOfOpen.erase(this); }

void DateRangeFilter::tellAll()
{
    std::set<int> told;
    for (auto [filter, thread] : threadsOfOpen)
        if (thread != THREAD() && told.insert(thread).second) post(Event::none, thread);
}
