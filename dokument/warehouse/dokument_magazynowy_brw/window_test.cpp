#include "dokument/warehouse/dokument_magazynowy_brw/fixture.hpp"
#include "platform/services/marks.hpp"

namespace {

using testing::HasSubstr;
using testing::Not;

TEST_F(WarehouseList, FitsTheScreenOpensOnTheNewestAndRemembersHowItWasLeft)
{
    FILTRYDOSTEPU = {};
    std::string newest = clerk.number(clerk.issue({{sample::cement, 2}, {sample::cable, 12.5}, {sample::paint}}));
    open();
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(desk.selected("Numer"), newest);
    desk.picture("documents");
    desk.menu("");
    desk.picture("documents-menu");
    desk.answerWith("");
    desk.pick("Sortuj wg", "numer");
    desk.key(Key::Ctrl + Key::Up);
    desk.choose("WZ-Wydanie", kinds);
    desk.press("Adres dostawy");
    desk.press("Zamknij");
    EXPECT_EQ(response, completed);

    open("");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("documents-browsed");
    EXPECT_EQ(desk.field("Sortuj wg"), "numer");
    EXPECT_TRUE(numbers().starts_with(newest));
    EXPECT_THAT(numbers(), Not(HasSubstr("PZ")));
    EXPECT_TRUE(desk.control("Adres dostawy").on);
}

TEST_F(WarehouseList, ContextDecidesTheWarehouseTheModeAndTheMarks)
{
    ref marked = issue("A");
    receipt("B");
    ref transfer = named("C", clerk.transfer({{sample::cement}}));
    named("D", db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", transfer));
    const struct {
        const char* context;
        text numbers;
        bool working;
    } cases[] = {
        {"1", "A B C", true},        {"2", "D", true},           {"", "A B C", false}, {"id_fzal_sel", "A", false},
        {"id_fzal_org", "A", false}, {"id_fzal_del", "A", true}, {"FZAL2", "", false}, {"inny", "", true},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.context);
        desk.run([&] { ZAZNACZSQL(MarkKind::warehouseDocuments, marked); });
        open(one.context);
        EXPECT_EQ(numbers(), one.numbers);
        EXPECT_EQ(desk.enabled("Dodaj"), one.working);
        EXPECT_EQ(desk.enabled("Operacje"), one.working);
        EXPECT_EQ(desk.has("F9 Wybór magazynu."), !one.working);
        EXPECT_EQ(desk.enabled("Wydruki"), !one.numbers.empty());
        desk.key(Key::Esc);
    }
}

TEST_F(WarehouseList, PicksForTheContractorHandedOverAndOnlyShowsUnderRequestSix)
{
    ref wanted = issue("A");
    issue("B", "", {.contractor = sample::regularCustomer});
    GLO::KONTEKST = sqlText("A.id_kontrahenta={}", sample::customer);
    open("id_fzal_sel", selectRecord);
    EXPECT_EQ(desk.title(), "Dokumenty magazynowe- wybór");
    EXPECT_EQ(desk.field("Wybrany kontrahent") + ": " + numbers(), "Budomex: A");
    EXPECT_EQ(GLO::KONTEKST, "");
    desk.key(Key::Enter);
    EXPECT_EQ(std::pair(response, left), std::pair(completed, wanted));

    open("1", selectRecord);
    desk.press("Zamknij");
    EXPECT_EQ(response, cancelled);

    open("1", viewRecord);
    for (int key : {Key::Insert, Key::F2, Key::Delete, Key::Shift + Key::Insert, Key::Ctrl + Key::F2}) desk.key(key);
    EXPECT_EQ(desk.title() + desk.question(), "Dokumenty magazynowe");
    desk.key(Key::Enter);
    EXPECT_THAT(desk.title(), HasSubstr("Podgląd"));
}

TEST_F(WarehouseList, RowsTellTheirStateByColourAndIcon)
{
    const struct {
        text columns;
        int32 colour;
    } states[] = {
        {"", -1},
        {"DOK_ZABLOKOWANY=1", rgb(128, 64, 0)},
        {"DO_KSIEGOWANIA=1, DOK_ZABLOKOWANY=1", rgb(128, 128, 255)},
        {"DO_KSIEGOWANIA=1, DOK_ZAKSIEGOWANY=1", rgb(0, 128, 128)},
    };
    for (const auto& state : states) issue("S" + std::to_string(&state - states), state.columns);
    clerk.change(issue("MOJ", "DOK_ZAKSIEGOWANY=1"));
    clerk.change(issue("CUDZY"), sample::storeman);
    auto [label, background] = db.select<ref, int32>("select ID_ETYKIETY, KOLOR_TLA from ETYKIETA_DOKUMENTU").at(0);
    issue("PILNY", sqlText("DOK_ZABLOKOWANY=1, ID_ETYKIETY={}, DATA_DH_WYMAGANA={}", label, TODAY() - 1));
    issue("DZIS", sqlText("DATA_DH_WYMAGANA={}", TODAY()));
    open();
    desk.picture("documents-colours");
    for (const auto& state : states) EXPECT_EQ(desk.cell("S" + std::to_string(&state - states), documents).colour, state.colour);
    EXPECT_EQ(desk.cell("MOJ", documents).colour, rgb(255, 0, 0));
    EXPECT_EQ(desk.cell("CUDZY", documents).colour, rgb(0, 0, 255));
    EXPECT_EQ(desk.cell("PILNY", "Numer").background, background);
    EXPECT_EQ(desk.cell("PILNY", documents).colour, rgb(128, 64, 0));
    EXPECT_EQ(desk.iconOf("PILNY", "Data do wystawienia faktury") + desk.iconOf("DZIS", "Data do wystawienia faktury"), "wykrz");

    desk.click("PILNY", "Numer");
    EXPECT_THAT(desk.status(1), HasSubstr("Etykieta"));
    standOn("S1");
    EXPECT_THAT(desk.status(1), HasSubstr("zablokowany"));
    desk.key(Key::Esc);
    EXPECT_EQ(desk.status(1), "") << "nobody sees that document any more";
}

TEST_F(WarehouseList, SortsAndLocators)
{
    issue("B1", "KOD_KRESKOWY='5550'", {.contractor = sample::regularCustomer, .day = TODAY() - 2});
    receipt("C2", "KOD_KRESKOWY='1111'");
    named("A3", clerk.issue({{sample::cement}}), "KOD_KRESKOWY='7555'");
    open();
    const std::pair<text, text> orders[] = {
        {"numer", "A3 B1 C2"}, {"kontrahent", "A3 C2 B1"}, {"kwota", "A3 B1 C2"}, {"kod kreskowy", "C2 B1 A3"}, {"data", "B1 C2 A3"},
    };
    for (auto [order, expected] : orders) {
        desk.pick("Sortuj wg", order);
        EXPECT_EQ(numbers(), expected) << order;
    }
    desk.pick("Sortuj wg", "kontrahent (intuicja)");
    desk.keys("ogród");
    EXPECT_EQ(numbers(), "B1");
    desk.pick("Sortuj wg", "kod kreskowy");
    desk.keys("555 ");
    EXPECT_EQ(numbers(), "B1 A3");
    EXPECT_EQ(desk.iconOf("B1", ""), "boxon");
}

TEST_F(WarehouseList, PricesWithoutTheRightAreNeitherShownNorExportedNorSummed)
{
    named("PZ", clerk.receipt({{sample::paint, 1, 71.71}}));
    named("RW", clerk.document(sample::type::RW, {{sample::cement, 3}}));
    issue("WZ");
    loginWith({"ArtykCenOZ", "CenyDokMagOglCenSpr", "SumDokMag"});
    open();
    EXPECT_EQ(desk.rows(documents, {"Numer", "Wartość netto", "Wartość brutto"}), "PZ |  | \nRW |  | \nWZ | 40,00 | 49,20\n");
    desk.pick("Sortuj wg", "kwota");
    desk.keys("30");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.rows(documents, {"Numer"}), "WZ\n") << "the places of the others would tell their values";
    desk.pick("Sortuj wg", "data");
    menu("Eksport do Excela");
    EXPECT_THAT(lastOpened(), testing::AllOf(HasSubstr("49,20"), Not(HasSubstr("71,71")), Not(HasSubstr("36,00"))));
    standOn("PZ");
    EXPECT_EQ(desk.rows("R/N 1", {"Cena netto", "Cena brutto", "C.netto z rab.", "C.brutto z rab."}), " |  |  | \n");
    desk.press("Suma");
    desk.picture("documents-partial-sum");
    EXPECT_EQ(desk.field("Rozchody netto"), "40,00");
    for (text secret : {"Koszt rozchodów netto", "Przychody netto", "Zysk"}) EXPECT_FALSE(desk.has(secret)) << secret;
}

