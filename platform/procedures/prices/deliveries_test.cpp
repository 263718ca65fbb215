#include "platform/procedures/articles/exchange.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/warehouse/corrections.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"
#include <fmt/format.h>
#include <map>
#include <random>

using namespace sample;

namespace {
struct DeliveryPrices : CheckedCompany {
    using CheckedCompany::updatePosition;
    DeliveryPrices() { setOn(cement, "AKT_CEN_PRZY_DOSTAWIE = 1"); }

    void setOn(ref article, const std::string& changes)
    {
        db.execute("update ARTYKUL set " + changes + " where ID_ARTYKULU = {}", article);
    }
    // "purchase; sale" of cement, which is bought at 14 and sold at 20.
    std::string prices(ref article = cement)
    {
        return show("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU = {}", article) + "; "
               + show("select CENA_NETTO from CENA_ARTYKULU where ID_CENY = 1 and ID_ARTYKULU = {}", article);
    }
    void save(ref document, int update = warehouse::allPrices) { warehouse::approve(db, document, {.prices = update}); }
    ref buy(decimal price, date day = TODAY(), int update = warehouse::allPrices, ref article = cement)
    {
        const ref id = open(type::PZ, {.day = day});
        add(id, {article, 5, price});
        save(id, update);
        return id;
    }
    void edit(ref document, const std::string& ofPosition, int update = warehouse::allPrices)
    {
        change(document);
        updatePosition(positions(document)[0], ofPosition);
        save(document, update);
    }
    // Its row is deleted and entered again.
    void enterAnew(ref document, decimal price, int update)
    {
        change(document);
        setQuantity(positions(document)[0], 0);
        add(document, {cement, 5, price});
        save(document, update);
    }
    void correct(ref document, decimal price)
    {
        const ref id = corrections::add(db, document, TODAY(), administrator, 0);
        updatePosition(positions(id)[0], priced(price));
        corrections::approve(db, warehouse::readDocument(db, id));
    }
    void typePurchase(decimal price)
    {
        setOn(cement, sqlText("CENA_ZAKUPU_NETTO = {}, CENA_ZAKUPU_BRUTTO = {}", price, money(price * 1.23)));
    }
    void typeSale(decimal price)
    {
        db.execute("update CENA_ARTYKULU set " + priced(price) + " where ID_CENY = 1 and ID_ARTYKULU = {}", cement);
    }
    // The first sale price, as another installation has it.
    void takeFromFile(decimal price)
    {
        WU_ArtykulZPlikuWymiany file{.company = company, .warehouse = mainWarehouse, .updatePrices = true, .STAWKA_VAT = 23};
        file.NR_KATAL = db.value<std::string>("select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", cement);
        file.CENA_A = price;
        file.CENA_AX = money(price * 1.23);
        db.query(call(file));
    }
    static std::string priced(decimal price) { return sqlText("CENA_NETTO = {}, CENA_BRUTTO = {}", price, money(price * 1.23)); }
};

// Whatever is done to purchases, in whatever order. Where the answers differ, some leave the sale prices as they are.
class Purchases {
public:
    Purchases(DeliveryPrices& firm, unsigned seed, bool answersDiffer) : firm(firm), dice(seed), answersDiffer(answersDiffer) {}
    void step()
    {
        if (known.size() < 3 || roll(4) == 0) {
            const decimal price = anyPrice();
            const date day = anyDay();
            known[firm.buy(price, day, answer())] = {day, price};
            return;
        }
        const auto chosen = std::next(known.begin(), int(roll(known.size())));
        auto& [id, bought] = *chosen;
        switch (roll(6)) {
        case 0: return firm.edit(id, "ILOSC = ILOSC + 1", answer());
        case 1: return firm.edit(id, DeliveryPrices::priced(bought.price = anyPrice()), answer());
        case 2:
            firm.change(id);
            firm.db.execute("update DOKUMENT_MAGAZYNOWY set DATA = {} where ID_DOK_MAGAZYNOWEGO = {}", bought.day = anyDay(), id);
            return firm.save(id, answer());
        case 3:
            firm.change(id);
            firm.updatePosition(firm.positions(id)[0], DeliveryPrices::priced(anyPrice()));
            return firm.cancel(id);
        case 4: return correct(id, bought);
        default: firm.remove(id); known.erase(chosen);
        }
    }
    void check(const std::string& when) const
    {
        decimal price = 14;
        std::pair<date, ref> latest;
        for (const auto& [id, bought] : known)
            if (bought.price > 0 && std::pair(bought.day, id) > latest) latest = {bought.day, id}, price = bought.price;
        const auto sale = [](decimal purchase) { return money(purchase * 20 / 14); };
        const std::string now = firm.prices(), own = textOf(price) + "; ";
        if (answersDiffer) {
            EXPECT_EQ(now.substr(0, own.size()), own) << when;
            EXPECT_LE(numberOf(now.substr(own.size())), sale(highest)) << when;
        } else {
            EXPECT_EQ(now, own + textOf(sale(price))) << when;
        }
    }
private:
    struct Bought {
        date day;
        decimal price;
    };
    std::size_t roll(std::size_t sides) { return dice() % sides; }
    int answer() { return answersDiffer && roll(2) ? warehouse::purchasePrices : warehouse::allPrices; }
    decimal anyPrice()
    {
        const decimal price = decimal(2 + roll(5000)) / 100;
        highest = std::max(highest, price);
        return price;
    }
    date anyDay() { return TODAY() - int(roll(9)); }
    // A correction that is deleted again leaves the price as it was, also one by which all goods went back.
    void correct(ref id, Bought& bought)
    {
        const ref correction = corrections::add(firm.db, id, TODAY(), administrator, 0);
        const Bought before = bought;
        bought.price = roll(2) ? 0 : anyPrice();
        firm.updatePosition(firm.positions(correction)[0], bought.price > 0 ? DeliveryPrices::priced(bought.price) : "ILOSC = 0");
        corrections::approve(firm.db, warehouse::readDocument(firm.db, correction));
        check("after a correction");
        bought = before;
        corrections::remove(firm.db, warehouse::readDocument(firm.db, correction));
    }
    DeliveryPrices& firm;
    std::mt19937 dice;
    const bool answersDiffer;
    decimal highest = 14;
    std::map<ref, Bought> known;
};
}

