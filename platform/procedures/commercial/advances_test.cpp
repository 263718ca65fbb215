#include "platform/procedures/commercial/fixture.hpp"
#include "platform/procedures/settlements/settlements.hpp"

using namespace sample;

namespace {
// The deal: 246 at 23 % and 108 at 8 %.
class Advances : public InvoicedCompany {
protected:
    ref begin(decimal paid, const Terms& terms = {})
    {
        taxAt(cable, "8");
        return biller.advance({{paint, 2, 123}, {cable, 10, 10.8}}, paid, terms);
    }
};
}

TEST_F(Advances, TwoAndTheFinalInvoiceMakeTheDeal)
{
    ref first = begin(200);
    EXPECT_EQ(vatTable(first) + " " + payments(first), "23|162.6|37.4 IW|200");
    EXPECT_REFUSED(biller.nextAdvance(first, 154.01), "większa od wartości pozostałej");
    EXPECT_REFUSED(biller.nextAdvance(first, 0), "bez wpłaty bieżącej");
    ref second = biller.nextAdvance(first, 100);
    EXPECT_EQ(vatTable(second), "23|37.4|8.6; 8|50|4");
    EXPECT_EQ(stock(paint), 40);
    EXPECT_REFUSED(biller.change(first), "tylko ostatnią");

    ref last = biller.openInChain(first, 0), rival = biller.openInChain(first, 3, storeman);
    EXPECT_EQ(shown(db.call("WU_SumaFakturyZaliczkowej", last)), "50|54|0|0");
    biller.approve(last);
    EXPECT_REFUSED(biller.approve(rival, 10), "wystawiono już fakturę końcową");
    EXPECT_EQ(vatTable(last) + " " + totals(last), "23|0|0; 8|50|4 50|54|54");
    EXPECT_EQ(stock(paint), 38);
    EXPECT_EQ(db.call("WU_SprawdzWZdoFzal", first, 3).code, 0);
    EXPECT_REFUSED(biller.remove(second), "tylko ostatnią");
    biller.remove(last);
    EXPECT_EQ(db.value<ref>("select ID_FZAL_OST from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", first), second);
}

TEST_F(Advances, TheFinalInvoiceKeepsADiscountThatTheArticleNoLongerTakes)
{
    const ref first = begin(200, {.discount = -10});
    db.execute("update ARTYKUL set PODLEGA_RABATOWANIU = 0");
    const ref last = biller.finalInvoice(first);
    EXPECT_EQ(show("select RABAT2 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", last), "-10; -10");
}

TEST_F(Advances, AFurtherOneKeepsThePositionsThatEarlierOnesHaveTaxed)
{
    ref second = biller.openInChain(begin(200), 3);
    updatePosition(biller.positions(second)[0], "ILOSC = 1");
    EXPECT_REFUSED(biller.approve(second, 10), "warte mniej niż zaliczki");
    biller.cancel(second);
}

TEST_F(Advances, TheUserSharesOneOutAmongTheRates)
{
    ref id = begin(177);
    auto by = [&](int code) {
        db.call("WU_PrzygotujFzalProporcjeVAT", id, code);
        return of(id, "KWOTA_BRUTTO_ZALICZKI", "INTER_DOKH_VAT_PROPORCJE_ZALICZKI");
    };
    EXPECT_EQ(by(5), "177; 0");
    EXPECT_EQ(by(1), "118; 59");
    EXPECT_EQ(by(2), "123; 54");
    EXPECT_EQ(by(4), "123; 54");
    set(id, "PROCENT_PROPORCJI = case KOD_VAT when '8' then 100 else 0 end", "INTER_DOKH_VAT_PROPORCJE_ZALICZKI");
    EXPECT_EQ(by(5), "69; 108");
    set(id, "KWOTA_BRUTTO_ZALICZKI = case KOD_VAT when '8' then 27 else 150 end", "INTER_DOKH_VAT_PROPORCJE_ZALICZKI");
    EXPECT_EQ(by(5), "150; 27");
    biller.change(id);
    biller.approve(id);
    EXPECT_EQ(vatTable(id) + " " + totals(id), "23|121.95|28.05; 8|25|2 146.95|177|0");
}

