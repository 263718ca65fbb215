// The display before a run-time that is played by hand, and so is as slow as a test likes.
#include "platform/display/fixture.hpp"
#include "platform/display/keys.hpp"
#include "platform/display/table.hpp"
#include "platform/display/window.hpp"
#include "platform/display/workspace.hpp"
#include "platform/runtime/wholecode.hpp"
#include "platform/runtime/working.hpp"
#include <QApplication>
#include <QClipboard>
#include <QDir>
#include <QLabel>
#include <QLineEdit>
#include <QMainWindow>
#include <QScrollArea>
#include <QScrollBar>
#include <QThread>
#include <QToolBar>
#include <QWindow>
#include <chrono>
#include <clocale>
#include <filesystem>
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <thread>

using namespace samples;

namespace {

class Typing : public testing::Test {
protected:
    Typing()
    {
        static char name[] = "test";
        static char* arguments[] = {name, nullptr};
        static int count = 1;
        qputenv("QT_QPA_PLATFORM", "offscreen");
        display = std::make_unique<QtDisplay>(count, arguments, [this](Input input) { take(std::move(input)); });
        for (QWidget* widget : QApplication::topLevelWidgets())
            if (qobject_cast<QMainWindow*>(widget)) shell = widget;
        order.layout(form({order.entry("Kod"), order.entry("Ilość", "1,00", "n10_`2")}));
    }

    void take(Input input)
    {
        sequence = input.sequence;
        last = input;
        if (input.gesture == Gesture::Activated && !input.edited) return;
        log += input.gesture == Gesture::KeyPress ? fmt::format("key {}", input.key) : fmt::format("gesture {}", int(input.gesture));
        log += fmt::format(" in {}.{}{}\n", input.window, input.focus, input.edited ? " '" + input.shown + "'" : "");
    }
    std::string reported() { return catchUp(), std::exchange(log, ""); }
    void catchUp()
    {
        for (int round = 0; round < 6; ++round) QApplication::processEvents();
    }

    // Shows the window from its own thread, which then waits; twice, as coming to the front is an input too.
    void answer(const Sketch& window)
    {
        std::int64_t dealtWith = sequence;
        for (int round = 0; round < 2; ++round) {
            std::jthread([&] {
                display->show(window.state());
                display->waits(window.window.thread, dealtWith);
                display->rests(dealtWith);
            }).join();
            catchUp();
            if (sequence == dealtWith || last.gesture != Gesture::Activated) break;
            dealtWith = sequence;
        }
    }
    static void focus(Sketch& window, int control)
    {
        window.window.focus = control;
        ++window.window.focusTurn;
    }

    void press(int key, std::string typed = "") { qt::send({key, typed}, shell->windowHandle()); }
    void type(const QString& letters)
    {
        for (QChar letter : letters) {
            if (letter == u'\n') press(Key::Enter);
            else press(letter.isLetterOrNumber() && letter.unicode() < 128 ? letter.toUpper().unicode() : 0, QString(letter).toStdString());
        }
    }
    void typeEvery(int milliseconds, const QString& keys, bool repeating = false)
    {
        for (QChar key : keys) {
            const auto modifiers = key == u'+' ? Qt::KeypadModifier : Qt::NoModifier;
            QKeyEvent event(QEvent::KeyPress, key == u'\n' ? int(Qt::Key_Return) : int(key.toUpper().unicode()), modifiers, key, repeating);
            event.setTimestamp(clock += milliseconds);
            QApplication::sendEvent(shell->windowHandle(), &event);
        }
    }
    void mouse(QEvent::Type type, QWidget* widget, QPoint at)
    {
        QMouseEvent event(type, widget->mapTo(shell, at), widget->mapToGlobal(at),
                          type == QEvent::MouseMove ? Qt::NoButton : Qt::LeftButton,
                          type == QEvent::MouseButtonRelease ? Qt::NoButton : Qt::LeftButton, {});
        QApplication::sendEvent(shell->windowHandle(), &event);
    }
    void click(QWidget* widget, QPoint at)
    {
        for (auto type : {QEvent::MouseButtonPress, QEvent::MouseButtonRelease}) mouse(type, widget, at);
    }
    QLineEdit* fieldWith(const char* shown)
    {
        for (auto* line : shell->findChildren<QLineEdit*>())
            if (line->text() == shown) return line;
        throw std::logic_error("No field shows " + std::string(shown));
    }
    qt::Table* table() const { return dynamic_cast<qt::Table*>(QApplication::focusWidget()); }

