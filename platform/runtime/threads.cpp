#include "platform/runtime/threads.hpp"
#include "platform/runtime/outside.hpp"
#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <deque>
#include <map>
#include <mutex>
#include <thread>
#include <utility>

namespace {

struct WindowThread {
    int number = 0;
    std::deque<Message> posted;
    std::deque<screen::Input> inputs;
    std::vector<Surface*> windows;  // the last one is on top
    std::function<bool()> ready;    // set while the thread waits for the turn
    std::condition_variable wake;
    std::int64_t handled = 0;  // last input dealt with
    int question = 0;          // the box that it waits for
    int warnings = 0;          // told so far
    bool answered = false;
    bool resting = false;    // waits for its window's next event
    bool unwinding = false;  // every wait throws ThreadEnds
    screen::Input answer;
};

struct ThreadEnds {};  // no std::exception, so that no window catches it

// One for the process and never destroyed: threads may outlive main.
struct Centre {
    std::mutex lock;
    std::condition_variable quiet;
    std::map<int, std::unique_ptr<WindowThread>> threads;
    std::map<std::thread::id, std::thread> handles;
    std::vector<std::thread::id> ended;
    std::map<int, int> threadOfWindow;
    WindowThread* holder = nullptr;
    int lastThread = 0, lastWindow = 0, lastQuestion = 0, lastHolder = 0;
    int hostThread = 1;
    int away = 0;  // threads that work without the turn
    bool standingClock = false;
    std::int64_t clock = 0;
    std::int64_t reported = 0;  // last input since all threads rested
    screen::Display* display = nullptr;
    screen::HostState host;
    std::vector<std::function<std::function<void()>()>> handOvers;
    std::vector<std::function<void()>> checks, steps;
    int working = 0;  // the thread for which the steps ran last
};
Centre& centre()
{
    static Centre& only = *new Centre;
    return only;
}
thread_local WindowThread* self = nullptr;

using Lock = std::unique_lock<std::mutex>;

// Gives the free turn to the next thread that is ready, round the ring, so that none starves and runs repeat.
void passTurn()
{
    Centre& c = centre();
    if (c.holder) return;
    auto take = [&](WindowThread& t) {
        if (!t.ready || !(t.unwinding || t.ready())) return false;
        t.ready = nullptr;
        c.holder = &t;
        c.lastHolder = t.number;
        t.wake.notify_one();
        return true;
    };
    auto after = c.threads.upper_bound(c.lastHolder);
    for (auto it = after; it != c.threads.end(); ++it)
        if (take(*it->second)) return;
    for (auto it = c.threads.begin(); it != after; ++it)
        if (take(*it->second)) return;
    if (c.reported && c.display) c.display->rests(std::exchange(c.reported, 0));
    c.quiet.notify_all();
}

void release(Lock&)
{
    centre().holder = nullptr;
    passTurn();
}

// With the turn and without the lock.
void takeTurn()
{
    if (std::exchange(centre().working, self->number) == self->number) return;
    for (auto& step : centre().steps) step();
}

void checkMayWait()
{
    for (auto& check : centre().checks) check();
}

// `due`: when the condition may hold by time alone, 0 = never.
void waitFor(std::function<bool()> condition, std::int64_t due = 0)
{
    Centre& c = centre();
    checkMayWait();
    Lock lock(c.lock);
    self->ready = std::move(condition);
    release(lock);
    while (c.holder != self) {
        if (due && !c.standingClock) {
            self->wake.wait_for(lock, std::chrono::milliseconds(std::max<std::int64_t>(1, (due - clockNow()) * 10)));
            if (clockNow() >= due) due = 0;  // whoever has the turn now looks at the condition when it gives it back
            passTurn();
        } else self->wake.wait(lock);
    }
    lock.unlock();
    takeTurn();
    if (self->unwinding) throw ThreadEnds{};
}

std::function<void()> handOverNow()
{
    std::vector<std::function<void()>> all;
    for (auto& copy : centre().handOvers) all.push_back(copy());
    return [all = std::move(all)] {
        for (auto& putBack : all) putBack();
    };
}

void send(Message message, int thread)
{
    message.handOver = handOverNow();
    post(std::move(message), thread);
}

void showAll(WindowThread& thread)
{
    for (Surface* surface : std::vector(thread.windows)) surface->show();
}

WindowThread& enrol()
{
    Centre& c = centre();
    auto made = std::make_unique<WindowThread>();
    made->number = ++c.lastThread;
    made->ready = [] { return true; };
    return *(c.threads[made->number] = std::move(made));
}

void runThread(const std::function<void()>& body)
{
    try {
        try {
            body();
        } catch (const std::exception& e) {
            sayFailure(e.what());
        }
    } catch (ThreadEnds) {}
    if (centre().display) centre().display->waits(THREAD(), INT64_MAX);
}

void joinEnded()
{
    std::vector<std::thread> done;
    {
        Lock lock(centre().lock);
        for (auto id : std::exchange(centre().ended, {})) done.push_back(std::move(centre().handles.extract(id).mapped()));
    }
    for (auto& thread : done) thread.join();
}

void leave(Lock& lock)
{
    Centre& c = centre();
    auto gone = c.threads.extract(self->number);
    self = nullptr;
    release(lock);
    c.quiet.notify_all();
}

// Until the thread has ended, or waits for the person with no box open.
void waitUntilRests(int thread)
{
    showAll(*self);
    waitFor([thread] {
        auto found = centre().threads.find(thread);
        return found == centre().threads.end() || (found->second->resting && found->second->ready && !found->second->ready());
    });
}

bool isOpen(int window)
{
    Lock lock(centre().lock);
    return centre().threadOfWindow.contains(window);
}

void live(WindowThread& thread, const std::function<void()>& handOver, const std::function<void()>& body)
{
    Centre& c = centre();
    self = &thread;
    Lock lock(c.lock);
    thread.wake.wait(lock, [&] { return c.holder == &thread; });
    lock.unlock();
    takeTurn();
    handOver();
    runThread(body);
    lock.lock();
    c.ended.push_back(std::this_thread::get_id());
    leave(lock);
}

bool belongs(const Message& message, int window) { return !message.window || message.window == window; }

// Such a thread reads nothing else.
bool awaitsAnswer(const WindowThread& thread) { return thread.question && !thread.answered; }

}