TEST_F(WarehouseList, DetailsFollowTheHighlightOnceItRests)
{
    ref boxes = named("A", clerk.issue({{sample::screws, 200, 100}}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set PRZELICZNIK=100, JEDNOSTKA='op', RABAT=10, RABAT2=-10"
               " where ID_DOK_MAGAZYNOWEGO={}",
               boxes);
    ref delivered = issue("B", "", {.contractor = sample::regularCustomer});
    db.call("HX_DodajDomDostaweDlaDok", delivered, 1, sample::regularCustomer);
    open();
    auto positions = [&] { return desk.rowsOnTab("R/N 1", {"Ilość", "j.m.", "C.netto z rab.", "C.brutto z rab."}); };
    desk.key(Key::Up);
    EXPECT_EQ(positions(), "2,0000 | szt | 20,00 | 24,60\n");
    desk.wait(10);
    EXPECT_EQ(positions(), "2,0000 | op | 99,00 | 121,77\n");
    EXPECT_EQ(desk.rowsOnTab("Typ adresu") + desk.rowsOnTab("Priorytet"), "");
    standOn("B");
    EXPECT_EQ(desk.rowsOnTab("Typ adresu", {"Typ adresu"}), "adres wysyłki\n");

    menu("Lista szczegółów");
    desk.picture("documents-without-details");
    desk.key(Key::Esc);
    open();
    EXPECT_FALSE(desk.has("Pozycje"));
}

TEST_F(WarehouseList, TabsShowEachRealizedOrderOnceAndTheAdditionalTable)
{
    ref order = clerk.order({{sample::cable, 5}});
    ref document = named("A", clerk.issue({{sample::cable}, {sample::cable}}));
    issue("B");
    auto link = [&](const std::string& position) {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM=" + position + " where ID_DOK_MAGAZYNOWEGO={}", document);
    };
    link(sqlText("(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={})", order));
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT)"
               " values (77, 'Dokument_magazynowy', 'Plomby', '80 left~Plomba~@s50@')");
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (77, {}, 'P-1')", std::to_string(document));
    open("1", selectRecord);
    EXPECT_EQ(desk.flaws(), "");
    desk.menu("Plomby", "Kliknij prawym klawiszem myszy aby wybrać inną tabelę.");
    EXPECT_EQ(desk.rowsOnTab("Plomba"), "");
    standOn("A");
    EXPECT_EQ(desk.rowsOnTab("Plomba"), "P-1\n");
    EXPECT_EQ(desk.rowsOnTab("Priorytet", {"Numer"}),
              db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order) + "\n");
    desk.picture("documents-orders");
    link("null");
}

