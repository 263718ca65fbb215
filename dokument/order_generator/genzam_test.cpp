#include "dokument/order_generator/generator.hpp"
#include "dokument/orders.hpp"
#include "platform/desk/desk.hpp"
#include "platform/engine/programs.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "platform/testing/fixture.hpp"

namespace {
int32 pressEscape(Server&, int32)
{
    report({.gesture = screen::Gesture::KeyPress, .window = topWindowOf(THREAD()), .key = Key::Esc});
    return 0;
}
const ScalarFunction registered{"stop_generating", pressEscape};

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
    // Two orders: cement from the sample supplier, then cable from a new one.
    void openForTwoSuppliers()
    {
        clerk.receipt({{sample::cable, 1}}, {.contractor = clerk.contractor("Kablex")});
        open();
        desk.press("analizy stanów: minimalnego i maksymalnego");
    }
    void trigger(const std::string& when, const std::string& what)
    {
        db.run("drop trigger if exists MEDDLING");
        db.run("create temp trigger MEDDLING " + when + " begin select " + what + "; end");
    }
    void deliver(ref supplier, int daysAgo, int daysTaken, decimal price)
    {
        const ref order = clerk.order({{sample::soldOut, 1, price}}, sample::supplier);
        db.execute("update ZAMOWIENIE set ID_KONTRAHENTA = {}, DATA = {} where ID_ZAMOWIENIA = {}", supplier, TODAY() - daysAgo - daysTaken,
                   order);
        const ref receipt = clerk.open(sample::type::PZ, {.contractor = supplier, .day = TODAY() - daysAgo});
        db.call("WU_AutoRezerwacja", order, "FIFO", 3, sample::administrator);
        db.execute("insert or ignore into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select 201, ID_POZYCJI_ZAMOWIENIA, {} from POZYCJA_ZAMOWIENIA"
                   " where ID_ZAMOWIENIA = {}",
                   sample::administrator, order);
        db.call("WU_DodajPozycjeZamowieniaNaDok", order, receipt, TODAY() - daysAgo, 1, 1, sample::administrator, "");
        clerk.approve(receipt);
    }
    std::string takeGenerated(const std::string& columns)
    {
        const std::string found = generated(columns);
        db.execute("delete from ZAMOWIENIE where NR_ZAMOWIENIA_KLIENTA like 'wygenerowane%'");
        return found;
    }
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

TEST_F(OrderGenerator, AgreesTheSuppliersTermsAndProposesNothingTwiceBeforeTheBufferIsEmptied)
{
    clerk.order({{sample::cement, 200}});
    db.execute("update KONTRAHENT set FORMA_PLATNOSCI = 'przelew', TERMIN_ZOBOWIAZAN = 21 where ID_KONTRAHENTA = {}", sample::supplier);
    open();
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated("z.ID_KONTRAHENTA, p.ZAMOWIONO, z.FORMA_PLATNOSCI, z.DNI_PLATNOSCI"), rowsOf("(3, 200, 'przelew', 21)"));
    open();
    desk.press("Generuj zamówienia");
    desk.answer("Brak asortymentu spełniającego podane kryteria!");
    desk.key(Key::Esc);
}

TEST_F(OrderGenerator, OrdersNothingAgainThatLiesReadyForACustomer)
{
    db.execute("update ARTYKUL set ZABLOKOWANY = ID_ARTYKULU not in (1, {})", sample::soldOut);
    const ref waiting = clerk.order({{sample::soldOut, 5}});
    deliver(sample::supplier, 1, 1, 60);
    for (const bool reserved : {false, true}) {
        if (reserved) db.call("WU_AutoRezerwacja", waiting, "FIFO", 0, sample::administrator);
        open();
        desk.press("Generuj zamówienia");
        EXPECT_EQ(takeGenerated("p.ID_ARTYKULU, p.ZAMOWIONO"), "5|4") << "one has come";
    }

    clerk.order({{sample::cement, 100}});  // of 150
    for (auto [least, ordered] : {std::pair{0, "5|4"}, {160, "1|10; 5|4"}}) {
        db.execute("update ARTYKUL set STAN_MINIMALNY = {}, STAN_MAKSYMALNY = {} where ID_ARTYKULU = 1", least, least);
        open();
        if (desk.field("analizy stanów: minimalnego i maksymalnego") == "0") desk.press("analizy stanów: minimalnego i maksymalnego");
        desk.press("Generuj zamówienia");
        EXPECT_EQ(takeGenerated("p.ID_ARTYKULU, p.ZAMOWIONO"), ordered) << least;
    }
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
    db.execute("update POZYCJE_ZLECENIA set ID_WARIANTU = 899");  // deleted since
    open();
    desk.press("analizy zleceń produkcyjnych");
    desk.press("wybrane");
    desk.press("Wybierz asortyment");
    desk.type("Nazwa", "Przewód");
    desk.key(Key::F10);
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated(), rowsOf("(3, 3, 7.5)"));
}

