#include "dokument/frame.hpp"
#include "dokument/library.hpp"
#include "host/core/fixture.hpp"
#include "host/core/menu.hpp"
#include "kontrahent/library.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/passwords.hpp"
#include "zelkorin/library.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <gtest/gtest.h>

TEST(Host, EveryMenuEntryOpensAWindowThatFitsAndClosesWithEscOrSaysWhyNot)
{
    Program desk;
    for (const MenuEntry& entry : windowMenus()) {
        if (!entry.open) continue;
        SCOPED_TRACE(entry.shown);
        desk.hostMenu(entry.shown);
        if (desk.windows()) {
            EXPECT_EQ(desk.flaws(), "");
            desk.key(Key::Esc);
        } else desk.answer("?", "Nie");
        ASSERT_EQ(desk.windows(), 0);
        ASSERT_EQ(desk.question(), "");
    }
}

// The windows of documents refuse at their commands, the firm's dictionaries are only shown, and the small ones ask for nothing.
TEST(Host, AUserWithoutRightsIsRefusedEveryOtherMenuEntry)
{
    Program desk;
    desk.loginAs(sample::guest);
    std::string opened;
    for (const MenuEntry& entry : windowMenus()) {
        if (!entry.open) continue;
        SCOPED_TRACE(entry.shown);
        desk.hostMenu(entry.shown);
        if (desk.box()) desk.answer("uprawnie");
        if (!desk.windows()) continue;
        opened += std::string(entry.windowKey) + " ";
        desk.key(Key::Esc);
        ASSERT_EQ(desk.windows(), 0);
    }
    EXPECT_EQ(opened, "DokHandl NOSTREL Magazyny TypyDokMag TypyDokHandl Pracownicy KatAsort Lokalizacje RodzajeCen ProgiRabatowe "
                      "KodyCN KodyDostawy KodyTransakcji KodyTransportu FormyPlatnosci FormyDostawy Waluty Kraje Wojewodztwa Klasyfikacje "
                      "Wyrozniki Stanowiska TabeleOdsetek Konfiguracja DaneFirmy RachunkiFirmy Numeracja StawkiVat ");
}

TEST(Host, TellsAUserWhomAnotherProgramBlocksAtOnceAndOnce)
{
    Program desk;
    Server(desk.company.file()).execute("update UZYTKOWNIK set ZABLOKOWANY=1 where ID_UZYTKOWNIKA={}", std::int64_t(GLO::ID_UZYTKOWNIKA));
    desk.wait(200);
    desk.answer("Twoje konto zostało zablokowane.");
    desk.wait(500);
    EXPECT_EQ(desk.question(), "");
}

TEST(Host, ARowThatAnotherWindowHasOpenIsNeitherChangedNorDeleted)
{
    Program desk;
    for (auto [menu, table, name] : {std::tuple("Artykuły", "ARTYKUL", "Cement portlandzki"), {"Kontrahenci", "KONTRAHENT", "Budomex"}}) {
        desk.hostMenu(menu);
        desk.choose(name);
        database().execute(fmt::format("update {} set SEMAFOR={{}}, FLAGA_STANU=2 where NAZWA like {{}}", table), sample::administrator,
                           std::string(name) + "%");
        for (int key : {Key::F2, Key::Delete}) {
            desk.key(key);
            desk.answer("otwarty w innym oknie");
        }
        desk.key(Key::Esc);
    }
}

namespace {
std::tuple<std::string, std::string> invoicedReceipt()
{
    return database()
        .select<std::string, std::string>(
            "select h.NUMER, d.NUMER from DOKUMENT_HANDLOWY h join DOKUMENT_MAGAZYNOWY d on d.ID_DOKUMENTU_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO"
            " where h.TYP_DOKUMENTU='z' order by h.ID_DOKUMENTU_HANDLOWEGO")
        .at(0);
}
}

TEST(Host, AnInvoiceAndItsWarehouseDocumentAreNotChangedInTwoWindows)
{
    Program desk;
    const auto [invoice, receipt] = invoicedReceipt();
    for (auto [first, firstNumber, second, secondNumber] : {std::tuple("Dokumenty handlowe", invoice, "Dokumenty magazynowe", receipt),
                                                            {"Dokumenty magazynowe", receipt, "Dokumenty handlowe", invoice}}) {
        desk.hostMenu(first);
        desk.choose(firstNumber);
        desk.key(Key::F2);
        while (desk.box()) desk.answer("", "Tak");
        ASSERT_TRUE(desk.title().starts_with("Edycja")) << desk.title();
        desk.hostMenu(second);
        desk.choose(secondNumber);
        desk.key(Key::F2);
        desk.answer("otwarty w innym oknie");
        desk.key(Key::Esc);
        desk.key(Key::Esc);
        while (desk.box()) desk.answer("", "Nie");
        desk.key(Key::Esc);
        ASSERT_EQ(desk.windows(), 0);
    }
}

