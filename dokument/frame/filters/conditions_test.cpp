// Every criterion is run against documents made to tell right from wrong. They carry their names in KOD_KRESKOWY.
#include "dokument/frame/filters/criteria.hpp"
#include "platform/desk/desk.hpp"
#include "platform/tables/globals.hpp"
#include <gtest/gtest.h>
#include <set>

using namespace document_filter;

namespace {

struct Case {
    std::string criteria;  // "FIELD=value;FIELD=value"
    std::string found;
};

// "name=value, name=value" as a new row of the table. Days are written as numbers; today is 81618.
void add(text table, std::initializer_list<text> rows, text common = "")
{
    for (text row : rows) {
        std::string columns, values;
        for (const std::string& cell : split(std::string(row) + (common.empty() ? "" : "," + std::string(common)), ',')) {
            text comma = columns.empty() ? "" : ",";
            columns.append(comma).append(cell.substr(0, cell.find('=')));
            values.append(comma).append(cell.substr(cell.find('=') + 1));
        }
        database().execute("insert into " + std::string(table) + "(" + columns + ") values (" + values + ")");
    }
}

class DocumentConditions : public testing::Test {
protected:
    DocumentConditions()
    {
        EXPECT_EQ(TODAY(), 81618);
        add("KATEGORIA_ARTYKULU", {"ID_KATEGORII=900, ID_MAGAZYNU=1, NAZWA='próba'"});
        add("KATEGORIA_ARTYKULU_TREE", {"ID_KATEGORII_TREE=901, ID_MAGAZYNU=1, NAZWA='próba'"});
        database().execute("update ARTYKUL set ID_KATEGORII=900 where ID_ARTYKULU={}", sample::cement);
        database().execute("update ARTYKUL set ID_KATEGORII_TREE=901 where ID_ARTYKULU={}", sample::screws);
        add("ZAZNACZONE", {"UZYCIE=102, ID=3, ID_SESJI=5204718", "UZYCIE=102, ID=1, ID_SESJI=2", "UZYCIE=122, ID=2, ID_SESJI=5204718",
                           "UZYCIE=122, ID=1, ID_SESJI=2"});
        add("ZAMOWIENIE", {"ID_ZAMOWIENIA=900, NUMER='ZO 77/X', NR_ZAMOWIENIA_KLIENTA='K-55'"});
        add("POZYCJA_ZAMOWIENIA", {"ID_POZYCJI_ZAMOWIENIA=9000, ID_ZAMOWIENIA=900, ID_ARTYKULU=1"});
        add("TABELA_DODATKOWA_WIERSZ", {"ID_TABELI=7, ID_NADRZEDNEGO='9002', P1='x'"});
        database().execute("create table NAG_DOK (id_firmy, torvan_id_dokumentu, torvan_typ_dokumentu)");
        add("NAG_DOK", {"id_firmy=1, torvan_id_dokumentu=9001, torvan_typ_dokumentu='m'",
                        "id_firmy=1, torvan_id_dokumentu=9002, torvan_typ_dokumentu='h'",
                        "id_firmy=2, torvan_id_dokumentu=9003, torvan_typ_dokumentu='m'"});
    }
    ~DocumentConditions() noexcept override = default;

    template <class Criteria> void check(std::string (*build)(const Criteria&), text view, const std::vector<Case>& cases)
    {
        for (const auto& [given, found] : cases) {
            Criteria criteria;
            for (const std::string& pair : split(given, ';')) {
                std::string name = pair.substr(0, pair.find('='));
                ASSERT_TRUE(Record(criteria).field(name)) << name;
                Record(criteria).field(name).set(pair.substr(name.size() + 1));
                tried.insert(name);
            }
            std::string condition = build(criteria), names;
            std::string query = "select A.KOD_KRESKOWY from " + std::string(view) + " A where A.POLE10='próba'";
            for (auto [name] : database().select<std::string>(query + (condition.empty() ? "" : " and " + condition) + " order by 1"))
                names += (names.empty() ? "" : " ") + name;
            EXPECT_EQ(names, found) << given << "\n" << condition;
        }
    }
    template <class Criteria> std::string untried()
    {
        std::string names;
        for (const ColumnInfo& column : layoutOf<Criteria>().columns)
            if (!tried.contains(std::string(column.name))) names.append(column.name).append(" ");
        return names;
    }

