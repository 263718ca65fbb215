#include "platform/desk/desk.hpp"
#include "platform/desk/noscreen.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/outside.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/jednostka.hpp"
#include <future>
#include <gtest/gtest.h>
#include <thread>

namespace {

// Notes the user events and ticks that it gets.
struct Listener : WINDOWMANAGER {
    Listener(text title, std::string& log) : WINDOWMANAGER("Sluchacz", title), log(log) {}
    byte TakeWindowEvent() override
    {
        if (int(event()) >= 1024 && event() < Event::Opened) log += std::to_string(int(event())) + ":" + GLO::KONTEKST + " ";
        if (event() == Event::Timer) log += "tick ";
        return WINDOWMANAGER::TakeWindowEvent();
    }
    std::string& log;
    Button Ask{*this, "Pytaj", [] { MSG_INFORMACJA("Chwila"); }};
};

}

TEST(Threads, TwoWindowsHandOverWhileBothStayOpen)
{
    int list = 0, asking = 0;
    std::string got;
    auto listWindow = [&] {
        WINDOWMANAGER window("Lista", "Lista");
        int next = 0;
        Button choose(window, "Wybierz", [&] {
            GLO::ID_REK_REQUEST = ++next;
            window.minimised = true;
            post(Event::Chosen, asking);
        });
        window.Run();
        list = 0;
        post(Event::ListClosed, asking);
    };
    auto add = [&] {
        asking = THREAD();
        if (list) post(Event::ToFront, list);
        else list = start(listWindow);
        Surface waiting([](screen::WindowState& state) { state.invisible = true; });
        Event event;
        while ((event = waiting.next().event) != Event::Chosen && event != Event::ListClosed) {}
        got += event == Event::Chosen ? std::to_string(GLO::ID_REK_REQUEST) : "-";
    };
    Desk desk;
    desk.open([&] {
        WINDOWMANAGER window("Dokument", "Dokument");
        Button button(window, "Dodaj", add);
        window.Run();
    });
    for (int round = 0; round < 2; ++round) {
        desk.press("Dodaj");
        desk.press("Wybierz");
        EXPECT_EQ(desk.windows(), 2);
    }
    desk.press("Dodaj");
    desk.key(Key::Esc);
    EXPECT_EQ(got, "12-");
    EXPECT_EQ(desk.title(), "Dokument");
}

TEST(Threads, AnEventCarriesItsPayloadAndNeverReachesALaterThread)
{
    std::string first, second;
    Desk desk;
    int ended = desk.open([&] { Listener{"Ceny", first}.Run(); });
    desk.key(Key::Esc);
    int open = desk.open([&] { Listener{"Inne", second}.Run(); });
    desk.run([&] {
        post(1024, ended);
        for (text payload : {"0,1,7", "0,1,8"}) {
            GLO::KONTEKST = payload;
            post(Event::OpenDocument, open);
        }
        GLO::KONTEKST = "co innego";
    });
    EXPECT_EQ(first, "");
    EXPECT_EQ(second, "1043:0,1,7 1043:0,1,8 ");
}

TEST(Threads, EventsWaitBehindABoxAndTicksAreDropped)
{
    std::string log;
    Desk desk;
    int thread = desk.open([&] {
        Listener window("Zegar", log);
        window.timer(100);
        window.Run();
    });
    desk.wait(200);
    desk.press("Pytaj");
    desk.post(Event::Reload, thread);
    desk.wait(500);
    EXPECT_EQ(log, "tick tick ");
    desk.answer("Chwila");
    EXPECT_EQ(log, "tick tick 1034: ");
}

TEST(Threads, EachHasItsOwnBuffersAndRequest)
{
    Desk desk;
    desk.run([] {
        JED.NAZWA = "moja";
        GLOBALREQUEST = selectRecord;
        bool done = false;
        start([&] {
            EXPECT_EQ(JED.NAZWA, "");
            EXPECT_EQ(GLOBALREQUEST, 0);
            JED.NAZWA = "cudza";
            done = true;
        });
        while (!done) withoutTurn([] {});
        EXPECT_EQ(JED.NAZWA, "moja");
    });
}

TEST(Threads, ManyWindowsChangeOneValueWithoutLosingAChange)
{
    Desk desk;
    int shared = 0;
    desk.run([&] {
        for (int i = 0; i < 8; ++i)
            start([&] {
                PleaseWait wait("Praca", "Praca");
                for (int step = 0; step < 50; ++step) {
                    wait.step(0, 1);
                    ++shared;
                    database().execute("update FIRMA set NR_FK_PULA_DO={}", shared);
                }
            });
    });
    EXPECT_EQ(database().value<int>("select NR_FK_PULA_DO from FIRMA"), 400);
}

// Without a desk the clock is the real one.
TEST(Threads, ATimerTicksAlsoWhenItsTimeCameWhileAnotherThreadWorked)
{
    using namespace std::chrono_literals;
    NoScreen none;
    useDisplay(&none);
    std::promise<void> woken;
    start([&] {
        Surface window([](screen::WindowState&) {});
        window.timer(1);
        window.next();
        start([] { std::this_thread::sleep_for(50ms); });
        window.next();
        woken.set_value();
    });
    EXPECT_EQ(woken.get_future().wait_for(20s), std::future_status::ready);
    endThreads(0);
    useDisplay(nullptr);
}
