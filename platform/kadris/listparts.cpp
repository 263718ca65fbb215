// What stands around a list: its buttons, sort choice and marks.
#include "platform/kadris/browse.hpp"
#include "platform/services/command.hpp"
#include "platform/services/conditions.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include <fmt/format.h>
#include <memory>
#include <utility>

// --- ListButtons

ListButtons::ListButtons(WINDOWMANAGER& window, Browse& browse)
    : Component(window), Insert(window, command::add, [&browse] { browse.Ask(insertRecord); }, {.hidden = !browse.form}),
      Change(window, command::change, [&browse] { browse.Ask(changeRecord); }, {.hidden = !browse.form}),
      Delete(window, command::remove, [&browse] { browse.Ask(deleteRecord); }, {.hidden = !browse.form}),
      View(window, command::view, [&browse] { browse.Ask(viewRecord); }, {.hidden = true}),
      Select(window, command::choose,
             [&browse] {
                 if (browse.findsOrBeeps()) browse.pick();
             },
             {.hidden = window.Request != selectRecord}),
      Close(window, command::close, &WINDOWMANAGER::closes), list(browse)
{
    browse.buttons = this;
    Select.standard = true;
    for (Button* button : {&Select, &Insert, &Change, &Delete, &View}) browse.Popup.add(*button);
    browse.Popup.separator();
}

void ListButtons::needRows(std::initializer_list<Control*> controls) { dependent.insert(dependent.end(), controls); }

// A button that the window has greyed for reasons of its own stays grey.
void ListButtons::prepare()
{
    if (!list.inSight()) return;
    // What was typed fits no row: a command would be carried out on another.
    bool none = list.empty() || !list.finds(), locked = readOnly || list.manager.Request == viewRecord;
    auto follow = [&](Control& control, bool grey) {
        bool greyed = std::ranges::count(greyedHere, &control);
        if (grey && !control.disabled && !greyed) greyedHere.push_back(&control);
        if (grey) control.disabled = true;
        else if (std::erase(greyedHere, &control)) control.disabled = false;
    };
    for (const auto& [button, request] :
         {std::pair(&Insert, insertRecord), {&Change, changeRecord}, {&Delete, deleteRecord}, {&View, viewRecord}}) {
        button->forbidden = missingRight(list.form.rights.missing(request));
        follow(*button, (request != viewRecord && locked) || (request != insertRecord && none));
    }
    follow(Select, list.empty() || (none && !list.asksAboutMiss()));
    for (Control* control : dependent) follow(*control, none);
}

// --- SortBox

SortBox::SortBox(WINDOWMANAGER& window, Browse& browse, Handler handler)
    : Component(window), Order(window, "Sortuj wg", number, "",
                               {.accepted =
                                    [this] {
                                        list.SetSort(number);
                                        manager.select(list);
                                    },
                                .key = Key::F6,
                                .skipped = true}),
      Direction(window, "", [this] { list.setDescending(!list.descending()); },
                {.key = Key::Ctrl + Key::Up, .skipped = true, .tip = "Ctrl+Up Sortuj rosnąco/malejąco."}),
      Search(window, "Szukaj", sought,
             {.accepted = [this] { takeLeft(); },
              .changed = [this] { takeTyping(); },
              .key = Key::Ctrl + Key::Shift + 'L',
              .seeks = true,
              .skipped = true,
              .width = 20}),
      manager(window), list(browse), changed(std::move(handler))
{
    browse.locatorEntry = &Search;
    for (int key : {Key::Enter, Key::Down, Key::Up}) Search.onKey(key, [this] { takeEntered(); });
    Search.onKey(Key::Esc, [this] {
        Search.revert();
        list.search("");
        manager.select(list);
    });
}

void SortBox::open()
{
    Order.readOnly = Order.disabled = Search.readOnly = false;  // looking is allowed in view mode too
    // A command is meant for the row that was typed, not for the one that the list still stands on.
    for (const Control* command : manager.controls()) {
        const int key = command->key, plain = key & 255;
        const bool editsText = !(key & (Key::Ctrl + Key::Alt)) && plain != Key::Insert && (plain < Key::F1 || plain > Key::F12);
        if (command->look != screen::Look::Button || !key || editsText || Search.binds(key)) continue;
        Search.onKey(key, [this, key] {
            if (manager.acceptTyped()) return;
            manager.show();  // the list stands on that row before another window covers it
            if (!manager.takeHotKey(key) && !list.findsOrBeeps()) manager.select(Search);
        });
    }
    if (!kept) return;
    std::string name = POBIERZPARAMETROKNA(manager.parameters, "sortowanie"),
                direction = POBIERZPARAMETROKNA(manager.parameters, "porządek");
    auto found = std::ranges::find_if(list.sorts, [&](const SortOrder& order) { return same(order.name, name); });
    if (found != list.sorts.end()) list.SetSort(int(found - list.sorts.begin()) + 1);
    if (!direction.empty()) list.setDescending(direction != "rosnąco");
}

