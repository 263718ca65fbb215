#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/positionoffer.hpp"
#include "dokument/orders.hpp"
#include "platform/desk/desk.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/testing/shown.hpp"
#include <gtest/gtest.h>
#include <set>

namespace {

TEST(InvoiceMap, FindsUncorrectedCarriersOfOneInvoice)
{
    DodajDMFaktury(1, 1, 10, 0, "T");
    DodajDMFaktury(1, 1, 11, 1, "U");
    DodajDMFaktury(2, 1, 12, 0, "U");
    EXPECT_EQ(PodajDMFaktury(1, 1, "X"), 10);
    EXPECT_EQ(PodajDMFaktury(1, 1, "U"), 0);
    EXPECT_EQ(PodajDMFaktury(1, 2, "T"), 0);
    CZYSCDMFAKTURY(1);
    EXPECT_EQ(PodajDMFaktury(1, 1, "T"), 0);
    EXPECT_EQ(PodajDMFaktury(2, 1, "U"), 12);
}

TEST(InvoiceMap, LoadsFromTheInvoicesPositions)
{
    Desk desk;
    constexpr ref invoice = 777777;
    ref goods = desk.company.issue({{sample::cement}}), services = desk.company.document(sample::type::SU, {{sample::transport}});
    desk.company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO={} where ID_DOK_MAGAZYNOWEGO in ({},{})", invoice,
                            goods, services);
    desk.run([&] { LADUJDMFAKTURY(invoice); });
    EXPECT_EQ(PodajDMFaktury(invoice, sample::mainWarehouse, "T"), goods);
    EXPECT_EQ(PodajDMFaktury(invoice, sample::mainWarehouse, "U"), services);
}

TEST(MarkedArticles, BecomePositionsAndWhatCannotIsNamed)
{
    Desk desk;
    Server& db = desk.company.db;
    ref issue = desk.company.open(sample::type::WZ);
    db.execute("update ARTYKUL set ID_JEDNOSTKI_SPRZ=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU={}) where ID_ARTYKULU={}",
               sample::screws, sample::screws);  // boxes
    desk.open([&] {
        for (ref article : {sample::paint, sample::soldOut, sample::transport, sample::cement, sample::screws})
            ZAZNACZSQL(MarkKind::articles, article);
        db.call("HX_ZaznaczIlosc", sample::administrator, MarkKind::articleQuantities, sample::cement, 7);
        db.call("HX_ZaznaczIlosc", sample::administrator, MarkKind::articleQuantities, sample::screws, 5);
        DodajZaznaczoneArtykulyNaDokument(DocumentFamily::warehouse, TODAY(), issue, sample::customer, "s");
    });
    EXPECT_TRUE(contains(desk.question(), "Transport")) << desk.question();
    desk.answer("Farba lateksowa biała 10 l: Na magazynie nie ma");
    EXPECT_EQ(
        shown(db.query("select ID_ARTYKULU, ILOSC, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}", issue)),
        "4|1|100; 1|7|20; 2|5|0.2");
    EXPECT_EQ(db.value<int>("select (select count(*) from BUFOR) + (select count(*) from ZAZNACZONE where UZYCIE=102)"), 0);
}

TEST(MarkedPositions, GiveAListOfArticlesUnlessItsFormIsCancelled)
{
    Desk desk;
    ref issue = desk.company.issue({{sample::cement}, {sample::paint}, {sample::cement}, {sample::cable}});
    auto makeList = [&] {
        desk.open([&] {
            ZAZNACZSQL(MarkKind::articles, sample::bricks);
            for (int i = 0; i < 3; ++i) ZAZNACZSQL(MarkKind::warehousePositions, desk.company.positions(issue)[i]);
            UTWORZLISTEARTYKULOWZPOZDOK(DocumentFamily::warehouse, issue, MarkKind::warehousePositions);
        });
        desk.answer("Czy utworzyć listę artykułów", "Tak");
    };
    auto elements = [&] { return shown(desk.company.db.query("select ID_ELEMENTU from TORVAN_ELEMENTY_LISTY_OBIEKTOW order by 1")); };
    makeList();
    desk.key(Key::Esc);
    EXPECT_EQ(elements(), "");
    makeList();
    desk.key(Key::F10);
    EXPECT_EQ(elements(), "1; 4");
}

