#include "platform/procedures/warehouse/documents.hpp"
#include "platform/tables/zaznaczone.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Transfers : CheckedCompany {
    ref otherHalf(ref document) { return std::stoi(header(document, "ID_MM")); }
    ref twinOf(ref article)
    {
        return db.value<ref>("select t.ID_ARTYKULU from ARTYKUL s, ARTYKUL t where s.ID_ARTYKULU = {} and t.ID_MAGAZYNU = {}"
                             " and t.INDEKS_KATALOGOWY = s.INDEKS_KATALOGOWY",
                             article, thirdWarehouse);
    }
    ref send(const std::vector<Line>& lines, bool deferred = false)
    {
        return transfer(lines, {.target = thirdWarehouse, .deferred = deferred});
    }
    // With the sale prices there, at once or when the receipt that waits is taken in.
    void sendPriced(const Line& line, const Header& header, bool addPriceColumns = false)
    {
        const ref mw = open(type::MW, header);
        add(mw, line);
        db.atomic([&] {
            warehouse::approve(db, mw,
                               {.prices = warehouse::allPrices, .deferReceipt = header.deferred, .addPriceColumns = addPriceColumns});
        });
        if (header.deferred) db.call("HX_ZatwierdzOdlozonyMP", company, otherHalf(mw), administrator, 0, 0, 1, +warehouse::allPrices);
    }
};
}

TEST_F(Transfers, GoodsArriveAtTheirCostAndBringTheirArticles)
{
    db.execute("insert into CENNIK_KONTRAHENTA (ID_KONTRAHENTA, ID_ARTYKULU, TRYB, CENA_NETTO) values ({}, {}, 2, 19)", customer, cement);
    ref mw = send({{cement, 125}, {screws, 300}}), mp = otherHalf(mw);
    EXPECT_EQ(header(mp, "NUMER, KONTRAHENT, FLAGA_STANU, WARTOSC_NETTO"), "MP 0001/24/BU|Magazyn główny|0|1580");
    EXPECT_EQ(header(mw, "ID_KONTRAHENTA, KONTRAHENT, WARTOSC_NETTO"), "null|Skład budowy|1580");
    EXPECT_EQ(levels(cement) + " " + levels(twinOf(cement)), "25|0|0 125|0|0");
    EXPECT_EQ(show("select j.SKROT, j.ID_ARTYKULU = k.ID_ARTYKULU from KOD_KRESKOWY k, JEDNOSTKA j where j.ID_JEDNOSTKI = k.ID_JEDNOSTKI"
                   " and k.ID_ARTYKULU = {}",
                   twinOf(screws)),
              "op|1");
    EXPECT_EQ(show("select * from dbo.HX_Func_PobierzCeneDomSprz({}, 1)", twinOf(cement)), "20|24.6");
    for (ref contractor : {customer, regularCustomer}) {
        const auto priceOf = [&](ref article) {
            return show("select cena_netto, znacznik_ceny from dbo.HX_Func_PobierzCeneArtKontr({}, 0, {}, 0, 0, 1, {}, '')", article,
                        contractor, TODAY());
        };
        EXPECT_EQ(priceOf(twinOf(cement)), priceOf(cement)) << contractor;
    }
    send({{cement, 5}});
    EXPECT_EQ(stock(twinOf(cement)), 130);
    EXPECT_REFUSED(transfer({{cement}}, {.target = mainWarehouse}), "magazyn docelowy");
}

TEST_F(Transfers, PricesThatAreAddedToATwinFollowItsOwnVat)
{
    send({{cement, 1}});
    db.execute("update ARTYKUL set VAT_SPRZEDAZY = '8' where ID_ARTYKULU = {}", twinOf(cement));
    db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {}", twinOf(cement));
    const ref mw = open(type::MW, {.target = thirdWarehouse});
    add(mw, {cement, 1});
    warehouse::approve(db, mw, {.addPriceColumns = true});
    EXPECT_EQ(show("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_ARTYKULU = {} and ID_CENY = 1", twinOf(cement)), "20|21.6");
}

