// The open windows. Those of one thread form a pile with only the top one usable, and come to the front together.
#pragma once
#include "platform/display/questions.hpp"
#include "platform/display/window.hpp"
#include <QPointer>

namespace qt {

class Workspace final : public QWidget {
public:
    struct Task {
        int thread;
        QString title;
        QIcon icon;
    };
    Workspace(QWidget* parent, Report);

    void mirror(std::shared_ptr<const screen::WindowState>);
    void remove(int window);
    void ask(const screen::Question&);
    void refuseCode(text);  // told in the box in front
    void bringForward(int thread);
    void bringNextForward(int direction);
    void clicked(const QWidget*);  // before the widget learns of it
    void take(const screen::Stroke&);
    void tellTyping();
    void restoreFocus();

    int frontThread() const;  // 0 = nothing shows
    bool frontClaims(int key) const;
    bool frontTakesWholeCodes() const;  // also while a box stands over it
    bool asks(int thread) const;
    std::vector<Task> tasks() const;
    WindowView* viewOf(int window) const;
    std::function<void()> changed;  // tasks or the front one

private:
    struct Open {
        std::shared_ptr<const screen::WindowState> state;
        WindowView* view = nullptr;  // null while it is invisible
    };
    struct Pile {
        std::map<int, Open> windows;  // a later one lies on top
        bool asking = false;
        MessageBox* box = nullptr;
        const Open* topVisible() const;
        bool minimised() const;
        bool waits() const;
        Frame* usable() const;
    };
    void paintEvent(QPaintEvent*) override;
    void resizeEvent(QResizeEvent*) override;
    WindowView* frontView() const;
    void raiseThread(int thread);
    void restack();
    void answered(const screen::Question&, int chosen, const QString& value);
    QPoint cornerFor(const screen::Question&) const;
    void reportBlocked(const Pile&);

    Report report;
    std::map<int, Pile> piles;  // by thread
    std::vector<int> order;     // threads, the front one last
    std::vector<QWidget*> stacked;
    int attended = 0, told = 0;  // the thread that was last told that it is in front, and its window that was
};

}
