#include "kontrahent/chosen.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/dictionaries/deliverycriteria.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/warehouse/corrections.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/artykul.hpp"
#include <fstream>
#include <gmock/gmock.h>

namespace {
using namespace sample;
using testing::HasSubstr;
using testing::Not;

// Glue, which sells at 15.00, came three times; the last delivery is dated tomorrow.
class Deliveries : public testing::Test {
protected:
    void SetUp() override
    {
        glue = clerk.article("Klej montażowy");
        first = deliver({glue, 10, 12}, {.day = today - 20}, "S-1", dateOf(2024, 2, 29));
        second = deliver({glue, 30, 9}, {.contractor = clerk.contractor("Śląska Chemia"), .day = today - 10}, "S-2", today - 7);
        third = deliver({glue, 5, 10}, {.contractor = clerk.contractor("Tynki"), .day = today + 1}, "T-3", 0);
    }
    void TearDown() override
    {
        if (!HasFailure() && desk.title() == "Dostawy artykułu") {  // the criteria outlive the window
            desk.key(Key::Ctrl + Key::F10);
            desk.key(Key::Esc);
        }
        delete ownDesk.release();  // here, as it may throw
    }
    ref deliver(const Line& line, const Header& header, text serial, date expires)
    {
        const ref position = clerk.positions(clerk.receipt({line}, header)).at(0);
        change(position, sqlText("NR_SERII={}, DATA_WAZNOSCI={}", serial, expires));
        return position;
    }
    void change(ref position, const std::string& columns)
    {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + columns + " where ID_POZ_DOK_MAG={}", position);
    }
    ref documentOf(ref position)
    {
        return db.value<ref>("select ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", position);
    }
    void defineField(text table)
    {
        db.execute("insert or replace into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE)"
                   " values ({}, 7, 'Atest', 1)",
                   table);
    }
    void open(bool choosing = true, date day = 0)
    {
        answered = false;
        chosen = {.article = glue, .quantity = Quantity::inUsualUnits(3)};
        desk.open([=, this] {
            ART.read(glue);
            if (choosing) answered = chooseDelivery(chosen, day);
            else DOSTAWYARTYKULU(day);
        });
    }
    std::string serials() { return replaced(desk.rows("", {"Nr serii"}), "\n", ";"); }
    std::string quantities() { return desk.rows("", {"Ilość pierwotna z dostawy", "Ilość dostępna", "Zarezerwowano"}); }

    std::unique_ptr<Desk> ownDesk = std::make_unique<Desk>();
    Desk& desk = *ownDesk;
    Company& clerk = desk.company;
    Server& db = clerk.db;
    const date today = Company::today();
    ref glue, first, second, third;
    Chosen chosen;
    bool answered = false;
};

TEST_F(Deliveries, ShowWhatIsLeftWithPricesAndMargin)
{
    clerk.issue({{glue, 4}});
    clerk.order({{glue, 1}});
    open();
    EXPECT_EQ(desk.rows("", {"Nazwa dostawcy", "Data", "Cena netto", "Marża [%]", "Cena brutto"}),
              "Cementownia Odra | 2024-05-25 | 12,00 | 20,00 | 14,76\nŚląska Chemia | 2024-06-04 | 9,00 | 40,00 | 11,07\n");
    EXPECT_EQ(quantities(), "10,0000 | 5,0000 | 1,0000\n30,0000 | 30,0000 | 0,0000\n");
    EXPECT_EQ(desk.focus(), "lista");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("dostawy");
    desk.menu("Rozchoduj ilość dostępną z dostawy");
    EXPECT_TRUE(answered);
    EXPECT_EQ(chosen.delivery, first);
    EXPECT_EQ(std::pair(chosen.quantity.counts(), chosen.quantity.amount()), std::pair(Quantity::Counts::storageUnits, 5.0));

    open();
    desk.key(Key::Down);
    desk.key(Key::Enter);
    EXPECT_EQ(chosen.delivery, second);
    EXPECT_EQ(chosen.quantity.amount(), 3);
}

TEST_F(Deliveries, ShowTheMarginAlsoOfAPriceInACurrency)
{
    db.execute("update CENA_ARTYKULU set SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4, CENA_NETTO = CENA_NETTO / 4.0 where ID_ARTYKULU = {}", glue);
    open();
    EXPECT_EQ(desk.rows("", {"Marża [%]"}), "20,00\n40,00\n");
}