void SortBox::close()
{
    if (!kept || list.sorts.empty()) return;
    auto keep = [&](text key, text value) {
        if (POBIERZPARAMETROKNA(manager.parameters, key) != value) ZAPISZPARAMETROKNA(manager.parameters, key, value);
    };
    keep("sortowanie", list.sorts[std::size_t(list.sortNumber() - 1)].name);
    keep("porządek", list.descending() ? "malejąco" : "rosnąco");
}

void SortBox::prepare()
{
    std::vector<Choice> names;
    for (const SortOrder& order : list.sorts) names.push_back({order.name, names.size() + 1});
    Order.setChoices(std::move(names));
    number = list.sortNumber();
    Direction.icon = list.descending() ? "malejaco" : "rosnaco";
    Search.disabled = list.locator() == Locator::None;
    bool byDate = !Search.disabled && list.terms[0].field.type().kind == Kind::Date;
    if (!Search.hasFocus()) sought = byDate && list.typed().empty() ? isoDate(TODAY()) : list.typed();
    markMiss();
    bool other = std::exchange(shownNumber, number) != number;
    if (std::exchange(shownDescending, list.descending()) == list.descending() && !other) return;
    changed(manager);
    list.prepare();
}

void SortBox::takeTyping()
{
    Locator kind = list.locator();
    bool waits = kind == Locator::OnAccept || (list.searchOnEnter && (kind == Locator::Contains || kind == Locator::Begins));
    if (waits) list.endTyping();  // the commands wait with it
    else list.search(sought);
}

// Left by Tab or the mouse.
void SortBox::takeLeft()
{
    if (sought == list.typed()) return;
    if (manager.message().input.row >= 0) return Search.revert();  // who clicks on a row means that one, not what he had typed
    list.search(sought);
    list.UpdateViewRecord();
    if (list.buttons) list.buttons->prepare();  // the command that follows is for the row found, and for none without one
    manager.Reset();
    if (list.finds()) manager.select(list);
}

void SortBox::takeEntered()
{
    if (manager.acceptTyped()) return;
    if (sought != list.typed()) list.search(sought);
    if (list.findsOrBeeps()) manager.select(list);
    else manager.select(Search);  // anew, so that what is typed next replaces the text
}

void SortBox::markMiss()
{
    constexpr int32 red = rgb(192, 0, 0);
    const bool misses = list.inSight() && !list.finds();
    if (misses) Search.box = Search.style.colour = red;  // the highlight of the focus has its own frame
    if (std::exchange(marked, misses) == misses || misses) return;
    Search.box = Search.style.colour = noColour;
    manager.raise(Event::Highlight);
}

// --- Marks

namespace {

// Shows how far the marking is, and lets the person stop it.
MarkingStep stoppable(text noun)
{
    return [what = fmt::format("Proszę czekać. Trwa zaznaczanie {}...", noun),
            wait = std::shared_ptr<PleaseWait>()](std::int64_t done, std::int64_t all) mutable {
        if (!wait) wait = std::make_shared<PleaseWait>("TORVAN: Zaznaczanie", what, true);
        if (wait->step(done, all, fmt::format("{} {}/{}", what, done, all))) return true;
        wait.reset();
        constexpr text question = "Czy chcesz przerwać proces zaznaczania?";
        return MESSAGE(question, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, BUTTON::NO) != BUTTON::YES;
    };
}

}

Marks::Marks(WINDOWMANAGER& window, Browse& browse, int32 kind, text noun)
    : Component(window), kind(kind),
      Only(window, "", only,
           {.accepted = [this] { switchOnly(); }, .key = Key::Shift + Key::F5, .skipped = true, .tip = "Pokaż tylko zaznaczone"}),
      manager(window), list(browse), noun(noun)
{
    browse.marks = this;
    noneMarked = fmt::format("Brak zaznaczonych {}.", noun);
    Only.onKey(Key::RightClick, [this] { countRows(); });
}

