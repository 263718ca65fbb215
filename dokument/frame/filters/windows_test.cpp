#include "dokument/filters.hpp"
#include "dokument/frame/filters/criteria.hpp"
#include "dokument/warehouse.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/filters.hpp"
#include "platform/tables/globals.hpp"
#include <gtest/gtest.h>

using namespace document_filter;

namespace {

class DocumentFilters : public testing::Test {
protected:
    ~DocumentFilters() noexcept override = default;
    void open(std::string (*filter)(byte))
    {
        desk.open([this, filter] {
            condition = filter(0);
            response = GLOBALRESPONSE;
        });
    }
    void pickRow(text cell)
    {
        desk.choose(cell);
        desk.press("Wybierz");
    }
    void saveAs(text name)
    {
        desk.key(Key::Insert);
        desk.type("Nazwa filtra", name);
        desk.press("Zapisz");
    }
    void lookAt(std::string name, std::initializer_list<text> pages)
    {
        for (text page : pages) {
            desk.press(page);
            EXPECT_EQ(desk.flaws(), "") << page;
            desk.picture(name + page[0]);
        }
    }
    // Every field gets a value of its own that the window has no reason to drop.
    template <class Criteria> void expectSavedWhole(std::string (*filter)(byte), Criteria& kept)
    {
        Record fields(kept);
        for (std::size_t i = 0; i < fields.size(); ++i) {
            Field field = fields.field(i);
            if (field.type().kind == Kind::Text) field.set("<" + std::to_string(i) + "'ż");
            else field.set(std::int64_t(field.type().kind == Kind::Date ? 81000 + i : 1));
        }
        if constexpr (requires { kept.DOKSER; }) kept.DOKSER = kept.ofTemplate;
        kept.TYP.clear();
        kept.ID_FILTRAF8 = 0;
        kept.TAB_USE[9] = "ostatnie";
        kept.KWOTADO = 1234567.89;
        Criteria given = kept;

        open(filter);
        saveAs("wszystko");
        desk.key(Key::Ctrl + 'K');
        desk.key(Key::F10);
        EXPECT_EQ(condition, "");
        open(filter);
        desk.key(Key::F8);
        pickRow("wszystko");
        desk.key(Key::F10);
        EXPECT_GT(kept.ID_FILTRAF8, 0);
        given.ID_FILTRAF8 = kept.ID_FILTRAF8;
        EXPECT_EQ(GRUPADOXML(kept), GRUPADOXML(given));
    }

