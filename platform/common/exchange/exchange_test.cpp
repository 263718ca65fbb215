#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/partner.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/desk.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/shown.hpp"
#include <fmt/format.h>
#include <gmock/gmock.h>

using namespace sample;

namespace {
struct XmlExchange : testing::Test {
    ~XmlExchange() noexcept override {}
    Desk desk;
    Company& company = desk.company;
    const std::string file = documentPath("wymiana", "xml");

    void exchange(ref id, Exchange direction, text expected)
    {
        desk.open([=] { IMPORT_EKSPORT_POZYCJE(DocumentFamily::warehouse, id, direction); });
        answer(expected);
    }
    // What this company has written itself is known to it.
    void answer(text expected)
    {
        desk.answerWith(file);
        if (contains(desk.question(), repeated)) desk.answer(repeated, "Tak");
        desk.answer(expected);
    }
    static constexpr text repeated = "są już w programie";

    std::string positionsOf(ref document)
    {
        std::string all;
        for (const auto& row :
             company.db
                 .query("select ID_ARTYKULU, ILOSC, JEDNOSTKA, CENA_NETTO, CENA_BRUTTO, OPIS from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                        " where ID_DOK_MAGAZYNOWEGO={} order by ID_POZ_DOK_MAG",
                        document)
                 .rows)
            for (const Value& cell : row) all += textOf(cell) + (&cell == &row.back() ? "\n" : " ");
        return all;
    }
};
}

TEST_F(XmlExchange, PositionsComeBackAsTheyLeft)
{
    const ref source = company.issue({{cement, 10, 21.5}, {cable, 2.5}}), target = company.open(type::WZ);
    company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set OPIS='</POZYCJA> & <GRUPA>' where ID_DOK_MAGAZYNOWEGO={}", source);
    exchange(source, Exchange::exportPositions, "Zapisano plik");
    exchange(target, Exchange::importPositions, "Zaimportowano pozycji: 2");
    EXPECT_EQ(positionsOf(target), positionsOf(source));
    exchange(source, Exchange::importPositions, "");
    EXPECT_EQ(company.positions(source).size(), 2u) << "an approved document takes none";
}

TEST_F(XmlExchange, GoodsGivenForNothingStaySo)
{
    const ref source = company.open(type::WZ), target = company.open(type::WZ);
    company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO=0, CENA_BRUTTO=0 where ID_POZ_DOK_MAG={}",
                       company.add(source, {cement, 2, 20}));
    company.approve(source);
    exchange(source, Exchange::exportPositions, "Zapisano plik");
    exchange(target, Exchange::importPositions, "Zaimportowano pozycji: 1");
    EXPECT_EQ(positionsOf(target), "1 2 szt 0 0 \n");
}

TEST_F(XmlExchange, GoodsOrderedWithoutAPriceAreNotFree)
{
    const ref order = company.order({{cement, 1}, {paint, 1}});
    company.db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO=0, CENA_BRUTTO=0, ZNACZNIK_CENY=iif(ID_ARTYKULU={}, 'm', 'k')"
                       " where ID_ZAMOWIENIA={}",
                       cement, order);
    for (auto [id, direction, expected] : {std::tuple(order, Exchange::exportPositions, "Zapisano plik"),
                                           {ref(), Exchange::importDocuments, "Zaimportowano dokumentów: 1"}}) {
        desk.open([=] { IMPORT_EKSPORT_POZYCJE(DocumentFamily::order, id, direction); });
        answer(expected);
    }
    EXPECT_EQ(shown(company.db.query("select CENA_NETTO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA>{} order by ID_ARTYKULU", order)),
              "0; 100");
}

TEST_F(XmlExchange, ARefusedPositionIsNamedAndABrokenFileImportsNothing)
{
    const ref target = company.open(type::WZ);
    exchange(company.issue({{cable, 1}, {cement, 100}}), Exchange::exportPositions, "Zapisano plik");
    exchange(target, Exchange::importPositions, "Pozycja 2");
    writeFile(file, readFile(file).substr(0, 700));
    exchange(target, Exchange::importPositions, "uszkodzony");
    writeFile(file, "<DOKUMENTY><DOKUMENT>\n<POZYCJA KOD_KRESKOWY='5901234000017' ILOSC='1' CENA_NETTO='1e23'/></DOKUMENT></DOKUMENTY>");
    exchange(target, Exchange::importPositions, "Wiersz 2: niepoprawna wartość");
    EXPECT_EQ(positionsOf(target), "3 1 m 3.5 4.31 \n");
}

