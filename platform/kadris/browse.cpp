#include "platform/kadris/browse.hpp"
#include "platform/kadris/typedwords.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/subjects.hpp"
#include "platform/values/pictures.hpp"
#include <fmt/format.h>
#include <utility>

namespace {

constexpr int rowsBelow = 45, rowsAbove = 25, mostRows = 500;
constexpr text deletedByAnother = "Zapis nie istnieje. Mógł zostać usunięty przez innego użytkownika.";
constexpr int countedUpTo = 3000, guessedRows = 2000;

// Without the signs that the collation passes over.
std::string lettersOf(text typed)
{
    std::string letters = LOWER(typed);
    std::erase_if(letters, [](char c) { return byte(c) < 128 && !std::isalnum(byte(c)); });
    return letters.empty() ? LOWER(typed) : letters;
}

// Tax numbers and postcodes are typed and stored with and without their hyphens, and pasted with blanks. Empty when other letters were typed.
std::string digitsOf(text typed)
{
    return typed.find_first_not_of("0123456789- ") == text::npos ? replaced(replaced(typed, "-", ""), " ", "") : std::string();
}
std::string withoutHyphens(const std::string& column, const std::string& pattern)
{
    return "replace(" + column + ",'-','') like " + literalOf(pattern);
}

// Within the list's own conditions, so no key need help where they leave few rows.
std::string beginningWith(text typed, const std::vector<std::string>& columns)
{
    std::string any;
    for (const std::string& column : columns) any += (any.empty() ? "" : " or ") + column + " like " + literalOf(likeEscaped(typed) + "%");
    return any;
}

thread_local std::int64_t typedAt = 0;

bool narrows(Locator locator) { return locator == Locator::Contains || locator == Locator::Begins; }

template <class T> void blankUnlessSame(T& shown, const T& other, const T& blank)
{
    if (shown != other) shown = blank;
}
template <class Part> void blankColours(Part& shown, const Part& other)
{
    for (int32 Part::*colour : {&Part::colour, &Part::background, &Part::selectedColour, &Part::selectedBackground})
        blankUnlessSame(shown.*colour, other.*colour, noColour);
    blankUnlessSame(shown.bold, other.bold, false);
}
void blankDifferences(Row& shown, const Row& other)
{
    blankColours(shown, other);
    for (std::size_t i = 0; i < shown.cells.size(); ++i) {
        Cell& cell = shown.cells[i];
        blankColours(cell, other.cells[i]);
        blankUnlessSame(cell.icon, other.cells[i].icon, {});
        blankUnlessSame(cell.tip, other.cells[i].tip, {});
    }
}

}

Browse::Browse(WINDOWMANAGER& window, FILEMANAGER& record, std::vector<Column> given, BrowseSetup setup)
    : List(window, std::move(given)), VIEWMANAGER(record, std::move(setup.range), std::move(setup.joins)), sorts(std::move(setup.sorts)),
      form(std::move(setup.form)), manager(window), whole(setup.whole)
{
    fill = std::move(setup.row);
    changed = std::move(setup.changed);
    chosen = std::move(setup.chosen);
    updated = std::move(setup.updated);
    layoutKey = setup.layoutKey;
    setFilter(setup.filter, "setup");
    applyOrder();
    if (window.Request != selectRecord) return;
    window.keepsUnlessChosen(record);
    if (record.id()) openOn = record.id().asNumber();
}

// --- Reading

std::string Browse::scope() const { return from() + rangeText(false); }
std::string Browse::keyIs(const Value& value) const { return nameOf(key) + "=" + literalOf(value); }
bool Browse::outdated() { return signature() != readFor; }

// A condition that makes no sense fails once, in the reading, and not whenever somebody looks at the list.
std::string Browse::signature() const
{
    try {
        return from() + condition() + orderSql();
    } catch (const std::logic_error& failure) {
        return failure.what();
    }
}

void Browse::forgetRows()
{
    List::forgetRows();
    held.clear();
    settle();
}

std::vector<Browse::Values> Browse::validPage(const Values* from, int count, bool backwards, bool inclusive)
{
    if (!validate) return page(from, count, backwards, inclusive);
    std::vector<Values> valid;
    for (auto found = page(from, count, backwards, inclusive);; found = page(&found.back(), count, backwards)) {
        for (const Values& row : found) {
            load(row);
            if (std::ssize(valid) < count && validate()) valid.push_back(row);
        }
        if (std::ssize(found) < count || std::ssize(valid) == count) return valid;
    }
}