TEST_F(Transfers, APriceThatIsAddedToATwinStandsAsTheSenderHasIt)
{
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'DodajRubrykiMM', 'Tak')");
    send({{cable, 1}, {paint, 1}});
    for (const bool waits : {false, true}) {
        const ref goods = waits ? paint : cable, twin = twinOf(goods);
        const auto prices = [&](ref article) {
            return show("select CENA_NETTO, CENA_BRUTTO from CENA_ARTYKULU where ID_ARTYKULU = {} order by ID_CENY", article);
        };
        const std::string sendersPrices = prices(goods);
        db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = CENA_ZAKUPU_NETTO / 2, CENA_ZAKUPU_BRUTTO = CENA_ZAKUPU_BRUTTO / 2"
                   " where ID_ARTYKULU = {}",
                   twin);
        db.execute("update CENA_ARTYKULU set CENA_NETTO = CENA_NETTO / 2, CENA_BRUTTO = CENA_BRUTTO / 2 where ID_ARTYKULU = {}", twin);
        db.execute("delete from CENA_ARTYKULU where ID_ARTYKULU = {} and ID_CENY > 1", twin);
        sendPriced({goods, 1}, {.target = thirdWarehouse, .deferred = waits}, true);
        EXPECT_EQ(prices(twin), sendersPrices) << "the first has followed the purchase price, the others came";
    }
}

TEST_F(Transfers, ReturnedPackagingLeavesItsPricesThoughItBearsTheDeposit)
{
    send({{pallet, 20}});
    const auto prices = [&](ref article) {
        return show("select a.CENA_ZAKUPU_NETTO, c.CENA_NETTO from ARTYKUL a, CENA_ARTYKULU c where c.ID_ARTYKULU = a.ID_ARTYKULU"
                    " and c.ID_CENY = 1 and a.ID_ARTYKULU = {}",
                    article);
    };
    const ref there = twinOf(pallet);
    document(type::RO, {{there, 20}}, {.warehouse = thirdWarehouse});
    document(type::RO, {{there, -20}}, {.warehouse = thirdWarehouse});
    for (const bool waits : {false, true}) {
        sendPriced({there, 10}, {.warehouse = thirdWarehouse, .target = mainWarehouse, .deferred = waits});
        EXPECT_EQ(lines(db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"), "CENA_NETTO"), "40");
        EXPECT_EQ(prices(pallet), "30|40") << waits;
    }
    mark(MarkKind::articles, pallet);
    db.call("HX_AktualizujCeneZOstatniejDostawy", administrator, MarkKind::articles);
    EXPECT_EQ(prices(pallet), "30|40") << "that of the last purchase";
}

TEST_F(Transfers, AnArticleThatComesAlongTakesNoCodesOfThoseThatAreThere)
{
    const ref there = article("Inny", "Towar", thirdWarehouse);
    db.execute("update ARTYKUL set PLU = 4242, INDEKS_KATALOGOWY = 'X' || ID_ARTYKULU where ID_ARTYKULU in ({}, {})", there, cement);
    db.execute("insert into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, KOD_KRESKOWY) values ({}, {}, {})", thirdWarehouse, there,
               cementBarcode);
    send({{cement, 1}});
    EXPECT_EQ(show("select PLU, KOD_KRESKOWY from ARTYKUL where ID_ARTYKULU = {}", twinOf(cement)), "0|");
    EXPECT_EQ(show("select PLU, KOD_KRESKOWY from ARTYKUL where ID_ARTYKULU = {}", cement), "4242|" + std::string(cementBarcode));
}

TEST_F(Transfers, PiecesDoNotBecomeBoxesWhereTheStockIsCountedInThose)
{
    send({{screws, 300}});
    db.execute("insert into JEDNOSTKA (ID_FIRMY, SKROT, NAZWA) values ({}, 'op', 'opakowanie')", company);
    db.execute("update ARTYKUL set ID_JEDNOSTKI = {} where ID_ARTYKULU = {}", db.lastId(), twinOf(screws));
    EXPECT_REFUSED(send({{screws, 300}}), "jest liczony w innej jednostce (op)");
    EXPECT_EQ(stock(twinOf(screws)), 300);
    db.execute("update JEDNOSTKA set SKROT = 'szt.' where SKROT = 'op' and ID_ARTYKULU is null");
    send({{screws, 5}});
    EXPECT_EQ(stock(twinOf(screws)), 305);
}

TEST_F(Transfers, GoodsThatComeBackLeaveThePricesAloneWhereTheCompanyWantsItSo)
{
    for (text setting : {"PowrMPDoDostPierw", "ModCenDlaMMPowrot"}) {  // the second lifts the first
        db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, {}, 'Tak')", setting);
        send({{cement}});
        db.execute("update ARTYKUL set CENA_ZAKUPU_NETTO = 14, AKT_CEN_PRZY_DOSTAWIE = 1 where ID_ARTYKULU = {}", cement);
        const ref back = open(type::MW, {.warehouse = thirdWarehouse, .target = mainWarehouse});
        add(back, {twinOf(cement)});
        db.atomic([&] { warehouse::approve(db, back, {.prices = warehouse::purchasePrices}); });
        EXPECT_EQ(show("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU = {}", cement),
                  setting == "ModCenDlaMMPowrot" ? "12" : "14");
    }
}

TEST_F(Transfers, GoodsDoNotArriveAfterTheyWentOn)
{
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'DataZakSprzDostawa', 'Blokuj')");
    const ref mw = transfer({{cement, 5}}, {.day = TODAY() - 2, .target = thirdWarehouse}), mp = otherHalf(mw);
    issue({{twinOf(cement), 3}}, {.day = TODAY() - 1, .warehouse = thirdWarehouse});
    for (ref half : {mw, mp})
        for (date day : {date(TODAY()), date(TODAY() - 1)}) {
            change(half);
            db.execute("update DOKUMENT_MAGAZYNOWY set DATA = {} where ID_DOK_MAGAZYNOWEGO = {}", day, half);
            if (day < TODAY()) approve(half);
            else {
                EXPECT_REFUSED(approve(half), "wydany z datą wcześniejszą");
                cancel(half);
            }
        }
}