int THREAD() { return self ? self->number : 0; }

int start(std::function<void()> body)
{
    joinEnded();
    Centre& c = centre();
    auto handOver = handOverNow();
    Lock lock(c.lock);
    WindowThread& thread = enrol();
    int number = thread.number;
    std::thread handle;
    try {
        handle = std::thread(live, std::ref(thread), std::move(handOver), std::move(body));
    } catch (const std::system_error&) {
        c.threads.erase(number);  // it would be given the turn and never give it back
        throw std::runtime_error("System nie pozwala otworzyć kolejnego okna. Zamknij któreś z otwartych.");
    }
    auto id = handle.get_id();
    c.handles[id] = std::move(handle);
    passTurn();
    return number;
}

void post(Event event, int thread) { send({.event = event}, thread); }

void post(Message message, int thread)
{
    Lock lock(centre().lock);
    auto found = centre().threads.find(thread);
    if (found == centre().threads.end() || (message.window && !centre().threadOfWindow.contains(message.window))) return;
    if (message.event == Event::ToFront && awaitsAnswer(*found->second)) return centre().display->bringForward(thread);
    found->second->posted.push_back(std::move(message));
    passTurn();
}

bool running(int thread)
{
    Lock lock(centre().lock);
    return centre().threads.contains(thread);
}

std::vector<int> otherThreads()
{
    Lock lock(centre().lock);
    std::vector<int> numbers;
    for (const auto& [number, thread] : centre().threads)
        if (number != THREAD()) numbers.insert(numbers.begin(), number);
    return numbers;
}

int topWindowOf(int thread)
{
    Lock lock(centre().lock);
    auto found = centre().threads.find(thread);
    return found == centre().threads.end() || found->second->windows.empty() ? 0 : found->second->windows.back()->id();
}

bool hasBoxOpen(int thread)
{
    Lock lock(centre().lock);
    auto found = centre().threads.find(thread);
    return found != centre().threads.end() && awaitsAnswer(*found->second);
}

bool closeWindowsOf(int thread)
{
    constexpr int mostWindows = 50;  // a thread may open the next one whenever one closes
    if (hasBoxOpen(thread)) post(Event::ToFront, thread);
    waitUntilRests(thread);
    for (int asked = 0; asked < mostWindows && running(thread); ++asked) {
        int window = topWindowOf(thread);
        post(Event::Close, thread);
        waitUntilRests(thread);
        if (isOpen(window)) break;
    }
    post(Event::ToFront, thread);
    return !running(thread);
}

