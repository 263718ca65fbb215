#include "platform/display/frame.hpp"
#include <QMouseEvent>
#include <QPainter>

namespace qt {
namespace {

constexpr int buttonWidth = 36, keptInSight = 80;

Qt::CursorShape cursorFor(Qt::Edges edges)
{
    bool across = edges & (Qt::LeftEdge | Qt::RightEdge), upright = edges & (Qt::TopEdge | Qt::BottomEdge);
    if (across && upright) return bool(edges & Qt::LeftEdge) == bool(edges & Qt::TopEdge) ? Qt::SizeFDiagCursor : Qt::SizeBDiagCursor;
    return across ? Qt::SizeHorCursor : upright ? Qt::SizeVerCursor : Qt::ArrowCursor;
}

}

Frame::Frame(QWidget* workspace) : QWidget(workspace), body(new QWidget(this))
{
    setMouseTracking(true);
    body->setAutoFillBackground(true);
    body->setCursor(Qt::ArrowCursor);
}

void Frame::setActive(bool now)
{
    if (std::exchange(active, now) != now) update();
}

void Frame::setTitle(const QString& words, const QIcon& picture, std::vector<Command> commands)
{
    if (words == title && picture.cacheKey() == icon.cacheKey() && commands == buttons) return;
    title = words;
    icon = picture;
    buttons = std::move(commands);
    update(titleBar());
}

void Frame::setOuter(const QRect& wished)
{
    QSize room = parentWidget()->size(), size = wished.size().boundedTo(room);
    QPoint corner(std::clamp(wished.x(), 0, room.width() - size.width()), std::clamp(wished.y(), 0, room.height() - size.height()));
    setGeometry(QRect(corner, size).marginsAdded({shadow, shadow, shadow, shadow}));
}

void Frame::resizeEvent(QResizeEvent*) { body->setGeometry(rect().adjusted(shadow + 1, shadow + titleHeight, -shadow - 1, -shadow - 1)); }

void Frame::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    QRect whole = rect().adjusted(shadow, shadow, -shadow, -shadow);
    painter.setRenderHint(QPainter::Antialiasing);
    for (int step = 1; step < shadow; ++step) {
        int strength = (shadow - step) * (shadow - step) * (active ? 6 : 3) / shadow;
        painter.setPen(QColor(20, 35, 60, strength));
        painter.drawRoundedRect(QRectF(whole).adjusted(0.5 - step, 1.5 - step * 0.8, step - 0.5, step - 0.5), step, step);
    }
    QColor bar = active ? colour::title : colour::resting, ink = active ? colour::paper : colour::quiet;
    painter.fillRect(whole, active ? bar : QColor(colour::border));
    painter.fillRect(titleBar().adjusted(1, 1, -1, 0), bar);
    QRect words = titleBar().adjusted(margin + 2, 0, -buttonWidth * int(buttons.size()), 0);
    if (!icon.isNull()) {
        QRect plate(words.left() - 4, words.top() + (titleHeight - iconSide - 4) / 2, iconSide + 4, iconSide + 4);
        drawPanel(painter, plate, colour::paper, {});
        icon.paint(&painter, plate.adjusted(2, 2, -2, -2));
        words.setLeft(plate.right() + margin);
    }
    QFont bold = font();
    bold.setBold(true);
    painter.setFont(bold);
    painter.setPen(ink);
    painter.drawText(words, Qt::AlignVCenter, painter.fontMetrics().elidedText(title, Qt::ElideRight, words.width()));
    for (Command button : buttons) paintButton(painter, button, ink);
}