// The row in the buffer, without what the user may not see. It is filled with other figures in their place, twice: whatever follows them
// tells of them, whoever has computed it, and stays blank.
Row Browse::shownRow()
{
    const auto filled = [this] {
        Row row(columns);
        if (marks) marks->decorate(row);
        fill(manager, row);
        return row;
    };
    const std::vector<Field> hidden = secrets();
    if (hidden.empty()) return filled();
    const Values real = loaded();
    const auto filledWith = [&](int figure) {
        load(real);
        int place = 0;  // no two are alike, or their difference would stay the same
        for (const Field& field : hidden) field.set(toValue(figure * ++place));
        Row row = filled();
        return std::pair(row, textsOf(row));
    };
    const auto [other, otherTexts] = filledWith(7193);
    auto [row, texts] = filledWith(0);
    const std::vector<int> places = columnsInSight();
    for (std::size_t i = 0; i < texts.size(); ++i)
        if (texts[i] != otherTexts[i]) row.cells[std::size_t(places[i])].shown = "";
    blankDifferences(row, other);
    return row;
}

List::Line Browse::build(Held& one)
{
    load(one.values);
    Row row = shownRow();
    one.computed.clear();
    for (const Column* column : computedColumns) one.computed.push_back(column->field.value());
    return render(row);
}

// Puts the rows, in the list's order, before the one at `at`.
void Browse::take(std::vector<Values> rows, int at)
{
    computedColumns.clear();
    for (const Column& column : columns)
        if (column.field && nameOf(column.field).empty()) computedColumns.push_back(&column);
    if (marks) marks->learn(rows);
    std::vector<Held> more;
    std::vector<Line> built;
    for (Values& values : rows) {
        rowNumber = at + int(more.size()) + 1;
        more.push_back({std::move(values)});
        built.push_back(build(more.back()));
    }
    held.insert(held.begin() + at, std::make_move_iterator(more.begin()), std::make_move_iterator(more.end()));
    lines.insert(lines.begin() + at, built.begin(), built.end());
}

void Browse::readAround(const Values* anchor, bool atEnd)
{
    std::int64_t place = origin + std::max(highlight, 0);
    std::vector<Values> upper, lower;
    bool all = whole || !key;
    int wantedAbove = atEnd ? rowsBelow : rowsAbove;
    if (all) lower = validPage(nullptr, INT32_MAX, false);
    if (!all && (anchor || atEnd)) upper = validPage(anchor, wantedAbove, true);
    if (!all && !atEnd) lower = validPage(anchor, rowsBelow, false, true);
    moreAbove = std::ssize(upper) == wantedAbove;
    moreBelow = !all && std::ssize(lower) == rowsBelow;
    int wanted = int(upper.size());
    if (all && anchor) {
        std::size_t idAt = key ? placeOf(key) : 0;
        auto found = std::ranges::find_if(lower, [&](const Values& row) { return key ? row[idAt] == (*anchor)[idAt] : row == *anchor; });
        wanted = found == lower.end() ? std::max(highlight, 0) : int(found - lower.begin());
    }
    if (anchor && key && isSaved((*anchor)[placeOf(key)])) {
        const Value& id = (*anchor)[placeOf(key)];
        const auto at = lower.begin() + (all ? std::min<std::ptrdiff_t>(wanted, std::ssize(lower)) : 0);
        if (at == lower.end() || (*at)[placeOf(key)] != id) lower.insert(at, *anchor);
    }
    std::ranges::reverse(upper);
    std::ranges::move(lower, std::back_inserter(upper));
    held.clear();
    lines.clear();
    highlight = -1;
    take(std::move(upper), 0);
    highlight = atEnd ? int(held.size()) - 1 : std::min(wanted, int(held.size()) - 1);
    origin = all || !anchor ? 0 : place - std::max(highlight, 0);
    extent = Extent::Unknown;
    settle();
}