TEST_F(Deliveries, StandAsOfTheDayUnlessAllAreAskedFor)
{
    clerk.issue({{glue, 12}}, {.day = today - 5});
    open(true, today - 6);
    EXPECT_EQ(quantities(), "10,0000 | 10,0000 | 0,0000\n30,0000 | 30,0000 | 0,0000\n");
    desk.press("Wszystkie");
    EXPECT_EQ(quantities(), "30,0000 | 28,0000 | 0,0000\n5,0000 | 5,0000 | 0,0000\n");
    desk.key(Key::Esc);
    open();
    EXPECT_EQ(serials(), "S-2;T-3;");
    desk.key(Key::Esc);

    desk.run([] { USTAWPARAMKONF("s", "DataZakSprzDostawa", "Blokuj"); });
    open();
    EXPECT_EQ(serials(), "S-2;");
    EXPECT_FALSE(desk.enabled("Wszystkie"));
}

TEST_F(Deliveries, ACorrectedOneIsItsLastCorrection)
{
    const ref receipt = documentOf(first);
    const ref correction = corrections::add(db, receipt, today, administrator, administratorEmployee);
    const ref corrected = clerk.positions(correction).at(0);
    change(corrected, "ILOSC=8, CENA_NETTO=6");
    corrections::approve(db, corrections::readCorrection(db, correction));
    open();
    EXPECT_EQ(desk.selected("Dok.magazynowy"), clerk.number(receipt) + " (kor. " + clerk.number(correction) + ")");
    EXPECT_EQ(desk.rows("", {"Cena netto", "Ilość dostępna"}), "6,00 | 8,0000\n9,00 | 30,0000\n");
    desk.key(Key::Enter);
    EXPECT_EQ(chosen.delivery, corrected);
}

TEST_F(Deliveries, AreSortedAsLastTime)
{
    open();
    desk.press("Wszystkie");
    for (auto [order, expected] :
         {std::pair("dostawca", "S-1;S-2;T-3;"), {"ilość", "T-3;S-1;S-2;"}, {"data ważności", "T-3;S-1;S-2;"}, {"cena", "S-2;T-3;S-1;"}}) {
        desk.pick("Sortuj wg", order);
        EXPECT_EQ(serials(), expected) << order;
    }
    EXPECT_EQ(desk.selected("Nr serii"), "S-2");
    desk.key(Key::Ctrl + Key::Up);
    desk.key(Key::Esc);
    open();
    EXPECT_EQ(serials(), "S-1;T-3;S-2;");
    EXPECT_EQ(desk.selected("Nr serii"), "S-1");
}

TEST_F(Deliveries, WithholdWhatTheUserMayNotSee)
{
    desk.loginAs(guest);
    open();
    desk.pick("Sortuj wg", "cena");
    EXPECT_EQ(serials(), "S-1;S-2;");
    EXPECT_EQ(desk.selected("Nazwa dostawcy"), "**********");
    desk.picture("dostawy_bez_uprawnien");
    desk.menu("Eksport do Excela");
    std::string exported;
    std::getline(std::ifstream(desk.opened.at(0)), exported, '\0');
    EXPECT_THAT(exported, HasSubstr("S-2"));
    for (text secret : {"Cena", "Marża", "Cementownia", "12,00", "30,0"}) {
        EXPECT_THAT(exported, Not(HasSubstr(std::string(secret))));
        EXPECT_THAT(desk.rows(), Not(HasSubstr(std::string(secret))));
    }
    desk.menu("Rozchoduj ilość dostępną z dostawy");
    EXPECT_EQ(chosen.quantity.amount(), 3);
}

TEST_F(Deliveries, AViewerAndAnEmptyListChooseNothing)
{
    open(false);
    EXPECT_FALSE(desk.enabled("Wybierz"));
    desk.key(Key::Enter);
    desk.scan("S-2");
    EXPECT_EQ(desk.selected("Nr serii"), "S-2");
    desk.press("Zamknij");

    open(true, today - 30);
    desk.key(Key::Enter);
    EXPECT_FALSE(desk.enabled("Wybierz"));
    desk.press("Wszystkie");
    EXPECT_TRUE(desk.enabled("Wybierz"));
    desk.press("Zamknij");
    EXPECT_FALSE(answered);
    EXPECT_EQ(chosen.delivery, 0);
}

TEST_F(Deliveries, AreChosenBySerialNumber)
{
    open();
    desk.scan("S'9");
    desk.answer("Dostawa o wprowadzonym nr serii S'9 nie została znaleziona!");
    EXPECT_EQ(desk.field("Nr serii"), "S'9");
    desk.type("Nr serii", "S-2");
    EXPECT_TRUE(answered);
    EXPECT_EQ(chosen.delivery, second);

    change(second, "NR_SERII='S-1'");
    open();
    desk.key(Key::Down);
    desk.press("Szukaj numeru serii.");
    desk.type("Nr serii", "S-1");
    EXPECT_EQ(chosen.delivery, first);
}

