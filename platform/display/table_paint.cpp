#include "platform/display/icons.hpp"
#include "platform/display/table.hpp"
#include <QPainter>

using screen::Align, screen::Cell, screen::ColumnState;

namespace qt {
namespace {

constexpr QRgb dimmingAlpha = 0xa0000000;

int flagsOf(Align align)
{
    return int(Qt::AlignVCenter | (align == Align::Right ? Qt::AlignRight : align == Align::Centre ? Qt::AlignHCenter : Qt::AlignLeft));
}

bool readable(QColor ink, QColor ground) { return std::abs(qGray(ink.rgb()) - qGray(ground.rgb())) > 60; }

void write(QPainter& painter, QRect room, Align align, const QString& words, bool bold)
{
    QFont font = painter.font();
    if (font.bold() != bold) {
        font.setBold(bold);
        painter.setFont(font);
    }
    QStringList lines = words.split(u'\n');
    if (lines.size() * painter.fontMetrics().height() > room.height()) lines = QStringList{words.simplified()};
    for (QString& line : lines) line = painter.fontMetrics().elidedText(line, Qt::ElideRight, room.width());
    painter.drawText(room, flagsOf(align), lines.join(u'\n'));
}

}

void Table::paintEvent(QPaintEvent*)
{
    painted = true;
    QPainter painter(viewport());
    painter.setFont(font());
    QRect all = viewport()->rect();
    int end = std::min(rowCount(), firstRow() + rowsInSight() + 1);
    painter.fillRect(all, QColor(colour::paper));
    painter.fillRect(0, 0, all.width(), headerHeight(), QColor(colour::header));
    for (int row = firstRow(); row < end; ++row) painter.fillRect(0, rowTop(row), all.width(), rowHeight(), rowColour(row));
    std::vector<Span> columns = spans();
    for (bool fixed : {false, true}) {
        for (const Span& span : columns) {
            if (span.fixed != fixed || span.left > all.right() || span.left + span.width < 0) continue;
            if (headerHeight()) paintHeader(painter, span);
            for (int row = firstRow(); row < end; ++row) paintCell(painter, row, span);
        }
        if (headerHeight()) paintGroups(painter, columns, fixed);
    }
    if (headerHeight()) painter.fillRect(0, headerHeight() - 1, all.width(), 1, QColor(colour::border));
    paintMarks(painter);
    if (!isEnabled()) painter.fillRect(all, QColor::fromRgba(colour::window | dimmingAlpha));
    if (rowCount()) return;
    painter.setFont(font());
    painter.setPen(QColor(colour::quiet));
    painter.drawText(all.adjusted(margin, headerHeight(), -margin, 0), int(Qt::AlignCenter) | Qt::TextWordWrap, str(list->emptyText));
}

void Table::repaintAll()
{
    update();
    viewport()->update();
}

QColor Table::rowColour(int row) const
{
    if (row != list->selected) return (list->origin + row) % 2 && !list->tree ? colour::stripe : colour::paper;
    return hasFocus() || editing() ? colour::chosen : colour::resting;
}

void Table::paintHeader(QPainter& painter, const Span& span) const
{
    const ColumnState& column = list->columns[span.column];
    QRect area(span.left, 0, span.width, headerHeight());
    painter.fillRect(area, QColor(pull == Pull::Header && span.column == pulledColumn ? colour::chosen : colour::header));
    if (!column.group.empty()) area.setTop(headerHeight() / 2);
    painter.fillRect(area.right(), area.top(), 1, area.height(), QColor(colour::line));
    QString header = str(column.header);
    int spare = span.width - fontMetrics().size(0, header).width() * (column.sorted ? 1.1 : 1);
    int padding = std::clamp(spare / 2, 1, cellPadding);
    QRect room = area.adjusted(padding, 0, -padding - (spare > 2 * cellPadding), -1);
    if (column.sorted && spare >= sortMarkWidth + 2 * cellPadding) {
        int x = column.align == Align::Right ? span.left + spare - cellPadding - sortMarkWidth / 2 : room.right() - 3;
        QPointF centre(x, room.center().y() + 1);
        drawChevron(painter, centre, column.descending ? Qt::DownArrow : Qt::UpArrow, colour::accent);
    }
    painter.setPen(QColor(column.sorted ? colour::accent : colour::title));
    write(painter, room, column.align, header, column.sorted);
}

void Table::paintGroups(QPainter& painter, const std::vector<Span>& columns, bool fixed) const
{
    for (auto first = columns.begin(); first != columns.end();) {
        const std::string& group = list->columns[first->column].group;
        auto end = std::find_if(first, columns.end(), [&](const Span& span) { return list->columns[span.column].group != group; });
        QRect area(QPoint(first->left, 0), QPoint(std::prev(end)->left + std::prev(end)->width - 1, headerHeight() / 2));
        if (!group.empty() && first->fixed == fixed) {
            painter.fillRect(area.left(), area.bottom(), area.width(), 1, QColor(colour::line));
            painter.fillRect(area.right(), 0, 1, area.height(), QColor(colour::line));
            painter.setPen(QColor(colour::title));
            write(painter, area, Align::Centre, str(group), false);
        }
        first = end;
    }
}

void Table::paintCell(QPainter& painter, int rowNumber, const Span& span) const
{
    static const Cell none;
    const screen::Row& row = *list->rows[rowNumber];
    const Cell& cell = span.column < int(row.cells.size()) ? row.cells[span.column] : none;
    const ColumnState& column = list->columns[span.column];
    bool selected = rowNumber == list->selected;
    QRect area(span.left, rowTop(rowNumber), span.width, rowHeight());
    QColor ground = colourOf(selected ? cell.selectedBackground : cell.background, rowColour(rowNumber));
    painter.fillRect(area, ground);
    if (!list->tree) painter.fillRect(area.right(), area.top(), 1, area.height(), QColor(0, 0, 0, 16));
    QRect room = area.adjusted(cellPadding, 0, -cellPadding - 1, 0);
    if (span.column == treeColumn()) {
        room.setLeft(span.left + indentOf(row) + levelIndent + 2);
        QPointF mark(room.left() - levelIndent / 2.0, QRectF(area).center().y());
        if (row.branch) drawChevron(painter, mark, row.open ? Qt::DownArrow : Qt::RightArrow, colour::quiet);
        if (row.treeIcon) paintIcon(painter, row.treeIcon, room, false);
    }
    if (cell.icon || (column.icon && span.column != treeColumn()))
        paintIcon(painter, cell.icon, room, cell.text.empty() && column.width < 6);
    QColor ink = colourOf(cell.colour, colour::ink);
    if (selected) {
        if (QColor wished = colourOf(cell.selectedColour, ink); readable(wished, ground)) ink = wished;
        if (!readable(ink, ground)) ink = readable(colour::ink, ground) ? colour::ink : colour::paper;
    }
    painter.setPen(ink);
    if (!cell.text.empty()) write(painter, room, column.align, str(cell.text), cell.bold);
}

void Table::paintIcon(QPainter& painter, int icon, QRect& room, bool alone) const
{
    QRect area(room.left() + (alone ? (room.width() - iconSide) / 2 : 0), room.top() + (room.height() - iconSide) / 2, iconSide, iconSide);
    if (icon >= 1 && icon <= int(list->icons.size())) iconNamed(list->icons[icon - 1]).paint(&painter, area);
    room.setLeft(area.right() + cellPadding);
}

// The frame of the selected row, and where a dragged row or column would land.
void Table::paintMarks(QPainter& painter) const
{
    auto frame = [&](int row, int left, int width, double thickness) {
        if (row >= firstRow()) drawPanel(painter, QRect(left, rowTop(row), width, rowHeight()), Qt::transparent, colour::accent, thickness);
    };
    if (hasFocus()) frame(list->selected, 0, viewport()->width(), 1);
    frame(targetRow, 0, viewport()->width(), 2);
    for (const Span& span : spans()) {
        if (span.column == list->selectedColumn && hasFocus()) frame(list->selected, span.left, span.width, 2);
        if (span.column != targetColumn || targetColumn == pulledColumn) continue;
        painter.fillRect(span.left + (targetColumn > pulledColumn ? span.width - 2 : 0), 0, 2, viewport()->height(),
                         QColor(colour::accent));
    }
}

}