TEST_F(DeliveryPrices, AreThoseOfTheLatestWhateverIsDoneToPurchasesInWhateverOrder)
{
    for (unsigned seed : {1, 2, 3, 4, 5, 6}) {
        Purchases purchases(*this, seed, seed > 3);
        for (int step = 0; step < 60 && !HasFailure(); ++step) {
            purchases.step();
            purchases.check(fmt::format("seed {}, step {}", seed, step));
        }
        for (ref left : readIds(db,
                                "select ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = {}"
                                " and AKT_CEN_PRZY_DOSTAWIE = 1",
                                cement))
            remove(left);
        EXPECT_EQ(prices(), "14; 20") << "the prices from before all deliveries";
    }
}

TEST_F(DeliveryPrices, MoveOnlyAsFarAsTheMarkupOfThenAndTodaysAskFor)
{
    constexpr int no = warehouse::purchasePrices, yes = warehouse::allPrices;
    using Purchases = std::vector<std::pair<decimal, int>>;
    const Purchases year = [&] {
        Purchases all;
        for (int special = 0; special < 12; ++special) all.insert(all.end(), {{28, yes}, {29, yes}, {28, yes}, {10, no}});
        return all;
    }();
    for (const auto& [purchase, sale, bought, expected] : std::vector<std::tuple<decimal, decimal, Purchases, std::string>>{
             {14, 20, {{10, no}, {12, yes}}, "12; 20"},
             {14, 20, {{10, no}, {14, yes}}, "14; 20"},
             {28, 40, {{10, no}, {30.8, yes}}, "30.8; 44"},
             {10, 18, {{12, yes}}, "12; 21.6"},
             {14, 20, {{10, no}, {9, yes}, {14, yes}}, "14; 20"},
             {14, 20, {{20, no}, {21, yes}}, "21; 21"},
             {28, 40, year, "10; 40"},
         }) {
        typePurchase(purchase);
        typeSale(sale);
        std::vector<ref> made;
        for (auto [price, update] : bought) made.push_back(buy(price, TODAY(), update));
        EXPECT_EQ(prices(), expected) << purchase << "; " << sale;
        for (ref document : made) remove(document);
        EXPECT_EQ(prices(), textOf(purchase) + "; " + textOf(sale)) << "without them";
    }
}

