#include "kontrahent/dictionaries.hpp"
#include "kontrahent/history/history.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/values/dbase.hpp"
#include <gmock/gmock.h>

using namespace sample;
using testing::HasSubstr;

namespace {
// 30 bought at 10 twenty days ago, 10 sold at 15 ten days ago; today the price is corrected to 12 and 5 go to the shop.
struct History : testing::Test, AtDesk {
    History()
    {
        history::FG1 = {};
        bought = company.receipt({{goods, 30, 10}}, {.day = TODAY() - 20});
        sold = company.issue({{goods, 10, 15}}, {.day = TODAY() - 10});
        dearer = db.value<ref>("call HX_DodajKorekteDokMag({}, {}, {}, 0)", bought, TODAY(), administrator);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO=12 where ID_DOK_MAGAZYNOWEGO={}", dearer);
        db.call("HX_ZatwierdzKorekteDokMag", dearer, TODAY(), "", "", administrator);
        company.transfer({{goods, 5}});
    }
    void TearDown() override { EXPECT_THAT(inconsistencies(db), testing::IsEmpty()); }

    void open(std::function<void()> window)
    {
        desk.open([=, this] {
            ART.read(goods);
            window();
        });
    }
    void openHistory(ref contractor = 0)
    {
        open([=] { HISTORIA_ARTYKULU_BRW(contractor); });
    }
    void look(text picture)
    {
        EXPECT_EQ(desk.flaws(), "");
        desk.picture(picture);
    }
    void period(date from, date to) { std::tie(GLO::ZAKRESPOS, GLO::DATA_OD, GLO::DATA_DO) = std::tuple(2, from, to); }
    std::string fields(std::initializer_list<text> names)
    {
        std::string all;
        for (text name : names) all += (all.empty() ? "" : " | ") + desk.field(name);
        return all;
    }
    std::string summary()
    {
        desk.key(Key::F5);
        desk.key(Key::Ctrl + 'S');
        look("sumaobrart");
        const std::string all = fields({"Ilość początkowa", "Wartość początkowa", "Ilość końcowa", "Wartość końcowa", "Zysk"});
        desk.key(Key::Esc);
        return all;
    }

    Company& company = desk.company;
    const ref goods = company.article("Kołek");
    ref bought, sold, dearer;
};
}

TEST_F(History, RowsShowMovementsAndAPeriodsClosingStockOpensTheNext)
{
    openHistory();
    look("historia");
    EXPECT_EQ(desk.rows("", {"Przychody", "Rozchody", "Pozostało", "Cena", "Wartość", "Wartość zakupu", "Zysk"}),
              "30,0000 |  | 15,0000 | 10,00 | 300,00 |  | \n"
              " | 10,0000 |  | 15,00 | 150,00 | 100,00 | 50,00\n"
              "30,0000 |  | 0,0000 | +2,00 | 60,00 | 60,00 | 0,00\n"
              "10,0000 |  | 0,0000 | +2,00 | 0,00 | 20,00 | -20,00\n"
              " | 5,0000 |  | 12,00 | 60,00 | 60,00 | 0,00\n");
    period(TODAY() - 30, TODAY() - 5);
    EXPECT_EQ(summary(), "0,0000 | 0,00 | 20,0000 | 200,00 | 50,00");
    period(TODAY() - 4, TODAY());
    EXPECT_EQ(summary(), "20,0000 | 200,00 | 15,0000 | 180,00 | -20,00");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(summary(), "0,0000 | 0,00 | 15,0000 | 180,00 | 30,00");

    desk.key(Key::Shift + Key::F2);
    EXPECT_THAT(desk.hostEvents, testing::Contains(Event::OpenDocument));
    desk.pick("Sortuj wg", "przychody/rozchody malejąco");
    desk.key(Key::Esc);
    openHistory();
    EXPECT_THAT(desk.rows("", {"Rozchody"}), testing::EndsWith("5,0000\n"));
    EXPECT_THAT(desk.rows("", {"Przychody"}), testing::StartsWith("30,0000\n30,0000\n"));
}

