#include "platform/procedures/packaging/calls.hpp"
#include "platform/sample/empty.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Packaging : CheckedCompany {
    std::string settlement(ref document)
    {
        return show("select r.RODZAJ, r.DO_ZAPLATY, r.POZOSTALO, r.TERMIN_PLATNOSCI - r.DATA, left(p.NR_DOK, 2), p.KWOTA from ROZRACHUNEK r"
                    " left join ROZLICZENIE p on p.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU where r.TYP_DOK = 'm' and r.ID_DOKUMENTU = {}",
                    document);
    }
    void approveForCash(ref ro)
    {
        db.call("QZ_ZatwierdzZmianyDokumentuMagazynowego", ro, 0, "RO", TODAY(), number(ro), customer, 0, 0, "FIFO", "Netto", 0, 0, 0,
                company, mainWarehouse, administrator, 1, "", 1, 0, "gotówka", 0, TODAY());
    }
};
}

TEST_F(Packaging, TheDepositIsOwedAndPaidBack)
{
    ref lent = document(type::RO, {{pallet, 5}});
    EXPECT_EQ(settlement(lent), "N|246|246|14|null|null");
    ref back = document(type::RO, {{pallet, -3}});
    EXPECT_EQ(stock(pallet), 58);
    change(back);
    approveForCash(back);
    EXPECT_EQ(settlement(back), "Z|147.6|0|0|KW|147.6");
    change(back);
    setQuantity(positions(back)[0], 2);
    approveForCash(back);
    EXPECT_EQ(settlement(back), "Z|98.4|0|0|KP|-49.2; Z|98.4|0|0|KW|147.6") << "only the difference changes hands";
    remove(back);
    EXPECT_EQ(settlement(back), "");
    EXPECT_EQ(show("select RODZAJ, POZOSTALO from ROZRACHUNEK where TYP_DOK = 'f' and ID_PLATNIKA = {} and POZOSTALO <> 0", customer),
              "N|98.4")
        << "what was paid out is his to give back";
}

TEST_F(Packaging, WhatWasLentComesBackAlsoWhenItsArticleIsBlocked)
{
    document(type::RO, {{pallet, 5}});
    db.execute("update ARTYKUL set ZABLOKOWANY = 1 where ID_ARTYKULU = {}", pallet);
    const ref back = open(type::RO);
    db.call("WU_DopuscArtykulNaDokument", back, pallet);
    add(back, {pallet, -2});
    EXPECT_REFUSED(add(back, {pallet, 1}), "został zablokowany");
    approve(back);
}

TEST_F(Packaging, AnIssueGetsOneReturnThatFollowsIt)
{
    ref wz = issue({{bricks, 900}});
    auto listed = [&] {
        return show("select id_art, ilosc_wiaz, wydano_ro from dbo.HX_Func_PodajOpakowania(1, 1, {}, {}, 0)", wz, administrator);
    };
    auto put = [&] { return db.call("HX_OpakowaniaNaDokumenty", company, 1, wz, TODAY(), administrator); };
    EXPECT_EQ(listed(), "7|2.25|0");
    EXPECT_TRUE(put().empty());
    mark(103, pallet, wz);
    ref ro = fromValue<ref>(put().rows.at(0).at(0));
    EXPECT_EQ(lines(ro, "ILOSC, OPAKOWANIA_WYDANO, CENA_NETTO"), "3|3|40");
    approve(ro);

    change(wz);
    setQuantity(positions(wz)[0], 1600);
    approve(wz);
    EXPECT_EQ(listed(), "7|4|3");
    EXPECT_EQ(shown(put()), std::to_string(ro) + "|2|");
    approve(ro);
    EXPECT_EQ(stock(pallet), 56);
    remove(wz);
    EXPECT_EQ(header(ro, "ID_RO"), "null");
}

TEST_F(Packaging, LinkedGoodsAreAddedAsFarAsTheyAreThere)
{
    for (ref linked : {screws, paint}) {
        db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_WIAZ, RODZAJ) values ({}, {}, 1, 5, 'T')",
                   cement, linked);
        mark(103, linked);
    }
    ref wz = open(type::WZ);
    add(wz, {cement, 10});
    EXPECT_THAT(
        [&] {
            db.run(call(HX_ArtykulyWiazaneNaDokument{.company = company,
                                                     .warehouse = mainWarehouse,
                                                     .family = 1,
                                                     .document = wz,
                                                     .contractor = customer,
                                                     .day = TODAY(),
                                                     .user = administrator}));
        },
        testing::ThrowsMessage<Done>(testing::StrEq("Sprzedaż wiązana zrealizowana częściowo: Farba akrylowa biała 10 l")));
    EXPECT_EQ(lines(wz, "ILOSC, CENA_NETTO"), "10|20; 50|0.2; 40|100");
}