TEST_F(Advances, AChainPaidInFullEndsInIssues)
{
    ref first = begin(300, {.currency = "EUR", .rate = 4});
    auto covered = [&](int issues) { return show("select count(*) from dbo.WU_Func_PodajFzal100procent({})", issues); };
    auto issueGoods = [&] { db.run(call(WU_UtworzWZdoFzal{.chain = first, .day = TODAY(), .user = administrator, .rate = 5})); };
    EXPECT_REFUSED(issueGoods(), "nie obejmują całej");
    EXPECT_EQ(covered(0), "0");
    ref second = biller.nextAdvance(first, 54);
    EXPECT_EQ(covered(1) + covered(2), "10");
    issueGoods();
    EXPECT_EQ(covered(1) + covered(2), "01");
    EXPECT_EQ(show("select WARTOSC_BRUTTO from DOKUMENT_MAGAZYNOWY where ID_FZAL_ORG = {}", first), "1770");
    EXPECT_REFUSED(issueGoods(), "istnieje");
    EXPECT_REFUSED(biller.remove(second), "Odłącz najpierw");
    db.call("WU_ZaznaczWZdoFzal", first, administrator, 1, "FV");
    db.call("WU_OdlaczWZodFzal", first, administrator, 1);
    EXPECT_REFUSED(db.call("WU_KontrolaKwotWZdoFzal", first, administrator, 1, 1), "Czy kontynuować?");
    db.call("WU_PodlaczWZdoFzal", first, administrator, 1);
    EXPECT_EQ(db.call("WU_SprawdzWZdoFzal", first, 3).code, 1);
}

TEST_F(Advances, ADeferredOneWaitsForItsMoney)
{
    ref id = biller.open({.contractor = regularCustomer, .mode = "Brutto", .registration = 3});
    biller.add(id, {paint, 10, 123});
    set(id, "ZALICZKA_ODROCZONA = 1");
    biller.approve(id, 615);
    EXPECT_EQ(totals(id), "500|615|615");
    biller.change(id);
    db.call("HX_PodlaczZaliczkeDo", id, 615, biller.prepayment(615, {.contractor = regularCustomer}), 1, administrator);
    biller.approve(id);
    EXPECT_EQ(totals(id), "500|615|0");
}

TEST_F(Advances, WhatWasTaxedAtAWithdrawnRateStaysSo)
{
    const auto rates = [&](text former, bool active) {
        db.execute("update STAWKA_VAT set AKTYWNY = {} where KOD_VAT = '22'", active);
        taxAt(paint, former);
    };
    for (const auto& [netPricesStay, left] : {std::pair{true, "100|23"}, {false, "99.19|22.81"}}) {
        rates("22", true);
        const ref first = biller.advance({{paint, 2, 122}}, 122);
        EXPECT_EQ(vatTable(first), "22|100|22");
        rates("23", false);
        const ref last = biller.open({.mode = "Brutto", .firstAdvance = first});
        db.run(call(WU_PowielDokHandlowy{.company = company,
                                         .contractor = customer,
                                         .invoice = last,
                                         .first = first,
                                         .user = administrator,
                                         .netPricesStay = netPricesStay}));
        db.call("WU_KontrolaVatFakturyZaliczkowej", last);
        biller.approve(last);
        EXPECT_EQ(vatTable(last), "23|" + std::string(left));
        const ref correction = biller.correct(last);
        updatePosition(biller.positions(correction)[0], "ILOSC = 0");
        biller.approve(correction);
        EXPECT_EQ(show("select KOD_VAT, round(total(NETTO), 2) + 0, round(total(VAT), 2) + 0 from INTER_DOKH_VAT v join DOKUMENT_HANDLOWY h"
                       " on h.ID_DOKUMENTU_HANDLOWEGO = v.ID_DOKUMENTU_HANDLOWEGO where h.ID_FZAL_ORG = {} group by 1 order by 1",
                       first),
                  "22|0|0; 23|0|0");
    }
}

