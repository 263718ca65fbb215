#include "platform/display/window.hpp"
#include "platform/display/icons.hpp"
#include "platform/display/keys.hpp"
#include <QApplication>
#include <QBoxLayout>
#include <QScrollArea>
#include <QScrollBar>
#include <fmt/format.h>

using screen::Gesture, screen::Look;

namespace qt {
namespace {

constexpr int narrowestWindow = 260;
constexpr int fillsFrom = 900;  // a thread's first window that wishes this width takes the whole workspace
constexpr int freeRim = 24;     // a window over another leaves this much of it in sight, if it can

QRect rectangleOf(const std::string& position)
{
    // As short numbers, so that nothing in a damaged text can overflow.
    QStringList numbers = str(position).split(u',');
    return numbers.size() == 4 ? QRect(numbers[0].toShort(), numbers[1].toShort(), numbers[2].toShort(), numbers[3].toShort()) : QRect();
}

}

WindowView::WindowView(QWidget* workspace, Report report)
    : Frame(workspace), report(std::move(report)), scroll(new QScrollArea(body)), content(new QWidget), veil(new QWidget(body))
{
    auto* layers = new QGridLayout(body);
    layers->setContentsMargins({});
    layers->setSizeConstraint(QLayout::SetNoConstraint);
    layers->addWidget(scroll, 0, 0);
    layers->addWidget(veil, 0, 0);
    (new QVBoxLayout(content))->setContentsMargins(margin, margin, margin, margin);
    scroll->setFrameShape(QFrame::NoFrame);
    scroll->setFocusPolicy(Qt::NoFocus);
    scroll->setWidgetResizable(true);
    scroll->setWidget(content);
    content->installEventFilter(this);
    veil->setAutoFillBackground(true);
    veil->setPalette(QPalette(Qt::white, QColor(225, 230, 237, 90)));
    veil->hide();
    sizable = true;
    for (QScrollBar* bar : {scroll->horizontalScrollBar(), scroll->verticalScrollBar()}) {
        connect(bar, &QScrollBar::valueChanged, this, &WindowView::pinFeet);
        connect(bar, &QScrollBar::rangeChanged, this, &WindowView::pinFeet, Qt::QueuedConnection);
    }
}

// The widgets call into their views until they are gone, so they go first.
WindowView::~WindowView()
{
    controlOfWidget.clear();
    backings.clear();
    content->removeEventFilter(this);
    places.reset();
    delete scroll;
}

View* WindowView::viewOf(int control) const
{
    auto found = controls.find(control);
    return found == controls.end() ? nullptr : found->second.view.get();
}

void WindowView::mirror(std::shared_ptr<const screen::WindowState> next)
{
    auto before = std::exchange(state, std::move(next));
    // When the window only follows a click, the caret stays where the person put it.
    bool turned = !before || state->focusTurn != before->focusTurn;
    if (turned && std::exchange(clickedInto, 0) == state->focus && state->focus) turned = false;
    bool anew = mirrorControls(*state, turned) || !before || state->layout != before->layout;
    if (anew) rebuild(state->layout ? *state->layout : screen::Place{.kind = screen::Place::Column});
    bool reshaped = (std::exchange(placesTouched, false) || anew || state->controls != before->controls) && places->refresh();
    reshaped = std::exchange(maximised, state->maximised) != state->maximised || reshaped;
    if (reshaped && isVisible()) fit();
    if (turned || focus != state->focus) followFocus();
    showTitle();
}

void WindowView::showTitle()
{
    std::vector<Command> commands;
    if (!state->below) commands.push_back(Command::Minimise);
    if (maximised || stretches()) commands.push_back(Command::Maximise);
    commands.push_back(Command::Close);
    setTitle(str(state->title), startsWith(state->icon, "qel") ? QIcon() : iconNamed(state->icon), commands);
}

void WindowView::takePassedKeys()
{
    View* view = viewOf(focus);
    if (std::exchange(passedTurn, state->passedTurn) == state->passedTurn || !view) return;
    for (const screen::Stroke& stroke : state->passed) view->take(stroke);
}

void WindowView::followFocus()
{
    moveFocus(state->focus);
    View* view = viewOf(focus);
    if (!view) return;
    places->bringForward(view->widget);
    QPointer<QWidget> holder = window()->focusWidget();
    view->takeFocus(true);
    if (!active && holder) holder->setFocus();
    reveal(view->widget);
}

void WindowView::reveal(QWidget* widget)
{
    int top = INT_MAX;  // of what is pinned
    for (auto& [foot, backing] : backings) {
        if (!backing->isVisible()) continue;
        if (static_cast<QWidget*>(foot)->isAncestorOf(widget)) return;
        top = std::min(top, backing->mapTo(scroll->viewport(), QPoint()).y());
    }
    scroll->ensureWidgetVisible(widget, 0, 0);
    // No further to the right than it must be: the labels and most fields stand on the left.
    const int left = widget->mapTo(content, QPoint(-margin, 0)).x(), right = left + widget->width() + 2 * margin;
    scroll->horizontalScrollBar()->setValue(std::min(left, right - scroll->viewport()->width()));
    QRect area(widget->mapTo(scroll->viewport(), QPoint()), widget->size());
    if (area.bottom() > top)
        scroll->verticalScrollBar()->setValue(scroll->verticalScrollBar()->value() + std::min(area.bottom() - top, area.top()));
}

// In a workspace that is too small even with the lists at their least, the totals and buttons stay and the rest scrolls behind them.
void WindowView::pinFeet()
{
    if (!places) return;
    const bool scrolls = scroll->horizontalScrollBar()->maximum() > 0 || scroll->verticalScrollBar()->maximum() > 0;
    const int room = scroll->viewport()->height();
    int bottom = room - margin;
    for (QWidget* foot : places->feet()) {
        if (!foot->isVisibleTo(content)) continue;
        pin(foot, scrolls && bottom - foot->height() > room / 3, bottom);
        bottom -= foot->height() + gap;
    }
}

// Of a foot that is wider than the room the right end stays, with the sums and Zapisz.
void WindowView::pin(QWidget* foot, bool pinned, int bottom)
{
    if (!pinned && (!backings.contains(foot) || backings[foot]->isHidden())) return;
    QWidget* around = foot->parentWidget();
    QPointer<QWidget>& backing = backings[foot];
    if (!backing) (backing = new QWidget(around))->setAutoFillBackground(true);
    backing->setVisible(pinned);
    const int room = scroll->viewport()->width() - 2 * margin;
    const bool narrow = scroll->horizontalScrollBar()->maximum() > 0;
    foot->setMaximumWidth(pinned && narrow ? std::max(room, foot->minimumSizeHint().width()) : QWIDGETSIZE_MAX);
    if (!pinned) return around->layout()->invalidate();
    QPoint corner = around->mapFrom(scroll->viewport(), QPoint(margin + std::min(0, room - foot->width()), bottom - foot->height()));
    foot->move(std::min(corner.x(), around->width() - foot->width()), std::max(0, std::min(corner.y(), around->height() - foot->height())));
    backing->setGeometry(0, foot->y() - gap / 2, around->width(), around->height());
    backing->raise();
    foot->raise();
}

void WindowView::moveFocus(int control)
{
    if (View* left = viewOf(std::exchange(focus, control)); left && left != viewOf(control)) left->leave();
}

// True when there are new controls.
bool WindowView::mirrorControls(const screen::WindowState& now, bool focusMoved)
{
    bool grown = false;
    for (const auto& control : now.controls) {
        auto [found, fresh] = controls.try_emplace(control->number);
        Mirrored& mirrored = found->second;
        mirrored.state = control;
        if (fresh) mirrored.view = makeView(*control, content, [this](screen::Input input) { tell(std::move(input)); });
        grown = grown || fresh;
        if (!mirrored.view) continue;
        mirrored.view->show(control, focusMoved && (control->number == now.focus || control->number == focus));
        if (!fresh) continue;
        QWidget* widget = mirrored.view->widget;
        widget->setFocusPolicy(Qt::NoFocus);
        if (control->look == Look::List) continue;
        if (auto* scrolling = qobject_cast<QAbstractScrollArea*>(widget)) widget = scrolling->viewport();
        controlOfWidget[widget] = control->number;
        widget->installEventFilter(this);
    }
    return grown;
}

void WindowView::rebuild(const screen::Place& layout)
{
    for (auto& [number, mirrored] : controls) {
        if (!mirrored.view) continue;
        for (QWidget* widget : {mirrored.view->widget, static_cast<QWidget*>(mirrored.view->label)}) {
            if (!widget) continue;
            widget->setParent(content);
            widget->hide();
        }
    }
    backings.clear();
    places = std::make_unique<Places>(layout, controls, content, [this](screen::Input input) {
        placesTouched = true;
        tell(std::move(input));
    });
    content->layout()->addWidget(places->widget());
    for (QWidget* foot : places->feet()) foot->installEventFilter(this);
}

// Qt lays out in posted steps, one level at a time; sizes are needed now.
void WindowView::settle()
{
    constexpr int deepestNesting = 8;
    for (int level = 0; level < deepestNesting; ++level) QApplication::sendPostedEvents(nullptr, QEvent::LayoutRequest);
}

bool WindowView::stretches() const { return content->layout()->expandingDirections() & Qt::Vertical; }

bool WindowView::hasList() const
{
    return std::ranges::any_of(state->controls, [](auto& control) { return control->look == Look::List && !control->hidden; });
}

QSize WindowView::leastOuter() const { return framed(content->minimumSizeHint()).expandedTo({narrowestWindow, 0}); }

QSize WindowView::wishedOuter()
{
    QSize asked(characters(font(), state->width), state->height * fontMetrics().height());
    QSize room = parentWidget()->size() - 2 * QSize(freeRim, freeRim / 2);
    int titled = fontMetrics().horizontalAdvance(str(state->title)) * 9 / 8 + 5 * titleHeight;
    return framed(content->sizeHint().expandedTo(asked)).expandedTo({titled, 0}).boundedTo(room).expandedTo(leastOuter());
}

QSize WindowView::leastAt(int width)
{
    settle();
    setOuter({0, 0, width, parentWidget()->height()});
    settle();
    return leastOuter();
}

QPoint WindowView::cornerBelow(int control) const
{
    const View* view = viewOf(control);
    if (!view || !view->widget->isVisible()) return mapToGlobal(rect().center());
    return view->widget->mapToGlobal(view->popupCorner());
}

void WindowView::place(const QRect& over)
{
    // Rows of buttons know their height only once they have their width.
    for (int pass = 0; pass < 2; ++pass) {
        settle();
        normal = QRect({}, wishedOuter());
        setOuter(normal);
    }
    // A list that asks for two lines has no use for more.
    auto isLong = [](auto& control) { return control->look == Look::List && !control->hidden && control->lines != 2; };
    bool large = std::ranges::any_of(state->controls, isLong) && normal.width() >= fillsFrom;
    fills = large && !state->below;
    if (large) normal.setHeight(std::max(normal.height(), parentWidget()->height() - 3 * freeRim));
    normal.moveCenter(over.center());
    if (state->aside) normal.moveTopRight(parentWidget()->rect().topRight() + QPoint(-freeRim, 2 * freeRim));
    if (QRect kept = rectangleOf(state->position); kept.isValid()) {
        normal = stretches() ? kept : QRect(kept.topLeft(), QSize(kept.width(), normal.height()));
        sizedByHand = stretches();
        fills = false;
    }
    setOuter(normal);
    fit();
    showTitle();
}

// A window stays in the middle where it appeared, unless the person has put it elsewhere.
void WindowView::follow(QPoint centre)
{
    if (sizedByHand || !state->position.empty()) return;
    normal.translate(state->aside ? QPoint(2 * centre.x(), 0) : centre);
}

void WindowView::fit()
{
    settle();
    QSize size = sizedByHand ? normal.size() : normal.size().expandedTo(wishedOuter());
    // A form gives back the height of a part that is hidden.
    int wished = wishedOuter().height(), before = std::exchange(wishedHeight, wished);
    if (!sizedByHand && !stretches()) size.setHeight(wished);
    else if (before && !hasList()) size.setHeight(normal.height() + wished - before);
    normal.setSize(size.expandedTo(leastOuter()));
    setOuter(maximised || fills ? parentWidget()->rect() : normal);
    settle();
    update();
}

// A caption has grown, or a row of buttons has wrapped.
void WindowView::growToLeast()
{
    QSize size = outer().size().expandedTo(leastOuter());
    if (!isVisible() || size == outer().size() || maximised || fills) return;
    setOuter({outer().topLeft(), size});
    normal = outer();
    wishedHeight = wishedOuter().height();
}

std::string WindowView::position() const
{
    return sizedByHand ? fmt::format("{},{},{},{}", normal.x(), normal.y(), normal.width(), normal.height()) : state->position;
}

void WindowView::movedByHand()
{
    normal = outer();
    sizedByHand = true;
    fills = false;
    if (!blocked) tell({.gesture = Gesture::Resized, .position = position()});
}

void WindowView::command(Command button)
{
    if (blocked) return;
    if (button == Command::Close) tell({.gesture = Gesture::CloseBox, .position = position()});
    else if (button == Command::Minimise) tell({.gesture = Gesture::Minimise});
    else tell({.gesture = maximised ? Gesture::Restore : Gesture::Maximise});
}

void WindowView::setBlocked(bool now)
{
    if (std::exchange(blocked, now) != now) veil->setVisible(now);
}

void WindowView::tell(screen::Input input)
{
    if (blocked) return;
    byKey = input.gesture == Gesture::KeyPress;
    if (byKey) clickedInto = 0;
    input.window = state->id;
    input.focus = focus;
    if (View* view = viewOf(focus)) view->describe(input);
    bool clickedField = input.gesture == Gesture::Focus && viewOf(input.control) && viewOf(input.control)->isField();
    if (clickedField) {
        moveFocus(clickedInto = input.control);
        viewOf(focus)->takeFocus(false);
    }
    report(std::move(input));
}

void WindowView::tellTyping()
{
    if (View* view = viewOf(focus); view && view->hasUntoldText()) tell({.gesture = Gesture::Activated});
}

void WindowView::restoreFocus()
{
    if (View* view = viewOf(focus); view && view->widget->isEnabled()) view->takeFocus(false);
    else body->setFocus();
}

bool WindowView::claims(int key) const
{
    const View* view = viewOf(focus);
    if (std::ranges::count(state->alerts, key) || (view && std::ranges::count(view->state().alerts, key))) return true;
    if ((key & modifierKeys) != Key::Alt) return false;
    return std::ranges::any_of(state->controls,
                               [&](auto& one) { return !one->hidden && accessLetter(str(one->caption)) == QChar(bareKey(key)); });
}

void WindowView::take(const screen::Stroke& stroke)
{
    View* view = viewOf(focus);
    bool local = view && view->widget->isEnabled() && view->uses(stroke);
    // A cell editor keeps its keys although the list around it wants them, and a field keeps Delete and letters from a button.
    bool typing = local && (!stroke.typed.empty() || stroke.key == Key::Delete || stroke.key == Key::Enter) && view->isField();
    bool alerted = typing ? std::ranges::count(view->state().alerts, stroke.key) > 0 : claims(stroke.key);
    if (local && (!alerted || view->state().look == Look::List)) view->take(stroke);
    else tell({.gesture = Gesture::KeyPress, .control = focus, .key = stroke.key, .typed = stroke.typed});
}

bool WindowView::eventFilter(QObject* watched, QEvent* event)
{
    if (watched == content && event->type() == QEvent::LayoutRequest) growToLeast();
    const bool displaced = event->type() == QEvent::Move || event->type() == QEvent::Resize || event->type() == QEvent::Show;
    if (displaced && !backings.empty() && std::ranges::count(places->feet(), watched))
        QMetaObject::invokeMethod(this, &WindowView::pinFeet, Qt::QueuedConnection);  // the layout has put it back, or its tab came forward
    if (event->type() != QEvent::MouseButtonPress && event->type() != QEvent::MouseButtonDblClick) return false;
    if (auto found = controlOfWidget.find(watched); found != controlOfWidget.end()) click(found->second, *static_cast<QMouseEvent*>(event));
    return false;
}

void WindowView::click(int control, const QMouseEvent& event)
{
    View& view = *viewOf(control);
    if (!view.widget->isEnabled()) return;
    if (view.isField()) {
        if (control != focus) tell({.gesture = Gesture::Focus, .control = control});
    } else if (event.button() == Qt::RightButton) tell({.gesture = Gesture::ContextMenu, .control = control});
    else if (event.type() == QEvent::MouseButtonDblClick && (view.state().look == Look::Image || view.state().look == Look::Text))
        tell({.gesture = Gesture::DoubleClick, .control = control});
}

}
