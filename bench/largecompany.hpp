// The sample company after eight years, as lopsided as a real one. Its rows are as sound as those that the procedures write.
//
// 200 000 documents of five positions come in tens: a receipt, and nine issues that each take 10 from each of its deliveries.
// All but the newest have an invoice, which has the document's id and, but for the newest, is paid. Every second document
// realizes an order, which has its id too; the newest orders are open and reserve nothing. Everything costs 10.00 and sells at 15.00.
#pragma once
#include "bench/trial.hpp"
#include "platform/testing/company.hpp"
#include "platform/testing/original.hpp"
#include <fmt/format.h>

namespace large {
inline constexpr int contractors = 20'000, positionsOfDocument = 5;
inline const int articles = unlessTrial(50'000, 500), documents = unlessTrial(200'000, 2000);
inline constexpr int uninvoicedDocuments = 200, unpaidDocuments = 2000, documentsOfOpenOrders = 1000;  // the newest so many
inline constexpr int firstArticle = 1000, firstContractor = 1000, firstDocument = 1000, firstPosition = 10'000;

// Article `firstArticle + n` has the catalogue index "K" and n in six digits, and the barcode "20" and n in eleven.
inline constexpr ref busiestArticle = firstArticle;               // "Cement workowany": 100 000 positions, 10 000 used-up deliveries
inline const ref fastMover = firstArticle + 6 * 7919 % articles;  // "Piasek płukany": 50 000 positions, 5 000 used-up deliveries
inline constexpr ref bigCustomer = firstContractor + 1;           // "Generalny Wykonawca": 50 000 documents, a credit limit far from used
inline constexpr ref newCustomer = firstContractor + 2;           // "Nowy Klient": has never bought
// Different ordinary articles with 20 positions and 1 820 in stock, for n up to 5 000.
inline ref stockedArticle(int n) { return firstArticle + (n * 10 + 2) * 7919 % articles; }

class Growth {
public:
    explicit Growth(Server& db) : db(db) {}

    // Keys are made at the end: sorting once is several times quicker than keeping them in order.
    void run()
    {
        auto keys = db.select<std::string, std::string>("select name, sql from sqlite_master where type = 'index' and sql is not null"
                                                        " and tbl_name <> 'KONTRAHENT'");
        for (const auto& [name, sql] : keys) db.run("drop index " + name);
        addArticles();
        addContractors();
        plan();
        addDocuments();
        addPositions();
        addHistory();
        addInvoices();
        addSettlements();
        addOrders();
        countStock();
        for (const auto& [name, sql] : keys) db.run(sql);
    }

private:
    Server& db;
    static constexpr int days = 8 * 365;

    // Stands before a statement that selects from n(i), 0 to count - 1.
    static std::string counting(int count)
    {
        return fmt::format("with recursive n(i) as (select 0 union all select i + 1 from n where i < {}) ", count - 1);
    }

    void addArticles()
    {
        db.execute(counting(articles)
                       + "insert into ARTYKUL (ID_ARTYKULU, ID_ARTYKULU_PROD, ID_MAGAZYNU, ID_KATEGORII, ID_KATEGORII_TREE, ID_CENY_DOM,"
                         " ID_JEDNOSTKI, RODZAJ, NAZWA, INDEKS_KATALOGOWY, INDEKS_HANDLOWY, KOD_KRESKOWY, VAT_ZAKUPU, VAT_SPRZEDAZY,"
                         " CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO, PODLEGA_RABATOWANIU) select id, id, {}, 1 + i % 7, 1 + i % 9, {}, 1,"
                         " 'Towar', case id when {} then 'Cement workowany' when {} then 'Piasek płukany' else printf('%s %d', case i % 3"
                         " when 0 then 'Śruba' when 1 then 'Łożysko' else 'Papier' end, i * 7907 % {}) end, printf('K%06d', i),"
                         " printf('H%d', i), printf('20%011d', i), '23', '23', 10, 12.3, 1 from (select i, {} + i as id from n)",
                   sample::mainWarehouse, sample::retailPrice, busiestArticle, fastMover, articles, firstArticle);
        db.execute("insert into CENA_ARTYKULU (ID_CENY, ID_ARTYKULU, CENA_NETTO, CENA_BRUTTO) select c.ID_CENY, a.ID_ARTYKULU, 15, 18.45"
                   " from ARTYKUL a cross join CENA c where a.ID_ARTYKULU >= {}",
                   firstArticle);
        db.execute("insert into KOD_KRESKOWY (KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU) select KOD_KRESKOWY, ID_MAGAZYNU, ID_ARTYKULU"
                   " from ARTYKUL where ID_ARTYKULU >= {}",
                   firstArticle);
    }