TEST_F(Packaging, EachLinkHasItsOwnLeastQuantityAndAnInvoiceCountsAsOne)
{
    const ref loading = article("Załadunek", "Usługa");
    for (auto [goods, least] : {std::pair(cement, 0), {paint, 10}, {loading, 0}})
        db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_MIN, ILOSC_WIAZ, ZAOKRAGLENIE, RODZAJ)"
                   " values ({}, {}, 4, {}, 1, 1, 'T')",
                   goods, screws, least);
    InvoiceClerk biller(db);
    const ref invoice = biller.open();
    for (const Line& line : {Line{cement, 5}, {paint, 9}, {loading, 1}}) biller.add(invoice, line);
    EXPECT_EQ(show("select id_art, ilosc_wiaz from dbo.HX_Func_PodajArtykulyWiazane(2, {})", invoice), "2|1.5");
    mark(103, screws);
    db.run(call(HX_ArtykulyWiazaneNaDokument{.family = 2, .invoice = invoice, .contractor = customer, .user = administrator}));
    EXPECT_EQ(show("select ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {} and ID_ARTYKULU = {}", invoice, screws),
              "2");
}

TEST_F(Packaging, ALinkedArticleOfAnExportIsPricedAndTaxedAsItsGoodsAre)
{
    db.execute("insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_WIAZ, RODZAJ) values ({}, {}, 1, 1, 'T')", cement,
               paint);
    InvoiceClerk biller(db);
    const ref invoice = biller.open({.type = type::FW, .currency = "EUR", .rate = 4.3});
    biller.add(invoice, {cement, 1, 5});
    mark(103, paint);
    db.run(call(HX_ArtykulyWiazaneNaDokument{.family = 2, .invoice = invoice, .contractor = customer, .user = administrator}));
    EXPECT_EQ(show("select KOD_VAT, CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                   " where ID_DOK_HANDLOWEGO = {} and ID_ARTYKULU = {}",
                   invoice, paint),
              "0|23.26|23.26|100.02");
}

TEST_F(Packaging, TheInvoiceTakesThePlaceOfTheDeposit)
{
    const ref lent = document(type::RO, {{pallet, 5}}), back = document(type::RO, {{pallet, -2}});
    change(back);
    approveForCash(back);
    receipt({{palletGoods, 3}});
    const auto generate = [&] {
        return db.run(
            call(HX_FakturadlaRO{.company = company, .warehouse = mainWarehouse, .user = administrator, .marks = 1, .day = TODAY()}));
    };
    mark(1, back);
    EXPECT_REFUSED(generate(), "przyjęto więcej opakowań");
    mark(1, lent);
    const Rows made = generate();
    EXPECT_THAT(shown(made), testing::EndsWith("Kaucja wypłacona kontrahentowi powiększy kwotę do zapłaty: 98,40"));
    EXPECT_EQ(settlement(lent), "N|246|246|14|null|null");

    InvoiceClerk biller(db);
    const ref invoice = fromValue<ref>(made.rows.at(0).at(0));
    biller.approve(invoice);
    EXPECT_EQ(settlement(lent) + " " + settlement(back), "N|0|0|14|null|null Z|0|0|0|KW|98.4");
    EXPECT_EQ(show("select POZOSTALO - DO_ZAPLATY from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice), "98.4")
        << "the invoice asks for the deposit that was paid out";
    EXPECT_REFUSED(change(lent), "jego opakowania zostały zafakturowane");
    EXPECT_REFUSED(remove(lent), "jego opakowania zostały zafakturowane");
    EXPECT_SOUND();

    biller.remove(invoice);
    EXPECT_EQ(settlement(lent) + " " + settlement(back), "N|246|246|14|null|null Z|98.4|0|0|KW|98.4");
}

TEST_F(Packaging, WhatWasReceivedForAnInvoiceThatWasGivenUpIsNotReceivedAgain)
{
    mark(1, document(type::RO, {{pallet, 5}}));
    const auto receive = [&] {
        const Rows made = db.run(call(HX_PZdlaRO{.company = company,
                                                 .warehouse = mainWarehouse,
                                                 .user = administrator,
                                                 .marks = 1,
                                                 .day = TODAY(),
                                                 .quantity = HX_PZdlaRO::ofDocuments,
                                                 .invoicesFollow = true,
                                                 .mode = "Netto"}));
        return made.empty() ? ref() : fromValue<ref>(made.rows[0][0]);
    };
    const ref receipt = receive();
    approve(receipt);
    EXPECT_EQ(stock(palletGoods), 5);
    EXPECT_EQ(receive(), 0);
    remove(receipt);
    approve(receive());
    EXPECT_EQ(stock(palletGoods), 5);
}

TEST_F(Packaging, ADepositThatAnOlderFileLeftDueBesideItsInvoiceLapses)
{
    InvoiceClerk biller(db);
    receipt({{palletGoods, 6}});
    const ref sold = document(type::RO, {{pallet, 5}}), beingSold = document(type::RO, {{pallet, 1}});
    for (auto [ro, invoice] : {std::pair{sold, biller.invoice({{palletGoods, 5}})}, {beingSold, biller.open()}})
        db.execute("update DOKUMENT_MAGAZYNOWY set ID_FAKTURY_RO = {} where ID_DOK_MAGAZYNOWEGO = {}", invoice, ro);
    db.execute("delete from SMS_STATUSY_WIADOMOSCI");  // which an older file lacks in part
    completeOlderCompany(db);
    EXPECT_EQ(settlement(sold) + " " + settlement(beingSold), "N|0|0|14|null|null N|49.2|49.2|14|null|null");
}