TEST(DeliveryByCode, SerialNumberFindsItsOwnDelivery)
{
    Desk desk;
    ref delivery = desk.company.positions(desk.company.receipt({{sample::cement, 5}}))[0];
    desk.company.db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII='A''7' where ID_POZ_DOK_MAG={}", delivery);
    desk.open([] { EXPECT_FALSE(ODBIERZKODEGZSERII(DocumentFamily::warehouse, "Nr serii", "x' or '1'='1")); });
    desk.answer("Nie znaleziono dostawy o podanym kodzie (Nr serii)!");
    desk.run([&] {
        const Chosen found = ODBIERZKODEGZSERII(DocumentFamily::warehouse, "Nr serii", "A'7").value();
        EXPECT_EQ(std::tuple(found.article, found.delivery, found.instanceCode), std::tuple(sample::cement, delivery, ""));
        EXPECT_EQ(found.quantity.amount(), 1);
    });
}

TEST(DeliveryByCode, AnInstanceCodeIsOnePieceWhateverUnitIsUsual)
{
    Desk desk;
    Server& db = desk.company.db;
    const ref delivery = desk.company.positions(desk.company.receipt({{sample::screws, 100}}))[0];
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) values ('E7', {})", delivery);
    db.execute("update ARTYKUL set ID_JEDNOSTKI_SPRZ=(select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU={}) where ID_ARTYKULU={}",
               sample::screws, sample::screws);
    desk.run([] {
        const Chosen found = ODBIERZKODEGZSERII(DocumentFamily::warehouse, "Kod egzemplarzowy", "E7").value();
        EXPECT_EQ(portionOf(found, TradeSide::sale).storageUnits, 1);
        EXPECT_EQ(found.instanceCode, "E7");
    });
}

TEST(MarkedDocuments, AreExactlyOneChainOfCorrections)
{
    Desk desk;
    Server& db = desk.company.db;
    auto invoices = db.select<ref, ref>("select top 3 ID_DOK_MAGAZYNOWEGO, ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY "
                                        "where ID_DOKUMENTU_HANDLOWEGO>0 order by 1");
    auto [first, itsInvoice] = invoices.at(0);
    auto [correction, correctingInvoice] = invoices.at(1);
    ref notInvoiced = desk.company.issue({{sample::cement}}), alone = std::get<0>(invoices.at(2));
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOK_ORYGINALNEGO={} where ID_DOK_MAGAZYNOWEGO in ({},{})", first, correction,
               notInvoiced);
    auto marksAfter = [&](int32 kind, WarehouseOrCommercial mode, ref document) {
        std::vector<ref> ids;
        desk.run([&] {
            ZaznaczDokumentyOryginalu(kind, mode, document);
            ids = markedIds(kind);
        });
        return std::set(ids.begin(), ids.end());
    };
    EXPECT_EQ(marksAfter(MarkKind::warehouseDocuments, WarehouseOrCommercial::warehouse, first),
              (std::set{first, correction, notInvoiced}));
    EXPECT_EQ(marksAfter(MarkKind::warehouseDocuments, WarehouseOrCommercial::warehouse, alone), std::set{alone});
    EXPECT_EQ(marksAfter(MarkKind::commercialDocuments, WarehouseOrCommercial::commercial, correctingInvoice),
              (std::set{itsInvoice, correctingInvoice}));
}