    Desk desk;
    std::string condition;
    byte response = 0;
};

TEST_F(DocumentFilters, BothFitTheScreen)
{
    open(FiltrDokMag);
    EXPECT_EQ(desk.focus(), "dowolne");
    EXPECT_FALSE(desk.enabled("Zapisz lub edytuj ustawienia filtra"));
    lookAt("filtrdokmag", {"1) Dane podstawowe", "2) Zakresy", "3) Uwagi, wyróżnik, dostawa", "4) Pozycje, inne", "5) Akcyza"});
    EXPECT_FALSE(desk.enabled("zaksięgowane w Varnie"));
    desk.key(Key::Esc);
    desk.company.db.execute("create table NAG_DOK (id_firmy)");
    open(FiltrDokHandl);
    lookAt("filtrdokhandl", {"1) Dane podstawowe", "2) Zakresy, inne", "3) Pozycje", "4) Dokumenty seryjne, wyróżnik, marża"});
    EXPECT_TRUE(desk.enabled("nie zaksięgowane w Varnie"));
}

TEST_F(DocumentFilters, OnlyConfirmedCriteriaAreKept)
{
    open(FiltrDokMag);
    desk.fill("Magazynowego", "0001");
    desk.key(Key::F10);
    EXPECT_EQ(std::tie(condition, response), std::tuple("A.NUMER LIKE '%0001%'", 1));

    open(FiltrDokMag);
    desk.type("Magazynowego", "0002");
    desk.press("Anuluj");
    EXPECT_EQ(std::tie(condition, response), std::tuple("", 2));
    EXPECT_EQ(FiltrDokMag(1), "A.NUMER LIKE '%0001%'");
    EXPECT_EQ(FiltrDokHandl(1), "");
    clearWarehouseCriteria();
    EXPECT_EQ(FiltrDokMag(1), "");
}

TEST_F(DocumentFilters, ASavedWarehouseFilterComesBackWhole) { expectSavedWhole(FiltrDokMag, GLOFM); }
TEST_F(DocumentFilters, ASavedCommercialFilterComesBackWhole) { expectSavedWhole(FiltrDokHandl, GLOFH); }

TEST_F(DocumentFilters, ASavedFilterIsChangedAndChosenByTheList)
{
    open(FiltrDokMag);
    desk.press("asortyment");
    desk.type("Nazwa asortymentu", "cement portlandzki 25 kg");
    saveAs("cement");
    EXPECT_TRUE(desk.has("Filtr cement"));
    desk.press("przeterminowane");
    desk.key(Key::F2);
    desk.press("Zapisz");
    desk.key(Key::Insert);
    desk.press("Anuluj");
    EXPECT_TRUE(desk.has("Filtr cement"));
    desk.key(Key::Esc);

    bool chosen = false;
    desk.open([&] { chosen = chooseSavedWarehouseCriteria(); });
    EXPECT_EQ(desk.rows(), "cement\n");
    pickRow("cement");
    EXPECT_TRUE(chosen);
    open(FiltrDokMag);
    EXPECT_EQ(desk.field("Nazwa asortymentu"), "Cement portlandzki 25 kg");
    EXPECT_EQ(desk.field("asortyment") + desk.field("przeterminowane"), "11");
    desk.key(Key::Ctrl + 'K');
    EXPECT_TRUE(desk.has("( filtr bez nazwy )"));
    EXPECT_EQ(desk.field("Nazwa asortymentu") + desk.field("dowolny"), "1");
}

TEST_F(DocumentFilters, ATypeIsTypedOrPicked)
{
    open(FiltrDokMag);
    EXPECT_FALSE(desk.enabled("Sygnatura"));
    desk.press("o wybranej sygnaturze");
    desk.type("Sygnatura", "wz");
    EXPECT_EQ(desk.field("Sygnatura"), "WZ");
    desk.picture("filtrdokmag_typ");
    desk.type("Sygnatura", "XY");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Sygnatura"), "");
    EXPECT_TRUE(desk.control("Sygnatura").number == desk.window().focus);
    desk.type("Sygnatura", "XY");
    pickRow("PW");
    EXPECT_EQ(desk.field("Sygnatura"), "PW");

    desk.press("wybranego rodzaju");
    desk.press("Wybierz rodzaj dokumentu");
    pickRow("RW");
    desk.fill("Rodzaj", "przychód");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFM.SYGN + "|" + GLOFM.TYP, "|Przychód");

    GLOFH.WG_TYPU_SYGN = GLOFH.byKind;
    open(FiltrDokHandl);
    EXPECT_EQ(desk.field("dowolne"), "1");
    desk.press("o wybranej sygnaturze");
    desk.press("Wybierz typ dokumentu");
    pickRow("FZ");
    EXPECT_EQ(desk.field("Sygnatura"), "FZ");
    desk.press("wybranego rodzaju");
    desk.pick("Rodzaj", "korekta zakupu");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFH.SYGN + "|" + GLOFH.TYP, "|kz");
}