TEST(Host, AnInvoiceLeftByABreakdownAndItsWarehouseDocumentAreNotChangedInTwoWindows)
{
    for (bool invoiceFirst : {true, false}) {
        Program desk;
        const auto [invoice, receipt] = invoicedReceipt();
        const auto change = [&](text list, text number) {
            desk.hostMenu(list);
            desk.choose(number);
            desk.key(Key::F2);
        };
        const auto changeInvoice = [&, number = invoice] { change("Dokumenty handlowe", number); };
        const auto changeReceipt = [&, number = receipt] { change("Dokumenty magazynowe", number); };
        changeInvoice();
        while (desk.box()) desk.answer("", "Tak");
        desk.restart(runHost);
        desk.key(Key::F10);
        desk.answer("Masz niedokończone dokumenty: 1.");
        invoiceFirst ? changeInvoice() : changeReceipt();
        while (desk.box()) desk.answer("", "Tak");
        ASSERT_TRUE(desk.title().starts_with("Edycja")) << desk.title();
        invoiceFirst ? changeReceipt() : changeInvoice();
        desk.answer("otwarty w innym oknie");
    }
}

TEST(Host, AKilledDeskLeavesAnUnfinishedReceiptOnlyWhenGoodsAreOnIt)
{
    Program desk;
    for (bool sold : {false, true}) {
        desk.hostMenu("Sprzedaż detaliczna");
        if (sold) desk.scan(sample::cementBarcode);
        desk.restart(runHost);
        desk.key(Key::F10);
        EXPECT_EQ(desk.question().empty(), !sold);
    }
    desk.answer("Masz niedokończone dokumenty: 1.");
}

TEST(Host, OrdersOpenOnlyWithTheirRight)
{
    Program desk;
    database().execute("delete from UPRAWNIENIE where KOD='Zam'");
    desk.loginAs(sample::guest);
    for (text entry : {"Zamówienia", "Zamówienia internetowe"}) {
        desk.hostMenu(entry);
        desk.answer("Brak uprawnień na dostęp do zamówień!");
    }
    EXPECT_EQ(desk.windows(), 0);
}

TEST(Host, ANewNameThatAKilledProgramLeftHalfwayReachesAllDocuments)
{
    Program desk;
    database().execute("with recursive n(i) as (select 1 union all select i + 1 from n where i < 500)"
                       " insert into ZAMOWIENIE (ID_KONTRAHENTA) select {} from n",
                       sample::customer);
    database().execute("update KONTRAHENT set NAZWA = 'Nowa' where ID_KONTRAHENTA = {}", sample::customer);
    const auto waiting = [] { return database().value<int>("select count(*) from ZAMOWIENIE where KONTRAHENT = 'Budomex'"); };
    desk.restart(runHost);
    EXPECT_GT(waiting(), 0);
    desk.key(Key::F10);
    desk.wait(300);
    EXPECT_EQ(waiting(), 0);
}