// The buffer and `changed` follow the highlight.
void Browse::settle()
{
    Value now = highlight < 0 ? Value() : key ? held[std::size_t(highlight)].values[placeOf(key)] : Value(std::int64_t(highlight));
    if (std::exchange(announced, now) != now) {
        announce = true;
        endEditing();  // what was typed for one record must not reach another
    }
    if (highlight >= 0) return UpdateViewRecord();
    VIEWMANAGER::PrimeRecord();
}

void Browse::read()
{
    readFor = signature();
    bool sameScope = std::exchange(readWithin, scope()) == scope();
    Place wish = std::exchange(wished, {});
    ref opening = std::exchange(openOn, ref());
    if (wish.atEnd || wish.atStart) return readAround(nullptr, wish.atEnd);
    std::optional<Values> anchor = wish.row;
    if (!anchor && sameScope && highlight >= 0 && highlight < std::ssize(held)) {
        anchor = held[std::size_t(highlight)].values;
        if (key) {  // the record may have moved in the order
            const Value id = (*anchor)[placeOf(key)];
            if (auto now = isSaved(id) ? rowWithin(id) : again(*anchor)) anchor = std::move(now);
            else saved = {};
        }
    }
    if (opening && key && !anchor)
        if (auto found = fetch(keyIs(toValue(opening)), 1); !found.empty()) anchor = found[0];
    readAround(anchor ? &*anchor : nullptr);
}

int Browse::readMore(int wanted)
{
    bool up = wanted < 0;
    if (held.empty() || stale || !(up ? moreAbove : moreBelow)) return 0;
    int count = std::clamp(std::abs(wanted), rowsAbove, mostRows / 2);
    Reading busy(*this);
    bool& more = up ? moreAbove : moreBelow;
    more = false;  // a page that fails is not asked for again at every key
    auto found = validPage(up ? &held.front().values : &held.back().values, count, up);
    int came = int(found.size());
    if (up) std::ranges::reverse(found);
    take(std::move(found), up ? 0 : int(held.size()));
    more = came == count;
    if (std::int64_t& unread = up ? unreadAbove : unreadBelow; extent == Extent::Counted) unread = std::max<std::int64_t>(unread - came, 0);
    if (up) {
        highlight += came;
        origin -= came;
    }
    trim(up);
    settle();
    return came;
}

// An open list holds a few pages however far it is scrolled; a highlight left behind is taken along.
void Browse::trim(bool keepAbove)
{
    int excess = int(held.size()) - mostRows;
    if (excess <= 0) return;
    int first = keepAbove ? mostRows : 0;
    held.erase(held.begin() + first, held.begin() + first + excess);
    lines.erase(lines.begin() + first, lines.begin() + first + excess);
    std::int64_t& unread = keepAbove ? unreadBelow : unreadAbove;
    unread = excess + (std::exchange(keepAbove ? moreBelow : moreAbove, true) ? unread : 0);
    if (!keepAbove) {
        origin += excess;
        highlight -= excess;
    }
    highlight = std::clamp(highlight, keepAbove ? 0 : rowsAbove, mostRows - 1 - (keepAbove ? rowsAbove : 0));
}

// For the scrollbar. The rows of a large table are counted only when the person drags it.
void Browse::measure()
{
    if (extent != Extent::Unknown || held.empty() || !(moreAbove || moreBelow)) return;
    extent = Extent::Guessed;
    unreadAbove = unreadBelow = guessedRows;
    if (!sourceHoldsAtMost(countedUpTo)) return;
    unreadAbove = moreAbove ? rowsBeyond(held.front().values, true) : 0;
    unreadBelow = moreBelow ? rowsBeyond(held.back().values, false) : 0;
    extent = Extent::Counted;
}

void Browse::jump(int way, int rowsInSight)
{
    if (empty() || !(moreAbove || moreBelow)) return;
    if (way <= 0) return first();
    if (way >= screen::wholeWay) return last();
    std::int64_t all = extent == Extent::Counted ? unreadAbove * moreAbove + std::ssize(held) + unreadBelow * moreBelow : rows();
    std::int64_t place = std::max<std::int64_t>(all - std::max(rowsInSight, 1), 0) * way / screen::wholeWay;
    bool fromEnd = place > all / 2;
    auto found = rowAt(fromEnd ? all - 1 - place : place, fromEnd);
    if (!found) return reload();
    endTyping();
    goTo({.row = std::move(found)});
    unreadAbove = std::max<std::int64_t>(place - highlight, 0);
    unreadBelow = std::max<std::int64_t>(all - unreadAbove - std::ssize(held), 0);
    extent = Extent::Counted;
}