TEST_F(Transfers, TheReceiptFollowsItsSenderButNotTheOtherWay)
{
    ref mw = send({{cement, 120}, {paint, 4}}), mp = otherHalf(mw);
    change(mw);
    setQuantity(positions(mw)[0], 50);
    setQuantity(positions(mw)[1], 0);
    db.call("HX_PowiazKodEgzRozch", 1, add(mw, {cable, 9}), "S-1");
    approve(mw);
    EXPECT_EQ(show("select KOD_EGZEMPLARZA, FLAGA_STANU from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {}", positions(mp).at(1)), "S-1|0");
    EXPECT_EQ(lines(mp, "ILOSC, CENA_NETTO"), "50|12; 9|2");
    EXPECT_SOUND();

    change(mp);
    setQuantity(positions(mp)[1], 0);
    EXPECT_REFUSED(change(mw), "jest właśnie modyfikowany");
    approve(mp);
    EXPECT_EQ(lines(mw, "ILOSC"), "50; 9");
    change(mw);
    EXPECT_REFUSED(change(mp), "jest właśnie modyfikowany");
    setQuantity(positions(mw)[1], 9);
    approve(mw);
    EXPECT_EQ(lines(mp, "ILOSC"), "50");

    change(mw);
    issue({{twinOf(cement), 45}}, {.warehouse = thirdWarehouse});
    setQuantity(positions(mw)[0], 44);
    EXPECT_REFUSED(approve(mw), "rozdysponowany");
    cancel(mw);
    EXPECT_REFUSED(remove(mp), "rozdysponowany");
}

