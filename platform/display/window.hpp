// Mirrors one window: its controls, their places, the focus; decides which keys stay in a field.
#pragma once
#include "platform/display/frame.hpp"
#include "platform/display/places.hpp"
#include <QPointer>

class QScrollArea;

namespace qt {

class WindowView final : public Frame {
public:
    WindowView(QWidget* workspace, Report);
    ~WindowView() override;
    void mirror(std::shared_ptr<const screen::WindowState>);
    void takePassedKeys();          // once it shows: a drop list opens where it stands
    void place(const QRect& over);  // when it first shows
    void follow(QPoint centre);     // by which the workspace's has moved
    void fit();                     // after the workspace or what shows has changed
    void setBlocked(bool);
    void tell(screen::Input);    // adds the window and the field with the focus
    void tellTyping();           // before something else than its own input may reach the window
    bool claims(int key) const;  // as an alert or an access letter
    bool standsAside() const { return state->aside && !blocked; }
    int keyed() const { return byKey ? focus : 0; }  // the control with the focus, unless the mouse was used last
    QSize leastAt(int width);
    QPoint cornerBelow(int control) const;  // on the screen

    void take(const screen::Stroke&) override;
    void restoreFocus() override;

private:
    void command(Command) override;
    void movedByHand() override;
    QSize leastOuter() const override;
    QSize wishedOuter();
    bool eventFilter(QObject*, QEvent*) override;
    void click(int control, const QMouseEvent&);
    bool mirrorControls(const screen::WindowState&, bool focusMoved);
    void rebuild(const screen::Place&);
    void showTitle();
    void followFocus();
    void growToLeast();
    void pinFeet();
    void pin(QWidget* foot, bool pinned, int bottom);
    void reveal(QWidget*);
    void moveFocus(int control);
    void settle();
    bool stretches() const;
    bool hasList() const;
    View* viewOf(int control) const;
    std::string position() const;

    Report report;
    std::shared_ptr<const screen::WindowState> state;
    QScrollArea* const scroll;  // the last resort on a screen that is too small
    QWidget* const content;
    QWidget* const veil;
    std::map<QObject*, QPointer<QWidget>> backings;  // under each foot that is or was pinned over the rest
    Controls controls;
    std::map<QObject*, int> controlOfWidget;
    std::unique_ptr<Places> places;
    int focus = 0, clickedInto = 0;
    std::int64_t passedTurn = 0;
    bool placesTouched = false;  // a tab or splitter was moved, which the window may refuse
    bool blocked = false, byKey = false, sizedByHand = false, fills = false;
    int wishedHeight = 0;  // when it was last fitted
    QRect normal;          // where it stands while it is not maximised
};

}