TEST(Host, LoginChecksPasswordAndWarehouse)
{
    Desk desk(runHost);
    database().execute("update UZYTKOWNIK set HASLO={} where ID_UZYTKOWNIKA={}", hashOfPassword("tajne"), sample::storeman);
    desk.pick("Użytkownik", database().value<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", sample::storeman));
    desk.key(Key::F10);
    desk.answer("Nieprawidłowe hasło!");
    desk.type("Hasło", "tajne");
    desk.pick("Magazyn", database().value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", sample::thirdWarehouse));
    desk.key(Key::F10);
    desk.answer("Brak uprawnień do pracy w tym magazynie!");
    desk.pick("Magazyn", database().value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", sample::mainWarehouse));
    desk.key(Key::F10);
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(GLO::ID_UZYTKOWNIKA, sample::storeman);
    EXPECT_EQ(desk.status(3), GLO::NAZWA_MAGAZYNU);
}

TEST(Host, TheLoginRemembersTheUserOfEachCompanyApart)
{
    Desk desk(runHost);
    const std::string administrator = desk.field("Użytkownik");
    desk.pick("Użytkownik", "Marek Wójcik");
    desk.key(Key::F10);
    desk.restart(runHost);
    EXPECT_EQ(desk.field("Użytkownik"), "Marek Wójcik");
    openCompany(desk.company.file() + ".d/druga.db", true);
    desk.restart(runHost);
    EXPECT_EQ(desk.field("Użytkownik"), administrator);
}

TEST(Host, ACodeFromTheScannerFieldReachesTheHost)
{
    Program desk;
    report({.gesture = screen::Gesture::Answer, .typed = "5901234000017"});
    settle();
    EXPECT_EQ(desk.status(1), "Żadne okno nie czeka na kod kreskowy.");
}

TEST(Host, TheStatusLineFollowsANewNameOfTheWarehouseAndTheUser)
{
    Program desk;
    for (auto [menu, zone] : {std::pair("Magazyny", 3), {"Użytkownicy i uprawnienia", 2}}) {
        desk.hostMenu(menu);
        desk.choose(desk.status(zone));
        desk.key(Key::F2);
        desk.type("Nazwa", "Nowa nazwa");
        desk.key(Key::F10);
        EXPECT_EQ(desk.status(zone), "Nowa nazwa");
        desk.key(Key::Esc);
    }
}

TEST(Host, AWindowThatIsOpenComesToTheFront)
{
    Program desk;
    for (text entry : {"Kraje", "Waluty", "Kraje"}) desk.hostMenu(entry);
    EXPECT_EQ(desk.windows(), 2);
    EXPECT_EQ(desk.title(), "Kraje");
}

// The window's own question, and one of the host, which keeps all windows from opening.
TEST(Host, AQuestionBehindOthersComesForwardWhenItsWindowIsWanted)
{
    Program desk;
    desk.hostMenu("Kraje");
    desk.key(Key::Delete);
    const std::string ofCountries = desk.question();
    const auto cover = [&] { desk.open([] { MSG_INFORMACJA("Inne okno"); }); };
    cover();
    desk.hostMenu("Kraje");
    EXPECT_EQ(desk.question(), ofCountries);
    desk.hostMenu("Koniec pracy");
    cover();
    desk.hostMenu("Waluty");
    desk.answer("Najpierw odpowiedz");
    EXPECT_EQ(desk.title(), "Waluty");
    desk.answer("Inne okno");
    desk.answer(ofCountries, "Nie");
    desk.answer("Inne okno");
}

TEST(Host, LeavingAsksEachWindowAndStopsAtOneThatStays)
{
    struct Stubborn : WINDOWMANAGER {
        Stubborn() : WINDOWMANAGER("Uparte", "Uparte") {}
        byte TakeCloseEvent() override { return confirmed("Zamknąć?") ? goOn : notifyLevel; }
    };
    Program desk;
    desk.hostMenu("Kraje");
    desk.press("Dodaj");
    desk.open([] { Stubborn{}.Run(); });
    desk.hostMenu("Koniec pracy");
    desk.answer("Zamknąć?", "Nie");
    EXPECT_EQ(desk.windows(), 3);
    desk.hostMenu("Koniec pracy");
    desk.answer("Zamknąć?", "Tak");
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_FALSE(running(GLO::WATEKAPP));
    EXPECT_TRUE(DOKUMENT.stoppedAs && ZELKORIN.stoppedAs && TEMBRIX.stoppedAs);
}

TEST(Host, StopBoxEndsTheProgramWhenTheUserSaysSo)
{
    Program desk;
    for (text entry : {"Dokumenty magazynowe", "Przeglądanie dokumentów magazynów"}) desk.hostMenu(entry);
    desk.open([] { STOP("Awaria"); });
    desk.answer("Awaria", "Nie");
    EXPECT_EQ(desk.windows(), 2);
    desk.open([] { STOP("Awaria"); });
    desk.answer("Awaria", "Tak");
    EXPECT_FALSE(running(GLO::WATEKAPP));
}

TEST(Host, LeavingWaitsForAnOpenQuestionAndStopsAtAWindowThatAsksInAnotherWindow)
{
    struct Asking : WINDOWMANAGER {
        Asking() : WINDOWMANAGER("Pytajace", "Pytające") {}
        byte TakeWindowEvent() override
        {
            if (event() == Event::Reload) WINDOWMANAGER("Pytanie", "Pytanie").Run();
            return WINDOWMANAGER::TakeWindowEvent();
        }
        byte TakeCloseEvent() override { return post(Event::Reload), notifyLevel; }
    };
    Program desk;
    desk.hostMenu("Zerowanie stanów");
    desk.hostMenu("Zmień użytkownika");
    desk.answer("Najpierw odpowiedz");
    desk.answer("wyzerować stany?", "Nie");
    EXPECT_EQ(desk.title(), "");

    desk.open([] { Asking{}.Run(); });
    desk.hostMenu("Koniec pracy");
    EXPECT_EQ(desk.title(), "Pytanie");
    EXPECT_TRUE(running(GLO::WATEKAPP));
}

TEST(Host, LeavingClosesADocumentThatWaitsForTheArticleList)
{
    Program desk;
    desk.hostMenu("Artykuły");
    desk.key(Key::F8);
    desk.hostMenu("Dokumenty magazynowe");
    desk.key(Key::Insert);
    desk.pick("Typ dokumentu", "WZ");
    desk.fill("Kontrahent", "budomex");
    desk.key(Key::Enter);
    if (desk.title().starts_with("Kontrahenci")) desk.key(Key::Enter);
    desk.key(Key::Insert);
    EXPECT_EQ(desk.windows(), 3) << "the list from the menu has made way, although its filter window was open";
    desk.keys("cement");
    desk.key(Key::Enter);
    desk.keys("1");
    desk.key(Key::F10);
    desk.key(Key::Insert);
    desk.hostMenu("Koniec pracy");
    desk.answer("Czy chcesz zapisać", "Nie");
    EXPECT_EQ(otherThreads(), std::vector<int>());
    EXPECT_EQ(database().value<int>("select count(*) from DOKUMENT_MAGAZYNOWY where FLAGA_STANU<>0"), 0);
}

TEST(Host, TheProgramEndsFromEitherLogin)
{
    const auto closeProgram = [] {
        report({.gesture = screen::Gesture::CloseBox});
        settle();
    };
    Desk desk(runHost);
    closeProgram();
    EXPECT_FALSE(running(GLO::WATEKAPP));

    desk.restart(runHost);
    desk.key(Key::F10);
    desk.hostMenu("Zmień użytkownika");
    closeProgram();
    EXPECT_FALSE(running(GLO::WATEKAPP));
}

TEST(Host, OpensWhatWindowsAskFor)
{
    Program desk;
    for (text address : {"example.org/mapa", "https://example.org", "file:///etc/passwd"})
        desk.run([&] {
            GLO::LASTURL = address;
            post(Event::OpenAddress, GLO::WATEKAPP);
        });
    desk.answer("To nie jest adres strony WWW");
    EXPECT_EQ(desk.opened, (std::vector<std::string>{"http://example.org/mapa", "https://example.org"}));
    desk.run([] {
        GLO::KONTEKST = std::to_string(sample::customer);
        post(Event::OpenSettlements, GLO::WATEKAPP);
        GLO::KONTEKST.clear();
    });
    EXPECT_NE(desk.title().find("Budomex"), std::string::npos);
}

TEST(Host, TheSampleCompanyIsMadeUnaskedAndAFileWithoutACompanyIsLeftAlone)
{
    Company company;
    std::string file = company.file() + ".d/firma.db", foreign = company.file() + ".txt";
    openCompany(file, true);
    EXPECT_EQ(inconsistencies(database()), std::vector<std::string>());
    using std::filesystem::perms;
    EXPECT_EQ(std::filesystem::status(file).permissions() & (perms::group_all | perms::others_all), perms::none);
    for (std::size_t size : {5000u, 0u}) {
        std::ofstream(foreign) << std::string(size, 'x');
        EXPECT_THROW(openCompany(foreign, true), DatabaseError);
        EXPECT_EQ(std::filesystem::file_size(foreign), size);
    }
    {
        Server withoutUsers(file + ".bare");
    }
    EXPECT_THROW(openCompany(file + ".bare", true), DatabaseError);
}

// Once in a process, and other tests have started them in this one.
TEST(Libraries, StartAndStopOnceInTheirOrderWithTheManagersGiven)
{
    const auto checked = [] {
        ERRORCLASS errors, later;
        DOKUMENT.INIT(&errors, nullptr);
        DOKUMENT.INIT(&later, nullptr);
        EXPECT_EQ(ZELKORIN.startedAs, 0);
        ZELKORIN.INIT(nullptr, nullptr);
        std::vector order{&DOKUMENT, &KADRIS,  &RUSKEL,  &GRISTAN, &KONTRAHENT, &VESTRAN,
                          &MIRSALO,  &LORVISK, &HALVETO, &NOSTREL, &ZELKORIN,   &TEMBRIX};
        EXPECT_TRUE(std::ranges::is_sorted(order, {}, &Library::startedAs));
        EXPECT_TRUE(DOKUMENT.LibraryErrors == &errors && KONTRAHENT.LibraryErrors == &errors && ZELKORIN.LibraryErrors != &errors);
        EXPECT_NE(DOKUMENT.LibraryIni, KONTRAHENT.LibraryIni);
        for (Library* library : {&DOKUMENT, &DOKUMENT, &ZELKORIN}) library->KILL();
        for (Library* library : order) EXPECT_EQ(library->stoppedAs, library->startedAs) << library->name;
        std::_Exit(testing::Test::HasFailure());
    };
    testing::GTEST_FLAG(death_test_style) = "threadsafe";
    EXPECT_EXIT(checked(), testing::ExitedWithCode(0), "");
}

TEST(Libraries, TheBareFrameEndsByItself)
{
    Desk desk;
    desk.run([] {
        GLOBALREQUEST = selectRecord;
        OKNOBEZSENSU();
        EXPECT_EQ(std::pair(int(GLOBALREQUEST), int(GLOBALRESPONSE)), std::pair(0, 2));
    });
}