TEST(PositionFields, AreStoredOnlyWhenAddingOrChanging)
{
    Desk desk;
    Server& db = desk.company.db;
    ref position = desk.company.positions(desk.company.issue({{sample::cement}}))[0];
    db.execute("insert into KLASYFIKATOR_POLE (KOD_KLAS_GRUPY, NUMER_POLA, NAZWA_POLA, CZY_AKTYWNE) "
               "values ('Pozycja_dokumentu_magazynowego', 9, 'Regał', 1)");
    struct {
        byte mode;
        text typed;
        int key;
        bool stored;
    } cases[] = {
        {2, "R'1", Key::F10, true},
        {2, "R2", Key::Esc, false},
        {6, "", Key::Esc, false},
        {0, "R3", Key::F10, false},
    };
    for (auto c : cases) {
        bool stored = !c.stored;
        desk.open([&] { stored = POLA_DODATKOWE_POZ_MAG(position, c.mode); });
        if (c.typed.empty()) EXPECT_EQ(desk.field("Regał"), "R'1");
        else desk.type("Regał", c.typed);
        desk.key(c.key);
        EXPECT_EQ(stored, c.stored);
        EXPECT_EQ(db.value<std::string>("select POLE9 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", position), "R'1");
    }
}

TEST(PriceRecalculation, FollowsTheSettingAndTheAnswer)
{
    Desk desk;
    constexpr int givenUp = -1;
    struct {
        text setting, button;
        int answer;
    } cases[] = {
        {"", "", 0},         {"Tylko zakupu", "", 1},   {"Zakupu i sprzedaży", "Nie", 1}, {"Zakupu i sprzedaży", "Tak", 2},
        {"Pytaj", "Tak", 2}, {"Pytaj", "Esc", givenUp},
    };
    for (auto c : cases) {
        int answer = 0;
        desk.open([&] {
            USTAWPARAMKONF("s", "PrzeliczajCeny", c.setting);
            answer = int(USTALPRZELICZANIECEN());
            if (GLOBALRESPONSE == cancelled) answer = givenUp;
        });
        if (c.button == "Esc") desk.answerWith("");
        else if (!c.button.empty()) desk.answer("według istniejącej marży?", c.button);
        EXPECT_EQ(answer, c.answer) << c.setting;
    }
}

// Gives up whatever the service has opened.
void leave(Desk& desk)
{
    if (desk.question().empty()) desk.closeBox();
    else desk.answer("");
}

TEST(SaleEntry, PresetsOnlyATypeOfItsKind)
{
    Desk desk;
    desk.run([] {
        USTAWPARAMKONF("u", "DomTypDokHanDod", "RZ");
        SPRZEDAZZAKUP("?");
    });
    for (auto [kind, preset] : {std::pair("s", "Rachunek"), {"z", "Faktura zakupu"}}) {
        desk.open([which = kind] { SPRZEDAZZAKUP(which); });
        EXPECT_NE(desk.field("Typ").find(preset), std::string::npos) << desk.field("Typ");
        leave(desk);
        EXPECT_EQ(desk.question(), "");
    }
}

TEST(OrderServices, TypesAreReadOnceACompany)
{
    Desk desk;
    desk.run(INITTYPOWZAMOWIEN);
    desk.company.db.execute("update TYP_DOKUMENTU_MAGAZYNOWEGO set SYGNATURA='ZX' where SYGNATURA='ZO'");
    desk.run(INITTYPOWZAMOWIEN);
    EXPECT_EQ(std::pair(TypyZamowien.ZO, TypyZamowien.ZD), std::pair(sample::type::ZO, sample::type::ZD));
    GLO::ID_FIRMY = 2;
    desk.run(INITTYPOWZAMOWIEN);
    EXPECT_EQ(TypyZamowien.ZD, 0);
}

