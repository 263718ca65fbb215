#include "platform/common/dialogs/editors.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/extensions/slots.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/sql.hpp"
#include <gtest/gtest.h>

namespace {

struct Peldor : testing::Test {
    ~Peldor() noexcept override {}
    void see(text name)
    {
        EXPECT_EQ(desk.flaws(), "") << name;
        desk.picture(name);
    }
    Desk desk;
};

}

TEST_F(Peldor, SlotWrittenInTheEditorRuns)
{
    desk.open([] { EDYTUJSLOTY("DOKMAG_BRW", "XGML"); });
    desk.press("Dodaj");
    desk.type("Nazwa", "Zakaz");
    desk.fill("Treść SQL", "select 0");
    desk.press("Zapisz");
    desk.answer("Kod gniazda");
    desk.type("Kod", "XGMLYU1");
    see("gniazdo");
    desk.press("Zapisz");
    see("gniazda");
    EXPECT_EQ(desk.selected("Kod"), "XGMLYU1");
    desk.run([] { EXPECT_FALSE(SLOTY_RUN("XGMLYU1", 1, 1)); });
}

TEST_F(Peldor, OperationIsDefinedAndChosen)
{
    desk.open(editAdditionalOperations);
    desk.pick("Lista", "Kontrahenci");
    desk.press("Dodaj");
    desk.type("Nazwa", "Wyczyść uwagi");
    desk.pick("Klawisz", "Ctrl+2");
    desk.fill("Treść SQL, wykonywana dla każdego zaznaczonego zapisu", "select 1");
    see("operacja");
    desk.press("Zapisz");
    desk.press("Zamknij");
    std::string code;
    desk.open([&] { code = OPERACJE_DODATKOWE("KONTR_BRW"); });
    see("operacje");
    std::string page;
    for (int word = 0; word < 2000; ++word) page += "uwagi ";
    desk.fill("Szukaj", page);
    EXPECT_EQ(desk.question(), "");
    desk.fill("Szukaj", "uwag wycz");
    desk.press("Wykonaj");
    EXPECT_TRUE(!code.empty() && SPRAWDZOPERACJEDODATKOWA("KONTR_BRW", code));
    EXPECT_EQ(TESTUJKLAWISZOPERACJI("KONTR_BRW", Key::Ctrl + '2'), code);
    EXPECT_FALSE(SPRAWDZOPERACJEDODATKOWA("ART_BRW"));
}

TEST_F(Peldor, TableIsDefinedFilledAndSearched)
{
    desk.open(editAdditionalTables);
    desk.press("Dodaj");
    desk.type("Nazwa", "Atesty");
    desk.fill("Kolumny, każda w osobnym wierszu", "Numer\nWystawca\n");
    see("tabela_definicja");
    desk.press("Zapisz");
    desk.press("Zamknij");
    desk.open([] { TABELE_DODATKOWE("Artykul", sample::cable); });
    desk.press("Dodaj");
    desk.type("Numer", "A/1");
    desk.type("Wystawca", "Instytut");
    desk.press("Zapisz");
    EXPECT_EQ(desk.rows(), "A/1 | Instytut\n");
    see("tabele_dodatkowe");
    desk.press("Zamknij");

    ref table;
    std::string condition, caption, linkType, linkColumn, view;
    desk.open([&] { condition = TABELA_DODATKOWA_UPD(table, "Artykul"); });
    desk.type("Wystawca", "instytut");
    desk.press("Zastosuj");
    EXPECT_EQ(one<std::string>("select group_concat(ID_ARTYKULU) from ARTYKUL A where " + condition), "3");
    EXPECT_EQ(one<std::string>(
                  "select group_concat(ID_NADRZEDNEGO || ' ' || P1 || ' ' || P2) from TABELA_DODATKOWA_WIERSZ where ID_TABELI={}", table),
              "3 A/1 Instytut");
    desk.run([&] { PODAJNAZWYTABDOD(table, caption, linkType, linkColumn, view); });
    EXPECT_EQ(one<std::string>("select P1 from " + view + " where ID_NADRZEDNEGO=3"), "A/1");

    desk.open(editAdditionalTables);
    desk.press("Usuń");
    desk.answer("Nie można usunąć tabeli, w której są dane!");
    desk.company.db.execute("update TABELA_DODATKOWA_WIERSZ set ID_NADRZEDNEGO='999999'");  // of an article that is no more
    desk.press("Usuń");
    desk.answer("", "Tak");
    EXPECT_EQ(one<int>("select count(*) from TABELA_DODATKOWA") + one<int>("select count(*) from TABELA_DODATKOWA_WIERSZ"), 0);
}

TEST_F(Peldor, LogShowsTheNewestChangeFirst)
{
    ref document = desk.company.receipt({{sample::cement}});
    desk.run([&] { WYKONAJOPERACJE("DOKMAG_BRW", "1111_000_BLOKDOK", MarkKind::warehouseDocuments, document); });
    desk.open([&] { LOGDOK_BRW(document, MarkKind::warehouseDocuments); });
    see("historia_zmian");
    EXPECT_EQ(desk.rows("", {"Operacja", "Opis"}), "zmiana | Zablokowanie\ndodanie | Zatwierdzenie\n");
}
