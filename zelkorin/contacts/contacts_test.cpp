#include "platform/services/marks.hpp"
#include "platform/tables/kontakt.hpp"
#include "platform/tables/miejsce_dostawy.hpp"
#include "platform/testing/shown.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"
#include <gmock/gmock.h>

namespace {

struct Contacts : ContractorListFixture {
    void list(ContactRole role = ContactRole::own, ContactAccess access = ContactAccess::editable)
    {
        desk.open([=] { KONTAKT_BRW(sample::customer, role, access, "Budomex"); });
    }
    void pickContact()
    {
        desk.open([this] {
            GLOBALREQUEST = selectRecord;
            KONTRAHENTKONTAKT_BRW();
            answer = GLOBALRESPONSE != completed        ? "anulowano"
                     : GLO::KONTRAHENT_RESPONSE.blank() ? KON.NAZWA + " " + KNTK.NAZWISKO
                                                        : "zaznaczeni";
        });
    }
};

TEST_F(Contacts, TheFormAsksAboutDoublesAndTheListLocksAndLogs)
{
    list();
    desk.key(Key::Insert);
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 1);
    desk.key(Key::F10);
    desk.answer("Jedno z pól: nazwisko, imię, telefon, e-mail musi być wypełnione.");
    desk.type("Nazwisko", "Nowak");
    desk.type("E-mail DW", "zły adres");
    desk.answer("Niepoprawny adres e-mail");
    desk.type("E-mail", "kontakt@firma3.example");
    desk.type("Telefon kom.", "600 100");
    desk.press("Zgoda na wysyłanie SMS-ów");
    desk.press("Kontakt domyślny");
    desk.press("Wybierz: Stanowisko");
    desk.choose("księgowa");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("contact-form");
    desk.key(Key::F10);
    desk.answer("Wysyłanie SMS-ów może być niemożliwe.", "Nie");
    desk.fill("Telefon kom.", "+48 600-100-200");
    desk.key(Key::F10);
    desk.answer("Osoba kontaktowa o podanym nazwisku już istnieje.", "Tak");
    desk.answer("jest już przypisana do kontrahenta Cementownia Odra", "Tak");
    desk.picture("contact-list");

    EXPECT_EQ(shown(db.run("select TEL_KOM, STANOWISKO from KONTAKT where ID_KONTRAHENTA=2 and DOMYSLNY=1")), "600100200|księgowa");
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 0);
    EXPECT_EQ(count("LOG_ZMIAN where OPIS like 'Dodawanie kontaktu Nowak%'"), 1);
    change(sample::customer, "SEMAFOR=2");
    desk.key(Key::F2);
    desk.answer("Kontrahent jest aktualizowany przez innego użytkownika (Marek Wójcik)!");
}

TEST_F(Contacts, TheRoleDecidesWhoMayLook)
{
    loginWith({"Kontr", "OKontrD"});
    list();
    desk.answer("Brak uprawnień na dostęp do kontrahentów (odbiorców)!");
    list(ContactRole::unchecked);
    desk.key(Key::Delete);
    desk.answer("Brak uprawnień na edytowanie danych kontrahentów!");
    list(ContactRole::supplier, ContactAccess::readOnly);
    for (int key : {Key::Insert, Key::F2, Key::Delete}) desk.key(key);
    EXPECT_EQ(desk.windows(), 2);
}

TEST_F(Contacts, OneWithTasksGoesOnlyWhenConfirmedAndTakesItsTiesAlong)
{
    db.run("insert into NOSTREL_INTER_KONTAKT (ID_ZADANIA, ID_KONTAKTU) values (1, 1)");
    db.run("insert into SMS_WYSYLKA_KONTAKTU (ID_SMS_WYSYLKI, ID_KONTAKTU) values (1, 1)");
    pickContact();
    standOn("Budomex");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("contractors-and-contacts");
    for (text button : {"Nie", "Tak"}) {
        EXPECT_EQ(desk.rows("Nazwisko", {"Nazwisko"}), "Nowak\n");
        desk.press("Usuń kontakt");
        desk.answer("posiada przypisane zadania NOSTREL.", button);
    }
    EXPECT_THAT(inconsistencies(db), testing::IsEmpty());
    desk.key(Key::Enter);
    desk.answer("Nie znaleziono kontaktu!");
}