TEST_F(Deliveries, AnInstanceCodeIsChosenWithItsDeliveryAsOnePiece)
{
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) values ('E-77', {})", second);
    open();
    desk.key(Key::Down);
    desk.key(Key::Ctrl + 'E');
    desk.press("Wybierz");
    EXPECT_TRUE(answered);
    EXPECT_EQ(std::tuple(chosen.delivery, chosen.instanceCode, chosen.quantity.amount()), std::tuple(second, "E-77", 1.0));
}

TEST_F(Deliveries, AreFilteredByEachCriterion)
{
    change(second, "OPIS='w 5'' tubach'");
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) values ('E-77', {})", first);
    db.execute("insert into DOKUMENT_HANDLOWY (NUMER) values ('FZ 9/24')");
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO={} where ID_DOK_MAGAZYNOWEGO={}", db.lastId(), documentOf(second));
    open();
    const struct {
        std::string field, value, expected;
    } cases[] = {
        {"Numer dok. mag.", clerk.number(documentOf(first)), "S-1;"},
        {"Numer dok. handl.", "fz 9", "S-2;"},
        {"Nr serii", "S-2", "S-2;"},
        {"Nr serii", "{}", ""},
        {"Opis pozycji", "5' tub", "S-2;"},
        {"Kod egzemplarza", "E-7", "S-1;"},
    };
    for (const auto& c : cases) {
        desk.key(Key::F8);
        desk.key(Key::Ctrl + 'K');
        desk.fill(c.field, c.value);
        desk.key(Key::F10);
        EXPECT_EQ(serials(), c.expected) << c.field;
    }
    desk.key(Key::Esc);
    open();
    EXPECT_EQ(serials(), "S-1;");
    desk.key(Key::F8);
    desk.key(Key::Ctrl + 'K');
    desk.key(Key::Esc);
    EXPECT_EQ(serials(), "S-1;");
    desk.key(Key::Ctrl + Key::F8);
    EXPECT_EQ(serials(), "S-1;S-2;");
}

TEST_F(Deliveries, AreFilteredByExpiryButNotByTheListsRangeOfDates)
{
    GLO::ZAKRESPOS = 2;
    GLO::DATA_OD = GLO::DATA_DO = today;
    open();
    const struct {
        text period, expected;
    } cases[] = {
        {"pełny zakres", "S-1;S-2;"},
        {"dowolny zakres", ""},
        {"bieżący rok", "S-1;S-2;"},
        {"bieżący dzień", ""},
        {"ostatni tydzień", "S-2;"},
        {"bieżący miesiąc", "S-2;"},
        {"luty", "S-1;"},
    };
    for (const auto& c : cases) {
        desk.key(Key::F8);
        desk.pick("Okres", c.period);
        EXPECT_EQ(desk.enabled("Zakres od"), c.period == "dowolny zakres") << c.period;
        EXPECT_EQ(desk.flaws(), "");
        desk.picture("filtr_dostaw");
        desk.key(Key::F10);
        EXPECT_EQ(serials(), c.expected) << c.period;
    }
    desk.key(Key::Ctrl + Key::F9);
    EXPECT_EQ(GLO::ZAKRESPOS, 1);
}

TEST_F(Deliveries, AdditionalFieldsAreEditedAndFiltered)
{
    defineField(DeliveryCriteria::positionRegister);
    defineField(DeliveryCriteria::documentRegister);
    db.execute("update DOKUMENT_MAGAZYNOWY set POLE7='ITB' where ID_DOK_MAGAZYNOWEGO={}", documentOf(first));
    open();
    desk.key(Key::Down);
    desk.key(Key::Ctrl + 'P');
    desk.type("Atest", "Atlas S.A.");
    desk.key(Key::F10);
    EXPECT_EQ(desk.selected("Atest"), "Atlas S.A.");

    const struct {
        text box, value, expected;
    } cases[] = {
        {"Pola dodatkowe pozycji", "Atlas S.A.", "S-2;"},
        {"Pola dodatkowe", "ITB", "S-1;"},
    };
    for (const auto& c : cases) {
        desk.key(Key::Ctrl + Key::F10);
        desk.key(Key::F8);
        desk.press(c.box);
        desk.type("Atest", c.value);
        desk.key(Key::F10);
        desk.key(Key::F10);
        EXPECT_EQ(serials(), c.expected) << c.box;
    }

    clerk.change(documentOf(first));
    desk.key(Key::Ctrl + 'P');
    EXPECT_TRUE(desk.control("Atest").readOnly);
    desk.key(Key::Esc);
}

TEST_F(Deliveries, ASavedFilterComesBack)
{
    open();
    desk.key(Key::F8);
    desk.type("Nr serii", "S-2");
    desk.key(Key::Insert);
    desk.keys("Druga seria");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    EXPECT_EQ(serials(), "S-1;S-2;");
    desk.key(Key::Shift + Key::F8);
    desk.key(Key::Enter);
    EXPECT_EQ(serials(), "S-2;");
}

}
