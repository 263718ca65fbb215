// Window threads: one has the turn at a time. It is given up only while a thread waits for an event, an answer,
// another thread or time, so shared values need no locks of their own.
#pragma once
#include "platform/runtime/display.hpp"
#include <functional>
#include <optional>

enum class Event : int {
    none = 0,
    TabChanged = 21,
    Selected = 257,
    MaximiseRequest = 547,
    MinimiseRequest = 548,
    Resized = 561,
    Maximised = 563,
    Restored = 564,
    // Posted by number between windows.
    Highlight = 1023,
    Scanned = 1024,
    ToFront = 1025,
    RefreshFor = 1026,
    Reload = 1034,
    Next = 1035,
    ViewerClosed = 1036,
    OpenSettlements = 1039,
    OpenLinked = 1040,
    OpenTasks = 1042,
    OpenDocument = 1043,
    Chosen = 1044,
    ListClosed = 1045,
    OpenAddress = 1058,
    Opened = 2001,
    Close,
    GainedFocus,
    LostFocus,
    Timer,
    Accepted,
    NewSelection,
    Expanded,
    Contracted,
    Alert,
    Drag,
    Drop,
    SplitterMoved,
    BlockedClick,
    HeaderClick,
    ColumnMoved,
    ColumnResized,
    More,
    ContextMenu,
    DoubleClick,
    MenuEntry,
    Input  // what the person did, before the window makes events of it
};

struct Message {
    Event event = Event::none;
    int control = 0;  // 0 = the window
    int key = 0;
    std::int32_t value = 0;
    screen::Input input;
    int window = 0;                  // 0 = whichever is on top
    std::function<void()> handOver;  // puts back what the poster handed over
};

int THREAD();  // from 1 = the host's window thread; numbers are never used again
// Starts a window thread; its number is known before the body runs. An exception that leaves the body ends the
// thread with a message.
int start(std::function<void()> body);
void post(Event event, int thread);  // to the top window; harmless for an ended thread
inline void post(int event, int thread) { post(Event(event), thread); }
void post(Message, int thread);  // as it stands: nothing is handed over
bool running(int thread);
std::vector<int> otherThreads();  // the newest first
int topWindowOf(int thread);      // its id; 0 = none
bool hasBoxOpen(int thread);
// Asks the thread's windows to close, from the top, and waits while they put their questions; a box that is open already comes to the
// front. True = the thread has ended; false = a window stays, and has come to the front.
bool closeWindowsOf(int thread);

// Values that the poster or starter hands over: a copy travels with each event and is put back just before the
// receiver runs.
void registerHandOver(std::function<std::function<void()>()> copy);
template <class T> struct HandOver {
    explicit HandOver(T& variable)
    {
        registerHandOver([&variable] { return [&variable, copy = variable] { variable = copy; }; });
    }
};

std::int64_t clockNow();  // hundredths of a second, always growing

// Called before every wait; throws when the thread must not wait now (inside a transaction).
void beforeWaiting(std::function<void()> check);
// Called by a thread that begins or goes on after another has had the turn: puts in place what each thread has of its own.
void whenTurnPasses(std::function<void()> step);

// --- The display and what it reports
void useDisplay(screen::Display*);  // null takes it away
screen::Display& display();
void report(screen::Input);  // from any thread
void hostStatus(int zone, text shown);
void setHostMenu(text title, std::vector<screen::HostState::Entry>);  // the calling thread gets what is done in the main window
int ask(screen::Question, std::string* chosen = nullptr);             // blocks this thread; item from 1, 0 = closed

void sayFailure(text what);  // a box with the text
void sayWarning(text what);  // the same for what the person can put right
int warningsTold();          // by this thread so far, whoever told them; a question with a warning's icon is none

// A window as the run-time knows it. Windows of one thread stack; only the top one gets events.
class Surface {
public:
    // `state` fills in what to show; asked whenever the thread is about to wait.
    explicit Surface(std::function<void(screen::WindowState&)> state);
    ~Surface();
    Surface(const Surface&) = delete;
    int id() const { return number; }
    Message next();                       // the next event of this window; waits for it
    std::optional<screen::Input> poll();  // lets the other threads run, then takes what the person did, if anything
    bool hasPosted() const;
    bool onTop() const;
    void post(Message);          // behind what is posted already
    void show();                 // sends the present state in the middle of a handler
    void timer(int hundredths);  // 0 = none
private:
    std::function<void(screen::WindowState&)> state;
    int number = 0, period = 0;
    std::int64_t due = 0;
};

// --- Running without a person
void settle();                           // from a thread without the turn: until all threads wait with empty queues
void advance(int hundredths);            // moves the clock, which from then on moves only so, until the display is taken away
void endThreads(int politeRounds = 20);  // asks all windows to close; threads that will not end are unwound
struct TurnHere {                        // lets a thread that the run-time did not start run the system's code
    TurnHere();
    ~TurnHere();
};