TEST_F(Contacts, ThePickerGivesOneContactOrItsOwnMarks)
{
    ZAZNACZSQL(MarkKind::contractors, sample::supplier);
    pickContact();
    desk.key(Key::Ctrl + 'K');
    desk.answer("Nie zaznaczono kontrahentów z domyślnymi kontaktami!");
    standOn("Rembud");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Rembud Lewandowska");
    EXPECT_THAT(markedIds(MarkKind::contractors), testing::ElementsAre(sample::supplier));

    pickContact();
    mark("Budomex");
    desk.key(Key::Ctrl + 'K');
    EXPECT_EQ(answer, "zaznaczeni");
    EXPECT_EQ(db.value<ref>("select sum(ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA " + CLIP(GLO::KONTRAHENT_RESPONSE)),
              sample::customer);
    EXPECT_THAT(markedIds(MarkKind::contractors), testing::ElementsAre(sample::supplier));
}

TEST_F(Contacts, ThePickerEditsContractorsUnderTheirLock)
{
    pickContact();
    standOn("Bruk-Pol");
    desk.key(Key::F2);
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 1);
    desk.type("Miejscowość", "Kórnik");
    desk.key(Key::F10);
    EXPECT_EQ(desk.selected("Miasto"), "Kórnik");
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 0);
    standOn("Budomex");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć bieżącego kontrahenta?", "Tak");
    desk.answer("Nie można usunąć kontrahenta");
}

TEST_F(Contacts, ADeliveryPlaceTakesFromItsOwnContractorAndContact)
{
    desk.open([this] {
        KON.read(sample::supplier);
        GLOBALREQUEST = selectRecord;
        MIEJSCE_DOSTAWY_BRW(sample::company, sample::customer);
        answer = GLOBALRESPONSE == completed ? MIED.FIRMA + "|" + MIED.MIEJSCOWOSC + "|" + MIED.ODBIORCA + "|" + MIED.TEL : "anulowano";
    });
    EXPECT_FALSE(desk.enabled("Pokaż"));
    desk.key(Key::Insert);
    desk.press("Z kontrahenta");
    desk.press("Z kontaktów");
    desk.key(Key::Enter);
    desk.type("Nazwisko", "Nowak vel Lis");
    desk.pick("Typ adresu", "adres punktu odbioru");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("place-form");
    desk.key(Key::F10);
    desk.key(Key::F2);
    EXPECT_EQ(desk.field("Imię") + "/" + desk.field("Nazwisko"), "Jan/Nowak vel Lis");
    desk.key(Key::F10);
    EXPECT_EQ(desk.selected("Typ adresu"), "adres punktu odbioru");
    desk.picture("place-list");
    desk.key(Key::Enter);
    EXPECT_EQ(answer, "Budomex|Swarzędz|Jan Nowak vel Lis|61 555 02 97");
}

TEST_F(Contacts, TheLockOfAFormInAnotherWindowIsLeftAlone)
{
    browse();
    standOn("Budomex");
    desk.key(Key::F2);
    list();
    desk.key(Key::Insert);
    desk.answer("otwarty w innym oknie");
    EXPECT_EQ(count("KONTRAHENT where SEMAFOR is not null"), 1);
}

TEST_F(Contacts, AContactOfAContractorDeletedMeanwhileIsRefused)
{
    const ref doomed = desk.company.contractor("Znikający");
    desk.open(KONTRAHENTKONTAKT_BRW);
    standOn("Znikający");
    desk.press("Dodaj kontakt");
    desk.type("Nazwisko", "Lis");
    db.call("HXW_KartotekaZapisSkasuj", "kontrahent", doomed, sample::storeman);
    desk.key(Key::F10);
    desk.answer("Kontrahent został w międzyczasie usunięty z kartoteki!");
    EXPECT_EQ(count("KONTAKT where NAZWISKO='Lis'"), 0);
}

}
