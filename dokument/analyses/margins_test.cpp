#include "dokument/analyses.hpp"
#include "platform/desk/desk.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>

namespace {
using namespace sample;

ForecastPosition cementFor(decimal quantity, decimal net)
{
    return {.warehouse = mainWarehouse, .article = cement, .quantity = quantity, .net = net, .gross = net * 1.23, .side = "R"};
}

TEST(Margins, OrderBelowTheLeastMarkupIsRefusedWithFiguresOnlyForThoseWhoMaySeeThem)
{
    Desk desk;
    desk.company.db.execute("update ARTYKUL set MIN_NARZUT = 8 where ID_ARTYKULU = {}", cement);
    bool accepted = false;
    const auto check = [&](decimal net) {
        ForecastPosition position = cementFor(10, net);
        position.ofOrder = 1;
        desk.open([&accepted, position] { accepted = PrognozaMarzyPozycjiFunc(position); });
    };
    check(126);
    EXPECT_TRUE(accepted);
    desk.run([] { USTAWPARAMKONF("s", "MinNarzutZam", "Tak"); });
    check(126);
    desk.answer("wynosi 8,00 % i jest większy niż prognozowany dla zatwierdzanej pozycji 5,00 %.");
    EXPECT_FALSE(accepted);
    check(129.6);
    EXPECT_TRUE(accepted);

    desk.loginAs(storeman);
    check(126);
    desk.answer("25 kg jest większy niż prognozowany dla zatwierdzanej pozycji. Proszę");
    EXPECT_FALSE(accepted);
    desk.open([] { PokazPrognozeMarzyPozycji(cementFor(1, 20)); });
    desk.answer("Brak uprawnień na oglądanie cen zakupu");
    EXPECT_EQ(desk.title(), "");
}

TEST(Margins, ForecastCountsWhatThePositionHoldsThenFreeGoodsThenThePurchasePrice)
{
    Desk desk;
    Clerk clerk(desk.company.db);
    desk.company.db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = 15 where ID_ARTYKULU = {}", cement);
    ForecastPosition position = cementFor(160, 4100);
    const ref issue = clerk.open(type::WZ);
    position.position = clerk.add(issue, {cement, 100});
    desk.open([&] { PokazPrognozeMarzyPozycji(position); });
    EXPECT_EQ(desk.rows("", {"Wartość n. zakupu", "Marża %", "Narzut %"}), "2 050,00 | 50,00 | 100,00\n");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("margin_forecast");
    desk.key(Key::Esc);
    clerk.cancel(issue);
}

TEST(Margins, DocumentShowsWhatItsPositionsTook)
{
    Desk desk;
    const ref issue = Clerk(desk.company.db).issue({{cement, 110}, {paint, 2}});
    desk.open([&] {
        DOKMAG.read(issue);
        SpecyfikacjaMarzy(Specified::warehouseDocument, issue, 0, "-POZDOKMAGV:NAZWA");
    });
    EXPECT_EQ(desk.rows("", {"Wartość netto", "Wartość n. zakupu", "Marża [%]", "Narzut [%]", "Zysk netto"}),
              "200,00 | 120,00 | 40,00 | 66,67 | 80,00\n2 200,00 | 1 340,00 | 39,09 | 64,18 | 860,00\n");
    EXPECT_EQ(desk.field("Marża [%]") + " " + desk.field("Netto"), "39,17 940,00");
    EXPECT_EQ(desk.flaws(), "");
    desk.picture("margin_document");
}

// The rows, then margin and both profits of the whole.
std::string marginsOf(Desk& desk, Specified kind, ref id)
{
    desk.open([=] {
        kind == Specified::invoice ? DOKH.read(id) : DOKMAG.read(id);
        SpecyfikacjaMarzy(kind, id, 0, "");
    });
    const std::string all = desk.rows("", {"Wartość netto", "Wartość n. zakupu", "Wartość brutto", "Wartość b. zakupu"})
                            + (desk.has("Netto") ? desk.field("Marża [%]") + " " + desk.field("Netto") + " " + desk.field("Brutto") : "");
    desk.key(Key::Esc);
    return all;
}

TEST(Margins, OfInvoicesAgreeWithTheirTotalsAndWithTheHistory)
{
    Desk desk;
    Server& db = desk.company.db;
    InvoiceClerk biller(db);
    const auto booked = [&](ref id) {
        return shown(
            db.query("select WARTOSC_NETTO, WARTOSC_BRUTTO, (select total(WARTOSC) from HISTORIA_MAGAZYNU where ID_DOK_HANDLOWEGO = {}),"
                     " (select total(ZYSK) from HISTORIA_MAGAZYNU where ID_DOK_HANDLOWEGO = {}) from DOKUMENT_HANDLOWY"
                     " where ID_DOKUMENTU_HANDLOWEGO = {}",
                     id, id, id));
    };
    const ref discounted = biller.invoice({{cement, 10, 20}, {transport, 1, 100}}, {.discount = -10});
    EXPECT_EQ(marginsOf(desk, Specified::invoice, discounted),
              "180,00 | 120,00 | 221,40 | 147,60\n90,00 | 0,00 | 110,70 | 0,00\n55,56 150,00 184,50");
    EXPECT_EQ(booked(discounted), "270|332.1|270|150");

    const ref byGross = biller.invoice({{screws, 1000, 0.25}}, {.mode = "Brutto"});
    EXPECT_EQ(marginsOf(desk, Specified::invoice, byGross), "203,25 | 100,00 | 250,00 | 123,00\n50,80 103,25 127,00");
    EXPECT_EQ(booked(byGross), "203.25|250|203.25|103.25");

    db.execute("update ARTYKUL set MARZOWY=1 where ID_ARTYKULU={}", paint);
    const ref onMargin = biller.open({.type = type::FM, .mode = "Brutto"});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CZB_MARZA = 60 where ID_POZ_DOK_MAG = {}",
               biller.add(onMargin, {paint, 2, 121.5}));
    biller.approve(onMargin);
    EXPECT_EQ(marginsOf(desk, Specified::invoice, onMargin), "220,00 | 0,00 | 243,00 | 120,00\n50,62 0,00 123,00");
    EXPECT_EQ(booked(onMargin), "220|243|220|100");