    // One in a hundred supplies.
    void addContractors()
    {
        db.execute(
            counting(contractors)
                + "insert into KONTRAHENT (ID_KONTRAHENTA, ID_FIRMY, KOD_KONTRAHENTA, NAZWA, NAZWA_PELNA, NIP, PLATNIK_VAT,"
                  " SYM_KRAJU, MIEJSCOWOSC, KOD_POCZTOWY, ULICA_LOKAL, ODBIORCA, DOSTAWCA, ID_GRUPY, ID_KLASYFIKACJI, FORMA_PLATNOSCI,"
                  " TERMIN_NALEZNOSCI) select {} + i, {}, 100000 + i, case i when 1 then 'Generalny Wykonawca' when 2 then"
                  " 'Nowy Klient' else printf('%s %d', case i % 3 when 0 then 'Ślusarstwo' when 1 then 'Hurtownia Łąka'"
                  " else 'Przedsiębiorstwo' end, i * 7919 % 20000) end, 'Przedsiębiorstwo Handlowo-Usługowe sp. z o.o.',"
                  " 5000000000 + i * 7907 % 20000, 1, 'PL', printf('Miasteczko %d', i % 400), printf('%02d-%03d', i % 100, i % 1000),"
                  " printf('ul. Żeromskiego %d', i * 31 % 5000), i % 100 <> 0, i % 100 = 0, 1, 1, 'przelew', 14 from n",
            firstContractor, sample::company);
        db.execute("update KONTRAHENT set BLOKOWANIE = Kontrahent::allAboveLimit, LIMIT_KUPIECKI = 90000000 where ID_KONTRAHENTA = {}",
                   bigCustomer);
    }

    // A row for each document and for each position. Only the last deliveries of the two busy articles have anything left.
    void plan()
    {
        db.run("create temp table DOC (ID integer primary key, AGE, RECEIPT, MOMENT, TAIL, PARTY, INVOICE, ORDERED, NET)");
        db.execute(counting(documents)
                       + "insert into DOC select {} + i, age, i % 10 = 0, moment, printf('%06d/%s/AR', i, substr(strftime('%Y',"
                         " '1800-12-28', printf('%d days', moment)), 3)), {} + case when i % 10 = 0 then i / 10 % 200 * 100"
                         " when i % 10 in (1, 2) or i % 20 = 3 then 1 else i * 7919 % 199 * 100 + 3 + i * 31 % 97 end,"
                         " case when age >= {} then {} + i end, i % 100 = 0 or (i % 2 = 1 and i % 100 <> 1), 0"
                         " from (select i, {} - 1 - i as age, {} + i * {} / {} as moment from n)",
                   firstDocument, firstContractor, uninvoicedDocuments, firstDocument, documents, TODAY() - days + 1, days, documents);
        db.run("create temp table POS (ID integer primary key, DOC, ARTICLE, QUANTITY, PRICE, DELIVERY)");
        db.execute(counting(documents * positionsOfDocument)
                       + "insert into POS select {} + i, {} + i / 5, article, case when i % 50 >= 5 then 10 when article not in ({}, {})"
                         " then 1000 when i / 50 < {} - 4 then 90 else 1000000 end, case when i % 50 < 5 then 10 else 15 end,"
                         " case when i % 50 >= 5 then {} + i / 50 * 50 + i % 5 end from (select i, {} + case when turn % 10 = 0 then 0"
                         " when turn % 20 = 6 then 6 else turn end * 7919 % {} as article"
                         " from (select i, i / 50 * 5 + i % 5 as turn from n))",
                   firstPosition, firstDocument, busiestArticle, fastMover, documents / 10, firstPosition, firstArticle, articles);
        db.execute("update DOC set NET = worth.NET from (select DOC as OWNER, sum(QUANTITY * PRICE) as NET from POS group by 1) worth"
                   " where ID = worth.OWNER");
    }

