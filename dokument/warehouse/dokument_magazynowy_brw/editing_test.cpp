#include "dokument/warehouse/dokument_magazynowy_brw/fixture.hpp"
#include "platform/services/rights.hpp"

namespace {

using testing::HasSubstr;

constexpr auto listTitle = "Dokumenty magazynowe";

TEST_F(WarehouseList, NewDocumentTakesTheTypeOfTheTreeAndTheFilteredContractorAndIsHighlighted)
{
    receipt("OLD");
    open();
    desk.key(Key::Shift + Key::F7);
    desk.choose("PZ-Przychód zewnętrzny", kinds);
    desk.press("Dodaj");
    ref added = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY");
    EXPECT_EQ(stored(added, "FLAGA_STANU, ID_TYPU, ID_KONTRAHENTA"), "1|1|3");
    clerk.add(added, {sample::cable, 7});
    desk.key(Key::F5);
    save();
    ASSERT_EQ(desk.title(), listTitle);
    EXPECT_EQ(desk.focus(), "lista");
    EXPECT_EQ(desk.selected("Numer"), clerk.number(added));
    EXPECT_EQ(desk.rows("R/N 1", {"Ilość"}), "7,0000\n");
}

TEST_F(WarehouseList, ChangeShowsAtOnceAndDeleteTakesTheMarkAlong)
{
    issue("A");
    ref document = issue("B");
    open();
    desk.key(Key::F2);
    clerk.setQuantity(clerk.positions(document).at(0), 5);
    desk.key(Key::F5);
    save();
    EXPECT_EQ(desk.selected("Wartość netto"), "100,00");
    EXPECT_EQ(desk.rows("R/N 1", {"Ilość"}), "5,0000\n");

    mark({"B"});
    desk.key(Key::Delete);
    desk.key('T');  // meant for the list's search
    EXPECT_EQ(desk.title(), "Usuwanie dokumentów magazynowych");
    desk.key(Key::Alt + 'T');
    EXPECT_EQ(numbers() + desk.rows("R/N 1", {"Ilość"}), "A2,0000\n");
    EXPECT_EQ(clerk.stock(sample::cement), 148);
    EXPECT_TRUE(desk.has("Ilość zaznaczonych dokumentów: 0"));
}

TEST_F(WarehouseList, SlotsRefuseARequestOrLearnHowItEnded)
{
    ref document = issue("A");
    slot("XGMLYD1", "select 0");
    slot("XGMLYU2", "select 1, 'U2 ' || $CzyUsunieto as KOMUNIKAT");
    slot("XGMLYA2", "select 1, 'A2 ' || $CzyDodano || $CzyPoprawiono || $CzyUsunieto || $RodzajZdarzenia || $IdObiektu as KOMUNIKAT");
    open();
    desk.key(Key::Insert);
    EXPECT_EQ(desk.title() + desk.question(), listTitle);
    for (auto [button, done] : {std::pair{"Nie", "0"}, {"Tak", "1"}}) {
        desk.key(Key::Delete);
        desk.press(button);
        desk.answer(std::string("U2 ") + done);
        desk.answer(std::string("A2 00") + done + "3" + std::to_string(document));
    }
}

TEST_F(WarehouseList, InvoicedDocumentIsProtectedByTheStateOfBoth)
{
    auto [document, invoice, number] =
        db.select<ref, ref, std::string>(
              "select ID_DOK_MAGAZYNOWEGO, ID_DOKUMENTU_HANDLOWEGO, NUMER from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO>0")
            .at(0);
    update(document, "DOK_ZABLOKOWANY=1");
    ownDocuments = sqlText("A.ID_DOK_MAGAZYNOWEGO={}", document);
    loginWith({"EDokMag", "EDokMagBlok", "EDokMagCen"});
    open();
    const std::pair<text, text> cases[] = {{"DOK_ZAKSIEGOWANY=1", "zaksięgowanych dokumentów handlowych"},
                                           {"DOK_ZAKSIEGOWANY=0, DOK_ZABLOKOWANY=1", "zablokowanych dokumentów handlowych"},
                                           {"DOK_ZABLOKOWANY=0", "zablokowanych i zafakturowanych"}};
    for (auto [state, refusal] : cases) {
        db.execute("update DOKUMENT_HANDLOWY set " + std::string(state) + " where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
        desk.key(Key::F2);
        desk.answer(refusal);
    }
}

TEST_F(WarehouseList, CurrentPricesAreAskedForOneChangeOnly)
{
    issue("A");
    db.execute("update CENA_ARTYKULU set CENA_NETTO=25, CENA_BRUTTO=30.75 where ID_ARTYKULU={}", sample::cement);
    open();
    desk.key(Key::Ctrl + Key::F2);
    desk.answer("Czy zmienić ceny na pozycjach dokumentu nr A na aktualne z cennika?", "Nie");
    desk.key(Key::F2);
    save();
    EXPECT_EQ(desk.selected("Wartość netto"), "40,00");
    desk.key(Key::Ctrl + Key::F2);
    desk.answer("na aktualne z cennika?", "Tak");
    save();
    EXPECT_EQ(desk.selected("Wartość netto"), "50,00");
}

TEST_F(WarehouseList, DuplicatesTheHighlightedOrEachMarkedThatTheUserMayAdd)
{
    issue("A");
    receipt("B");
    named("C", clerk.issue({{sample::paint, 30}}));
    loginWith({});
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_TYPU) values ({}, 'DDokMag', {})", sample::guest, sample::type::WZ);
    desk.run(forgetRights);
    open();
    standOn("A");
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić dokument A?", "Tak");
    EXPECT_THAT(desk.selected("Numer"), HasSubstr("WZ "));

    mark({"B", "C", "A"});
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić zaznaczone dokumenty?", "Tak");
    desk.answer("Brak uprawnień na dodawanie dokumentów magazynowych!");
    desk.answer("Farba");
    desk.answer("Czy przerwać powielanie dokumentów?", "Nie");
    EXPECT_EQ(std::pair(clerk.stock(sample::cement), clerk.stock(sample::paint)), std::pair(144.0, 13.0));
}

TEST_F(WarehouseList, ADuplicateForACustomerWhoIsLateByNowIsAskedAbout)
{
    issue("A", "", {.day = TODAY() - 30});
    receipt("B");
    db.execute("update KONTRAHENT set BLOKOWANIE=Kontrahent::whenOverdue");
    open();
    for (text answer : {"Nie", "Tak"}) {
        standOn("A");
        desk.key(Key::Shift + Key::Insert);
        desk.answer("Czy powielić dokument A?", "Tak");
        desk.answer("Czy mimo to wydać mu towar?", answer);
        EXPECT_EQ(clerk.stock(sample::cement), answer == "Nie" ? 148 : 146);
    }
    mark({"A", "B"});
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić zaznaczone dokumenty?", "Tak");
    desk.answer("Czy mimo to wydać mu towar?", "Nie");
    EXPECT_EQ(std::pair(clerk.stock(sample::cement), clerk.stock(sample::paint)), std::pair(146.0, 46.0));
}

TEST_F(WarehouseList, ExciseDeliveryOfADuplicateBelongsToTheCopy)
{
    ref original = issue("A");
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set AKCYZA=1 where ID_DOK_MAGAZYNOWEGO={}", original);
    set("s", "AutoGenDokAkcyza", "Tak");
    open();
    mark({"A"});
    desk.key(Key::Shift + Key::Insert);
    desk.answer("Czy powielić zaznaczone dokumenty?", "Tak");
    desk.answer("Wygenerowano dokument dostawy akcyzowej");
    desk.answer("Czy wydrukować", "Nie");
    EXPECT_EQ(shown(db.query("select ID_DOK_MAGAZYNOWEGO-{} from AKCYZA_DOSTAWA", original)), "1");
}

TEST_F(WarehouseList, AdministratorSwitchesThePostedFlagAsTheHighlightedDocumentSuggests)
{
    ref first = issue("A", "DOK_ZAKSIEGOWANY=1"), second = issue("B"), third = issue("C");
    auto flags = [&] { return stored(first, "DOK_ZAKSIEGOWANY") + stored(second, "DOK_ZAKSIEGOWANY") + stored(third, "DOK_ZAKSIEGOWANY"); };
    open();
    mark({"A", "B"});
    desk.key(Key::Ctrl + Key::Shift + 'K');
    desk.answer("Zaznaczone dokumenty nie są zaksięgowane.", "Tak");
    EXPECT_EQ(flags(), "110");
    desk.key(Key::Minus);
    desk.key(Key::Ctrl + Key::Shift + 'K');
    desk.answer("Dokument jest zaksięgowany.", "Tak");
    EXPECT_EQ(flags(), "100");
}

TEST_F(WarehouseList, DocumentOpenInAFormIsRefusedToASecondListAndToAnotherUser)
{
    ref document = issue("A");
    open();
    desk.key(Key::F2);
    const std::string form = desk.title();
    open();
    for (int key : {Key::F2, Key::Delete}) {
        desk.key(key);
        desk.answer("już otwarty w innym oknie");
    }
    desk.key(Key::Esc);

    loginWith({"ODokMag", "EDokMag", "UDokMag"});
    open();
    EXPECT_THAT(desk.status(1), HasSubstr("poprawia go"));
    desk.key(Key::F2);
    desk.answer("innego użytkownika");
    desk.key(Key::Delete);
    desk.press("Tak");
    desk.answer("innego użytkownika");
    desk.key(Key::Shift + Key::F2);
    desk.key(Key::Esc);
    desk.key(Key::Esc);

    desk.loginAs(sample::administrator);
    ASSERT_EQ(desk.title(), form);
    save();
    desk.key(Key::F2);
    EXPECT_EQ(desk.title(), form);
    save();
    EXPECT_EQ(stored(document, "FLAGA_STANU"), "0");
}

}
