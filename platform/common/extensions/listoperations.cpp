#include "platform/common/extensions/listoperations.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include <algorithm>
#include <optional>

namespace {

std::vector<ref> shownMarks(const Browse& list, const Marks& marks)
{
    std::vector<ref> all;
    if (marks.count() == 0) return all;
    const std::string marked = marks.condition(), id = marked.substr(0, marked.find(' '));  // "A.ID in (…)"
    for (auto [one] : rows<ref>(list.selectOf(id) + " AND " + marked)) all.push_back(one);
    return all;
}

}

ListOperations::ListOperations(WINDOWMANAGER& window, Browse& list, Marks& marks, text listKey, text slotPrefix)
    : Component(window),
      Choose(window, "Operacje", [this] { run(OPERACJE_DODATKOWE(this->listKey)); }, {.icon = "operacje", .key = Key::Ctrl + 'O'}),
      list(list), marks(marks), listKey(listKey), slots(window, slotPrefix, marks.kind)
{
    window.onKey(Key::Ctrl + Key::Shift + Key::F12, [this] { EDYTUJSLOTY(this->listKey, slots.prefix); });
}

void ListOperations::offer(std::vector<BuiltIn> operations)
{
    builtIn = std::move(operations);
    std::vector<BuiltInOperation> offered;
    for (const BuiltIn& operation : builtIn)
        if (!operation.caption.empty()) offered.push_back({operation.code, operation.caption});
    offerOperations(listKey, offered);
}

void ListOperations::open()
{
    if (!SPRAWDZOPERACJEDODATKOWA(listKey)) Choose.hidden = true;
    list.operationKey = [this](int key) {
        const std::string code = available() ? TESTUJKLAWISZOPERACJI(listKey, key) : "";
        if (!code.empty()) run(code);
        return !code.empty();
    };
}

void ListOperations::addTo(POPUPCLASS& popup)
{
    if (!available()) return;
    POPUPADDOPERACJEDODATKOWE(listKey, popup);
    popup.other = [this](text code) { run(code); };
}

const ListOperations::BuiltIn* ListOperations::builtInOf(text code) const
{
    const auto found = std::ranges::find_if(builtIn, [&](const BuiltIn& operation) { return same(operation.code, code); });
    return found == builtIn.end() ? nullptr : &*found;
}

bool ListOperations::mayRun(text code)
{
    const BuiltIn* own = builtInOf(code);
    const ActsOn rows = own ? own->command.rows : ActsOn::marked;
    if (rows == ActsOn::marked && !marks.meant()) return false;
    return (!rowTakesAny || rowTakesAny(rows)) && !permits(owner, code) && !applies(owner);
}

// What the operation has taken out of the list is done with; the rest stays marked for the next one.
void ListOperations::dropGone(const std::vector<ref>& shownBefore)
{
    const std::vector<ref> shown = shownMarks(list, marks);
    if (shown.size() == shownBefore.size()) return;
    for (ref one : shownBefore)
        if (!std::ranges::count(shown, one)) ODZNACZSQL(marks.kind, one);
    marks.refresh();
}

void ListOperations::run(text code)
{
    owner.select(list);
    if (code.empty() || !available() || (!list.empty() && !list.stillThere()) || !mayRun(code)) return;
    const std::vector<ref> shownBefore = shownMarks(list, marks);
    const bool ended = runBetweenSlots(code);
    if (ILEZAZNACZONYCH(marks.kind) != marks.count()) marks.refresh();  // what is done may have lost its mark
    dropGone(shownBefore);
    if (!ended) return;
    if (KASOWACZAZNACZENIEPOOPERACJIDODATKOWEJ(listKey, code)) marks.clear();
    if (ODSWIEZYCLISTEPOOPERACJIDODATKOWEJ(listKey, code)) marks.refresh();
    finished(owner);
}

bool ListOperations::runBetweenSlots(text code)
{
    ref record = list.id();
    const BuiltIn* found = builtInOf(code);
    if (found && found->command.asked && !found->command.asked()) return false;  // before any slot
    if (!runSlot(code, "Przed", record)) {
        list.reload();  // the slot may have changed rows before it refused
        return false;
    }
    if (found ? !perform(*found) : !runOwn(code, record)) return false;
    if (!found || found->slotAfter) runSlot(code, "Po", record);
    return true;
}

// One that is stopped among its rows has no end for a slot to follow, and the marks of the rest stay.
bool ListOperations::runOwn(text code, ref record)
{
    std::optional<PleaseWait> wait;
    const auto goesOn = [&](std::int64_t done, std::int64_t all) {
        if (all > 1 && !wait) wait.emplace("Operacja dodatkowa", "Proszę czekać. Trwa wykonywanie operacji ...", true);
        return !wait || wait->step(done, all);
    };
    const bool whole = WYKONAJOPERACJEZEWNETRZNA(listKey, code, record, marks.kind, parentId(), goesOn);
    wait.reset();
    if (whole) return true;
    marks.refresh();
    MSG_OSTRZEZENIE("Operacja została przerwana. Zaznaczone pozostały wiersze, dla których jej nie wykonano.");
    return false;
}

bool ListOperations::perform(const BuiltIn& operation)
{
    if (marks.count() > 0 || operation.withoutMarks.warning.empty()) return operation.command.run(owner) == goOn;
    MSG_OSTRZEZENIE(operation.withoutMarks.warning);
    return !operation.withoutMarks.ends;
}

bool ListOperations::runSlot(text code, text phase, ref record)
{
    std::string slot = CLIP(SLOTY_PODAJKODGNIAZDAOPERACJIDODATKOWEJ(slots.prefix, listKey, code, phase));
    return slot.empty() || (runsSlot ? runsSlot(slot, record) : slots.runSlot(slot, record, parentId()));
}
