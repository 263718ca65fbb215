#include "platform/display/panels.hpp"
#include <QBoxLayout>
#include <QEvent>
#include <QPainter>
#include <QTabBar>

namespace qt {
namespace {

constexpr int whole = 1000;

}

GroupPanel::GroupPanel(QWidget* parent) : QWidget(parent), column(new QVBoxLayout(this))
{
    column->setContentsMargins({});
    column->setSpacing(lineGap);
    column->setAlignment(Qt::AlignTop);
}

QFont GroupPanel::titleFont() const
{
    QFont bold = font();
    bold.setBold(true);
    bold.setPixelSize(12);
    return bold;
}

void GroupPanel::setTitle(const QString& next, QColor colour)
{
    if (next == title && colour == ink) return;
    title = next;
    ink = colour;
    column->setContentsMargins(title.isEmpty() ? QMargins() : QMargins(margin, fontMetrics().height() + 2, margin, gap));
    update();
}

QSize GroupPanel::minimumSizeHint() const
{
    return QWidget::minimumSizeHint().expandedTo(
        {title.isEmpty() ? 0 : QFontMetrics(titleFont()).horizontalAdvance(title) + 3 * margin, 0});
}

void GroupPanel::paintEvent(QPaintEvent*)
{
    if (title.isEmpty()) return;
    QPainter painter(this);
    int line = fontMetrics().height();
    drawPanel(painter, rect().adjusted(0, line / 2, 0, 0), Qt::transparent, colour::desk);
    painter.setFont(titleFont());
    QRect words(margin - 3, 0, painter.fontMetrics().size(Qt::TextShowMnemonic, title).width() + 8, line);
    painter.fillRect(words, QColor(colour::window));
    painter.setPen(isEnabled() ? ink : colour::faint);
    painter.drawText(words, int(Qt::AlignCenter) | Qt::TextShowMnemonic, title);
}

ButtonFlow::ButtonFlow(QWidget* parent) : QWidget(parent) { setSizePolicy(QSizePolicy::Preferred, QSizePolicy::Fixed); }

QSize ButtonFlow::sizeHint() const { return {inOneLine.width(), neededHeight}; }

QSize ButtonFlow::minimumSizeHint() const { return {std::min(inOneLine.width(), unbrokenWidth), neededHeight}; }

void ButtonFlow::arrange()
{
    QSize line(-lineGap, 0);
    for (QWidget* item : items)
        if (item && !item->isHidden())
            line = {line.width() + item->sizeHint().width() + lineGap, std::max(line.height(), item->sizeHint().height())};
    int room = testAttribute(Qt::WA_Resized) ? width() : line.width(), x = 0, y = 0, rest = line.width();
    for (QWidget* item : items) {
        if (!item && rest <= room && x + rest > room) y += line.height() + lineGap;
        if (!item && rest <= room) x = room - rest;
        if (!item || item->isHidden()) continue;
        QSize size = item->sizeHint();
        if (x && x + size.width() > room) {
            x = 0;
            y += line.height() + lineGap;
        }
        item->setGeometry(x, y, size.width(), line.height());
        x += size.width() + lineGap;
        rest -= size.width() + lineGap;
    }
    if (line == inOneLine && y + line.height() == neededHeight) return;
    inOneLine = line;
    neededHeight = y + line.height();
    updateGeometry();
}

Pages::Pages(QWidget* parent) : QStackedWidget(parent) { connect(this, &QStackedWidget::currentChanged, this, &QWidget::updateGeometry); }

QSize Pages::minimumSizeHint() const { return currentWidget() ? currentWidget()->minimumSizeHint() : QSize(); }

TabPanel::TabPanel(QWidget* parent) : QWidget(parent), bar(new QTabBar(this)), pages(new Pages(this))
{
    auto* column = new QVBoxLayout(this);
    column->setContentsMargins({});
    column->setSpacing(0);
    column->addWidget(bar);
    column->addWidget(pages);
    bar->setFocusPolicy(Qt::NoFocus);
    bar->setExpanding(false);
    bar->setUsesScrollButtons(false);
    bar->setElideMode(Qt::ElideRight);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

void TabPanel::paintEvent(QPaintEvent*) { QPainter(this).fillRect(0, bar->height() - 1, width(), 1, QColor(colour::border)); }

SplitPanel::SplitPanel(bool vertical, QWidget* parent, std::function<void(int)> moved)
    : QSplitter(vertical ? Qt::Vertical : Qt::Horizontal, parent), moved(std::move(moved))
{
    setChildrenCollapsible(false);
    setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Expanding);
}

QSplitterHandle* SplitPanel::createHandle()
{
    QSplitterHandle* handle = QSplitter::createHandle();
    handle->installEventFilter(this);
    return handle;
}

bool SplitPanel::eventFilter(QObject*, QEvent* event)
{
    if (event->type() == QEvent::MouseButtonPress) held = true;
    if (event->type() != QEvent::MouseButtonRelease) return false;
    held = false;
    QList<int> sides = sizes();
    share = std::clamp(sides[0] * whole / std::max(1, sides[0] + sides[1]), 1, whole - 1);
    moved(share);
    return false;
}

void SplitPanel::setShare(int thousandths)
{
    if (thousandths) share = thousandths;
    divide();
}

void SplitPanel::resizeEvent(QResizeEvent* event)
{
    QSplitter::resizeEvent(event);
    divide();
}

void SplitPanel::divide()
{
    if (held || !share || count() != 2) return;
    int length = (orientation() == Qt::Vertical ? height() : width()) - handleWidth();
    setSizes({length * share / whole, length - length * share / whole});
}

}
