// An article costs the same whichever way it comes: every way onto a document or an order, held against every situation that decides about
// prices. A new way is a line in `ways`, a new situation one in `situations`.
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/entry.hpp"
#include "dokument/warehouse.hpp"
#include "platform/common/exchange/positions.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/procedures/clipboard/clipboard.hpp"
#include "platform/procedures/collector/calls.hpp"
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/marks.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

using namespace sample;

namespace {

constexpr text headerDiscount = "-5";

// Each way puts one `paint` onto an open document or order of the regular customer.
struct Trade : AtDesk {
    Clerk clerk{db};
    InvoiceClerk biller{db};
    ref document, invoice, order;
    std::string currency;  // of invoices and orders, at the rate 4
    std::string series;    // in the collector

    void openDocument(ref contractor = regularCustomer) { document = clerk.open(type::WZ, {.contractor = contractor}); }
    void openInvoice(ref contractor = regularCustomer)
    {
        invoice = biller.open({.contractor = contractor, .discount = -5, .currency = currency, .rate = 4});
    }
    void openOrder()
    {
        order = db.value<ref>(call(WU_DodajZamowienie{.company = company,
                                                      .contractor = regularCustomer,
                                                      .warehouse = mainWarehouse,
                                                      .side = 1,
                                                      .day = TODAY(),
                                                      .user = administrator,
                                                      .basis = "Netto"}));
        db.execute("update ZAMOWIENIE set RABAT_NARZUT = -5, DOK_WAL = {}, SYM_WAL = {}, PRZELICZNIK_WAL = 4, DATA_KURS_WAL = {}"
                   " where ID_ZAMOWIENIA = {}",
                   !currency.empty(), currency, TODAY() - 1, order);
    }
    void mark(int32 kind, ref id)
    {
        db.execute("insert into ZAZNACZONE (UZYCIE, ID, ID_SESJI) values ({}, {}, {})", kind, id, administrator);
    }

