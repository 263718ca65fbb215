// From the list through the forms that it opens, and back.
#include "dokument/commercial_form/fixture.hpp"
#include "platform/common/printouts/files.hpp"

namespace {

using namespace sample;

class ListAndForms : public InvoiceForm {
protected:
    static constexpr auto documents = "Pozostało", listTitle = "Lista dokumentów handlowych";

    void openListOn(ref document)
    {
        invoice = document;
        desk.open(DOKUMENT_HANDLOWY_BRW);
        desk.choose(header("NUMER"), documents);
        desk.wait(10);
    }
    void saveToList()
    {
        desk.press("2) Informacje nagłówkowe");
        desk.key(Key::F10);
        if (desk.box()) desk.answer("wystawcy", "Tak");  // about the bank account
        ASSERT_EQ(desk.title(), listTitle) << desk.question();
    }
    void menu(text item) { desk.menu(item, documents); }
};

TEST_F(ListAndForms, EverySlotRunsInItsTurnWithItsDocument)
{
    const auto slot = [&](const std::string& code, const std::string& told = "''") {
        db.execute(
            "insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ({}, {}, 1)", "XGHL" + code,
            sqlText("update MAGAZYN set MIEJSCE_WYSTAWIENIA=MIEJSCE_WYSTAWIENIA || {} || " + told
                        + " || ' ' where ID_MAGAZYNU={} and ($IdObiektu=(select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY))",
                    code.substr(0, 3), secondWarehouse));
    };
    const auto ran = [&] {
        const auto told = db.value<std::string>("select MIEJSCE_WYSTAWIENIA from MAGAZYN where ID_MAGAZYNU={}", secondWarehouse);
        db.execute("update MAGAZYN set MIEJSCE_WYSTAWIENIA='' where ID_MAGAZYNU={}", secondWarehouse);
        return CLIP(told);
    };
    for (auto code : {"YD1", "YP1", "YA1", "Przed1111_000_BLOKDOK", "Po1111_000_BLOKDOK"}) slot(code);
    slot("YD2", "'=' || $CzyDodano");
    slot("YP2", "'=' || $CzyPoprawiono");
    slot("YA2", "'=' || $CzyDodano || $CzyPoprawiono || $CzyUsunieto || $RodzajZdarzenia");
    openListOn(invoices.invoice({{cement}}));
    ran();

    desk.key(Key::Shift + Key::F7);
    desk.choose("FV-Faktura sprzedaży", "Typy dokumentów");
    desk.key(Key::Insert);
    findInvoice();
    EXPECT_EQ(header("SYGNATURA, KONTRAHENT"), "FV|Budomex");
    add("Cement", "2");
    saveToList();
    EXPECT_EQ(ran(), "YD1 YA1 YD2=1 YA2=1001");
    EXPECT_EQ(desk.selected(documents), "49,20");

    desk.key(Key::F2);
    desk.key(Key::Esc);
    EXPECT_EQ(ran(), "YP1 YA1 YP2=0 YA2=0002");
    menu("Zablokowanie dokumentu");
    EXPECT_EQ(ran() + header("DOK_ZABLOKOWANY"), "Prz Po11");
}

TEST_F(ListAndForms, CurrentPricesComeOnlyWithTheSavedChange)
{
    openListOn(invoices.invoice({{cement, 10, 17}}));
    desk.key(Key::Ctrl + Key::F2);
    desk.answer("na aktualne z cennika?", "Tak");
    EXPECT_EQ(totals(), "200,00 + 46,00 = 246,00");
    desk.key(Key::Esc);
    if (desk.box()) desk.answer(unsavedQuestion, "Nie");
    EXPECT_EQ(amounts(), "170|209.1|209.1");

    desk.key(Key::Ctrl + Key::F2);
    desk.answer("na aktualne z cennika?", "Tak");
    saveToList();
    EXPECT_EQ(amounts(), "200|246|246");
}

TEST_F(ListAndForms, AChainBeginsInAnEmptyWindowAndItsGoodsNeedTheRightToIssue)
{
    openListOn(invoices.invoice({{cement}}));
    desk.key(Key::Ctrl + 'Z');
    EXPECT_EQ(desk.title() + desk.rows(), "Faktury zaliczkowe");
    desk.key(Key::Insert);
    desk.fill("Kontrahent", "Budomex");
    desk.key(Key::Enter);
    desk.key(Key::Enter);
    findInvoice();
    add("Cement", "10");
    desk.type("Wpłata bieżąca", "246");
    desk.key(Key::F10);
    EXPECT_EQ(desk.title(), "Dokumenty powiązane z fakturą zaliczkową " + header("NUMER"));
    EXPECT_EQ(desk.field("Pozostało brutto"), "0,00");
    desk.key(Key::Esc);
    desk.key(Key::Esc);

    desk.loginAs(guest);
    open([this] { FZAL_BRW(invoice); });
    desk.press("Generuj WZ/SU do f.zal.");
    desk.answer("Czy wystawić dokument magazynowy?", "Tak");
    desk.answer("Brak uprawnień na dodawanie dokumentów magazynowych!");
    EXPECT_EQ(clerk.stock(cement), 149);
}

TEST_F(ListAndForms, AnImportedInvoiceInACurrencyIsResumedAndSaved)
{
    const std::string file = documentPath("faktura", "xml");
    openListOn(invoices.invoice({{cement, 3, 7.77}}, {.type = type::FW, .currency = "EUR"}));
    const std::string before = header("SYM_WAL, WARTOSC_NETTO_WAL, WARTOSC_NETTO");
    desk.key(Key::Shift + Key::Space);
    for (auto [operation, told] :
         {std::pair{"Eksport dokumentów do pliku XML", "Zapisano"}, {"Import dokumentów z pliku XML", "Zaimportowano"}}) {
        menu(operation);
        desk.answerWith(file);
        if (told == text("Zaimportowano")) desk.answer("są już w programie", "Tak");
        desk.answer(told);
    }
    findInvoice();
    desk.key(Key::Ctrl + Key::Home);  // it has no number yet
    desk.key(Key::F2);
    saveToList();
    EXPECT_EQ(header("FLAGA_STANU, SYM_WAL, WARTOSC_NETTO_WAL, WARTOSC_NETTO"), "0|" + before);
}

TEST_F(ListAndForms, TabsShowOrdersAndAdditionalTablesAndExciseFollowsTheInvoice)
{
    const ref order = clerk.order({{cable, 5}}), sale = invoices.invoice({{cable}, {cable}});
    const auto change = [&](const std::string& columns) {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + columns + " where ID_DOK_HANDLOWEGO={}", sale);
    };
    change(sqlText("AKCYZA=1, ID_POZ_ZAM=(select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA={})", order));
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT) values (77, 'Dokument_handlowy', 'Plomby', {})",
               "80 left~Plomba~@s50@");
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (77, {}, 'P-1')", std::to_string(sale));
    openListOn(sale);
    desk.menu("Plomby", "Kliknij prawym klawiszem myszy aby wybrać inną tabelę.");
    EXPECT_EQ(desk.rowsOnTab("Plomba"), "P-1\n");
    EXPECT_EQ(desk.rowsOnTab("Priorytet", {"Numer"}),
              db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order) + "\n");
    menu("Dokumenty dostawy akcyzowej");
    desk.answer("Wygenerowano dokumenty dostawy akcyzowej numer:");
    desk.answer("Czy wydrukować dokumenty dostaw akcyzowych?", "Tak");
    EXPECT_EQ(desk.opened.size(), 1u);
    change("ID_POZ_ZAM=null");
}

}
