#include "platform/common/dialogs/editors.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/dates.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/passwords.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/opis_dok_poz_fin.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"
#include "platform/testing/fixture.hpp"
#include <filesystem>
#include <gmock/gmock.h>

using testing::HasSubstr;

namespace {

struct Vestran : testing::Test {
    Vestran() { std::filesystem::create_directories(folder); }
    ~Vestran() noexcept override { std::filesystem::remove_all(folder); }
    void see(text name)
    {
        EXPECT_EQ(desk.flaws(), "") << name;
        desk.picture(name);
    }
    void mark(std::initializer_list<ref> articles)
    {
        for (ref article : articles) ZAZNACZSQL(MarkKind::articles, article);
    }
    Desk desk;
    std::string folder = desk.company.file() + ".files";
};

struct Criteria : Group {
    COLUMN(int32,    ID_FILTRAF8);
    COLUMN(Text<20>, NAZWA);
};

}

TEST_F(Vestran, ProgressWindowGoesOnAfterAFailedRowAndQuotesColumns)
{
    bool whole = true;
    desk.open([&] {
        whole = EXECSQLWINASK("insert into HASLO_FUNKCJI (KOD, HASLO) values ('k#1#', #1#)", "Dodawanie", "#1#",
                              "select 'a''b' union all select 'a''b' union all select '#1#'");
    });
    desk.answer("Czy wykonać operację?", "Tak");
    desk.answer("Czy kontynuować", "Tak");
    EXPECT_FALSE(whole);
    EXPECT_EQ(one<std::string>("select group_concat(KOD + HASLO, ' ') from HASLO_FUNKCJI where KOD like 'k%'"), "k#1##1# ka'ba'b");
}

TEST_F(Vestran, DateRangeByPeriodOrTypedAndOfferedAgain)
{
    desk.open([] { PYTAJOZAKRESDAT(1); });
    desk.press("poprzedni miesiąc");
    EXPECT_EQ(desk.field("Od dnia") + " " + desk.field("Do dnia"), "2024-05-01 2024-05-31");
    see("zakres_dat");
    desk.type("Do dnia", "2024-04-01");
    desk.press("Zastosuj");
    desk.answer("nie może być wcześniejsza");
    desk.type("Do dnia", "2024-05-10");
    desk.press("Zastosuj");
    EXPECT_EQ(GLO::ZAKRES, "24-05-01 – 24-05-10");
    desk.open(PYTAJOZAKRES3DAT);
    desk.menu("bieżący tydzień");
    EXPECT_EQ(GLO::ZAKRESOPIS, "od 2024-06-10 do 2024-06-16");
    desk.open(PYTAJOZAKRES3DAT);
    desk.menu("od 2024-05-01 do 2024-05-10");
    EXPECT_EQ(GLO::DATA_DO, dateOf(2024, 5, 10));
    EXPECT_GE(GLO::ZAKRESPOS, 2);
}

TEST_F(Vestran, SavedFilterComesBack)
{
    Criteria saved, loaded;
    saved.NAZWA = "<cement>";
    desk.open([&] {
        GLOBALREQUEST = insertRecord;
        FILTRAPLIKACJI_UPD("ART_BRW", saved);
    });
    desk.type("Nazwa filtra", "Spoiwa");
    desk.press("Zapisz");
    saved.NAZWA = "<wapno>";
    desk.open([&] {
        GLOBALREQUEST = changeRecord;
        FILTRAPLIKACJI_UPD("ART_BRW", saved);
    });
    desk.press("Zapisz");
    desk.open([&] {
        GLOBALREQUEST = 14;
        LISTAFILTROWAPLIKACJI_BRW("ART_BRW", loaded);
    });
    EXPECT_EQ(desk.rows(), "Spoiwa\n");
    see("zapisane_filtry");
    desk.press("Wybierz");
    EXPECT_EQ(loaded.NAZWA, "<wapno>");
    EXPECT_EQ(loaded.ID_FILTRAF8, saved.ID_FILTRAF8);
}

