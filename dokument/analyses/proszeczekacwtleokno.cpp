// The worker and the window take turns: one notification is always on its way, and each answers it with the next.
#include "dokument/analyses/proszeczekacwtleokno.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/outside.hpp"
#include "platform/services/messages.hpp"
#include <algorithm>
#include <chrono>
#include <memory>

namespace {

constexpr auto notification = Event(123);
constexpr byte begun = 1, done = 100, over = 255;

// Each run has its own, so that two can go on at once.
struct Job {
    int worker, workersWindow;
    std::string prompt;
    byte PostepWTle = begun;  // percent, or `over` once either side has ended the work

    void notifyWorker() const { post({.event = notification, .window = workersWindow}, worker); }
};

class ProgressWindow final : public WINDOWMANAGER {
public:
    explicit ProgressWindow(Job& job) : WINDOWMANAGER("ProszeCzekacWTleOkno", "TORVAN: Proszę czekać ..."), job(job)
    {
        layout(column(row(Gears, Prompt, stretch()), Bar, row(stretch(), Stop)));
    }
private:
    void Reset() override
    {
        if (job.PostepWTle != over) Bar.value = job.PostepWTle;
    }

    byte TakeEvent() override
    {
        if (event() == notification || event() == Event::Opened) job.notifyWorker();
        return WINDOWMANAGER::TakeEvent();
    }

    byte TakeCloseEvent() override { return job.PostepWTle >= done || confirmed("Czy na pewno przerwać?") ? goOn : notifyLevel; }

    Job& job;
    Image Gears{*this, {.icon = "gears"}};
    Label Prompt{*this, job.prompt, {.width = 46}};
    Progress Bar{*this};
    Button Stop{*this, "&Przerwij", &ProgressWindow::closes, {.key = Key::Esc}};
};

// However the window ends, the worker hears of it.
void PROSZECZEKACWTLEOKNO(const std::shared_ptr<Job>& job)
{
    struct Farewell {
        Job& job;
        ~Farewell()
        {
            job.PostepWTle = over;
            job.notifyWorker();
        }
    } farewell{*job};
    GLOBALREQUEST = 0;
    ProgressWindow{*job}.Run();
}

class Worker {
public:
    explicit Worker(text prompt) : job(std::make_shared<Job>(THREAD(), waiting.id(), std::string(prompt))) {}

    bool openWindow()
    {
        try {
            windowThread = start([job = job] { PROSZECZEKACWTLEOKNO(job); });
        } catch (const std::runtime_error&) {
            MSG_OSTRZEZENIE("Błąd inicjacji procedury w wątku!");
        }
        return windowThread != 0;
    }

    // False = stopped. What the person does to the blocked windows is meant for the one that blocks them.
    bool awaitTurn()
    {
        for (Message got = waiting.next(); got.event != notification; got = waiting.next()) {
            if (got.event == Event::Close) post(Event::Close, windowThread);
            if (got.event == Event::ToFront || (got.event == Event::Input && got.input.gesture == screen::Gesture::Blocked))
                post(Event::ToFront, windowThread);
        }
        return job->PostepWTle != over;
    }

    void report(std::size_t made, std::size_t count)
    {
        job->PostepWTle = std::max(begun, byte(made * done / count));
        pauseWhenDue();
        post({.event = notification}, windowThread);
    }

    void closeWindow()
    {
        job->PostepWTle = over;
        closeWindowsOf(windowThread);
    }
private:
    using Clock = std::chrono::steady_clock;

    // The display hands on the next key only once all threads have rested, and other programs wait for the database.
    void pauseWhenDue()
    {
        constexpr std::chrono::milliseconds longestStretch{30};
        if (Clock::now() - paused < longestStretch) return;
        withoutTurn(letOthersWrite);
        paused = Clock::now();
    }

    Clock::time_point paused = Clock::now();
    Surface waiting{[](screen::WindowState& state) { state.invisible = true; }};
    const std::shared_ptr<Job> job;
    int windowThread = 0;
};

}

bool workInBackground(text prompt, std::size_t count, const std::function<bool(std::size_t)>& step)
{
    Worker worker(prompt);
    if (!worker.openWindow()) return false;
    std::size_t made = 0;
    try {
        while (made < count && worker.awaitTurn() && step(made)) worker.report(++made, count);
    } catch (const std::exception&) {
        worker.closeWindow();
        throw;
    }
    worker.closeWindow();
    return made == count;
}