void registerHandOver(std::function<std::function<void()>()> copy) { centre().handOvers.push_back(std::move(copy)); }
void beforeWaiting(std::function<void()> check) { centre().checks.push_back(std::move(check)); }
void whenTurnPasses(std::function<void()> step) { centre().steps.push_back(std::move(step)); }

void withoutTurn(const std::function<void()>& work)
{
    Centre& c = centre();
    checkMayWait();
    showAll(*self);
    Lock lock(c.lock);
    ++c.away;
    release(lock);
    lock.unlock();
    std::exception_ptr thrown;
    try {
        work();
    } catch (...) {
        thrown = std::current_exception();
    }
    lock.lock();
    --c.away;
    self->ready = [] { return true; };
    passTurn();
    self->wake.wait(lock, [&] { return c.holder == self; });
    lock.unlock();
    takeTurn();
    if (thrown) std::rethrow_exception(thrown);
}

std::int64_t clockNow()
{
    if (centre().standingClock) return centre().clock;
    return std::chrono::duration_cast<std::chrono::milliseconds>(std::chrono::steady_clock::now().time_since_epoch()).count() / 10;
}

void useDisplay(screen::Display* display)
{
    Lock lock(centre().lock);
    centre().display = display;
    if (!display) centre().standingClock = false;
}

screen::Display& display()
{
    if (!centre().display) throw std::logic_error("Program nie ma ekranu");
    return *centre().display;
}

void report(screen::Input input)
{
    Centre& c = centre();
    Lock lock(c.lock);
    c.reported = std::max(c.reported, input.sequence);
    if (input.gesture == screen::Gesture::Answer && input.window) {
        for (auto& [number, thread] : c.threads)
            if (thread->question == input.window) thread->answer = input, thread->answered = true;
    } else if (input.gesture == screen::Gesture::Menu || !input.window) {
        if (auto host = c.threads.find(c.hostThread); host != c.threads.end()) {
            if (awaitsAnswer(*host->second)) c.display->bringForward(c.hostThread);
            host->second->posted.push_back({.event = Event::MenuEntry, .value = input.value, .input = input});
        }
    } else if (auto owner = c.threadOfWindow.find(input.window); owner != c.threadOfWindow.end())
        c.threads.at(owner->second)->inputs.push_back(std::move(input));
    passTurn();
}

void hostStatus(int zone, text shown)
{
    auto& zones = centre().host.zones;
    if (int(zones.size()) < zone) zones.resize(zone);
    zones[zone - 1] = shown;
    display().host(std::make_shared<screen::HostState>(centre().host));
}

void setHostMenu(text title, std::vector<screen::HostState::Entry> menu)
{
    {
        Lock lock(centre().lock);
        centre().hostThread = THREAD();
    }
    centre().host.title = title;
    centre().host.menu = std::move(menu);
    display().host(std::make_shared<screen::HostState>(centre().host));
}

int warningsTold() { return self->warnings; }

int ask(screen::Question question, std::string* chosen)
{
    checkMayWait();  // before the box shows, or it would stand with nobody to take its answer
    if (question.icon == "warning" && question.items.size() == 1) ++self->warnings;
    showAll(*self);
    {
        Lock lock(centre().lock);
        question.id = self->question = ++centre().lastQuestion;
        self->answered = false;
    }
    question.thread = THREAD();
    question.window = self->windows.empty() ? 0 : self->windows.back()->id();
    display().ask(std::make_shared<screen::Question>(std::move(question)));
    waitFor([thread = self] { return thread->answered; });
    Lock lock(centre().lock);
    self->question = 0;
    self->handled = std::max(self->handled, self->answer.sequence);
    if (chosen) *chosen = self->answer.typed;
    return self->answer.value;
}

static void say(text what, const char* icon)
{
    ask({.title = "TORVAN: Ostrzeżenie", .text = std::string(what), .icon = icon, .items = {{.text = "&Zamknij"}}});
}

void sayFailure(text what) { say(what, "stop"); }
void sayWarning(text what) { say(what, "warning"); }

