// Mobile numbers, a mailing that waits, and the first members of the loyalty programme.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/sms/sms.hpp"
#include "platform/sample/company.hpp"
#include "platform/sample/making.hpp"

namespace sample {
namespace {

void addMailing(Server& db)
{
    fill(db, "SMS_SZABLON", "KONTEKST, NAZWA, TRESC",
         {{"KONTR_BRW", "Promocja", "Dzien dobry! Do konca tygodnia farby 15% taniej. Zapraszamy."},
          {"ZAM_BRW", "Towar do odbioru", "Dzien dobry! Zamowiony towar czeka na odbior."}});
    fill(db, "SMS_TRACKING_URL", "NAZWA, ADRES_WWW", {{"Gazetka", "https://sklad.example/gazetka"}});

    constexpr int daysAgo = 40;
    const auto mailing = db.value<ref>(call(HX_SMS_DodajWysylke{.company = company,
                                                                .context = "KONTR_BRW",
                                                                .user = administrator,
                                                                .name = "Otwarcie sezonu",
                                                                .message = "Od maja czynne także w soboty."}));
    db.execute("update SMS_WYSYLKA set DATA_CZAS = DATA_CZAS - {}", daysAgo);
    db.execute("insert into SMS_WYSYLKA_KONTAKTU (ID_SMS_WYSYLKI, ID_KONTAKTU) select {}, ID_KONTAKTU from KONTAKT where SMS_ZGODA = 1",
               mailing);
}

void addMember(Server& db, text name)
{
    const auto member = db.value<ref>("select ID_KONTRAHENTA from KONTRAHENT where NAZWA = {}", name);
    updateRow(db, "KONTRAHENT", member, {{"PRG_LOJAL", 1}});
    fill(db, "PROGRAM_LOJAL", "ID_FIRMY, ID_KONTRAHENTA, RODZAJ, DATA_DOK, NR_DOK, ILOSC_PKT, WARTOSC, ID_UZYTKOWNIKA, OPIS",
         {{company, member, "R", TODAY() - 60, "KARTA 1", 100, 0, administrator, "Punkty na powitanie"},
          {company, member, "R", TODAY() - 35, "KARTA 2", 250, 2500, administrator, "Zakupy sprzed przystąpienia do programu"},
          {company, member, "R", TODAY() - 7, "NAGRODA 1", -120, -60, administrator, "Poziomica"}});
}

}

void makeMarketing(Server& db)
{
    db.execute("update KONTAKT set TEL_KOM = printf('555000%03d', ID_KONTRAHENTA), SMS_ZGODA = ID_KONTRAHENTA % 8 <> 0"
               " where ID_KONTRAHENTA >= {} and ID_KONTRAHENTA % 4 = 0",
               firstOrdinaryContractor);
    addMailing(db);
    addMember(db, "Sklep Majster");
    fill(db, "WYROZNIK_KONTRAHENTA", "NAZWA, DOMYSLNY", {{"detal", 1}, {"hurt", 0}, {"inwestycje", 0}});
    db.execute(
        "insert into RACHUNEK_WIRTUALNY_SCHEMAT (ID_RACHUNKU_FIRMY, CZY_DOMYSLNY) select ID_RACHUNKU, 1 from RACHUNEK_FIRMY where DOMYSLNY = 1");
}

}
