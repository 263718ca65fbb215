#include "platform/display/workspace.hpp"
#include "platform/display/icons.hpp"
#include "platform/runtime/wholecode.hpp"
#include <QApplication>
#include <QPainter>
#include <QResizeEvent>

using screen::Gesture, screen::Question;

namespace qt {

const Workspace::Open* Workspace::Pile::topVisible() const
{
    auto found = std::find_if(windows.rbegin(), windows.rend(), [](auto& open) { return open.second.view; });
    return found == windows.rend() ? nullptr : &found->second;
}

bool Workspace::Pile::minimised() const { return topVisible() && topVisible()->state->minimised; }

Frame* Workspace::Pile::usable() const
{
    if (asking) return box;
    return windows.empty() || minimised() ? nullptr : windows.rbegin()->second.view;
}

// Its document shows, but nobody can work in it before the window of another thread has answered.
bool Workspace::Pile::waits() const { return !asking && !windows.empty() && !windows.rbegin()->second.view; }

Workspace::Workspace(QWidget* parent, Report report) : QWidget(parent), report(std::move(report)) {}

void Workspace::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    painter.fillRect(rect(), QColor(colour::desk));
    if (!stacked.empty()) return;
    QFont large = font();
    large.setPixelSize(64);
    large.setBold(true);
    painter.setFont(large);
    painter.setPen(QColor(colour::desk).darker(107));
    painter.drawText(rect(), Qt::AlignCenter, "Torvan");
}

void Workspace::resizeEvent(QResizeEvent* event)
{
    const QPoint moved = QRect({}, event->size()).center() - QRect({}, event->oldSize()).center();
    for (auto& [thread, pile] : piles) {
        for (auto& [id, open] : pile.windows) {
            if (!open.view) continue;
            open.view->follow(moved);
            open.view->fit();
        }
        if (pile.box) pile.box->setOuter(pile.box->outer());
    }
}

WindowView* Workspace::viewOf(int window) const
{
    for (auto& [thread, pile] : piles)
        if (auto found = pile.windows.find(window); found != pile.windows.end()) return found->second.view;
    return nullptr;
}

void Workspace::mirror(std::shared_ptr<const screen::WindowState> state)
{
    Pile& pile = piles[state->thread];
    const Open* under = pile.topVisible();
    Open& open = pile.windows[state->id];
    auto before = std::exchange(open.state, state);
    bool appears = !state->invisible && !open.view;
    if (state->invisible && open.view) {
        open.view->hide();
        std::exchange(open.view, nullptr)->deleteLater();
    }
    if (appears) open.view = new WindowView(this, report);
    if (open.view) open.view->mirror(state);
    if (appears) {
        open.view->show();
        open.view->place(under ? under->view->outer() : rect());
    }
    bool comesBack = before && (state->frontTurn != before->frontTurn || (before->minimised && !state->minimised));
    if (appears && state->aside && !under) order.insert(order.begin(), state->thread);
    else if (appears || comesBack) raiseThread(state->thread);
    restack();
    if (open.view) open.view->takePassedKeys();
}

void Workspace::remove(int window)
{
    if (WindowView* view = viewOf(window)) {
        view->setBlocked(true);
        view->hide();
        view->deleteLater();
    }
    for (auto& [thread, pile] : piles) pile.windows.erase(window);
    if (window == told) attended = 0;  // it may have gone before it heard that
    restack();
}

void Workspace::ask(const Question& question)
{
    Pile& pile = piles[question.thread];
    pile.asking = true;
    raiseThread(question.thread);
    auto answer = [this, question](int chosen, const QString& value) { answered(question, chosen, value); };
    if (question.kind != Question::Message) {
        restack();
        openQuestion(question, this, cornerFor(question), answer);
        return;
    }
    pile.box = new MessageBox(question, this, answer);
    QRect area = pile.box->outer();
    area.moveCenter(pile.topVisible() && !pile.minimised() ? pile.topVisible()->view->outer().center() : rect().center());
    pile.box->setOuter(area);
    restack();
}

void Workspace::refuseCode(text code)
{
    if (MessageBox* box = piles.at(frontThread()).box) box->refuse(str(code));
}

QPoint Workspace::cornerFor(const Question& question) const
{
    WindowView* view = viewOf(question.window);
    if (view && question.control) return view->cornerBelow(question.control);
    return view && view->keyed() ? view->cornerBelow(view->keyed()) : QCursor::pos();
}

void Workspace::answered(const Question& question, int chosen, const QString& value)
{
    Pile& pile = piles[question.thread];
    pile.asking = false;
    if (pile.box) {
        pile.box->hide();
        std::exchange(pile.box, nullptr)->deleteLater();
    }
    report({.gesture = Gesture::Answer, .window = question.id, .value = chosen, .typed = value.toStdString()});
    restack();
}

void Workspace::raiseThread(int thread)
{
    std::erase(order, thread);
    order.push_back(thread);
}

