#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Costs : CheckedCompany {
    const ref goods = article("Kołek");

    std::string history(ref document)
    {
        return show("select KOREKTA, ILOSC, CENA, WARTOSC, WARTOSC_ZAKUPU, ZYSK from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {}"
                    " order by ID_HISTORII",
                    document);
    }
    decimal cost(ref document)
    {
        return db.value<decimal>("select WARTOSC_ZAKUPU_NETTO from WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}",
                                 document);
    }
    std::string stockOf(ref id)
    {
        return show("select total(STAN_NA_DZIEN), round(total(WARTOSC_NA_DZIEN), 2) from HISTORIA_MAGAZYNU_NA_DZIEN where ID_ARTYKULU = {}",
                    id);
    }
    ref correct(ref document, const std::string& changes)
    {
        const ref correction = idFrom("HX_DodajKorekteDokMag", document, TODAY(), administrator, 0);
        updatePosition(positions(correction)[0], changes);
        db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", administrator);
        return correction;
    }
};
}

TEST_F(Costs, ATransferCarriesItsValueToTheLastIssue)
{
    receipt({{goods, 1000, 0.10}});
    receipt({{goods, 1000, 0.11}});
    const ref sent = transfer({{goods, 2000}}), arrived = std::stoi(header(sent, "ID_MM"));
    EXPECT_EQ(history(sent), "0|2000|0.11|210|210|0");
    EXPECT_EQ(header(sent, "WARTOSC_NETTO") + " " + header(arrived, "WARTOSC_NETTO"), "210 210");
    const ref twin = std::stoi(lines(arrived, "ID_ARTYKULU"));
    decimal all = 0;
    for (decimal quantity : {667, 667, 666}) all += cost(issue({{twin, quantity}}, {.warehouse = secondWarehouse}));
    EXPECT_NEAR(all, 210, 1e-9);
    EXPECT_EQ(stockOf(twin) + " " + stockOf(goods), "0|0 0|0");
}

TEST_F(Costs, GoodsBoughtByGrossPricesAreWorthWhatWasPaidForThem)
{
    const ref bought = open(type::PZ);
    add(bought, {goods, 1000, 0.82});
    db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO = 'Brutto' where ID_DOK_MAGAZYNOWEGO = {}", bought);
    updatePosition(positions(bought)[0], "CENA_BRUTTO = 1.11, CENA_NETTO = 0.9, RABAT = -10");  // 1.00 each
    approve(bought);
    EXPECT_EQ(header(bought, "WARTOSC_NETTO, WARTOSC_BRUTTO"), "813.01|1000");
    EXPECT_EQ(stockOf(goods), "1000|813.01");
    EXPECT_EQ(cost(issue({{goods, 300, 2}})) + cost(issue({{goods, 700, 2}})), 813.01);

    change(bought);
    db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO = 'Netto' where ID_DOK_MAGAZYNOWEGO = {}", bought);
    approve(bought);
    EXPECT_EQ(header(bought, "WARTOSC_NETTO") + " " + stockOf(goods), "810 0|0");

    const ref other = receipt({{goods, 1000, 0.81}});
    change(other);
    db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO = 'Brutto' where ID_DOK_MAGAZYNOWEGO = {}", other);
    approve(other);
    EXPECT_EQ(stockOf(goods), "1000|813.01");
}

TEST_F(Costs, AnOlderReceiptIsRevaluedOnlyWhereItIsChanged)
{
    const ref bought = open(type::PZ);
    db.execute("update DOKUMENT_MAGAZYNOWY set BRUTTO_NETTO = 'Brutto' where ID_DOK_MAGAZYNOWEGO = {}", bought);
    const ref other = article("Nit");
    for (ref each : {goods, other}) updatePosition(add(bought, {each, 1000, 0.81}), "CENA_BRUTTO = 1");
    approve(bought);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_DOKLADNA = 0 where ID_DOK_MAGAZYNOWEGO = {}", bought);
    db.execute("update HISTORIA_MAGAZYNU set WARTOSC = 810, WARTOSC_ZAKUPU = 810 where ID_DOKUMENTU = {}", bought);
    const std::string before = history(bought);
    change(bought);
    cancel(bought);
    EXPECT_EQ(history(bought), before);
    const ref correction = correct(bought, "ILOSC = 999");
    EXPECT_EQ(history(correction), "1|-1|0.81|2.2|2.2|0");  // now all 999 for 812.20
    EXPECT_EQ(stockOf(goods) + " " + stockOf(other), "999|812.2 1000|810");
    db.call("HX_UsunKorekteDokMag", correction, administrator);
    EXPECT_EQ(history(bought), before);
    remove(bought);
}