// Whoever sets a price sets its margin too, by whatever way.
TEST_F(DeliveryPrices, ForgetTheMarkupOfAPriceThatWasReplaced)
{
    const text toRetail = "call HX_KopiujCenyArtykulow({}, {}, {}, {})";
    mark(MarkKind::articles, cement);
    for (const auto& [way, set] : std::map<std::string, std::function<void()>>{
             {"group change", [&] { db.call("HX_GrupowaZmianaCenyArtykulow", "cena", 30, administrator, retailPrice, cement, "Netto"); }},
             {"gross", [&] { db.call("HX_GrupowaZmianaCenyArtykulow", "cena", 36.9, administrator, retailPrice, cement, "Brutto"); }},
             {"copied column",
              [&] {
                  db.execute("update CENA_ARTYKULU set CENA_NETTO = 30, CENA_BRUTTO = 36.9 where ID_CENY = {} and ID_ARTYKULU = {}",
                             wholesalePrice, cement);
                  db.query(toRetail, mainWarehouse, wholesalePrice, retailPrice, administrator);
              }},
             {"exchange file", [&] { takeFromFile(30); }},
         }) {
        typePurchase(14);
        typeSale(20);
        buy(10, TODAY(), warehouse::purchasePrices);
        set();
        buy(12);
        EXPECT_EQ(prices(), "12; 36") << way;
    }
}

TEST_F(DeliveryPrices, KeepTheirMarkupWhenAFileBringsThemAsTheyAre)
{
    buy(10, TODAY(), warehouse::purchasePrices);
    takeFromFile(20);
    buy(14);
    EXPECT_EQ(prices(), "14; 20");
}

TEST_F(DeliveryPrices, StayWhenARowIsDeletedAndEnteredAgainAtItsPrice)
{
    const ref first = buy(15.4);
    typeSale(22.5);
    enterAnew(first, 15.4, warehouse::allPrices);
    EXPECT_EQ(prices(), "15.4; 22.5");
    remove(first);
    typeSale(20);

    const ref second = buy(28);
    enterAnew(second, 28, warehouse::purchasePrices);
    EXPECT_EQ(prices(), "28; 40");
    remove(second);
    EXPECT_EQ(prices(), "14; 20");

    enterAnew(buy(140, TODAY(), warehouse::purchasePrices), 14, warehouse::allPrices);
    EXPECT_EQ(prices(), "14; 20");
}

TEST_F(DeliveryPrices, LeaveOrGiveBackThePurchasePriceThatWasTyped)
{
    const auto boughtAndTyped = [&] {
        const ref bought = buy(28);
        typePurchase(30);
        return bought;
    };
    const ref corrected = boughtAndTyped();
    correct(corrected, 25);
    EXPECT_EQ(prices(), "30; 40") << "nobody is asked";

    const ref mended = boughtAndTyped();
    typePurchase(33);
    edit(mended, priced(21));
    EXPECT_EQ(prices().substr(0, 3), "21;");
    remove(mended);
    EXPECT_EQ(prices().substr(0, 3), "33;");

    const ref older = buy(26), deleted = boughtAndTyped();
    for (const std::string table : {"CENA_DOSTAWY", "CENA_SPRZED_DOSTAWY"}) db.run("delete from " + table);
    ::prices::noteDeliveries(db);  // as the file's update does
    remove(deleted);
    EXPECT_EQ(prices().substr(0, 3), "30;");
    correct(older, 25);
    EXPECT_EQ(prices().substr(0, 3), "30;");
}