void Marks::open()
{
    Only.disabled = false;
    if (!id) id = list.key;
    if (!ofCaller) own.emplace(kind, manager.Request == selectRecord ? MarkSet::ofPicker : MarkSet::ofRegister);
    counted = ILEZAZNACZONYCH(kind);
}

void Marks::close()
{
    if (manager.Response == completed) handOn(THREAD());
}

void Marks::handOn(int thread)
{
    if (own) own->handOn(thread);
}

void Marks::prepare()
{
    asked = false;
    Only.caption = fmt::format("Ilość zaznaczonych {}: {}", noun, counted);
    if (!ofRows.empty() && rowsCountedFor == list.condition()) Only.caption += ofRows;
    if (!active) Only.hidden = true;
}

void Marks::countRows()
{
    rowsCountedFor = list.condition();
    ofRows = fmt::format(" z {}", list.rows());
}

void Marks::switchOnly()
{
    bool nothingToShow = only && !counted;
    showOnly(only && counted);
    owner.select(list);
    if (nothingToShow) MSG_INFORMACJA(noneMarked);
}

void Marks::recount(bool allRows)
{
    counted = ILEZAZNACZONYCH(kind);
    if (only && !counted) showOnly(false);
    if (allRows || only) list.reload();
    changed(owner);
}

void Marks::refresh() { recount(true); }
bool Marks::marked(ref which) { return isMarked(kind, which); }
std::vector<ref> Marks::ids() const { return markedIds(kind); }
std::string Marks::condition() const { return list.nameOf(id ? id : list.key) + " in (" + markedSelect(kind) + ")"; }

void Marks::mark(ref which)
{
    ZAZNACZSQL(kind, which);
    refresh();
}

void Marks::unmark(ref which)
{
    ODZNACZSQL(kind, which);
    refresh();
}

void Marks::toggle()
{
    if (!active || list.empty()) return;
    list.UpdateViewRecord();
    ref which = id.asNumber();
    if (marked(which)) ODZNACZSQL(kind, which);
    else if (!allowed(owner)) ZAZNACZSQL(kind, which);
    counted = ILEZAZNACZONYCH(kind);
    list.redrawRow();
    recount(false);
}

void Marks::markAll()
{
    ZAZNACZALLSQL(kind, list.selectOf(list.nameOf(id)), list.nameOf(id), stoppable(noun));
    refresh();
}

void Marks::invert()
{
    INWERSJASQL(kind, list.selectOf(list.nameOf(id)), list.nameOf(id), stoppable(noun));
    refresh();
}

void Marks::clear()
{
    ODZNACZALLSQL(kind);
    refresh();
}

void Marks::showOnly(bool wanted)
{
    constexpr int32 many = 5000;  // so many take longer to read than the rows of a page to test
    const auto tested = [this] {
        return testedAmong(list.nameOf(id ? id : list.key), replaced(markedSelect(kind), "select ID ", "select ID as LINK "));
    };
    bool wasNarrow = !list.filter("marks").empty();
    only = wanted;
    list.setFilter(!wanted ? "" : counted > many ? tested() : condition(), "marks");
    if (wanted) narrowed(owner);
    else if (wasNarrow) widened(owner);
}

bool Marks::meant()
{
    if (std::exchange(asked, true) || !counted) return true;
    // Rows that only a search or the order leaves out were found by earlier ones, and are meant.
    constexpr text bySearch = "search";  // the filter of what was sought in a window of its own
    const std::string typed = std::exchange(list.locatorCondition, ""), ofOrder = std::exchange(list.orderCondition, ""),
                      searched = list.filter(bySearch);
    list.setFilter("", bySearch);
    const std::string name = list.nameOf(id), shown = list.selectOf(name) + " AND " + name + " in (" + markedSelect(kind) + ")";
    list.setFilter(searched, bySearch);
    list.locatorCondition = typed;
    list.orderCondition = ofOrder;
    std::vector<ref> unseen;
    for (auto [one] : rows<ref>(markedSelect(kind) + " and ID not in (" + shown + ") order by ID_AUTO")) unseen.push_back(one);
    if (unseen.empty()) return true;
    const std::string deleted = " and not exists (select 1 from " + list.from() + " where " + name + "=ZAZNACZONE.ID)";
    if (const auto gone = rows<ref>(markedSelect(kind) + deleted); !gone.empty()) {
        for (auto [one] : gone) {
            ODZNACZSQL(kind, one);
            std::erase(unseen, one);
        }
        MSG_OSTRZEZENIE(fmt::format("Zaznaczone zapisy, które zostały w międzyczasie usunięte: {}.", gone.size()));
        refresh();
        if (!counted) return asked = false;
        if (unseen.empty()) return true;
    }
    enum { all = 1, shownOnes = 2 };
    const int32 answer = MESSAGE(
        fmt::format(
            "Lista nie pokazuje teraz wszystkich zaznaczonych {}:|{}||Operacja na zaznaczonych obejmie także te.|Czy mają pozostać zaznaczone?",
            noun, list.subjects(unseen)),
        "TORVAN: Pytanie", ICON::QUESTION, "&Tak|&Nie, odznacz je|&Anuluj", shownOnes);
    if (answer == all) return true;
    asked = false;
    if (answer != shownOnes) return false;
    for (ref one : unseen) ODZNACZSQL(kind, one);
    refresh();
    return counted > 0;
}