TEST_F(History, AfterReturnsBothWaysTheClosingStockIsWhatIsLeftOnTheDeliveries)
{
    const auto correctTo = [&](ref document, decimal quantity) {
        const ref id = db.value<ref>("call HX_DodajKorekteDokMag({}, {}, {}, 0)", document, TODAY(), administrator);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC={} where ID_DOK_MAGAZYNOWEGO={}", quantity, id);
        db.call("HX_ZatwierdzKorekteDokMag", id, TODAY(), "", "", administrator);
    };
    const ref second = company.receipt({{goods, 10, 20}});
    correctTo(company.issue({{goods, 20, 25}}), 12);
    correctTo(second, 8);
    period(TODAY(), TODAY());
    openHistory();
    EXPECT_EQ(summary(), "20,0000 | 200,00 | 11,0000 | 196,00 | 136,00");  // 3 at 12 and 8 at 20 are left
    period(TODAY() + 1, TODAY() + 1);
    desk.key(Key::Esc);
    const ref inShop = db.value<ref>("select ID_ARTYKULU from ARTYKUL where NAZWA='Kołek' and ID_MAGAZYNU={}", secondWarehouse);
    company.issue({{inShop, 2, 30}}, {.warehouse = secondWarehouse});
    for (ref article : {goods, inShop}) ZAZNACZSQL(MarkKind::turnoverArticles, article);
    open([] { SUMAOBRART(1); });
    EXPECT_EQ(fields({"Ilość początkowa", "Wartość początkowa", "Wartość końcowa"}), "14,0000 | 232,00 | 232,00");
}

TEST_F(History, AdditionalFieldsAreColumnsAndTheExportWithholdsWhatTheListDoes)
{
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ({}, 2, 'Kolor', 1)",
               history::positionRegister);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set POLE2='żółty' where ID_DOK_MAGAZYNOWEGO={}", sold);
    openHistory();
    desk.key(Key::F8);
    desk.press("O wybranych sygnaturach");
    desk.type("Sygnatura 1", "??");
    desk.choose("WZ");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Rozchody", "Kolor"}), "10,0000 | żółty\n");
    desk.key(Key::Ctrl + Key::F8);
    desk.key(Key::Esc);

    desk.loginAs(storeman);
    openHistory();
    desk.menu("Eksport do Excela");
    EXPECT_THAT(readFile(desk.opened.at(0)),
                testing::AllOf(HasSubstr("żółty"), HasSubstr("15,00"), Not(HasSubstr("12,00")), Not(HasSubstr("300,00"))));
}

TEST_F(History, TheFilterNarrowsRowsAndSumAndOutlivesTheWindow)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII='S.A. ''7' where ID_DOK_MAGAZYNOWEGO={}", sold);
    openHistory(supplier);
    desk.key(Key::F8);
    look("filtrhistorii");
    desk.press("Wybrany kontrahent");
    desk.key(Key::F10);
    desk.answer("Proszę wybrać kontrahenta!");
    desk.press("Wszyscy");
    desk.press("O wybranych sygnaturach");
    desk.key(Key::F10);
    desk.answer("Proszę wybrać sygnaturę dokumentu!");
    desk.type("Sygnatura 1", "WZ");
    desk.type("Sygnatura 2", "MW");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("", {"Rozchody"}), "10,0000\n5,0000\n");
    desk.key(Key::F8);
    desk.type("Nr serii", "S.A. '7");
    desk.key(Key::F10);
    desk.key(Key::Esc);

    openHistory(supplier);
    EXPECT_EQ(desk.rows("", {"Rozchody", "Nr serii"}), "10,0000 | S.A. '7\n");
    EXPECT_EQ(summary(), "0,0000 | 0,00 | -10,0000 | -100,00 | 50,00");
    desk.key(Key::Ctrl + Key::F8);
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(desk.rows("", {"Przychody"}), "30,0000\n30,0000\n10,0000\n");
}

TEST_F(History, CostsAndNamesAreWithheld)
{
    loginWith({"OKontr", "OKontrO", "ArtykNazwyKontr"});
    openHistory();
    EXPECT_EQ(desk.rows("", {"Kontrahent", "Cena", "Zysk"}), "***** | ***** | *****\nBudomex | 15,00 | *****\n***** | ***** | *****\n"
                                                             "***** | ***** | *****\n"
                                                                 + db.value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU=2")
                                                                 + " | ***** | *****\n");
    desk.key(Key::Ctrl + 'S');
    EXPECT_FALSE(desk.has("Wartość końcowa") || desk.has("Zysk"));
    EXPECT_EQ(desk.field("Wartość sprzedaży"), "150,00");  // what went to the shop is worth its cost
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + 'P');
    EXPECT_EQ(desk.rows("", {"Ilość", "Cena netto"}), "10,0000 | 15,00\n5,0000 | *****\n");
    desk.key(Key::Esc);
    desk.key(Key::Esc);

    // A filter by a contractor would tell whose the movements are.
    openHistory(supplier);
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(desk.rows("", {"Kontrahent"}), "");
    desk.key(Key::Esc);
    openHistory(db.value<ref>("select ID_KONTRAHENTA from KONTRAHENT where NAZWA='Budomex'"));
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(desk.rows("", {"Kontrahent"}), "Budomex\n");
}