TEST_F(OrderGenerator, EachProposalNamesItsSupplier)
{
    db.execute("update ARTYKUL set ZABLOKOWANY = ID_ARTYKULU <> {}", sample::soldOut);
    const ref quick = clerk.contractor("Szybki");
    deliver(quick, 60, 9, 10);  // only his last price counts
    deliver(quick, 50, 1, 70);
    deliver(clerk.contractor("Tani i szybszy"), 40, 8, 50);
    deliver(clerk.contractor("Tani"), 30, 20, 50);
    deliver(clerk.contractor("Szybki i droższy"), 20, 5, 75);
    clerk.receipt({{sample::soldOut, 1, 90}}, {.contractor = clerk.contractor("Ostatni"), .day = TODAY() - 10});
    clerk.issue({{sample::soldOut, 1}});
    clerk.document(sample::type::PW, {{sample::soldOut, 1, 1}}, {.contractor = sample::retail});
    clerk.open(sample::type::PZ, {.contractor = clerk.contractor("Niezatwierdzony")});
    db.execute("update ARTYKUL set ID_PRODUCENTA = {}, ID_DOSTAWCY_PREFEROWANEGO = {}", clerk.contractor("Producent"),
               clerk.contractor("Preferowany"));
    const auto openFor = [&](text proposal) {
        open();
        if (desk.field("określonego wzoru obliczenia ilości") == "0") desk.press("określonego wzoru obliczenia ilości");
        desk.pick("Proponuj dostawców", proposal);
    };
    for (auto [proposal, supplier] : {std::pair{"ostatnio dostarczających", "Ostatni"},
                                      {"najtańszych", "Tani"},
                                      {"najszybciej dostarczających", "Szybki i droższy"},
                                      {"najszybszych z najtańszych", "Tani i szybszy"},
                                      {"najtańszych z najszybszych", "Szybki"},
                                      {"producentów asortymentu", "Producent"},
                                      {"preferowanych dla asortymentu", "Preferowany"}}) {
        openFor(proposal);
        generateBy("1");
        EXPECT_EQ(takeGenerated("z.KONTRAHENT"), supplier) << proposal;
    }

    openFor("ostatnio dostarczających");
    desk.press("uwzględniaj tylko dostawców dostarczających w okresie");
    desk.type("do", isoDate(TODAY() - 35));
    generateBy("1");
    EXPECT_EQ(takeGenerated("z.KONTRAHENT"), "Tani i szybszy");
    openFor("preferowanych dla asortymentu");
    generateBy("1");
    desk.answer("nie ustalono dostawcy");
}

TEST_F(OrderGenerator, OnlyMarkedOrFilteredSuppliersAreAsked)
{
    openForTwoSuppliers();
    desk.press("wybrani");
    desk.choose("wg zaznaczenia", "Wybór dostawców");
    desk.press("Wybierz dostawców");
    desk.choose("Kablex");
    desk.key(Key::Enter);
    desk.answer("należy ich zaznaczyć");
    desk.press("Wybierz dostawców");
    desk.choose("Kablex");
    desk.key(Key::Space);
    desk.press("Wybierz");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(takeGenerated("z.KONTRAHENT, p.ID_ARTYKULU"), "Kablex|3");

    open();
    desk.choose("wg filtra", "Wybór dostawców");
    desk.press("Wybierz dostawców");
    desk.type("Nazwa", "Cementownia");
    desk.key(Key::F10);
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated("z.ID_KONTRAHENTA, p.ID_ARTYKULU"), "3|1; 3|3");
}