Surface::Surface(std::function<void(screen::WindowState&)> state) : state(std::move(state))
{
    Lock lock(centre().lock);
    number = ++centre().lastWindow;
    centre().threadOfWindow[number] = THREAD();
    self->windows.push_back(this);
}

Surface::~Surface()
{
    {
        Lock lock(centre().lock);
        centre().threadOfWindow.erase(number);
        std::erase(self->windows, this);
        std::erase_if(self->posted, [&](const Message& m) { return m.window == number; });
    }
    display().close(number);
}

void Surface::show()
{
    auto now = std::make_shared<screen::WindowState>();
    now->id = number;
    now->thread = THREAD();
    auto place = std::ranges::find(self->windows, this);
    if (place != self->windows.begin()) now->below = (*std::prev(place))->id();
    state(*now);
    display().show(std::move(now));
}

void Surface::timer(int hundredths)
{
    period = hundredths;
    due = clockNow() + hundredths;
}

void Surface::post(Message message)
{
    message.window = number;
    Lock lock(centre().lock);
    self->posted.push_back(std::move(message));
}

bool Surface::onTop() const { return self->windows.back() == this; }

bool Surface::hasPosted() const
{
    Lock lock(centre().lock);
    return std::ranges::any_of(self->posted, [&](const Message& m) { return belongs(m, number); });
}

std::optional<screen::Input> Surface::poll()
{
    showAll(*self);
    display().waits(THREAD(), self->handled);
    waitFor([] { return true; });
    Lock lock(centre().lock);
    while (!self->inputs.empty()) {
        screen::Input input = std::move(self->inputs.front());
        self->inputs.pop_front();
        self->handled = std::max(self->handled, input.sequence);
        if (input.window == number) return input;
    }
    return {};
}

Message Surface::next()
{
    // Ticks that fell into a handler or a window above are dropped.
    if (period && clockNow() >= due) due = clockNow() + period;
    bool shown = false;
    for (;;) {
        {
            Lock lock(centre().lock);
            auto found = std::ranges::find_if(self->posted, [&](const Message& m) { return belongs(m, number); });
            if (found != self->posted.end()) {
                Message message = std::move(*found);
                self->posted.erase(found);
                lock.unlock();
                if (message.handOver) message.handOver();
                return message;
            }
            while (!self->inputs.empty()) {
                screen::Input input = std::move(self->inputs.front());
                self->inputs.pop_front();
                self->handled = std::max(self->handled, input.sequence);
                if (input.window == number || input.gesture == screen::Gesture::Blocked)
                    return {.event = Event::Input, .input = std::move(input)};
            }
        }
        if (period && shown && clockNow() >= due) {
            due = clockNow() + period;
            return {.event = Event::Timer};
        }
        if (!shown) showAll(*self);
        shown = true;
        display().waits(THREAD(), self->handled);
        auto ready = [this, thread = self] {
            return !thread->inputs.empty() || (period && clockNow() >= due)
                   || std::ranges::any_of(thread->posted, [&](const Message& m) { return belongs(m, number); });
        };
        self->resting = true;
        waitFor(ready, period ? due : 0);
        self->resting = false;
    }
}

void settle()
{
    Centre& c = centre();
    Lock lock(c.lock);
    passTurn();
    c.quiet.wait(lock, [&] { return !c.holder && !c.away; });
}

void advance(int hundredths)
{
    Centre& c = centre();
    Lock lock(c.lock);
    c.clock = (c.standingClock ? c.clock : clockNow()) + hundredths;
    c.standingClock = true;
    passTurn();
}

void endThreads(int politeRounds)
{
    Centre& c = centre();
    for (int round = 0;; ++round) {
        settle();
        Lock lock(c.lock);
        if (c.threads.empty()) break;
        for (auto& [number, thread] : c.threads) {
            if (round >= politeRounds) thread->unwinding = true;
            else if (thread->question) thread->answer = {}, thread->answered = true;
            else thread->posted.push_back({.event = Event::Close});
        }
        passTurn();
    }
    joinEnded();
}

TurnHere::TurnHere()
{
    Lock lock(centre().lock);
    self = &enrol();
    passTurn();
    self->wake.wait(lock, [] { return centre().holder == self; });
    lock.unlock();
    takeTurn();
}

TurnHere::~TurnHere()
{
    Lock lock(centre().lock);
    leave(lock);
}