    // --- Entered by a person
    void enter(const std::function<void()>& dispatch)
    {
        desk.run([&] {
            KON.read(regularCustomer);
            PozostalyLimitKupiecki.amounts.fill(unlimitedCredit);
            GLOBALREQUEST = insertRecord;
            dispatch();
        });
    }
    const Chosen onePaint{.article = paint, .quantity = Quantity::inUsualUnits(1)};
    void entered()
    {
        openDocument();
        enter([&] {
            DOKMAG.read(document);
            KontekstPozycjiDokumentu = {DocumentFamily::warehouse, 0};
            POZYCJA_DOKUMENTU_MAGAZYNOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer, onePaint);
        });
    }
    void enteredOnInvoice()
    {
        openInvoice();
        enter([&] {
            DOKH.read(invoice);
            KontekstPozycjiDokumentu = {DocumentFamily::commercial, 0};
            POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer, onePaint);
        });
    }
    void enteredOnOrder()
    {
        openOrder();
        enter([&] {
            ZAM.read(order);
            byte limitLifted = 1;
            order_form::pozycja_zamowienia_upd(
                {.request = insertRecord, .by = order_form::PositionRequest::By::quickCode, .chosen = onePaint}, {}, limitLifted);
        });
    }

    // --- Marked in the list of articles
    void transmit(ref target, int32 family)
    {
        const ref buffer = db.value<ref>("call HX_DodajNaglowekBufora(1, {}, 0, {}, 1, {})", TODAY(), family, administrator);
        mark(MarkKind::articles, paint);
        db.call("HX_ArtykulyNaPozycjeBufora", buffer, "s", MarkKind::articles, administrator);
        db.execute("update BUFOR_POZYCJA set ILOSC = 1, DO_ROZLICZENIA = 1, NR_SERII = {} where ID_BUFORA = {}", series, buffer);
        db.run(call(HX_BuforNaDokument{.company = company,
                                       .warehouse = mainWarehouse,
                                       .contractor = regularCustomer,
                                       .buffer = buffer,
                                       .document = target,
                                       .family = family,
                                       .day = TODAY(),
                                       .user = administrator}));
    }
    void marked()
    {
        openDocument();
        transmit(document, 1);
    }
    void markedOnInvoice()
    {
        openInvoice();
        transmit(invoice, 4);
    }
    void markedOnOrder()
    {
        openOrder();
        db.call("WU_DodajAsortymentNaZam", order, administrator, paint, 0, TODAY(), 1);
    }

    // --- It goes with each bag of cement.
    void soldTogether()
    {
        openDocument();
        db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_WIAZ, RODZAJ) values ({}, {}, 1, 1, 'T')",
                   cement, paint);
        mark(MarkKind::linkedArticles, paint);
        clerk.add(document, {cement});
        db.run(call(HX_ArtykulyWiazaneNaDokument{.company = company,
                                                 .warehouse = mainWarehouse,
                                                 .family = 1,
                                                 .document = document,
                                                 .contractor = regularCustomer,
                                                 .day = TODAY(),
                                                 .user = administrator}));
    }

    // --- From a file without prices
    void takeFile(const std::function<void(const std::vector<ForeignPosition>&)>& take)
    {
        const auto index = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", paint);
        desk.run([&] { take({{.INDEKS_KATALOGOWY = index, .ILOSC = 1}}); });
    }
    void imported()
    {
        openDocument();
        takeFile([&](const auto& lines) { addPositions(document, lines); });
    }
    void importedOnInvoice()
    {
        openInvoice();
        takeFile([&](const auto& lines) { addInvoicePositions(invoice, lines); });
    }
    void importedOnOrder()
    {
        openOrder();
        takeFile([&](const auto& lines) { addOrderPositions(order, lines); });
    }

    // --- Priced anew
    void soldToAnother()
    {
        openDocument(customer);
        clerk.add(document, {paint});
        db.call("WU_UstawCenyAktualneDM_DH", document, administrator, 1, 0, regularCustomer);
    }
    void repriced()
    {
        openDocument();
        mark(MarkKind::warehousePositions, clerk.add(document, {paint, 1, 1}));
        db.call("WU_UstawCenyAktualneDM_DH", document, administrator, 1, MarkKind::warehousePositions);
    }
    void soldToAnotherOnInvoice()
    {
        openInvoice(customer);
        biller.add(invoice, {paint});
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZNACZNIK_CENY = 'k', RABAT2 = -5 where ID_DOK_HANDLOWEGO = {}", invoice);
        db.call("WU_UstawCenyAktualneDM_DH", invoice, administrator, 2, 0, regularCustomer);
    }
    void repricedOnOrder()
    {
        markedOnOrder();
        db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO = 1, CENA_BRUTTO = 1, NARZUT = -99 where ID_ZAMOWIENIA = {}", order);
        db.call("WU_UstawCenyAktualne", order, administrator, 233);
    }

    // --- Approved at once
    void serial()
    {
        const ref pattern =
            biller.invoice({{paint, 1, 7}}, {.contractor = regularCustomer, .currency = currency, .rate = 4, .registration = 4});
        invoice =
            db.value<ref>(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY(), .currentPrices = true}));
    }
};

enum class Onto { document, invoice, order };

constexpr struct {
    text name;
    void (Trade::*take)();
    Onto onto;
} ways[] = {
    {"entered", &Trade::entered, Onto::document},
    {"marked", &Trade::marked, Onto::document},
    {"sold together", &Trade::soldTogether, Onto::document},
    {"from a file", &Trade::imported, Onto::document},
    {"priced for another customer", &Trade::soldToAnother, Onto::document},
    {"priced anew", &Trade::repriced, Onto::document},
    {"entered on an invoice", &Trade::enteredOnInvoice, Onto::invoice},
    {"marked on an invoice", &Trade::markedOnInvoice, Onto::invoice},
    {"from a file on an invoice", &Trade::importedOnInvoice, Onto::invoice},
    {"priced for another customer on an invoice", &Trade::soldToAnotherOnInvoice, Onto::invoice},
    {"entered on an order", &Trade::enteredOnOrder, Onto::order},
    {"marked on an order", &Trade::markedOnOrder, Onto::order},
    {"from a file on an order", &Trade::importedOnOrder, Onto::order},
    {"priced anew on an order", &Trade::repricedOnOrder, Onto::order},
    {"serial invoice", &Trade::serial, Onto::invoice},  // the last one, as it becomes the last price
};