TEST_F(DeliveryPrices, KeepWhatAPersonHasTypedUntilTheNextDelivery)
{
    const ref first = buy(28);
    EXPECT_EQ(prices(), "28; 40");
    typePurchase(30);
    typeSale(45);
    edit(first, "ILOSC = 7");
    EXPECT_EQ(prices(), "30; 45");
    const ref slip = buy(300);
    EXPECT_EQ(prices(), "300; 450");
    remove(slip);
    EXPECT_EQ(prices(), "30; 45");
    buy(60, TODAY(), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "60; 45");
    remove(first);
    EXPECT_EQ(prices(), "60; 45");
}

TEST_F(DeliveryPrices, GoBackToWhatWasTypedAlsoWhenTheDeliveryOfThenIsGone)
{
    buy(25, TODAY() - 5);
    const ref former = buy(28), later = [&] {
        typePurchase(30);
        return buy(50);
    }();
    remove(former);
    remove(later);
    EXPECT_EQ(prices().substr(0, 3), "30;");
}

TEST_F(DeliveryPrices, KeepTodaysMarginWhenAPurchaseIsMendedOrInvoiced)
{
    const auto invoice = [&](ref receipt, decimal discount) {
        InvoiceClerk biller(db);
        const ref id = biller.open({.type = type::FZ});
        db.execute("update DOKUMENT_HANDLOWY set NUMER = 'FZ ' || ID_DOKUMENTU_HANDLOWEGO where ID_DOKUMENTU_HANDLOWEGO = {}", id);
        db.call("QZ_DolaczWZdoDokumentuHandlowego", id, receipt, administrator);
        if (discount != 0) invoices::giveDiscount(db, company, sqlText("p.ID_DOK_HANDLOWEGO = {}", id), discount);
        invoices::approve(db, id, {.prices = warehouse::allPrices});
    };
    typeSale(45);
    const ref bought = buy(28, TODAY(), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "28; 45");
    invoice(bought, -2);
    EXPECT_EQ(prices(), "27.44; 45");

    const ref dearer = buy(28, TODAY(), warehouse::purchasePrices);
    typeSale(56);
    edit(dearer, priced(21));
    EXPECT_EQ(prices(), "21; 42");
    edit(dearer, priced(20), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "20; 42");
    invoice(dearer, 0);
    EXPECT_EQ(prices(), "20; 42") << "it brings the same price";
    remove(buy(30));
    EXPECT_EQ(prices(), "20; 42");

    typePurchase(10);
    typeSale(15);
    const ref both[] = {buy(10), buy(10)};
    for (ref receipt : both) invoice(receipt, 20);
    EXPECT_EQ(prices(), "12; 18") << "the goods came first, and their dearer invoices later";
}

TEST_F(DeliveryPrices, FollowACorrectionOnlyWhereDeliveriesHaveMovedThem)
{
    typeSale(45);
    correct(buy(14), 12);
    EXPECT_EQ(prices(), "12; 45") << "nobody is asked about a typed one";
    buy(24);
    correct(buy(24), 12);
    EXPECT_EQ(prices(), "12; 45");
    typeSale(10);
    correct(buy(24), 12);
    EXPECT_EQ(prices(), "12; 10") << "at a loss too";
}

TEST_F(DeliveryPrices, ComeBackWithGoodsWhoseReturnIsDeleted)
{
    const auto giveBackAndKeep = [&](ref document) {
        const ref returned = corrections::add(db, document, TODAY(), administrator, 0);
        for (ref position : positions(returned)) updatePosition(position, "ILOSC = 0");
        corrections::approve(db, warehouse::readDocument(db, returned));
        const std::string without = prices();
        corrections::remove(db, warehouse::readDocument(db, returned));
        return without + " and " + prices();
    };
    const ref twoRows = open(type::PZ);
    for (decimal price : {28, 21}) add(twoRows, {cement, 5, price});
    save(twoRows);
    EXPECT_EQ(giveBackAndKeep(twoRows), "14; 20 and 21; 30");
    const ref slip = buy(42);
    edit(slip, priced(35), warehouse::purchasePrices);
    EXPECT_EQ(giveBackAndKeep(slip), "21; 30 and 35; 60");
    typeSale(34);
    edit(slip, priced(28));
    EXPECT_EQ(giveBackAndKeep(slip), "21; 34 and 28; 34");
}

