#include "kontrahent/buffer.hpp"
#include "platform/desk/desk.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/zamowienie.hpp"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <utility>

using namespace sample;

namespace {

struct Reader {
    // "result article quantity", in the unit of the position when there is one
    std::string read(text code, decimal typedQuantity = 0)
    {
        seen.clear();
        desk.open([=, this] {
            DOKMAG.read(document);
            DOKH.read(invoice);
            ZAM.read(order);
            scan = ODBIERZKODKRESKOWY(context, code, typedQuantity, "DM");
            loaded = POZDOKMAGV.ID_POZ_DOK_MAG;
            const decimal factor = context == ScanContext::warehouseDocument ? +POZDOKMAGV.PRZELICZNIK : 1;
            seen = fmt::format("{} {} {:g}{}", int(scan.result), +ART.ID_ARTYKULU,
                               scan.result == ScanResult::position ? scan.storageUnits / factor : scan.chosen.quantity.amount(),
                               scan.chosen.measured ? "?" : "");
        });
        return seen;
    }
    void give(ref article, text code, decimal quantity = 0, text note = "")
    {
        db.execute("insert into KOD_KRESKOWY (ID_MAGAZYNU, KOD_KRESKOWY, ID_ARTYKULU, DOM_ILOSC, OPIS, PRZENOS_OPIS)"
                   " values ({}, {}, {}, {}, {}, {})",
                   mainWarehouse, code, article, quantity, note, !note.empty());
    }
    Desk desk;
    Company& clerk = desk.company;
    Server& db = clerk.db;
    ScanContext context = ScanContext::warehouseDocument;
    ref document = clerk.open(type::WZ), invoice, order, loaded;
    ScannedCode scan;
    std::string seen;
};

}

TEST(BarcodeLookUp, FindsArticleAndQuantity)
{
    Reader r;
    r.give(cement, "C3", 3);
    r.give(cement, "K1-LONG", 2);
    r.give(cable, "K1");
    r.give(paint, "O'F");
    r.give(bricks, "2000043");
    r.db.execute("update ARTYKUL set PLU=case ID_ARTYKULU when {} then 42 else 0 end", cable);
    const struct {
        text code;
        decimal typed;
        text expected;
    } cases[] = {
        {"C3", 0, "3 1 3"},
        {"K1", 0, "3 3 0?"},
        {"O'F", 0, "3 4 0"},
        {"K1-", 0, "3 1 2"},
        {"%", 0, "1 0 0"},
        {"", 0, "33 0 0"},
        {"C3", 2.5, "3 1 2.5"},
        {"2000042025007", 9, "3 3 2.5"},
        {"2000043010002", 0, "3 9 1"},
        {"2000000010007", 0, "1 0 0"},
    };
    for (const auto& c : cases) EXPECT_EQ(r.read(c.code, c.typed), c.expected) << c.code;
    r.desk.run([] {
        USTAWPARAMKONF("u", "WyszArtWgLok", "dokładnie pasujący");
        USTAWPARAMKONF("s", "FormKodWagowy", "99PPP");
    });
    EXPECT_EQ(r.read("K1-"), "1 0 0");
    EXPECT_EQ(r.read("99042"), "3 3 1");
    EXPECT_EQ(r.read("99042", 9), "3 3 9");
    r.read("A\tB");
    r.desk.answer("Kod kreskowy w błędnym formacie!");
    EXPECT_EQ(r.seen, "0 0 0");
}

// The label holds what is to be paid; the weight follows from the price by which the document counts.
TEST(BarcodeLookUp, APriceLabelTellsTheWeightOrIsOnePieceAtThatPrice)
{
    Reader r;
    r.desk.run([] { USTAWPARAMKONF("s", "FormKodWagowy", "2?PPPPPWWWWW?"); });
    r.db.execute("update ARTYKUL set PLU=case ID_ARTYKULU when {} then 42 when {} then 43 else 0 end", cable, cement);
    const text cableAt1234 = "2000042012347", cementAt1234 = "2000043012347";
    EXPECT_EQ(r.read(cableAt1234), "3 3 2.8664");
    r.db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO='Brutto' where ID_DOK_MAGAZYNOWEGO={}", r.document);
    EXPECT_EQ(r.read(cableAt1234), "3 3 2.8631");
    r.clerk.add(r.document, {cable, 1});
    EXPECT_EQ(r.read(cableAt1234), "2 3 2.8631");
    const ref usual = r.clerk.add(r.document, {cement, 1}), other = r.clerk.add(r.document, {cement, 1});
    EXPECT_EQ(r.read(cementAt1234), "2 1 1");
    EXPECT_EQ(std::tuple(r.scan.position, r.scan.atItsPrice, r.scan.chosen.toPay), std::tuple(usual, false, 12.34));
    r.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_BRUTTO=12.35 where ID_POZ_DOK_MAG={}", other);
    EXPECT_EQ(r.read(cementAt1234), "2 1 1");
    EXPECT_EQ(std::tuple(r.scan.position, r.scan.atItsPrice), std::tuple(other, true));
}