void Browse::prepare()
{
    List::prepare();
    if (inSight() && !stale) measure();
    beforeEvent();  // a window above may have used the buffer
}

void Browse::UpdateViewRecord()
{
    if (empty()) return;
    const Held& one = held[std::size_t(highlight)];
    load(one.values);
    buffer.keep();
    for (std::size_t i = 0; i < one.computed.size(); ++i) computedColumns[i]->field.set(one.computed[i]);
}

void Browse::redrawRow()
{
    if (empty()) return;
    Reading busy(*this);
    Held& one = held[std::size_t(highlight)];
    if (marks) marks->learn({one.values});
    rowNumber = highlight + 1;
    lines[std::size_t(highlight)] = build(one);
    UpdateViewRecord();
}

bool Browse::refreshRow()
{
    if (empty() || !key) return reload(), !empty();
    std::optional<Values> now;
    if (isSaved(announced)) now = rowWithin(announced);
    else if (auto found = fetch(keyIs(announced), 1); !found.empty()) now = std::move(found[0]);
    if (!now) return reload(), false;
    held[std::size_t(highlight)].values = *std::move(now);
    redrawRow();
    return true;
}

std::string Browse::subjects(const std::vector<ref>& ids)
{
    constexpr std::size_t named = 5;
    std::string all;
    for (std::size_t i = 0; i < std::min(ids.size(), named); ++i)
        if (const auto row = rowWithin(toValue(ids[i])); row || (buffer.id() && buffer.read(ids[i]) == 0)) {
            if (row) load(*row);
            all += (all.empty() ? "" : "|") + subjectOf(buffer.record());
        }
    if (empty()) VIEWMANAGER::PrimeRecord();
    else UpdateViewRecord();
    return ids.size() > named ? fmt::format("{}|i jeszcze {}", all, ids.size() - named) : all;
}

bool Browse::stillThere()
{
    if (empty() || !key || rowWithin(announced)) return !empty();
    MSG_OSTRZEZENIE(deletedByAnother);
    reload();
    return false;
}

void Browse::eachRow(const std::function<bool(const std::vector<std::string>&)>& visit)
{
    ensure();
    rowNumber = 0;
    each([&] {
        if (validate && !validate()) return true;
        ++rowNumber;
        const Row row = shownRow();
        return visit(textsOf(row));
    });
    UpdateViewRecord();
}

// --- Place

ref Browse::id() { return empty() || !key ? ref() : ref(numberOf(held[std::size_t(highlight)].values[placeOf(key)])); }

void Browse::goTo(Place place)
{
    wished = std::move(place);
    reload();
    ensure();
}

bool Browse::locateWhere(text condition)
{
    auto found = fetch(condition, 1);
    if (!found.empty()) goTo({.row = std::move(found[0])});
    return !found.empty();
}

bool Browse::locate(ref id)
{
    if (!id || !key || !locateWhere(keyIs(toValue(id)))) return false;
    endTyping();
    return true;
}

void Browse::ResetFromBuffer()
{
    if (!key || !locateWhere(keyIs(key.value()))) reload();
}

bool Browse::showSaved(const Value& id)
{
    if (key && locateWhere(keyIs(id))) return true;
    auto row = key ? rowWithin(id) : std::nullopt;
    misses = !row && manager.Request == selectRecord;  // the highlight stands on another: Enter must not take that one
    if (!row) return reload(), false;
    saved = {id, signature()};
    goTo({.row = std::move(row)});
    return true;
}

void Browse::first()
{
    endTyping();
    goTo({.atStart = true});
}

void Browse::last()
{
    endTyping();
    goTo({.atEnd = true});
}

void Browse::highlightMoved()
{
    endTyping();
    settle();
}

// --- Order and locator

