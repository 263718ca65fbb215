#include "dokument/order_form/fixture.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"

namespace {
using namespace sample;

class PositionClipboard : public OrderForm {
protected:
    void copy(const std::vector<ref>& documents, text kind = "ZAM", int32 marks = MarkKind::orders)
    {
        desk.run([&] {
            ODZNACZALLSQL(marks);
            for (ref id : documents) ZAZNACZSQL(marks, id);
            SCHOWEKPOZYCJI("C", -1, kind);
        });
    }
    void show(ref document, text kind = "ZAM")
    {
        desk.open([=] { SCHOWEKPOZYCJI("V", document, kind); });
    }
    void operation(text name)
    {
        desk.key(Key::Ctrl + 'O');
        desk.choose(name);
        desk.key(Key::Enter);
    }
    // Without its window.
    void paste(ref from, ref onto)
    {
        db.call("WU_SCHOWEK_DodajZaznaczonePozycje", "DH", from, administrator, 0, 0);
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) select 270, ID_POZYCJI_SCHOWKA, {} from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU",
                   administrator);
        db.call("WU_SCHOWEK_PrzeniesPozycjeNaDokument", "DH", onto, administrator, 0, 0, 0, 0);
    }
    int kept() { return db.value<int>("select count(*) from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU"); }
    std::string goodsOf(text column, ref document)
    {
        return shown(db.query("select ID_ARTYKULU, ILOSC, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where " + std::string(column)
                                  + "={} order by ID_POZ_DOK_MAG",
                              document));
    }
};

TEST_F(PositionClipboard, KeepsWhatAnotherProgramOfTheUserHoldsThereUntilItEnds)
{
    auto elsewhere = std::make_unique<Server>(desk.company.file());
    elsewhere->call("WU_SCHOWEK_DodajZaznaczonePozycje", "ZAM", clerk.order({{cement, 4}}), administrator, 0, 0);
    copy({clerk.order({{paint}})});
    EXPECT_EQ(kept(), 2);
    elsewhere.reset();
    copy({clerk.order({{cable}})});
    EXPECT_EQ(kept(), 2);
}

TEST_F(PositionClipboard, GoodsTaxedByTheirMarginBringWhatTheyWereBoughtFor)
{
    InvoiceClerk biller(db);
    db.execute("update ARTYKUL set MARZOWY=1 where ID_ARTYKULU={}", paint);
    const ref sold = biller.open({.type = sample::type::FM});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CZB_MARZA=70 where ID_POZ_DOK_MAG={}", biller.add(sold, {paint, 2, 161.5}));
    biller.approve(sold);
    const ref next = biller.open({.type = sample::type::FM});
    paste(sold, next);
    EXPECT_EQ(shown(db.query("select CZB_MARZA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", next)), "70");
    biller.cancel(next);
}

TEST_F(PositionClipboard, APurchaseInACurrencyBringsWhatTheSupplierHasAsked)
{
    InvoiceClerk biller(db);
    const Terms inEuro{.type = sample::type::FZ, .currency = "EUR", .rate = 4.1};
    const ref bought = biller.open(inEuro);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO=0.07 where ID_POZ_DOK_MAG={}",  // with its share of the costs
               biller.add(bought, {screws, 2000, 0.0123}));
    biller.approve(bought);
    const ref next = biller.open(inEuro);
    paste(bought, next);
    EXPECT_EQ(shown(db.query("select CENA_NETTO_WAL, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={}", next)),
              "0.0123|0.05");
    biller.cancel(next);
    const ref copy =
        db.value<ref>("call HX_PowielDokMagazynowy({},{},{},{})", company, biller.documents(bought)[0], TODAY(), administrator);
    EXPECT_EQ(shown(db.query("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", copy)), "0.05");
}

