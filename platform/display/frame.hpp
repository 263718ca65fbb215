// A window inside the main window: title bar, shadow, moving and sizing by mouse.
#pragma once
#include "platform/display/theme.hpp"
#include <QIcon>
#include <QWidget>

namespace qt {

class Frame : public QWidget {
public:
    enum class Command { None, Minimise, Maximise, Close };
    static constexpr int shadow = 10, titleHeight = 28;

    explicit Frame(QWidget* workspace);
    void setActive(bool);
    QRect outer() const { return geometry().marginsRemoved({shadow, shadow, shadow, shadow}); }  // without the shadow
    void setOuter(const QRect&);  // moved and cut so that it lies within the workspace
    static QSize framed(QSize content) { return content + QSize(2, titleHeight + 1); }

    virtual void take(const screen::Stroke&) = 0;
    virtual void restoreFocus() = 0;

protected:
    void setTitle(const QString&, const QIcon&, std::vector<Command> buttons);
    virtual void command(Command) = 0;
    virtual void movedByHand() {}
    virtual QSize leastOuter() const = 0;
    QWidget* const body;
    bool active = false, maximised = false, sizable = false;

private:
    void paintEvent(QPaintEvent*) override;
    void resizeEvent(QResizeEvent*) override;
    void mousePressEvent(QMouseEvent*) override;
    void mouseMoveEvent(QMouseEvent*) override;
    void mouseReleaseEvent(QMouseEvent*) override;
    void mouseDoubleClickEvent(QMouseEvent*) override;
    void leaveEvent(QEvent*) override;
    void paintButton(QPainter&, Command, QColor ink) const;
    QRect titleBar() const { return {shadow, shadow, width() - 2 * shadow, titleHeight}; }
    QRect areaOf(Command) const;
    Command commandAt(QPoint) const;
    Qt::Edges edgesAt(QPoint) const;
    void pull(QPoint by);

    QString title;
    QIcon icon;
    std::vector<Command> buttons;
    Command hovered = Command::None, pressed = Command::None;
    bool pulling = false;
    Qt::Edges pulledEdges;  // none: the whole window
    QPoint pressedAt;
    QRect outerAtPress;
};

}