TEST_F(Transfers, WhatDidNotArriveGoesBack)
{
    ref mw = send({{cement, 125}, {paint, 4}}, true), mp = otherHalf(mw);
    EXPECT_EQ(levels(cement) + " " + levels(twinOf(cement)), "25|0|0 0|0|0");
    change(mp);
    updatePosition(positions(mp)[0], "ILOSC = 126");
    EXPECT_REFUSED(approve(mp), "tylko zmniejszana");
    updatePosition(positions(mp)[0], "ILOSC = 100");
    updatePosition(positions(mp)[1], "ILOSC = 0");
    approve(mp);
    EXPECT_EQ(lines(mw, "ILOSC, CENA_NETTO") + " " + lines(mp, "ILOSC, CENA_NETTO"), "100|12 100|12");
    EXPECT_EQ(levels(cement) + " " + levels(paint), "50|0|0 40|0|0");
    db.call("HX_ZatwierdzOdlozonyMP", company, mp, administrator, 0, 0, 1);
    EXPECT_EQ(stock(twinOf(cement)), 100);

    remove(mp);
    EXPECT_EQ(header(mw, "ID_MM"), "null");
    EXPECT_SOUND();
    remove(mw);
    EXPECT_EQ(stock(cement), 150);
}

TEST_F(Transfers, AHalfNeitherArrivesNorGoesWhileTheOtherIsBeingChanged)
{
    const ref mw = send({{cement, 5}}, true), mp = otherHalf(mw);
    const auto arrive = [&] { db.call("HX_ZatwierdzOdlozonyMP", company, mp, administrator, 0, 0, 1); };
    change(mw);
    setQuantity(positions(mw)[0], 2);
    EXPECT_REFUSED(arrive(), "właśnie modyfikowany");
    EXPECT_REFUSED(remove(mp), "właśnie modyfikowany");
    approve(mw);
    change(mp);
    EXPECT_REFUSED(remove(mw), "właśnie modyfikowany");
    cancel(mp);
    arrive();
    EXPECT_EQ(stock(twinOf(cement)), 2);
}

TEST_F(Transfers, EachLineKeepsTheBatchTheExpiryAndTheCostOfItsOwnDeliveries)
{
    const ref mixed = article("Klej"), plain = article("Grunt");
    const ref pz = receipt({{mixed, 10, 10}, {mixed, 10, 20}, {plain, 10, 30}});
    const date day = TODAY();
    const auto describe = [&](std::size_t line, text batch, date expiry) {
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII = {}, DATA_WAZNOSCI = {} where ID_POZ_DOK_MAG = {}", batch, expiry,
                   positions(pz).at(line));
    };
    describe(0, "S1", day + 9);
    describe(1, "S2", day + 5);
    describe(2, "B1", day + 7);
    const ref mw = send({{mixed, 15}, {plain, 4}}, true), mp = otherHalf(mw);
    const std::string figures = sqlText("ILOSC, CENA_NETTO, NR_SERII, DATA_WAZNOSCI - {}", day);
    EXPECT_EQ(lines(mp, figures), "15|13.3333||5; 4|30|B1|7");

    change(mp);  // what was taken last stays behind
    setQuantity(positions(mp)[0], 10);
    setQuantity(positions(mp)[1], 3);
    approve(mp);
    EXPECT_EQ(lines(mp, sqlText("NR_SERII, DATA_WAZNOSCI - {}", day)), "S1|9; B1|7");
    EXPECT_EQ(lines(mp, "ILOSC, CENA_NETTO") + " " + lines(mw, "ILOSC, CENA_NETTO"), "10|10; 3|30 10|10; 3|30");
}