    Desk desk;
    std::set<std::string> tried;
};

const std::string inTable = "FILTRTABELI=cast(A.{} as text) in (select ID_NADRZEDNEGO from TABELA_DODATKOWA_WIERSZ where P1='x')";

// a: an invoiced PZ. b: a WZ overdue for its invoice. c: a WZ whose correction d is invoiced. e: an MW. f: the RO of b.
// g: a WZ of an advance invoice. h: a WZ to be invoiced today.
void addWarehouseDocuments()
{
    add("DOKUMENT_HANDLOWY",
        {"ID_DOKUMENTU_HANDLOWEGO=9101, NUMER='FZ 5/X', DATA_SPRZEDAZY=81000, DATA_WYSTAWIENIA=81005",
         "ID_DOKUMENTU_HANDLOWEGO=9102, NUMER='FVk 6/X', DATA_SPRZEDAZY=81005, DATA_WYSTAWIENIA=81010",
         "ID_DOKUMENTU_HANDLOWEGO=9103, NUMER='FV 7/X'"},
        "ID_FIRMY=1");
    add("ZLECENIE_PRODUKCYJNE", {"ID_ZLECENIA=900, NUMER='ZP 8/X'"});
    add("DOKUMENT_MAGAZYNOWY",
        {"ID_DOK_MAGAZYNOWEGO=9001, KOD_KRESKOWY='a', ID_TYPU=1, WYCENA='Z', NUMER='PZ 1/X', ID_DOKUMENTU_HANDLOWEGO=9101,"
         "WARTOSC_NETTO=100, WARTOSC_BRUTTO=123, UWAGI='Żółte pudło O''Briena', DOK_ZAKSIEGOWANY=1, DO_KSIEGOWANIA=1,"
         "DATA_VAT=81000, POLE1='12'",
         "ID_DOK_MAGAZYNOWEGO=9002, KOD_KRESKOWY='b', ID_TYPU=2, WYCENA='S', NUMER='WZ 2/X', DATA_DH_WYMAGANA=81617, WARTOSC_NETTO=123,"
         "WARTOSC_BRUTTO=151.29, ID_PRACOWNIKA=2, ODEBRAL='Jan Kowalski', DO_KSIEGOWANIA=1, DATA_VAT=81010, POLE1='9'",
         "ID_DOK_MAGAZYNOWEGO=9003, KOD_KRESKOWY='c', ID_TYPU=2, WYCENA='S', DATA_DH_WYMAGANA=81000, WARTOSC_NETTO=1, MARZOWY=1",
         "ID_DOK_MAGAZYNOWEGO=9004, KOD_KRESKOWY='d', ID_TYPU=13, WYCENA='S', ID_DOKUMENTU_HANDLOWEGO=9102, WARTOSC_NETTO=-20.5,"
         "ID_FZAL_ORG=9102",
         "ID_DOK_MAGAZYNOWEGO=9005, KOD_KRESKOWY='e', ID_TYPU=3, WYCENA='Z', ID_MAGAZYNU_DOCELOWEGO=2, ID_ZLECENIA=900, WYROZNIK='sklep-7'",
         "ID_DOK_MAGAZYNOWEGO=9006, KOD_KRESKOWY='f', ID_TYPU=5, WYCENA='S', NUMER='RO 3/X', ID_RO=9002, WARTOSC_NETTO=1",
         "ID_DOK_MAGAZYNOWEGO=9007, KOD_KRESKOWY='g', ID_TYPU=7, WYCENA='Z', ID_FZAL_ORG=9103, WARTOSC_NETTO=1, DATA_DH_WYMAGANA=81000",
         "ID_DOK_MAGAZYNOWEGO=9008, KOD_KRESKOWY='h', ID_TYPU=2, WYCENA='S', DATA_DH_WYMAGANA=81618, WARTOSC_NETTO=1"},
        "ID_FIRMY=1, ID_MAGAZYNU=1, POLE10='próba'");
    database().execute("update DOKUMENT_MAGAZYNOWY set ID_DOK_ORYGINALNEGO = case ID_DOK_MAGAZYNOWEGO when 9004 then 9003 else "
                       "ID_DOK_MAGAZYNOWEGO end, ID_OST_KOREKTY = case ID_DOK_MAGAZYNOWEGO when 9003 then 9004 else "
                       "ID_DOK_MAGAZYNOWEGO end where POLE10='próba'");
    add("POZYCJA_DOKUMENTU_MAGAZYNOWEGO",
        {"ID_POZ_DOK_MAG=90001, ID_DOK_MAGAZYNOWEGO=9001, ID_ARTYKULU=1, OPIS='worek pęknięty', NR_SERII='S-2024-7', AKCYZA=1",
         "ID_POZ_DOK_MAG=90002, ID_DOK_MAGAZYNOWEGO=9001, ID_ARTYKULU=2, DATA_WAZNOSCI=82000",
         "ID_POZ_DOK_MAG=90003, ID_DOK_MAGAZYNOWEGO=9002, ID_ARTYKULU=2, ID_POZ_ZAM=9000, AKCYZA=1, POLE2='czerwony'",
         "ID_POZ_DOK_MAG=90004, ID_DOK_MAGAZYNOWEGO=9005, ID_ARTYKULU=3",
         "ID_POZ_DOK_MAG=90005, ID_DOK_HANDLOWEGO=9103, ID_ARTYKULU=3, AKCYZA=1"});
    add("KOD_EGZEMPLARZA", {"KOD_EGZEMPLARZA='EGZ-123', ID_POZYCJI_DOK_MAG=90004", "KOD_EGZEMPLARZA='X-EGZ-1', ID_POZYCJI_DOK_MAG=90001"});
    add("SAD", {"NUMER='SAD 4/X', ID_DOK_MAG=9001"});
    add("AKCYZA_DOSTAWA", {"ID_DOK_MAGAZYNOWEGO=9002, ID_FIRMY=1", "ID_DOK_MAGAZYNOWEGO=9001, ID_FIRMY=2", "ID_FIRMY=1"});
    add("FORMA_DOSTAWY", {"ID_FORMY_DOSTAWY=900, NAZWA='dron'"});
    add("DOSTAWA", {"ID_DOK_MAGAZYNOWEGO=9008, ID_FORMY_DOSTAWY=900"});
}

TEST_F(DocumentConditions, EveryWarehouseCriterionFindsItsDocuments)
{
    addWarehouseDocuments();
    EXPECT_EQ(BudujFiltrDokMag({}), "");
    const std::string all = "a b c d e f g h", invoiceDays = "DHZAKRESDATAOD=81005;DHZAKRESDATADO=81009;DHZAKRESOKRES=";
    check(
        BudujFiltrDokMag, "DOKUMENT_MAGAZYNOWY_V",
        {
            {"WYCENA=1", "a e g"},
            {"WYCENA=2", "b c d f h"},
            {"FAKTUROWANE=1", "a d g"},
            {"FAKTUROWANE=2", "b e f h"},
            {"WG_TYPU_SYGN=1;SYGN=WZ", "b c h"},
            {"WG_TYPU_SYGN=2;TYP=Rozchód", "b c g h"},
            {"ASORTYMENT=2", "a b"},
            {"ASORTYMENT=-1", "e"},
            {"KATEGORIA=900", "a"},
            {"KATEGORIA_TREE=901", "a b"},
            {"FLAGAKWOTA=1;KWOTAOD=100;KWOTADO=123", "a b"},
            {"FLAGAKWOTA=1;BRUTTO=1;KWOTAOD=123.01;KWOTADO=151.29", "b"},
            {"FLAGAKWOTA=1;KWOTAOD=-30;KWOTADO=-20.5", "d"},
            {"FLAGAKWOTA=1", "e"},
            {"KWOTAOD=100;KWOTADO=123", all},
            {"UWAGI=żÓŁte", "a"},
            {"UWAGI=O'Brien", "a"},
            {"UWAGI=ż%pud_o", "a"},
            {"UWAGI=' or ''='", ""},
            {"UWAGI={}", ""},
            {"UWAGI_POZYCJI=pęk", "a"},
            {"NR_SERII=2024", "a"},
            {"DATA_WAZNOSCI=82000", "a"},
            {"DATA_WAZNOSCI=82001", ""},
            {"NR_SERII=2024;DATA_WAZNOSCI=82000", "a"},
            {"NUMER_DOK_HAN=FV", "d g"},
            {"NUMER_DOK_HAN=/X;WYCENA=2", "d"},
            {"NUMER_WZ_RO=RO 3", "b"},
            {"RO_DM=1;NUMER_WZ_RO=WZ 2", "f"},
            {"RO_DM=1;NUMER_WZ_RO=RO 3", ""},
            {"ID_PRACOWNIKA=2", "b"},
            {"NUMER_DOK=Z _/", "a b"},
            {"NUMER_ZAM=77", "b"},
            {"NUMER_ZLE=P 8", "e"},
            {"NUMER_SAD=4/", "a"},
            {"KOD_EGZEMPLARZOWY=EGZ-1", "e"},
            {"ID_MAGAZYNU_DOC=2", "e"},
            {"WYROZNIK=lep", "e"},
            {"DM_FZAL=1", "g"},
            {"WZ_WZK=1", "a b d e f g h"},
            {"DO_ZAFAKTUROWANIA=1", "a c d"},
            {"DO_ZAFAKTUROWANIA=2", "b h"},
            {"DO_ZAFAKTUROWANIA=3", "b"},
            {"MARZOWY=1", "c"},
            {"MARZOWY=2", "a b d e f g h"},
            {"ZAKSIEGOWANYFK=1", "a"},
            {"ZAKSIEGOWANYFK=2", "a"},
            {"ZAKSIEGOWANYFK=3", "b c d e f g h"},
            {"ZAKSIEGOWANYFK=4", "b"},
            {"ODEBRAL=kowal", "b"},
            {"AKCYZA=1", "c d e f g h"},
            {"AKCYZA=2", "b"},
            {"AKCYZA=3", "a"},
            {invoiceDays + "inny", "d"},
            {invoiceDays + "maj;DHTYP_DATY=1", "a"},
            {invoiceDays + fullRange, all},
            {invoiceDays, all},
            {"DATAVATOKRES=inny;DATA_VAT_OD=81001;DATA_VAT_DO=81010", "b"},
            {"DATA_VAT_OD=81001", all},
            {"FORMA_DOSTAWY=dron", "h"},
            {"FORMA_DOSTAWY=dro", ""},
            {"TAB_USE=10;TAB_OPER=>", "a"},
            {"TAB_USE_POZ=\nczer;TAB_OPER_POZ=\nzawiera", "b"},
            {"ID_TABELI=7;" + replaced(inTable, "{}", "ID_DOK_MAGAZYNOWEGO"), "b"},
            {"ID_TABELI=7;WYCENA=1", "a e g"},
            {replaced(inTable, "{}", "ID_DOK_MAGAZYNOWEGO"), all},
            {"WYCENA=2;FAKTUROWANE=2;SYGN=WZ;ASORTYMENT=2;NUMER_ZAM=77;AKCYZA=2;DO_ZAFAKTUROWANIA=3;MARZOWY=2;TAB_USE=9;ODEBRAL=Jan", "b"},
        });
    EXPECT_EQ(untried<WarehouseCriteria>(), "ID_FILTRAF8 DO_KSIEGOWANIA ");
}

// a: a settled FV. b: a partly settled receipt. c: an FZUE of the second warehouse, corrected by d. e: made from the template t.
void addCommercialDocuments()
{
    add("TYP_DOKUMENTU_HANDLOWEGO",
        {"ID_TYPU=901, SYGNATURA='XS', TYP_DOKUMENTU='s'", "ID_TYPU=902, SYGNATURA='XP', TYP_DOKUMENTU='s'",
         "ID_TYPU=903, SYGNATURA='XZUE', TYP_DOKUMENTU='z'", "ID_TYPU=904, SYGNATURA='XZk', TYP_DOKUMENTU='kz'"},
        "ID_FIRMY=1");
    add("DOKUMENT_HANDLOWY",
        {"ID_DOKUMENTU_HANDLOWEGO=9001, KOD_KRESKOWY='a', ID_TYPU=901, ID_MAGAZYNU=1, NUMER='FV 1/X', OBLICZANIE_WG_CEN='Netto',"
         "FORMA_PLATNOSCI='przelew', WARTOSC_NETTO=100, WARTOSC_BRUTTO=123, UWAGI='pilne', DATA_SPRZEDAZY=81000, DATA_OTRZYMANIA=81020,"
         "DOK_ZAKSIEGOWANY=1, DO_KSIEGOWANIA=1, ZALICZKA_ODROCZONA=1, POLE1='12', ID_OST_KOREKTY=9001",
         "ID_DOKUMENTU_HANDLOWEGO=9002, KOD_KRESKOWY='b', ID_TYPU=902, ID_MAGAZYNU=1, NUMER_PARAGONU='P-17', OBLICZANIE_WG_CEN='Brutto',"
         "FORMA_PLATNOSCI='przelew 7', FISKALNY_OK=1, WARTOSC_NETTO=123, ID_PRACOWNIKA=2, DATA_SPRZEDAZY=81010,"
         "UPROSZCZONY=1, DO_KSIEGOWANIA=1",
         "ID_DOKUMENTU_HANDLOWEGO=9003, KOD_KRESKOWY='c', ID_TYPU=903, ID_MAGAZYNU=2, TROJSTRONNY_UE=1, ID_OST_KOREKTY=9004,"
         "WYROZNIK='import'",
         "ID_DOKUMENTU_HANDLOWEGO=9004, KOD_KRESKOWY='d', ID_TYPU=904, ID_MAGAZYNU=2, POTWIERDZONY_UE=1, ID_OST_KOREKTY=9004, ODWROTNY=1",
         "ID_DOKUMENTU_HANDLOWEGO=9005, KOD_KRESKOWY='e', ID_TYPU=901, ID_MAGAZYNU=3, ID_SZABDOKSER=9100, MARZOWY=1, WEWNETRZNY=1",
         "ID_DOKUMENTU_HANDLOWEGO=9006, KOD_KRESKOWY='f', ID_TYPU=901, ID_MAGAZYNU=3, ID_SZABDOKSER=9101, DOK_ZABLOKOWANY=1, FLAGA_STANU=1"},
        "ID_FIRMY=1, POLE10='próba'");
    add("DOKUMENT_HANDLOWY", {"ID_DOKUMENTU_HANDLOWEGO=9100, NUMER='czynsz'", "ID_DOKUMENTU_HANDLOWEGO=9101, NUMER='prąd'"},
        "TRYBREJESTRACJI=4");
    add("ROZRACHUNEK", {"ID_DOKUMENTU=9001, ROZLICZONY=2", "ID_DOKUMENTU=9002, ROZLICZONY=1", "ID_DOKUMENTU=9003", "ID_DOKUMENTU=9004"},
        "TYP_DOK='h', ID_POZYCJI=0");
    add("DOKUMENT_MAGAZYNOWY", {"ID_DOKUMENTU_HANDLOWEGO=9001, DATA=81030", "ID_DOKUMENTU_HANDLOWEGO=9003, DATA=81040, ID_SADU=5"});
    add("ARTYKUL", {"ID_ARTYKULU=9002, ID_MAGAZYNU=2, NAZWA='bliźniak'", "ID_ARTYKULU=9003, ID_MAGAZYNU=3, NAZWA='obcy'"},
        "INDEKS_KATALOGOWY='WSPOLNY'");
    add("POZYCJA_DOKUMENTU_MAGAZYNOWEGO",
        {"ID_POZ_DOK_MAG=90001, ID_DOK_HANDLOWEGO=9001, ID_ARTYKULU=1, OPIS='worek pęknięty', NR_SERII='S-2024-7', ID_POZ_ZAM=9000",
         "ID_POZ_DOK_MAG=90002, ID_DOK_HANDLOWEGO=9002, ID_ARTYKULU=2, POLE2='czerwony'",
         "ID_POZ_DOK_MAG=90003, ID_DOK_HANDLOWEGO=9002, ID_ARTYKULU=3", "ID_POZ_DOK_MAG=90004, ID_DOK_HANDLOWEGO=9003, ID_ARTYKULU=9002",
         "ID_POZ_DOK_MAG=90005, ID_DOK_HANDLOWEGO=9005, ID_ARTYKULU=9003, ID_POZ_ZAM_ZAL=9000"});
    add("KOD_EGZEMPLARZA", {"KOD_EGZEMPLARZA='EGZ-123', ID_POZYCJI_DOK_MAG=90004"});
    add("INTER_DOK_VAT", {"ID_DOKUMENTU_HANDLOWEGO=9004, DATA_VAT=81050", "ID_DOKUMENTU_HANDLOWEGO=9001, DATA_VAT=81051"});
    add("KOSZT_DOK_HANDL", {"ID_DOKUMENTU_HANDLOWEGO=9003"});
}

TEST_F(DocumentConditions, EveryCommercialCriterionFindsItsDocuments)
{
    addCommercialDocuments();
    EXPECT_EQ(BudujFiltrDokHandl({}), "");
    const std::string all = "a b c d e f";
    check(BudujFiltrDokHandl, "DOKUMENT_HANDLOWY_V",
          {
              {"ID_MAGAZYNU=1", "a b"},
              {"ID_MAGAZYNU=-1", "c d"},
              {"TRYB_SUMOWANIA=1", "a"},
              {"TRYB_SUMOWANIA=2", "b"},
              {"STAN_TRANSAKCJI=1", "a"},
              {"STAN_TRANSAKCJI=2", "b"},
              {"STAN_TRANSAKCJI=3", "c d e f"},
              {"FORMA_PLAT=przelew", "a"},
              {"WG_TYPU_SYGN=1;SYGN=XZUE", "c"},
              {"WG_TYPU_SYGN=2;TYP=s", "a b e f"},
              {"WG_TYPU_SYGN=2;TYP=kz", "d"},
              {"SYGN=XP;TYP=z", all},
              {"ASORTYMENT=1", "a"},
              {"ASORTYMENT=-1", "b"},
              {"KATEGORIA=900", "a"},
              {"KATEGORIA_TREE=901", "b"},
              {"FLAGAKWOTA=1;KWOTAOD=123;KWOTADO=123", "b"},
              {"FLAGAKWOTA=1;BRUTTO=1;KWOTAOD=123;KWOTADO=123", "a"},
              {"FISKALNY=1", "b"},
              {"FISKALNY=2", "a c d e f"},
              {"ZALICZKA_ODROCZONA=1", "a"},
              {"ZALICZKA_ODROCZONA=2", "b c d e f"},
              {"UWAGI=iln", "a"},
              {"UWAGI_POZYCJI=pęk", "a"},
              {"NUMER_PARAGONU=17", "b"},
              {"ID_PRACOWNIKA=2", "b"},
              {"NUMER_DOK=1/X", "a"},
              {"NUMER_ZAM=77", "a e"},
              {"NUMER_ZAM=K-55", ""},
              {"ZAM_KLIENTA=1;NUMER_ZAM=K-55", "a e"},
              {"ZAM_KLIENTA=1", all},
              {"KOD_EGZEMPLARZOWY=EGZ", "c"},
              {"KOD_EGZEMPLARZOWY=123", ""},
              {"NR_SERII=2024", "a"},
              {"ZAKRESOKRES=inny;ZAKRESDATAOD=81001;ZAKRESDATADO=81010", "b"},
              {"ZAKRESOKRES=pełny zakres;ZAKRESDATAOD=81001", all},
              {"WPLYWOKRES=luty;WPLYWDATAOD=81040;WPLYWDATADO=81040", "c"},
              {"DATAVATOKRES=inny;DATAVATOD=81000;DATAVATDO=81050", "d"},
              {"DATA_OTRZYMANIA_OKRES=inny;DATA_OTRZYMANIA_OD=81020;DATA_OTRZYMANIA_DO=81021", "a"},
              {"TROJSTRONNYUE=1", "c"},
              {"TROJSTRONNYUE=2", "a b d e f"},
              {"POTWIERDZONYUE=1", "d"},
              {"POTWIERDZONYUE=2", "a b c e f"},
              {"MARZOWY=1", "e"},
              {"MARZOWY=2", "a b c d f"},
              {"UPROSZCZONY=1", "b"},
              {"UPROSZCZONY=2", "a c d e f"},
              {"ODWROTNY=1", "d"},
              {"ODWROTNY=2", "a b c e f"},
              {"DOK_ZABLOKOWANE=1", "f"},
              {"DOK_ZABLOKOWANE=2", "a b c d e"},
              {"DOKSER=1;NRSZABLONU=czyn", "e f"},
              {"DOKSER=2", "e f"},
              {"DOKSER=2;NRSZABLONU=czyn", "e"},
              {"DOKSER=3", "c"},
              {"Z_SADU=1", "c"},
              {"WYROZNIK=por", "c"},
              {"KOSZTYDODATKOWE=1", "c"},
              {"ZAKSIEGOWANYFK=1", "a"},
              {"ZAKSIEGOWANYFK=2", "b"},
              {"ZAKSIEGOWANYFK=3", "a c d e f"},
              {"ZAKSIEGOWANYFK=4", "b"},
              {"TAB_USE=10;TAB_OPER=>", "a"},
              {"TAB_USE_POZ=\nczer;TAB_OPER_POZ=\nzawiera", "b"},
              {"ID_TABELI=7;" + replaced(inTable, "{}", "ID_DOKUMENTU_HANDLOWEGO"), "b"},
              {"ID_TABELI=7;FISKALNY=1", "b"},
          });
    EXPECT_EQ(untried<CommercialCriteria>(), "ID_FILTRAF8 DO_KSIEGOWANIA ZALICZKOWY ");
}

TEST_F(DocumentConditions, AnArticleIsAlsoFoundInWarehousesOfTheSameMark)
{
    addCommercialDocuments();
    database().execute("update ARTYKUL set INDEKS_KATALOGOWY='WSPOLNY' where ID_ARTYKULU={}", sample::cable);
    database().execute("update MAGAZYN set WYROZNIK_SYNCHRONIZACJI='A''1' where ID_MAGAZYNU in (1, 2)");
    GLO::TORVAN_WYROZNIK_SYNCHRONIZACJI = "  ";
    check(BudujFiltrDokHandl, "DOKUMENT_HANDLOWY_V", {{"ASORTYMENT=3", "b"}});
    GLO::TORVAN_WYROZNIK_SYNCHRONIZACJI = "A'1";
    check(BudujFiltrDokHandl, "DOKUMENT_HANDLOWY_V", {{"ASORTYMENT=3", "b c"}, {"ASORTYMENT=-1", "b c"}, {"ASORTYMENT=1", "a"}});
}

// a: ordinary. b: an advance closed by c. d: an advance corrected by e. f, g: advances for the whole value, g with an issue.
// h: an advance for a part. i: a refund of b.
TEST_F(DocumentConditions, EveryKindOfAdvanceInvoiceIsToldApart)
{
    add("DOKUMENT_HANDLOWY",
        {"ID_DOKUMENTU_HANDLOWEGO=9001, KOD_KRESKOWY='a'",
         "ID_DOKUMENTU_HANDLOWEGO=9002, KOD_KRESKOWY='b', TRYBREJESTRACJI=3, ID_FZAL_ORG=9002, ID_FZAL_OST=9003",
         "ID_DOKUMENTU_HANDLOWEGO=9003, KOD_KRESKOWY='c', ID_FZAL_ORG=9002, ID_FZAL_OST=9003",
         "ID_DOKUMENTU_HANDLOWEGO=9004, KOD_KRESKOWY='d', TRYBREJESTRACJI=3, ID_FZAL_ORG=9004, ID_FZAL_OST=9005",
         "ID_DOKUMENTU_HANDLOWEGO=9005, KOD_KRESKOWY='e', DOK_KOREKTY=1, ID_FZAL_ORG=9004, ID_FZAL_OST=9005",
         "ID_DOKUMENTU_HANDLOWEGO=9006, KOD_KRESKOWY='f', TRYBREJESTRACJI=3, ID_FZAL_ORG=9006, ID_FZAL_OST=9006",
         "ID_DOKUMENTU_HANDLOWEGO=9007, KOD_KRESKOWY='g', TRYBREJESTRACJI=3, ID_FZAL_ORG=9007, ID_FZAL_OST=9007",
         "ID_DOKUMENTU_HANDLOWEGO=9008, KOD_KRESKOWY='h', TRYBREJESTRACJI=3, ID_FZAL_ORG=9008, ID_FZAL_OST=9008",
         "ID_DOKUMENTU_HANDLOWEGO=9009, KOD_KRESKOWY='i', TRYBREJESTRACJI=3, DOK_KOREKTY=1, ID_FZAL_ORG=9002, ID_FZAL_OST=9003"},
        "ID_FIRMY=1, POLE10='próba', WARTOSC_BRUTTO=123");
    add("DOKUMENT_MAGAZYNOWY", {"ID_DOK_MAGAZYNOWEGO=9001, ID_FZAL_ORG=9007"});
    add("POZYCJA_DOKUMENTU_MAGAZYNOWEGO",
        {"ID_DOK_HANDLOWEGO=9006, ILOSC=1", "ID_DOK_HANDLOWEGO=9007, ILOSC=1", "ID_DOK_HANDLOWEGO=9008, ILOSC=2"},
        "ID_DOK_MAGAZYNOWEGO=9001, RODZAJ_POZYCJI='P', KOD_VAT='23', CENA_NETTO=100");
    check(BudujFiltrDokHandl, "DOKUMENT_HANDLOWY_V",
          {
              {"ZALICZKOWY=1", "a"},
              {"ZALICZKOWY=2", "b d f g h"},
              {"ZALICZKOWY=3", "c e"},
              {"ZALICZKOWY=4", "b d"},
              {"ZALICZKOWY=5", "b c d e"},
              {"ZALICZKOWY=5;MARZOWY=1", ""},
              {"ZALICZKOWY=6", "e i"},
              {"ZALICZKOWY=7", "f"},
              {"ZALICZKOWY=8", "g"},
              {"ZALICZKOWY=9", "f g"},
              {"ZALICZKOWY=10", "a c e"},
              {"ZALICZKOWY=11", "d f g h"},
          });
}

}