    static ListState page(int origin, int count, int selected)
    {
        ListState list{
            .columns = {{.header = "Numer", .width = 20}}, .origin = origin, .above = origin > 0, .below = true, .selected = selected};
        for (int row = 0; row < count; ++row) list.rows.push_back(rowOf({std::to_string(origin + row)}));
        return list;
    }

    std::unique_ptr<QtDisplay> display;
    QWidget* shell = nullptr;
    Sketch order{{.id = 1, .thread = 2, .title = "Pozycja", .focus = 1}};
    std::int64_t sequence = 0;
    std::uint64_t clock = 0;
    Input last;
    std::string log;
};

}

TEST_F(Typing, OnAPolishDesktopTheProgramStillReadsNumbersWithAPoint)
{
    ASSERT_STREQ(std::setlocale(LC_TIME, nullptr), "pl_PL.UTF-8") << "./test makes this language and runs the tests in it";
    EXPECT_STREQ(std::localeconv()->decimal_point, ".");
}

TEST_F(Typing, KeysWaitForASlowWindowAndFollowItsFocus)
{
    answer(order);
    type("590ż\n2.5x\n591\n");
    EXPECT_EQ(reported(), "key 13 in 1.1 '590ż'\n");
    order[1].shown = "590ż";
    focus(order, 2);
    answer(order);
    EXPECT_EQ(reported(), "key 13 in 1.2 '2.5x'\n");
    focus(order, 1);
    answer(order);
    EXPECT_EQ(reported(), "key 13 in 1.1 '591'\n");
}

TEST_F(Typing, WhatIsPastedLosesTheLineBreaksAroundIt)
{
    answer(order);
    QApplication::clipboard()->setText("\r\n\tAB 1\r\n");
    press(Key::Ctrl + 'V');
    press(Key::Enter);
    EXPECT_EQ(reported(), "key 13 in 1.1 'AB 1'\n");
}

TEST_F(Typing, EntersThatLookLikeARepeatAreKeptAndHeldArrowsAreNot)
{
    answer(order);
    type("\n\n");
    for (int key : {Qt::Key_Down, Qt::Key_Return}) {
        QKeyEvent repeated(QEvent::KeyPress, key, {}, {}, true);
        QApplication::sendEvent(shell->windowHandle(), &repeated);
    }
    for (int enter = 0; enter < 3; ++enter) {
        EXPECT_EQ(reported(), "key 13 in 1.1\n");
        answer(order);
    }
    EXPECT_EQ(reported(), "");
}

TEST_F(Typing, KeysFollowAHandOverToAThreadThatHasNoWindowYet)
{
    answer(order);
    press(Key::Insert);
    type("mleko\n");
    EXPECT_EQ(reported(), "key 45 in 1.1\n");
    display->show(Sketch{{.id = 2, .thread = 2, .below = 1, .invisible = true}}.state());
    display->waits(2, sequence);
    EXPECT_EQ(reported(), "");
    Sketch list{{.id = 3, .thread = 3, .focus = 1}};
    list.layout(list.entry("Szukaj"));
    answer(list);
    EXPECT_EQ(reported(), "key 13 in 3.1 'mleko'\n");

    type("7\n");
    display->close(3);
    display->waits(3, INT64_MAX);
    EXPECT_EQ(reported(), "");
    display->close(2);
    focus(order, 2);
    answer(order);
    EXPECT_EQ(reported(), "key 13 in 1.2 '7'\n");
}

