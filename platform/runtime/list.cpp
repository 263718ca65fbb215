#include "platform/runtime/list.hpp"
#include "platform/runtime/window.hpp"
#include "platform/values/pictures.hpp"
#include <algorithm>
#include <numeric>
#include <utility>

using screen::Gesture;

namespace {

constexpr int menuKey = 93, usualPage = 15;

bool hasText(const Column& column) { return column.field && column.picture != Column::iconOnly; }
text pictureOf(const Column& column) { return column.picture.empty() ? defaultPicture(column.field.type()) : column.picture; }
int32 either(int32 own, int32 standard) { return own == noColour ? standard : own; }

bool showsNumber(const Column& column)
{
    if (!hasText(column)) return false;
    text picture = pictureOf(column);
    if (picture.starts_with('@')) picture.remove_prefix(1);
    return picture.starts_with('n') || picture.starts_with('N');
}

}

Cell& Row::operator[](const Field& field)
{
    auto found = std::ranges::find(columns, field, &Column::field);
    if (found == columns.end()) throw std::logic_error("Lista nie ma kolumny z tym polem");
    return cells[std::size_t(found - columns.begin())];
}

List::List(Window& window, std::vector<Column> given) : Control(window, screen::Look::List, ""), Popup(window)
{
    setColumns(std::move(given));
}

// --- Columns

void List::setColumns(std::vector<Column> given)
{
    columns = std::move(given);
    order.resize(columns.size());
    std::iota(order.begin(), order.end(), 0);
    withIcons.assign(columns.size(), false);
    sight.clear();
    lines.clear();
    endEditing();
    reload();
}

Column& List::columnOf(const Field& field)
{
    auto found = std::ranges::find(columns, field, &Column::field);
    if (found == columns.end()) throw std::logic_error("Lista nie ma kolumny z tym polem");
    return *found;
}

std::vector<int> List::columnsInSight() const
{
    std::vector<int> places;
    for (int place : order)
        if (const Column& column = columns[std::size_t(place)]; !column.hidden && !column.forbidden) places.push_back(place);
    return places;
}

int List::widthOf(const Column& column)
{
    if (column.width) return column.width;
    int header = int(lengthOf(column.header)) + 1;
    if (!hasText(column)) return std::max(3, header);
    int wished = int(::widthOf(pictureOf(column)));
    if (!wished) wished = column.field.type().length ? column.field.type().length : 30;
    int most = !showsNumber(column) ? 30 : column.field.type().kind == Kind::Integer ? 7 : 12;
    return std::max(std::min(wished, most), header);
}

screen::ColumnState List::stateOf(const Column& column) const
{
    screen::ColumnState state{.header = column.header,
                              .group = column.group,
                              .width = widthOf(column),
                              .fixed = column.fixed,
                              .byHand = column.byHand,
                              .tip = column.tip};
    state.align = showsNumber(column) ? screen::Align::Right : screen::Align::Left;
    state.icon = !hasText(column) || withIcons[std::size_t(&column - columns.data())];
    bool descending = false;
    const Field* sorted = sortedField(descending);
    state.sorted = sorted && hasText(column) && *sorted == column.field;
    state.descending = state.sorted && descending;
    return state;
}

void List::moveColumn(int from, int to)
{
    if (std::max(from, to) >= std::ssize(sight) || std::min(from, to) < 0) return;
    auto target = std::ranges::find(order, sight[std::size_t(to)]) - order.begin();
    std::erase(order, sight[std::size_t(from)]);
    order.insert(order.begin() + target, sight[std::size_t(from)]);
}

// --- Rows

int List::iconNumber(const std::string& name)
{
    if (name.empty()) return 0;
    auto found = std::ranges::find(icons, name);
    if (found != icons.end()) return int(found - icons.begin()) + 1;
    icons.push_back(name);
    return int(icons.size());
}

std::vector<std::string> List::textsOf(const Row& row) const
{
    std::vector<std::string> texts;
    texts.reserve(sight.size());
    for (int place : sight) {
        const Column& column = columns[std::size_t(place)];
        const Cell& cell = row.cells[std::size_t(place)];
        texts.push_back(cell.shown ? *cell.shown : hasText(column) ? format(column.field.value(), pictureOf(column)) : "");
        std::ranges::replace_if(
            texts.back(), [](char c) { return c == '\n' || c == '\r' || c == '\t'; }, ' ');
    }
    return texts;
}