TEST_F(PositionClipboard, AnOrderTakesEqualRowsAsOneAndPurchasePricesAreNotCarriedOver)
{
    copy({clerk.order({{cement, 4, 18}, {cable, 2.5}}), clerk.order({{cement, 6, 18}, {cement, 1, 19}}),
          clerk.order({{paint, 2, 55}}, supplier)});
    openNew();
    operation("Wklej pozycje ze schowka");
    EXPECT_EQ(desk.rows("", {"LP", "Wartość netto"}), "1 | 72,00\n2 | 8,75\n3 | 108,00\n4 | 19,00\n5 | 0,00\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.key(Key::F3);
    desk.picture("schowek");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ID_ARTYKULU, ZAMOWIONO, CENA_NETTO"), "1|10|18; 3|2.5|3.5; 1|1|19; 4|2|100");
    EXPECT_EQ(desk.field("Netto"), "407,75");
    EXPECT_EQ(kept(), 0);
    abandon();
}

TEST_F(PositionClipboard, CuttingTakesThePositionAndItsReservationOffTheOrder)
{
    open(changeRecord, clerk.order({{cement, 4}, {paint, 2}}));
    desk.choose("Cement", "LP");
    desk.key(Key::Space);
    operation("Wytnij pozycje do schowka");
    EXPECT_EQ(positions("ID_ARTYKULU"), "4");
    EXPECT_EQ(clerk.available(cement), 150);
    EXPECT_EQ(kept(), 1);
    abandon();
    EXPECT_EQ(clerk.available(cement), 146);
}

TEST_F(PositionClipboard, ARefusedRowIsPassedOverAndNoneIsMovedTwice)
{
    copy({clerk.order({{cement, 4, 18}, {soldOut, 1}, {paint, 1}, {cable, 2}})});
    db.execute("update ARTYKUL set ZABLOKOWANY=1 where ID_ARTYKULU={}", paint);
    const ref issue = clerk.open(type::WZ);
    show(issue, "DM");
    desk.press("pozostaw w schowku");
    desk.key(Key::F10);
    for (text refused : {"Nie przeniesiono pozycji Farba lateksowa", "został zablokowany"}) {
        desk.answer(refused);
        desk.answer("Czy kontynuować przenoszenie pozostałych pozycji?", "Tak");
    }
    EXPECT_EQ(goodsOf("ID_DOK_MAGAZYNOWEGO", issue), "1|4|18; 3|2|3.5");
    EXPECT_EQ(kept(), 4);
    clerk.approve(issue);
}

TEST_F(PositionClipboard, AnInvoiceTakesGoodsAndServicesOfAnother)
{
    InvoiceClerk invoices(db);
    copy({invoices.invoice({{cement, 3, 21}, {transport, 1, 99}})}, "DH", MarkKind::commercialDocuments);
    const ref invoice = invoices.open();
    show(invoice, "DH");
    EXPECT_EQ(desk.field("Netto"), "162,00");
    desk.key(Key::F10);
    invoices.approve(invoice);
    EXPECT_EQ(goodsOf("ID_DOK_HANDLOWEGO", invoice), "1|3|21; 6|1|99");
}

TEST_F(PositionClipboard, AViewFindsAndDeletesRowsAndTellsNoHiddenValue)
{
    const ref receipt = clerk.receipt({{paint, 1, 61}, {cement, 2, 13}});
    loginWith({"ArtykCenSprz"});
    copy({receipt}, "DM", MarkKind::warehouseDocuments);
    show(0);
    EXPECT_FALSE(desk.has("Przenieś zaznaczone"));
    EXPECT_FALSE(desk.has("Netto"));
    EXPECT_EQ(desk.rows("", {"Wartość netto"}), "0,00\n0,00\n");
    desk.scan(screwsBarcode);
    desk.answer("Na liście pozycji nie ma artykułu");
    desk.scan(cementBarcode);
    desk.press("Odznacz");
    desk.key(Key::Delete);
    desk.answer("Czy usunąć zaznaczone pozycje?|Farba", "Tak");
    EXPECT_EQ(desk.rows("", {"Nazwa"}), "Cement portlandzki 25 kg\n");
    desk.key(Key::Esc);
}

TEST_F(PositionClipboard, GoodsCutFromAnIssueGoBackAndOntoOtherKindsOfDocuments)
{
    const ref issue = clerk.open(type::WZ);
    const ref position = clerk.add(issue, {cement, 4, 18});
    clerk.add(issue, {paint, 1});
    desk.run([&] {
        ZAZNACZSQL(MarkKind::warehousePositions, position);
        SCHOWEKPOZYCJI("X", issue, "DM");
    });
    clerk.approve(issue);
    EXPECT_EQ(clerk.available(cement), 150);
    for (auto [type, goods] : {std::pair{type::RW, "1|4|12"}, {type::MW, "1|4|12"}, {type::PZ, "1|4|14"}}) {
        const ref target = clerk.open(type);
        show(target, "DM");
        desk.press("pozostaw w schowku");
        desk.key(Key::F10);
        clerk.approve(target);
        EXPECT_EQ(goodsOf("ID_DOK_MAGAZYNOWEGO", target), goods) << type;
    }
    EXPECT_EQ(clerk.stock(cement), 146);
}

TEST_F(PositionClipboard, ADocumentInACurrencyGetsPricesInIt)
{
    copy({clerk.order({{cement, 4, 18}})});
    InvoiceClerk invoices(db);
    const ref invoice = invoices.open({.currency = "EUR", .rate = 4});
    show(invoice, "DH");
    desk.key(Key::F10);
    invoices.approve(invoice);
    EXPECT_EQ(shown(db.query("select WARTOSC_NETTO, WARTOSC_NETTO_WAL from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice)),
              "72|18");
}

TEST_F(PositionClipboard, ASmallPriceInACurrencyIsTheSameOnAnotherOrderInIt)
{
    db.execute("update KURS_WALUTY set KURS=4.3088 where SYM_WALUTY='EUR'");
    const ref source = clerk.order({{screws, 1000}}, supplier);
    db.execute("update ZAMOWIENIE set DOK_WAL=1, SYM_WAL='EUR', PRZELICZNIK_WAL=4.3088 where ID_ZAMOWIENIA={}", source);
    db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO_WAL=0.0123, CENA_BRUTTO_WAL=0.0151, CENA_NETTO=0.05, CENA_BRUTTO=0.06"
               " where ID_ZAMOWIENIA={}",
               source);
    db.call("WU_SumujZamowienie", source);
    copy({source});
    openNew(supplier, type::ZD);
    desk.press("zamówienie walutowe");
    operation("Wklej pozycje ze schowka");
    desk.key(Key::F10);
    EXPECT_EQ(positions("CENA_NETTO_WAL, CENA_NETTO") + " " + desk.field("Netto"), "0.0123|0.05 12,30");
    abandon();
}

TEST_F(PositionClipboard, TakesOnlyWhatIsUnrealizedAndNumbersNoLongList)
{
    copy({clerk.order({{cement, 4, 18}, {paint, 2}})});
    db.execute("update TORVAN_SCHOWEK_POZYCJI_DOKUMENTU set NIEZREALIZOWANO = 3 * (ID_ARTYKULU = {})", cement);
    openNew();
    operation("Wklej pozycje ze schowka");
    desk.pick("Pobierz ilość z kolumny", "niezarezerwowano");
    desk.key(Key::F10);
    EXPECT_EQ(positions("ID_ARTYKULU, ZAMOWIONO"), "1|3");
    abandon();

    copy({clerk.order(std::vector<Line>(999, {transport, 1, 2}))});
    show(0);
    EXPECT_FALSE(desk.has("LP"));
    EXPECT_EQ(desk.field("Netto"), "2 198,00");
    desk.key(Key::Esc);
}

TEST_F(PositionClipboard, ARowGoesWithItsArticle)
{
    const ref novelty = clerk.article("Nowość"), source = clerk.order({{novelty, 1}});
    copy({source});
    db.execute("delete from ZAMOWIENIE where ID_ZAMOWIENIA={}", source);
    db.call("HX_KartotekaZapisSkasuj", "ARTYKUL", novelty, administrator);
    EXPECT_EQ(kept(), 0);
}

TEST_F(PositionClipboard, GoodsCutFromAnInvoiceGoOntoAnAdvanceWithoutLeavingTheStock)
{
    InvoiceClerk invoices(db);
    const ref invoice = invoices.open();
    const ref position = invoices.add(invoice, {cement, 4, 18});
    invoices.add(invoice, {paint, 1});
    desk.run([&] {
        ZAZNACZSQL(MarkKind::commercialPositions, position);
        SCHOWEKPOZYCJI("X", invoice, "DH");
    });
    invoices.approve(invoice);
    EXPECT_EQ(goodsOf("ID_DOK_HANDLOWEGO", invoice), "4|1|100");

    const ref target = invoices.open({.registration = ::invoices::advance});
    show(target, "DH");
    desk.key(Key::F10);
    EXPECT_EQ(goodsOf("ID_DOK_HANDLOWEGO", target), "1|4|18");
    EXPECT_EQ(clerk.available(cement), 150);
    invoices.cancel(target);
}
}