TEST_F(DocumentFilters, OneArticleCriterionStandsAtATime)
{
    open(FiltrDokMag);
    desk.press("asortyment");
    desk.press("Wybierz asortyment");
    pickRow("Cegła pełna");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFM.ASORTYMENT, sample::bricks);

    open(FiltrDokMag);
    desk.press("Wybierz asortyment");
    desk.key(Key::Space);
    desk.press("Wybierz");
    desk.answer("", "Tak");
    desk.key(Key::F10);
    open(FiltrDokMag);
    EXPECT_EQ(desk.field("Nazwa asortymentu"), "Zaznaczone");
    desk.fill("Nazwa asortymentu", "Zaznaczone");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(desk.company.db.value<int>("select count(*) from ZAZNACZONE where UZYCIE={}", std::int64_t(GLOFM.ASORTYMENT)), 1);

    auto [category, name] =
        desk.company.db.select<ref, std::string>("select ID_KATEGORII, NAZWA from KATEGORIA_ARTYKULU where ID_MAGAZYNU=1").back();
    open(FiltrDokMag);
    desk.press("kategorię");
    desk.type("Nazwa kategorii", "nie ma takiej");
    pickRow(name);
    desk.key(Key::F10);
    EXPECT_EQ(std::tuple(GLOFM.ASORTYMENT, GLOFM.KATEGORIA), std::tuple(0, category));

    open(FiltrDokMag);
    desk.type("Nazwa kategorii", "");
    desk.key(Key::F10);
    EXPECT_EQ(condition, "");

    auto [branch, branchName] =
        desk.company.db
            .select<ref, std::string>("select ID_KATEGORII_TREE, NAZWA from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU=1 order by 1")
            .at(1);
    open(FiltrDokHandl);
    desk.press("kategorię drzewiastą");
    desk.press("Wybierz kategorię wielopoziomową");
    pickRow(branchName);
    EXPECT_EQ(desk.field("Nazwa kategorii drzewiastej"), branchName);
    desk.key(Key::F10);
    EXPECT_EQ(GLOFH.KATEGORIA_TREE, branch);
}

TEST_F(DocumentFilters, TheKeyboardAloneSetsTheUsualCriteria)
{
    open(FiltrDokMag);
    for (int key : {Key::Down, Key::Enter}) desk.key(key);
    desk.keys("pz");
    for (int key : {Key::Enter, Key::Down, Key::Enter}) desk.key(key);
    desk.keys("Transport");
    desk.key(Key::Enter);
    desk.keys("12");
    desk.key(Key::F10);
    EXPECT_EQ(std::tuple(GLOFM.SYGN, GLOFM.ASORTYMENT, GLOFM.NUMER_DOK), std::tuple("PZ", sample::transport, "12"));
}

TEST_F(DocumentFilters, TheBoundsOfTheValueFollowEachOther)
{
    open(FiltrDokMag);
    desk.press("Wartość");
    desk.type("Wartość do", "50");
    desk.type("Wartość od", "100");
    EXPECT_EQ(desk.field("Wartość do"), "100,00");
    desk.press("brutto");
    desk.fill("Wartość do", "80");
    desk.key(Key::F10);
    EXPECT_EQ(std::tuple(GLOFM.KWOTAOD, GLOFM.KWOTADO, GLOFM.BRUTTO), std::tuple(80, 80, 1));

    open(FiltrDokMag);
    desk.press("Wartość");
    desk.key(Key::F10);
    EXPECT_EQ(std::tuple(GLOFM.KWOTAOD, GLOFM.KWOTADO, GLOFM.BRUTTO), std::tuple(0, 0, 0));
}

TEST_F(DocumentFilters, PeriodsFillTheirDays)
{
    const std::pair<text, text> periods[] = {
        {"inny", "2024-06-14 2024-06-14"},
        {"ostatni tydzień", "2024-06-07 2024-06-14"},
        {"bieżący dzień", "2024-06-14 2024-06-14"},
        {"bieżący miesiąc", "2024-06-01 2024-06-30"},
        {"bieżący rok", "2024-01-01 2024-12-31"},
        {"luty", "2024-02-01 2024-02-29"},
        {"grudzień", "2024-12-01 2024-12-31"},
        {"inny", "2024-12-01 2024-12-31"},
        {"pełny zakres", " "},
    };
    for (auto [period, expected] : periods) {
        open(FiltrDokMag);
        desk.pick("Daty VAT: okres", period);
        EXPECT_EQ(desk.enabled("Daty VAT: od"), period != "pełny zakres");
        desk.key(Key::F10);
        EXPECT_EQ(isoDate(GLOFM.DATA_VAT_OD) + " " + isoDate(GLOFM.DATA_VAT_DO), expected) << period;
    }

    GLOFM.DATAVATOKRES = GLOFM.DHZAKRESOKRES = "bieżący rok";
    open(FiltrDokMag);
    EXPECT_FALSE(desk.enabled("Daty VAT: od"));
    desk.type("Daty od", "2024-03-01");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFM.DHZAKRESOKRES, "bieżący rok");

    open(FiltrDokMag);
    desk.pick("Daty VAT: okres", "bieżący dzień");
    desk.type("Daty VAT: od", "2024-03-05");
    desk.type("Daty VAT: do", "2024-03-05");
    desk.key(Key::F10);
    FiltrDokMag(1);
    EXPECT_EQ(isoDate(GLOFM.DATA_VAT_OD) + " " + isoDate(GLOFM.DATA_VAT_DO), "2024-03-05 2024-03-05") << "it was typed";
}