    void addDocuments()
    {
        db.execute(
            "insert into DOKUMENT_MAGAZYNOWY (ID_DOK_MAGAZYNOWEGO, ID_DOK_ORYGINALNEGO, ID_DOK_KORYGOWANEGO, ID_OST_KOREKTY,"
            " ID_FIRMY, ID_MAGAZYNU, ID_KONTRAHENTA, ID_TYPU, RODZAJ_DOKUMENTU, NUMER, DATA, DATA_VAT, WYCENA, BRUTTO_NETTO, PRZYCHOD,"
            " ROZCHOD, WARTOSC_NETTO, WARTOSC_BRUTTO, ID_UZYTKOWNIKA, ID_PRACOWNIKA, ID_DOKUMENTU_HANDLOWEGO, KOSZT_NETTO, KOSZT_BRUTTO)"
            " select ID, ID, ID, ID, {}, {}, PARTY, iif(RECEIPT, {}, {}), iif(RECEIPT, 'PZ', 'WZ'), iif(RECEIPT, 'PZ ', 'WZ ') || TAIL,"
            " MOMENT, MOMENT, iif(RECEIPT, 'Z', 'S'), 'Netto', RECEIPT, not RECEIPT, NET, round(NET * 1.23, 2), {}, {}, INVOICE,"
            " 500 * (not RECEIPT), 615 * (not RECEIPT)"
            " from DOC",
            sample::company, sample::mainWarehouse, sample::type::PZ, sample::type::WZ, sample::administrator,
            sample::administratorEmployee);
    }

    void addPositions()
    {
        db.execute("insert into POZYCJA_DOKUMENTU_MAGAZYNOWEGO (ID_POZ_DOK_MAG, ID_POZ_ORYGINALNEJ, ID_OST_KOREKTY, ID_POW_KOREKTY,"
                   " ID_DOK_MAGAZYNOWEGO, ID_DOK_HANDLOWEGO, ID_ARTYKULU, DATA, RODZAJ_POZYCJI, RODZAJ_ARTYKULU, JEDNOSTKA, ILOSC, WYDANO,"
                   " KOD_VAT, CENA_NETTO, CENA_BRUTTO, POZ_PRZYCHODU_OK, ID_POZ_ZAM) select p.ID, p.ID, p.ID, p.ID, d.ID, INVOICE, ARTICLE,"
                   " MOMENT, iif(RECEIPT, 'P', 'R'), 'T', 'szt', QUANTITY, 90 * RECEIPT, '23', PRICE, round(PRICE * 1.23, 2), RECEIPT,"
                   " case when ORDERED and AGE >= {} then p.ID end from POS p cross join DOC d on d.ID = p.DOC",
                   documentsOfOpenOrders);
        db.execute("insert into TABELA_POWIAZAN_POZYCJI (ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH, ILOSC, KOSZT_NETTO, KOSZT_BRUTTO)"
                   " select ID, DELIVERY, QUANTITY, 100, 123 from POS where DELIVERY is not null");
    }

    void addHistory()
    {
        db.execute(
            "insert into HISTORIA_MAGAZYNU (ID_ARTYKULU, ID_POZYCJI, ID_DOKUMENTU, ID_DOK_HANDLOWEGO, ID_KONTRAHENTA, ID_TYPU, RODZAJ,"
            " NUMER, DATA, KONTRAHENT, WYCENA, ILOSC, ILOSC2, POZOSTALO, CENA, WARTOSC, WARTOSC_ZAKUPU, ZYSK)"
            " select ARTICLE, p.ID, p.DOC, d.ID_DOKUMENTU_HANDLOWEGO, d.ID_KONTRAHENTA, d.ID_TYPU, iif(d.PRZYCHOD, 'P', 'R'), d.NUMER,"
            " d.DATA, d.KONTRAHENT, d.WYCENA, QUANTITY, QUANTITY, d.PRZYCHOD * (QUANTITY - 90), PRICE, PRICE * QUANTITY,"
            " 10 * QUANTITY, (PRICE - 10) * QUANTITY from POS p cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.DOC");
    }

