// Every key and click passes here. While windows work on earlier input, they wait, and then go to what is in front by then.
// It also tells a scanner's keys from a person's, by the times at which they were pressed.
#pragma once
#include "platform/display/theme.hpp"
#include <QLineEdit>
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
        virtual bool takesWholeCodes() const = 0;
        virtual void deliverCode(const std::string&) = 0;
        virtual bool workHears(int key) const = 0;  // the window in front stands during long work, and has this key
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
        int burst = 0;  // characters that came just before it in its run
        bool endsCode = false;
        std::uint64_t pressedAt = 0;
        std::unique_ptr<QEvent> mouse;
        QPointer<QWindow> window;
        QPointer<QWidget> list;  // the drop list whose choice it has taken
    };
    // Characters that followed each other so fast that they may be a scanner's.
    struct Run {
        int length = 0;
        std::uint64_t began = 0, last = 0, slowest = 0;
        bool onlyDigits = true, keyHeld = false;
        std::uint64_t patience() const;  // how long the next key may take
        bool isCode(std::uint64_t enteredAt) const;
    };
    // What was typed last, key after key. The first of a code may end here when the next ones stall.
    struct Typed {
        std::string character;
        std::uint64_t pressedAt = 0;
        QPointer<QLineEdit> field;
        QString before;
    };
    struct Unanswered {
        int thread, window;
        std::int64_t sequence;
    };
    bool eventFilter(QObject*, QEvent*) override;
    bool filterKey(QEvent&);
    bool filterMouse(QWindow&, QEvent&);
    void hold(Held);
    void interrupt(const screen::Stroke&);
    void dropTyped();
    Held timed(const screen::Stroke&, std::uint64_t pressedAt, bool repeated);
    bool tookCode();
    void type(const Held&);
    std::string withStrayed(const std::string& code, std::uint64_t pressedAt);
    bool shut() const;
    void replay();
    void replayLater();
    void showWork(bool);

    Beyond& beyond;
    std::deque<Held> held;
    std::vector<Unanswered> unanswered;
    std::int64_t lastSent = 0;
    Run run;
    std::deque<Typed> typedLately;
    std::string dropped;  // the beginning of a code that a box has cut
    int looksLeft = 0;
    QTimer restless;  // runs while threads work on the last input
    QTimer pause;     // until a closed popup has answered, or a burst has shown what it is
    QTimer stalled;   // runs while all threads rest although one has left input unread
    QTimer slow;      // until the pointer shows that the program works
    bool replaying = false, altAlone = false, showsWork = false;
};

}