// Today is 2024-06-15.
TEST_F(Vestran, AUsualPeriodOfASavedFilterIsThePresentOne)
{
    struct Dated : Group {
        COLUMN(Text<19>, OKRES_TERMINU);
        COLUMN(date,     TERMIN_WAZNOSCI1);
        COLUMN(date,     TERMIN_WAZNOSCI2);
    };
    struct Case {
        text period;
        date savedFrom, savedTo, from, to;
    };
    const date first = dateOf(2023, 2, 1), last = dateOf(2023, 2, 28);
    const Case cases[] = {
        {"bieżący dzień", last, last, TODAY(), TODAY()},
        {"ostatni tydzień", last - 7, last, TODAY() - 7, TODAY()},
        {"bieżący miesiąc", first, last, dateOf(2024, 6, 1), dateOf(2024, 6, 30)},
        {"bieżący rok", dateOf(2023, 1, 1), dateOf(2023, 12, 31), dateOf(2024, 1, 1), dateOf(2024, 12, 31)},
        {"luty", first, last, dateOf(2024, 2, 1), dateOf(2024, 2, 29)},
        {"grudzień", dateOf(2022, 12, 1), dateOf(2022, 12, 31), dateOf(2023, 12, 1), dateOf(2023, 12, 31)},
        {"grudzień", dateOf(2024, 12, 1), dateOf(2024, 12, 31), dateOf(2024, 12, 1), dateOf(2024, 12, 31)},
        {"bieżący miesiąc", first + 4, last, first + 4, last},
        {"inny", first, last, first, last},
        {"dowolny zakres", first, last, first, last},
        {"pełny zakres", 0, 0, 0, 0},
        {"", 0, 0, 0, 0},
    };
    for (const Case& c : cases) {
        Dated saved, loaded;
        saved.OKRES_TERMINU = c.period;
        saved.TERMIN_WAZNOSCI1 = c.savedFrom;
        saved.TERMIN_WAZNOSCI2 = c.savedTo;
        desk.company.db.execute("delete from TORVAN_DEFINICJA_FILTRA");
        desk.company.db.execute("insert into TORVAN_DEFINICJA_FILTRA (NAZWA, NAZWA_KONTEKSTU, GRUPA) values ('f', 'DOSTAWA_BRW', {})",
                                GRUPADOXML(saved));
        desk.open([&] {
            GLOBALREQUEST = selectRecord;
            LISTAFILTROWAPLIKACJI_BRW("DOSTAWA_BRW", loaded);
        });
        desk.press("Wybierz");
        EXPECT_EQ(std::tuple(+loaded.TERMIN_WAZNOSCI1, +loaded.TERMIN_WAZNOSCI2), std::tuple(c.from, c.to)) << c.period;
    }
}

TEST_F(Vestran, NewListTakesTheMarkedRows)
{
    mark({sample::cement, sample::cable});
    std::string chosen;
    desk.open([&] {
        LISTY_OBIEKTOW("102", "4");
        chosen = MLO.NAZWA_LISTY;
    });
    desk.press("Dodaj");
    desk.type("Nazwa", "Promocja");
    desk.press("Zapisz");
    EXPECT_THAT(desk.rows(), HasSubstr("Promocja | 2\n"));
    see("listy_obiektow");
    desk.press("Wybierz");
    EXPECT_EQ(chosen, "Promocja");
}

TEST_F(Vestran, AdditionalFieldsFromDefinitionToGroupChange)
{
    desk.open(editAdditionalFields);
    desk.type("Pole 3", "Kolor");
    see("pola_definicje");
    desk.pick("Kartoteka", "Zamówienia");
    desk.type("Pole 3", "Akcja");
    desk.press("Zapisz");
    Texts10 values, flags, operators;
    desk.open([&] { KLASYFIKATORY_OKNO("Artykul", "", 0, values, FieldsMode::groupChange, &flags); });
    desk.type("Kolor", "biały");
    see("pola_grupowo");
    desk.press("Zapisz");
    EXPECT_EQ(flags, (Texts10{"", "", "1"}));
    desk.open([&] { KLASYFIKATORY_OKNO("Artykul", "", 0, values, FieldsMode::filter, &operators); });
    desk.type("Kolor", "czarny");
    see("pola_filtr");
    desk.press("Anuluj");
    EXPECT_EQ(values[2], "biały");
}

TEST_F(Vestran, FunctionPassword)
{
    bool accepted = true;
    auto ask = [&] { accepted = HASLOFUNKCJI("BLOKADA_CENY"); };
    desk.open(ask);
    desk.answer("Nie ustawiono hasła");
    EXPECT_FALSE(accepted);
    desk.open(editFunctionPasswords);
    desk.choose("Sprzedaż poniżej ceny zakupu");
    desk.press("Ustaw hasło");
    desk.type("Nowe hasło", "tajne");
    desk.type("Powtórz hasło", "tajne");
    desk.press("Zapisz");
    see("hasla_funkcji");
    desk.press("Zamknij");
    desk.open(ask);
    desk.fill("Hasło", "TAJNE");
    desk.press("OK");
    desk.answer("Nieprawidłowe hasło!");
    see("haslo");
    desk.fill("Hasło", "tajne");
    desk.key(Key::Enter);
    EXPECT_TRUE(accepted);
}