TEST_F(Costs, AnIssueKeepsItsCostWhenItsDeliveryGetsDearer)
{
    const ref bought = receipt({{goods, 30, 10}}), sold = issue({{goods, 10, 15}});
    change(bought);
    updatePosition(positions(bought)[0], "CENA_NETTO = 12");
    approve(bought);
    EXPECT_EQ(stockOf(goods), "20|240");

    change(sold);
    setQuantity(positions(sold)[0], 17);
    cancel(sold);
    EXPECT_EQ(history(sold), "0|10|15|150|100|50");
    change(sold);
    setQuantity(positions(sold)[0], 15);
    approve(sold);
    EXPECT_EQ(cost(sold), 160);
    EXPECT_EQ(stockOf(goods), "15|180");
    remove(sold);
    EXPECT_EQ(history(bought), "0|30|12|360|360|0");
}

TEST_F(Costs, ThePriceCorrectionOfSoldGoodsCountsWithTheIssues)
{
    const ref bought = receipt({{goods, 30, 10}}), sold = issue({{goods, 10, 15}}), dearer = correct(bought, "CENA_NETTO = 12");
    EXPECT_EQ(history(dearer), "3|30|2|60|60|0; 2|10|2|0|20|-20");
    EXPECT_EQ(history(correct(sold, "CENA_NETTO = 14")), "2|10|-1|-10|0|-10");
    const ref returned = correct(sold, "ILOSC = 6");
    EXPECT_EQ(stockOf(goods), "24|288");
    db.call("HX_UsunKorekteDokMag", returned, administrator);
    EXPECT_EQ(stockOf(goods), "20|240");
    db.call("HX_UsunKorekteDokMag", dearer, administrator);
    EXPECT_EQ(stockOf(goods), "20|200");
}

TEST_F(Costs, AReturnAfterAPriceCorrectionLeavesTheHistoryBeforeIt)
{
    const ref bought = receipt({{goods, 10, 10}}), sold = issue({{goods, 10, 15}}), cheaper = correct(bought, "CENA_NETTO = 9");
    const std::string booked = history(cheaper);
    EXPECT_EQ(booked, "3|10|-1|-10|-10|0; 2|10|-1|0|-10|10");
    const ref returned = correct(sold, "ILOSC = 6");
    EXPECT_EQ(history(cheaper) + " " + stockOf(goods), booked + " 4|36");
    EXPECT_EQ(history(returned), "1|-4|15|-60|-40|-20; 2|4|1|0|4|-4");
    EXPECT_EQ(cost(returned), -40);
    const ref rest = correct(sold, "ILOSC = 0");
    EXPECT_EQ(history(cheaper) + " " + stockOf(goods), booked + " 10|90");
    db.call("HX_UsunKorekteDokMag", rest, administrator);
    EXPECT_EQ(history(cheaper) + " " + stockOf(goods), booked + " 4|36");
    db.call("HX_UsunKorekteDokMag", cheaper, administrator);
    EXPECT_EQ(stockOf(goods), "4|40");
    db.call("HX_UsunKorekteDokMag", returned, administrator);
    EXPECT_EQ(stockOf(goods), "0|0");
}

TEST_F(Costs, GoodsThatACorrectionTookGoBackAtThePresentPrice)
{
    receipt({{goods, 10, 10}});
    const ref second = receipt({{goods, 10, 10}}), sold = issue({{goods, 5, 15}}), more = correct(sold, "ILOSC = 12");
    const ref dearer = correct(second, "CENA_NETTO = 11");
    EXPECT_EQ(history(dearer), "3|10|1|10|10|0; 2|2|1|0|2|-2");
    db.call("HX_UsunKorekteDokMag", more, administrator);
    EXPECT_EQ(history(dearer) + " " + stockOf(goods), "3|10|1|10|10|0 15|160");
}

TEST_F(Costs, AServiceHasAHistoryButNeitherStockNorCost)
{
    const ref sold = document(type::SU, {{transport, 3}});
    EXPECT_EQ(history(sold), "0|3|150|450|0|450");
    EXPECT_EQ(history(correct(sold, "ILOSC = 2")), "1|-1|150|-150|0|-150");
    EXPECT_EQ(stockOf(transport), "0|0");
}

TEST_F(Costs, AnIssueInACurrencyHasItsCostInThatCurrency)
{
    const ref sold = open(type::WZ);
    updatePosition(add(sold, {cement, 10, 20}), "CENA_NETTO_WAL = 5");
    approve(sold);
    EXPECT_EQ(show("select WARTOSC_NETTO_WALUTA, WARTOSC_ZAKUPU_WALUTA from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {}", sold), "50|30");
}