void Browse::applyOrder()
{
    std::vector<Term> order;
    if (!sorts.empty()) {
        sort = sort >= 1 && sort <= std::ssize(sorts) ? sort : 1;
        const SortOrder& chosenOrder = sorts[std::size_t(sort - 1)];
        for (const Field& field : chosenOrder.fields) order.push_back({field, chosenOrder.descending != reversed});
        orderCondition = chosenOrder.condition;
    } else if (key) order.push_back({key, reversed});
    if (byHeader) order = {{byHeader, reversed}};
    orderBy(std::move(order));
}

void Browse::SetSort(int number)
{
    sort = number;
    byHeader = {};
    locatorText.clear();
    locatorCondition.clear();
    misses = false;
    applyOrder();
}

void Browse::setSorts(std::vector<SortOrder> offered)
{
    auto kept = sorts.empty() ? offered.end() : std::ranges::find(offered, sorts[std::size_t(sort - 1)].name, &SortOrder::name);
    int number = kept == offered.end() ? 1 : int(kept - offered.begin()) + 1;
    sorts = std::move(offered);
    SetSort(number);
}

void Browse::setDescending(bool descending)
{
    reversed = descending;
    applyOrder();
}

const Field* Browse::sortedField(bool& descending) const
{
    if (terms.empty() || (sorts.empty() && !byHeader)) return nullptr;
    descending = terms[0].descending;
    return &terms[0].field;
}

Locator Browse::locator() const
{
    if (sorts.empty() || terms.empty()) return Locator::None;
    Locator given = byHeader ? Locator::ByType : sorts[std::size_t(sort - 1)].locator;
    if (given != Locator::ByType) return given;
    return terms[0].field.type().kind == Kind::Text ? Locator::WhileTyping : Locator::OnAccept;
}

void Browse::endTyping()
{
    typedEarlier = true;
    if (narrows(locator())) return;
    locatorText.clear();
    misses = false;
}

void Browse::search(text typed)
{
    constexpr std::size_t longestName = 255;  // a whole page may be pasted
    typed.remove_prefix(std::min(typed.find_first_not_of(' '), typed.size()));
    const text sought = locatorText = cut(typed, longestName);
    misses = typedEarlier = false;
    if (locator() == Locator::None) return;
    if (!narrows(locator())) return seek();
    const auto& own = sorts[std::size_t(sort - 1)].search;
    // The blank before the next word narrows nothing yet.
    std::string pattern = (locator() == Locator::Contains ? "%" : "") + likeEscaped(CLIP(sought)) + "%";
    locatorCondition = sought.empty() ? "" : own ? own(sought) : holding({nameOf(terms[0].field)}, pattern);
    constexpr std::size_t fewestDigits = 3;  // typed one by one, they reach beyond the hyphen of a postcode
    if (const std::string digits = digitsOf(sought); !own && digits.size() >= fewestDigits)
        locatorCondition += " or " + withoutHyphens(nameOf(terms[0].field), (locator() == Locator::Contains ? "%" : "") + digits + "%");
    if (!sought.empty()) goTo({.atStart = true});
}

bool Browse::finds() { return !misses && (!narrows(locator()) || locatorText.empty() || !empty()); }

bool Browse::findsOrBeeps()
{
    if (!finds()) display().beep(48, 16);
    return finds();
}

void Browse::seek()
{
    if (locatorText.empty()) return;
    const auto [field, descending] = terms[0];
    const std::string column = nameOf(field);
    const bool byText = field.type().kind == Kind::Text;
    auto found = [&](const std::string& wanted, int count = 1) {
        auto rows = wanted.empty() ? std::vector<Values>() : fetch(wanted, validate ? mostRows : count);
        if (validate) std::erase_if(rows, [&](const Values& row) { return load(row), !validate(); });
        return rows;
    };
    std::string wanted = soughtValue();
    if (wanted.empty()) wanted = soughtText();
    else if (const auto& further = sorts[std::size_t(sort - 1)].search) wanted += " and (" + further(locatorText) + ")";
    auto rows = found(wanted);
    if (byText && !rows.empty() && !lettersOf(textOf(rows[0][placeOf(field)])).starts_with(lettersOf(locatorText))) rows.clear();
    constexpr int fewRows = 50'000;  // no key helps there
    if (const std::string digits = digitsOf(locatorText); rows.empty() && byText && !digits.empty() && sourceHoldsAtMost(fewRows))
        rows = found(withoutHyphens(column, digits + "%"));
    if (rows.empty() && locator() == Locator::Step) rows = found(soughtText());
    const std::string letter = cut(locatorText, 1);
    if (rows.empty() && byText && locator() == Locator::Step && replaced(locatorText, letter, "").empty()) {
        // Pressed again and again, it steps through the rows that begin with it.
        rows = found(beginningWith(letter, {column}), mostRows);
        const auto now = std::ranges::find_if(rows, [&](const Values& row) { return key && row[placeOf(key)] == announced; });
        if (now != rows.end() && now + 1 != rows.end()) rows.front() = now[1];
    }
    misses = rows.empty();
    if (!misses) goTo({.row = std::move(rows[0])});
}

