#include "platform/procedures/outside/fixture.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "zelkorin/contractors/kontrahent_brw/fixture.hpp"
#include <gmock/gmock.h>

namespace {
using testing::ElementsAre;

struct Mailings : ContractorListFixture {
    Mailings()
    {
        db.run("delete from SMS_WYSYLKA");
        db.run(
            "insert into KONTAKT (ID_KONTRAHENTA, NAZWISKO, IMIE, TEL_KOM, SMS_ZGODA) values (2, 'Adamska', 'Ola', '600000001', 1),"
            " (2, 'Zych', 'Jan', '600000001', 1), (3, 'Borek', 'Ewa', '600000002', 1), (3, 'Cis', 'Ala', '600000003', 0), (3, 'Dul', 'Jan', '', 1)");
        for (ref contractor : {sample::customer, sample::supplier}) ZAZNACZSQL(MarkKind::contractors, contractor);
        desk.open([] { SMS_WYSYLKA_BRW("KONTR_BRW", MarkKind::contractors); });
    }
    void compose(text message)
    {
        desk.key(Key::Insert);
        desk.type("Nazwa", "Promocja");
        desk.fill("Tekst wiadomości", message);
    }
    void add()
    {
        compose("Rabat");
        desk.key(Key::F10);
    }
    void send()
    {
        desk.key(Key::Ctrl + 'W');
        desk.answer("Czy uruchomić wysłanie bieżącej wysyłki SMS?", "Tak");
    }
    std::string log() { return desk.rows("Status SMS", {"Status SMS", "Status doręczenia"}); }
    std::string recipients() { return desk.rows("Telefon kom.", {"Nazwisko"}); }
};

TEST_F(Mailings, TheFormCountsCharactersAndChoosesRecipients)
{
    const std::pair<std::string, text> texts[] = {
        {std::string(1121, 'a'), "-1"}, {std::string(490, 'a') + "ł", "-1"}, {std::string(1118, 'a') + "\nę", "-1"}};
    compose("");
    for (const auto& [message, left] : texts) {
        desk.fill("Tekst wiadomości", message);
        EXPECT_EQ(desk.field("Pozostało do wpisania"), left);
        desk.key(Key::F10);
        desk.answer("Wpisano za dużo znaków!");
    }
    desk.fill("Tekst wiadomości", "Żółć");
    desk.press("Bez polskich");
    desk.press("Wstaw URL");
    desk.answer("Proszę najpierw wybrać Śledzenie URL!");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    desk.answer("musi zawierać znacznik {URL} !");
    desk.press("Wstaw URL");
    EXPECT_THAT(desk.field("Tekst wiadomości"), testing::AllOf(testing::HasSubstr("Zolc"), testing::HasSubstr("{URL}")));
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("sms-form");

    desk.pick("Osoby odbierające", "pierwszy z listy kontaktów");
    EXPECT_EQ(desk.rows("Kontrahent", {"Nazwisko i imię adresata"}), "Adamska Ola\nBorek Ewa\n");
    desk.pick("Osoby odbierające", "wszyscy z listy kontaktów");
    desk.key(Key::Ctrl + 'P');
    desk.picture("sms-recipients");
    desk.key(Key::F10);
    EXPECT_EQ(recipients(), "Adamska\nBorek\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("sms-list");
}

TEST_F(Mailings, AFailedSaveKeepsTheFormAndStoresNothing)
{
    db.run("create trigger FULL before insert on SMS_WYSYLKA_KONTAKTU begin select raise(abort, 'Brak miejsca'); end");
    add();
    desk.answer("Brak miejsca");
    EXPECT_EQ(desk.field("Tekst wiadomości"), "Rabat");
    EXPECT_EQ(count("SMS_WYSYLKA"), 0);
}

TEST_F(Mailings, WithoutARealProviderNothingCountsAsSent)
{
    add();
    EXPECT_THROW(db.call("HX_SMS_Wysylka", db.value<ref>("select ID_SMS_WYSYLKI from SMS_WYSYLKA"), sample::administrator), Refusal);
    EXPECT_EQ(count("SMS_LOG"), 0);

    USTAWPARAMKONF("s", "UslugiZewnetrzne", "Próba");
    USTAWPARAMKONF("u", "nostrelkonfgensms", "1");
    send();
    desk.answer("PRÓBA: nic nie zostało wysłane.");
    EXPECT_EQ(log(), "Próba: nie wysłano | \nPróba: nie wysłano | \nPróba: nie wysłano | \n");
    for (int key : {'S', 'K'}) {
        desk.key(Key::Ctrl + key);
        desk.answer("PRÓBA");
    }
    EXPECT_EQ(desk.selected("Wysłano"), "0");
    EXPECT_THAT(desk.hostEvents, testing::IsEmpty());
}

TEST_F(Mailings, OnlyWhatTheProviderTakesFromThoseWhoAgreedIsSent)
{
    ScriptedProvider provider;
    USTAWPARAMKONF("u", "nostrelkonfgensms", "1");
    compose("{IMIE} z {KONTRAHENT}");
    desk.press("Wiadomość spersonalizowana");
    desk.key(Key::F10);
    db.run("update KONTAKT set SMS_ZGODA=0 where NAZWISKO='Zych'");
    provider.online = false;
    desk.key(Key::Ctrl + 'W');
    desk.answer("Brak połączenia z internetem.");

    provider.online = true;
    provider.breaksAt = "600000002";
    send();
    desk.answer("Pominięto odbiorców: 2 z 3.");
    EXPECT_THAT(provider.sent, ElementsAre("600000001: Ola z Budomex"));
    EXPECT_THAT(desk.hostEvents, ElementsAre(Event::Chosen));
    provider.lost = "600000001";
    desk.key(Key::Ctrl + 'S');
    desk.answer("Sprawdzono status doręczenia SMS.");
    EXPECT_EQ(log(), "Wysłano | Nie dostarczony\nNie wysłano: Zerwane połączenie | \nNie wysłano: brak zgody na SMS-y | \n");
    desk.picture("sms-log");

    provider.rejected = "600000001";
    send();
    desk.answer("była już wysłana", "Tak");
    desk.answer("Nic nie zostało wysłane.");
    EXPECT_EQ(desk.selected("Wysłano"), "1");
    desk.pick("Status", "Nie dostarczony");
    EXPECT_EQ(desk.selected("Nazwa"), "Promocja");
    desk.pick("Status", "Dostarczony");
    EXPECT_EQ(desk.rows("Wysłano"), "");
}

TEST_F(Mailings, WhoeverSendsOnAfterABreakWritesToNobodyTwice)
{
    struct Killed : std::exception {};
    struct : ScriptedProvider {
        outside::Receipt send(text number, text message) override
        {
            waited |= database().inTransaction();  // which would keep all other programs from writing
            outside::Receipt receipt = ScriptedProvider::send(number, message);
            if (sent.size() == 2) throw Killed();
            return receipt;
        }
        bool waited = false;
    } provider;
    db.run("update KONTAKT set TEL_KOM='600000009' where NAZWISKO='Zych'");
    add();
    const auto mailing = db.value<ref>("select ID_SMS_WYSYLKI from SMS_WYSYLKA");
    EXPECT_THROW(sms::sendMailing(db, mailing, sample::administrator, [](const auto& work) { work(); }), Killed);
    EXPECT_EQ(desk.selected("Wysłano"), "0");
    send();
    desk.answer("Wiadomość SMS została wysłana.");
    EXPECT_THAT(provider.sent, ElementsAre("600000001: Rabat", "600000002: Rabat", "600000009: Rabat"));
    EXPECT_FALSE(provider.waited);
    EXPECT_EQ(log(), "Wysłano | \nPrzekazano dostawcy, brak potwierdzenia | \nWysłano | \n");
    send();
    desk.answer("była już wysłana", "Tak");
    desk.answer("Wiadomość SMS została wysłana.");
    EXPECT_EQ(provider.sent.size(), 6);
}

TEST_F(Mailings, RecipientsComeOnceAndACancelledCopyGoes)
{
    add();
    desk.key(Key::Ctrl + Key::Insert);
    standOn("Budomex");
    desk.key(Key::Enter);
    desk.answer("Odbiorca został już dodany do wysyłki!");
    desk.menu("Powiel", "Wysłano");
    EXPECT_EQ(count("SMS_WYSYLKA"), 2);
    desk.press("Anuluj");
    EXPECT_EQ(count("SMS_WYSYLKA"), 1);

    desk.key(Key::Ctrl + Key::Insert);
    mark("Rembud");
    desk.key(Key::Ctrl + 'K');
    desk.key(Key::Ctrl + Key::Delete);
    desk.answer("Czy chcesz usunąć przypisanego odbiorcę?", "Tak");
    EXPECT_EQ(recipients(), "Borek\nZych\nLewandowska\n");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć bieżącą wysyłkę SMS?", "Tak");
    EXPECT_EQ(count("SMS_WYSYLKA_KONTAKTU") + count("SMS_WYSYLKA"), 0);
}

TEST_F(Mailings, RecipientsFollowTheKindOfTheMarks)
{
    const ref order = db.value<ref>("insert into ZAMOWIENIE (ID_KONTRAHENTA) values (3) returning ID_ZAMOWIENIA");
    const ref debt = db.value<ref>("insert into ROZRACHUNEK (TYP_PLATNIKA, ID_PLATNIKA) values ('k', 3) returning ID_ROZRACHUNKU");
    constexpr int32 contacts = 777;
    ZAZNACZSQL(MarkKind::orders, order);
    ZAZNACZSQL(MarkKind::settlements, debt);
    for (text surname : {"Borek", "Cis"}) ZAZNACZSQL(contacts, db.value<ref>("select ID_KONTAKTU from KONTAKT where NAZWISKO={}", surname));
    for (auto [marks, contactMarks] : {std::pair<int32, int32>(MarkKind::orders, 0), {MarkKind::settlements, 0}, {0, contacts}}) {
        desk.open([marks = marks, contactMarks = contactMarks] { SMS_WYSYLKA_BRW("ZAM_BRW", marks, contactMarks); });
        if (!contactMarks) desk.key(Key::Insert);
        EXPECT_EQ(desk.rowsOnTab("Nr tel. kom.", {"Nazwisko i imię adresata"}), "Borek Ewa\n") << marks;
        desk.key(Key::Esc);
        desk.key(Key::Esc);
    }
}

}