TEST(OrderServices, RealizationContinuesOnlyWhenAskedForAndWithAnOrder)
{
    Desk desk;
    ref order = desk.company.order({{sample::cement}});
    struct {
        bool asked;
        ref order;
        bool opens;
    } cases[] = {{false, order, false}, {true, order, true}, {true, -1, true}, {true, 0, false}, {true, order + 1, false}};
    for (auto c : cases) {
        bool ended = false;
        desk.open([&] {
            ZAZNACZSQL(MarkKind::orders, order);
            KontynuujRealizacjeZamowienia({.order = c.order, .showsRest = c.asked});
            ended = true;
        });
        EXPECT_EQ(!ended, c.opens);
        if (c.opens) leave(desk);
        EXPECT_TRUE(ended);
    }
}

TEST(OrderServices, LeaveTheCallersArticleAsItWas)
{
    Desk desk;
    desk.open([] {
        ART.read(sample::paint);
        PokazHistorieZamowienArtykulu(0, 0);
        PokazHistorieZamowienArtykulu(sample::cement, 0);
        EXPECT_EQ(ART.ID_ARTYKULU, sample::paint);
    });
    desk.answer("Proszę wskazać pozycję dokumentu!");
    leave(desk);
}

TEST(QuickSale, StoresAtOnceUnlessTheQuantityMustBeAsked)
{
    Desk desk;
    const auto unknown = Quantity::inUsualUnits(0), three = Quantity::inUsualUnits(3);
    using enum ArticleSource;
    const struct {
        text setting;
        ArticleSource source;
        Chosen chosen;
        bool atOnce;
        decimal quantity;
    } cases[] = {
        {"Nie", list, {.quantity = unknown}, false, 0},  {"Nie", list, {.quantity = three}, false, 3},
        {"Tak", list, {.quantity = unknown}, true, 1},   {"Tak", list, {.quantity = three}, true, 3},
        {"Nie", buffer, {.quantity = unknown}, true, 1}, {"Nie", buffer, {.quantity = unknown, .measured = true}, false, 0},
    };
    for (const auto& c : cases)
        desk.run([&] {
            USTAWPARAMKONF("u", "SzybkaSprzedazM", c.setting);
            Chosen chosen = c.chosen;
            EXPECT_EQ(storedAtOnce(DocumentFamily::warehouse, c.source, chosen), c.atOnce);
            EXPECT_EQ(chosen.quantity.amount(), c.quantity);
        });
}

TEST(Shipping, DefaultAddressIsGivenOnce)
{
    Desk desk;
    ref issue = desk.company.open(sample::type::WZ, {.contractor = sample::regularCustomer});
    desk.run([&] {
        for (ref contractor : {sample::retail, sample::regularCustomer, sample::regularCustomer})
            DodajDomyslnaDostaweDokumentu(issue, DocumentFamily::warehouse, contractor);
    });
    EXPECT_EQ(shown(desk.company.db.query("select m.ID_KONTRAHENTA from DOSTAWA d left join MIEJSCE_DOSTAWY m "
                                          "on m.ID_MIEJSCA_DOSTAWY=d.ID_MIEJSCA_DOSTAWY where d.ID_DOK_MAGAZYNOWEGO={}",
                                          issue)),
              "4");
}

TEST(Shipping, ExciseDocumentIsMadeOnceAndOnlyForExciseGoods)
{
    Desk desk;
    desk.company.db.execute("update ARTYKUL set AKCYZA=1 where ID_ARTYKULU={}", sample::paint);
    desk.company.db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY=1 where ID_KONTRAHENTA={}", sample::customer);
    ref plain = desk.company.issue({{sample::cement}}), first = desk.company.issue({{sample::paint}});
    ref second = desk.company.issue({{sample::paint}});
    for (auto [document, number] : {std::pair(plain, ""), {first, "1/2024"}, {second, "2/2024"}, {first, "1/2024"}}) {
        desk.open([id = document] {
            DOKMAG.read(id);
            GENERUJDOKDOSTAWYAKCYZOWEJ(id, DocumentFamily::warehouse, 0, 1);
        });
        if (*number) {
            desk.answer(std::string("akcyzowej numer ") + number);
            desk.answer("Czy wydrukować", "Nie");
        }
        EXPECT_EQ(desk.question(), "");
    }
}

}