TEST_F(History, MarkedArticlesAreSummedWithinThePeriodWithOrWithoutServices)
{
    company.document(type::SU, {{transport, 1, 100}});
    for (ref article : {goods, transport}) ZAZNACZSQL(MarkKind::turnoverArticles, article);
    period(TODAY() - 4, TODAY());
    open([] { SUMAOBRART(1); });
    EXPECT_EQ(fields({"Ilość końcowa", "Wartość sprzedaży"}), "15,0000 | 160,00");
    desk.press("Sumuj usługi");
    EXPECT_EQ(fields({"Ilość końcowa", "Wartość sprzedaży"}), "15,0000 | 60,00");
    desk.key(Key::Esc);
    loginWith({"ArtykCenOZ"});
    open([] { SUMAOBRART(1); });
    EXPECT_TRUE(desk.has("Wartość sprzedaży"));
    for (text stock : {"Ilość początkowa", "Wartość początkowa", "Ilość końcowa", "Wartość końcowa"})
        EXPECT_FALSE(desk.has(stock)) << stock;
}

TEST_F(History, LinksFollowCorrectionsAndOrders)
{
    desk.open([&] { POWIAZANEPOZYCJE("R", company.positions(sold)[0]); });
    look("powiazanepozycje");
    EXPECT_THAT(desk.rows(), HasSubstr(company.number(bought) + " (po kor." + company.number(dearer) + ")"));
    desk.key(Key::Esc);
    desk.open([&] { POWIAZANEPOZYCJE("P", company.positions(bought)[0]); });
    desk.key(Key::Ctrl + 'S');
    look("sumapowiazanych");
    EXPECT_EQ(fields({"Ilość", "Średnia cena", "Wartość"}), "15,0000 | 14,00 | 210,00");

    const ref order = company.order({{goods, 4}});
    desk.open([&] {
        POWIAZANEPOZYCJE("REZ", db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", order));
    });
    EXPECT_EQ(desk.rows("", {"Ilość", "Cena netto"}), "4,0000 | 12,00\n");
}

TEST_F(History, RealizationsAndTransfersAreLinkedBothWays)
{
    const ref order = company.order({{goods, 4, 20}});
    const ref ordered = db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={}", order);
    const ref issue = company.open(type::WZ), position = company.add(issue, {goods, 3, 20});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM={}, ILOSC=4 where ID_POZ_DOK_MAG={}", ordered, position);
    company.approve(issue);
    desk.open([&] { POWIAZANEPOZYCJE("R", position); });
    EXPECT_TRUE(std::ranges::any_of(desk.window().controls, [](auto& each) { return startsWith(each->shown, "Wg zamówienia nr: "); }));
    desk.key(Key::Esc);
    const ref arrived = db.value<ref>("select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where RODZAJ_POZYCJI='P'");
    desk.open([&] { POWIAZANEPOZYCJE("P", arrived); });
    EXPECT_EQ(desk.rows("", {"Ilość", "Cena netto"}), "5,0000 | 12,00\n");
    desk.key(Key::Esc);

    desk.loginAs(guest);
    desk.open([&] { POWIAZANEPOZYCJE("REALIZ_ZO", ordered); });
    EXPECT_EQ(desk.rows("", {"Ilość", "Cena netto"}), "4,0000 | 20,00\n");
    desk.key(Key::Ctrl + 'S');
    EXPECT_FALSE(desk.has("Wartość"));
}

TEST_F(History, ArticlesOfAnotherCompanyAreSeenWithTheRightAndNeverChosen)
{
    db.execute("insert into FIRMA (ID_FIRMY, NAZWA) values (2, 'Siostra')");
    db.execute("update MAGAZYN set ID_FIRMY=2 where ID_MAGAZYNU={}", secondWarehouse);
    const auto pick = [] {
        GLOBALREQUEST = selectRecord;
        STANYWMAGAZYNACH();
    };
    open(pick);
    desk.choose("Siostra");
    desk.key(Key::Enter);
    desk.answer("Nie można wybierać artykułów z innej firmy!");
    desk.key(Key::Esc);
    loginWith({"ArtykStanWMag", "SYS", "ArtykOgladStanow"});
    open(pick);
    EXPECT_EQ(desk.rows("", {"Stan"}), "15,0000\n");
    db.execute("update MAGAZYN set ID_FIRMY=1");
}

TEST_F(History, StockOfOtherWarehousesIsListedChosenAndGuarded)
{
    company.order({{goods, 15}});
    ref chosen;
    const auto pick = [&] {
        GLOBALREQUEST = selectRecord;
        chosen = STANYWMAGAZYNACH();
    };
    open(pick);
    look("stanywmagazynach");
    EXPECT_EQ(fields({"Stan", "Ilość dostępna", "Odbiorcy odbiorą"}), "20,0000 | 5,0000 | 15,0000");
    desk.key(Key::F7);
    EXPECT_EQ(desk.rows("", {"Stan"}), "5,0000\n");
    desk.key(Key::Enter);
    EXPECT_EQ(db.value<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU={}", chosen), secondWarehouse);

    desk.loginAs(guest);
    open(pick);
    desk.answer("Brak uprawnień na podgląd stanów");
    EXPECT_EQ(chosen, 0);
    loginWith({"ArtykStanWMag", "SYS"});
    open(pick);
    EXPECT_EQ(fields({"Stan", "Zarezerwowano"}), "0,0000 | 15,0000");
}

TEST_F(History, TheCustomsWarehouseIsReadFromItsFile)
{
    const std::string ini = documentPath("sklad_celny", "ini"), file = documentPath("MAGAZYNY", "DBF");
    const std::string before = std::exchange(GLO::PATH_INI, documentPath("torvan", "ini"));
    open(DRANVIKO_SKL_CEL);
    desk.answer("Nie znaleziono pliku konfiguracyjnego");
    writeFile(ini, "[PROGRAM]\nINDEKS_HANDLOWY=1 from UZYTKOWNIK --\n");
    open(DRANVIKO_SKL_CEL);
    desk.answer("Nieprawidłowa zawartość");

    db.execute("update ARTYKUL set POLE1='123456789012345-dalej' where ID_ARTYKULU={}", goods);
    DbaseTable stock{{{"KSSYMB", DbaseTable::Characters, 15},
                      {"KSNAZ", DbaseTable::Characters, 40},
                      {"KSILOSC", DbaseTable::Number, 12, 3},
                      {"KSILBL", DbaseTable::Number, 15, 3}},
                     {{"inny", "", 1.0, 0.0}, {"123456789012345", "Kołek z cła", 100.5, 20.0}}};
    writeFile(file, stock.bytes());
    writeFile(ini, "[PROGRAM]\nINDEKS_HANDLOWY=POLE1\n");
    open(DRANVIKO_SKL_CEL);
    look("sklad_celny");
    EXPECT_EQ(fields({"Nazwa", "Ilość dostępna w składzie celnym", "Ilość w magazynie", "Ilość przych.", "Wartość przych."}),
              "Kołek z cła | 80,5000 | 15,0000 | 0,0000 | 60,00");
    desk.type("Data od", "01.01.2024");
    EXPECT_EQ(fields({"Ilość przych.", "Ilość rozch."}), "30,0000 | 10,0000");
    writeFile(file, stock.bytes().substr(0, 200));
    desk.press("Odśwież");
    desk.answer("uszkodzony");
    desk.key(Key::Esc);
    EXPECT_THAT(readFile(ini), HasSubstr(sqlText("DATA_OD={}", dateOf(2024, 1, 1))));
    GLO::PATH_INI = before;
}

TEST_F(History, AProductsDefinitionIsPrintedForThoseWhoMaySeeArticles)
{
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, NAZWA, ILOSC_PROD) values (900, {}, 'Letni', 1)", goods);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 900, {}, 2)", goods, cement);
    const auto print = [] { WYKONAJRAPORTCRYSTALA("900", "HX_DefProduktu"); };
    desk.run(print);
    EXPECT_THAT(readFile(desk.opened.at(0)), testing::StartsWith("%PDF"));
    desk.loginAs(guest);
    desk.open(print);
    desk.answer("Nie masz odpowiednich uprawnień");
}