TEST_F(XmlExchange, ATransferComesInAtTheShopThatReceivesIt)
{
    const ref sent = company.transfer({{cement, 110}, {cable, 7.5}});  // some of the cement was dearer
    ZAZNACZSQL(MarkKind::warehouseDocuments, sent);
    exchange(0, Exchange::exportDocuments, "Zapisano plik");
    desk.run([] { GLO::ID_MAGAZYNU = secondWarehouse; });
    exchange(0, Exchange::importDocuments, "przyjmuje dokument MP, który już jest w tym magazynie!");
    company.db.execute("update DOKUMENT_MAGAZYNOWY set NUMER='tylko u nadawcy' where ID_DOK_MAGAZYNOWEGO={}", sent);
    exchange(0, Exchange::importDocuments, "Zaimportowano dokumentów: 1");
    const ref id = company.db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where FLAGA_STANU=1");
    EXPECT_EQ(shown(company.db.query("select RODZAJ_DOKUMENTU, ID_MAGAZYNU from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", id)),
              fmt::format("PZ|{}", std::int64_t(secondWarehouse)));
    company.approve(id);
    const auto worth = [&](ref document) {
        return shown(company.db.query("select total(WARTOSC) from HISTORIA_MAGAZYNU where ID_DOKUMENTU={} group by ILOSC", document));
    };
    EXPECT_EQ(worth(sent), "15; 1340");
    EXPECT_EQ(worth(id), worth(sent));
}

TEST_F(XmlExchange, TheBarcodeDecidesAndAContradictionIsTold)
{
    const ref receipt = company.open(type::PZ);
    const auto import = [&](text position, text expected) {
        writeFile(file, "<DOKUMENTY><DOKUMENT><POZYCJA ILOSC='2' JEDNOSTKA='szt.' " + std::string(position) + "/></DOKUMENT></DOKUMENTY>");
        exchange(receipt, Exchange::importPositions, expected);
    };
    const std::string index =
        "INDEKS_KATALOGOWY='" + company.db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}", paint) + "'";
    import(index + " KOD_KRESKOWY='5901234000017' NAZWA='Cement' CENA_BRUTTO='13.53'", "Sprawdź:");
    company.db.execute("update ARTYKUL set KOD_KRESKOWY='777' where ID_ARTYKULU={}", paint);
    import(index + " KOD_KRESKOWY='888' NAZWA='Klej' CENA_NETTO='11'", "ma tu inny artykuł");
    EXPECT_EQ(positionsOf(receipt), "1 2 szt 11 13.53 \n");
}

TEST_F(XmlExchange, ImportedDocumentsWaitForApproval)
{
    const ref receipt = company.receipt({{cement, 5, 11}}), transfer = company.transfer({{paint, 3}});
    for (ref id : {receipt, transfer}) ZAZNACZSQL(MarkKind::warehouseDocuments, id);
    exchange(0, Exchange::exportDocuments, "Zapisano plik");
    exchange(0, Exchange::importDocuments, "Zaimportowano dokumentów: 2");
    const auto imported = company.db.select<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where FLAGA_STANU=1 order by 1");
    ASSERT_EQ(imported.size(), 2u);
    EXPECT_EQ(positionsOf(std::get<0>(imported[0])), positionsOf(receipt));
    for (auto [id] : imported) company.approve(id);
    EXPECT_EQ(company.stock(cement), 160);
    EXPECT_EQ(company.stock(paint), 34);
    EXPECT_THAT(inconsistencies(company.db), testing::IsEmpty());
}

TEST_F(XmlExchange, AContractorIsFoundHoweverHisTaxNumberIsWritten)
{
    company.db.execute("update KONTRAHENT set NIP='525-244-57-67' where ID_KONTRAHENTA={}", customer);
    for (text nip : {"5252445767", "PL5252445767", "pl 525 24 45 767", "PL-525-24-45-767"}) {
        writeFile(file, fmt::format("<DOKUMENTY><DOKUMENT><NAGLOWEK SYGNATURA='WZ' KONTRAHENT='Inaczej' NIP='{}'/>"
                                    "<POZYCJA KOD_KRESKOWY='{}' ILOSC='1'/></DOKUMENT></DOKUMENTY>",
                                    nip, cementBarcode));
        exchange(0, Exchange::importDocuments, "Zaimportowano dokumentów: 1");
    }
}