bool Marks::walk(text title, const std::function<Step(ref)>& visit, std::string (*progressText)(ref))
{
    const std::vector<ref> all = ids();
    {
        PleaseWait wait(title, title, true);
        for (std::int64_t begun = 0; ref one : all) {
            if (!wait.step(begun++, std::ssize(all), progressText ? progressText(one) : "")) break;
            const Step step = visit(one);
            if (step == Step::done) ODZNACZSQL(kind, one);
            if (step == Step::stop) break;
        }
    }
    refresh();
    return counted == 0;
}

void Marks::addTo(POPUPCLASS& popup)
{
    popup.add("Zaznaczanie", {}, "boxon");
    popup.add(
        "Zaznacz / odznacz <Spacja>", [this] { toggle(); }, "boxon", 2);
    popup.add(
        "Zaznacz wszystkie <Num +>", [this] { markAll(); }, "_zaznall", 2);
    popup.add(
        "Odznacz wszystkie <Num ->", [this] { clear(); }, "_odznall", 2);
    popup.add(
        "Odwróć zaznaczenie <Num *>", [this] { invert(); }, "_odznacz", 2);
    popup.add(Only, "Pokaż tylko zaznaczone", 2);
}

POPUPCLASS::Item& Marks::addItems(POPUPCLASS& popup)
{
    popup.add(
        "Zaznacz wszystko <Num +>", [this] { markAll(); }, "_zaznall");
    popup.add(
        "Odznacz wszystko <Num ->", [this] { clear(); }, "_odznall");
    popup.add(
        "Odwróć zaznaczone <Num *>", [this] { invert(); }, "_odznacz");
    POPUPCLASS::Item& onlyMarked = popup.add(Only, "Pokaż zaznaczone");
    onlyMarked.icon = "pokaz_zaznaczone";
    return onlyMarked;
}

void Marks::learn(const std::vector<std::vector<Value>>& built)
{
    known.clear();
    if (!id) id = list.key;
    if (!active || !counted || built.empty()) return;
    std::string among;
    for (std::size_t place = list.placeOf(id); const auto& row : built) among += (among.empty() ? "" : ",") + literalOf(row[place]);
    for (auto [one] : rows<ref>(markedSelect(kind) + " and ID in (" + among + ")")) known.push_back(one);
}

const Column* Marks::boxColumn() const
{
    auto holdsBoxes = [&](const Column& c) { return box ? c.field == box : c.field == id && c.picture == Column::iconOnly; };
    auto found = std::ranges::find_if(list.columns, holdsBoxes);
    return !active || list.columns.empty() ? nullptr : found == list.columns.end() ? list.columns.data() : &*found;
}

void Marks::decorate(Row& row)
{
    if (const Column* column = boxColumn())
        row.cells[std::size_t(column - list.columns.data())].icon = std::ranges::count(known, ref(id.asNumber())) ? "boxon" : "boxoff";
}

bool Marks::takeKey(int key)
{
    if (!active) return false;
    switch (key) {
    case Key::Space:
        toggle();
        if (!only) list.move(1);
        return true;
    case Key::Shift + Key::Space: toggle(); return true;
    case Key::Plus: markAll(); return true;
    case Key::Minus: clear(); return true;
    case Key::Multiply: invert(); return true;
    default: return false;
    }
}

// --- Picker

Picker::Picker(text name, text caption, FILEMANAGER& record, std::vector<Column> columns, BrowseSetup setup)
    : WINDOWMANAGER(name, caption), Rows(*this, record, std::move(columns), std::move(setup))
{
    Sorting.Order.hidden = Sorting.Direction.hidden = Rows.sorts.size() < 2;
    Sorting.Search.hidden = Rows.sorts.empty();
    layout(column(row(Sorting, stretch()), Rows, Buttons));
}