void Frame::paintButton(QPainter& painter, Command button, QColor ink) const
{
    QRect area = areaOf(button);
    if (hovered == button) painter.fillRect(area, button == Command::Close ? QColor(colour::red) : QColor(128, 150, 180, 90));
    painter.setPen(QPen(hovered == Command::Close && button == hovered ? colour::paper : ink, 1));
    QRectF mark(area.center() + QPointF(-3.5, -3.5), QSizeF(9, 9));
    if (button == Command::Minimise) painter.drawLine(mark.bottomLeft() - QPointF(0, 4), mark.bottomRight() - QPointF(0, 4));
    else if (button == Command::Close)
        painter.drawLines({QLineF(mark.topLeft(), mark.bottomRight()), QLineF(mark.topRight(), mark.bottomLeft())});
    else if (!maximised) painter.drawRect(mark);
    else {
        painter.drawRect(mark.adjusted(0, 2, -2, 0));
        painter.drawPolyline(QPolygonF({mark.topLeft() + QPointF(2, 0), mark.topRight(), mark.bottomRight() - QPointF(0, 2)}));
    }
}

QRect Frame::areaOf(Command button) const
{
    int fromRight = int(buttons.end() - std::ranges::find(buttons, button));
    return {titleBar().right() + 1 - fromRight * buttonWidth, shadow, buttonWidth, titleHeight};
}

Frame::Command Frame::commandAt(QPoint at) const
{
    auto found = std::ranges::find_if(buttons, [&](Command button) { return areaOf(button).contains(at); });
    return found == buttons.end() ? Command::None : *found;
}

Qt::Edges Frame::edgesAt(QPoint at) const
{
    Qt::Edges edges;
    if (!sizable || maximised) return edges;
    edges.setFlag(Qt::LeftEdge, at.x() <= shadow).setFlag(Qt::RightEdge, at.x() >= width() - shadow - 1);
    return edges.setFlag(Qt::TopEdge, at.y() <= shadow).setFlag(Qt::BottomEdge, at.y() >= height() - shadow - 1);
}

void Frame::mousePressEvent(QMouseEvent* event)
{
    if (event->button() != Qt::LeftButton) return;
    pressed = commandAt(event->pos());
    pulledEdges = edgesAt(event->pos());
    pulling = pressed == Command::None && !maximised && (pulledEdges || titleBar().contains(event->pos()));
    pressedAt = event->globalPosition().toPoint();
    outerAtPress = outer();
}

void Frame::mouseMoveEvent(QMouseEvent* event)
{
    if (pulling && event->buttons() & Qt::LeftButton) return pull(event->globalPosition().toPoint() - pressedAt);
    setCursor(cursorFor(edgesAt(event->pos())));
    if (std::exchange(hovered, commandAt(event->pos())) != commandAt(event->pos())) update(titleBar());
}

void Frame::pull(QPoint by)
{
    QRect next = outerAtPress, room = parentWidget()->rect();
    if (!pulledEdges) {
        next.translate(by);
        return move(std::clamp(next.x(), keptInSight - next.width(), room.width() - keptInSight) - shadow,
                    std::clamp(next.y(), 0, std::max(0, room.height() - titleHeight)) - shadow);
    }
    QSize least = leastOuter();
    if (pulledEdges & Qt::LeftEdge) next.setLeft(std::min(next.left() + by.x(), next.right() + 1 - least.width()));
    if (pulledEdges & Qt::TopEdge) next.setTop(std::min(next.top() + by.y(), next.bottom() + 1 - least.height()));
    if (pulledEdges & Qt::RightEdge) next.setWidth(std::max(next.width() + by.x(), least.width()));
    if (pulledEdges & Qt::BottomEdge) next.setHeight(std::max(next.height() + by.y(), least.height()));
    setOuter(next & room);
}

void Frame::mouseReleaseEvent(QMouseEvent* event)
{
    Command button = std::exchange(pressed, Command::None);
    if (std::exchange(pulling, false) && outer() != outerAtPress) movedByHand();
    else if (button != Command::None && button == commandAt(event->pos())) command(button);
}

void Frame::mouseDoubleClickEvent(QMouseEvent* event)
{
    if (std::ranges::count(buttons, Command::Maximise) && titleBar().contains(event->pos()) && commandAt(event->pos()) == Command::None)
        command(Command::Maximise);
}

void Frame::leaveEvent(QEvent*)
{
    hovered = Command::None;
    update(titleBar());
}

}