// In an order of days or amounts people look for a place, in one of numbers for that very row. Empty: the text is no such value.
std::string Browse::soughtValue() const
{
    const auto [field, descending] = terms[0];
    if (field.type().kind == Kind::Text)  // U+FFFF sorts after all that begins so
        return nameOf(field) + (descending ? "<=" : ">=") + literalOf(locatorText + (descending ? "\uFFFF" : ""));
    const text picture = defaultPicture(field.type());
    Value value = parse(locatorText, picture, field.type());
    const bool isDay = field.type().kind == Kind::Date;
    if (isDay && numberOf(value) == 0) value = parse(locatorText + "-01", picture, field.type());  // a month
    if (isDay ? numberOf(value) == 0 : !faultOf(locatorText, picture, field.type()).empty()) return "";
    return nameOf(field) + (locator() == Locator::WhileTyping ? "=" : descending ? "<=" : ">=") + literalOf(value);
}

// Where the order itself holds no texts, a name or a number is meant: one by which the list can be sorted, or else one that it shows.
// Among few rows what is typed may begin any text, as a unit's name where its abbreviation gives the order.
std::string Browse::soughtText() const
{
    const bool few = locator() == Locator::Step;
    if (few && terms[0].field.type().kind != Kind::Text) return "";
    std::vector<std::string> names;
    auto add = [&](const Field& field) {
        if (!field || field.type().kind != Kind::Text) return;
        if (std::string name = nameOf(field); !name.empty() && !std::ranges::count(names, name)) names.push_back(std::move(name));
    };
    for (const SortOrder& order : sorts) add(order.fields.front());
    for (std::size_t place = 0; (few || names.empty()) && place < columns.size(); ++place)
        if (!columns[place].hidden && !columns[place].forbidden) add(columns[place].field);
    return few ? beginningWith(locatorText, names) : holding(names, "%" + likeEscaped(locatorText) + "%");
}

bool Browse::takeLocatorKey(const screen::Input& input)
{
    if (locator() == Locator::None) return false;
    if (input.key == Key::Back || input.key == Key::Ctrl + Key::Back) {
        std::size_t length = lengthOf(locatorText + '|') - 1;
        search(input.key == Key::Back && length ? cut(locatorText, length - 1) : "");
        return true;
    }
    if (input.typed.empty() || byte(input.typed[0]) < ' ') return false;
    const std::string before = typedEarlier ? "" : locatorText;
    if (before.empty() && (input.typed == " " || manager.binds(input.key))) return false;
    if (locatorEntry && (locator() == Locator::OnAccept || (narrows(locator()) && searchOnEnter))) {
        manager.select(*locatorEntry);
        locatorEntry->type(input.typed);
    } else if (narrows(locator()) && !before.empty() && empty()) MSG_OSTRZEZENIE("Brak rekordów spełniających warunek!");
    else search(before + input.typed);
    return true;
}

bool Browse::takeKey(const screen::Input& input)
{
    if (input.key >= Key::PageUp && input.key <= Key::Down) endTyping();
    if (locator() == Locator::Step && !locatorText.empty() && !goesOnAfter(typedAt)) {
        endTyping();
        if (buttons) buttons->prepare();  // nobody sees what was typed, so a stray letter may not lock them for good
    }
    if (!input.typed.empty()) typedAt = clockNow();
    if (locator() == Locator::OnAccept) typedEarlier = true;  // into "Szukaj", where Enter ended it: Space marks the row found
    typedEarlier = typedEarlier || (input.typed.empty() && input.key != Key::Back && input.key != Key::Ctrl + Key::Back);
    if (List::takeKey(input)) return true;
    if (editing()) return false;
    bool marking = locatorText.empty() || typedEarlier || (!sorts.empty() && sorts[std::size_t(sort - 1)].marksWhileTyping);
    if (marks && marking && marks->takeKey(input.key)) return true;
    return (!manager.binds(input.key) && takeCompanyKey(input.key)) || takeLocatorKey(input);
}