// Somebody has answered that the sale prices are to stay at 40.
TEST_F(DeliveryPrices, GoBackWithAPurchaseThatWasMendedWithoutThem)
{
    const ref slip = buy(28);
    edit(slip, priced(30), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "30; 40");
    remove(slip);
    EXPECT_EQ(prices(), "14; 20");
    const ref first = buy(28), second = buy(14, TODAY(), warehouse::purchasePrices);
    remove(first);
    EXPECT_EQ(prices(), "14; 40");
    remove(second);
    EXPECT_EQ(prices(), "14; 20");

    buy(14, TODAY() - 1);
    const ref another = buy(28);
    edit(another, priced(14), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "14; 40");
    remove(another);
    EXPECT_EQ(prices(), "14; 20") << "as at the delivery before it";

    const ref cheap = buy(28, TODAY(), warehouse::purchasePrices), dear = buy(42);
    EXPECT_EQ(prices(), "42; 30");
    remove(cheap);
    remove(dear);
    EXPECT_EQ(prices(), "14; 20") << "as the only one that moved them has found them";
}

TEST_F(DeliveryPrices, StayWhenAMistypedPurchaseThatHadLeftThemAloneIsMended)
{
    const ref slip = buy(42, TODAY(), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "42; 20");
    edit(slip, priced(28));
    EXPECT_EQ(prices(), "28; 20") << "at a loss there is no margin to keep";
    buy(35, TODAY(), warehouse::purchasePrices);
    remove(buy(56, TODAY(), warehouse::purchasePrices));
    EXPECT_EQ(prices(), "35; 20") << "it never moved them";
}

// 140 was a slip, whose sale price somebody has mended first.
TEST_F(DeliveryPrices, FollowAgainAfterAMistypedPurchaseThatLeftThemAtALoss)
{
    const ref slip = buy(140);
    typeSale(20);
    edit(slip, priced(14), warehouse::purchasePrices);
    EXPECT_EQ(prices(), "14; 20");
    buy(28);
    EXPECT_EQ(prices(), "28; 40");
}

// What a supplier was paid comes before what the firm itself says that goods are worth.
TEST_F(DeliveryPrices, ComeFromInternalReceiptsOnlyForGoodsThatWereNeverBought)
{
    const auto make = [&](decimal price) {
        const ref id = open(type::PW);
        add(id, {soldOut, 5, price});
        save(id);
        return id;
    };
    setOn(soldOut, "AKT_CEN_PRZY_DOSTAWIE = 1");
    make(100);
    EXPECT_EQ(prices(soldOut), "100; 162.5");
    const ref bought = buy(160, TODAY() - 1, warehouse::allPrices, soldOut);
    EXPECT_EQ(prices(soldOut), "160; 260");
    correct(make(7), 8);
    EXPECT_EQ(prices(soldOut), "160; 260");
    remove(bought);
    EXPECT_EQ(prices(soldOut), "8; 13");
}

TEST_F(DeliveryPrices, TakeTheVatOfTheDeliveryToo)
{
    edit(buy(28), "KOD_VAT = '8', CENA_BRUTTO = 30.24");
    EXPECT_EQ(show("select CENA_ZAKUPU_BRUTTO from ARTYKUL where ID_ARTYKULU = {}", cement), "30.24");
    EXPECT_EQ(prices(), "28; 40");
}