constexpr text promotion = "update ARTYKUL set PROMOCJA_OD = 1, PROMOCJA_DO = 99999, PROMOCJA_PROCENT = -30, PROMOCJA_RABAT = ";
constexpr text dearPromotion = "update ARTYKUL set PROMOCJA_OD = 1, PROMOCJA_DO = 99999, PROMOCJA_PROCENT = -5";
constexpr text inEuro = "update ARTYKUL set WYLACZ_CENY_IND = 1;"
                        "update CENA_ARTYKULU set SYM_WAL = 'EUR', CENA_NETTO = 20.01, CENA_BRUTTO = 24.61 where ID_ARTYKULU = 4;"
                        "update KURS_WALUTY set KURS = iif(DATA < (select max(DATA) from KURS_WALUTY), 4, 4.5) where SYM_WALUTY = 'EUR'";

// The customer's group pays 90 for what is listed at 100, and he gets 5 % off his documents.
const struct {
    text name, setting, change;
    text price, discount, header;  // with its source; the position's own discount, and what the header adds
    text ordered = {};             // the price on an order, when that is another
} situations[] = {
    {"his group's price", "", "", "90|g", "0", headerDiscount},
    {"a price of his own", "",
     "insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO, CENA_BRUTTO, UPUST) values (4, 4, 2, 88, 108.24, -10)",
     "88|i", "-10", headerDiscount},
    {"individual prices stand alone", "s:DeaktywCenIndPromo", "", "90|g", "0", "0"},
    {"no discount for this article", "", "update ARTYKUL set PODLEGA_RABATOWANIU = 0", "90|g", "0", "0"},
    {"no individual prices", "", "update ARTYKUL set WYLACZ_CENY_IND = 1", "100|k", "0", headerDiscount},
    {"last price", "u:OstatCenaDlaKontr", "", "77|o", "0", headerDiscount},
    {"last price at his usual discount", "u:OstatCenaDlaKontr",
     "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT = -5 where CENA_NETTO = 77", "77|o", "0", headerDiscount},
    {"last price in a promotion that is over", "u:OstatCenaDlaKontr",
     "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ZNACZNIK_CENY = 'p' where CENA_NETTO = 77", "90|g", "0", headerDiscount},
    {"promotion", "", "1", "70|p", "0", headerDiscount},
    {"promotion without discounts", "", "0", "70|p", "0", "0"},
    {"promotion before the last price", "u:OstatCenaDlaKontr", "1", "70|p", "0", headerDiscount},
    {"promotion above his group's price", "", dearPromotion, "90|g", "0", headerDiscount},
    {"promotion above his group's price, before the last one", "u:OstatCenaDlaKontr", dearPromotion, "95|p", "0", "0"},
    {"list price in euro", "", inEuro, "80.04|k", "0", headerDiscount, "90.05|k"},  // of the day before, and of today
};
}

TEST(SamePrice, OnEveryWay)
{
    for (const auto& s : situations) {
        Trade trade;
        trade.clerk.issue({{paint, 1, 77}}, {.contractor = regularCustomer, .day = TODAY() - 1});
        if (!s.setting.empty()) trade.set(s.setting.substr(0, 1), s.setting.substr(2));
        for (const std::string& change : split(s.change, ';'))
            if (!change.empty()) trade.db.execute(change.size() == 1 ? std::string(promotion) + change : change);
        for (const auto& way : ways) {
            (trade.*way.take)();
            const bool ordered = way.onto == Onto::order;
            const std::string stored =
                ordered ? shown(trade.db.query("select CENA_NETTO, ZNACZNIK_CENY, NARZUT from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}",
                                               trade.order))
                        : shown(trade.db.query("select CENA_NETTO, ZNACZNIK_CENY, RABAT, RABAT2 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                               " where ID_ARTYKULU = {} order by ID_POZ_DOK_MAG desc limit 1",
                                               paint));
            const std::string expected = std::string(ordered && !s.ordered.empty() ? s.ordered : s.price) + "|"
                                         + (ordered                      ? std::string(s.header)
                                            : way.onto == Onto::document ? std::string(s.discount) + "|0"
                                                                         : std::string(s.discount) + "|" + std::string(s.header));
            EXPECT_EQ(stored, expected) << way.name << ": " << s.name;
        }
    }
}