List::Line List::render(Row& row)
{
    auto line = std::make_shared<screen::Row>(screen::Row{{}, row.level, row.branch, row.open, iconNumber(row.icon)});
    std::vector<std::string> texts = textsOf(row);
    line->cells.reserve(sight.size());
    for (std::size_t i = 0; i < sight.size(); ++i) {
        Cell& cell = row.cells[std::size_t(sight[i])];
        if (!cell.icon.empty()) withIcons[std::size_t(sight[i])] = true;
        line->cells.push_back({std::move(texts[i]), iconNumber(cell.icon), either(cell.colour, row.colour),
                               either(cell.background, row.background), either(cell.selectedColour, row.selectedColour),
                               either(cell.selectedBackground, row.selectedBackground), cell.bold || row.bold, std::move(cell.tip)});
    }
    return line;
}

void List::reload() { stale = true; }

void List::ensure()
{
    if (reading) return;
    std::vector<int> now = columnsInSight();
    if (!stale && now == sight && !outdated()) return;
    stale = false;
    if (std::exchange(sight, now) != now) lines.clear();
    try {
        Reading busy(*this);
        unread = false;
        read();
    } catch (const std::exception&) {
        Reading busy(*this);
        forgetRows();
        throw;
    }
    if (highlight < 0) endEditing();
    updated(window());
}

void List::forgetRows()
{
    lines.clear();
    highlight = -1;
    moreAbove = moreBelow = false;
    unread = true;
    endEditing();
}

void List::prepare()
{
    if (!inSight()) return;
    ensure();
    constexpr int margin = 20, batch = 30;
    if (moreBelow && std::ssize(lines) - highlight < margin) readMore(batch);
    if (moreAbove && highlight < margin) readMore(-batch);
    if (!std::exchange(announce, false)) return;
    UpdateViewRecord();
    window().raise(Event::NewSelection, this);
}

void List::beforeEvent()
{
    if (inSight() && !stale && highlight >= 0) UpdateViewRecord();
}

void List::refresh()
{
    screen::ListState state{.icons = icons,
                            .rows = lines,
                            .origin = origin,
                            .above = moreAbove,
                            .below = moreBelow,
                            .unreadAbove = moreAbove ? unreadAbove : 0,
                            .unreadBelow = moreBelow ? unreadBelow : 0,
                            .selected = highlight < std::ssize(lines) ? highlight : -1,
                            .selectedColumn = sideways,
                            .tree = tree,
                            .headers = headers,
                            .rowHeight = rowHeight,
                            .font = style.font,
                            .fontSize = style.size,
                            .dragIdentifier = dragIdentifier,
                            .dropIdentifiers = dropIdentifiers,
                            .emptyText = unread ? "Nie udało się odczytać listy" : emptyText};
    for (int place : lines.empty() ? columnsInSight() : sight) {
        if (place == editor.column) {
            state.editedColumn = int(state.columns.size());
            state.edited = editor.shown;
            state.editedPicture = pictureOf(columns[std::size_t(place)]);
        }
        state.columns.push_back(stateOf(columns[std::size_t(place)]));
    }
    if (!list || *list != state) list = std::make_shared<screen::ListState>(std::move(state));
}

bool List::empty() { return selectedRow() < 0; }

int List::selectedRow()
{
    ensure();
    return highlight;
}

void List::selectRow(int place)
{
    ensure();
    if (lines.empty()) return;
    place = std::clamp(place, 0, int(lines.size()) - 1);
    if (std::exchange(highlight, place) != place) highlightMoved();
    UpdateViewRecord();
}

void List::highlightMoved() { announce = true; }

bool List::move(int rows)
{
    if (empty()) return false;
    if (int missing = highlight + rows - (int(lines.size()) - 1); missing > 0 && moreBelow) readMore(missing);
    if (int missing = highlight + rows; missing < 0 && moreAbove) readMore(missing);
    int from = highlight;
    selectRow(highlight + rows);
    return highlight != from;
}

void List::first() { selectRow(0); }

void List::last()
{
    ensure();
    selectRow(int(lines.size()) - 1);
}

// --- Editing in place

void List::edit(const Field& field, Handler entered, bool again)
{
    if (empty()) return;
    UpdateViewRecord();
    const Column& column = columnOf(field);
    if (column.forbidden) return;
    columnOf(field).hidden = false;
    editor = {int(&column - columns.data()), format(field.value(), pictureOf(column)), std::move(entered), again};
    window().select(*this);
}

void List::endEditing() { editor = {}; }

void List::takeTyped(const screen::Input& input)
{
    if (editing()) editor.shown = input.shown;
}

