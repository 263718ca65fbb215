#include "dokument/order_generator/generator.hpp"
#include "dokument/orders.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/vestran/settings.hpp"
#include "platform/testing/fixture.hpp"

namespace {
class OrderGenerator : public testing::Test {
protected:
    OrderGenerator()
    {
        db.execute("update ARTYKUL set ZABLOKOWANY = ID_ARTYKULU not in (1, 3, 5)");
        db.execute("update ARTYKUL set STAN_MINIMALNY = 600, STAN_MAKSYMALNY = 800.5 where ID_ARTYKULU in (1, 3)");
    }
    ~OrderGenerator() noexcept override {}
    void TearDown() override { EXPECT_THAT(inconsistencies(db), testing::IsEmpty()); }
    void open()
    {
        desk.open([this] {
            GENZAM();
            response = GLOBALRESPONSE;
        });
    }
    void generateBy(text formula)
    {
        desk.fill("Wzór na ilość", formula);
        desk.press("Generuj zamówienia");
    }
    std::string generated(const std::string& columns = "z.ID_KONTRAHENTA, p.ID_ARTYKULU, p.ZAMOWIONO")
    {
        return shown(db.query("select " + columns
                              + " from ZAMOWIENIE z join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA"
                                " where z.NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%' order by p.ID_ARTYKULU"));
    }
    static std::string rowsOf(text values) { return shown(database().query("select * from (values " + std::string(values) + ")")); }
    Desk desk;
    Server& db = desk.company.db;
    sample::Clerk clerk{db};
    byte response = 0;
};

TEST_F(OrderGenerator, OrdersWhatCustomersWaitForAndTellsWhatHasNoSupplier)
{
    clerk.order({{sample::cement, 30}, {sample::soldOut, 2}});
    clerk.order({{sample::cement, 10}}, sample::supplier);
    db.execute("update ARTYKUL set ID_DOSTAWCY_PREFEROWANEGO = null");
    open();
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_FALSE(desk.enabled("aktualnie zaznaczone"));
    desk.picture("genzam");
    desk.press("Generuj zamówienia");
    desk.answer("Farba lateksowa");
    EXPECT_EQ(response, completed);
    EXPECT_EQ(generated("z.ID_KONTRAHENTA, p.ZAMOWIONO, z.TRYBREJESTRACJI, z.FLAGA_STANU, z.NUMER like 'ZD%', z.WARTOSC_NETTO"),
              rowsOf("(3, 20, 10, 0, 1, 280)"));
}

TEST_F(OrderGenerator, FillsUpToTheMaximumFromTheCheapestInWholeUnits)
{
    const ref cheap = clerk.contractor("Tani");
    clerk.receipt({{sample::cement, 10, 5}}, {.contractor = cheap});
    clerk.receipt({{sample::cement, 10, 15}});
    open();
    desk.press("[A] + [B]");
    desk.press("analizy stanów: minimalnego i maksymalnego");
    EXPECT_EQ(desk.field("o sumę towarów zamówionych u dostawców [A]"), "1");
    desk.pick("Proponuj dostawców", "najtańszych");
    desk.press("Asortyment");
    desk.picture("genzam_levels");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated(), rowsOf(sqlText("({}, 1, 631), (3, 3, 300.5)", cheap)));
    open();
    EXPECT_EQ(desk.field("analizy stanów: minimalnego i maksymalnego"), "1");
    desk.key(Key::Ctrl + 'U');
    EXPECT_EQ(desk.field("analizy stanów: minimalnego i maksymalnego"), "0");
}

TEST_F(OrderGenerator, ForecastsFromIssuesOfTheChosenTypes)
{
    clerk.issue({{sample::cable, 62}});
    clerk.document(sample::type::RW, {{sample::cable, 31}});
    open();
    desk.press("analizy rozchodów w magazynie");
    desk.press("Lista uwzględnianych typów dokumentów");
    desk.choose("RW");
    desk.key(Key::Space);
    desk.picture("genzam_types");
    desk.key(Key::Enter);
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated(), rowsOf("(3, 3, 63)"));
}