// By the rates of one day, that of the document's.
TEST(SamePrice, InEuroWhatIsListedInDollars)
{
    Trade trade;
    trade.currency = "EUR";
    trade.db.execute("update ARTYKUL set WYLACZ_CENY_IND = 1");
    trade.db.execute("update CENA_ARTYKULU set SYM_WAL = 'USD', CENA_NETTO = 30, CENA_BRUTTO = 36.9 where ID_ARTYKULU = {}", paint);
    trade.db.execute("update KURS_WALUTY set KURS = case when SYM_WALUTY = 'EUR' then 4 when DATA < {} then 3.7 else 3.9 end", TODAY());
    for (const auto& way : ways) {
        if (way.onto == Onto::document) continue;
        (trade.*way.take)();
        const text select = way.onto == Onto::order ? "select CENA_NETTO_WAL, CENA_NETTO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}"
                                                    : "select CENA_NETTO_WAL, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                                                      " where ID_DOK_HANDLOWEGO = {}";
        EXPECT_EQ(shown(trade.db.query(select, way.onto == Onto::order ? trade.order : trade.invoice)), "27.75|111") << way.name;
    }
}

// The VAT on a margin follows from it.
TEST(SamePrice, CountsTheMarginFromWhatTheseGoodsCost)
{
    Trade trade;
    trade.db.execute("update ARTYKUL set MARZOWY = 1, CENA_ZAKUPU_BRUTTO = 73.8 where ID_ARTYKULU = {}", paint);
    const ref receipt = trade.clerk.open(type::PZ);
    trade.db.execute("update DOKUMENT_MAGAZYNOWY set MARZOWY = 1 where ID_DOK_MAGAZYNOWEGO = {}", receipt);
    const ref delivery = trade.clerk.add(receipt, {paint, 3, 50});
    trade.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT = -10, NR_SERII = 'A1' where ID_POZ_DOK_MAG = {}", delivery);
    trade.clerk.approve(receipt);

    trade.invoice = trade.biller.open({.type = type::FM, .contractor = regularCustomer, .mode = "Brutto"});
    for (ref chosen : {ref(), delivery})
        trade.enter([&] {
            DOKH.read(trade.invoice);
            KontekstPozycjiDokumentu = {DocumentFamily::commercial, 0};
            POZYCJA_DOKUMENTU_HANDLOWEGO_UPD_PRE(FormMode::create, ArticleSource::buffer,
                                                 {.article = paint, .quantity = Quantity::inUsualUnits(1), .delivery = chosen});
        });
    trade.series = "A1";
    trade.transmit(trade.invoice, 4);
    const auto stored = [&](ref invoice) {
        return shown(trade.db.query(
            "select CENA_BRUTTO, CZB_MARZA, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", invoice));
    };
    EXPECT_EQ(stored(trade.invoice), "110.7|73.8|103.8; 110.7|55.35|100.35; 110.7|55.35|100.35");

    trade.biller.approve(trade.invoice);
    trade.db.execute("update ARTYKUL set CENA_ZAKUPU_BRUTTO = 90 where ID_ARTYKULU = {}", paint);
    const ref copy = trade.db.value<ref>("call HX_PowielDokHandl({}, {}, {}, {})", mainWarehouse, administrator, trade.invoice, TODAY());
    EXPECT_EQ(stored(copy), "110.7|90|106.83; 110.7|90|106.83; 110.7|90|106.83") << "a copy sells other goods";
    trade.db.call("HX_GrupowaZmianaCenyPozycji", "cena", 123, administrator, copy, MarkKind::allCommercialPositions, "Brutto");
    EXPECT_EQ(stored(copy), "123|90|116.83; 123|90|116.83; 123|90|116.83");
}

TEST(SamePrice, GoesByTheDayOfAnAdvanceThatHasNoDayOfSaleYet)
{
    Trade trade;
    trade.db.execute(std::string(promotion) + "1");
    for (const auto take : {&Trade::enteredOnInvoice, &Trade::markedOnInvoice}) {
        trade.db.execute(
            "create temp trigger UNPAID after insert on DOKUMENT_HANDLOWY begin"
            " update DOKUMENT_HANDLOWY set DATA_SPRZEDAZY = 0 where ID_DOKUMENTU_HANDLOWEGO = new.ID_DOKUMENTU_HANDLOWEGO; end");
        (trade.*take)();
        trade.db.execute("drop trigger UNPAID");
        EXPECT_EQ(shown(trade.db.query("select CENA_NETTO, ZNACZNIK_CENY from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}",
                                       trade.invoice)),
                  "70|p");
    }
}
