#include "dokument/warehouse/dokument_magazynowy_brw/listtest.hpp"

namespace {

using testing::HasSubstr;

TEST_F(WarehouseList, OperationsSayWhatMustBeMarked)
{
    issue("A");
    open();
    const std::pair<text, text> cases[] = {
        {"Faktura do zaznaczonych dokumentów", "dla których zamierzasz wystawić dokument handlowy"},
        {"Przesunięcie zaznaczonych przychodów", "przynajmniej jeden dokument przychodowy"},
        {"Dokument RO do zaznaczonych rozchodów", "wystawić/poprawić dokument RO"},
        {"Przekazanie do księgowania", "Nie zaznaczono żadnych"},
        {"Drukowanie etykiet adresowych", "Nie zaznaczono żadnych"},
        {"Grupowa zmiana pól dodatkowych", "operację grupową"},
        {"Eksport dokumentów MW", "eksport należy zaznaczyć"},
        {"Przeliczenie rozchodów w cenach zakupu", "tylko dla dokumentu przychodu"}};
    for (auto [operation, warning] : cases) {
        menu(operation);
        desk.answer(warning);
    }
}

TEST_F(WarehouseList, CompanysOperationRunsByItsKeyBetweenItsSlotsAndNotWhileBrowsing)
{
    ref document = issue("A");
    db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC, KASUJ_ZAZNACZENIE) values ('DOKMAG_BRW', 'OWN',"
               " 'Własna', {}, 'update DOKUMENT_MAGAZYNOWY set UWAGI=UWAGI || ''x'' where ID_DOK_MAGAZYNOWEGO=$IdObiektu', 1)", Key::F12);
    slot("XGMLPrzedOWN", "select UWAGI='' from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO=$IdObiektu");
    slot("XGMLPoOWN", "select 1, 'gotowe' as KOMUNIKAT");
    open("");
    desk.key(Key::F12);
    desk.key(Key::Esc);
    EXPECT_EQ(stored(document, "UWAGI"), "");

    open();
    mark({"A"});
    desk.key(Key::F12);
    desk.answer("gotowe");
    EXPECT_EQ(desk.selected("Uwagi") + desk.iconOf("A", ""), "xboxoff");
    desk.key(Key::F12);
    EXPECT_EQ(stored(document, "UWAGI") + desk.question(), "x");
}

TEST_F(WarehouseList, MarkedReceiptsAreIssuedInTheForm)
{
    receipt("A");
    open();
    mark({"A"});
    menu("Rozchód zaznaczonych przychodów");
    desk.choose("RW");
    desk.press("Wybierz");
    EXPECT_THAT(desk.title(), HasSubstr("Dodawanie"));
    EXPECT_EQ(clerk.available(sample::paint), 40);
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać", "Nie");

    clerk.issue({{sample::paint, 43}});
    menu("Przesunięcie zaznaczonych przychodów");
    desk.answer("nie ma towaru do rozdysponowania");
}

TEST_F(WarehouseList, CorrectionsAreListedMarkedWithTheirDocumentAndInvoicedByTheLast)
{
    ref original = issue("A"), correction = issue("K");
    issue("B");
    for (ref document : {original, correction})
        update(document, sqlText("ID_DOK_ORYGINALNEGO={}, ID_OST_KOREKTY={}", original, correction));
    update(correction, "DOK_KOREKTY=1");
    open();
    standOn("A");
    EXPECT_EQ(desk.rows("Uwagi/podstawa korekty", {"Numer"}), "K\n");
    menu("Faktura do zaznaczonych dokumentów");
    desk.answer("tylko dla ostatniej korekty K do tego dokumentu!");
    EXPECT_EQ(desk.selected("Numer"), "K");
    desk.menu("Zaznacz dokument i jego korekty", "Uwagi/podstawa korekty");
    EXPECT_EQ(numbers(), "A K");

    menu("Odznacz wszystko");
    EXPECT_EQ(numbers(), "A K B");
    menu("Zaznaczenie dokumentu i jego korekt");
    EXPECT_EQ(numbers(), "A K");
}

TEST_F(WarehouseList, ExciseDeliveriesSkipOtherKinds)
{
    ref sold = issue("A"), moved = named("B", clerk.transfer({{sample::cement}}));
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set AKCYZA=1 where ID_DOK_MAGAZYNOWEGO in ({}, {})", sold, moved);
    open();
    desk.key(Key::Plus);
    menu("Dokumenty dostawy akcyzowej");
    desk.answer("Czy wystawić dokumenty dostawy akcyzowej", "Tak");
    desk.answer("Czy wydrukować dokumenty dostaw", "Tak");
    EXPECT_EQ(shown(db.query("select ID_DOK_MAGAZYNOWEGO from AKCYZA_DOSTAWA")), std::to_string(sold));
    EXPECT_EQ(desk.opened.size(), 1u);
}

}
