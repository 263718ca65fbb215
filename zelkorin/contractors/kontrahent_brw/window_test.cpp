#include "platform/services/settings.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"

namespace {

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

struct ContractorListWindow : ContractorListFixture {
    std::string menu()
    {
        desk.menu("", name);
        std::string items = desk.question();
        desk.answerWith("");
        return items;
    }
};

TEST_F(ContractorListWindow, FitsTheScreenAndRemembersHowItWasLeft)
{
    browse();
    EXPECT_EQ(desk.title(), "Kontrahenci - przeglądanie");
    EXPECT_EQ(desk.flaws(), "");
    EXPECT_EQ(desk.focus(), "lista");
    desk.pick("Sortuj wg", "numer");
    desk.key(Key::Ctrl + Key::Up);
    desk.press("3) Grupy cenowe");
    desk.press("Rachunki bankowe");
    standOn("Rembud");
    desk.key(Key::Esc);

    browse();
    EXPECT_EQ(desk.selected(name), "Żwirek Roboty Ziemne");
    EXPECT_TRUE(desk.control("3) Grupy cenowe").on);
    EXPECT_TRUE(desk.control("Rachunki bankowe").on);
    desk.key(Key::End);
    EXPECT_THAT(names(), Not(HasSubstr("Rembud")));
    desk.choose("Hurt", "Grupy cenowe kontrahentów");
    EXPECT_THAT(names(), AllOf(HasSubstr("Dom i Ogród"), Not(HasSubstr("Budomex"))));
}

TEST_F(ContractorListWindow, RowsShowLocksBlocksLabelsAndDictionaries)
{
    change(sample::customer, sqlText("SEMAFOR={}, ID_PLATNIKA=3, DOSTEPNY_W_B2B=1", sample::administrator));
    change(sample::regularCustomer, "SEMAFOR=2");
    change(sample::blockedCustomer, "ZABLOKOWANY=0, BLOKOWANIE=1");
    db.execute("insert into EDOKUMENT (UZYCIE, ID_OBIEKTU) values (120, 2), (120, 2), (102, 2)");
    browse();
    EXPECT_EQ(desk.cell("Budomex", "NIP").colour, 255);
    EXPECT_EQ(desk.cell("Dom i Ogród", "NIP").colour, 16711680);
    EXPECT_EQ(desk.cell("Rembud", "NIP").colour, 8421504);
    EXPECT_EQ(desk.cell("Dom i Ogród", name).background,
              db.value<int>("select KOLOR_TLA from ETYKIETA_DOKUMENTU join KONTRAHENT using (ID_ETYKIETY) where ID_KONTRAHENTA=4"));
    EXPECT_THAT(desk.rows(name, {name, "Płatnik", "Nazwa klasyfikacji", "Nazwa grupy", "Handlowiec", "Zał."}),
                HasSubstr("Budomex | Cementownia Odra | Firmy budowlane | Ogólna | Zieliński Paweł | 2\n"));
    EXPECT_EQ(desk.iconOf("Budomex", "B2B"), "brivel");
    desk.click("Dom i Ogród", name);
    EXPECT_THAT(desk.status(1),
                HasSubstr(db.value<std::string>(
                    "select e.NAZWA from ETYKIETA_DOKUMENTU e join KONTRAHENT using (ID_ETYKIETY) where ID_KONTRAHENTA=4")));
    desk.wait(10);
    desk.picture("contractors");
}

TEST_F(ContractorListWindow, DetailsFollowTheHighlightOnceItRests)
{
    db.execute("update ROZRACHUNEK set TERMIN_PLATNOSCI={} where ID_PLATNIKA={}", Company::today() - 1, sample::customer);
    db.execute("insert into TABELA_DODATKOWA (ID_TABELI, TABELA, NAZWA, FORMAT) values (77, 'Kontrahent', 'Umowy', '80 left~Umowa~@s50@')");
    db.execute("insert into TABELA_DODATKOWA_WIERSZ (ID_TABELI, ID_NADRZEDNEGO, P1) values (77, '2', 'U-1'), (77, '3', 'U-2')");
    ZAPISZPARAMETROKNA("Kontrahent_Brw", "id_tabeli_dodatkowej", 77);
    browse();
    desk.choose("Budomex", name);
    EXPECT_THAT(desk.rowsOnTab("Nazwisko"), Not(HasSubstr("kontakt@firma2.example")));
    desk.wait(10);
    EXPECT_THAT(desk.rowsOnTab("Nazwisko"), HasSubstr("kontakt@firma2.example"));
    desk.menu("Wyślij e-mail", "Nazwisko");
    EXPECT_THAT(desk.opened, Contains("mailto:kontakt@firma2.example"));

    EXPECT_THAT(desk.rowsOnTab("Dni przeterminowania", {"R", "Dni przeterminowania"}), testing::StartsWith("N | 1\n"));
    desk.picture("contractors-settlements");
    EXPECT_THAT(desk.rowsOnTab("Data wystawienia", {"T"}), testing::StartsWith("S\n"));
    desk.picture("contractors-documents");
    EXPECT_NE(desk.rowsOnTab("Priorytet"), "");
    desk.picture("contractors-orders");
    EXPECT_EQ(desk.rowsOnTab("Umowa"), "U-1\n");
    db.execute("update ZAMOWIENIE set STAN_REALIZ='Z'");
    desk.press("Odswieżenie kartoteki.");
    EXPECT_EQ(desk.rowsOnTab("Priorytet"), "");

    standOn("Cementownia Odra");
    EXPECT_EQ(desk.iconOf("99990005", "D   Nazwa banku"), "32redchk");
    desk.picture("contractors-accounts");
}

TEST_F(ContractorListWindow, WhatTheUserMayNotSeeIsNowhere)
{
    loginWith({});
    pick();
    desk.answer("Brak uprawnień na dostęp do kontrahentów!");
    EXPECT_EQ(answer, "anulowano");

    change(sample::customer, "ID_PLATNIKA=3");
    change(sample::supplier, "KOD_KRESKOWY='777'");
    db.execute("insert into TORVAN_LISTA_OBIEKTOW (ID_LISTY, NAZWA_LISTY, UZYCIE, ID_FIRMY) values (90, 'Ważni', 120, 1)");
    db.execute("insert into TORVAN_ELEMENTY_LISTY_OBIEKTOW (ID_LISTY, ID_ELEMENTU) values (90, 2), (90, 3)");
    db.execute("insert into TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW (ID_LISTY, ID_UZYTKOWNIKA) values (90, {})", sample::guest);
    loginWith({"Kontr", "OKontrO", "Rozr", "ORozrK", "DostDoZob"});
    browse();
    standOn("Budomex");
    EXPECT_THAT(desk.rows(name), Not(HasSubstr("Cementownia")));
    EXPECT_THAT(desk.window().controls.at(std::size_t(desk.window().focus - 1))->list->emptyText,
                testing::EndsWith("Brak uprawnienia: Kontrahenci: Oglądanie dostawców"));
    EXPECT_EQ(desk.rowsOnTab("Dni przeterminowania"), "");
    EXPECT_FALSE(desk.has("Dokumenty handlowe"));
    EXPECT_FALSE(desk.has("Zamówienia niezreal."));
    desk.scan("777");
    EXPECT_EQ(desk.title(), "Szukaj zapisu wg kodu kreskowego");
    desk.key(Key::Esc);

    desk.menu("Zaznaczenie według listy kontrahentów", name);
    desk.key(Key::Enter);
    EXPECT_EQ(names(), "Budomex\n");
    EXPECT_EQ(count("ZAZNACZONE where UZYCIE=120"), 1);

    const std::pair<int, text> refused[] = {{Key::Insert, "dodawanie"},
                                            {Key::F2, "oglądanie"},
                                            {Key::Delete, "usuwanie"},
                                            {Key::Shift + Key::F2, "oglądanie"},
                                            {Key::Shift + Key::Insert, "dodawanie"}};
    for (auto [key, action] : refused) {
        desk.key(key);
        desk.answer("Brak uprawnień na " + std::string(action) + " kontrahentów!");
    }
}

TEST_F(ContractorListWindow, DocumentsAndTheirValuesFollowTheRights)
{
    auto values = [&](text contractor) {
        standOn(contractor);
        std::string invoices = desk.rowsOnTab("Data wystawienia", {"Wartość netto", "Wartość brutto", "Pozostało"});
        return invoices + desk.rowsOnTab("Priorytet", {"Wartość netto", "Wartość brutto"});
    };
    auto hasAmounts = testing::ContainsRegex("[0-9]");
    loginWith({"Kontr", "OKontrO", "OKontrD", "ODokHandl", "OZam", "PodglCen", "ArtykCenSprz"});
    browse();
    EXPECT_THAT(values("Budomex"), hasAmounts);
    EXPECT_THAT(values("Cementownia Odra"), AllOf(HasSubstr("\n"), Not(hasAmounts)));
    desk.key(Key::Esc);

    db.execute("delete from UPRAWNIENIE where KOD in ('PodglCen', 'ArtykCenSprz')");
    loginWith({});
    browse();
    EXPECT_THAT(values("Budomex"), AllOf(HasSubstr("\n"), Not(hasAmounts)));
    desk.key(Key::Esc);

    db.execute("update UPRAWNIENIE set TYLKO_WLASNE=1 where KOD in ('ODokHandl', 'OZam')");
    loginWith({});
    browse();
    EXPECT_EQ(values("Budomex"), "");
}

TEST_F(ContractorListWindow, OnlyTheMarkedComeFromEveryNodeAndSurviveClearing)
{
    browse();
    desk.menu("Pokaż zaznaczone", name);
    desk.answer("Brak zaznaczonych kontrahentów.");
    desk.press("Pokaż tylko zaznaczone");
    desk.answer("Brak zaznaczonych kontrahentów!");
    mark("Budomex");
    desk.choose("Zablokowani", roles);
    mark("Rembud");
    desk.key(Key::Shift + Key::F5);
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(names(), "Budomex\nRembud\n");
    desk.menu("Pokaż zaznaczone", name);
    EXPECT_EQ(desk.selected(name), "Adamczyk Usługi Remontowe");
    EXPECT_THAT(names(), HasSubstr("Rembud"));
    desk.choose("Wszystko", roles);
    desk.key(Key::Enter);
    EXPECT_THAT(names(), AllOf(HasSubstr("Bruk-Pol"), Not(HasSubstr("Rembud"))));
}

TEST_F(ContractorListWindow, NoLockOrCopyOutlivesAFormThatWasNotSaved)
{
    int all = count("KONTRAHENT");
    browse();
    standOn("Budomex");
    for (int key : {Key::F2, Key::Insert, Key::Shift + Key::Insert}) {
        desk.key(key);
        EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 1);
        desk.key(Key::Esc);
        if (desk.box()) desk.answer("Czy chcesz zapisać zmiany?", "Nie");
    }
    db.execute("insert into GNIAZDO (KOD, AKTYWNE, TRESC) values ('XGKLYP1', 1, 'select 0')");
    desk.key(Key::F2);
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is null"), all);
    EXPECT_EQ(count("KONTRAHENT"), all);