int Workspace::frontThread() const
{
    auto front = std::find_if(order.rbegin(), order.rend(), [&](int thread) {
        const Pile& pile = piles.at(thread);
        return pile.asking || (pile.topVisible() && !pile.minimised());
    });
    return front == order.rend() ? 0 : *front;
}

WindowView* Workspace::frontView() const
{
    int front = frontThread();
    return front ? dynamic_cast<WindowView*>(piles.at(front).usable()) : nullptr;
}

void Workspace::tellTyping()
{
    if (WindowView* view = frontView()) view->tellTyping();
}

bool Workspace::asks(int thread) const { return piles.contains(thread) && piles.at(thread).asking; }

void Workspace::restack()
{
    std::erase_if(piles, [](auto& pile) { return pile.second.windows.empty() && !pile.second.asking; });
    std::erase_if(order, [&](int thread) { return !piles.contains(thread); });
    int front = frontThread();
    std::vector<QWidget*> now;
    for (int thread : order) {
        const Pile& pile = piles.at(thread);
        for (auto& [id, open] : pile.windows) {
            if (!open.view) continue;
            bool top = id == pile.windows.rbegin()->first && !pile.box;
            open.view->setBlocked(!top);
            open.view->setActive(top && thread == front);
            if (pile.minimised()) open.view->hide();
            else now.push_back(open.view);
        }
        if (pile.box) pile.box->setActive(thread == front);
        if (pile.box) now.push_back(pile.box);
    }
    std::ranges::stable_partition(now, [](QWidget* frame) {
        auto* view = dynamic_cast<WindowView*>(frame);
        return !view || !view->standsAside();
    });
    if (now != stacked) {
        stacked = now;
        for (QWidget* frame : stacked) frame->raise();
        update();
    }
    for (QWidget* frame : stacked) frame->show();
    if (frontView() && std::exchange(attended, front) != front) {
        told = piles.at(front).windows.rbegin()->first;
        frontView()->tell({.gesture = Gesture::Activated});
    }
    changed();
}

void Workspace::restoreFocus()
{
    if (QApplication::activePopupWidget() || QApplication::activeModalWidget()) return;
    int front = frontThread();
    if (Frame* frame = front ? piles.at(front).usable() : nullptr) frame->restoreFocus();
    else if (!asks(front)) setFocus();
}

void Workspace::bringForward(int thread)
{
    if (!piles.contains(thread)) return;
    tellTyping();
    const Pile& pile = piles.at(thread);
    if (pile.minimised()) report({.gesture = Gesture::Restore, .window = pile.topVisible()->state->id});
    raiseThread(thread);
    restack();
    if (pile.waits()) reportBlocked(pile);
}

// A document that waits would only bring the window it waits for, and Shift would never get past that.
void Workspace::bringNextForward(int direction)
{
    const int front = frontThread();
    std::vector<Task> all = tasks();
    std::erase_if(all, [&](const Task& task) { return task.thread != front && piles.at(task.thread).waits(); });
    if (all.empty()) return;
    int count = int(all.size()), now = int(std::ranges::find(all, front, &Task::thread) - all.begin());
    bringForward(all[(now + direction + count) % count].thread);
}

void Workspace::clicked(const QWidget* widget)
{
    while (widget && widget->parentWidget() != this) widget = widget->parentWidget();
    auto holds = [&](auto& pile) {
        return pile.second.box == widget
               || std::ranges::any_of(pile.second.windows, [&](auto& open) { return open.second.view == widget; });
    };
    auto found = widget ? std::ranges::find_if(piles, holds) : piles.end();
    if (found == piles.end()) return;
    if (found->first != frontThread()) bringForward(found->first);
    else if (found->second.usable() != widget) reportBlocked(found->second);
}

// The window that waits on top fetches the one it waits for.
void Workspace::reportBlocked(const Pile& pile)
{
    if (!pile.asking) report({.gesture = Gesture::Blocked, .window = pile.windows.rbegin()->first});
}

bool Workspace::frontClaims(int key) const { return asks(frontThread()) || (frontView() && frontView()->claims(key)); }

bool Workspace::frontTakesWholeCodes() const
{
    const Open* top = frontThread() ? piles.at(frontThread()).topVisible() : nullptr;
    return top && top->view->claims(Key::WholeCode);
}

void Workspace::take(const screen::Stroke& stroke)
{
    int front = frontThread();
    if (!front) return;
    if (Frame* frame = piles.at(front).usable()) frame->take(stroke);
    else reportBlocked(piles.at(front));
}

std::vector<Workspace::Task> Workspace::tasks() const
{
    std::vector<Task> all;
    for (auto& [thread, pile] : piles) {
        auto first = std::ranges::find_if(pile.windows, [](auto& open) { return open.second.view; });
        if (first != pile.windows.end()) all.push_back({thread, str(first->second.state->title), iconNamed(first->second.state->icon)});
        else if (pile.box) all.push_back({thread, "Komunikat", iconNamed("info")});
    }
    return all;
}

}