TEST_F(Transfers, WhatOneHalfSaysAnewOfTheGoodsStandsOnTheOther)
{
    const auto said = [&](ref document) {
        return lines(document, "ILOSC, NR_SERII, (select group_concat(KOD_EGZEMPLARZA, ',') from (select * from KOD_EGZEMPLARZA"
                               " where ID_POZYCJI_DOK_MAG = ID_POZ_DOK_MAG order by KOD_EGZEMPLARZA))");
    };
    const auto edit = [&](ref position, const std::string& changes, text code) {
        db.execute("update KOD_EGZEMPLARZA set " + changes + " where ID_POZYCJI_DOK_MAG = {} and KOD_EGZEMPLARZA = {}", position, code);
    };
    const ref pz = receipt({{paint, 9}});
    updatePosition(positions(pz)[0], "NR_SERII = 'DELIVERED'");
    for (bool late : {true, false}) {
        const ref mw = open(type::MW, {.target = thirdWarehouse}), sent = add(mw, {paint, 3}, positions(pz)[0]);
        db.call("HX_PowiazKodEgzRozch", 1, sent, late ? "A1,A2,A3" : "B1,B2,B3");
        approve(mw, late);
        const ref mp = otherHalf(mw), came = positions(mp)[0];
        const std::string a = late ? "A" : "B";
        EXPECT_EQ(said(mp), "3|DELIVERED|" + a + "1," + a + "2," + a + "3");

        change(mp);
        setQuantity(came, 2);
        EXPECT_REFUSED(approve(mp), "więcej kodów");
        edit(came, "FLAGA_STANU = 3", a + "1");
        edit(came, "FLAGA_STANU = 2, KOD_POPRZEDNI = KOD_EGZEMPLARZA, KOD_EGZEMPLARZA = 'NEW' || KOD_EGZEMPLARZA", a + "2");
        updatePosition(came, "NR_SERII = 'OWN'");
        approve(mp);
        EXPECT_EQ(said(mp), "2|OWN|" + a + "3,NEW" + a + "2");
        EXPECT_EQ(said(mw), late ? "2|OWN|A3,NEWA2" : "3||B1,B2,B3") << "a receipt that was approved is the receiver's own";

        change(mw);
        setQuantity(sent, 1);
        for (text code : {"1", "2"}) edit(sent, "FLAGA_STANU = 3", a + std::string(code));
        edit(sent, "FLAGA_STANU = 3", "NEWA2");
        if (!late) edit(came, "KOD_EGZEMPLARZA = 'B2'", "NEWB2");
        approve(mw);
        EXPECT_EQ(said(mp), "1|OWN|" + a + "3");
        change(mw);
        updatePosition(sent, "NR_SERII = 'MENDED', DATA_WAZNOSCI = 80000");
        edit(sent, "FLAGA_STANU = 2, KOD_POPRZEDNI = KOD_EGZEMPLARZA, KOD_EGZEMPLARZA = 'Z' || KOD_EGZEMPLARZA", a + "3");
        approve(mw);
        EXPECT_EQ(said(mp), "1|MENDED|Z" + a + "3");
    }
    const ref sold = open(type::WZ);
    db.call("HX_PowiazKodEgzRozch", 1, add(sold, {paint, 1}), "A1");
    approve(sold);  // it never left
}

TEST_F(Transfers, ACodeThatBothHalvesHaveGivenStandsOnceOnEach)
{
    const auto rename = [&](ref document, text from, text to) {
        change(document);
        db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 2, KOD_POPRZEDNI = KOD_EGZEMPLARZA, KOD_EGZEMPLARZA = {}"
                   " where ID_POZYCJI_DOK_MAG = {} and KOD_EGZEMPLARZA = {}",
                   to, positions(document)[0], from);
        approve(document);
    };
    const ref mw = open(type::MW, {.target = thirdWarehouse});
    db.call("HX_PowiazKodEgzRozch", 1, add(mw, {paint, 2}), "A,B");
    approve(mw);
    rename(otherHalf(mw), "A", "C");
    rename(mw, "B", "C");
    EXPECT_EQ(show("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {}", positions(otherHalf(mw))[0]), "C");
}

TEST_F(Transfers, GoodsThatWereSentOnFollowTheMendedBatchOfTheirDelivery)
{
    const ref pz = receipt({{paint, 9}});
    updatePosition(positions(pz)[0], "NR_SERII = 'S1', DATA_WAZNOSCI = 80001");
    const ref mw = open(type::MW, {.target = thirdWarehouse});
    add(mw, {paint, 3}, positions(pz)[0]);
    approve(mw);
    const ref on = transfer({{twinOf(paint), 2}}, {.warehouse = thirdWarehouse, .target = secondWarehouse});
    const auto mend = [&](ref document, const std::string& changes) {
        change(document);
        updatePosition(positions(document)[0], changes);
        approve(document);
        std::string all;
        for (ref one : {otherHalf(mw), otherHalf(on)}) all += lines(one, "NR_SERII, DATA_WAZNOSCI") + " ";
        return all;
    };
    EXPECT_EQ(mend(pz, "NR_SERII = 'S2'"), "S2|80001 S2|80001 ");
    EXPECT_EQ(mend(mw, "NR_SERII = 'S3', DATA_WAZNOSCI = 80003"), "S3|80003 S3|80003 ");
    EXPECT_EQ(mend(otherHalf(on), "NR_SERII = 'OWN'"), "S3|80003 OWN|80003 ");
    EXPECT_EQ(mend(otherHalf(mw), "NR_SERII = 'S4', DATA_WAZNOSCI = 80004"), "S4|80004 OWN|80004 ");
}