    change(sample::customer, "SEMAFOR=2");
    desk.key(Key::F2);
    EXPECT_EQ(desk.question(), "Kontrahent jest aktualizowany przez innego użytkownika (Marek Wójcik)!");
    desk.answer("");
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR=2"), 1);
}

TEST_F(ContractorListWindow, DeletesOneWithALogEntryOrAllTheMarked)
{
    for (text called : {"Aaa 1", "Aaa 2", "Aaa 3"}) desk.company.contractor(called);
    db.execute("insert into GNIAZDO (KOD, AKTYWNE, TRESC) values ('XGKLYU2', 1, {})", "update FIRMA set NR_FK_PULA_DO=$CzyUsunieto");
    browse();
    desk.key(Key::Delete);
    desk.answer("Czy usunąć bieżącego kontrahenta?", "Tak");
    EXPECT_EQ(db.value<std::string>("select NAZWA from LOG_ZMIAN where OBIEKT='KONTRAHENT' and OPERACJA=3"), "Aaa 1-");

    for (text called : {"Aaa 2", "Aaa 3", "Budomex"}) mark(called);
    desk.key(Key::Delete);
    desk.answer("Czy usunąć wszystkich zaznaczonych kontrahentów?", "Tak");
    desk.answer("Czy wykonać operację?", "Nie");
    EXPECT_EQ(db.value<int>("select NR_FK_PULA_DO from FIRMA"), 0);
    desk.key(Key::Delete);
    desk.answer("Czy usunąć wszystkich", "Tak");
    desk.answer("Czy wykonać operację?", "Tak");
    desk.answer("ma dokumenty", "Tak");
    EXPECT_THAT(names(), AllOf(HasSubstr("Budomex"), Not(HasSubstr("Aaa"))));
    EXPECT_EQ(db.value<int>("select NR_FK_PULA_DO from FIRMA"), 1);
    EXPECT_EQ(count("ZAZNACZONE where UZYCIE=120"), 0);
    EXPECT_EQ(count("LOG_ZMIAN where OBIEKT='KONTRAHENT'"), 1);
}