TEST_F(DocumentFilters, ADayEnteredByHandMakesACommercialPeriodOther)
{
    open(FiltrDokHandl);
    desk.pick("Daty sprzedaży/zakupu: okres", "bieżący miesiąc");
    desk.type("Daty sprzedaży/zakupu: od", "2024-06-10");
    desk.pick("Daty PZ / WZ: okres", "maj");
    desk.press("Wybierz: Daty PZ / WZ od");
    desk.answerWith(std::to_string(dateOf(2024, 5, 5)));
    desk.pick("Daty VAT: okres", "maj");
    desk.press("Wybierz: Daty VAT od");
    desk.answerWith("");
    desk.pick("Faktury", "zaliczkowe na 100%");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFH.ZAKRESOKRES + isoDate(GLOFH.ZAKRESDATAOD) + isoDate(GLOFH.ZAKRESDATADO), "inny2024-06-102024-06-30");
    EXPECT_EQ(GLOFH.WPLYWOKRES + isoDate(GLOFH.WPLYWDATAOD) + GLOFH.DATAVATOKRES, "inny2024-05-05maj");

    open(FiltrDokHandl);
    EXPECT_EQ(desk.field("Faktury"), "zaliczkowe na 100%");
    EXPECT_TRUE(desk.enabled("Daty sprzedaży/zakupu: do"));
    desk.key(Key::Ctrl + 'K');
    EXPECT_EQ(desk.field("Daty sprzedaży/zakupu: okres"), "pełny zakres");
    EXPECT_FALSE(desk.enabled("Daty sprzedaży/zakupu: do"));
}

TEST_F(DocumentFilters, MarkedWarehousesWinOverTheChosenOne)
{
    const std::string second = desk.company.db.value<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU=2");
    open(FiltrDokHandl);
    desk.press("Magazyn");
    pickRow(second);
    EXPECT_EQ(desk.field("Nazwa magazynu"), second);
    desk.press("Wybierz magazyn");
    desk.key(Key::Space);
    pickRow(second);
    EXPECT_EQ(desk.field("Nazwa magazynu"), "Zaznaczone magazyny");
    desk.press("Wybierz magazyn");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Nazwa magazynu"), "Zaznaczone magazyny");
    desk.fill("Nazwa magazynu", second);
    desk.key(Key::F10);
    EXPECT_EQ(condition, "A.ID_MAGAZYNU=2");
}