TEST_F(Vestran, LockingLeavesOutOpenDocumentsAndNeedsTheRight)
{
    ref approved = desk.company.receipt({{sample::cement}}), open = desk.company.open(sample::type::PZ);
    for (ref id : {approved, open}) ZAZNACZSQL(MarkKind::warehouseDocuments, id);
    desk.open([] { WYKONAJOPERACJE("DOKMAG_BRW", "1111_000_BLOKDOK", MarkKind::warehouseDocuments, 0); });
    desk.answer("właśnie poprawiane:");
    desk.loginAs(sample::guest);
    desk.open([&] { WYKONAJOPERACJE("DOKMAG_BRW", "1111_000_ODBLOKDOK", MarkKind::warehouseDocuments, approved); });
    desk.answer("Brak uprawnień");
    EXPECT_EQ(one<std::string>("select group_concat(DOK_ZABLOKOWANY) from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO in ({}, {})",
                               approved, open),
              "1,0");
}

TEST_F(Vestran, StockLimitsOfMarkedArticles)
{
    mark({sample::cement, sample::paint});
    desk.company.db.call("HX_KartotekaSemaforUstaw", "artykul", sample::paint, sample::storeman, 2);
    desk.company.db.execute("update ARTYKUL set STAN_MAKSYMALNY=20 where ID_ARTYKULU={}", sample::cement);
    desk.open([] { STANYMINMAXREZGRUPOWAZMIANA(MarkKind::articles); });
    desk.type("Stan minimalny", "21,5");
    see("stany_min_max");
    desk.press("Zapisz");
    desk.answer("większy od maksymalnego");
    desk.type("Stan minimalny", "7,5");
    desk.press("Zapisz");
    desk.answer("Pominięto zapisy, które są właśnie poprawiane:|Farba akrylowa");
    EXPECT_EQ(ILEZAZNACZONYCH(MarkKind::articles), 1) << "it is left for another time";
    EXPECT_THAT((rows<ref, decimal>("select ID_ARTYKULU, STAN_MAKSYMALNY from ARTYKUL where STAN_MINIMALNY=7.5")),
                testing::ElementsAre(std::tuple(sample::cement, 20)));
}

TEST_F(Vestran, DiscountFromAnAmount)
{
    decimal percent = -10, amount = 180;
    desk.open([&] { PRZELICZNIKRABATU(percent, amount, "cena", "Netto"); });
    desk.type("Kwota rabatu", "25");
    see("przelicznik_rabatu");
    desk.press("Zastosuj");
    EXPECT_EQ(std::pair(percent, amount), std::pair(-12.5, 175.0));
}

TEST_F(Vestran, CreditLimitLessWhatIsOwed)
{
    ref payer = desk.company.contractor("Dłużnik");
    desk.company.db.execute("update KONTRAHENT set BLOKOWANIE=4, LIMIT_KUPIECKI=900 where ID_KONTRAHENTA={}", payer);
    desk.company.db.execute("insert into ROZRACHUNEK (ID_PLATNIKA, TYP_PLATNIKA, RODZAJ, POZOSTALO, TERMIN_PLATNOSCI) values"
                            " ({}, 'k', 'N', 100, {}), ({}, 'k', 'N', 50, {})",
                            payer, TODAY() - 1, payer, TODAY());
    desk.open([&] { LIMITKUPIECKI(1, payer, 0); });
    see("limit_kupiecki");
    EXPECT_EQ(desk.field("w tym przeterminowane") + " " + desk.field("Do wykorzystania"), "100,00 750,00");
}

TEST_F(Vestran, StandardDescriptionBecomesTheDefaultOfItsType)
{
    std::string picked;
    desk.open([&] {
        GLOBALREQUEST = selectRecord;
        OPIS_DOK_POZ_BRW(sample::type::RW, 4);
        picked = ODPF.OPIS;
    });
    desk.press("Dodaj");
    desk.fill("Opis", "Zużycie własne");
    desk.press("Domyślny: wstawiany do nowych zapisów");
    see("opis");
    desk.press("Zapisz");
    see("opisy");
    desk.press("Wybierz");
    EXPECT_EQ(picked, "Zużycie własne");
    EXPECT_EQ(DOMYSLNYOPISDOK(4, sample::type::RW), picked);
    EXPECT_NE(DOMYSLNYOPISDOK(4, sample::type::PZ), picked);
}

