#include "platform/engine/programs.hpp"
#include "platform/tables/states.hpp"
#include "platform/testing/company.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>

namespace {

using namespace sample;
using testing::HasSubstr;
using testing::ThrowsMessage;

struct Contractors : testing::Test {
    void remove(ref contractor) { db.call("HXW_KartotekaZapisSkasuj", "kontrahent", contractor, administrator); }
    Company firm;
    Server& db = firm.db;
};

TEST_F(Contractors, AnotherUsersLockHoldsAgainstEverything)
{
    ref held = firm.contractor("Nowy");
    db.call("HXW_KartotekaSemaforUstaw", "kontrahent", held, storeman, 2);
    db.call("HXW_KartotekaSemaforPoloz", "kontrahent", held, administrator);
    auto locked = ThrowsMessage<Refusal>(HasSubstr("Lock"));
    EXPECT_THAT([&] { db.call("HXW_KartotekaSemaforUstaw", "kontrahent", held, administrator, 2); }, locked);
    EXPECT_THAT([&] { remove(held); }, locked);
    EXPECT_THAT([&] { db.call("HX_ZmienKlasyfikacje", company, held, 3, administrator, 0); }, locked);

    db.execute("insert into ZAZNACZONE (ID, UZYCIE, ID_SESJI) values ({}, 120, {}), ({}, 120, {})", held, administrator, customer,
               administrator);
    EXPECT_EQ(shown(db.call("HX_ZmienGrupeCenowa", company, held, 3, administrator, 120)), "Nowy (Marek Wójcik)");  // is told
    EXPECT_EQ(db.value<std::string>("select group_concat(NAZWA) from KONTRAHENT where ID_GRUPY=3"), "Budomex");
}

TEST_F(Contractors, OnlyAnUnusedOneIsDeletedAndWithAllItHas)
{
    ref payer = firm.contractor("Płatnik"), unused = firm.contractor("Nowy");
    db.execute("update KONTRAHENT set ID_PLATNIKA={} where ID_KONTRAHENTA={}", payer, unused);
    db.execute("insert into KONTAKT (ID_KONTRAHENTA, NAZWISKO) values ({}, 'Lis')", unused);
    for (ref kept : {retail, customer, supplier, payer}) EXPECT_THROW(remove(kept), Refusal);
    remove(unused);
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'PłatnikKarta', {})", payer);
    EXPECT_THROW(remove(payer), Refusal);
    db.execute("delete from PARAMETR_KONFIGURACJI where KLUCZ = 'PłatnikKarta'");
    remove(payer);
    EXPECT_EQ(db.value<int>("select count(*) from KONTAKT where ID_KONTRAHENTA not in (select ID_KONTRAHENTA from KONTRAHENT)"), 0);
}

TEST_F(Contractors, CopiesGetNamesAndAccountsOfTheirOwn)
{
    db.execute("update KONTRAHENT set NAZWA={} where ID_KONTRAHENTA={}", std::string(50, 'x'), supplier);
    auto first = db.value<ref>("call HX_PowielKontrahenta({}, {}, {})", company, storeman, supplier);
    db.call("HX_PowielKontrahenta", company, storeman, supplier);
    auto copies = db.select<std::string, std::string, ref, ref>(
        "select NAZWA, NIP, ID_RACHUNKU, SEMAFOR from KONTRAHENT where ID_KONTRAHENTA>={} order by ID_KONTRAHENTA", first);
    EXPECT_THAT(copies, testing::ElementsAre(std::tuple(std::string(42, 'x') + " (kopia)", "", ref(), storeman),
                                             std::tuple(std::string(40, 'x') + " (kopia 2)", "", ref(), storeman)));
    EXPECT_EQ(db.value<int>("select count(*) - count(distinct KOD_KONTRAHENTA) from KONTRAHENT"), 0);
}

TEST_F(Contractors, ACopyIsAnotherPersonWhoHasAgreedToNothing)
{
    constexpr text personal = "PESEL, REGON, DOKUMENT_TOZSAMOSCI_NUMER, ZGODA_NA_FAKTURY_ELEKTRONICZNE, ZGODA_NA_PRZETWARZANIE, KTO_WPISAL";
    db.execute("update KONTRAHENT set PESEL='44051401359', REGON='630303023', DOKUMENT_TOZSAMOSCI_NUMER='ABC', KTO_WPISAL='ktoś',"
               " ZGODA_NA_FAKTURY_ELEKTRONICZNE=1, ZGODA_NA_PRZETWARZANIE=1 where ID_KONTRAHENTA={}",
               supplier);
    const auto copy = db.value<ref>("call HX_PowielKontrahenta({}, {}, {})", company, storeman, supplier);
    EXPECT_EQ(shown(db.query("select " + std::string(personal) + " from KONTRAHENT where ID_KONTRAHENTA={}", copy)), "|||0|0|");
}