// The scales know the unit of the sale, and what that costs: a metre at 0.0123 is a kilometre at 12.30.
TEST(BarcodeLookUp, ALabelMeansTheUnitOfTheSaleWhateverItIsScannedFor)
{
    Reader r;
    const auto unit = [&](text name, decimal factor) {
        r.db.execute("insert into JEDNOSTKA (ID_ARTYKULU, SKROT, PRZELICZNIK, PODZIELNA) values ({}, {}, {}, 1)", cable, name, factor);
        return r.db.lastId();
    };
    r.db.execute("update ARTYKUL set PLU=42, ID_JEDNOSTKI_SPRZ={}, ID_JEDNOSTKI_ZAK={} where ID_ARTYKULU={}", unit("km", 1000),
                 unit("kr", 25), cable);
    r.db.execute("update CENA_ARTYKULU set CENA_NETTO=0.0123, CENA_BRUTTO=0.0151 where ID_ARTYKULU={}", cable);
    const auto metres = [&](text code) {
        r.read(code);
        return decimal(r.scan.storageUnits);
    };
    const ref issue = std::exchange(r.document, r.clerk.open(type::PZ));
    EXPECT_EQ(metres("2000042025007"), 2500);
    r.desk.run([] { USTAWPARAMKONF("s", "FormKodWagowy", "2?PPPPPWWWWW?"); });
    const text at1234 = "2000042012347";
    EXPECT_NEAR(metres(at1234), 815.7, 0.05);
    r.document = issue;
    EXPECT_NEAR(metres(at1234), 815.7, 0.05);
    r.db.execute("update JEDNOSTKA set PODZIELNA=0 where ID_JEDNOSTKI=(select ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU={})", cable);
    EXPECT_EQ(metres(at1234), 816);
}

// As ham at 42 the kilogram, which is sold in packs of 200 g.
TEST(BarcodeLookUp, ALabelWeighsWhatIsKeptInKilograms)
{
    Reader r;
    r.give(cable, "2000043", 1);
    r.db.execute("insert into JEDNOSTKA (ID_ARTYKULU, SKROT, PRZELICZNIK, PODZIELNA) values ({}, 'op', 0.2, 0)", cable);
    const ref pack = r.db.lastId();
    r.db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI={} where KOD_KRESKOWY='2000043'", pack);
    r.db.execute("update ARTYKUL set PLU=42, ID_JEDNOSTKI_SPRZ={}, ID_JEDNOSTKI=(select ID_JEDNOSTKI from JEDNOSTKA where SKROT='kg')"
                 " where ID_ARTYKULU={}",
                 pack, cable);
    r.db.execute("update CENA_ARTYKULU set CENA_NETTO=42, CENA_BRUTTO=51.66 where ID_ARTYKULU={}", cable);
    r.give(cable, "H1", 3);
    const struct {
        text format, code;
        decimal kilograms;
    } cases[] = {
        {"2?PPPPPIIIII?", "2000042007508", 0.75},
        {"2?PPPPPIIIII?", "2000043007507", 0.75},
        {"2?PPPPPWWWWW?", "2000042038744", 0.75},
        {"2?PPPPPIIIII?", "H1", 0.6},
    };
    for (const auto& c : cases) {
        r.desk.run([&] { USTAWPARAMKONF("s", "FormKodWagowy", c.format); });
        r.read(c.code);
        EXPECT_NEAR(r.scan.storageUnits, c.kilograms, 0.0001) << c.format << ' ' << c.code;
    }
}

TEST(BarcodeLookUp, CountsInTheUnitOfThePositionFound)
{
    Reader r;
    const ref first = r.clerk.add(r.document, {screws, 5});
    r.clerk.add(r.document, {screws, 7});
    EXPECT_EQ(r.read(screwsBoxBarcode), "2 2 100");
    EXPECT_EQ(r.scan.position, first);
    EXPECT_EQ(r.loaded, first);
    EXPECT_EQ(r.read(cementBarcode), "3 1 1");
    EXPECT_EQ(r.scan.position, 0);

    r.document = r.clerk.open(type::RW);
    r.clerk.add(r.document, {cement, 1});
    EXPECT_EQ(r.read(cementBarcode), "2 1 1");
}

TEST(BarcodeLookUp, ServesInvoicesOrdersStocktakingAndTheClipboard)
{
    Reader r;
    r.give(paint, "F", 1, "puszka");
    r.order = r.clerk.order({{paint, 1}});
    for (int count = 0; count < 2; ++count)
        r.db.execute("insert into REM_ARTYKUL (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU) values ({}, {})", r.document, paint);
    r.db.execute("insert into TORVAN_SCHOWEK_POZYCJI_DOKUMENTU (ID_UZYTKOWNIKA, ID_ARTYKULU) values ({}, {})", administrator, paint);
    r.invoice = r.db.value<ref>("select max(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY");
    r.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO={} where ID_POZ_DOK_MAG={}", r.invoice,
                 r.clerk.add(r.document, {paint, 1}));
    const std::pair<ScanContext, text> cases[] = {
        {ScanContext::commercialDocument, "select max(ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"},
        {ScanContext::order, "select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA"},
        {ScanContext::stocktaking, "select max(ID_POZYCJI) from REM_ARTYKUL"},
        {ScanContext::clipboard, "select max(ID_POZYCJI_SCHOWKA) from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU"},
    };
    for (auto [context, newest] : cases) {
        r.context = context;
        EXPECT_EQ(r.read("F"), "2 4 1") << newest;
        EXPECT_EQ(r.scan.position, r.db.value<ref>(newest));
        EXPECT_EQ(r.scan.chosen.description, "puszka");
    }
}
