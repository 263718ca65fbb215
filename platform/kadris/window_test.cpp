#include "platform/desk/desk.hpp"
#include "platform/kadris/hooks.hpp"
#include "platform/kadris/library.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/kontrahent.hpp"
#include <fstream>
#include <gtest/gtest.h>

namespace {

// What a test wants of the form, and what the form has seen.
struct Script {
    bool rowAtOpening = false, refusesOpening = false, asksAtClose = false, failsSave = false;
    int saves = 0, kills = 0, responseInKill = -1;
    decimal storedDiscount = 0;
};

class Form final : public WINDOWMANAGER {
public:
    explicit Form(Script& script) : WINDOWMANAGER("Proba_Upd", "Próba"), script(script)
    {
        edits(KON, script.rowAtOpening);
        layout(column(tabs(Pages, tab(General, form(Name, Discount, Day, Net, Gross, Active)), tab(Other, Notes)), Buttons));
    }
private:
    byte Init() override { return WINDOWMANAGER::Init() || script.refusesOpening ? notifyLevel : goOn; }
    byte Kill() override
    {
        ++script.kills;
        script.responseInKill = Response;
        return WINDOWMANAGER::Kill();
    }
    byte TakeCloseEvent() override
    {
        if (!script.asksAtClose || Response || !confirmed("Zapisać zmiany?")) return goOn;
        press(Key::F10);
        return notifyLevel;
    }
    byte checkDiscount()
    {
        if (discount == 13) throw std::runtime_error("pech");
        if (discount < -100) {
            Discount.revert();
            MSG_OSTRZEZENIE("Rabat ponad całość");
        }
        return discount > 50 ? refuse("Za duży rabat") : goOn;
    }
    byte check()
    {
        if (script.failsSave) return refuse("Nie da się");
        ++script.saves;
        script.storedDiscount = discount;
        return goOn;
    }
    Script& script;
    Decimal<2> discount;
    date day;
    Text<6> mode = "Netto";
    byte active = 0;
    std::string notes;
    Sheet Pages{*this};
    Tab General{*this, "&Ogólne"}, Other{*this, "&Inne"};
    Entry Name{*this, "&Nazwa", KON.NAZWA, {.required = true}};
    Entry Discount{*this, "&Rabat", discount, {.accepted = &Form::checkDiscount}};
    DateEntry Day{*this, "&Data", day};
    Radio Net{*this, "Netto", mode, "Netto"}, Gross{*this, "Brutto", mode, "Brutto"};
    Check Active{*this, "Aktywny", active};
    Memo Notes{*this, "&Uwagi", notes};
    FormButtons Buttons{*this, &Form::check};
};

struct Bench {
    void open(byte request, ref id = sample::customer)
    {
        desk.open([this, request, id] {
            KON.read(id);
            GLOBALREQUEST = request;
            response = Form{script}.Run();
            nameAfter = KON.NAZWA;
        });
    }
    int contractors() { return database().value<int>("select count(*) from KONTRAHENT"); }
    std::string stored(text column)
    {
        return database().value<std::string>("select " + std::string(column) + " from KONTRAHENT where ID_KONTRAHENTA=2");
    }
    Script script;
    int response = 0;
    std::string nameAfter;
    Desk desk;
};

}

TEST(Window, EnterAndArrowsWalkTheFormAndTheHighlightFollows)
{
    Bench b;
    b.open(insertRecord);
    EXPECT_EQ(b.desk.flaws(), "");
    EXPECT_EQ(b.desk.control("Nazwa").box, rgb(255, 0, 0));
    b.desk.key(Key::Enter);
    EXPECT_EQ(b.desk.focus(), "Nazwa") << "a required field keeps the focus while it is empty";
    b.desk.keys("Żuk");
    std::string way;
    for (int key : {Key::Enter, Key::Down, Key::Up, Key::Enter, Key::Enter, Key::Down, Key::Enter, Key::Right, Key::Left}) {
        b.desk.key(key);
        way += b.desk.focus() + " ";
    }
    EXPECT_EQ(way, "Rabat Data Rabat Data Netto Brutto Aktywny Zapisz Aktywny ");
    EXPECT_EQ(b.desk.field("Brutto"), "1");
    b.desk.key(Key::Alt + 'R');
    EXPECT_EQ(b.desk.control("Rabat").style.background, 0xCCFFFF);
    EXPECT_EQ(b.desk.control("Nazwa").style.background, noColour);
    EXPECT_EQ(b.desk.control("Nazwa").box, noColour);
    b.desk.picture("form");
    b.desk.key(Key::Ctrl + Key::PageDown);
    EXPECT_EQ(b.desk.focus(), "Uwagi");
    b.desk.key(Key::Enter);
    EXPECT_EQ(b.desk.focus(), "Uwagi");
}

