#include "dokument/frame/filters/criteria.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/fixture.hpp"

namespace {

constexpr text dueToday = "Dokumenty magazynowe, dla których trzeba dziś wystawić dokument handlowy.";
constexpr text overdue = "Dokumenty magazynowe po terminie wystawienia dokumentu handlowego.";

TEST_F(WarehouseList, TreeNodeHoldsWithThoseAboveIt)
{
    receipt("PZ");
    issue("WZ");
    named("RW", clerk.document(sample::type::RW, {{sample::cement}}));
    named("RO", clerk.document(sample::type::RO, {{sample::pallet}}));
    named("PZ10", clerk.receipt({{sample::paint}}, {.deferred = true}));
    ref stocktaking = receipt("BO", "RODZAJ_DOKUMENTU='BO', PRZYCHOD=0");
    open();
    const std::pair<text, text> nodes[] = {
        {"Przychód", "PZ PZ10"},  {"PZ-Przychód zewnętrzny", "PZ"}, {"Przychód odłożony w czasie", "PZ10"},
        {"Rozchód", "WZ RW"},     {"RW-Rozchód wewnętrzny", "RW"},  {"Rozliczenie opakowań", "RO"},
        {"Zafakturowane", ""},    {"Niezafakturowane", "RO"},       {"Dokumenty nierejestrowane", ""},
        {"Inwentaryzacja", "BO"}, {"Wszystko", "PZ WZ RW PZ10 BO"},
    };
    for (auto [node, expected] : nodes) {
        desk.choose(node, kinds);
        EXPECT_EQ(numbers(), expected) << node;
    }
    update(stocktaking, "RODZAJ_DOKUMENTU='PZ', PRZYCHOD=1");
}

TEST_F(WarehouseList, EveryKindAddsItsOwnTypeOrTellsWhoMakesIt)
{
    open();
    for (text node : {"PZ-Przychód zewnętrzny", "MP-Przesunięcie - przyjęcie", "PW-Przychód wewnętrzny", "ZU-Zakup usług",
                      "PZk-Korekta przychodu", "WZ-Wydanie na zewnątrz", "MW-Przesunięcie - wydanie", "RW-Rozchód wewnętrzny",
                      "SU-Sprzedaż usług", "REM-Remanent", "BO-Bilans otwarcia", "Rozliczenie opakowań"}) {
        desk.choose(node, kinds);
        desk.key(Key::Insert);
        if (desk.box()) desk.answer("nie dodaje się na tej liście");
        else {
            EXPECT_NE(desk.field("Typ dokumentu"), "") << node;
            desk.key(Key::Esc);
        }
    }
}

TEST_F(WarehouseList, TreeOfACompanyWithoutReceiptTypesStillWorks)
{
    issue("WZ");
    db.execute("update TYP_DOKUMENTU_MAGAZYNOWEGO set KOLEJNOSC=0 where KOLEJNOSC=1");
    open();
    desk.choose("PZk-Korekta przychodu", kinds);
    EXPECT_EQ(numbers(), "");
    desk.choose("WZ-Wydanie na zewnątrz", kinds);
    EXPECT_EQ(numbers(), "WZ");
}

TEST_F(WarehouseList, FiltersHoldTogetherAndAreClearedAloneOrAll)
{
    issue("OLD", sqlText("DATA_DH_WYMAGANA={}", TODAY() - 1), {.day = TODAY() - 9});
    issue("DUE", sqlText("DATA_DH_WYMAGANA={}, DOK_ZABLOKOWANY=1", TODAY()));
    receipt("PZ");
    named("MW", clerk.transfer({{sample::cement}}));
    int list = open();
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(desk.field("Wybrany kontrahent") + ": " + numbers(), "Sklep firmowy: MW");
    desk.key(Key::Ctrl + Key::F7);
    standOn("OLD");
    desk.key(Key::Shift + Key::F7);
    EXPECT_EQ(numbers(), "OLD DUE");
    desk.press("Wariantowy filtr dat.");
    desk.menu("dzisiaj");
    EXPECT_EQ(numbers() + desk.control("F9 Filtr zakresu dat.").icon + desk.status(5), "DUEfiltrdatyyesdzisiaj");
    desk.key(Key::Ctrl + Key::F9);
    desk.press("Dokumenty zablokowane.");
    desk.menu("Pokaż niezablokowane");
    EXPECT_EQ(numbers(), "OLD");
    desk.press(dueToday);
    EXPECT_EQ(numbers(), "");
    desk.wait(10);
    desk.picture("documents-filtered");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(numbers(), "OLD DUE PZ MW");

    set("s", "DniOdciecia", "5");
    desk.post(Event::Reload, list);
    EXPECT_EQ(numbers(), "DUE PZ MW");
}

TEST_F(WarehouseList, ARangeOfDaysHoldsInEveryListAlsoUnderAnOpenForm)
{
    issue("OLD", "", {.day = TODAY() - 9});
    issue("NEW");
    open();
    standOn("NEW");
    desk.key(Key::Shift + Key::F2);
    open();
    desk.press("Wariantowy filtr dat.");
    desk.menu("dzisiaj");
    EXPECT_EQ(numbers(), "NEW");
    desk.key(Key::Esc);
    EXPECT_THAT(desk.title(), testing::HasSubstr("Podgląd"));
    desk.key(Key::Esc);
    EXPECT_EQ(numbers() + desk.control("F9 Filtr zakresu dat.").icon, "NEWfiltrdatyyes");
    open();
    desk.key(Key::Ctrl + Key::F9);
    desk.key(Key::Esc);
    EXPECT_EQ(numbers() + desk.control("F9 Filtr zakresu dat.").icon, "OLD NEWfiltrdaty");
}

TEST_F(WarehouseList, TodayIsTheDayOnWhichTheListIsRead)
{
    // A document a day.
    const auto nextDay = [&](text number) {
        setToday(TODAY() + 1);
        issue(number, sqlText("DATA_DH_WYMAGANA={}, DATA_VAT={}", TODAY(), TODAY()), {.day = TODAY()});
        desk.key(Key::F5);
        return numbers();
    };
    open();
    nextDay("MON");
    desk.press("Wariantowy filtr dat.");
    desk.menu("dzisiaj");
    EXPECT_EQ(numbers(), "MON");
    EXPECT_EQ(nextDay("TUE"), "TUE");
    desk.key(Key::Ctrl + Key::F10);
    desk.press(dueToday);
    EXPECT_EQ(nextDay("WED"), "WED");
    desk.key(Key::Ctrl + Key::F10);
    desk.key(Key::F8);
    desk.pick("Daty VAT: okres", "bieżący dzień");
    desk.key(Key::F10);
    EXPECT_EQ(numbers(), "WED");
    EXPECT_EQ(nextDay("THU"), "THU");
}

TEST_F(WarehouseList, ContractorIsPickedAloneOrAmongSeveral)
{
    issue("A");
    issue("B", "", {.contractor = sample::regularCustomer});
    receipt("C");
    set("u", "NaOstatKontr", "Ostatnio wybrany");
    open();
    desk.key(Key::F7);
    desk.press("Wybierz");
    EXPECT_EQ(desk.field("Wybrany kontrahent") + ": " + numbers(), "Cementownia Odra: C");
    desk.key(Key::F7);
    for (text name : {"Budomex", "Dom i Ogród"}) {
        desk.choose(name);
        desk.key(Key::Shift + Key::Space);
    }
    desk.press("Wybierz");
    EXPECT_EQ(desk.field("Wybrany kontrahent") + ": " + numbers(), "Zaznaczeni kontrahenci: A B");
    desk.key(Key::F7);
    desk.choose("Cementownia Odra");
    desk.key(Key::Shift + Key::Space);
    desk.key(Key::Esc);
    desk.key(Key::F5);
    EXPECT_EQ(desk.field("Wybrany kontrahent") + ": " + numbers(), "Zaznaczeni kontrahenci: A B");
}

TEST_F(WarehouseList, DocumentFilterIsKeptForTheNextListAndFindsNoHiddenValue)
{
    issue("A1");
    receipt("A2");
    issue("B");
    loginWith({"CenyDokMagOglCenSpr"});
    open();
    desk.key(Key::F8);
    desk.type("Magazynowego", "A");
    desk.key(Key::F10);
    EXPECT_EQ(numbers() + " " + desk.control("F8 Filtr dokumentu.").icon, "A1 A2 filtryes");
    desk.key(Key::Esc);

    document_filter::GLOFM.FLAGAKWOTA = 1;
    document_filter::GLOFM.KWOTADO = 1000;
    open();
    EXPECT_EQ(numbers(), "A1");
    desk.key(Key::Ctrl + Key::F8);
    desk.key(Key::Esc);
    open();
    EXPECT_EQ(numbers(), "A1 A2 B");
}

TEST_F(WarehouseList, DueFilterOutlivesTheWindowAndItsButtonSwitchesItOff)
{
    issue("OLD", sqlText("DATA_DH_WYMAGANA={}", TODAY() - 1));
    issue("DUE", sqlText("DATA_DH_WYMAGANA={}", TODAY()));
    open();
    desk.press(dueToday);
    EXPECT_EQ(numbers(), "DUE");
    desk.press(overdue);
    desk.key(Key::Esc);
    open();
    EXPECT_EQ(numbers(), "OLD");
    desk.press(overdue);
    EXPECT_EQ(numbers(), "OLD DUE");
}

TEST_F(WarehouseList, MarkedDocumentsShowWhateverTheFiltersWere)
{
    issue("A");
    issue("B");
    named("RO", clerk.document(sample::type::RO, {{sample::pallet}}));
    open();
    desk.key(Key::Shift + Key::F5);
    desk.answer("Brak zaznaczonych dokumentów.");
    mark({"A"});
    desk.choose("Rozliczenie opakowań", kinds);
    mark({"RO"});
    desk.key(Key::Shift + Key::F5);
    EXPECT_EQ(numbers(), "A RO");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(numbers(), "A RO");
    desk.key(Key::Shift + Key::F5);
    EXPECT_EQ(numbers(), "A B");
}

TEST_F(WarehouseList, BrowsesAnotherWarehouseOrSeveral)
{
    ref transfer = named("MW", clerk.transfer({{sample::cement}}));
    named("MP", db.value<ref>("select ID_MM from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", transfer), "KOD_KRESKOWY='77'");
    db.execute("update MAGAZYN set STAN_MAGAZYNU='Remanent' where ID_MAGAZYNU={}", sample::thirdWarehouse);
    open("");
    auto choose = [&](std::initializer_list<text> symbols) {
        desk.key(Key::F9);
        for (text symbol : symbols) {
            desk.choose(symbol);
            if (symbols.size() > 1) desk.key(Key::Shift + Key::Space);
        }
        desk.press("Wybierz");
    };
    choose({"BU"});
    desk.answer("Magazyn jest w stanie Remanent!");
    choose({"SK"});
    EXPECT_EQ(numbers(), "MP");
    choose({"MG", "SK"});
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(numbers(), "MW MP");
    standOn("MW");
    desk.scan("77");
    EXPECT_EQ(desk.selected("Numer"), "MP");
}

TEST_F(WarehouseList, LabelsArePutOnTakenOffAndFilteredBy)
{
    for (text number : {"A", "B", "C"}) issue(number);
    open();
    mark({"A", "B"});
    menu("Przypisz etykietę zaznaczonym");
    desk.press("Wybierz");
    menu("Tylko z etykietą");
    EXPECT_EQ(numbers(), "A B");
    menu("Usuń etykietę");
    EXPECT_EQ(numbers(), "A");
    menu("Wyłącz filtr etykiet");
    EXPECT_EQ(numbers(), "A B C");
}

TEST_F(WarehouseList, SavedFilterIsLoadedWithoutItsWindow)
{
    issue("A");
    issue("B");
    open();
    desk.key(Key::F8);
    desk.type("Magazynowego", "B");
    desk.key(Key::Insert);
    desk.keys("tylko B");
    desk.key(Key::F10);
    desk.key(Key::Esc);
    desk.key(Key::Ctrl + Key::F8);
    EXPECT_EQ(numbers(), "A B");
    desk.key(Key::Shift + Key::F8);
    desk.key(Key::Enter);
    EXPECT_EQ(numbers(), "B");
    EXPECT_TRUE(desk.control("F8 Filtr dokumentu.").on);
}

}
