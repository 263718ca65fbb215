#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/inter_dokh_vat.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/maggen_v.hpp"
#include "platform/tables/uzytkownik.hpp"
#include "platform/testing/shown.hpp"
#include <gmock/gmock.h>
#include <thread>

namespace {

struct Tables : testing::Test {
    Tables() { useDatabase(std::make_unique<Server>(":memory:")); }
    ~Tables() override { useDatabase(nullptr); }
    // Runs all; answers the rows of the last.
    static std::string run(std::initializer_list<text> statements)
    {
        Rows last;
        for (text sql : statements) last = database().run(sql);
        return shown(last);
    }
};

TEST_F(Tables, EveryTableAndViewCanBeReadAndEveryTriggerPrepares)
{
    ASSERT_GT(tables().size(), 150u);
    for (const TableInfo* table : tables()) {
        std::string name(table->name), assignments;
        EXPECT_EQ(database().run("select * from " + name).names.size(), table->layout->columns.size()) << name;
        if (table->isView()) continue;
        for (const ColumnInfo& column : table->layout->columns) assignments += "," + std::string(column.name) + "=1";
        database().check("insert into " + name + " default values");
        database().check("update " + name + " set " + assignments.substr(1));
        database().check("delete from " + name);
    }
    EXPECT_EQ(run({"select xtype from sysobjects where name in ('kontrahent', 'vax')"}), "U");
}

TEST_F(Tables, ListsKeepTheNamesTheySortBy)
{
    run({"insert into KONTRAHENT(NAZWA) values ('Alfa'), ('Beta')", "insert into MAGAZYN(NAZWA) values ('Sklep')",
         "insert into PRACOWNIK(NAZWISKO, IMIE_1) values ('Nowak', 'Jan')", "insert into UZYTKOWNIK(NAZWA) values ('ewa')",
         "insert into DOKUMENT_MAGAZYNOWY(ID_KONTRAHENTA, ID_KONTRAHENTA2, ID_MAGAZYNU_DOCELOWEGO) values (1,2,1), (0,2,1), (0,0,1)",
         "insert into DOKUMENT_HANDLOWY(ID_KONTRAHENTA, ID_PLATNIKA, ID_PRACOWNIKA) values (1,2,1)",
         "insert into ZAMOWIENIE(ID_KONTRAHENTA, ID_PRACOWNIKA) values (2,1)",
         "insert into PROGRAM_LOJAL(ID_KONTRAHENTA, ID_UZYTKOWNIKA) values (2,1)"});
    auto names = "select KONTRAHENT from DOKUMENT_MAGAZYNOWY not indexed"
                 " union all select KONTRAHENT+'/'+PLATNIK+'/'+PRACOWNIK from DOKUMENT_HANDLOWY"
                 " union all select KONTRAHENT+'/'+PRACOWNIK from ZAMOWIENIE union all select KONTRAHENT+'/'+UZYTKOWNIK from PROGRAM_LOJAL";
    EXPECT_EQ(run({names}), "Alfa; Beta; Sklep; Alfa/Beta/Nowak Jan; Beta/Nowak Jan; Beta/ewa");
    EXPECT_EQ(run({"update UZYTKOWNIK set NAZWA='iza'", "update DOKUMENT_HANDLOWY set ID_KONTRAHENTA=0", names}),
              "Alfa; Beta; Sklep; /Beta/Nowak Jan; Beta/Nowak Jan; Beta/iza");
}

TEST_F(Tables, ContractorsGetFreeAccountsOfThePool)
{
    auto add = "insert into KONTRAHENT(ID_FIRMY) values (1)";
    auto accounts = "select KOD_KONTRAHENTA, RAKS_KOD_KONTRAHENTA from KONTRAHENT order by ID_KONTRAHENTA";
    run({"insert into FIRMA(NR_FK_PULA_OD, NR_FK_PULA_DO) values (200, 203)"});
    auto addTyped = "insert into KONTRAHENT(ID_FIRMY, KOD_KONTRAHENTA, RAKS_KOD_KONTRAHENTA) values (1, 202, 'R')";
    EXPECT_EQ(run({add, addTyped, add, add, add, accounts}), "200|200; 202|R; 203|203; 201|201; 0|");
}

TEST_F(Tables, KeptColumnsFollowTheirSources)
{
    EXPECT_EQ(run({"insert into ARTYKUL(NAZWA) values ('Mąka'), ('Sól')", "update ARTYKUL set NAZWA2='tortowa' where ID_ARTYKULU=1",
                   "select NAZWA_CALA from ARTYKUL order by 1"}),
              "Mąka tortowa; Sól");
    EXPECT_EQ(run({"insert into KONTRAHENT(NAZWA, MIEJSCOWOSC) values ('Alfa', 'Łódź'), ('Beta', '')",
                   "update KONTRAHENT set NIP='123' where NAZWA='Beta'",
                   "insert into PROGRAM_LOJAL(ID_KONTRAHENTA, ILOSC_PKT, WARTOSC) values (1, 10, 0.1), (1, -3, 0.2), (1, 5, 1), (1, 1, 9)",
                   "update PROGRAM_LOJAL set ID_KONTRAHENTA=2 where ILOSC_PKT=5", "delete PROGRAM_LOJAL where ILOSC_PKT=1",
                   "select KLUCZ, LOJAL_PKT, LOJAL_WARTOSC from KONTRAHENT order by 1"}),
              "Alfa Łódź|7|0.3; Beta 123|5|1");
    auto state = "select STAN_BUFORA from BUFOR";
    auto line = "insert into BUFOR_POZYCJA(ID_BUFORA, ILOSC, DO_ROZLICZENIA) values (1, 5, 5)";
    EXPECT_EQ(run({"insert into BUFOR default values", line, line, state}), "0");
    EXPECT_EQ(run({"update BUFOR_POZYCJA set DO_ROZLICZENIA=0 where ID_POZYCJI=1", state}), "1");
    EXPECT_EQ(run({"update BUFOR_POZYCJA set DO_ROZLICZENIA=0", state}), "2");
    EXPECT_EQ(run({line, state}), "1");
    EXPECT_EQ(run({"delete BUFOR", "select count(*) from BUFOR_POZYCJA"}), "0");
}

TEST_F(Tables, DeletedOrderGivesBackItsReservations)
{
    run({"insert into ARTYKUL(ZAREZERWOWANO) values (7)", "insert into ZAMOWIENIE(TYP) values (1), (1)",
         "insert into POZYCJA_DOKUMENTU_MAGAZYNOWEGO(ID_ARTYKULU, ZAREZERWOWANO) values (1, 7)",
         "insert into POZYCJA_ZAMOWIENIA(ID_ZAMOWIENIA, ID_ARTYKULU) values (1, 1), (1, 1), (2, 1)",
         "insert into TABELA_POWIAZAN_ZAMOWIEN(ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, REZ_REALIZ, ZAREZERWOWANO)"
         " values (1, 1, 1, 1, 1), (1, 2, 1, 1, 2), (2, 3, 1, 1, 4)",
         "delete ZAMOWIENIE where ID_ZAMOWIENIA=1"});
    EXPECT_EQ(run({"select a.ZAREZERWOWANO, d.ZAREZERWOWANO, p.ID_ZAMOWIENIA, t.ID_ZAMOWIENIA"
                   " from ARTYKUL a, POZYCJA_DOKUMENTU_MAGAZYNOWEGO d, POZYCJA_ZAMOWIENIA p, TABELA_POWIAZAN_ZAMOWIEN t"}),
              "4|4|2|2");
}

TEST_F(Tables, UpdateWritesOnlyWhatChanged)
{
    run({"insert into KONTRAHENT(NAZWA) values ('Alfa')"});
    DOKMAG.clear();
    DOKMAG.NUMER = "wz 1";
    DOKMAG.ID_KONTRAHENTA = 1;
    ASSERT_EQ(DOKMAG.insert(), 0) << FILEERRORMSG();
    EXPECT_EQ(DOKMAG.ID_DOK_MAGAZYNOWEGO, 1);
    EXPECT_EQ(DOKMAG.KONTRAHENT, "Alfa");

    run({"update DOKUMENT_MAGAZYNOWY set UWAGI='cudze'"});
    DOKMAG.NUMER = "WZ 1";
    DOKMAG.KONTRAHENT = "nie";
    DOKMAG.NUMERDH = "nie";
    ASSERT_EQ(DOKMAG.update(), 0) << FILEERRORMSG();
    EXPECT_EQ(run({"select NUMER, UWAGI, KONTRAHENT, DOK_KOREKTY, ID_MM, ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY"}),
              "WZ 1|cudze|Alfa|null|null|0");

    DOKMAG1 = DOKMAG;
    DOKMAG1.ODEBRAL = "O'Neil {} 5%";
    ASSERT_EQ(DOKMAG1.update(), 0) << FILEERRORMSG();
    ASSERT_EQ(DOKMAG.fetch(), 0);
    EXPECT_EQ(DOKMAG.ODEBRAL, "O'Neil {} 5%");

    ASSERT_EQ(DOKMAG1.remove(), 0);
    DOKMAG.UWAGI = "za późno";
    EXPECT_EQ(DOKMAG.update(), 90);
    EXPECT_THAT(FILEERRORMSG(), testing::HasSubstr("usunięty"));
    EXPECT_EQ(DOKMAG.read(1), 35);
    EXPECT_EQ(DOKMAG.UWAGI, "za późno");
}

TEST_F(Tables, RowsWithoutAnIdAreKnownByTheirKey)
{
    run({"insert into INTER_DOKH_VAT(ID_DOKUMENTU_HANDLOWEGO, KOD_VAT, NETTO) values (1, '8', 2), (1, '23', 1), (2, '23', 3)"});
    INTHV.ID_DOKUMENTU_HANDLOWEGO = 1;
    INTHV.set(INTHV.ID_DOKUMENTU_HANDLOWEGO);
    ASSERT_EQ(INTHV.next(), 0);
    INTHV.KOD_VAT = "8";
    EXPECT_EQ(INTHV.update(), 90);
    EXPECT_EQ(FILEERRORMSG(), "Taki zapis już istnieje.\nViolation of PRIMARY KEY: duplicate row in INTER_DOKH_VAT");
    INTHV.KOD_VAT = "ZW";
    EXPECT_EQ(INTHV.update(), 0);
    ASSERT_EQ(INTHV.next(), 0);
    EXPECT_EQ(INTHV.remove(), 0);
    EXPECT_EQ(INTHV.next(), 1);
    EXPECT_EQ(run({"select KOD_VAT, NETTO from INTER_DOKH_VAT order by 2"}), "ZW|1; 23|3");
}

TEST_F(Tables, BuffersWriteThroughViewsAndComeBackAsSaved)
{
    JEDPOD.clear();
    JEDPOD.SKROT = "szt";
    ASSERT_EQ(JEDPOD.insert(), 0) << FILEERRORMSG();
    JED.SKROT = "SZT ";
    ASSERT_EQ(JED.fetch(JED.SKROT, JED.ID_ARTYKULU), 0);
    EXPECT_EQ(JED.ID_JEDNOSTKI, JEDPOD.ID_JEDNOSTKI);

    short copy = JED.saveBuffer();
    JED.clear();
    JED.restoreBuffer(copy);
    EXPECT_EQ(JED.SKROT, "szt");

    for (int i = 0; i < 2; ++i) {  // empty logins are NULL, so they do not clash
        UZY.clear();
        EXPECT_EQ(UZY.insert(), 0) << FILEERRORMSG();
    }
    EXPECT_EQ(MAGGENV.insert(), 90);
    EXPECT_THROW(MAGGENV.SETNAME("X; drop table Y"), DatabaseError);
}

TEST(Buffers, EachThreadHasItsOwn)
{
    KON.NAZWA = "tutaj";
    std::thread([] {
        EXPECT_EQ(KON.NAZWA, "");
        EXPECT_EQ(bufferNamed("kon1"), &KON1);
    }).join();
    EXPECT_EQ(bufferNamed("NIC"), nullptr);
}

}