TEST_F(Typing, AThreadThatReadsNoInputDoesNotLockTheOthers)
{
    Sketch other{{.id = 3, .thread = 3}};
    answer(other);
    answer(order);
    press(Key::F10);
    display->rests(sequence);
    press(Key::Ctrl + Key::Tab);
    catchUp();
    EXPECT_EQ(last.window, 1);
    for (QDeadlineTimer limit(10'000); last.window != 3 && !limit.hasExpired(); QThread::msleep(20)) catchUp();
    EXPECT_EQ(std::tuple(last.gesture, last.window), std::tuple(Gesture::Activated, 3));
}

// A position that is stored by the answer to its question, after a look at another document.
TEST_F(Typing, AWindowLearnsThatItIsInFrontAlsoWhenTheOneThatWasToldHasGone)
{
    Sketch position{{.id = 2, .thread = 2, .below = 1}}, other{{.id = 3, .thread = 3}};
    for (const Sketch* window : {&order, &position, &other}) answer(*window);
    press(Key::Ctrl + Key::Tab);
    catchUp();
    EXPECT_EQ(std::tuple(last.gesture, last.window), std::tuple(Gesture::Activated, 2));
    display->close(2);
    catchUp();
    EXPECT_EQ(std::tuple(last.gesture, last.window), std::tuple(Gesture::Activated, 1));
}

TEST_F(Typing, AWindowLearnsOfTypedTextBeforeTheProgramIsAskedToEnd)
{
    answer(order);
    type("abc");
    shell->close();
    EXPECT_EQ(reported(), fmt::format("gesture {} in 1.1 'abc'\ngesture {} in 0.0\n", int(Gesture::Activated), int(Gesture::CloseBox)));
    EXPECT_TRUE(shell->isVisible());
}

TEST_F(Typing, AFormGivesBackTheHeightOfAHiddenTab)
{
    Sketch s{{.id = 1, .thread = 2, .focus = 1}};
    Place first = s.tab("Dane", true, {s.entry("Ilość")});
    s.layout({.kind = Place::Tabs, .parts = {first, s.tab("Inne", false, {s.entry("Opis"), s.entry("Seria"), s.entry("Data")})}});
    const auto heightWith = [&](bool secondTab) {
        s.controls.back().hidden = !secondTab;
        answer(s);
        QWidget* frame = QApplication::focusWidget();
        while (frame && !dynamic_cast<qt::WindowView*>(frame)) frame = frame->parentWidget();
        return frame ? frame->height() : 0;
    };
    const int full = heightWith(true);
    EXPECT_LT(heightWith(false), full - 40);
    EXPECT_EQ(heightWith(true), full);
}

TEST_F(Typing, AWindowOpensWholeOnTheScreenWhateverPositionWasKept)
{
    for (text kept : {"5000,4000,300,200", "-900,-700,300,200", "0,0,1,1", "10,10,90000,90000", "2000000000,1,2000000000,1", "a,b,,"}) {
        order.window.position = kept;
        answer(order);
        auto* frame = dynamic_cast<qt::WindowView*>(shell->findChild<QScrollArea*>()->parentWidget()->parentWidget());
        ASSERT_TRUE(frame && frame->isVisible());
        EXPECT_TRUE(frame->parentWidget()->rect().contains(frame->outer())) << kept;
        EXPECT_GT(frame->outer().width(), 150) << kept;
        display->close(order.window.id);
        catchUp();
        QApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
    }
}

TEST_F(Typing, AMessageDropsWhatWasTypedBeforeIt)
{
    answer(order);
    type("1\nn\n");
    reported();
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .items = {{"&Tak"}, {"&Nie"}, {"&Popraw"}}}));
    display->rests(sequence);
    EXPECT_EQ(reported(), "");
    type("p");
    for (int round = 0; round < 100 && last.gesture != Gesture::Answer; ++round) {  // it might begin a scan
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        catchUp();
    }
    EXPECT_EQ(std::tuple(last.gesture, last.window, last.value), std::tuple(Gesture::Answer, 9, 3));
}

TEST_F(Typing, AMessageTellsTheCodesThatDidNotReachTheWindowBelow)
{
    order.window.alerts = {Key::WholeCode};
    answer(order);
    press(Key::F5);  // the window works when they come
    typeEvery(5, "5901234000017\n59012");
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .items = {{"&Tak"}}}));
    display->rests(sequence);
    catchUp();
    typeEvery(5, "34000024\n");
    catchUp();
    EXPECT_NE(last.gesture, Gesture::Answer);
    const auto labels = shell->findChildren<QLabel*>();
    EXPECT_TRUE(std::ranges::any_of(labels, [](const QLabel* label) { return label->text().contains("5901234000017, 5901234000024"); }));
}