TEST_F(WarehouseList, TwoListsDoNotDisturbEachOther)
{
    issue("A");
    receipt("B");
    open();
    desk.choose("WZ-Wydanie", kinds);
    mark({"A"});
    open("1", selectRecord);
    desk.activate("Dokumenty magazynowe- wybór");
    EXPECT_EQ(numbers(), "A B");
    desk.key(Key::Esc);
    desk.activate("Dokumenty magazynowe");
    EXPECT_EQ(numbers() + desk.selected("Kontrahent") + desk.iconOf("A", ""), "ABudomexboxon");
}

TEST_F(WarehouseList, CommandsNeedTheirRights)
{
    issue("A");
    loginWith({});
    desk.run([] { ZAPISZPARAMETROKNA("Dokument_Magazynowy_Brw", "nr_tab_szczegolow", 2); });
    open();
    EXPECT_FALSE(desk.enabled("Zamówienia"));
    EXPECT_TRUE(desk.control("Pozycje").on);
    const std::pair<text, text> refusals[] = {
        {"Dodaj", "dodawanie dokumentów"}, {"Popraw", "edycję dokumentów"},
        {"Pokaż", "oglądanie dokumentów"}, {"Suma", "sumowanie"},
        {"Korekty", "dostęp do korekt"},   {"Konfiguracja kolumn", "konfigurację kolumn"},
    };
    for (auto [item, refusal] : refusals) {
        menu(item);
        desk.answer("Brak uprawnień na " + std::string(refusal));
    }
    menu("Przypisz etykietę");
    desk.answer("Brak uprawnień do dodawania etykiet dla dokumentów magazynowych!");
    desk.key(Key::Ctrl + Key::Shift + 'K');
    desk.key(Key::Esc);

    db.execute("delete from UPRAWNIENIE where ID_UZYTKOWNIKA={}", sample::guest);
    desk.loginAs(sample::guest);
    open();
    desk.answer("Brak uprawnień na dostęp do dokumentów magazynowych!");
    EXPECT_EQ(desk.title(), "");
}

TEST_F(WarehouseList, BarcodeFindsItsDocument)
{
    issue("A", "KOD_KRESKOWY='12''3'");
    receipt("B", "KOD_KRESKOWY='456'");
    open();
    desk.scan("12'3");
    EXPECT_EQ(desk.selected("Numer"), "A");
    desk.scan("999");
    desk.key(Key::Enter);
    desk.answer("Dokument o wprowadzonym kodzie kreskowym 999 nie został znaleziony!");
    desk.key(Key::F11);
    desk.keys("456");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected("Numer"), "B");
    desk.choose("Rozchód", kinds);
    desk.scan("456");
    desk.answer("nie spełnia warunków");
}

TEST_F(WarehouseList, PrintsTheDocumentOrTheListAndAsksTheHostForLinkedDocuments)
{
    ref document = issue("A");
    open();
    for (text what : {"Dokument", "Zestawienie"}) {
        desk.key(Key::Ctrl + 'D');
        desk.answer("", what);
    }
    EXPECT_EQ(desk.opened.size(), 2u);
    desk.key(Key::F3);
    EXPECT_THAT(desk.hostEvents, testing::Contains(Event::OpenLinked));
    EXPECT_EQ(GLO::ASYSTENTGRUPA.ID, std::to_string(document));
    menu("Podgląd dokumentu handlowego");
    desk.answer("nie jest powiązany z żadnym dokumentem handlowym");
}

}