// Goods that came by a transfer whose prices nobody wants leave the purchase before them in force.
TEST_F(DeliveryPrices, FollowTransfersOnlyWhereTheCompanyWantsThem)
{
    for (auto [setting, expected] : {std::pair("Nie", "29"), {"Tylko zakupu", "12"}}) {
        db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
                   " values ('s', 1, 0, 'AktualizujCenyMM', {})",
                   setting);
        const ref sent = transfer({{cement}}, {.target = thirdWarehouse, .deferred = true});
        const ref there = db.value<ref>("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {}", thirdWarehouse);
        const ref bought = open(type::PZ, {.day = TODAY() - 1, .warehouse = thirdWarehouse});
        add(bought, {there, 5, 28});
        save(bought);
        db.call("HX_ZatwierdzOdlozonyMP", company, std::stoi(header(sent, "ID_MM")), administrator, 0, 0, 1);
        edit(bought, priced(29));
        EXPECT_EQ(show("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU = {}", there), expected) << setting;
    }
}

TEST_F(DeliveryPrices, TakeNoneFromGoodsForAGroszAndNoMarkupFromThem)
{
    buy(28);
    buy(0.01);
    const ref fromAbroad = open(type::PZ);
    updatePosition(add(fromAbroad, {cement, 5, 0.04}), "CENA_NETTO_WAL = 0.01, CENA_BRUTTO_WAL = 0.01");
    save(fromAbroad);
    EXPECT_EQ(prices(), "28; 40");
    buy(7);
    EXPECT_EQ(prices(), "7; 10");
}

TEST_F(DeliveryPrices, FollowTheMarkupThatWasSetHoweverSmallThePriceWasMeanwhile)
{
    db.call("HX_GrupowaZmianaCenyArtykulow", "narzut", 33.33, administrator, 1, cement, "Netto");
    EXPECT_EQ(prices(), "14; 18.67");
    for (decimal price : {0.02, 0.03, 1000.0}) buy(price);
    EXPECT_EQ(prices(), "1000; 1333.3");
}

TEST_F(DeliveryPrices, ComeWithADeferredReceiptWhenItsGoodsDo)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI (ZAKRES, ID_FIRMY, ID_UZYTKOWNIKA, KLUCZ, WARTOSC)"
               " values ('s', 1, 0, 'PrzeliczajCeny', 'Zakupu i sprzedaży')");
    for (auto [update, expected] : {std::pair(0, "28; 20"), {+warehouse::allPrices, "28; 40"}}) {
        const ref id = receipt({{cement, 5, 28}}, {.deferred = true});
        EXPECT_EQ(prices(), "14; 20");
        db.call("HX_ZatwierdzOdlozonyMP", company, id, administrator, 0, 0, 1, update);
        EXPECT_EQ(prices(), expected);
        remove(id);
        EXPECT_EQ(prices(), "14; 20");
    }
}

TEST_F(DeliveryPrices, TypedForTheListOnAReceiptCountOnceItIsSaved)
{
    const auto begin = [&] {
        const ref id = open(type::PZ), position = add(id, {cement, 1});
        updatePosition(position, "CN_SPRZ_PZ = 43, CB_SPRZ_PZ = 52.89");
        return std::pair(id, db.value<int>("call HX_ZmienCeneDomPZ({})", position));
    };
    const std::string ofCement = sqlText(" where ID_CENY = 1 and ID_ARTYKULU = {}", cement);
    cancel(begin().first);
    EXPECT_EQ(prices(), "14; 20");
    save(begin().first);
    EXPECT_EQ(prices(), "14; 43");
    db.run("update CENA_ARTYKULU set SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4.3, CENA_NETTO = 5, CENA_BRUTTO = 6.15" + ofCement);
    EXPECT_EQ(show("select * from dbo.HX_Func_PobierzCeneDomSprz({}, 1)", cement), "21.5|26.45");
    save(begin().first);
    EXPECT_EQ(prices(), "14; 10");
    db.run("update CENA_ARTYKULU set AKT_CEN_PRZY_DOSTAWIE = 0, CENA_NETTO = 5" + ofCement);
    const auto [id, kept] = begin();
    EXPECT_EQ(kept, 1);
    save(id);
    EXPECT_EQ(prices(), "14; 5");
}