TEST_F(Typing, AQuestionBehindAnotherWindowIsBroughtForwardAndHearsItsKeys)
{
    answer(order);
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .items = {{"&Tak"}}}));
    Sketch other{{.id = 3, .thread = 4, .title = "Inne", .focus = 1}};
    other.layout(form({other.entry("Nazwa")}));
    const auto answersWithEnter = [&] {
        reported();
        press(Key::Enter);
        return contains(reported(), fmt::format("gesture {} in 9.", int(Gesture::Answer)));
    };
    answer(other);
    EXPECT_FALSE(answersWithEnter());
    answer(other);
    display->bringForward(2);
    EXPECT_TRUE(answersWithEnter());
}

TEST_F(Typing, WhoeverGoesBackToADocumentThatWaitsFetchesTheWindowItWaitsFor)
{
    Sketch waiting{{.id = 3, .thread = 2, .below = 1, .invisible = true}};
    Sketch list{{.id = 4, .thread = 3, .title = "Artykuły", .focus = 1}}, invoice{{.id = 5, .thread = 4, .title = "Faktura", .focus = 1}};
    for (Sketch* one : {&list, &invoice}) one->layout(form({one->entry("Nazwa")}));
    for (const Sketch* one : {&order, &waiting, &list, &invoice}) answer(*one);
    reported();
    const std::string fetched = fmt::format("gesture {} in 3.0\n", int(Gesture::Blocked));
    display->bringForward(2);
    EXPECT_EQ(reported(), fetched);

    display->bringForward(4);
    answer(invoice);
    for (int key : {Key::Ctrl + Key::Tab, Key::Ctrl + Key::Shift + Key::Tab})  // to the list and back again
        for (int window : {4, 5}) {
            press(key);
            EXPECT_EQ(reported(), "");
            EXPECT_EQ(last.window, window);
            answer(window == 4 ? list : invoice);
        }
}

TEST_F(Typing, TheKeysOfAPageTurnALongMessage)
{
    answer(order);
    std::string lines;
    for (int i = 0; i < 500; ++i) lines += "Wiersz " + std::to_string(i) + "\n";
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .text = lines, .items = {{"&OK"}}}));
    display->rests(sequence);
    reported();
    const auto areas = shell->findChildren<QScrollArea*>();
    const auto turned = [&] { return std::ranges::count_if(areas, [](auto* one) { return one->verticalScrollBar()->value() > 0; }); };
    press(Key::PageDown);
    EXPECT_EQ(turned(), 1);
    press(Key::PageUp);
    EXPECT_EQ(turned(), 0);
    EXPECT_EQ(reported(), "");
}

TEST_F(Typing, EveryKindOfQuestionGivesItsAnswer)
{
    answer(order);
    std::string file = testing::TempDir() + "torvan-nowy-plik.csv";
    std::string own = std::filesystem::exists(documentsFolder()) ? documentsFolder() : QDir::homePath().toStdString();
    std::tuple<Question, std::vector<int>, int, std::string> cases[] = {
        {{.kind = Question::Menu, .items = {{"A"}, {"-"}, {.text = "B", .disabled = true}, {"C"}}}, {Key::Down, Key::Enter}, 4, ""},
        {{.kind = Question::Menu, .items = {{"A"}}}, {Key::Esc}, 0, ""},
        {{.kind = Question::Day, .value = "78165"}, {Key::Left, Key::Enter}, 1, "78164"},
        {{.kind = Question::Colour, .value = "32768"}, {Key::Enter}, 1, "32768"},
        {{.kind = Question::SaveFile, .text = "Arkusze|*.csv", .value = file}, {Key::Enter}, 1, file},
        {{.kind = Question::SaveFile, .text = "Arkusze (*.csv *.CSV)", .value = "/nie-ma/nowy"}, {Key::Enter}, 1, own + "/nowy.csv"},
        {{.kind = Question::OpenFile}, {Key::Esc}, 0, ""},
    };
    for (int id = 10; auto& [question, keys, chosen, value] : cases) {
        question.id = ++id;
        question.thread = 2;
        display->ask(std::make_shared<Question>(question));
        catchUp();
        for (int key : keys) {
            if (QWidget* dialog = QApplication::activeModalWidget()) qt::send({key}, dialog);
            else press(key);
        }
        catchUp();
        EXPECT_EQ(std::tuple(last.window, last.value, last.typed), std::tuple(id, chosen, value));
        answer(order);
    }
}