std::string List::typingFault() const
{
    if (!editing()) return {};
    const Column& column = columns[std::size_t(editor.column)];
    return faultOf(editor.shown, pictureOf(column), column.field.type());
}

byte List::finishTyping()
{
    if (!editing()) return goOn;
    if (std::string fault = typingFault(); !fault.empty()) {
        sayWarning(fault);
        return notifyLevel;
    }
    const Column& column = columns[std::size_t(editor.column)];
    column.field.set(parse(editor.shown, pictureOf(column), column.field.type()));
    if (byte result = Handler{editor.entered}(window())) return result;
    endEditing();
    rowEdited();
    return goOn;
}

bool List::takeEditorKey(int code)
{
    if (code == Key::Esc) {
        endEditing();
        return true;
    }
    if (code != Key::Enter && code != Key::Up && code != Key::Down) return false;
    auto was = editor;
    if (window().acceptTyped()) return true;
    bool moved = move(code == Key::Up ? -1 : 1);
    if (was.again && moved && hasFocus()) edit(columns[std::size_t(was.column)].field, was.entered, true);
    return true;
}

// --- Keys and mouse

bool List::takeKey(const screen::Input& input)
{
    if (editing()) return takeEditorKey(input.key) || input.key == Key::Delete || input.key == Key::Insert;
    int page = input.value > 1 ? input.value - 1 : usualPage;
    switch (input.key) {
    case Key::Up: move(-1); return true;
    case Key::Down: move(1); return true;
    case Key::PageUp: move(-page); return true;
    case Key::PageDown: move(page); return true;
    case Key::Home:
    case Key::Ctrl + Key::Home: first(); return true;
    case Key::End:
    case Key::Ctrl + Key::End: last(); return true;
    case Key::Left: sideways = std::max(sideways - 1, 0); return true;
    case Key::Right: sideways = std::min(sideways + 1, int(sight.size()) - 1); return true;
    case menuKey: showMenu(false); return true;
    case Key::Enter: return choose();
    default: return false;
    }
}

// The window's commands are for its rows, not for those of another list or a tree beside it.
bool List::isAlone() const
{
    return std::ranges::none_of(window().controls(), [&](const Control* c) {
        return c != this && c->look == screen::Look::List && static_cast<const List*>(c)->headers && c->inSight();
    });
}

bool List::choose()
{
    if (chosen && !empty()) chosen(window());
    return bool(chosen);
}

void List::click(const Column& column) { clicked(window(), column); }
void List::clickHeader(const Column& column) { headerClicked(window(), column); }

void List::showMenu(bool atMouse)
{
    bool ticked = window().period;
    window().prepare();                // the menu mirrors buttons that follow the row
    if (!ticked && window().period) {  // details that wait for the highlight to rest: no tick comes while the menu stands
        window().raise(Event::Timer);
        window().prepare();
    }
    Popup.ASK(atMouse ? nullptr : this);
}

void List::takeGesture(const screen::Input& input)
{
    Column* column =
        input.column >= 0 && input.column < std::ssize(sight) ? &columns[std::size_t(sight[std::size_t(input.column)])] : nullptr;
    switch (input.gesture) {
    case Gesture::More: return void(readMore(input.value));
    case Gesture::ColumnMoved: return moveColumn(input.column, input.value);
    case Gesture::HeaderClick:
        if (column) clickHeader(*column);
        return;
    case Gesture::ColumnResized:
        if (!column) return;
        column->width = std::max(input.value, 2);
        column->byHand = true;
        return;
    default: break;
    }
    auto was = editor;
    if (finishTyping()) return;
    if (input.gesture == Gesture::Jump) return jump(input.value, input.row);
    if (input.row >= 0) selectRow(input.row);
    if (input.gesture != Gesture::SelectRow) return takeRowGesture(input);
    if (column && input.row >= 0) click(*column);
    if (was.again) edit(columns[std::size_t(was.column)].field, was.entered, true);
}

void List::takeRowGesture(const screen::Input& input)
{
    switch (input.gesture) {
    case Gesture::DoubleClick:
        if (binds(Key::DoubleClick)) window().press(Key::DoubleClick);
        else if (!choose() && isAlone()) window().takeHotKey(command::change.key);  // Enter may be the window's: to pay, to approve
        return;
    case Gesture::ContextMenu: return showMenu(true);
    case Gesture::Toggle: return toggle();
    case Gesture::Drag: return void(window().raise(Event::Drag, this));
    case Gesture::Drop:
        if (!window().raise(Event::Drop, this)) dropped(window());
        return;
    default: return;
    }
}
