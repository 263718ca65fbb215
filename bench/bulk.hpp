// The sample company after many years, for benchmarks. Its rows are as sound as those that the procedures write.
#pragma once
#include "bench/trial.hpp"
#include "platform/testing/company.hpp"

// Each added article has twenty positions in the main warehouse: four deliveries of 40, each followed by four issues of 10.
// The last delivery is so large that no benchmark uses it up.
class BulkRows {
public:
    static constexpr ref firstArticle = 1000, firstDocument = 1000, firstPosition = 10000;
    static constexpr int positionsOfArticle = 20;
    const int articles, positionsOfDocument;

    // The number of articles is a multiple of the positions of a document, and not of 7919.
    BulkRows(Server& db, int articles, int positionsOfDocument) : articles(articles), positionsOfDocument(positionsOfDocument), db(db)
    {
        db.atomic([this] {
            addArticles();
            addDocuments();
            addPositions();
            addHistory();
        });
        db.run("pragma wal_checkpoint(truncate)");
    }
    int documents() const { return articles * positionsOfArticle / positionsOfDocument; }

private:
    Server& db;
    static constexpr int years = 8, lastDelivery = 1'000'000;

    // Stands before a statement that selects from n(i), 0 to count - 1.
    static std::string counting(int count)
    {
        return sqlText("with recursive n(i) as (select 0 union all select i + 1 from n where i < {} - 1) ", count);
    }

    void addArticles()
    {
        db.execute(
            counting(articles)
                + "insert into ARTYKUL (ID_ARTYKULU, ID_MAGAZYNU, ID_KATEGORII, ID_CENY_DOM, ID_JEDNOSTKI, RODZAJ, NAZWA,"
                  " INDEKS_KATALOGOWY, KOD_KRESKOWY, VAT_ZAKUPU, VAT_SPRZEDAZY, CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO, STAN)"
                  " select {} + i, {}, 1 + i % 10, {}, 1, 'Towar', printf('%s %d', case i % 3 when 0 then 'Śruba' when 1 then 'Łożysko'"
                  " else 'Papier' end, i * 7919 % {}), printf('K%06d', i), printf('20%011d', i), '23', '23', 10, 12.3, {} from n",
            firstArticle, sample::mainWarehouse, sample::retailPrice, articles, lastDelivery - 40);
        db.execute("insert into CENA_ARTYKULU (ID_CENY, ID_ARTYKULU, CENA_NETTO, CENA_BRUTTO) select ID_CENY_DOM, ID_ARTYKULU, 15, 18.45"
                   " from ARTYKUL where ID_ARTYKULU >= {}",
                   firstArticle);
    }

    void addDocuments()
    {
        db.execute(
            counting(documents())
                + "insert into DOKUMENT_MAGAZYNOWY (ID_DOK_MAGAZYNOWEGO, ID_DOK_ORYGINALNEGO, ID_DOK_KORYGOWANEGO, ID_OST_KOREKTY,"
                  " ID_FIRMY, ID_MAGAZYNU, ID_KONTRAHENTA, ID_TYPU, RODZAJ_DOKUMENTU, NUMER, DATA, DATA_VAT, WYCENA, BRUTTO_NETTO,"
                  " PRZYCHOD, ROZCHOD, WARTOSC_NETTO, WARTOSC_BRUTTO, ID_UZYTKOWNIKA) select id, id, id, id, {}, {}, 1 + id % 50, case"
                  " when receipt then {} else {} end, case when receipt then 'PZ' else 'WZ' end, printf('A %07d', id), moment, moment,"
                  " case when receipt then 'Z' else 'S' end, 'Netto', receipt, not receipt, id * 7919 % 10000, id * 7919 % 10000 * 1.23,"
                  " {} from (select {} + i as id, i / {} % 5 = 0 as receipt, {} + i * {} / {} as moment from n)",
            sample::company, sample::mainWarehouse, sample::type::PZ, sample::type::WZ, sample::administrator, firstDocument,
            articles / positionsOfDocument, TODAY() - years * 365, years * 365, documents());
    }

    void addPositions()
    {
        db.execute(
            counting(articles * positionsOfArticle)
                + "insert into POZYCJA_DOKUMENTU_MAGAZYNOWEGO (ID_POZ_DOK_MAG, ID_POZ_ORYGINALNEJ, ID_OST_KOREKTY, ID_POW_KOREKTY,"
                  " ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, DATA, RODZAJ_POZYCJI, RODZAJ_ARTYKULU, JEDNOSTKA, ILOSC, WYDANO, KOD_VAT,"
                  " CENA_NETTO, CENA_BRUTTO, POZ_PRZYCHODU_OK) select x.id, x.id, x.id, x.id, d.ID_DOK_MAGAZYNOWEGO, x.article, d.DATA,"
                  " case when d.PRZYCHOD then 'P' else 'R' end, 'T', 'szt', case when d.ROZCHOD then 10 when x.turn = 15 then {}"
                  " else 40 end, 40 * d.PRZYCHOD, '23', 10 + 5 * d.ROZCHOD, 12.3 + 6.15 * d.ROZCHOD, d.PRZYCHOD"
                  " from (select {} + i as id, {} + i / {} as document, {} + i * 7919 % {} as article, i / {} as turn from n) x"
                  " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = x.document",
            lastDelivery, firstPosition, firstDocument, positionsOfDocument, firstArticle, articles, articles);
        db.execute("insert into TABELA_POWIAZAN_POZYCJI (ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH, ILOSC) select ID_POZ_DOK_MAG,"
                   " ID_POZ_DOK_MAG - (ID_POZ_DOK_MAG - {}) / {} % 5 * {}, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                   " where ID_POZ_DOK_MAG >= {} and RODZAJ_POZYCJI = 'R'",
                   firstPosition, articles, articles, firstPosition);
    }

    void addHistory()
    {
        db.execute("insert into HISTORIA_MAGAZYNU (ID_ARTYKULU, ID_POZYCJI, ID_DOKUMENTU, ID_KONTRAHENTA, ID_TYPU, RODZAJ, NUMER, DATA,"
                   " KONTRAHENT, WYCENA, ILOSC, ILOSC2, POZOSTALO, CENA, WARTOSC, WARTOSC_ZAKUPU, ZYSK)"
                   " select p.ID_ARTYKULU, p.ID_POZ_DOK_MAG, d.ID_DOK_MAGAZYNOWEGO, d.ID_KONTRAHENTA, d.ID_TYPU, p.RODZAJ_POZYCJI,"
                   " d.NUMER, d.DATA, d.KONTRAHENT, d.WYCENA, p.ILOSC, p.ILOSC, d.PRZYCHOD * (p.ILOSC - p.WYDANO), p.CENA_NETTO,"
                   " p.CENA_NETTO * p.ILOSC, 10 * p.ILOSC, (p.CENA_NETTO - 10) * p.ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                   " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO where p.ID_POZ_DOK_MAG >= {}",
                   firstPosition);
    }
};

class BulkCompany : public Company, public BulkRows {
public:
    using Company::db;
    explicit BulkCompany(int articles = unlessTrial(50'000, 500), int positionsOfDocument = 10)
        : BulkRows(Company::db, articles, positionsOfDocument)
    {}
};