TEST_F(Typing, TypedTextOutlastsOtherChangesButNotTheWindowsAnswer)
{
    focus(order, 2);
    answer(order);
    type("8");
    order[1].shown = "z zegara";
    answer(order);
    type("9\n");
    EXPECT_EQ(reported(), "key 13 in 1.2 '89'\n");
    answer(order);
    type("\n");
    EXPECT_EQ(last.shown, "1,00");
}

TEST_F(Typing, AFieldKeepsItsOwnKeysUnlessTheWindowWantsThem)
{
    order.window.alerts = {Key::Ctrl + 'A', Key::Delete};
    order[1].alerts = {Key::End};
    answer(order);
    for (auto [key, passes] : {std::pair{Key::Left, false},
                               {Key::Home, false},
                               {Key::Delete, false},
                               {Key::Ctrl + 'C', false},
                               {Key::End, true},
                               {Key::Ctrl + 'A', true},
                               {Key::Ctrl + 'D', true},
                               {Key::Alt + 'K', true},
                               {Key::Down, true},
                               {Key::Shift + Key::Tab, true},
                               {Key::Esc, true},
                               {Key::Ctrl + Key::F6, true}}) {
        press(key);
        EXPECT_EQ(reported(), passes ? fmt::format("key {} in 1.1\n", key) : "");
        answer(order);
    }
}

TEST_F(Typing, HeldKeysChooseFromADropListThatTheWindowOpens)
{
    order[1] = {.number = 1, .look = Look::DropList, .value = 1, .choices = {"a", "b", "c"}};
    answer(order);
    for (int key : {Key::F6, Key::Down, Key::Down, Key::Enter, Key::Tab}) press(key);
    order.window.passed = {{Key::Down}};
    ++order.window.passedTurn;
    answer(order);
    EXPECT_EQ(std::tuple(last.gesture, last.value), std::tuple(Gesture::Change, 3));
    answer(order);
    EXPECT_EQ(last.key, Key::Tab);
}

TEST_F(Typing, AHeldClickLandsInItsFieldAndTellsTheOneLeft)
{
    answer(order);
    type("\nabc");
    reported();
    click(fieldWith("1,00"), {4, 8});
    type("2\n");
    answer(order);
    EXPECT_EQ(reported(), fmt::format("gesture {} in 1.1 'abc'\n", int(Gesture::Focus)));
    focus(order, 2);
    answer(order);
    EXPECT_EQ(reported(), "key 13 in 1.2 '2'\n");
}

TEST_F(Typing, TheFirstClickIntoANumberSelectsAllOfItAndTheNextPlacesTheCaret)
{
    order[1].shown = "Gwoździe 100";
    order[2].shown = "1 234,50";
    focus(order, 2);
    answer(order);
    auto *name = fieldWith("Gwoździe 100"), *amount = fieldWith("1 234,50");
    const auto selectedIn = [&](QLineEdit* field, const std::vector<std::pair<QEvent::Type, int>>& gestures) {
        for (auto [type, left] : gestures) mouse(type, field, {field->width() - 24 - left, 8});
        catchUp();
        const std::string selected = field->selectedText().toStdString();
        if (std::exchange(last.gesture, {}) == Gesture::Focus) focus(order, last.control);
        answer(order);
        EXPECT_EQ(field->selectedText().toStdString(), selected) << "the window's answer changes nothing";
        return selected;
    };
    using enum QEvent::Type;
    const std::vector<std::pair<QEvent::Type, int>> once = {{MouseButtonPress, 0}, {MouseButtonRelease, 0}},
                                                    twice = {{MouseButtonDblClick, 0}, {MouseButtonRelease, 0}},
                                                    unsteady = {{MouseButtonPress, 0}, {MouseMove, 2}, {MouseButtonRelease, 2}},
                                                    dragged = {{MouseButtonPress, 0}, {MouseMove, 20}, {MouseButtonRelease, 20}};
    EXPECT_EQ(selectedIn(amount, once), "1 234,50") << "as a position opens";
    EXPECT_EQ(selectedIn(amount, once), "");
    EXPECT_EQ(selectedIn(name, once), "") << "a text keeps the caret";
    EXPECT_EQ(selectedIn(amount, unsteady), "1 234,50");
    EXPECT_EQ(selectedIn(name, once), "");
    EXPECT_THAT(selectedIn(amount, dragged), testing::AllOf(testing::Ne(""), testing::Ne("1 234,50")));
    press(Key::End);
    type("7");
    EXPECT_EQ(selectedIn(amount, once), "") << "typing has begun";
    EXPECT_EQ(selectedIn(amount, twice), "1 234,507");
    order[1].seeks = true;
    answer(order);
    EXPECT_EQ(selectedIn(name, once), "Gwoździe 100") << "a refused code gives way to the next";
}