TEST_F(OrderGenerator, AFormulaIsArithmeticAndNothingElse)
{
    db.execute("update ARTYKUL set POLE2 = '1,5' where ID_ARTYKULU = 3");
    open();
    desk.press("określonego wzoru obliczenia ilości");
    for (auto [formula, told] : {std::pair{"", "Proszę wprowadzić wzór"},
                                 {"1); delete from ARTYKUL --", "Błąd w miejscu: );"},
                                 {"STAN+CENA", "Nieznana zmienna: CENA"},
                                 {"(STAN+", "niedokończony"},
                                 {"1,2,3", "Niepoprawna liczba"},
                                 {"1/(STAN-STAN)", "dzielenia przez zero"},
                                 {"-1", "Brak asortymentu"}}) {
        generateBy(formula);
        desk.answer(told);
    }
    desk.fill("Wzór na ilość", "2*");
    desk.press("Możliwe zmienne do wykorzystania");
    desk.choose("SMAX");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Wzór na ilość"), "2*SMAX");
    desk.picture("genzam_formula");
    generateBy("_B_ * (smin - STAN - -2 * 0,5) / 2");
    EXPECT_EQ(generated(), rowsOf("(3, 3, 75.75)"));
}

TEST_F(OrderGenerator, OneSupplierGetsEverythingInHisCurrency)
{
    open();
    desk.press("wybrani");
    desk.press("Generuj zamówienia");
    desk.answer("filtra dostawców");
    desk.press("Wybierz dostawców");
    desk.choose("Budomex");
    desk.key(Key::Enter);
    EXPECT_FALSE(desk.enabled("Proponuj dostawców"));
    desk.press("analizy stanów: minimalnego i maksymalnego");
    desk.press("generuj zamówienia w walucie");
    desk.type("Waluta", "eur");
    desk.type("Kurs", "4");
    desk.press("VAT 0%");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated("z.ID_KONTRAHENTA, z.SYM_WAL, p.KOD_VAT, p.CENA_NETTO_WAL"), rowsOf("(2, 'EUR', '0', 3.5), (2, 'EUR', '0', 0.5)"));
}

TEST_F(OrderGenerator, MarkedArticlesOutliveTheMarksAndLeftoversOfABrokenRunGo)
{
    db.run(call(
        WU_GenZam_DodajAsortyment{.user = sample::administrator, .article = sample::paint, .supplier = sample::supplier, .quantity = 1}));
    open();
    desk.press("wybrane");
    desk.choose("wg zaznaczenia", "Wybór asortymentu");
    desk.press("Wybierz asortyment");
    desk.choose("Przewód YDY");
    desk.key(Key::Space);
    desk.press("Wybierz");
    desk.answer("Czy wybrać zaznaczony asortyment?", "Tak");
    db.execute("delete from ZAZNACZONE");
    desk.press("analizy stanów: minimalnego i maksymalnego");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated(), rowsOf("(3, 3, 300.5)"));
}

TEST_F(OrderGenerator, CountsTheSameArticleInOtherWarehouses)
{
    const ref twin = clerk.article("Przewód", "Towar", sample::secondWarehouse);
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY = 'YDY' where ID_ARTYKULU in (3, {})", twin);
    clerk.receipt({{twin, 50}}, {.warehouse = sample::secondWarehouse});
    db.execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI = 'A'");
    db.execute("update ARTYKUL set ZABLOKOWANY = 1 where ID_ARTYKULU = 1");
    desk.run([] { USTAWPARAMKONF("s", "SynchroArt", "Wspólne"); });
    open();
    desk.press("analizy stanów: minimalnego i maksymalnego");
    desk.pick("Magazyny", "wg zaznaczenia");
    desk.press("Generuj zamówienia");
    desk.answer("Proszę zdefiniować filtr magazynów!");
    desk.pick("Magazyny", "wszystkie");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated(), rowsOf("(3, 3, 250.5)"));
}

TEST_F(OrderGenerator, OrdersComponentsOfOpenProductionWithinAFilter)
{
    const ref product = clerk.article("Przedłużacz", "Produkt");
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, DOMYSLNY, ILOSC_PROD) values (900, {}, 1, 2)", product);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 900, 3, 5)", product);
    db.execute("insert into ZLECENIE_PRODUKCYJNE (ID_ZLECENIA, ID_FIRMY, ID_MAGAZYNU, STAN) values (900, 1, 1, 0), (901, 1, 1, 1)");
    db.execute("insert into POZYCJE_ZLECENIA (ID_ZLECENIA, ID_ARTYKULU, ILOSC) values (900, {}, 3), (901, {}, 50)", product, product);
    open();
    desk.press("analizy zleceń produkcyjnych");
    desk.press("wybrane");
    desk.press("Wybierz asortyment");
    desk.type("Nazwa", "Przewód");
    desk.key(Key::F10);
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated(), rowsOf("(3, 3, 7.5)"));
}
}