TEST(Window, DatesAreTypedOrPickedAndNonsenseStaysInTheField)
{
    Bench b;
    b.open(changeRecord);
    b.desk.type("Data", "31.02.2024");
    b.desk.answer("Nieprawidłowa data");
    EXPECT_EQ(b.desk.focus(), "Data");
    b.desk.key(Key::Ctrl + Key::Down);
    b.desk.answerWith(std::to_string(dateOf(2024, 2, 29)));
    EXPECT_EQ(b.desk.field("Data"), "2024-02-29");
}

TEST(Window, InitMayDoTheJobWithoutShowing)
{
    Bench b;
    ref idle = b.desk.company.contractor("Zbędny");
    int before = b.contractors();
    b.open(deleteRecord, idle);
    EXPECT_EQ(b.desk.windows(), 0);
    b.desk.answer("usunąć", "Tak");
    EXPECT_EQ(b.response, completed);
    EXPECT_EQ(b.contractors(), before - 1);
    EXPECT_EQ(b.script.kills, 1);
}

TEST(Window, AfterCancelKillSeesNoResponseAndTheCallerGetsItsBufferBack)
{
    Bench b;
    b.open(changeRecord);
    b.desk.type("Nazwa", "Inna");
    b.desk.fill("Rabat", "99");
    b.desk.press("Anuluj");
    EXPECT_EQ(b.script.responseInKill, 0);
    EXPECT_EQ(b.response, cancelled);
    EXPECT_EQ(b.nameAfter, "Budomex");
}

TEST(Window, ARowMadeAtOpeningGoesWithACancelOrARefusal)
{
    Bench b;
    int before = b.contractors();
    b.script.rowAtOpening = true;
    b.open(insertRecord);
    EXPECT_EQ(b.contractors(), before + 1);
    b.desk.key(Key::Esc);
    EXPECT_EQ(b.contractors(), before);
    b.script.refusesOpening = true;
    b.open(insertRecord);
    EXPECT_EQ(b.contractors(), before);
    EXPECT_EQ(b.response, cancelled);
}

TEST(Window, ASaveWritesOnlyChangedColumns)
{
    Bench b;
    b.open(changeRecord);
    database().execute("update KONTRAHENT set SEMAFOR=2 where ID_KONTRAHENTA=2");
    b.desk.type("Nazwa", "O'Neill 100% [x]");
    b.desk.key(Key::F10);
    EXPECT_EQ(b.stored("NAZWA"), "O'Neill 100% [x]");
    EXPECT_EQ(b.stored("SEMAFOR"), "2");
}

TEST(Window, ViewModeChangesNothing)
{
    Bench b;
    b.open(viewRecord);
    for (text name : {"Nazwa", "Aktywny", "Brutto", "Zapisz", "Wybierz: Data"}) EXPECT_FALSE(b.desk.enabled(name)) << name;
    b.desk.key(Key::F10);
    b.desk.key(Key::Esc);
    EXPECT_EQ(b.script.saves, 0);
    EXPECT_EQ(b.response, cancelled);
}

TEST(Window, ACloseQuestionSavesOnceAndAFailedSaveKeepsTheForm)
{
    Bench b;
    b.script.asksAtClose = b.script.failsSave = true;
    b.open(changeRecord);
    b.desk.fill("Nazwa", "Nowa");
    b.desk.closeBox();
    b.desk.answer("Zapisać", "Tak");
    b.desk.answer("Nie da się");
    EXPECT_EQ(b.desk.title(), "Próba");
    b.script.failsSave = false;
    b.desk.closeBox();
    b.desk.answer("Zapisać", "Tak");
    EXPECT_EQ(b.desk.windows(), 0);
    EXPECT_EQ(std::tuple(b.script.saves, b.script.kills, b.response), std::tuple(1, 1, 1));
    EXPECT_EQ(b.stored("NAZWA"), "Nowa");
}

TEST(Window, SavingAtOnceTakesAndChecksWhatWasTyped)
{
    Bench b;
    b.open(changeRecord);
    b.desk.fill("Rabat", "60");
    for (int again = 0; again < 2; ++again) {
        b.desk.key(Key::F10);
        b.desk.answer("Za duży rabat");
    }
    b.desk.fill("Rabat", "-150");
    b.desk.key(Key::F10);
    b.desk.answer("Rabat ponad całość");
    EXPECT_EQ(b.script.saves, 0) << "what was taken back with a warning was refused too";
    b.desk.fill("Rabat", "7,5");
    b.desk.key(Key::F10);
    EXPECT_EQ(b.script.storedDiscount, 7.5);
    EXPECT_EQ(b.script.saves, 1);
}

TEST(Window, AnExceptionIsToldAndTheWindowStays)
{
    Bench b;
    b.open(changeRecord);
    b.desk.type("Rabat", "13");
    b.desk.answer("pech\n\n(Proba_Upd)");
    EXPECT_EQ(b.desk.title(), "Próba");
}

