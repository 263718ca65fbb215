#include "platform/display/table.hpp"
#include "platform/display/keys.hpp"
#include "platform/display/views.hpp"
#include <QScrollBar>
#include <numeric>

using screen::ColumnState, screen::Gesture;

namespace qt {
namespace {

constexpr int usualRowHeight = 11;  // in eighths of a character's height
constexpr int usualLines = 12, fewestLines = 2, rowsInNotch = 3, neighboursInSight = 3, widestWish = 1200, narrowestList = 120;

class ListView final : public View {
public:
    ListView(QWidget* parent, Report report) : View(std::move(report)), table(new Table(parent, [this](auto input) { tell(input); }))
    {
        widget = table;
        label = new Label(parent);
        QObject::connect(table->editor, &QLineEdit::textEdited, [this] { edited = true; });
    }
    bool uses(const screen::Stroke& stroke) const override { return table->editing() && editsText(stroke); }
    QPoint popupCorner() const override { return table->belowSelection(); }
    void takeFocus(bool) override { (table->editing() ? static_cast<QWidget*>(table->editor) : table)->setFocus(); }

    void take(const screen::Stroke& stroke) override
    {
        if (table->editing()) table->editor->type(stroke);
    }

    void describe(screen::Input& input) override
    {
        if (table->editing()) describeText(input, table->editor->text(), table->editor->cursorPosition());
        if (input.gesture != Gesture::KeyPress) return;
        input.value = table->rowsInSight();
        table->revealSelection();
    }

private:
    void apply(const screen::ControlState& now, const screen::ControlState&) override
    {
        label->set(str(now.caption));
        table->mirror(now);
        auto cell = table->editing() ? std::pair(now.list->origin + now.list->selected, now.list->editedColumn) : noCell;
        bool another = std::exchange(editedCell, cell) != cell;
        if (cell == noCell) return;
        table->editor->setPicture(now.list->editedPicture, 0);
        if (!news(now.list->edited) && !another) return;
        showText(*table->editor, str(now.list->edited));
        table->editor->selectAll();
        table->editor->untouched = true;
    }
    static constexpr std::pair<std::int64_t, int> noCell{0, -1};
    Table* table;
    std::pair<std::int64_t, int> editedCell = noCell;
};

}

std::unique_ptr<View> makeListView(QWidget* parent, Report report) { return std::make_unique<ListView>(parent, std::move(report)); }

Table::Table(QWidget* parent, Report report)
    : QAbstractScrollArea(parent), editor(new LineField(viewport())), report(std::move(report)), list(std::make_shared<screen::ListState>())
{
    editor->hide();
    setAcceptDrops(true);
    viewport()->setMouseTracking(true);
    horizontalScrollBar()->setSingleStep(40);
    // Rows that come while the slider is held would move it from under the mouse.
    connect(verticalScrollBar(), &QScrollBar::sliderReleased, this, &Table::arrange);
    connect(verticalScrollBar(), &QScrollBar::sliderPressed, this, [this] { jumping = false; });  // the window may have refused the last
}

void Table::mirror(const screen::ControlState& state)
{
    number = state.number;
    wishedLines = state.lines > 1 ? state.lines : usualLines;
    wishedCharacters = state.width;
    if (!state.list || state.list == list) return;
    auto before = std::exchange(list, state.list);
    bool landed = std::exchange(jumping, false);
    if (list->font != before->font || list->fontSize != before->fontSize) setFont(fontOf({.size = list->fontSize, .font = list->font}));
    if (list->columns.size() != before->columns.size()) updateGeometry();
    measureContents(*before);
    bool otherRows = list->origin != before->origin || list->rows.size() != before->rows.size();
    if (otherRows || list->above != before->above || list->below != before->below) asked = false;
    bool apart = top + rowsInSight() < list->origin || top > list->origin + rowCount();
    if (apart) top = list->origin + firstRow();
    bool moved = list->origin + list->selected != before->origin + before->selected;
    bool wasAway = before->selected < 0 && !before->rows.empty() && otherRows;
    if (landed) top = list->origin + std::max(list->selected, 0);
    else if (ledElsewhere(*before)) revealSelection(neighboursInSight);
    else if ((moved && !wasAway) || list->editedColumn != before->editedColumn) revealSelection();
    if (landed && wishedWay != jumpedTo) goWay(wishedWay);
    arrange();
    if (list->selectedColumn != before->selectedColumn) revealColumn(list->selectedColumn);
    if (list->editedColumn != before->editedColumn) revealColumn(list->editedColumn);
}

// By a search, a saved record or a whole page: the person has yet to find the row with his eyes. One that he points at stays under the mouse.
bool Table::ledElsewhere(const screen::ListState& before) const
{
    if (list->selected < 0) return false;
    const std::int64_t place = list->origin + list->selected, placeBefore = before.origin + before.selected;
    if (before.selected < 0) return before.rows.empty();
    if (place != placeBefore) return std::abs(place - placeBefore) > 1 && place != pressedPlace;
    const auto& now = list->rows[std::size_t(list->selected)]->cells;
    return list->origin != before.origin
           && !std::ranges::equal(now, before.rows[std::size_t(before.selected)]->cells, {}, &screen::Cell::text, &screen::Cell::text);
}

void Table::revealSelection(int neighbours)
{
    jumping = false;
    if (list->selected < 0) return;
    neighbours = std::min(neighbours, (rowsInSight() - 1) / 2);
    const int above = std::min(neighbours, list->selected), below = std::min(neighbours, rowCount() - 1 - list->selected);
    std::int64_t place = list->origin + list->selected;
    scrollTo(std::clamp(list->origin + firstRow(), place - rowsInSight() + 1 + below, place - above));
}

void Table::revealColumn(int column)
{
    int fixedWidth = 0;
    for (const Span& span : spans()) {
        if (span.fixed) fixedWidth += span.width;
        if (span.fixed || span.column != column) continue;
        int beyond = std::min(span.left - fixedWidth, std::max(0, span.left + span.width - viewport()->width()));
        horizontalScrollBar()->setValue(horizontalScrollBar()->value() + beyond);
    }
}

QPoint Table::belowSelection() const { return {width() / 4, std::clamp(rowTop(list->selected + 1), 0, height())}; }

int Table::rowsInSight() const { return std::max(1, (viewport()->height() - headerHeight()) / rowHeight()); }

int Table::firstRow() const { return int(std::clamp<std::int64_t>(top - list->origin, 0, std::max(0, rowCount() - rowsInSight()))); }

int Table::rowHeight() const
{
    int line = fontMetrics().height();
    return std::max(line, (line + 4) * (list->rowHeight ? list->rowHeight : usualRowHeight) / usualRowHeight);
}

int Table::headerHeight() const
{
    auto any = [&](auto test) { return std::ranges::any_of(list->columns, [&](const ColumnState& c) { return c.width && test(c); }); };
    if (!list->headers || !any([](auto& c) { return !c.header.empty(); })) return 0;
    bool twoLines = any([](auto& c) { return !c.group.empty() || c.header.find('\n') != text::npos; });
    return (twoLines ? 2 : 1) * (fontMetrics().height() + 2) + 4;
}

int Table::rowAt(int y) const
{
    int row = firstRow() + (y - headerHeight()) / rowHeight();
    return y < headerHeight() || row >= rowCount() ? -1 : row;
}

int Table::columnAt(int x) const
{
    for (const Span& span : spans())
        if (x >= span.left && x < span.left + span.width) return span.column;
    return -1;
}

int Table::treeColumn() const
{
    auto first = std::ranges::find_if(list->columns, [](const ColumnState& column) { return column.width > 0; });
    return list->tree ? int(first - list->columns.begin()) : -1;
}

int Table::indentOf(const screen::Row& row) { return std::max(0, row.level - 1) * levelIndent; }

int Table::hiddenRows() const { return int(std::max<std::int64_t>(0, list->unreadAbove + rowCount() + list->unreadBelow - rowsInSight())); }

std::vector<Table::Span> Table::spans() const
{
    std::vector<Span> all;
    int left = 0;
    bool fixed = true;
    for (int column = 0; column < int(widths.size()); ++column) {
        if (!widths[column]) continue;
        fixed = fixed && list->columns[column].fixed;
        all.push_back({column, left - (fixed ? 0 : horizontalScrollBar()->value()), widths[column], fixed});
        left += widths[column];
    }
    return all;
}

QSize Table::sizeHint() const
{
    int width = 0;
    for (int column = 0; column < int(list->columns.size()); ++column) width += naturalWidth(column);
    if (wishedCharacters) width = characters(font(), wishedCharacters);
    return {std::clamp(width + 3 * margin, narrowestList, widestWish), headerHeight() + wishedLines * rowHeight() + 2 * frameWidth()};
}

QSize Table::minimumSizeHint() const { return {narrowestList, headerHeight() + fewestLines * rowHeight() + 2 * margin}; }

void Table::arrange()
{
    if (arranging) return;
    arranging = true;
    if (pull != Pull::Width || widths.size() != list->columns.size()) fitColumns();
    horizontalScrollBar()->setPageStep(viewport()->width());
    horizontalScrollBar()->setRange(0, std::max(0, std::reduce(widths.begin(), widths.end()) - viewport()->width()));
    if (QScrollBar* bar = verticalScrollBar(); !bar->isSliderDown()) {
        bar->setPageStep(rowsInSight());
        bar->setRange(0, hiddenRows());
        if (!jumping) bar->setValue(int(list->unreadAbove) + firstRow());
        askForMore();
    }
    arranging = false;
    placeEditor();
    viewport()->update();
}

void Table::scrollTo(std::int64_t place)
{
    int page = rowsInSight();
    top = list->origin
          + std::clamp<std::int64_t>(place - list->origin, list->above ? -page : 0,
                                     std::max(0, rowCount() - page) + (list->below ? page : 0));
    arrange();
}

void Table::askForMore()
{
    if (asked || jumping || !isVisible()) return;
    int page = rowsInSight();
    int wanted = list->above && top < list->origin ? -page : list->below && top + page > list->origin + rowCount() ? page : 0;
    if (!wanted) return;
    asked = true;
    tellLater({.gesture = Gesture::More, .value = wanted});
}

void Table::placeEditor()
{
    if (!editing() && editor->hasFocus()) setFocus();
    editor->setVisible(editing());
    for (const Span& span : spans())
        if (span.column == list->editedColumn)
            editor->setGeometry(span.left - 1, rowTop(list->selected) - 1, span.width + 1, rowHeight() + 2);
}

void Table::resizeEvent(QResizeEvent* event)
{
    int before = (event->oldSize().height() - headerHeight()) / rowHeight();
    bool wasInSight = list->origin + list->selected >= top && list->origin + list->selected - top < std::max(1, before);
    // Until the list shows it has no true height, so what was scrolled so far means nothing.
    if (!painted) {
        top = list->origin;
        wasInSight = true;
    }
    if (wasInSight) revealSelection();
    arranging = false;
    arrange();
}

void Table::scrollContentsBy(int, int down)
{
    if (arranging) return;
    if (down) followBar();
    else arrange();
}

// A step or a page goes on from the rows read; the slider may go anywhere.
void Table::followBar()
{
    const QScrollBar* bar = verticalScrollBar();
    std::int64_t row = bar->value() - list->unreadAbove;
    bool near = !bar->isSliderDown() && std::abs(row - firstRow()) <= rowsInSight();
    if (near) scrollTo(list->origin + row);
    else goWay(int(std::int64_t(bar->value()) * screen::wholeWay / std::max(1, bar->maximum())));
}

// One jump at a time: the next one goes to where the slider stands when this one is answered.
void Table::goWay(int way)
{
    wishedWay = way;
    if (jumping) return;
    std::int64_t row = (std::int64_t(hiddenRows()) * way + screen::wholeWay / 2) / screen::wholeWay - list->unreadAbove;
    if (row >= 0 && row <= std::max(0, rowCount() - rowsInSight())) return scrollTo(list->origin + row);
    jumping = true;
    jumpedTo = way;
    tellLater({.gesture = Gesture::Jump, .row = rowsInSight(), .value = way});
}

// Not from within the showing of a state: a report describes the window as it stands.
void Table::tellLater(screen::Input input)
{
    QMetaObject::invokeMethod(
        this, [this, input] { report(input); }, Qt::QueuedConnection);
}

void Table::wheelEvent(QWheelEvent* event)
{
    if (std::abs(event->angleDelta().x()) > std::abs(event->angleDelta().y())) return QAbstractScrollArea::wheelEvent(event);
    constexpr int perRow = QWheelEvent::DefaultDeltasPerStep / rowsInNotch;
    wheelRest += event->angleDelta().y();
    scrollTo(list->origin + firstRow() - wheelRest / perRow);
    wheelRest %= perRow;
}

}
