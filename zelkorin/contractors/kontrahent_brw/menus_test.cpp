#include "platform/services/settings.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"
#include <fstream>

namespace {

using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;

struct ContractorMenu : ContractorListFixture {
    std::string lastFile()
    {
        std::ifstream file(desk.opened.at(desk.opened.size() - 1));
        return {std::istreambuf_iterator<char>(file), {}};
    }
    void defineField()
    {
        db.run("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) values ('Kontrahent', 9, 'Trasa', 1)");
    }
};

TEST_F(ContractorMenu, ExportHoldsTheChosenColumnsOfWhatTheUserSees)
{
    change(sample::customer, "ID_PLATNIKA=3");
    loginWith({"Kontr", "OKontrO"});
    browse();
    desk.menu("Konfiguracja kolumn", name);
    desk.answer("Brak uprawnień na konfigurację kolumn!");
    desk.key(Key::Esc);

    loginWith({"KonfKolKontr"});
    browse();
    desk.menu("Konfiguracja kolumn", name);
    desk.choose("NIP");
    desk.key(Key::Space);
    desk.picture("contractors-columns");
    desk.key(Key::F10);
    desk.key(Key::Esc);

    browse();
    desk.menu("Eksport do Excela", name);
    EXPECT_THAT(lastFile(), AllOf(HasSubstr("\"Nazwa kontrahenta\";\"Miasto\";"), HasSubstr("\"Budomex\";\"Swarzędz\";"),
                                  HasSubstr("Żwirek"), Not(HasSubstr("Cementownia")), Not(HasSubstr("Rembud"))));
}

TEST_F(ContractorMenu, PrintsTheCardTheListAsNarrowedAndTheMarked)
{
    auto printed = [&](text choice) {
        desk.key(Key::Ctrl + 'D');
        desk.answer("Wydrukować kartę", choice);
        EXPECT_EQ(desk.question(), "");
        return lastFile();
    };
    browse();
    desk.pick("Sortuj wg", "nazwa (intuicja)");
    desk.key(Key::Ctrl + Key::Up);
    const std::string all = printed("Lista");
    desk.keys("dom");
    const std::string narrowed = printed("Lista");
    mark("Budomex");
    const std::string marked = printed("Lista");
    EXPECT_GT(all.size(), narrowed.size());
    EXPECT_GT(narrowed.size(), marked.size());
    printed("Karta");
    EXPECT_THAT(desk.opened.back(), HasSubstr("Budomex"));
}

TEST_F(ContractorMenu, CallsTheContactAndOpensItsPageAndMap)
{
    USTAWPARAMKONF("s", "URLLokNaMapie", "https://mapa.example/?q={miasto}");
    change(sample::customer, "ADRES_WWW='budomex.example'");
    db.execute("update KONTAKT set TEL='', TEL_KOM=case ID_KONTRAHENTA when {} then '600 100 200' else '' end", sample::customer);
    browse();
    standOn("Cementownia Odra");
    desk.menu("Zadzwoń", "Nazwisko");
    desk.answer("Wskazana osoba kontaktowa nie ma uzupełnionych numerów telefonów.");
    standOn("Budomex");
    desk.menu("Zadzwoń", "Nazwisko");
    desk.answer("Telefon: 600 100 200");
    EXPECT_EQ(desk.opened.back(), "tel:600100200");
    desk.menu("Strona WWW kontrahenta", name);
    EXPECT_EQ(GLO::LASTURL, "http://budomex.example");
    desk.menu("Lokalizacja na mapie", name);
    EXPECT_THAT(GLO::LASTURL, EndsWith("?q=Swarz%C4%99dz"));
}

TEST_F(ContractorMenu, NewBankAccountShowsInItsTabAndNoneIsEditedUnderALock)
{
    change(sample::supplier, "SEMAFOR=2");
    browse();
    standOn("Cementownia Odra");
    desk.menu("Rachunki bankowe", name);
    desk.answer("aktualizowany przez innego użytkownika (Marek Wójcik)");
    desk.press("Rachunki bankowe");
    standOn("Bruk-Pol");
    desk.menu("Rachunki bankowe", name);
    EXPECT_EQ(desk.title(), "Rachunki bankowe: Bruk-Pol");
    desk.key(Key::Insert);
    desk.fill("Numer rachunku", "DE00 1234");
    desk.key(Key::F10);
    desk.picture("contractors-bank");
    desk.key(Key::Esc);
    EXPECT_THAT(desk.rows("Numer rachunku"), HasSubstr("DE001234"));
}

TEST_F(ContractorMenu, EveryEntryOpensItsWindowOrSaysWhyNotAndLeavesNoLock)
{
    const std::pair<text, text> entries[] = {
        {"Grupowa zmiana danych handlowych", "Grupowa zmiana danych handlowych"},
        {"Hasło do sklepu internetowego", "Hasło do sklepu"},
        {"Rejestr programu lojalnościowego", "Program lojalnościowy"},
        {"Pola dodatkowe", "Pola dodatkowe: Kontrahenci"},
        {"SMS do zaznaczonych", "Wysyłanie SMS"},
        {"Ocena wiarygodności", "Ocena wiarygodności"},
        {"Kontakty kontrahenta", "Lista kontaktów kontrahenta Budomex"},
        {"Wykonane zmiany", "Historia zmian"},
        {"e-Dokumenty (załączniki)", "Dokumenty"},
        {"Limit kupiecki", "Limit kupiecki"},
    };
    USTAWPARAMKONF("s", "UslugiZewnetrzne", "Próba");
    defineField();
    browse();
    mark("Budomex");
    for (auto [entry, shown] : entries) {
        SCOPED_TRACE(entry);
        desk.menu(entry, name);
        if (desk.box()) desk.answer(shown);
        else {
            EXPECT_THAT(desk.title(), HasSubstr(shown));
            desk.key(Key::Esc);
        }
        EXPECT_EQ(desk.title() + " " + desk.focus() + " " + desk.selected(name), "Kontrahenci - przeglądanie lista Budomex");
    }
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 0);
    desk.menu("E-mail do zaznaczonych", name);
    desk.menu("Drukowanie etykiet adresowych", name);
    EXPECT_THAT(desk.opened, testing::ElementsAre(testing::StartsWith("mailto:"), EndsWith(".pdf")));
}