TEST_F(XmlExchange, APartnersInvoiceCountsInTheUnitOfEachBarcode)
{
    const ref receipt = company.open(type::PZ);
    const auto import = [&](text lines, text expected) {
        writeFile(file, lines);
        desk.open([&] {
            DOKMAG.read(receipt);
            IMPORTFCNAPZ();
        });
        answer(expected);
    };
    import("5901234100014;3;9,50\r\n5901234000017;dużo;1", "Wiersz 2");
    import("5901234000017;1,5;1", "niepodzielna");
    import("\r\nKod;Ilość;Cena netto;Nazwa\r\n\"5901234100014\";\"3\";\"9,50\";\"Wkręty\n4x40\"\r\n5901234000017;1;0;gratis\r\n;;;\r\n",
           "Zaimportowano pozycji: 2");
    EXPECT_EQ(positionsOf(receipt), "2 300 op 9.5 11.69 \n1 1 szt 0 0 \n");
}

TEST_F(XmlExchange, InvoicesComeBackWithTheirSumsAndHalfABoxOfPieces)
{
    Server& db = company.db;
    InvoiceClerk biller(db);
    const auto exchange = [&](void (*way)(XmlDocuments), text expected) {
        desk.open([=] { way(XmlDocuments::commercial); });
        answer(expected);
    };
    const auto sums = [&](ref id) {
        return shown(db.query("select WARTOSC_NETTO, WARTOSC_BRUTTO, WARTOSC_BRUTTO_WAL from DOKUMENT_HANDLOWY"
                              " where ID_DOKUMENTU_HANDLOWEGO={}",
                              id));
    };
    for (const Terms& terms : {Terms{.mode = "Brutto", .discount = -3.33}, Terms{.type = type::FZ, .discount = -5},
                               Terms{.type = type::FZUE, .currency = "EUR", .rate = 4.3211}}) {
        const ref source = biller.open(terms);
        biller.add(source, {cable, 2.345, 3.33});
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set JEDNOSTKA='op', PRZELICZNIK=100 where ID_POZ_DOK_MAG={}",
                   biller.add(source, {screws, 350, 17}));
        biller.approve(source);
        ODZNACZALLSQL(MarkKind::commercialDocuments);
        ZAZNACZSQL(MarkKind::commercialDocuments, source);
        exchange(XMLEXPORT, "Zapisano plik");
        exchange(XMLIMPORT, "Zaimportowano dokumentów: 1");
        const ref copy = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
        biller.approve(copy);
        EXPECT_EQ(sums(copy), sums(source));
    }
}

TEST_F(XmlExchange, APurchaseKeepsItsSuppliersDaysAndNumberAndComesTwiceOnlyWhenThatIsWanted)
{
    Server& db = company.db;
    InvoiceClerk biller(db);
    const date today = TODAY();
    const ref source = biller.invoice({{paint}}, {.type = type::FZ, .day = today - 40});
    const std::string number = db.value<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", source);
    ZAZNACZSQL(MarkKind::commercialDocuments, source);
    desk.open([] { XMLEXPORT(XmlDocuments::commercial); });
    answer("Zapisano plik");
    const auto import = [&](text repeatedly) {
        desk.open([] { XMLIMPORT(XmlDocuments::commercial); });
        desk.answerWith(file);
        if (!repeatedly.empty()) desk.answer(number + ".\nCzy zaimportować", repeatedly);
        if (repeatedly != "Nie") desk.answer("Zaimportowano dokumentów: 1");
        return db.value<int>("select count(*) from DOKUMENT_HANDLOWY where FLAGA_STANU=EditState::added");
    };
    EXPECT_EQ(import("Nie"), 0);
    db.execute("update DOKUMENT_HANDLOWY set NUMER='tylko u nadawcy' where ID_DOKUMENTU_HANDLOWEGO={}", source);
    for (int mode : {+numbering::automatic, +numbering::byHand}) {
        db.execute("update FORMAT_NUMERACJI set TRYB={}", mode);
        EXPECT_EQ(import(mode == numbering::automatic ? "" : "Tak"), 1);
        const ref copy = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
        // It is the document's own number only where the firm gives none.
        EXPECT_EQ(
            shown(db.query("select NUMER_PARAGONU, coalesce(instr(w.WARTOSCI, {}) > 0, 0), {} - DATA_SPRZEDAZY from DOKUMENT_HANDLOWY h"
                           " left join DOKUMENT_WPISANY w on w.ID_DOKUMENTU_HANDLOWEGO=h.ID_DOKUMENTU_HANDLOWEGO"
                           " where h.ID_DOKUMENTU_HANDLOWEGO={}",
                           number, today, copy)),
            mode == numbering::automatic ? number + "|0|40" : "|1|40");
        if (mode == numbering::byHand) continue;
        biller.approve(copy);
        EXPECT_EQ(db.value<int>("select {} - DATA_VAT from INTER_DOK_VAT where ID_DOKUMENTU_HANDLOWEGO={}", today, copy), 40);
    }
}

