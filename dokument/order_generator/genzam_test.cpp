#include "dokument/order_generator/generator.hpp"
#include "dokument/orders.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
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
    db.run(call(WU_GenZam_DodajAsortyment{.user = sample::administrator, .article = sample::paint, .supplier = sample::supplier, .quantity = 1}));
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
}