TEST_F(DocumentFilters, TickedBoxesOpenTheirPickers)
{
    auto first = [&](text query) { return desk.company.db.value<std::string>(query); };
    open(FiltrDokMag);
    desk.press("Magazyn");
    pickRow(first("select NAZWA from MAGAZYN where ID_MAGAZYNU=2"));
    desk.press("Pracownik");
    pickRow(first("select NAZWISKO from PRACOWNIK where ID_PRACOWNIKA=2"));
    desk.press("Odebrał");
    desk.key(Key::Esc);
    EXPECT_EQ(desk.field("Odebrał"), "1");
    desk.type("Osoba odbierająca", "Nowak");
    desk.press("Wybierz: Forma dostawy");
    pickRow(first("select NAZWA from FORMA_DOSTAWY"));
    desk.key(Key::F10);
    EXPECT_EQ(std::tuple(GLOFM.ID_MAGAZYNU_DOC, GLOFM.ID_PRACOWNIKA, GLOFM.ODEBRAL), std::tuple(2, 2, "Nowak"));
    EXPECT_EQ(GLOFM.FORMA_DOSTAWY, first("select NAZWA from FORMA_DOSTAWY"));

    open(FiltrDokMag);
    for (text box : {"Magazyn", "Pracownik", "Odebrał"}) desk.press(box);
    desk.type("Forma dostawy", "");
    desk.key(Key::F10);
    EXPECT_EQ(condition, "");

    open(FiltrDokHandl);
    desk.press("Wybierz: Forma płatności");
    pickRow("przelew");
    desk.press("seryjne wg szablonu o numerze");
    desk.type("Numer szablonu", "7");
    desk.press("seryjne");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFH.FORMA_PLAT + GLOFH.NRSZABLONU, "przelew");
}

TEST_F(DocumentFilters, AdditionalFieldsAndTablesAreAskedByTheirKeys)
{
    Server& db = desk.company.db;
    ref plain = desk.company.issue({{sample::cement}}), wanted = desk.company.issue({{sample::cement}});
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) "
               "values ('Dokument_magazynowy', 9, 'Trasa', 1), ('Pozycja_dokumentu_magazynowego', 9, 'Regał', 1)");
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT) values (900, 'Dokument_magazynowy', 'Atesty', {})",
               formatOfColumns({"Atest"}));
    db.execute("update DOKUMENT_MAGAZYNOWY set POLE9='północ' where ID_DOK_MAGAZYNOWEGO in ({},{})", plain, wanted);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set POLE9='R1' where ID_DOK_MAGAZYNOWEGO in ({},{})", plain, wanted);
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (900, {}, 'A/1')", std::to_string(wanted));

    open(FiltrDokMag);
    auto ask = [&](int key, text field, text value) {
        desk.key(key);
        desk.type(field, value);
        desk.key(Key::F10);
    };
    ask(Key::Ctrl + 'P', "Trasa", "północ");
    ask(Key::Ctrl + Key::Shift + 'P', "Regał", "R1");
    ask(Key::Ctrl + 'T', "Atest", "A/1");
    EXPECT_EQ(desk.field("Pola dodatkowe") + desk.field("Tabele dodatkowe") + desk.field("Pola dodatkowe pozycji"), "111");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFM.TAB_USE[8] + GLOFM.TAB_USE_POZ[8], "północR1");
    EXPECT_EQ(db.value<std::string>("select group_concat(A.ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY_V A where " + condition),
              std::to_string(wanted));
}

TEST_F(DocumentFilters, TheListOfWarehouseDocumentsShowsWhatPassesAndKeepsIt)
{
    std::string number = desk.company.number(desk.company.issue({{sample::paint}}));
    auto openList = [&] { desk.open([] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); }); };
    openList();
    desk.key(Key::F8);
    desk.press("o wybranej sygnaturze");
    desk.type("Sygnatura", "WZ");
    desk.press("asortyment");
    desk.fill("Nazwa asortymentu", "Farba akrylowa biała 10 l");
    desk.key(Key::F10);
    EXPECT_EQ(desk.rows("Data VAT", {"Numer"}), number + "\n");
    desk.closeBox();
    openList();
    EXPECT_EQ(desk.rows("Data VAT", {"Numer"}), number + "\n");
}

TEST_F(DocumentFilters, AScannedCodeLandsInItsFieldOnAnyTab)
{
    open(FiltrDokMag);
    desk.type("Magazynowego", "7");
    desk.scan("EGZ-123");
    EXPECT_EQ(desk.focus(), "Kod egzemplarza");
    desk.key(Key::F10);
    EXPECT_EQ(GLOFM.KOD_EGZEMPLARZOWY + GLOFM.NUMER_DOK, "EGZ-1237");
}

}