    const ref purchase = biller.invoice({{cement, 10, 7.33}, {transport, 1, 5}}, {.type = type::FZ, .currency = "EUR", .rate = 4});
    EXPECT_EQ(marginsOf(desk, Specified::invoice, purchase),
              "293,20 | 293,20 | 360,64 | 360,64\n20,00 | 20,00 | 24,60 | 24,60\n0,00 0,00 0,00");
}

TEST(Margins, ReturnedPackagingTakesItsCostBack)
{
    Desk desk;
    Clerk clerk(desk.company.db);
    const auto marginsWith = [&](text direction) {
        const ref issue = clerk.open(type::WZ);
        clerk.add(issue, {cement, 10});
        warehouse::addPosition(clerk.db, warehouse::openDocument(clerk.db, issue, administrator),
                               {.article = pallet, .quantity = 2, .direction = std::string(direction), .price = {40, 49.2}});
        clerk.approve(issue);
        return marginsOf(desk, Specified::warehouseDocument, issue);
    };
    const std::string goods = "200,00 | 120,00 | 246,00 | 147,60\n";
    EXPECT_EQ(marginsWith("R"), goods + "80,00 | 60,00 | 98,40 | 73,80\n35,71 100,00 123,00");
    EXPECT_EQ(marginsWith("P"), goods + "-80,00 | -60,00 | -98,40 | -73,80\n50,00 60,00 73,80");
}

TEST(Margins, OfACorrectedDocumentStayAsItWasIssued)
{
    Desk desk;
    Server& db = desk.company.db;
    const ref issue = Clerk(db).issue({{cement, 110}, {paint, 2}});
    const std::string issued = marginsOf(desk, Specified::warehouseDocument, issue);
    const ref returned = db.value<ref>("call HX_DodajKorekteDokMag({}, {}, {}, 0)", issue, TODAY(), administrator);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = iif(ID_ARTYKULU = {}, 50, 0) where ID_DOK_MAGAZYNOWEGO = {}", cement,
               returned);
    db.call("HX_ZatwierdzKorekteDokMag", returned, TODAY(), "", "", administrator);
    EXPECT_EQ(marginsOf(desk, Specified::warehouseDocument, issue), issued);
    const ref position = Clerk(db).positions(issue)[0], corrected = Clerk(db).positions(returned)[0];
    EXPECT_EQ(shown(db.query("select netto from dbo.HX_FuncPodajWartZakupuPozDokHandl({}, {})", corrected, position)), "-740");
}

TEST(Margins, AreWithheldWhereTheRightDoesNotReach)
{
    Desk desk;
    Server& db = desk.company.db;
    const ref issue = Clerk(db).issue({{paint, 2}}), transfer = Clerk(db).transfer({{paint, 1}});
    const ref deleting = Clerk(db).issue({{cement, 1}, {cable, 1}});
    Clerk(db).change(deleting);
    Clerk(db).setQuantity(Clerk(db).positions(deleting)[1], 0);
    EXPECT_EQ(marginsOf(desk, Specified::warehouseDocument, deleting), "20,00 | 12,00 | 24,60 | 14,76\n40,00 8,00 9,84");

    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, 'ArtykCenOZ', {})", guest, secondWarehouse);
    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, 'CenyDokMagOglCenSpr')", guest);
    desk.loginAs(guest);
    EXPECT_EQ(marginsOf(desk, Specified::warehouseDocument, issue), "200,00 |  | 246,00 | \n");
    desk.open([=] {
        DOKMAG.read(transfer);
        SpecyfikacjaMarzy(Specified::warehouseDocument, transfer, 0, "");
    });
    desk.answer("Brak uprawnień na oglądanie cen zakupu");
}

TEST(Margins, DefaultPriceFollowsThePurchaseBeingTyped)
{
    Desk desk;
    ParametryPrognozyNarzutu = {text("EUR"), 4.5, 20};
    const int thread = desk.open([] { DOMYSLNA_CENA_SPRZEDAZY("Netto", paint); });
    EXPECT_EQ(desk.field("Narzut") + " " + desk.field("Marża"), "11,11 10,00");
    ParametryPrognozyNarzutu = {text(""), 0, 80};
    desk.post(Event::Scanned, thread);
    EXPECT_EQ(desk.field("Narzut") + " " + desk.field("Marża"), "25,00 20,00");
    desk.picture("margin_default_price");
    ParametryPrognozyNarzutu.purchasePrice = -1;
    desk.post(Event::Scanned, thread);
    EXPECT_EQ(desk.windows(), 0);
}
}