TEST_F(Vestran, ImportedArticleCanBeReceived)
{
    BLOBTOPLIK({"Nazwa;Indeks katalogowy;VAT;Cena zakupu;Cena sprzedaży\nŁopata;N-1;0,23;1,01;20\nDruga;n-1;23%;1;2\nZła;N-2;23;dużo;2\n"},
               folder + "/a.csv");
    USTAWPARAMKONF("s", "AlgOblCenSprz", "Brutto");  // markups then count on the gross purchase price of 1.24
    desk.company.db.execute("update CENA_KATEGORII set NARZUT=33.33");
    desk.open(IMPORTCSV_BRW);
    desk.press("Wybierz plik");
    desk.answerWith(folder + "/a.csv");
    EXPECT_EQ(desk.rows("", {"Nazwa", "Powód pominięcia"}), "Łopata | \nDruga | indeks powtarza się w pliku\nZła | błędna cena\n");
    see("import_csv");
    desk.press("Importuj");
    desk.answer("Dodano artykułów: 1. Pominięto wierszy: 2.");
    ref article = one<ref>("select ID_ARTYKULU from ARTYKUL where INDEKS_KATALOGOWY='N-1'");
    EXPECT_EQ(one<decimal>("select CENA_BRUTTO from CENA_ARTYKULU c, ARTYKUL a where a.ID_ARTYKULU={} and c.ID_ARTYKULU=a.ID_ARTYKULU"
                           " and c.ID_CENY=a.ID_CENY_DOM",
                           article),
              24.6);
    EXPECT_EQ(one<std::string>("select distinct CENA_NETTO || ' ' || CENA_BRUTTO from CENA_ARTYKULU where ID_ARTYKULU={} and CENA_NETTO<20",
                               article),
              "1.34 1.65");
    desk.company.receipt({{article, 3}});
    EXPECT_EQ(desk.company.stock(article), 3);
    EXPECT_THAT(inconsistencies(desk.company.db), testing::IsEmpty());
}

// As the list of articles exports them.
TEST_F(Vestran, ImportKnowsTheHeadingsOfTheListAndNamesThoseThatItDoesNotRead)
{
    BLOBTOPLIK(
        {"Nazwa;Stan;j.m.;Cena zakupu netto;Cena sprzedaży netto;Indeks katalogowy;PLU;Cena sprzedaży brutto;Wal. sprzedaży;Vat sprz.\n"
         "Taśma;7,0000;m;1,01;1 020,00;N-1;;1 101,60;;8\nSznur;1,0000;m;1,00;2,00;N-2;;2,16;EUR;8\n"},
        folder + "/a.csv");
    desk.open(IMPORTCSV_BRW);
    desk.press("Wybierz plik");
    desk.answerWith(folder + "/a.csv");
    EXPECT_EQ(desk.rows("", {"J.m.", "VAT", "Cena zakupu", "Cena sprzedaży", "Powód pominięcia"}),
              "m | 8 | 1,01 | 1 020,00 | \nm | 8 | 1,00 | 2,00 | cena sprzedaży w walucie\n");
    EXPECT_TRUE(desk.has("Tych kolumn import nie czyta: Stan, Cena sprzedaży brutto"));
    see("import_csv_naglowki");
    desk.press("Importuj");
    desk.answer("Dodano artykułów: 1. Pominięto wierszy: 1.");
    EXPECT_EQ(one<std::string>("select VAT_SPRZEDAZY || ' ' || CENA_ZAKUPU_NETTO || ' ' || CENA_NETTO from ARTYKUL a, CENA_ARTYKULU c"
                               " where INDEKS_KATALOGOWY='N-1' and c.ID_ARTYKULU=a.ID_ARTYKULU and c.ID_CENY=a.ID_CENY_DOM"),
              "8 1.01 1020.0");
}

TEST_F(Vestran, PicturesAreImportedShownAndRemoved)
{
    mark({sample::cement});
    std::string index = one<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}", sample::cement);
    auto operate = [&](text name) { desk.open([name] { ZDJECIAOPERACJEGRUPOWE(name, "ARTYKUL_BLOB", MarkKind::articles); }); };
    operate("UsunZdjecia");
    desk.answer("Czy usunąć", "Tak");
    desk.answer("Usunięto");
    BLOBTOPLIK({std::string("\x89PNG\0'", 6)}, folder + "/" + pictureName(index) + ".png");
    operate("ImportZdjecia");
    desk.answerWith(folder);
    desk.answer("Wczytano zdjęć: 1.");
    EXPECT_EQ(pictureOf(picturesOf(index).at(0)).bytes.size(), 6u);
    EXPECT_TRUE(one<bool>("select JEST_ZDJECIE from ARTYKUL where ID_ARTYKULU={}", sample::cement));
    int viewer = desk.open([] { ZDJECIA_VIEWER("ARTYKUL_BLOB", sample::cement, GLO::WATEKAPP); });
    EXPECT_TRUE(desk.has("Zdjęcie 1 z 1"));
    see("zdjecia");
    desk.press("Następny artykuł");
    desk.run([&] {
        GLO::KONTEKST = "Zamknij";
        post(Event::Scanned, viewer);
    });
    EXPECT_THAT(desk.hostEvents, testing::ElementsAre(Event::Next, Event::ViewerClosed));
}