TEST_F(Typing, ABoxBetweenTheTwoHalvesOfAClickLeavesTheNumberSelected)
{
    answer(order);
    QLineEdit* quantity = fieldWith("1,00");
    mouse(QEvent::MouseButtonPress, quantity, {4, 8});
    catchUp();
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .items = {{"&Tak"}}}));
    display->rests(sequence);
    catchUp();
    mouse(QEvent::MouseButtonRelease, quantity, {4, 8});
    press(Key::Enter);
    focus(order, 2);
    answer(order);
    EXPECT_EQ(quantity->selectedText().toStdString(), "1,00");
}

TEST_F(Typing, ADragGoesOnWhereItBeganWhenTheWindowAnswersMeanwhile)
{
    order[2].shown = "1 234,50";
    answer(order);
    QLineEdit* amount = fieldWith("1 234,50");
    const int end = amount->width() - 4;
    mouse(QEvent::MouseButtonPress, amount, {end, 8});
    catchUp();
    focus(order, 2);
    answer(order);
    for (auto type : {QEvent::MouseMove, QEvent::MouseButtonRelease}) mouse(type, amount, {end - 20, 8});
    EXPECT_THAT(amount->selectedText().toStdString(), testing::AllOf(testing::Ne("1 234,50"), testing::EndsWith("0")));
}

TEST_F(Typing, TheScannerFieldTakesCodesUntilOneOpensAWindow)
{
    answer(order);
    click(shell->findChild<QToolBar*>()->findChild<QLineEdit*>(), {60, 8});
    type("590\n591\n4\n");
    EXPECT_EQ(std::tuple(last.gesture, last.window, last.typed), std::tuple(Gesture::Answer, 0, "590"));
    answer(order);
    EXPECT_EQ(last.typed, "591");
    reported();
    Sketch quantity{{.id = 2, .thread = 2, .below = 1, .focus = 1}};
    quantity.layout(quantity.entry("Ilość"));
    answer(quantity);
    EXPECT_EQ(reported(), "key 13 in 2.1 '4'\n");
}

TEST_F(Typing, AScannersBurstIsToldFromTypingHoweverLongBothHaveWaited)
{
    order.window.alerts = {Key::WholeCode};
    answer(order);
    press(Key::F5);
    typeEvery(120, "1000\n");
    typeEvery(5, "59012340\n");
    typeEvery(120, "75");
    typeEvery(5, "9012341\n");
    reported();
    answer(order);
    EXPECT_EQ(reported(), "key 13 in 1.1 '1000'\n");
    ++order.window.focusTurn;
    answer(order);
    EXPECT_EQ(std::tuple(last.gesture, last.typed), std::tuple(Gesture::Answer, "59012340"));
    reported();
    answer(order);
    EXPECT_THAT(reported(), testing::HasSubstr(" in 1.1 '7'\n"));
    EXPECT_EQ(last.typed, "59012341");

    answer(order);
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .text = "Czy płatność przyjęta?"}));
    reported();
    typeEvery(5, "59012340\n");
    EXPECT_EQ(reported(), "");
    typeEvery(120, "\n");
    EXPECT_EQ(std::tuple(last.gesture, last.window), std::tuple(Gesture::Answer, 9));
}

TEST_F(Typing, AScanAnswersNoQuestionOverAnyWindow)
{
    answer(order);
    display->ask(std::make_shared<Question>(Question{.id = 9, .thread = 2, .window = 1, .text = "Czy zamknąć okno bez zapisywania?"}));
    reported();
    typeEvery(5, "59012340\n");
    EXPECT_EQ(reported(), "");
    typeEvery(120, "\n");
    EXPECT_EQ(std::tuple(last.gesture, last.window), std::tuple(Gesture::Answer, 9));
}

