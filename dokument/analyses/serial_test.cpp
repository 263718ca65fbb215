#include "dokument/analyses.hpp"
#include "dokument/analyses/serial.hpp"
#include "platform/desk/desk.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/testing/fixture.hpp"
#include "platform/values/workingdays.hpp"

namespace {
using namespace sample;

// Lets a trigger play the person in the middle of the work.
std::function<void()> meanwhile;
int32 interrupt(Server&, int32)
{
    meanwhile();
    return 0;
}
const ScalarFunction registered{"interrupt", interrupt};

void pressEscape() { report({.gesture = screen::Gesture::KeyPress, .window = topWindowOf(otherThreads().front()), .key = Key::Esc}); }
void generateForMarked()
{
    GENERUJDOKSERYJNE_SRC({.recipients = serial::markedOnes, .contractors = markedIds(MarkKind::contractors), .day = TODAY()});
}

class SerialDocuments : public testing::Test {
protected:
    void TearDown() override
    {
        EXPECT_SOUND();
        delete person.release();  // may throw, which no destructor here could
    }

    ref markedTemplate(const std::vector<Line>& lines, Terms terms = {})
    {
        terms.registration = 4;
        const ref id = InvoiceClerk(db).invoice(lines, terms);
        desk.run([id] { ZAZNACZSQL(MarkKind::commercialDocuments, id); });
        return id;
    }
    void addList(ref id, text name, const std::vector<ref>& contractors)
    {
        db.execute("insert into TORVAN_LISTA_OBIEKTOW (ID_LISTY, NAZWA_LISTY, UZYCIE, ID_FIRMY) values ({}, {}, 120, 1)", id, name);
        db.execute("insert into TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW (ID_LISTY, ID_UZYTKOWNIKA) values ({}, {})", id, administrator);
        for (ref each : contractors)
            db.execute("insert into TORVAN_ELEMENTY_LISTY_OBIEKTOW (ID_LISTY, ID_ELEMENTU) values ({}, {})", id, each);
    }
    void attach(text list)
    {
        desk.key(Key::Insert);
        desk.key(Key::F7);
        desk.choose(list);
        desk.key(Key::Enter);
        desk.key(Key::F10);
    }
    // Marks twenty contractors; `act` happens while the eighth gets his document.
    void markSubscribers(std::function<void()> act)
    {
        std::vector<ref> many;
        for (int i = 0; i < 20; ++i) many.push_back(Clerk(db).contractor("Abonent " + std::to_string(i)));
        desk.run([&] {
            for (ref each : many) ZAZNACZSQL(MarkKind::contractors, each);
        });
        meanwhile = std::move(act);
        db.execute("create temp trigger IMPATIENT after update of ID_KONTRAHENTA on DOKUMENT_HANDLOWY when new.ID_KONTRAHENTA = "
                   + std::to_string(std::int64_t(many[7]))
                   + " and new.ID_KONTRAHENTA <> old.ID_KONTRAHENTA begin select interrupt(0); end");
    }
    std::string made(const std::string& columns)
    {
        return shown(db.query("select " + columns + " from DOKUMENT_HANDLOWY_V where ID_SZABDOKSER > 0 order by ID_DOKUMENTU_HANDLOWEGO"));
    }