TEST_F(Advances, EachInvoiceOfAChainInEuroHasItsOwnRate)
{
    db.execute("update STAWKA_VAT set AKTYWNY = 1 where KOD_VAT = '22'");
    taxAt(paint, "22");
    const Terms euro{.currency = "EUR", .rate = 4};
    const ref first = biller.advance({{paint, 4, 122}}, 61, euro);
    const auto at = [&](ref id, decimal rate, decimal paid) {
        set(id, sqlText("PRZELICZNIK_WAL = {}, PRZELICZNIK_WAL_PZ = {}", rate, rate));
        biller.approve(id, paid);
        return id;
    };
    const ref second = at(biller.openInChain(first, 3), 4.5, 183);
    db.execute("update STAWKA_VAT set AKTYWNY = 0 where KOD_VAT = '22'");
    taxAt(paint, "23");
    const ref last = biller.open({.mode = "Brutto", .currency = "EUR", .firstAdvance = first});
    db.run(call(WU_PowielDokHandlowy{
        .company = company, .contractor = customer, .invoice = last, .first = first, .user = administrator, .netPricesStay = true}));
    at(last, 5, 0);
    const auto booked = [&](ref id) { return of(id, "KOD_VAT, NETTO_WAL, VAT_WAL, NETTO, VAT", "INTER_DOKH_VAT"); };
    EXPECT_EQ(booked(first), "22|50|11|200|44");
    EXPECT_EQ(booked(second), "22|150|33|675|148.5");
    EXPECT_EQ(booked(last) + " " + of(last, "POZOSTALO_WAL, POZOSTALO"), "23|200|46|1000|230 246|1230");
    const auto correct = [&](text quantity) {
        const ref id = biller.correct(last);
        updatePosition(biller.positions(id)[0], "ILOSC = " + std::string(quantity));
        biller.approve(id);
        return booked(id);
    };
    EXPECT_EQ(correct("3"), "23|-100|-23|-500|-115");
    EXPECT_EQ(correct("1"), "22|-100|-22|-437.5|-96.25; 23|-100|-23|-500|-115") << "no more of the present rate is left";
    EXPECT_EQ(correct("0"), "22|-100|-22|-437.5|-96.25");
}

TEST_F(Advances, GoodsPaidInFullAtAWithdrawnRateGoBackByIt)
{
    db.execute("update STAWKA_VAT set AKTYWNY = 1 where KOD_VAT = '22'");
    taxAt(paint, "22");
    const ref first = biller.advance({{paint, 4, 122}}, 488);
    db.execute("update STAWKA_VAT set AKTYWNY = 0 where KOD_VAT = '22'");
    taxAt(paint, "23");
    const ref last = biller.open({.mode = "Brutto", .firstAdvance = first});
    db.run(call(WU_PowielDokHandlowy{
        .company = company, .contractor = customer, .invoice = last, .first = first, .user = administrator, .netPricesStay = true}));
    biller.approve(last);
    EXPECT_EQ(totals(last), "0|0|0");
    const ref correction = biller.correct(last);
    updatePosition(biller.positions(correction)[0], "ILOSC = 3");
    biller.approve(correction);
    EXPECT_EQ(show("select KOD_VAT, NETTO, VAT from INTER_DOKH_VAT where ID_DOKUMENTU_HANDLOWEGO = {} and NETTO <> 0", correction),
              "22|-100|-22");
}

TEST_F(Advances, ADeferredOneIsTaxedWhenItsMoneyComes)
{
    const ref id = biller.open({.contractor = regularCustomer, .mode = "Brutto", .registration = 3});
    biller.add(id, {paint, 10, 123});
    set(id, "ZALICZKA_ODROCZONA = 1");
    biller.approve(id, 615);
    const ref due = settlements::find(db, settlements::ofInvoice, id);
    db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, KWOTA) values ({}, {}, 'przelew', 615)", due,
               administrator);
    db.call("HX_RozliczZaplatyRozrachunku", due, TODAY() + 30, till, administrator, 0);
    EXPECT_EQ(of(id, sqlText("DATA_VAT - {}, VAT", TODAY()), "INTER_DOK_VAT"), "30|115");
}

TEST_F(Advances, TheFinalInvoiceNeedsTheRatesThatWereTaxed)
{
    ref last = biller.openInChain(begin(100), 0);
    db.call("WU_KontrolaZmianyVatFakturyZaliczkowej", last);
    db.execute("update STAWKA_VAT set AKTYWNY = 0 where KOD_VAT = '23'");
    EXPECT_REFUSED(db.call("WU_KontrolaZmianyVatFakturyZaliczkowej", last), "zmieniła się stawka");
    db.call("WU_KontrolaVatFakturyZaliczkowej", last);
    updatePosition(biller.positions(last)[0], "KOD_VAT = '5'");
    EXPECT_REFUSED(db.call("WU_KontrolaVatFakturyZaliczkowej", last), "stawką VAT 23");
}