TEST_F(XmlExchange, OnlyGoodsNeedTheRightToIssues)
{
    for (text right : {"ODokHandl", "DDokHandl"})
        company.db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", guest, right);
    for (auto [article, told] : {std::pair{transport, "Zaimportowano dokumentów: 1"}, {cement, "Brak uprawnień na dodawanie"}}) {
        desk.loginAs(administrator);
        ZAZNACZSQL(MarkKind::commercialDocuments, InvoiceClerk(company.db).invoice({{article, 1}}));
        for (auto [way, expected] : {std::pair{&XMLEXPORT, "Zapisano plik"}, {&XMLIMPORT, told}}) {
            desk.open([=] { way(XmlDocuments::commercial); });
            answer(expected);
            desk.loginAs(guest);
        }
        ODZNACZALLSQL(MarkKind::commercialDocuments);
    }
}

TEST_F(XmlExchange, GoodsTaxedByTheirMarginBringWhatTheyWereBoughtFor)
{
    Server& db = company.db;
    InvoiceClerk biller(db);
    db.execute("update ARTYKUL set MARZOWY=1 where ID_ARTYKULU={}", paint);
    const ref sold = biller.open({.type = type::FM});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CZB_MARZA=70 where ID_POZ_DOK_MAG={}", biller.add(sold, {paint, 2, 161.5}));
    biller.approve(sold);
    ZAZNACZSQL(MarkKind::commercialDocuments, sold);
    for (auto [way, expected] : {std::pair{&XMLEXPORT, "Zapisano plik"}, {&XMLIMPORT, "Zaimportowano dokumentów: 1"}}) {
        desk.open([=] { way(XmlDocuments::commercial); });
        answer(expected);
    }
    const ref copy = db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
    biller.approve(copy);
    const auto taxed = [&](ref id) {
        return shown(db.query("select p.CZB_MARZA, v.NETTO, v.VAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join INTER_DOKH_VAT v"
                              " on v.ID_DOKUMENTU_HANDLOWEGO=p.ID_DOK_HANDLOWEGO where p.ID_DOK_HANDLOWEGO={}",
                              id));
    };
    EXPECT_TRUE(taxed(copy).starts_with("70|")) << taxed(copy);
    EXPECT_EQ(taxed(copy), taxed(sold));
}

TEST_F(XmlExchange, AnInvoiceInACurrencyMayHavePricesOnOneSideOnly)
{
    InvoiceClerk biller(company.db);
    for (const auto& [type, mode, prices] : {std::tuple(type::FV, "Netto", "10|10; 12.3|12.3"),
                                             {type::FV, "Brutto", "10|10; 12.3|12.3"},
                                             {type::FZ, "Netto", "10|12.3; 10|12.3"}}) {
        const ref invoice = biller.open({.type = type, .mode = mode, .currency = "EUR", .rate = 4});
        ForeignPosition net, gross;
        net.KOD_KRESKOWY = gross.KOD_KRESKOWY = std::string(cementBarcode);
        net.ILOSC = gross.ILOSC = 1;
        net.CENA_NETTO_WAL = 10;
        gross.CENA_BRUTTO_WAL = 12.3;
        desk.run([&] { addInvoicePositions(invoice, {net, gross}); });
        EXPECT_EQ(shown(company.db.query("select CENA_NETTO_WAL, CENA_BRUTTO_WAL from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                         " where ID_DOK_HANDLOWEGO={} order by ID_POZ_DOK_MAG",
                                         invoice)),
                  prices)
            << mode;
        biller.cancel(invoice);
    }
}