TEST_F(ContractorListWindow, DroppingMovesOneOrTheMarkedAndKeepsTheNode)
{
    constexpr auto groups = "Grupy cenowe kontrahentów";
    constexpr text moved = "KONTRAHENT join GRUPA_KONTRAHENTA g using (ID_GRUPY) where g.NAZWA='Wykonawcy'";
    browse();
    desk.press("3) Grupy cenowe");
    standOn("Budomex");
    desk.drop("Wykonawcy", groups);
    EXPECT_EQ(count(moved), 1);
    EXPECT_THAT(names(), HasSubstr("Bruk-Pol"));
    mark("Bruk-Pol");
    mark("Eko-Dom");
    desk.drop("Wszystkie", groups);
    standOn("Eko-Dom");
    desk.drop("Wykonawcy", groups);
    desk.answer("Czy wszystkich zaznaczonych kontrahentów przenieść do grupy Wykonawcy?", "Tak");
    EXPECT_EQ(count(moved), 3);
}

TEST_F(ContractorListWindow, OperationsSkipTheRetailContractorAndNeedTheirMarks)
{
    browse();
    standOn("Sprzedaż detaliczna");
    desk.menu("Limit kupiecki", name);
    EXPECT_EQ(desk.windows(), 1);
    desk.key(Key::Plus);
    desk.menu("E-mail do zaznaczonych", name);
    desk.answer("gdy podświetlony jest kontrahent Sprzedaż detaliczna");
    EXPECT_EQ(desk.iconOf("Budomex", ""), "boxon");
    desk.key(Key::Minus);
    standOn("Dom i Ogród");
    desk.menu("Limit kupiecki", name);
    EXPECT_EQ(desk.windows(), 2);
    desk.key(Key::Esc);
    desk.menu("E-mail do zaznaczonych", name);
    desk.answer("Aby wykonać operację grupową należy zaznaczyć przynajmniej jednego kontrahenta!");
    desk.menu("Zadania NOSTREL kontrahenta", name);
    EXPECT_THAT(desk.hostEvents, Contains(Event::OpenTasks));
    desk.menu("Usuń etykietę", name);
    EXPECT_EQ(count("KONTRAHENT where ID_KONTRAHENTA=4 and ID_ETYKIETY is null"), 1);
    desk.menu("", name);
    desk.picture("contractors-menu");
    desk.answerWith("");
}