bool Browse::takeCompanyKey(int code) { return (operationKey && operationKey(code)) || (tableKey && tableKey(code)); }

// The row under the mouse is meant, whatever was typed before.
void Browse::takeGesture(const screen::Input& input)
{
    if (input.row >= 0) endTyping();
    List::takeGesture(input);
}

void Browse::click(const Column& column)
{
    if (clicked(manager, column)) return;
    if (marks && &column == marks->boxColumn() && (marks->box || column.picture == Column::iconOnly || !column.field)) marks->toggle();
}

void Browse::sortByAnyHeader(std::vector<Field> excluded) { unsortable = std::move(excluded); }

void Browse::clickHeader(const Column& column)
{
    if (headerClicked(manager, column) || !sortsByHeader || !column.field) return;
    if (unsortable && std::ranges::count(*unsortable, column.field)) return;
    bool descending = false;
    if (const Field* sorted = sortedField(descending); sorted && *sorted == column.field) return setDescending(!reversed);
    auto found = std::ranges::find_if(sorts, [&](const SortOrder& one) { return !one.fields.empty() && one.fields[0] == column.field; });
    if (found != sorts.end()) return SetSort(int(found - sorts.begin()) + 1);
    if (!unsortable) return;
    SetSort(sort);
    if (!nameOf(column.field).empty()) byHeader = column.field;
    setDescending(false);
}

// --- Actions

void Browse::pick()
{
    if (empty()) return;
    if (const std::string objection = objectionToUnsaved(database(), buffer.table().name, id()); !objection.empty())
        return MSG_OSTRZEZENIE(objection);
    UpdateViewRecord();
    manager.finish(completed);
}

bool Browse::choose()
{
    if (!findsOrBeeps()) {
        if (!locatorEntry || !locatorEntry->inSight()) search("");  // nobody sees what to correct, so only this Enter does nothing
        return true;
    }
    if (chosen) return List::choose();
    if (buttons) {
        for (Button* button : {&buttons->Select, &buttons->Change, &buttons->View})
            if (button->usable()) {
                button->press();
                break;
            }
        return true;
    }
    if (!form || manager.binds(Key::Enter)) return false;
    Ask(changeRecord);
    return true;
}

text RowRights::missing(byte request) const
{
    const auto lacks = [this](text right) {
        return !right.empty() && right != forEverybody.add && right != askedByWindow.add && !may(right, place);
    };
    const text own = request == insertRecord ? add : request == changeRecord ? change : request == deleteRecord ? remove : look;
    if (lacks(own)) return own;
    return request == changeRecord && lacks(look) ? look : "";
}

byte Browse::Ask(byte request)
{
    if (!form || (request != insertRecord && empty())) return cancelled;
    if (const text right = form.rights.missing(request); !right.empty()) return mayOrWarned(right, form.rights.place), cancelled;
    UpdateViewRecord();
    ref highlighted = id();
    const Value asked = announced;
    if (int unread = request != insertRecord && buffer.id() ? buffer.read(ref(buffer.id().asNumber())) : 0) {
        MSG_OSTRZEZENIE(unread == sqlRefused ? FILEERRORMSG() : std::string(deletedByAnother));
        reload();
        return cancelled;
    }
    if (before(manager, request) || (request == insertRecord && PrimeRecord())) return cancelled;
    GLOBALREQUEST = request;
    GLOBALRESPONSE = 0;
    form.run(manager);
    byte response = GLOBALRESPONSE == completed && request != viewRecord ? completed : cancelled;
    GLOBALREQUEST = 0;
    endTyping();
    if (response == completed && request == deleteRecord && marks) marks->unmark(highlighted);
    if (response == completed && request == changeRecord && key) saved = {asked, signature()};
    if (response == completed && request == insertRecord) showSaved(key.value());
    else reload();
    announce = true;
    after(manager, request, response);
    return response;
}
