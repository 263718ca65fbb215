#include "dokument/commercial_list/dokument_handlowy_brw/fixture.hpp"
#include "platform/common/printouts/printouts.hpp"

namespace {

TEST_F(CommercialList, FitsTheScreenAndRemembersHowItWasLeft)
{
    FILTRYDOSTEPU = {};
    open();
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("invoices");
    desk.menu("");
    desk.picture("invoices-menu");
    desk.answerWith("");
    desk.pick("Sortuj wg", "płatnik");
    desk.choose("FZ-Faktura zakupu", types);
    desk.press("Zapłaty");
    desk.press("Zamknij");

    header("Z", "FZ");
    header("S");
    FILTRYDOSTEPU.DOKUMENTY_HANDLOWE = ownDocuments;
    open();
    EXPECT_EQ(desk.field("Sortuj wg") + ": " + numbers(), "płatnik: Z");
    EXPECT_TRUE(desk.control("Zapłaty").on);
}

TEST_F(CommercialList, EveryNodeOfTheTreeShowsItsOwnDocuments)
{
    header("A");
    header("B", "FV", "TRYBREJESTRACJI=3, ID_FZAL_ORG=ID_DOKUMENTU_HANDLOWEGO");
    header("C", "FV", "DOK_WAL=1, DOK_WAL_KRAJOWY=1");
    header("D", "FV", "WEWNETRZNY=1");
    header("E", "FVk", "DOK_KOREKTY=1, DOK_WAL=1");
    header("F", "FZ");
    header("G", "FZ", "TRYBREJESTRACJI=10");
    header("H", "FN", "TRYBREJESTRACJI=2");
    header("I", "FV", "TRYBREJESTRACJI=1");
    header("J", "FV", "TRYBREJESTRACJI=4");
    header("K", "PR");
    const ref customs = header("L", "FZ");
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_SADU=1, ID_DOKUMENTU_HANDLOWEGO={} where ID_DOK_MAGAZYNOWEGO=1", customs);
    const std::pair<text, text> nodes[] = {
        {"Sprzedaż", "A B C D E K"},
        {"Dokumenty pierwotne", "A B C D K"},
        {"FV-Faktura sprzedaży", "A B C D"},
        {"Zaliczkowa", "B"},
        {"Krajowa w walucie", "C"},
        {"Wewnętrzna", "D"},
        {"Dokumenty korygujące", "E"},
        {"Korekta walutowa", "E"},
        {"Korekta zbiorcza", ""},
        {"Dokumenty zaliczkowe", "B"},
        {"Dokumenty niezaliczkowe", "A C D E K"},
        {"Zakup", "F G L"},
        {"FZ-Faktura zakupu", "F L"},
        {"Powiązane z SAD", "L"},
        {"Zakup odłożony w czasie", "G"},
        {"Dokumenty nieobrotowe", "H"},
        {"Dokumenty nierejestrowane", "I"},
        {"Szablony dokumentów seryjnych", "J"},
        {"Wszystko", "A B C D E F G K L"},
    };
    open();
    for (auto [node, expected] : nodes) {
        desk.choose(node, types);
        EXPECT_EQ(numbers(), expected) << node;
    }
    EXPECT_EQ(replaced(desk.rows(documents, {"RD"}), "\n", " "), "F FZA FWA F Fk FZ FZ PR FZ ");
}

TEST_F(CommercialList, RowsTellTheirStateByColourAndIcon)
{
    const std::pair<std::string, int32> states[] = {
        {"TRYBREJESTRACJI=3", noColour},
        {"TRYBREJESTRACJI=10, DOK_ZAKSIEGOWANY=1", rgb(192, 192, 192)},
        {"DO_KSIEGOWANIA=1, DOK_ZABLOKOWANY=1", rgb(128, 128, 255)},
        {"DO_KSIEGOWANIA=1, DOK_ZAKSIEGOWANY=1", rgb(0, 128, 128)},
        {"DOK_ZABLOKOWANY=1, FISKALNY_OK=1, WARTOSC_NETTO=100, WARTOSC_BRUTTO=123", rgb(128, 64, 0)},
        {sqlText("DOK_ZAKSIEGOWANY=1, FLAGA_STANU=2, SEMAFOR={}", sample::administrator), rgb(255, 0, 0)},
    };
    for (const auto& state : states) header("S" + std::to_string(&state - states), "FV", state.first);
    open();
    for (const auto& state : states) EXPECT_EQ(desk.cell("S" + std::to_string(&state - states), documents).colour, state.second);
    EXPECT_EQ(desk.iconOf("S4", "F.") + desk.iconOf("S3", "F."), "fiskal");
    standOn("S4");
    EXPECT_EQ(desk.selected("Wartość VAT"), "23,00");
}

TEST_F(CommercialList, FiltersNarrowAndClearAndMarkedOnesShowFromAnyRegister)
{
    header("A", "FV", "KOD_KRESKOWY='77''7'");
    header("B", "FV", sqlText("ID_KONTRAHENTA={}, DOK_ZABLOKOWANY=1", sample::regularCustomer));
    header("T", "FV", "TRYBREJESTRACJI=4");
    open();
    standOn("B");
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(desk.field("Wybrany kontrahent") + ": " + numbers(), "Dom i Ogród: B");
    desk.key(Key::Ctrl + Key::F7);
    desk.press("Dokumenty zablokowane.");
    desk.menu("Pokaż niezablokowane");
    EXPECT_EQ(numbers(), "A");
    desk.key(Key::Ctrl + Key::F10);
    standOn("B");
    desk.scan("77'7");
    EXPECT_EQ(desk.selected("Numer"), "A");

    desk.key(Key::Ctrl + Key::Alt + 'G');
    desk.answer("Proszę zaznaczyć szablony");
    mark({"B"});
    desk.choose("Szablony dokumentów seryjnych", types);
    mark({"T"});
    desk.key(Key::Shift + Key::F5);
    EXPECT_EQ(numbers(), "B T");
}

TEST_F(CommercialList, PicksForTheContractorHandedOverAndEditsNothingThen)
{
    const ref wanted = header("A");
    header("B", "FV", sqlText("ID_KONTRAHENTA={}", sample::regularCustomer));
    GLO::KONTEKST = sqlText("A.ID_KONTRAHENTA={}", sample::customer);
    open(selectRecord);
    EXPECT_EQ(desk.title() + ": " + numbers(), "Lista dokumentów handlowych- wybór: A");
    for (text button : {"Dodaj", "Popraw", "Usuń", "Korekty", "F. zaliczk.", "Operacje"}) EXPECT_FALSE(desk.enabled(button)) << button;
    desk.key(Key::Shift + Key::Insert);
    desk.key(Key::Enter);
    EXPECT_EQ(picked, wanted);
}

TEST_F(CommercialList, AHiddenAmountLeavesNoZero)
{
    header("A", "FV", "WARTOSC_NETTO=100, WARTOSC_BRUTTO=123");
    const auto amounts = [&] {
        open();
        const std::string shown = desk.rows(documents, {"Wartość netto", "Wartość VAT", "Wartość brutto"});
        desk.key(Key::Esc);
        return shown;
    };
    loginWith({"ODokHandl", "PodglCen"});
    EXPECT_EQ(amounts(), "100,00 | 23,00 | 123,00\n");
    loginWith({"ODokHandl"});
    EXPECT_EQ(amounts(), " |  | \n");
}

TEST_F(CommercialList, EachCommandAsksForItsRight)
{
    header("A", "FV", sqlText("ID_UZYTKOWNIKA={}", sample::guest));
    header("B");
    loginWith({});
    open();
    EXPECT_EQ(numbers(), "A") << "others are not even listed";
    const std::pair<int, text> refusals[] = {
        {Key::Insert, "dodawanie dokumentów handlowych"},
        {Key::F2, "edycję"},
        {Key::Delete, "usuwanie"},
        {Key::Shift + Key::F2, "oglądanie dokumentów handlowych"},
        {Key::Ctrl + 'S', "sumowanie dokumentów handlowych"},
        {Key::Ctrl + 'K', "dostęp do korekt"},
        {Key::Ctrl + Key::F2, "zmianę cen na domyślne"},
        {Key::Shift + Key::Insert, "dodawanie dokumentów wybranego typu"},
        {Key::Ctrl + Key::Alt + 'G', "generowanie dokumentów seryjnych"},
    };
    for (auto [key, refusal] : refusals) {
        desk.key(key);
        desk.answer(refusal);
    }
    menu("Eksport do Tolvoa");
    desk.answer("Brak uprawnień na wykonywanie funkcji eksportu");
    desk.key(Key::Ctrl + Key::Shift + 'F');
    EXPECT_EQ(desk.question(), "");
    for (text tab : {"Zamówienia", "Zapłaty"}) EXPECT_FALSE(desk.enabled(tab)) << tab;
    desk.key(Key::Esc);
}

TEST_F(CommercialList, SlotsStandAroundADeleteAndTheOneBeforeMayStopIt)
{
    const ref kept = header("A"), other = header("B");
    const auto slot = [&](text code, const std::string& script) {
        db.execute("insert into GNIAZDO (KOD, TRESC, AKTYWNE) values ({}, {}, 1)", code, script);
    };
    slot("XGHLYU1", sqlText("select $IdObiektu<>{}", kept));
    slot("XGHLYA2", sqlText("update DOKUMENT_HANDLOWY set UWAGI=$CzyUsunieto*10+$RodzajZdarzenia where ID_DOKUMENTU_HANDLOWEGO={}", kept));
    open();
    standOn("A");
    desk.key(Key::Delete);
    EXPECT_EQ(desk.title(), "Lista dokumentów handlowych");
    standOn("B");
    desk.key(Key::Delete);
    desk.key('T');  // meant for the list's search
    EXPECT_EQ(desk.title(), "Usuwanie dokumentów handlowych");
    desk.key(Key::Alt + 'T');
    EXPECT_EQ(numbers() + stored(other, "NUMER") + " " + stored(kept, "UWAGI"), "A 13");
}

TEST_F(CommercialList, TheAdministratorSwitchesFlagsButNotOfWhatIsHeld)
{
    const ref first = header("A"), second = header("B"), held = header("C", "FV", sqlText("FLAGA_STANU=2, SEMAFOR={}", sample::storeman));
    open();
    standOn("C");
    desk.key(Key::Ctrl + Key::Shift + 'F');
    desk.answer("zablokowany przez innego użytkownika");
    standOn("A");
    desk.key(Key::Ctrl + Key::Shift + 'F');
    desk.answer("Czy USTAWIĆ znacznik fiskalizacji?", "Tak");
    mark({"C", "A", "B"});
    desk.key(Key::Ctrl + Key::Shift + 'F');
    desk.answer("Czy USTAWIĆ znacznik fiskalizacji dla zaznaczonych", "Tak");
    EXPECT_EQ(stored(first, "FISKALNY_OK") + stored(second, "FISKALNY_OK") + stored(held, "FISKALNY_OK"), "110");
    desk.key(Key::Ctrl + Key::Shift + 'K');
    desk.answer("Czy ustawić znacznik księgowania?", "Tak");
    EXPECT_EQ(stored(first, "DOK_ZAKSIEGOWANY"), "1");
}

TEST_F(CommercialList, ADocumentIsMarkedWithItsCorrections)
{
    const ref original = header("A"), correction = header("K", "FVk", "DOK_KOREKTY=1");
    header("B");
    for (ref one : {original, correction}) update(one, sqlText("ID_DOK_ORYGINALNEGO={}, ID_OST_KOREKTY={}", original, correction));
    open();
    standOn("A");
    EXPECT_EQ(desk.rowsOnTab("Uwagi/podstawa korekty", {"Numer"}), "K\n");
    desk.menu("Zaznacz dokument i jego korekty", "Uwagi/podstawa korekty");
    EXPECT_EQ(numbers(), "A K");
}

TEST(CommercialPrintout, FollowsTypeCurrencyAndUse)
{
    const struct {
        text signature;
        bool currency, internal;
        text report;
    } cases[] = {
        {"FN", false, false, "QZ_FV_S"},     {"FUE", true, false, "QZ_FV_W"},       {"PRk", false, false, "QZ_FVk_S"},
        {"FZ", false, true, "QZ_FV_Z_WEW"},  {"FZk", true, true, "QZ_FVk_Z_WNT"},   {"RZk", false, true, "QZ_FVk_Z_WEW"},
        {"FZk", false, false, "QZ_ZEST_DH"}, {"FRk", false, false, "WU_FVRRKOR_Z"}, {"DRS", false, false, "QZ_ZEST_DH"},
    };
    for (const auto& one : cases) {
        DokumentHandlowyV document;
        document.SYGNATURA = one.signature;
        document.DOK_WAL = one.currency;
        document.WEWNETRZNY = one.internal;
        EXPECT_EQ(reportOf(document), one.report) << one.signature;
    }
}

}