TEST_F(Contractors, NothingIsAddedToARowThatIsGone)
{
    const auto add = [&](const std::string& table, const std::string& column, ref owner) {
        return [=, this] { db.execute("insert into " + table + " (" + column + ") values ({})", owner); };
    };
    const ref gone = firm.contractor("Nowy"), noArticle = 999'999;
    remove(gone);
    for (const char* table :
         {"KONTAKT", "MIEJSCE_DOSTAWY", "ADRESY_KONTRAHENTA", "RACHUNEK_KONTRAHENTA", "CENNIK_KONTRAHENTA", "PROGRAM_LOJAL"})
        EXPECT_THAT(add(table, "ID_KONTRAHENTA", gone), ThrowsMessage<Refusal>(HasSubstr("Kontrahent został"))) << table;
    for (const char* table : {"KOD_KRESKOWY", "JEDNOSTKA", "CENA_ARTYKULU", "CENNIK_KONTRAHENTA", "ZAMIENNIK", "PRODUKT_WARIANT"})
        EXPECT_THAT(add(table, "ID_ARTYKULU", noArticle), ThrowsMessage<Refusal>(HasSubstr("Artykuł został"))) << table;
}

TEST_F(Contractors, WhatACancelBringsBackCannotBeDeletedMeanwhile)
{
    const ref buyer = firm.contractor("Nowy"), trowel = firm.article("Kielnia");
    db.execute("insert into KONTAKT (ID_KONTAKTU, ID_KONTRAHENTA) values (900, {})", buyer);
    db.execute("insert into MIEJSCE_DOSTAWY (ID_MIEJSCA_DOSTAWY, ID_KONTRAHENTA) values (900, {})", buyer);
    db.execute("insert into PRODUKT_WARIANT (ID_WARIANTU, ID_ARTYKULU) values (900, {})", trowel);
    const ref order = firm.order({{trowel, 1}, {cement, 1}}, buyer);
    db.execute("update ZAMOWIENIE set ID_KONTAKTU = 900 where ID_ZAMOWIENIA = {}", order);
    db.execute("insert into DOSTAWA (ID_ZAMOWIENIA, ID_MIEJSCA_DOSTAWY) values ({}, 900)", order);
    db.execute("update POZYCJA_ZAMOWIENIA set ID_WARIANTU = 900 where ID_ARTYKULU = {}", trowel);
    db.call("WU_UstawBlokadeNaZamowieniu", order, administrator, EditState::changed, 0);
    db.call("WU_UsunPozycjeZamowienia",
            db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ARTYKULU = {}", trowel));
    db.execute("delete from DOSTAWA where ID_ZAMOWIENIA = {}", order);
    db.execute("update ZAMOWIENIE set ID_KONTRAHENTA = {}, ID_KONTAKTU = null where ID_ZAMOWIENIA = {}", customer, order);

    const auto changedNow = ThrowsMessage<Refusal>(HasSubstr("ktoś właśnie zmienia ("));
    EXPECT_THAT([&] { remove(buyer); }, changedNow);
    EXPECT_THAT([&] { db.call("HX_KartotekaZapisSkasuj", "artykul", trowel, administrator); }, changedNow);
    EXPECT_THAT([&] { db.call("HX_UsunMiejsceDostawy", 900); }, ThrowsMessage<Refusal>(HasSubstr("wskazują je")));
    for (std::string row : {"KONTAKT where ID_KONTAKTU", "MIEJSCE_DOSTAWY where ID_MIEJSCA_DOSTAWY", "PRODUKT_WARIANT where ID_WARIANTU"})
        EXPECT_THAT([&] { db.execute("delete from " + row + " = 900"); }, changedNow) << row;

    db.call("WU_UsunBlokadeZamowienia", order, 1);
    EXPECT_EQ(shown(db.query("select z.ID_KONTRAHENTA, z.ID_KONTAKTU, d.ID_MIEJSCA_DOSTAWY, p.ID_ARTYKULU, p.ID_WARIANTU from ZAMOWIENIE z"
                             " join DOSTAWA d on d.ID_ZAMOWIENIA = z.ID_ZAMOWIENIA join POZYCJA_ZAMOWIENIA p on p.ID_ZAMOWIENIA ="
                             " z.ID_ZAMOWIENIA where z.ID_ZAMOWIENIA = {} order by p.ID_POZYCJI_ZAMOWIENIA limit 1",
                             order)),
              sqlText("{}|900|900|{}|900", buyer, trowel));
}

TEST_F(Contractors, AFormCannotNameOneThatIsGone)
{
    const ref gone = firm.contractor("Nowy");
    remove(gone);
    for (std::string column :
         {"KONTRAHENT set ID_PLATNIKA", "ARTYKUL set ID_DOSTAWCY_PREFEROWANEGO", "ARTYKUL set ID_PRODUCENTA",
          "DOKUMENT_MAGAZYNOWY set ID_KONTRAHENTA", "DOKUMENT_HANDLOWY set ID_KONTRAHENTA", "ZAMOWIENIE set ID_KONTRAHENTA",
          "KONTRAHENT set ID_GRUPY", "KONTRAHENT set ID_KLASYFIKACJI", "KONTRAHENT set ID_HANDLOWCA", "KONTRAHENT set ID_TABELI_ODSETEK",
          "KONTRAHENT set ID_FORMY_DOSTAWY_DOM", "ARTYKUL set ID_KATEGORII", "ARTYKUL set ID_KATEGORII_TREE", "ARTYKUL set ID_CENY_DOM",
          "ARTYKUL set ID_JEDNOSTKI"})
        EXPECT_THAT([&] { db.execute("update " + column + " = {}", gone); }, ThrowsMessage<Refusal>(HasSubstr("w międzyczasie usuni")))
            << column;
}

TEST_F(Contractors, AFormThatIsGivenUpReturnsTheDefaultAccountAndWhatNamedAContact)
{
    db.execute("insert into RACHUNEK_KONTRAHENTA (ID_RACHUNKU, ID_KONTRAHENTA) values (900, {})", customer);
    db.execute("update KONTRAHENT set ID_RACHUNKU = 900 where ID_KONTRAHENTA = {}", customer);
    db.execute("insert into KONTAKT (ID_KONTAKTU, ID_KONTRAHENTA, NAZWISKO) values (900, {}, 'Lis'), (901, {}, 'Wilk')", customer,
               customer);
    db.run("insert into NOSTREL_ZADANIE (ID_ZADANIA, TEMAT) values (7, 'Zadzwonić'), (8, 'Napisać')");
    db.run("insert into SMS_WYSYLKA (ID_SMS_WYSYLKI, NAZWA) values (905, 'Promocja'), (906, 'Święta')");
    db.run("insert into SMS_WYSYLKA_KONTAKTU (ID_SMS_WYSYLKI, ID_KONTAKTU) values (905, 900), (906, 900)");
    db.run("insert into NOSTREL_INTER_KONTAKT (ID_ZADANIA, ID_KONTAKTU) values (7, 900), (8, 900)");
    const auto state = [&] {
        return shown(db.query(
            "select (select ID_RACHUNKU from KONTRAHENT where ID_KONTRAHENTA = {}), (select group_concat(ID_RACHUNKU)"
            " from RACHUNEK_KONTRAHENTA where ID_RACHUNKU >= 900), (select group_concat(ID_ZADANIA || '>' || ID_KONTAKTU) from (select *"
            " from NOSTREL_INTER_KONTAKT order by 1, 2)), (select group_concat(ID_SMS_WYSYLKI)"
            " from SMS_WYSYLKA_KONTAKTU where ID_KONTAKTU = 900)",
            customer));
    };
    for (text account : {"insert into RACHUNEK_KONTRAHENTA (ID_RACHUNKU, ID_KONTRAHENTA) values (901, {})",
                         "delete from RACHUNEK_KONTRAHENTA where ID_RACHUNKU = 900 and {}"}) {
        {
            const UnsavedForm form("KONTRAHENT", customer);
            db.execute(account, customer);
            db.execute("update KONTRAHENT set ID_RACHUNKU = (select max(ID_RACHUNKU) from RACHUNEK_KONTRAHENTA) where ID_KONTRAHENTA = {}",
                       customer);
            db.run("delete from KONTAKT where ID_KONTAKTU = 900");
        }
        if (account.starts_with("delete")) break;
        db.call("HX_CofnijNiezapisane", "KONTRAHENT", customer);
        EXPECT_EQ(state(), "900|900|7>900,8>900|905,906");
    }
    // Meanwhile a colleague goes on with others.
    db.run("insert into NOSTREL_INTER_KONTAKT (ID_ZADANIA, ID_KONTAKTU) values (7, 901)");
    db.run("delete from SMS_WYSYLKA where ID_SMS_WYSYLKI = 906");
    db.call("HX_CofnijNiezapisane", "KONTRAHENT", customer);
    EXPECT_EQ(state(), "900|900|7>900,7>901,8>900|905");
}

TEST_F(Contractors, ADeliveryPlaceOfACancelledFormStaysOnceADocumentNamesIt)
{
    const ref kept = 901, dropped = 902;
    {
        const UnsavedForm form("KONTRAHENT", customer);
        for (ref place : {kept, dropped})
            db.execute("insert into MIEJSCE_DOSTAWY (ID_MIEJSCA_DOSTAWY, ID_KONTRAHENTA) values ({}, {})", place, customer);
    }
    db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO, ID_MIEJSCA_DOSTAWY) values ({}, {})", firm.issue({{cement}}), kept);
    db.call("HX_CofnijNiezapisane", "KONTRAHENT", customer);
    EXPECT_EQ(shown(db.query("select ID_MIEJSCA_DOSTAWY from MIEJSCE_DOSTAWY where ID_MIEJSCA_DOSTAWY > 900")), "901");
}

}