TEST_F(OrderGenerator, AFilterByMarkedContractorsOutlivesTheirMarks)
{
    openForTwoSuppliers();
    desk.press("wybrane");
    desk.press("Wybierz asortyment");
    desk.press("Asortyment na dokumentach kontrahenta");
    desk.press("Wybierz kontrahenta");
    desk.choose("Kablex");
    desk.key(Key::Space);
    desk.press("Wybierz");
    desk.key(Key::F10);
    db.execute("delete from ZAZNACZONE");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(generated("p.ID_ARTYKULU"), "3");
}

TEST_F(OrderGenerator, CountsOnlyDueOrMarkedCustomerOrdersButAllInAFormula)
{
    const ref due = clerk.order({{sample::cement, 10}}), later = clerk.order({{sample::cement, 7}});
    db.execute("update ZAMOWIENIE set DATA_REALIZACJI = {} + (ID_ZAMOWIENIA <> {})", TODAY(), due);
    open();
    desk.press("z terminem realizacji upływającym dnia");
    desk.press("Generuj zamówienia");
    EXPECT_EQ(takeGenerated("p.ZAMOWIONO"), "10");

    desk.run([&] { ZAZNACZSQL(MarkKind::orders, later); });
    open();
    desk.key(Key::Ctrl + 'U');
    desk.press("Generuj zamówienia");
    EXPECT_EQ(takeGenerated("p.ZAMOWIONO"), "7");

    open();
    desk.press("określonego wzoru obliczenia ilości");
    generateBy("ZAM_ODBIORCY");
    EXPECT_EQ(takeGenerated("p.ZAMOWIONO"), "17");
}

TEST_F(OrderGenerator, StoppingDeletesWhatIsNotApprovedYet)
{
    trigger("after insert on POZYCJA_ZAMOWIENIA", "stop_generating(0)");
    openForTwoSuppliers();
    desk.press("Generuj zamówienia");
    desk.answer("Czy chcesz przerwać proces generowania?", "Nie");
    desk.answer("Czy chcesz przerwać proces generowania?", "Tak");
    EXPECT_EQ(response, completed);
    EXPECT_EQ(generated(), "");

    trigger("after update of NUMER on ZAMOWIENIE", "stop_generating(0)");
    open();
    desk.press("Generuj zamówienia");
    desk.answer("Czy chcesz przerwać proces generowania?", "Tak");
    EXPECT_EQ(generated("p.ID_ARTYKULU, z.FLAGA_STANU"), "1|0");
}

TEST_F(OrderGenerator, AFailureNamesItsSectionAndKeepsWhatWasMade)
{
    openForTwoSuppliers();
    for (auto [when, section, left] : {std::tuple{"after insert on POZYCJA_ZAMOWIENIA when new.ID_ARTYKULU = 3", "(sekcja 3)", "1|1"},
                                       {"after update of CENA_NETTO on POZYCJA_ZAMOWIENIA", "(sekcja 5)", "1|1; 3|1"},
                                       {"after update of NUMER on ZAMOWIENIE when new.KONTRAHENT = 'Kablex'", "(sekcja 6)", "1|0; 3|1"}}) {
        trigger(when, "raise(abort, 'Usterka')");
        desk.press("Generuj zamówienia");
        EXPECT_THAT(desk.question(), testing::HasSubstr("Usterka"));
        desk.answer(section);
        EXPECT_EQ(generated("p.ID_ARTYKULU, z.FLAGA_STANU"), left);
        open();
    }
}

TEST_F(OrderGenerator, LeavesAloneWhatTheUserGeneratesInAnotherProgram)
{
    const std::string state = "p.ID_ARTYKULU, z.FLAGA_STANU";
    {
        Server other(desk.company.file());
        other.run(call(WU_GenZam_DodajAsortyment{
            .user = sample::administrator, .article = sample::paint, .supplier = sample::supplier, .quantity = 1}));
        openForTwoSuppliers();
        desk.press("Generuj zamówienia");
        EXPECT_EQ(generated(state), "1|0; 3|0; 4|1");
    }
    open();
    desk.press("Generuj zamówienia");
    desk.answer("Brak asortymentu spełniającego podane kryteria!");
    EXPECT_EQ(generated(state), "1|0; 3|0") << "what waits in the buffer is not proposed again";
    desk.key(Key::Esc);
}

