#include "platform/tables/globals.hpp"
#include "platform/testing/company.hpp"
#include "zelkorin/contractors.hpp"
#include "zelkorin/contractors/criteria.hpp"
#include <gtest/gtest.h>

namespace {

// `change` makes Budomex (2) the only contractor that `criteria` describe; "-" before them: the only one they no longer describe.
struct Case {
    text criteria, change;
};
constexpr Case cases[] = {
    {"DOST_ODB=1", "DOSTAWCA=1"},
    {"-DOST_ODB=2", "ODBIORCA=0"},
    {"DOST_ODB=3", "DOSTAWCA=1"},
    {"-PLATNIKVAT=1", "PLATNIK_VAT=0"},
    {"PLATNIKVAT=3", "PLATNIK_VAT=0"},
    {"NAZWA=o'ŁA", "NAZWA='O''łabędź'"},
    {"NAZWA_PELNA=zz", "NAZWA_PELNA='ZZ Top'"},
    {"WYROZNIK=A", "WYROZNIK='AB'"},
    {"KONTRAHENTUE=1", "KONTRAHENTUE=1"},
    {"PRG_LOJAL=1", "PRG_LOJAL=1"},
    {"PRG_LOJAL_PKT=1;PRG_LOJAL_PKT_OD=10;PRG_LOJAL_PKT_DO=20", "LOJAL_PKT=20"},
    {"PRG_LOJAL_PKT=2;PRG_LOJAL_PKT_OD=-20;PRG_LOJAL_PKT_DO=-10", "LOJAL_WARTOSC=-15.5"},
    {"ZABLOKOWANY=1", "BLOKOWANIE=1"},
    {"-ZABLOKOWANY=2", "BLOKOWANIE=3"},
    {"ID_KLAS=3", "ID_KLASYFIKACJI=3"},
    {"ID_GRUP=3", "ID_GRUPY=3"},
    {"ID_PLATNIKA=4", "ID_PLATNIKA=4"},
    {"ID_HANDLOWCA=1", "ID_HANDLOWCA=1"},
    {"KOD=11;WOJEWODZTWO=w;POWIAT=p;MIASTO=m;ULICA=ług;KRAJ=D",
     "KOD_POCZTOWY='11-1', WOJEWODZTWO='W1', POWIAT='P1', MIEJSCOWOSC='M1', ULICA_LOKAL='Długa', SYM_KRAJU='DE'"},
    {"TYP_ADRESU=1;KOD=11;WOJEWODZTWO=w;POWIAT=p;MIASTO=m;ULICA=ług;KRAJ=D",
     "KOD_POCZTOWY_KOR='11-1', WOJEWODZTWO_KOR='W1', POWIAT_KOR='P1', MIEJSCOWOSC_KOR='M1', ULICA_LOKAL_KOR='Długa', SYM_KRAJU_KOR='DE'"},
    {"TYP_ADRESU=2;KOD=99;MIASTO=nin;ULICA=Rynek", "insert into MIEJSCE_DOSTAWY (ID_KONTRAHENTA, MIEJSCOWOSC, ULICA_LOKAL)"
                                                   " values (2, 'Konin', 'Rynek 1'), (3, 'Konin', 'Polna 1')"},
    {"TYP_ADRESU=2;KOD=99;MIASTO=nin;ULICA=Rynek", "insert into MIEJSCE_DOSTAWY (ID_KONTRAHENTA, KOD_POCZTOWY) values (2, '99-100')"},
    {"CZY_LIMIT=1;LIMIT=0.5;LIMIT_DO=10.25", "LIMIT_KUPIECKI=10.25"},
    {"CZY_TERMINNAL=1;TERMINNAL=90;TERMINNAL_DO=99", "TERMIN_NALEZNOSCI=90"},
    {"CZY_TERMINZOB=1;TERMINZOB=90;TERMINZOB_DO=99", "TERMIN_ZOBOWIAZAN=95"},
    {"CZY_TERMINZOB=1;TERMINZOB=90", "TERMIN_ZOBOWIAZAN=95"},
    {"RABAT=-2.35", "DOMYSLNY_RABAT=-2.35"},
    {"FORMA_PLATNOSCI=czek", "FORMA_PLATNOSCI='czek'"},
    {"-CZY_EMAIL=1", "ADRES_EMAIL=''"},
    {"CZY_EMAIL=2", "ADRES_EMAIL=''"},
    {"E_MAIL=@inny", "ADRES_EMAIL='a@inny.example'"},
    {"CZY_ZGODA=2", "ZGODA_NA_PRZETWARZANIE=2"},
    {"CZY_ZGODA_NA_FAKT=1", "ZGODA_NA_FAKTURY_ELEKTRONICZNE=1"},
    {"KON_ZWOLNIONY_Z_AKCYZY=3", "AKCYZA_ZWOLNIONY=2"},
    {"NUMER_KONTA=4242", "insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA, NUMER_RACHUNKU) values (2, '142421')"},
    {"NUMER_KONTA=PL 61-99998888",
     "insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA, LK, NUMER_RACHUNKU) values (2, '61', '9999 8888 0000 0712 1981 2874')"},
    {"NUMER_KONTA=de89 3704", "insert into RACHUNEK_KONTRAHENTA (ID_KONTRAHENTA, NUMER_RACHUNKU) values (2, 'DE89370400440532013000')"},
    {"UWAGI=rano", "UWAGI='Tylko rano.'"},
    {"OSTRZEZENIE=got", "OSTRZEZENIE='Za gotówkę'"},
    {"LOGIN_ALLEGRO=udo", "LOGIN_ALLEGRO='budo1'"},
    {"KONTRAHENT_ALLEGRO=1", "LOGIN_ALLEGRO='b'"},
    {"KONTRAHENTBRIVEL=1", "UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM=1"},
    {"KONTRAHENTBRIVELB2B=1", "DOSTEPNY_W_B2B=1"},
    {"BEZDANYCHADRESOWYCH=1", "ULICA_LOKAL=' '"},
    {"ID_PROFILU_XML=7", "insert into TORVAN_PROFIL_USTAWIEN_KONTRAHENTA (ID_KONTRAHENTA, ID_PROFILU) values (2, 7), (3, 8)"},
    {"KON_NAZWISKO=Lis;KON_IMIE=Ola", "insert into KONTAKT (ID_KONTRAHENTA, NAZWISKO, IMIE) values (2, 'Lis', 'Ola'), (3, 'Lis', 'Jan')"},
    {"KON_TEL=779991122", "insert into KONTAKT (ID_KONTRAHENTA, TEL) values (2, '77 999-11 22')"},
    {"KON_TEL_KOM=600 999 111", "insert into KONTAKT (ID_KONTRAHENTA, TEL_KOM) values (2, '+48600999111')"},
    {"KON_NAZWISKO=Lis;KON_STANOWISKO=x;KON_TEL=x;KON_TEL_KOM=x;KON_E_MAIL=y;KON_ZGODA_SMS=1",
     "update KONTAKT set SMS_ZGODA=1 where ID_KONTRAHENTA=2"},
    {"BEZ_DOKUMENTOW=1", "update DOKUMENT_MAGAZYNOWY set ID_KONTRAHENTA=null where ID_KONTRAHENTA=2"},
    {"BEZ_DOKUMENTOW=2", "update ZAMOWIENIE set ID_KONTRAHENTA=null where ID_KONTRAHENTA=2"},
    {"-BEZ_DOKUMENTOW=3", "insert into DOKUMENT_FINANSOWY (ID_KONTRAHENTA, TYP_PLATNIKA, DATA) values (2, 'k', 80000), (3, 'p', 80000)"},
    {"BEZ_DOKUMENTOW=4", "update DOKUMENT_HANDLOWY set ID_KONTRAHENTA=null where ID_KONTRAHENTA=2"},
    {"CENY_INDYWIDUALNE=1", "insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU) values (2, 1)"},
    {"-CENY_INDYWIDUALNE=2", "insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU) values (2, 1)"},
    {"TAB_USE=\n5;TAB_OPER=\n>", "POLE2='12'"},
};

std::string matching(Server& db)
{
    return db.value<std::string>("select group_concat(ID_KONTRAHENTA) from (select ID_KONTRAHENTA from KONTRAHENT A"
                                 " where ID_KONTRAHENTA<=5 and "
                                 + BUDUJFILTRKONTRAHENTA() + " order by 1)");
}

void setCriteria(text criteria)
{
    FK = {};
    for (const std::string& one : split(criteria, ';')) Record(FK).field(one.substr(0, one.find('='))).set(one.substr(one.find('=') + 1));
}

TEST(ContractorCondition, EveryCriterionTellsAContractorApart)
{
    for (auto [criteria, change] : cases) {
        SCOPED_TRACE(criteria);
        Company company;
        bool leaves = criteria.starts_with('-');
        setCriteria(criteria.substr(leaves));
        std::string before = matching(company.db);
        bool whole = change.starts_with("insert") || change.starts_with("update");
        company.db.run(whole ? std::string(change) : "update KONTRAHENT set " + std::string(change) + " where ID_KONTRAHENTA=2");
        std::string after = matching(company.db);
        std::vector<std::string> with = split(leaves ? before : after, ',');
        EXPECT_EQ(std::erase(with, "2"), 1u);
        std::vector<std::string> without = split(leaves ? after : before, ',');
        std::erase(without, "");
        EXPECT_EQ(with, without);
    }
}

TEST(ContractorCondition, NothingSetIsNoConditionAndANumberIsOnlyANumber)
{
    Company company;
    setCriteria("TYP_ADRESU=2;WOJEWODZTWO=opolskie;ID_KONTRAHENTA=0;NAZWA= ;FILTRTABELI=1=0");
    EXPECT_EQ(BUDUJFILTRKONTRAHENTA(), "");
    setCriteria("ID_KONTRAHENTA=3 or 1=1");
    EXPECT_EQ(matching(company.db), "3");

    std::string kept = POBIERZFK();
    USTAWFK("");
    EXPECT_EQ(BUDUJFILTRKONTRAHENTA(), "");
    USTAWFK(kept);
    EXPECT_EQ(matching(company.db), "3");
}

TEST(ContractorCondition, DocumentsCountWithinTheGlobalDates)
{
    Company company;
    setCriteria("BEZ_DOKUMENTOW=1;ID_KONTRAHENTA=2");
    GLO::DATA_OD = GLO::DATA_DO = dateOf(2001, 1, 1);
    GLO::ZAKRESPOS = 1;
    EXPECT_EQ(matching(company.db), "");
    GLO::ZAKRESPOS = 2;
    EXPECT_EQ(matching(company.db), "2");
    GLO::ZAKRESPOS = 0;
}

}