    ref typeOf(const std::string& table, text signature)
    {
        return db.value<ref>("select ID_TYPU from " + table + " where SYGNATURA = {}", signature);
    }

    void addInvoices()
    {
        db.execute("insert into DOKUMENT_HANDLOWY (ID_DOKUMENTU_HANDLOWEGO, ID_DOK_ORYGINALNEGO, ID_OST_KOREKTY, ID_FIRMY, ID_MAGAZYNU,"
                   " ID_TYPU, TYP_DOKUMENTU, NUMER, DATA_WYSTAWIENIA, DATA_SPRZEDAZY, DATA_WPLYWU, DATA_OTRZYMANIA, TERMIN_PLAT,"
                   " ID_KONTRAHENTA, ID_PLATNIKA, ID_PRACOWNIKA, ID_UZYTKOWNIKA, OBLICZANIE_WG_CEN, FORMA_PLATNOSCI, MIEJSCE, DOK_HANDLOWY,"
                   " WARTOSC_NETTO, WARTOSC_BRUTTO) select ID, ID, ID, {}, {}, iif(RECEIPT, {}, {}), iif(RECEIPT, 'z', 's'),"
                   " iif(RECEIPT, 'FZ ', 'FV ') || TAIL, MOMENT, MOMENT, MOMENT, MOMENT, MOMENT + 14, PARTY, PARTY, {}, {}, 'Netto',"
                   " 'przelew', 'Poznań', 1, NET, round(NET * 1.23, 2) from DOC where INVOICE",
                   sample::company, sample::mainWarehouse, typeOf("TYP_DOKUMENTU_HANDLOWEGO", "FZ"),
                   typeOf("TYP_DOKUMENTU_HANDLOWEGO", "FV"), sample::administratorEmployee, sample::administrator);
        db.execute("insert into INTER_DOKH_VAT (ID_DOKUMENTU_HANDLOWEGO, KOD_VAT, NETTO, VAT) select ID, '23', NET, round(NET * 0.23, 2)"
                   " from DOC where INVOICE");
        db.execute(
            "insert into INTER_DOK_VAT (ID_DOKUMENTU_HANDLOWEGO, ID_DOK_MAGAZYNOWEGO, DATA_VAT, KOD_VAT, NETTO, VAT, SPRZEDAZ, ZAKUP,"
            " MIESIAC, KWARTAL, ROK) select ID, ID, MOMENT, '23', NET, round(NET * 0.23, 2), not RECEIPT, RECEIPT, period % 100,"
            " (period % 100 + 2) / 3, period / 100 from (select *, 1 * strftime('%Y%m', '1800-12-28', printf('%d days', MOMENT))"
            " as period from DOC where INVOICE)");
    }

    void addSettlements()
    {
        db.execute(
            "insert into ROZRACHUNEK (ID_ROZRACHUNKU, ID_FIRMY, ID_MAGAZYNU, ID_PLATNIKA, TYP_PLATNIKA, TYP_DOK, ID_DOKUMENTU, NUMER,"
            " DATA, RODZAJ, KIERUNEK_ZAPLATY, DO_ZAPLATY, POZOSTALO, FORMA_PLATNOSCI, TERMIN_PLATNOSCI, ROZLICZONY)"
            " select ID, {}, {}, PARTY, 'k', 'h', ID, iif(RECEIPT, 'FZ ', 'FV ') || TAIL, MOMENT, iif(RECEIPT, 'Z', 'N'),"
            " iif(RECEIPT, -1, 1), round(NET * 1.23, 2), round(NET * 1.23, 2) * (AGE < {}), 'przelew', MOMENT + 14, 2 * (AGE >= {})"
            " from DOC where INVOICE",
            sample::company, sample::mainWarehouse, unpaidDocuments, unpaidDocuments);
        db.execute(
            "insert into DOKUMENT_FINANSOWY (ID_DOKUMENTU_FINANSOWEGO, ID_FIRMY, ID_MAGAZYNU, ID_TYPU, NUMER, DATA, ID_KONTRAHENTA,"
            " TYP_PLATNIKA, KWOTA, ID_KASY, ID_UZYTKOWNIKA) select ID, {}, {}, iif(RECEIPT, {}, {}), iif(RECEIPT, 'KW ', 'KP ') || TAIL,"
            " MOMENT + 14, PARTY, 'k', round(NET * 1.23, 2), {}, {} from DOC where AGE >= {}",
            sample::company, sample::mainWarehouse, typeOf("TYP_DOKUMENTU_FINANSOWEGO", "KW"), typeOf("TYP_DOKUMENTU_FINANSOWEGO", "KP"),
            sample::till, sample::administrator, unpaidDocuments);
        db.execute("insert into INTER_FIN_ROZRACH (ID_DOKUMENTU_FINANSOWEGO, ID_ROZRACHUNKU, KWOTA, CZY_POWSTAJE_ROZRACHUNEK)"
                   " select ID, ID, round(NET * 1.23, 2), 2 from DOC where AGE >= {}",
                   unpaidDocuments);
    }