TEST_F(Transfers, AReceiptThatWasDeletedComesAnewWithAllGoodsWhenTheSenderChangesHis)
{
    for (bool waited : {false, true}) {
        const ref mw = open(type::MW, {.target = thirdWarehouse});
        db.call("HX_PowiazKodEgzRozch", 1, add(mw, {paint, 2}), "P1,P2");
        add(mw, {cement, 10});
        add(mw, {cable, 5});
        approve(mw, waited);
        if (waited) {  // and one piece did not arrive
            const ref mp = otherHalf(mw);
            change(mp);
            setQuantity(positions(mp)[1], 9);
            approve(mp);
            db.call("HX_ZatwierdzOdlozonyMP", company, mp, administrator, 0, 0, 1);
        }
        remove(otherHalf(mw));
        EXPECT_EQ(levels(twinOf(cement)), "0|0|0");

        change(mw);
        setQuantity(positions(mw)[2], 4);
        approve(mw);
        const ref anew = otherHalf(mw);
        EXPECT_EQ(lines(anew, "ILOSC, CENA_NETTO, (select group_concat(KOD_EGZEMPLARZA, ',') from KOD_EGZEMPLARZA"
                              " where ID_POZYCJI_DOK_MAG = ID_POZ_DOK_MAG)"),
                  waited ? "2|60|P1,P2; 9|12|null; 4|2|null" : "2|60|P1,P2; 10|12|null; 4|2|null");
        EXPECT_EQ(levels(twinOf(cement)), waited ? "9|0|0" : "10|0|0");
        remove(anew);
        remove(mw);
    }
}

TEST_F(Transfers, WhoeverOnlyRevaluesATransferSendsNoReceipt)
{
    const ref pz = receipt({{soldOut, 5, 80}}), mw = send({{soldOut, 5}});
    remove(otherHalf(mw));
    EXPECT_THROW(db.call("HX_PrzeliczRozchodyWcenachZakupu", 1, pz, administrator), Done);
    EXPECT_EQ(header(mw, "ID_MM"), "null");
}

TEST_F(Transfers, PiecesThatWereSentOnAreCalledAsTheirDeliveryCallsThemNow)
{
    const auto give = [&](ref document, text codes) { db.call("HX_PowiazKodEgzRozch", 1, positions(document)[0], codes); };
    const auto codesOf = [&](ref document) {
        return show("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {} order by 1", positions(document)[0]);
    };
    const auto make = [&](ref type, ref article, text codes, const Header& header) {
        const ref document = open(type, header);
        add(document, {article, decimal(split(codes, ',').size())});
        give(document, codes);
        approve(document);
        return document;
    };
    const auto rename = [&](ref document, const std::string& anew) {
        change(document);
        db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 2, KOD_POPRZEDNI = KOD_EGZEMPLARZA, KOD_EGZEMPLARZA = " + anew
                       + " where ID_POZYCJI_DOK_MAG = {}",
                   positions(document)[0]);
        approve(document);
    };
    const ref pz = make(type::PZ, soldOut, "A,B,C", {});
    const ref mw = make(type::MW, soldOut, "A,B", {.target = thirdWarehouse});
    const ref on = make(type::MW, twinOf(soldOut), "B", {.warehouse = thirdWarehouse, .target = secondWarehouse});
    const ref ordered = order({{soldOut, 1}});
    db.execute(
        "insert into KOD_EGZEMPLARZA (ID_POZYCJI_ZAMOWIENIA, KOD_EGZEMPLARZA) select ID_POZYCJI_ZAMOWIENIA, 'C' from POZYCJA_ZAMOWIENIA"
        " where ID_ZAMOWIENIA = {}",
        ordered);
    const auto everywhere = [&] {
        return codesOf(mw) + " " + codesOf(otherHalf(mw)) + " " + codesOf(on) + " " + codesOf(otherHalf(on)) + " "
               + show("select KOD_EGZEMPLARZA from KOD_EGZEMPLARZA where ID_POZYCJI_ZAMOWIENIA is not null");
    };
    rename(pz, "'{' || KOD_EGZEMPLARZA || '}'");
    EXPECT_EQ(everywhere(), "{A}; {B} {A}; {B} {B} {B} {C}");
    rename(pz, "case KOD_EGZEMPLARZA when '{A}' then '{B}' when '{B}' then '{A}' else 'C' end");
    EXPECT_EQ(everywhere(), "{A}; {B} {A}; {B} {A} {A} C") << "two swap their names";
    rename(otherHalf(mw), "replace(KOD_EGZEMPLARZA, '{A}', 'OWN')");
    EXPECT_EQ(everywhere(), "{A}; {B} {B}; OWN OWN OWN C");
    make(type::WZ, twinOf(soldOut), "{B}", {.warehouse = thirdWarehouse});
    receipt({{soldOut, 1}});
    EXPECT_REFUSED(make(type::WZ, soldOut, "{B}", {}), "już wydany");
}

