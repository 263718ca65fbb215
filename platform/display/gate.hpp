// Every key and click passes here. While windows work on earlier input, they wait, and then go to what is in front by then.
#pragma once
#include "platform/display/theme.hpp"
#include <QPointer>
#include <QTimer>
#include <QWindow>
#include <deque>

namespace qt {

class Gate final : public QObject {
public:
    struct Beyond {
        virtual ~Beyond() = default;
        virtual void deliver(const screen::Stroke&) = 0;
        virtual void beforeClick(QWidget*) = 0;
        virtual int listeningThread() const = 0;  // the one in front, unless it waits for an answer; 0 = none
    };
    explicit Gate(Beyond&);

    std::int64_t sent(int thread, int window);  // gives the input its sequence; thread 0: not for a window
    void handled(int thread, std::int64_t sequence);
    void rested(std::int64_t sequence);
    void closed(int window);
    void asked(bool dropHeld);

private:
    struct Held {
        screen::Stroke stroke;
        std::unique_ptr<QEvent> mouse;
        QPointer<QWindow> window;
    };
    struct Unanswered {
        int thread, window;
        std::int64_t sequence;
    };
    bool eventFilter(QObject*, QEvent*) override;
    bool filterKey(QEvent&);
    bool filterMouse(QWindow&, QEvent&);
    void hold(screen::Stroke);
    bool shut() const;
    void replay();
    void replayLater();
    void showWork(bool);

    Beyond& beyond;
    std::deque<Held> held;
    std::vector<Unanswered> unanswered;
    std::int64_t lastSent = 0;
    QTimer restless;  // runs while threads work on the last input
    QTimer pause;     // until a closed popup has answered
    QTimer stalled;   // runs while all threads rest although one has left input unread
    QTimer slow;      // until the pointer shows that the program works
    bool replaying = false, altAlone = false, showsWork = false;
};

}