TEST_F(Vestran, OnlyOwnSettingsWithoutTheRight)
{
    desk.loginAs(sample::guest);
    desk.open(editSettings);
    desk.choose("Kolejność wydawania dostaw");
    desk.press("Popraw");
    desk.answer("Brak uprawnień");
    desk.choose("Przyjęcie przesunięcia jest odłożone");
    desk.press("Popraw");
    desk.menu("Tak");
    see("ustawienia");
    EXPECT_EQ(POBIERZPARAMKONF("u", "OdlozonyMP"), "1");
    desk.fill("Szukaj", "dni na ");
    EXPECT_EQ(desk.field("Szukaj"), "dni na ");  // its blank stays, as more is typed
    desk.keys("zafakt");
    desk.press("Popraw");
    desk.type("Wartość", "7");
    see("ustawienie");
    desk.press("Zapisz");
    EXPECT_EQ(settingNumber("u", "DMDniDoFaktury"), 7);
}

TEST_F(Vestran, SettingsShowAndTakeNamesAndDaysInPlaceOfNumbers)
{
    desk.open(editSettings);
    EXPECT_FALSE(contains(desk.rows(), "select "));
    desk.choose("Kontrahent nowego RW");
    desk.press("Popraw");
    desk.choose("Budomex");
    desk.press("Wybierz");
    EXPECT_EQ(settingNumber("s", "PropKontrRW"), sample::customer);
    EXPECT_TRUE(contains(desk.selected("Wartość"), "Budomex"));

    desk.choose("Początek pełnego zakresu dat");
    desk.press("Popraw");
    desk.type("Data", "2024-02-30");
    desk.answer("Nieprawidłowa data");
    desk.type("Data", "2024-02-29");
    desk.press("Zapisz");
    EXPECT_EQ(desk.selected("Wartość"), "2024-02-29");

    desk.choose("sztuka");
    desk.press("Popraw");
    desk.menu("kilogram");
    EXPECT_EQ(POBIERZPARAMKONF("s", "DomJedMag"), "kg");
}

TEST_F(Vestran, NewUserGetsARightInOneWarehouse)
{
    desk.open(editUsers);
    desk.press("Dodaj");
    desk.type("Nazwa", "Nowak Jan");
    desk.type("Login", "jan");
    desk.type("Nowe hasło", "sezam");
    desk.type("Powtórz hasło", "sezam");
    see("uzytkownik");
    desk.press("Zapisz");
    EXPECT_EQ(desk.title(), "Uprawnienia: Nowak Jan") << "without them he could only log in";
    desk.pick("Magazyn", GLO::NAZWA_MAGAZYNU);
    desk.choose("Usuwanie");
    desk.key(Key::Space);
    see("uprawnienia");
    desk.press("Zamknij");
    see("uzytkownicy");
    desk.press("Zamknij");
    auto [user, hash] = rows<ref, std::string>("select ID_UZYTKOWNIKA, HASLO from UZYTKOWNIK where LOGIN='jan'").at(0);
    EXPECT_TRUE(passwordMatches("sezam", hash));
    desk.loginAs(user);
    EXPECT_TRUE(may("SYS", sample::thirdWarehouse)) << "may log in without being given anything";
    EXPECT_TRUE(may("UDokMag", sample::mainWarehouse));
    EXPECT_FALSE(may("UDokMag", sample::secondWarehouse));
    for (auto editor :
         {editUsers, editAdditionalFields, editFunctionPasswords, editSlots, editAdditionalOperations, editAdditionalTables}) {
        desk.open(editor);
        desk.answer("Brak uprawnień");
    }
}

TEST_F(Vestran, RunLogShowsOnlyItsContext)
{
    desk.company.db.execute("insert into LOG_WYKONANIA (ID_SESJI, KONTEKST, DATA_CZAS, OPIS) values ({}, 'A', 1.5, 'pominięto'),"
                            " ({}, 'B', 1.5, 'inne')",
                            sample::administrator, sample::administrator);
    desk.open([] { LOG_WYKONANIA("A"); });
    EXPECT_EQ(desk.rows(), "1900-01-02 12:00 | pominięto\n");
}