TEST_F(ContractorMenu, GroupChangeOfFieldsAndTheLimitNeedTheirRights)
{
    defineField();
    change(sample::customer, "ID_PLATNIKA=3");
    loginWith({"Kontr", "OKontrO", "ORozrK"});
    browse();
    mark("Budomex");
    desk.menu("Grupowa zmiana pól dodatkowych", name);
    desk.answer("Brak uprawnień na edytowanie kontrahentów!");
    desk.menu("Usuń etykietę", name);
    desk.answer("Brak uprawnień do usuwanie etykiet dla kontrahentów!");
    desk.menu("Limit kupiecki", name);
    desk.answer("Brak uprawnień!");
    desk.key(Key::Esc);

    loginWith({"EKontr", "DostDoNal"});
    browse();
    mark("Bruk-Pol");
    mark("Budomex");
    desk.menu("Limit kupiecki", name);
    desk.answer("brak uprawnień na jego oglądanie");
    desk.menu("Grupowa zmiana pól dodatkowych", name);
    desk.type("Trasa", "A2");
    desk.key(Key::F10);
    EXPECT_EQ(count("KONTRAHENT where POLE9='A2'"), 2);
    EXPECT_EQ(desk.selected("POLE 9"), "A2");
}

TEST_F(ContractorMenu, SlotBeforeAnOperationMayStopItAndKeepsTheMarks)
{
    db.execute("insert into OPERACJA_DODATKOWA (KONTEKST, KOD, NAZWA, KLAWISZ, TRESC, KASUJ_ZAZNACZENIE) values"
               " ('KONTR_BRW', 'TRASA', 'Trasa', {}, {}, 1)",
               Key::Ctrl + 'J', "update KONTRAHENT set POLE1='x'");
    db.run("insert into GNIAZDO (KOD, AKTYWNE, TRESC) values ('XGKLPrzedTRASA', 1, 'select 0'),"
           " ('XGKLPoTRASA', 1, 'update KONTRAHENT set POLE2=POLE1')");
    db.run("delete from KLASYFIKATOR_POLE");
    db.run("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE)"
           " values ('Kontrahent', 1, 'Trasa', 1), ('Kontrahent', 2, 'Poprzednia trasa', 1)");
    browse();
    mark("Budomex");
    desk.key(Key::Ctrl + 'J');
    EXPECT_EQ(desk.selected("POLE 1") + desk.iconOf("Budomex", ""), "boxon");
    db.run("delete from GNIAZDO where KOD='XGKLPrzedTRASA'");
    desk.key(Key::Ctrl + 'J');
    EXPECT_EQ(desk.selected("POLE 2") + desk.iconOf("Budomex", ""), "xboxoff");
}

}