    std::unique_ptr<Desk> person = std::make_unique<Desk>();
    Desk& desk = *person;
    Server& db = desk.company.db;
};

TEST_F(SerialDocuments, EveryContractorOfTheListsGetsOneDocumentAndNoSecondThatDay)
{
    const ref pattern = markedTemplate({{cement, 10, 18}});
    addList(90, "Stali", {customer, regularCustomer});
    addList(91, "Inni", {customer, blockedCustomer});
    desk.open(GENERUJDOKSERYJNE);
    desk.key(Key::Ctrl + 'L');
    for (text list : {"Stali", "Inni", "Stali"}) attach(list);
    desk.answer("już przypisana");
    desk.picture("serial_link");
    desk.press("Anuluj");
    EXPECT_EQ(desk.rows("", {"Lista kontrahentów"}), "Inni\nStali\n");
    desk.picture("serial_lists");
    desk.key(Key::Esc);
    desk.press("zgodnie z listami kontrahentów szablonów");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("serial_options");
    desk.key(Key::F10);
    desk.answer("Wygenerowano 2 dokumenty.");
    desk.answer("dokumentach pominiętych", "Tak");
    EXPECT_NE(desk.rows().find("zablokowany"), std::string::npos);
    desk.key(Key::Esc);
    EXPECT_EQ(made("ID_KONTRAHENTA, ID_PLATNIKA, TRYBREJESTRACJI, POZOSTALO"), "2|2|0|221.4; 4|4|0|221.4");

    desk.open([] { GENERUJDOKSERYJNE_SRC({.recipients = serial::ofLists, .day = TODAY()}); });
    desk.answer("Pominięto 3 dokumenty.");
    desk.answer("dokumentach pominiętych", "Nie");
    EXPECT_EQ(Clerk(db).stock(cement), 130);

    desk.open([] { LISTY_OBIEKTOW("120", ""); });
    desk.choose("Stali");
    desk.press("Usuń");
    desk.answer("dokumenty seryjne!");
    db.execute("delete from TORVAN_LISTA_OBIEKTOW where ID_LISTY = 90");
    InvoiceClerk(db).remove(pattern);
    EXPECT_EQ(made("NUMER"), "");
}

TEST_F(SerialDocuments, CurrentPricesArePaidAtOnceAndAShortDocumentIsUndoneWhole)
{
    markedTemplate({{cement, 5}, {soldOut, 1}});
    markedTemplate({{transport, 1, 1}}, {.paymentForm = "gotówka"});
    markedTemplate({{transport, 1, 1}}, {.paymentForm = "karta kredytowa"});  // which nobody has shown
    desk.open([] { GENERUJDOKSERYJNE_SRC({.currentPrices = 1, .day = TODAY(), .pay = 1}); });
    desk.answer("Pominięto 1 dokument.");
    desk.answer("dokumentach pominiętych", "Nie");
    EXPECT_EQ(made("WARTOSC_NETTO, POZOSTALO"), "150|0; 150|184.5");
    EXPECT_EQ(Clerk(db).available(cement), 150);
}

TEST_F(SerialDocuments, StopIsAskedAboutAndTheNextRunMakesOnlyTheRest)
{
    markedTemplate({{transport}});
    markSubscribers(pressEscape);
    desk.open(generateForMarked);
    const int first = std::stoi(made("count(*)"));
    EXPECT_THAT(first, testing::AnyOf(8, 9));  // the next one may be under way before the key is read
    desk.picture("serial_progress");
    desk.answer("Czy na pewno przerwać?", "Tak");
    desk.answer("wygenerowano " + std::to_string(first) + " z 20 możliwych.");
    EXPECT_EQ(desk.windows(), 0);
    desk.open(generateForMarked);
    desk.answer("Wygenerowano " + std::to_string(20 - first) + " dokumentów.");
    desk.answer("dokumentach pominiętych", "Nie");
    EXPECT_EQ(made("count(*), count(distinct ID_KONTRAHENTA)"), "20|20");
}

TEST_F(SerialDocuments, OtherWindowsWorkMeanwhileAndAStopMayBeTakenBack)
{
    markedTemplate({{transport}});
    std::string seenByAnother;
    markSubscribers([&] {
        pressEscape();
        start([&] { seenByAnother = made("count(*)"); });
    });
    desk.open(generateForMarked);
    EXPECT_EQ(seenByAnother, "8");
    desk.answer("Czy na pewno przerwać?", "Nie");
    desk.answer("Wygenerowano 20 dokumentów.");
}

TEST_F(SerialDocuments, AFailureEndsTheRunAndKeepsWhatWasMade)
{
    markedTemplate({{transport}});
    markSubscribers([] { throw DatabaseError("Dysk jest pełny"); });
    desk.open(generateForMarked);
    desk.answer("Wystąpił problem podczas generacji dokumentów seryjnych! ");
    desk.answer("wygenerowano 7 z 20 możliwych.");
    EXPECT_EQ(made("count(*)"), "7");
}

TEST_F(SerialDocuments, RightsAreAskedForTheRunAndForEachTemplate)
{
    const ref pattern = markedTemplate({{transport}});
    desk.loginAs(guest);
    const auto generate = [pattern] {
        ZAZNACZSQL(MarkKind::commercialDocuments, pattern);
        GENERUJDOKSERYJNE_SRC({.day = TODAY()});
    };
    desk.open(generate);
    desk.answer("Brak uprawnień na dodawanie dokumentów handlowych lub magazynowych!");
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_TYPU) values ({}, 'DDokMag', 0), ({}, 'DDokHandl', {})", guest, guest,
               type::PR);
    desk.loginAs(guest);
    desk.open(generate);
    desk.answer("Pominięto 1 dokument.");
    desk.answer("dokumentach pominiętych", "Tak");
    EXPECT_NE(desk.rows().find("typu określonego dla szablonu"), std::string::npos);
}