TEST(Window, AFailureThatComesByItselfIsToldOnceAndTheWindowCanBeLeft)
{
    struct Broken : WINDOWMANAGER {
        Broken() : WINDOWMANAGER("Zepsute", "Zepsute")
        {
            timer(1, [] { throw std::runtime_error("zegar"); });
        }
        void Reset() override
        {
            if (on) throw std::runtime_error("stan");
        }
        byte TakeCloseEvent() override { return Response == completed ? throw std::runtime_error("koniec") : goOn; }
        byte on = 0;
        Check Switch{*this, "Psuj", on};
        FormButtons Buttons{*this};
    };
    Desk desk;
    byte response = 0;
    desk.open([&] { response = Broken{}.Run(); });
    desk.wait(1);
    desk.answer("zegar");
    desk.wait(10);
    for (int round = 0; round < 2; ++round) {
        desk.press("Psuj");
        desk.answer("stan");
        desk.key(Key::Down);
        desk.press("Psuj");
    }
    desk.key(Key::F10);
    desk.answer("koniec");
    desk.key(Key::Esc);
    EXPECT_EQ(response, cancelled);
}

TEST(Window, ABoxInsideATransactionIsRefusedBeforeItShows)
{
    Desk desk;
    desk.open([] { database().atomic([] { MSG_INFORMACJA("W środku"); }); });
    desk.answer("Okno nie może czekać");
    EXPECT_EQ(desk.question(), "");
}

TEST(Window, PostedAcceptsChainCommandsWhateverTheirState)
{
    struct Chain : WINDOWMANAGER {
        explicit Chain(std::string& log) : WINDOWMANAGER("Lancuch", "Łańcuch"), log(log) {}
        void ok()
        {
            if (!asked) post(Event::Accepted, Question);
            log += asked ? "save " : "ok ";
            if (asked) finish(completed);
        }
        void question()
        {
            asked = confirmed("Ustawić datę?");
            log += "asked ";
            post(Event::Accepted, Ok);
        }
        std::string& log;
        bool asked = false;
        Button Ok{*this, "OK", &Chain::ok}, Question{*this, "Data", &Chain::question, {.disabled = true, .hidden = true, .key = Key::F5}};
    };
    Desk desk;
    std::string log;
    desk.open([&] { Chain{log}.Run(); });
    desk.key(Key::F5);
    desk.press("OK");
    desk.answer("Ustawić datę?", "Tak");
    EXPECT_EQ(log, "ok asked save ");
    EXPECT_EQ(desk.windows(), 0);
}

TEST(Window, ALayoutRefusesAControlThatIsMissingOrNamedTwice)
{
    Desk desk;
    for (auto [twice, expected] : {std::pair{true, "dwa razy"}, {false, "brak w układzie"}}) {
        desk.open([twice] {
            WINDOWMANAGER window("Uklad", "Układ");
            Button one(window, "Jeden"), two(window, "Dwa");
            window.layout(twice ? row(one, two, one) : row(one));
            window.Run();
        });
        desk.answer(expected);
    }
}

TEST(Window, SlotsRunInOrderChangeVariablesAndRefuse)
{
    Desk desk;
    database().execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ('XGMODO1', {}, 1), ('XGMOAO1', {}, 1)",
                       "select 1, $Uwagi + '!' as Uwagi", "select case when $Uwagi = 'a!' then 1 else 0 end");
    desk.run([] {
        WINDOWMANAGER window("Gniazda", "");
        std::string remarks = "a";
        Hooks slots(window, "XGMO", 1, [&](SlotVariables& v) { v.share("Uwagi", "varchar", remarks); });
        EXPECT_TRUE(slots.run('D', "O1", 1));
        EXPECT_EQ(remarks, "a!");
        EXPECT_FALSE(slots.run('D', "O1", 1));
        EXPECT_TRUE(slots.run('P', "O2", 1));
    });
}

TEST(Ini, ABrokenFileLosesNoGoodLineAndAPositionComesBack)
{
    Company company;
    std::string file = company.file() + ".ini";
    std::ofstream(file) << std::string("\xff\0[[\n=\n[Okno\n", 12) << "\n[Okno]\r\n Pozycja = 1,2,3,4 \r\nbez znaku\n";
    INICLASS ini, later;
    ini.INIT(file);
    Window window("Okno", "");
    ini.FETCH("Okno", window);
    EXPECT_EQ(window.position, "1,2,3,4");
    window.position = "5,6,7,8";
    ini.UPDATE("Inne", window);
    later.INIT(file);
    EXPECT_EQ(later.get("Inne", "Pozycja") + " " + later.get("Okno", "Pozycja"), "5,6,7,8 1,2,3,4");
    later.INIT("/nonexistent/torvan.ini");
    EXPECT_FALSE(later.put("a", "b", "c"));
}