TEST_F(ContractorListWindow, HiddenMarksAreAskedAboutOnlyWhereTheyCount)
{
    browse();
    mark("Budomex");
    desk.choose("Zablokowani", roles);
    standOn("Rembud");
    desk.menu("Limit kupiecki", name);
    EXPECT_EQ(desk.question(), "");
    EXPECT_EQ(desk.windows(), 2);
    desk.key(Key::Esc);
    desk.menu("E-mail do zaznaczonych", name);
    desk.answer("Lista nie pokazuje teraz wszystkich zaznaczonych", "Anuluj");
    EXPECT_EQ(desk.windows(), 1);
}

TEST_F(ContractorListWindow, FromASlotNothingIsEdited)
{
    GLO::KONTEKST_GNIAZDO = 1;
    browse();
    for (text button : {"Dodaj", "Popraw", "Usuń", "Wydruki", "Operacje"}) EXPECT_FALSE(desk.has(button)) << button;
    EXPECT_THAT(menu(), Not(AnyOf(HasSubstr("Powiel"), HasSubstr("Wydruki"), HasSubstr("Limit"), HasSubstr("mapie"))));
    desk.key(Key::Ctrl + Key::Shift + Key::F12);
    desk.answer("Obsługa gniazd rozszerzeń okna jest wyłączona");
}

TEST_F(ContractorListWindow, ViewingSortsFiltersAndMarksButOpensNoForm)
{
    desk.open([] {
        GLOBALREQUEST = viewRecord;
        KONTRAHENT_BRW();
    });
    for (int key : {Key::Insert, Key::F2, Key::Delete, Key::Shift + Key::Insert}) desk.key(key);
    EXPECT_EQ(desk.question(), "");
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 0);
    desk.key(Key::F8);
    desk.fill("Miasto", "opo");
    desk.key(Key::F10);
    desk.pick("Sortuj wg", "numer");
    desk.key(Key::Space);
    desk.key(Key::Shift + Key::F5);
    desk.key(Key::Shift + Key::F2);
    EXPECT_EQ(desk.title(), "Podgląd kontrahenta");
    desk.key(Key::Esc);
    EXPECT_EQ(names(), "Cementownia Odra\n");
}

TEST_F(ContractorListWindow, LocatorsTakeTheMaskAndLeaveOutTheApostrophe)
{
    USTAWPARAMKONF("s", "MaskaWyrKontr", "##-##");
    change(sample::customer, "WYROZNIK='12-34'");
    change(sample::supplier, "WYROZNIK='12-35'");
    browse();
    desk.pick("Sortuj wg", "wyróżnik");
    desk.keys("1234");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.selected(name), "Budomex");
    desk.pick("Sortuj wg", "nazwa (intuicja)");
    desk.keys("dom'ex");
    EXPECT_EQ(names(), "Budomex\n");
    desk.fill("Szukaj", "xyz");
    desk.key(Key::Ctrl + Key::F10);
    EXPECT_EQ(desk.field("Szukaj"), "");
    EXPECT_THAT(names(), HasSubstr("Bruk-Pol"));
}

}