TEST_F(SerialDocuments, ALinkIsFoundByItsTemplateChangedAndRemoved)
{
    markedTemplate({{transport}});
    const ref second = markedTemplate({{cement}});
    db.execute("update DOKUMENT_HANDLOWY set NUMER = 'Z abonament' where ID_DOKUMENTU_HANDLOWEGO = {}", second);
    addList(90, "Stali", {customer});
    addList(91, "Inni", {customer});
    const auto links = [&] { return shown(db.query("select ID_SZABLONU = {}, ID_LISTY from TORVAN_LISTY_SZABLONOW_DOKSER", second)); };
    desk.open(ListyKontrahentowDokSer);
    desk.keys("Z");
    attach("Stali");
    EXPECT_EQ(links(), "1|90");
    desk.choose("Stali");
    desk.key(Key::F2);
    desk.key(Key::F7);
    desk.choose("Inni");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(links(), "1|91");
    desk.choose("Inni");
    desk.key(Key::F2);
    desk.key(Key::Delete);
    desk.key(Key::F10);
    EXPECT_EQ(links(), "");
    attach("Inni");
    desk.choose("Inni");
    desk.key(Key::Delete);
    desk.answer("Czy odłączyć listę Inni", "Tak");
    EXPECT_EQ(links(), "");
}

TEST_F(SerialDocuments, TemplateInACurrencyKeepsItsPricesInIt)
{
    markedTemplate({{cement, 10, 5}}, {.currency = "EUR", .rate = 2});
    desk.open([] { GENERUJDOKSERYJNE_SRC({.day = TODAY()}); });
    desk.answer("Wygenerowano 1 dokument.");
    EXPECT_EQ(made("WARTOSC_NETTO_WAL, PRZELICZNIK_WAL > 3, abs(WARTOSC_NETTO - 50 * PRZELICZNIK_WAL) < 0.06"), "50|1|1");
}
TEST_F(SerialDocuments, CurrencyHasTheRateOfTheLastWorkingDayBefore)
{
    const date monday = TODAY() - TODAY() % 7 - 6, rateDay = lastWorkingDayBefore(monday);
    db.execute("update KURS_WALUTY set KURS = iif(DATA = {}, 4, 5)", rateDay);
    db.execute("update CENA_ARTYKULU set SYM_WAL = 'EUR', PRZELICZNIK_WAL = 2, CENA_NETTO = 10, CENA_BRUTTO = 12.3 where ID_ARTYKULU = {}",
               transport);
    markedTemplate({{transport, 1, 7}}, {.currency = "EUR", .rate = 2});
    desk.open([=] { GENERUJDOKSERYJNE_SRC({.currentPrices = 1, .day = monday}); });
    desk.answer("Wygenerowano 1 dokument.");
    EXPECT_EQ(made("PRZELICZNIK_WAL, DATA_KURS_WAL, WARTOSC_NETTO"), "4|" + std::to_string(rateDay) + "|40");
}
}
