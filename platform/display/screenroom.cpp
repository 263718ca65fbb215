#include "platform/display/screenroom.hpp"
#include <QGuiApplication>
#include <QScreen>
#include <QTimer>
#include <memory>

namespace qt {
namespace {

constexpr std::chrono::milliseconds managerPatience{300};
constexpr QMargins roomForFrame{24, 48, 24, 24};

QMargins frameOf(const QWidget& window)
{
    const QRect inner = window.geometry(), outer = window.frameGeometry();
    return {inner.left() - outer.left(), inner.top() - outer.top(), outer.right() - inner.right(), outer.bottom() - inner.bottom()};
}

}

QRect placeIn(QRect now, QRect before, QRect frame)
{
    if (frame == before) return now;
    frame.setSize(frame.size().boundedTo(now.size()));
    frame.moveTo(std::clamp(frame.x(), now.left(), now.right() + 1 - frame.width()),
                 std::clamp(frame.y(), now.top(), now.bottom() + 1 - frame.height()));
    return frame;
}

void fillScreen(QWidget& window)
{
    const QRect room = window.screen()->availableGeometry();
    window.setGeometry(room.marginsRemoved(roomForFrame));  // what un-maximising gives
    window.showMaximized();

    // A window manager is left its time to maximise, and to follow the screen; what it did not do is done here.
    auto* later = new QTimer(&window);
    later->setSingleShot(true);
    later->setInterval(managerPatience);
    auto filled = std::make_shared<QRect>(room.marginsRemoved(roomForFrame));
    QObject::connect(later, &QTimer::timeout, &window, [&window, filled] {
        const QRect now = window.screen()->availableGeometry(), frame = window.frameGeometry(), place = placeIn(now, *filled, frame);
        if (place != frame) window.setGeometry(place.marginsRemoved(frameOf(window)));
        *filled = now;
    });
    auto watch = [later](QScreen* screen) {
        QObject::connect(screen, &QScreen::availableGeometryChanged, later, qOverload<>(&QTimer::start));
        later->start();
    };
    for (QScreen* screen : QGuiApplication::screens()) watch(screen);
    QObject::connect(qApp, &QGuiApplication::screenAdded, later, watch);
    QObject::connect(qApp, &QGuiApplication::screenRemoved, later, qOverload<>(&QTimer::start));
}

}