TEST_F(Typing, ASlowScannersCodeIsToldFromAFastTypistsNumber)
{
    order.window.alerts = {Key::WholeCode};
    const auto taken = [&](const std::function<void()>& typing) {
        answer(order);
        press(Key::F5);
        typing();
        clock += 1000;
        ++order.window.focusTurn;
        answer(order);
        return std::exchange(last.gesture, Gesture::Activated) == Gesture::Answer ? "code " + last.typed : "typed " + last.shown;
    };
    EXPECT_EQ(taken([&] { typeEvery(65, "5901234123457\n"); }), "code 5901234123457");
    EXPECT_EQ(taken([&] {
                  typeEvery(5, "+59");
                  typeEvery(220, "0");
                  typeEvery(20, "1234123457\n");
              }),
              "code 5901234123457");
    focus(order, 2);
    EXPECT_EQ(taken([&] {
                  typeEvery(120, "125");
                  typeEvery(70, "9");
                  typeEvery(200, "0");
                  typeEvery(5, "1234123457\n");
              }),
              "code 5901234123457");
    EXPECT_EQ(qobject_cast<QLineEdit*>(QApplication::focusWidget())->text(), "12");
    EXPECT_EQ(taken([&] { typeEvery(65, "1250\n"); }), "typed 1250");
    EXPECT_EQ(taken([&] { typeEvery(110, "12500000\n"); }), "typed 12500000");
    EXPECT_EQ(taken([&] {
                  typeEvery(15, "1234");
                  typeEvery(120, "\n");
              }),
              "typed 1234");
    EXPECT_EQ(taken([&] {
                  typeEvery(250, "1");
                  typeEvery(250, "0", true);
                  typeEvery(30, "00000000\n", true);
              }),
              "typed 1000000000");
    focus(order, 1);
    EXPECT_EQ(taken([&] { typeEvery(60, "zestawy12\n"); }), "typed zestawy12");
}

TEST_F(Typing, AProgressWindowHearsItsKeyAtOnceButNotOneTypedAhead)
{
    answer(order);
    for (int key : {Key::F10, Key::Esc}) press(key);
    Sketch progress{{.id = 2, .thread = 2, .below = 1, .focus = 1, .alerts = {Key::Esc, Key::Working}}};
    progress.layout(progress.button("&Przerwij"));
    display->show(progress.state());
    display->waits(2, sequence);
    type("x\n");
    EXPECT_EQ(reported(), "key 121 in 1.1\n");
    press(Key::Esc);
    EXPECT_EQ(reported(), "key 27 in 2.1\n");
    click(QApplication::focusWidget(), {8, 8});
    EXPECT_EQ(reported(), fmt::format("gesture {} in 2.1\n", int(Gesture::Press)));
    answer(progress);
    EXPECT_EQ(reported(), "");
}

TEST_F(Typing, F10AndTabTakeTheChoiceOfAnOpenDropListAndGoOnToTheWindow)
{
    order[1] = {.number = 1, .look = Look::DropList, .value = 1, .choices = {"a", "b", "c"}};
    for (int leaving : {Key::F10, Key::Tab}) {
        answer(order);
        for (int key : {Key::Down, Key::Down, leaving}) press(key);
        EXPECT_EQ(std::tuple(last.gesture, last.value), std::tuple(Gesture::Change, 2));
        answer(order);
        EXPECT_EQ(last.key, leaving);
    }
    answer(order);
    for (int key : {Key::Down, Key::Down, Key::Tab}) press(key);
    reported();
    focus(order, 2);
    answer(order);
    EXPECT_EQ(reported(), "") << "the window has gone on by itself";
}

TEST_F(Typing, AnOpenDropListGivesWayToAScannersCode)
{
    order.window.alerts = {Key::WholeCode};
    order[1] = {.number = 1, .look = Look::DropList, .value = 1, .choices = {"a", "b", "c"}};
    answer(order);
    press(Key::Down);
    typeEvery(5, "5901234000017\n");
    for (int round = 0; round < 100 && last.gesture != Gesture::Answer; ++round) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
        catchUp();
    }
    EXPECT_EQ(last.typed, "5901234000017");
    EXPECT_EQ(QApplication::activePopupWidget(), nullptr);
}

