#include "platform/display/table.hpp"
#include <QApplication>
#include <QDrag>
#include <QMimeData>
#include <QMouseEvent>
#include <QToolTip>

using screen::Gesture;

namespace qt {
namespace {

constexpr int edgeReach = 4;
const QString rowType = "application/x-torvan-row";

}

int Table::edgeAt(QPoint at) const
{
    if (at.y() >= headerHeight()) return -1;
    for (const Span& span : spans())
        if (std::abs(span.left + span.width - at.x()) <= edgeReach) return span.column;
    return -1;
}

bool Table::onBranchMark(QPoint at) const
{
    int row = rowAt(at.y());
    if (!list->tree || row < 0 || !list->rows[row]->branch || spans().empty()) return false;
    int x = at.x() - spans().front().left - indentOf(*list->rows[row]);
    return x >= 0 && x <= levelIndent + 2;
}

// The window's own tip, or else the text that the column is too narrow for.
QString Table::tipAt(QPoint at) const
{
    int row = rowAt(at.y()), column = columnAt(at.x());
    if (column < 0) return {};
    auto tipOr = [&](const std::string& tip, const std::string& words, int taken) {
        bool cutShort = fontMetrics().horizontalAdvance(str(words)) > widths[column] - taken - 2 * cellPadding;
        return str(!tip.empty() || !cutShort ? tip : words);
    };
    const screen::ColumnState& state = list->columns[column];
    if (at.y() < headerHeight()) return tipOr(state.tip, state.header, 0);
    if (row < 0 || column >= int(list->rows[row]->cells.size())) return {};
    const screen::Cell& cell = list->rows[row]->cells[column];
    int indent = column == treeColumn() ? indentOf(*list->rows[row]) + levelIndent + iconSide : 0;
    return tipOr(cell.tip, cell.text, indent + (state.icon ? iconSide : 0));
}

bool Table::viewportEvent(QEvent* event)
{
    if (event->type() == QEvent::ToolTip) {
        auto* help = static_cast<QHelpEvent*>(event);
        QString tip = tipAt(help->pos());
        QToolTip::showText(help->globalPos(), tip.isEmpty() ? toolTip() : tipOf(tip), viewport(),
                           QRect(help->pos() - QPoint(8, 8), QSize(16, 16)));
        return true;
    }
    return QAbstractScrollArea::viewportEvent(event);
}

void Table::mousePressEvent(QMouseEvent* event)
{
    pressedAt = event->pos();
    int row = rowAt(pressedAt.y()), column = columnAt(pressedAt.x()), edge = edgeAt(pressedAt);
    if (event->button() == Qt::RightButton) return report({.gesture = Gesture::ContextMenu, .row = row, .column = column});
    if (event->button() != Qt::LeftButton) return;
    if (pressedAt.y() < headerHeight()) {
        pulledColumn = edge >= 0 ? edge : column;
        if (pulledColumn < 0) return;
        pull = edge >= 0 ? Pull::Width : Pull::Header;
        pulledWidth = widths[pulledColumn];
        return viewport()->update();
    }
    if (row < 0) return report({.gesture = Gesture::Focus});
    pressedPlace = list->origin + row;
    if (onBranchMark(pressedAt)) return report({.gesture = Gesture::Toggle, .row = row});
    if (!list->dragIdentifier.empty()) pull = Pull::Row;
    pulledRow = row;
    report({.gesture = Gesture::SelectRow, .row = row, .column = column});
}

void Table::mouseMoveEvent(QMouseEvent* event)
{
    QPoint moved = event->pos() - pressedAt;
    bool far = moved.manhattanLength() >= QApplication::startDragDistance();
    if (!(event->buttons() & Qt::LeftButton) || pull == Pull::None)
        viewport()->setCursor(edgeAt(event->pos()) >= 0 ? Qt::SplitHCursor : Qt::ArrowCursor);
    else if (pull == Pull::Width && pulledColumn < int(widths.size())) {
        widths[pulledColumn] = std::max(iconSide, pulledWidth + moved.x());
        arrange();
    } else if (pull == Pull::Header && far) {
        targetColumn = columnAt(event->pos().x());
        viewport()->update();
    } else if (pull == Pull::Row && far) startDrag();
}

void Table::mouseReleaseEvent(QMouseEvent*)
{
    Pull ended = std::exchange(pull, Pull::None);
    int target = std::exchange(targetColumn, -1);
    viewport()->update();
    if (pulledColumn >= int(widths.size())) return;
    if (ended == Pull::Width && widths[pulledColumn] != pulledWidth) {
        sizedByHand = true;
        int wide = qRound((widths[pulledColumn] - 2 * cellPadding) * 100.0 / characters(font(), 100));
        report({.gesture = Gesture::ColumnResized, .column = pulledColumn, .value = std::max(1, wide)});
    } else if (ended == Pull::Header && target < 0) report({.gesture = Gesture::HeaderClick, .column = pulledColumn});
    else if (ended == Pull::Header && target != pulledColumn)
        report({.gesture = Gesture::ColumnMoved, .column = pulledColumn, .value = target});
}

void Table::mouseDoubleClickEvent(QMouseEvent* event)
{
    int row = rowAt(event->pos().y());
    if (row < 0 || event->button() != Qt::LeftButton || onBranchMark(event->pos())) return mousePressEvent(event);
    report({.gesture = Gesture::DoubleClick, .row = row, .column = columnAt(event->pos().x())});
}

void Table::startDrag()
{
    pull = Pull::None;
    report({.gesture = Gesture::Drag, .row = pulledRow, .typed = list->dragIdentifier});
    auto* drag = new QDrag(this);
    auto* load = new QMimeData;
    load->setData(rowType, QByteArray::fromStdString(list->dragIdentifier));
    drag->setMimeData(load);
    drag->setPixmap(viewport()->grab(QRect(0, rowTop(pulledRow), std::min(240, viewport()->width()), rowHeight())));
    drag->exec(Qt::CopyAction);
}

void Table::dragEnterEvent(QDragEnterEvent* event)
{
    std::string identifier = event->mimeData()->data(rowType).toStdString();
    bool wanted = std::ranges::any_of(split(list->dropIdentifiers, '|'), [&](text one) { return same(one, identifier); });
    event->setAccepted(wanted && dynamic_cast<Table*>(event->source()));
}

void Table::dragMoveEvent(QDragMoveEvent* event)
{
    int y = int(event->position().y());
    if (y < headerHeight() + gap) scrollTo(list->origin + firstRow() - 1);
    if (y > viewport()->height() - gap) scrollTo(list->origin + firstRow() + 1);
    targetRow = rowAt(y);
    viewport()->update();
    event->accept();
}

void Table::dragLeaveEvent(QDragLeaveEvent*)
{
    targetRow = -1;
    viewport()->update();
}

void Table::dropEvent(QDropEvent* event)
{
    dragLeaveEvent(nullptr);
    auto* source = dynamic_cast<Table*>(event->source());
    if (!source) return;
    report({.gesture = Gesture::Drop,
            .row = rowAt(int(event->position().y())),
            .typed = source->list->dragIdentifier,
            .from = source->number,
            .fromRow = source->pulledRow});
    event->accept();
}

}