TEST_F(Transfers, GoodsDoNotBecomeAServiceOnTheWay)
{
    const ref service = article("Rozładunek", "Usługa", thirdWarehouse);
    db.execute(
        "update ARTYKUL set INDEKS_KATALOGOWY = (select INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}) where ID_ARTYKULU = {}",
        cement, service);
    EXPECT_REFUSED(send({{cement, 5}}), "jest usługą");
}

TEST_F(Transfers, MarkedReceiptsAreIssuedToTheUsualAddress)
{
    mark(1, receipt({{cement, 5}}));
    const ref issued = idFrom("HX_RealizujPZnaMM", company, mainWarehouse, type::WZ, TODAY(), 1, administrator, regularCustomer);
    EXPECT_EQ(show("select m.ID_KONTRAHENTA from DOSTAWA d join MIEJSCE_DOSTAWY m on m.ID_MIEJSCA_DOSTAWY = d.ID_MIEJSCA_DOSTAWY"
                   " where d.ID_DOK_MAGAZYNOWEGO = {}",
                   issued),
              std::to_string(regularCustomer));
    approve(issued);
}

TEST_F(Transfers, MarkedReceiptsAreSentOnAndRevaluedLater)
{
    ref pz = receipt({{cement, 10, 15}, {soldOut, 5, 80}});
    issue({{soldOut, 2}});
    mark(1, pz);
    ref mw = idFrom("HX_RealizujPZnaMM", company, mainWarehouse, type::MW, TODAY(), 1, administrator, 0);
    EXPECT_EQ(taken(mw), "10|15; 3|80");
    EXPECT_REFUSED(db.call("HX_RealizujPZnaMM", company, mainWarehouse, type::MW, TODAY(), 1, administrator, 0), "nie ma towaru");
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_MAGAZYNU_DOCELOWEGO = {} where ID_DOK_MAGAZYNOWEGO = {}", thirdWarehouse, mw);
    approve(mw);

    change(pz);
    updatePosition(positions(pz)[1], "RABAT = -25");
    approve(pz);
    EXPECT_EQ(header(mw, "WARTOSC_NETTO"), "390");
    EXPECT_THAT([&] { db.call("HX_PrzeliczRozchodyWcenachZakupu", 1, pz, administrator); },
                testing::ThrowsMessage<Done>(testing::StrEq("Przeliczono rozchody: 1.")));
    EXPECT_EQ(header(mw, "WARTOSC_NETTO") + " " + header(otherHalf(mw), "WARTOSC_NETTO"), "330 330");
}

TEST_F(Transfers, PackagingThatStaysBehindIsNotCountedAsIssued)
{
    ref mw = send({{pallet, 10}}, true), mp = otherHalf(mw);
    change(mp);
    setQuantity(positions(mp)[0], 6);
    approve(mp);
    EXPECT_EQ(lines(mw, "ILOSC, OPAKOWANIA_WYDANO"), "6|6");
}