    void addOrders()
    {
        db.execute("insert into ZAMOWIENIE (ID_ZAMOWIENIA, ID_FIRMY, ID_MAGAZYNU, ID_KONTRAHENTA, NUMER, DATA, DATA_REALIZACJI, TYP,"
                   " PRIORYTET_ZAMOWIENIA, AUTO_REZERWACJA, OBLICZANIE_WG_CEN, STAN_REALIZ, ID_UZYTKOWNIKA, ID_PRACOWNIKA, FORMA_PLATNOSCI,"
                   " WARTOSC_NETTO, WARTOSC_BRUTTO) select ID, {}, {}, PARTY, iif(RECEIPT, 'ZD ', 'ZO ') || TAIL, MOMENT, MOMENT + 7,"
                   " 1 + RECEIPT, 2 * (not RECEIPT), 2, 'Netto', iif(AGE >= {}, 'Z', 'N'), {}, {}, 'przelew', NET, round(NET * 1.23, 2)"
                   " from DOC where ORDERED",
                   sample::company, sample::mainWarehouse, documentsOfOpenOrders, sample::administrator, sample::administratorEmployee);
        db.execute("insert into POZYCJA_ZAMOWIENIA (ID_POZYCJI_ZAMOWIENIA, ID_ZAMOWIENIA, ID_ARTYKULU, TYP, KOD_VAT, JEDNOSTKA, ZAMOWIONO,"
                   " ZREALIZOWANO, CENA_NETTO, CENA_BRUTTO) select p.ID, d.ID, ARTICLE, 1 + RECEIPT, '23', 'szt', QUANTITY,"
                   " QUANTITY * (AGE >= {}), PRICE, round(PRICE * 1.23, 2) from POS p cross join DOC d on d.ID = p.DOC where ORDERED",
                   documentsOfOpenOrders);
        db.execute("insert into TABELA_POWIAZAN_ZAMOWIEN (ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, REZ_REALIZ, ZREALIZOWANO)"
                   " select ID_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, ID_POZYCJI_ZAMOWIENIA, 2, ZREALIZOWANO from POZYCJA_ZAMOWIENIA"
                   " where ID_ZAMOWIENIA >= {} and ZREALIZOWANO > 0",
                   firstDocument);
    }

    void countStock()
    {
        db.execute("update ARTYKUL set STAN = counted.QUANTITY from (select ARTICLE, sum(QUANTITY - 90) as QUANTITY from POS"
                   " where DELIVERY is null group by 1) counted where ID_ARTYKULU = counted.ARTICLE");
        db.execute(
            "update ARTYKUL set DO_ODBIORCOW = due.SOLD, OD_DOSTAWCOW = due.BOUGHT from (select ID_ARTYKULU as ARTICLE,"
            " sum(ZAMOWIONO * (TYP = Zamowienie::fromCustomer)) as SOLD, sum(ZAMOWIONO * (TYP = Zamowienie::toSupplier)) as BOUGHT from"
            " POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA >= {} and ZREALIZOWANO = 0 group by 1) due where ID_ARTYKULU = due.ARTICLE",
            firstDocument);
    }
};

// Made once and kept in the temporary folder. Raise the number in the name when its rows change.
inline std::string file()
{
    return keptCompany(isTrial() ? "torvan-trial-company-3.db" : "torvan-large-company-3.db", [](Server& db) { Growth(db).run(); });
}
}