TEST_F(Typing, AWindowStaysInTheMiddleOfAScreenThatChanges)
{
    answer(order);
    QWidget* view = nullptr;
    for (QLineEdit* line : shell->findChildren<QLineEdit*>())
        if (line->text() == "1,00") view = line;
    while (!dynamic_cast<qt::Workspace*>(view->parentWidget())) view = view->parentWidget();
    for (QSize size : {QSize(1366, 768), QSize(1000, 600), QSize(1920, 1080)}) {
        shell->resize(size);
        catchUp();
        EXPECT_LE((view->geometry().center() - view->parentWidget()->rect().center()).manhattanLength(), 2) << size.width();
    }
}

TEST_F(Typing, AWindowTooWideForTheScreenComesBackToItsLabels)
{
    shell->resize(700, 500);
    std::vector<Place> fields;
    for (const char* caption : {"Kod", "Nazwa", "Rodzaj", "Lokalizacja", "Producent", "Uwagi"})
        fields.push_back(order.entry(caption, "", "s60"));
    order.layout(row(fields));
    const int first = fields[0].control, middle = fields[3].control, last = fields[5].control;
    std::vector<int> places;
    for (int control : {middle, last, first, middle, last, middle}) {
        focus(order, control);
        answer(order);
        places.push_back(shell->findChild<QScrollArea*>()->horizontalScrollBar()->value());
    }
    EXPECT_THAT(places, testing::ElementsAre(places[0], testing::Gt(places[0]), 0, places[0], places[1], places[0]));
}

TEST_F(Typing, ADropListIsSearchedByAllLettersTypedInARow)
{
    order[1] = {.number = 1, .look = Look::DropList, .value = 1, .choices = {"MM", "PW-przychód", "PZ-przyjęcie", "WZ"}};
    for (auto [typed, choice] : {std::pair{"pz\n", 3}, {"pq\n", 1}, {"przy\n", 2}, {"qw\n", 1}, {"w\n", 4}}) {
        answer(order);
        reported();
        type(typed);
        EXPECT_EQ(std::tuple(last.gesture, last.value), std::tuple(Gesture::Change, choice)) << typed;
        EXPECT_EQ(reported(), fmt::format("gesture {} in 1.1\n", int(Gesture::Change))) << typed;
    }
}

TEST_F(Typing, AListKeepsItsSelectionInSightAndAsksForRowsItLacks)
{
    Sketch list{{.id = 1, .thread = 2, .focus = 1}};
    list.layout(list.list(page(100, 60, 59)));
    answer(list);
    ASSERT_TRUE(table());
    click(table()->viewport(), {30, table()->viewport()->height() - 30});
    EXPECT_EQ(last.gesture, Gesture::SelectRow);
    EXPECT_GE(last.row, 57);
    answer(list);
    QWheelEvent wheel({}, {}, {}, {0, -120}, {}, {}, Qt::NoScrollPhase, false);
    QApplication::sendEvent(table()->viewport(), &wheel);
    catchUp();
    EXPECT_EQ(last.gesture, Gesture::More);
    EXPECT_GT(last.value, 0);
}

TEST_F(Typing, ARowThatWasFoundIsShownAmongItsNeighbours)
{
    Sketch list{{.id = 1, .thread = 2, .focus = 1}};
    list.layout(list.list(page(100, 60, 0)));
    answer(list);
    for (const auto& [selected, clicked] : {std::pair(40, 42), std::pair(10, 7)}) {
        list[1].list = std::make_shared<ListState>(page(100, 60, selected));
        answer(list);
        const int height = table()->viewport()->height();
        click(table()->viewport(), {30, clicked > selected ? height - 30 : 30});
        EXPECT_EQ(last.row, clicked);
    }
}

TEST_F(Typing, ACellEditorTakesDigitsAndLeavesEnterToTheWindow)
{
    ListState rows = page(0, 60, 1);
    rows.editedColumn = 0;
    rows.edited = "5";
    rows.editedPicture = "n6";
    Sketch list{{.id = 1, .thread = 2, .focus = 1}};
    list.layout(list.list(rows));
    answer(list);
    click(QApplication::focusWidget(), {4, 4});
    type("1.2\n");
    EXPECT_EQ(reported(), "key 13 in 1.1 '1.2'\n");
}
