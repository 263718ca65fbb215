#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"
#include <filesystem>

using namespace sample;

namespace {

class WarehouseFormOperations : public WarehouseForm {
protected:
    void SetUp() override { openChange(clerk.issue({{cement, 2}, {paint, 1}, {cable, 4}})); }
    void markFirstTwo()
    {
        desk.key(Key::Space);
        desk.key(Key::Space);
    }
};

}

TEST_F(WarehouseFormOperations, MarginsFollowTheOrderOfThePositions)
{
    desk.menu("Specyfikacja marży");
    EXPECT_EQ(desk.rows("", {"Zysk netto"}), "16,00\n40,00\n6,00\n");
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}

TEST_F(WarehouseFormOperations, GroupChangeTakesTheMarkedPricesOrAllAndIsCancelledWithTheDocument)
{
    auto raise = [&](text percent) {
        desk.key(Key::Ctrl + 'Z');
        desk.fill("Wartość", percent);
        desk.key(Key::F10);
    };
    raise("10");
    markFirstTwo();
    raise("-50");
    EXPECT_EQ(desk.rows("Lp", {"Cena netto"}) + desk.field("Netto"), "11,00\n55,00\n3,85\n92,40");
    abandon();
    EXPECT_EQ(db.value<decimal>("select sum(CENA_NETTO) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", document),
              123.5);
}

TEST_F(WarehouseFormOperations, SerialNumberGoesToTheHighlightedOrTheMarked)
{
    auto describe = [&](text serial) {
        desk.key(Key::Ctrl + Key::Shift + 'O');
        desk.fill("Nr serii", serial);
        desk.key(Key::F10);
    };
    markFirstTwo();
    describe("A1");
    desk.answer("dla zaznaczonych pozycji", "Tak");
    desk.key(Key::Minus);
    describe("B2");
    EXPECT_EQ(desk.rows("Lp", {"Nr serii"}), "A1\nA1\nB2\n");
    abandon();
    EXPECT_EQ(db.value<int>("select count(*) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where NR_SERII in ('A1', 'B2')"), 0);
}

TEST_F(WarehouseFormOperations, AdditionalFieldsOfPositionsAndDocumentAreKept)
{
    db.execute("delete from KLASYFIKATOR_POLE");
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE, WYMAGANE)"
               " values ('Pozycja_dokumentu_magazynowego', 1, 'Kolor', 1, 0), ('Dokument_magazynowy', 2, 'Kierowca', 1, 1)");
    desk.key(Key::Ctrl + Key::Shift + 'G');
    desk.answer("Proszę zaznaczyć przynajmniej jedną pozycję dokumentu!");
    markFirstTwo();
    for (auto [letter, colour] : {std::pair{'G', "szary"}, {'P', "biały"}}) {
        desk.key(Key::Ctrl + Key::Shift + letter);
        desk.fill("Kolor", colour);
        desk.key(Key::F10);
    }
    EXPECT_EQ(shown(db.run("select POLE1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where POLE1<>'' order by ID_POZ_DOK_MAG")),
              "szary; szary; biały");
    desk.key(Key::F10);
    desk.answer("Kierowca");
    desk.fill("Kierowca", "Nowak");
    desk.key(Key::F10);
    desk.key(Key::F10);
    desk.press("Anuluj");  // the printout
    EXPECT_EQ(header("POLE2, FLAGA_STANU"), "Nowak|0");
}

TEST_F(WarehouseFormOperations, ExportedPositionsAreImportedOntoAnotherDocument)
{
    const std::string file = clerk.file() + ".xml", exported = quantities();
    desk.key(Key::Shift + Key::F6);
    desk.answerWith(file);
    desk.answer("Zapisano plik");
    desk.key(Key::Esc);
    openNew("WZ", customer);
    desk.key(Key::Shift + Key::F5);
    desk.answerWith(file);
    desk.answer("Zaimportowano pozycji: 3");
    std::filesystem::remove(file);
    EXPECT_EQ(quantities() + desk.field("Netto"), exported + "154,00");
    abandon();
}

TEST_F(WarehouseForm, TablesOpenForTheHighlightedPosition)
{
    db.execute("insert into TABELA_DODATKOWA (TABELA, NAZWA, FORMAT)"
               " values ('Pozycja_dokumentu_magazynowego', 'Atesty', '80 left~Atest~@s50@')");
    openChange(clerk.issue({{cement, 2}, {paint, 1}}));
    desk.choose("Farba");
    desk.key(Key::Ctrl + 'T');
    desk.key(Key::Insert);
    desk.fill("Atest", "PZH 1");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    EXPECT_EQ(db.value<ref>("select ID_NADRZEDNEGO from TABELA_DODATKOWA_WIERSZ where P1='PZH 1'"), clerk.positions(document).at(1));
    desk.key(Key::Esc);
}

TEST_F(WarehouseFormOperations, SerialNumberStaysWithItsDocumentWhenAnotherOneHadTheFocus)
{
    const ref edited = document;
    markFirstTwo();
    desk.key(Key::Ctrl + Key::Shift + 'O');
    desk.type("Nr serii", "A1");
    open(FormMode::view, clerk.issue({{bricks, 1}}));
    desk.key(Key::Space);
    desk.activate("Opis pozycji");
    desk.key(Key::F10);
    desk.answer("dla zaznaczonych pozycji", "Tak");
    EXPECT_EQ(shown(db.query("select ID_DOK_MAGAZYNOWEGO = {} from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where NR_SERII='A1'", edited)), "1; 1");
    desk.activate("Edycja dokumentu");
    abandon();
}

TEST_F(WarehouseFormOperations, AdditionalFieldAloneIsAnUnsavedChange)
{
    db.execute("delete from KLASYFIKATOR_POLE");
    db.execute(
        "insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ('Dokument_magazynowy', 2, 'Kierowca', 1)");
    desk.key(Key::Ctrl + 'P');
    desk.fill("Kierowca", "Nowak");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    desk.answer(unsavedQuestion, "Tak");
    EXPECT_EQ(header("FLAGA_STANU, POLE2"), "0|Nowak");
}

TEST_F(WarehouseFormOperations, ArticleOfThePositionIsShown)
{
    desk.menu("Podgląd pozycji asortymentowej");
    EXPECT_EQ(desk.field("Nazwa artykułu"), "Cement portlandzki 25 kg");
    desk.key(Key::Esc);
    desk.key(Key::Esc);
}