TEST_F(OrderGenerator, ItsListAddsATypeForWhoMay)
{
    std::string chosen = "(0,12)";
    const auto choose = [&] { Wybor_typu_dokumentu_magazynowego(2, 50, chosen, false); };
    desk.open(choose);
    desk.key(Key::Insert);
    desk.type("Sygnatura", "WP");
    desk.type("Nazwa", "Wydanie próbek");
    desk.key(Key::F10);
    EXPECT_EQ(desk.selected("Sygnatura"), "WP");
    EXPECT_EQ(desk.flaws(), "");
    desk.key(Key::Space);
    desk.key(Key::Enter);
    EXPECT_EQ(chosen, sqlText("(0,{})", db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where SYGNATURA = 'WP'")));

    desk.loginAs(sample::storeman);
    desk.open(choose);
    desk.key(Key::Insert);
    desk.answer("Brak uprawnień na dodawanie typów dokumentów magazynowych!");
    desk.key(Key::Delete);
    desk.answer("Brak uprawnień na usuwanie");
    desk.menu("Odznacz wszystko");
    desk.key(Key::Enter);
    EXPECT_EQ(chosen, "(0)");
}

TEST_F(OrderGenerator, CountsOnlyTheMarkedWarehouses)
{
    const ref twin = clerk.article("Przewód", "Towar", sample::secondWarehouse);
    db.execute("update ARTYKUL set INDEKS_KATALOGOWY = 'YDY' where ID_ARTYKULU in (3, {})", twin);
    clerk.receipt({{twin, 50}}, {.warehouse = sample::secondWarehouse});
    db.execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI = 'A'");
    desk.run([] { USTAWPARAMKONF("s", "SynchroArt", "Wspólne"); });
    open();
    desk.pick("Magazyny", "wg zaznaczenia");
    desk.press("Wybierz magazyny");
    desk.choose("SK");
    desk.key(Key::Space);
    desk.key(Key::Enter);
    desk.press("określonego wzoru obliczenia ilości");
    generateBy("STAN");
    EXPECT_EQ(generated(), "3|3|50");
}

TEST_F(OrderGenerator, OrdersWholePackagesOfTheComponentsOfOrderedProducts)
{
    const ref product = clerk.article("Regał", "Produkt");
    db.execute(
        "update ARTYKUL set ZABLOKOWANY = 0, ID_JEDNOSTKI_ZAK = (select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU = {} and SKROT = 'op')"
        " where ID_ARTYKULU = {}",
        sample::screws, sample::screws);
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU, DOMYSLNY, ILOSC_PROD) values (900, {}, 1, 1)", product);
    db.execute("insert into DEFINICJA_PRODUKTU (ID_ARTYKULU, ID_WARIANTU, ID_SKLADNIKA, ILOSC) values ({}, 900, {}, 24)", product,
               sample::screws);
    clerk.order({{product, 5}});
    db.call("HX_KartotekaSemaforUstaw", "ARTYKUL", sample::screws, sample::storeman, 2);
    {
        const UnsavedForm colleagues("ARTYKUL", sample::screws);
        db.execute("update JEDNOSTKA set PRZELICZNIK = 50 where ID_ARTYKULU = {}", sample::screws);
        db.execute("update ARTYKUL set ID_JEDNOSTKI_ZAK = null where ID_ARTYKULU = {}", sample::screws);
    }
    open();
    desk.press("określonego wzoru obliczenia ilości");
    generateBy("ZAP_ZAM_SUR");
    EXPECT_EQ(generated("p.ZAMOWIONO, p.JEDNOSTKA, p.CENA_NETTO, z.WARTOSC_NETTO"), "200|op|10|20") << "by the package that was saved";
    db.call("HX_CofnijNiezapisane", "ARTYKUL", sample::screws);
    db.call("HX_KartotekaSemaforPoloz", "ARTYKUL", sample::screws, sample::storeman);
}
}
