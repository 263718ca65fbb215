#include "platform/procedures/collector/calls.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Documents : CheckedCompany {
    // Every row that a cancelled edit must leave as it was.
    std::string everything()
    {
        std::string all;
        for (std::string table : {"DOKUMENT_MAGAZYNOWY", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "ARTYKUL", "NUMERACJA", "KOD_EGZEMPLARZA",
                                  "DOKUMENT_HANDLOWY", "INTER_DOKH_VAT", "ROZRACHUNEK"})
            all += show("select * from " + table + " order by 1, 2, 3, 4") + "\n";
        return all + show("select * from TABELA_POWIAZAN_POZYCJI order by 1, 2");
    }
    void approveAs(ref document, text number, int mode, int prices = 0, ref user = administrator)
    {
        db.call("QZ_ZatwierdzDokumentMagazynowy", document, type::PZ, "PZ ", TODAY(), supplier, 0, 1, 0, 0, 0, 0, number, "##/MM/RRRR-MAG",
                0, mode, 2, company, mainWarehouse, "Netto", 0, 0, prices, 0, 0, till, 0, 0, user, 1, "d'Artagnan", 0, "", 0);
    }
    ref invoicedIssue()
    {
        return db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO > 0 and ROZCHOD = 1");
    }
};
}

TEST_F(Documents, AReceiptCountsOnceItIsApproved)
{
    ref receipt = open(type::PZ);
    add(receipt, {soldOut, 10, 70});
    EXPECT_EQ(levels(soldOut), "0|0|0");
    EXPECT_EQ(header(receipt, "NUMER, FLAGA_STANU, SEMAFOR"), "<auto>|1|5204718");
    EXPECT_SOUND();
    approveAs(receipt, "<auto>", 1);
    EXPECT_EQ(levels(soldOut), "10|0|0");
    EXPECT_EQ(header(receipt, "NUMER, FLAGA_STANU, SEMAFOR, WARTOSC_NETTO, WARTOSC_BRUTTO, KONTRAHENT, UWAGI"),
              "01/06/2024-MG|0|null|700|861|Cementownia Odra|d'Artagnan");
    EXPECT_REFUSED(approveAs(receipt, "<auto>", 1), "nie jest otwarty");
    EXPECT_REFUSED(add(receipt, {soldOut}), "nie jest otwarty");
    EXPECT_REFUSED(cancel(receipt), "już zatwierdzony");
}

TEST_F(Documents, AnIssueHoldsItsDeliveriesAtOnceAndWritesItsHistory)
{
    ref issue = open(type::WZ);
    add(issue, {cement, 120});
    EXPECT_EQ(levels(cement), "150|120|0");
    EXPECT_EQ(taken(issue), "100|12; 20|14");
    EXPECT_REFUSED(add(issue, {cement, 31}), "Na magazynie nie ma wystarczającej ilości towaru");
    EXPECT_SOUND();
    approve(issue);
    EXPECT_EQ(levels(cement), "30|0|0");
    EXPECT_EQ(show("select RODZAJ, ILOSC, POZOSTALO, WARTOSC, WARTOSC_ZAKUPU, ZYSK, KONTRAHENT from HISTORIA_MAGAZYNU"
                   " where ID_ARTYKULU = {} order by DATA",
                   cement),
              "P|100|0|1200|1200|0|Cementownia Odra; P|50|30|700|700|0|Cementownia Odra; R|120|0|2400|1480|920|Budomex");
}

TEST_F(Documents, DeliveriesGoInTheOrderOfTheRule)
{
    ref milk = article("Mleko wapienne");
    std::vector<ref> deliveries;
    for (auto [price, expiry] : {std::pair{1, 0}, {2, TODAY() + 90}, {3, TODAY() + 10}, {4, TODAY() + 30}}) {
        deliveries.push_back(positions(receipt({{milk, 1, decimal(price)}}, {.day = TODAY() - 10 + price}))[0]);
        updatePosition(deliveries.back(), sqlText("DATA_WAZNOSCI = {}", expiry));
    }
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'FIFO_LIFO', 'LIFO')");
    for (auto [rule, expected] :
         {std::pair{"FIFO", "1|1; 1|2"}, {"DOMYSLNIE", "1|3; 1|4"}, {"DWFIFO", "1|3; 1|4"}, {"DWLIFO", "1|2; 1|4"}}) {
        db.execute("update ARTYKUL set ZASADA_ZDEJMOWANIA_ZE_STANU = {} where ID_ARTYKULU = {}", rule, milk);
        ref issue = open(type::WZ);
        add(issue, {milk, 2});
        EXPECT_EQ(taken(issue), expected) << rule;
        cancel(issue);
    }
    ref issue = open(type::WZ);
    EXPECT_REFUSED(add(issue, {milk, 2}, deliveries[0]), "Wybrana dostawa nie zawiera");
    add(issue, {milk, 1}, deliveries[0]);
    EXPECT_EQ(taken(issue), "1|1");
}

TEST_F(Documents, GoodsThatCameLaterAreNotIssuedByMovingADate)
{
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'DataZakSprzDostawa', 'Blokuj')");
    const ref received = receipt({{soldOut, 5}}, {.day = TODAY() - 2}), issued = issue({{soldOut, 3}}, {.day = TODAY() - 1});
    for (auto [document, day, refusal] : {std::tuple(issued, TODAY() - 3, "dostawy o dacie późniejszej"),
                                          {received, TODAY(), "wydany z datą wcześniejszą"},
                                          {received, TODAY() - 1, ""}}) {
        change(document);
        db.execute("update DOKUMENT_MAGAZYNOWY set DATA = {} where ID_DOK_MAGAZYNOWEGO = {}", day, document);
        if (refusal == text()) approve(document);
        else {
            EXPECT_REFUSED(approve(document), refusal);
            cancel(document);
        }
    }

    receipt({{soldOut, 4}});
    const ref later = issue({{soldOut, 4}}), invoice = InvoiceClerk(db).invoiceOf({issued, later});
    InvoiceClerk(db).change(invoice);
    for (ref document : {issued, later}) change(document);
    setQuantity(positions(later)[0], 1);
    EXPECT_REFUSED(setQuantity(positions(issued)[0], 6), "brakuje 1.") << "not what the other issue of the invoice gives back";
    InvoiceClerk(db).cancel(invoice);
}

TEST_F(Documents, AnArticleBlockedSinceIsNotIssuedInGreaterQuantity)
{
    const ref issued = issue({{paint, 5}});
    db.execute("update ARTYKUL set ZABLOKOWANY = 1 where ID_ARTYKULU = {}", paint);
    change(issued);
    EXPECT_REFUSED(setQuantity(positions(issued)[0], 6), "Obrót artykułem został zablokowany!");
    setQuantity(positions(issued)[0], 4);
    setQuantity(positions(issued)[0], 5);
    updatePosition(positions(issued)[0], "ILOSC = 6");
    EXPECT_REFUSED(approve(issued), "Obrót artykułem został zablokowany!");
    cancel(issued);

    db.execute("update ARTYKUL set ZABLOKOWANY = 0 where ID_ARTYKULU = {}", paint);
    const ref anew = open(type::WZ), position = add(anew, {paint, 1});
    db.execute("update ARTYKUL set ZABLOKOWANY = 1 where ID_ARTYKULU = {}", paint);
    EXPECT_REFUSED(setQuantity(position, 30), "Obrót artykułem został zablokowany!");
    approve(anew);
    EXPECT_EQ(lines(anew, "ILOSC"), "1");
}

TEST_F(Documents, FractionsLeaveNothingBehind)
{
    ref rope = article("Lina");
    db.execute("update ARTYKUL set ID_JEDNOSTKI = (select ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU = {}) where ID_ARTYKULU = {}", cable,
               rope);
    receipt({{rope, 0.1}, {rope, 0.7}});
    issue({{rope, 0.3}, {rope, 0.3}, {rope, 0.2}});
    EXPECT_EQ(levels(rope), "0|0|0");
}

TEST_F(Documents, AnInternalIssueCostsWhatItsDeliveriesCost)
{
    ref issue = open(type::RW);
    ref position = add(issue, {cement, 125, 99});
    EXPECT_EQ(lines(issue, "CENA_NETTO, CENA_BRUTTO"), "12.4|15.25");
    setQuantity(position, 10);
    EXPECT_EQ(lines(issue, "CENA_NETTO"), "12");
    EXPECT_EQ(levels(cement), "150|10|0");

    ref delivery = receipt({{soldOut, 2, 80}});
    change(delivery);
    updatePosition(positions(delivery)[0], "CENA_NETTO = 1");
    EXPECT_EQ(header(document(type::RW, {{soldOut}}), "WARTOSC_NETTO"), "80") << "a price that nobody has approved";
}

TEST_F(Documents, ServicesMoveNothing)
{
    ref sale = document(type::SU, {{transport, 2}});
    EXPECT_EQ(levels(transport), "0|0|0");
    EXPECT_EQ(header(sale, "WARTOSC_NETTO"), "300");
}

TEST_F(Documents, TotalsRoundEachPositionAndTaxEachCode)
{
    ref issue = open(type::WZ);
    updatePosition(add(issue, {screws, 250, 19.99}), "PRZELICZNIK = 100, RABAT = -10, RABAT2 = -5");
    updatePosition(add(issue, {cement, 3, 0.35}), "KOD_VAT = '8'");
    add(issue, {pallet, -2});
    auto sum = [&](int positions, text mode) { return shown(db.call("QZ_SumujDokumentMagazynowy", issue, "WZ", positions, mode)); };
    EXPECT_EQ(sum(2, "Netto"), "43.78|53.69|0|0");
    EXPECT_EQ(sum(3, "Netto"), "-80|-98.4|0|0");
    EXPECT_EQ(sum(1, "Netto"), "-36.22|-44.71|0|0");
    db.call("HX_PrzeliczPozDokAlgorytmem", issue, 1, "Brutto", "");
    EXPECT_EQ(lines(issue, "CENA_NETTO, CENA_BRUTTO"), "19.99|24.59; 0.4|0.43; 40|49.2");
    EXPECT_EQ(sum(2, "Brutto"), "43.91|53.84|0|0");
}

TEST_F(Documents, ATransferWithADiscountIsWorthItsGrossPricesInItsHistoryToo)
{
    const ref transfer = open(type::MW);
    updatePosition(add(transfer, {screws, 100}), "RABAT = -5");
    db.call("HX_PrzeliczPozDokAlgorytmem", transfer, 1, "Brutto", "");
    approve(transfer);
    EXPECT_EQ(lines(transfer, "CENA_NETTO, CENA_BRUTTO") + " " + header(transfer, "WARTOSC_BRUTTO, WARTOSC_NETTO"), "0.1|0.12 11|8.94");
    EXPECT_EQ(show("select WARTOSC, WARTOSC_ZAKUPU from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {}", transfer), "8.94|10");
}

TEST_F(Documents, AChangeFreesNothingBeforeItIsApproved)
{
    ref id = issue({{cement, 120}, {paint, 5}});
    change(id);
    setQuantity(positions(id)[0], 140);
    EXPECT_EQ(levels(cement), "30|20|0");
    setQuantity(positions(id)[0], 90);
    setQuantity(positions(id)[1], 0);
    add(id, {cable, 2.5});
    EXPECT_EQ(levels(cement) + " " + levels(paint), "30|0|0 35|0|0");
    EXPECT_EQ(lines(id, "ILOSC, FLAGA_STANU"), "90|2; 0|2; 2.5|1");
    EXPECT_SOUND();
    approve(id);
    EXPECT_EQ(levels(cement) + " " + levels(paint), "60|0|0 40|0|0");
    EXPECT_EQ(taken(id), "90|12; 2.5|2");
    EXPECT_EQ(header(id, "WARTOSC_NETTO"), "1808.75");
}

TEST_F(Documents, CancellingLeavesNoTrace)
{
    ref id = issue({{cement, 90}, {paint, 5}});
    ref position = positions(id)[0];
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) values ('A1', {}), ('A2', {})", position, position);
    db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO, ODEBRANO) values ({}, 1)", id);
    const std::string before = everything();

    change(id);
    setQuantity(position, 130);
    setQuantity(positions(id)[1], 0);
    updatePosition(position, "OPIS = 'inny', RABAT = -3");
    add(id, {cable, 7});
    db.execute("update KOD_EGZEMPLARZA set KOD_POPRZEDNI = KOD_EGZEMPLARZA, KOD_EGZEMPLARZA = 'B', FLAGA_STANU = 2"
               " where KOD_EGZEMPLARZA = 'A1'");
    db.execute("update KOD_EGZEMPLARZA set FLAGA_STANU = 3 where KOD_EGZEMPLARZA = 'A2'");
    db.call("HX_PowiazKodEgzRozch", 1, position, "C1, C2,A2");
    EXPECT_EQ(show("select KOD_EGZEMPLARZA, FLAGA_STANU from KOD_EGZEMPLARZA order by ID_KODU"), "B|2; A2|3; C1|1; C2|1; A2|1");
    db.call("HX_PrzeliczPozDokAlgorytmem", id, 1, "Brutto", "0");
    db.execute("update DOSTAWA set ODEBRANO = 0");
    cancel(id);
    EXPECT_EQ(show("select ODEBRANO from DOSTAWA union all select ODEBRANO from T_DOSTAWA"), "1");
    EXPECT_TRUE(everything() == before) << "a change";

    ref unfinished = open(type::WZ);
    add(unfinished, {cement, 60});
    db.call("QZ_AnulujPozycje", add(unfinished, {paint, 1}), "R", "T", "FIFO");
    EXPECT_EQ(lines(unfinished, "ILOSC"), "60");
    cancel(unfinished);
    EXPECT_TRUE(everything() == before) << "a new document";

    remove(issue({{cement, 60}}));
    EXPECT_TRUE(everything() == before) << "an approved one, deleted";
}

TEST_F(Documents, AChangeMayUseWhatItGivesBackItself)
{
    const ref id = issue({{cement, 100}, {cement, 50}});
    const std::string before = everything();
    for (bool givenUp : {true, false}) {
        change(id);
        setQuantity(positions(id)[0], 0);
        setQuantity(positions(id)[1], 90);
        const ref anew = add(id, {cement, 60});
        EXPECT_REFUSED(add(id, {cement, 1}), "brakuje 1.");
        setQuantity(anew, 50);
        EXPECT_REFUSED(issue({{cement, 1}}), "brakuje 1.") << "while the change can be cancelled";
        setQuantity(positions(id)[1], 100);
        EXPECT_SOUND();
        if (!givenUp) continue;
        cancel(id);
        EXPECT_TRUE(everything() == before);
    }
    approve(id);
    EXPECT_EQ(lines(id, "ILOSC"), "100; 50");
    EXPECT_EQ(levels(cement), "0|0|0");
}

TEST_F(Documents, AnInstanceIsIssuedOnceForEachTimeItWasThere)
{
    const auto sell = [&](ref type, text codes) {
        ref id;
        db.atomic([&] {
            id = open(type);
            db.call("HX_PowiazKodEgzRozch", 1, add(id, {paint, 2}), codes);
            approve(id);
        });
        return id;
    };
    EXPECT_REFUSED(sell(type::WZ, "A,B,C"), "więcej kodów");
    const ref sold = sell(type::WZ, "A,B");
    EXPECT_REFUSED(sell(type::WZ, "A"), "już wydany");
    const ref correction = idFrom("HX_DodajKorekteDokMag", sold, TODAY(), administrator, 0);
    setQuantity(positions(correction)[0], 1);
    db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", administrator);
    sell(type::WZ, "A");  // one of the two has come back
    sell(type::PZ, "A");
    sell(type::WZ, "A");
    EXPECT_REFUSED(sell(type::WZ, "A"), "już wydany");

    const ref advance = InvoiceClerk(db).advance({{paint, 1}}, 50);
    db.execute("insert into KOD_EGZEMPLARZA (KOD_EGZEMPLARZA, ID_POZYCJI_DOK_MAG) select 'Z', ID_POZ_DOK_MAG"
               " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}",
               advance);
    sell(type::WZ, "Z");  // the advance has only named it
}

TEST_F(Documents, ATransmissionIsOpenAgainWhenWhatTookItIsGivenUp)
{
    InvoiceClerk biller(db);
    const ref buffer = idFrom("HX_DodajNaglowekBufora", company, TODAY(), 0, 0, 0, administrator);
    db.execute(
        "insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, ILOSC, DO_ROZLICZENIA, JEDNOSTKA, NR_SERII) values ({}, {}, 3, 3, 'szt', 'S2')",
        buffer, paint);
    const auto left = [&] { return show("select DO_ROZLICZENIA, NR_SERII from BUFOR_POZYCJA where ID_BUFORA = {}", buffer); };
    const ref other = positions(receipt({{paint, 5, 61}}))[0], batch = positions(receipt({{paint, 5, 62}}))[0];
    const auto send = [&](ref document, int family) {
        db.call("HX_BuforNaDokument", company, mainWarehouse, customer, buffer, document, family, TODAY(), administrator, true, false,
                false, false);
    };
    for (int time = 0; time < 2; ++time) {
        const ref issue = open(type::WZ), invoice = biller.open();
        send(issue, 1);
        EXPECT_EQ(left(), "");
        cancel(issue);
        EXPECT_EQ(left(), "3|S2");
        send(invoice, 4);
        biller.cancel(invoice);
        EXPECT_EQ(left(), "3|S2");
    }
    // Goods of the batch that was read go out, not the oldest.
    for (ref delivery : {other, batch}) updatePosition(delivery, delivery == batch ? "NR_SERII = 'S2'" : "NR_SERII = 'S1'");
    const auto sell = [&] {
        const ref sold = open(type::WZ);
        send(sold, 1);
        approve(sold);
        const std::string from = taken(sold);
        remove(sold);
        return from;
    };
    EXPECT_EQ(sell(), "3|62");
    EXPECT_EQ(left(), "");
    updatePosition(positions(receipt({{paint, 5, 63}}))[0], "NR_SERII = 'S2'");
    db.execute(
        "insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, ILOSC, DO_ROZLICZENIA, JEDNOSTKA, NR_SERII) values ({}, {}, 8, 8, 'szt', 'S2')",
        buffer, paint);
    EXPECT_EQ(sell(), "5|62; 3|63") << "also when they came in two deliveries";
}

TEST_F(Documents, PartOfAPackKeepsItsPriceFromTheCollector)
{
    for (const auto& [price, taken] : {std::pair(14.5, "950|op|14.5"), {14., "950|szt|0.14"}, {0., "950|szt|0.2"}}) {  // 0 = the usual one
        const ref buffer = idFrom("HX_DodajNaglowekBufora", company, TODAY(), 0, 0, 0, administrator);
        db.execute(
            "insert into BUFOR_POZYCJA (ID_BUFORA, ID_ARTYKULU, ILOSC, DO_ROZLICZENIA, JEDNOSTKA, PRZELICZNIK, CENA_NETTO, CENA_BRUTTO)"
            " values ({}, {}, 950, 950, 'op', 100, {}, {})",
            buffer, screws, price, price * 1.23);
        const ref issue = open(type::WZ);
        db.run(call(HX_BuforNaDokument{.company = company,
                                       .warehouse = mainWarehouse,
                                       .contractor = customer,
                                       .buffer = buffer,
                                       .document = issue,
                                       .family = 1,
                                       .day = TODAY(),
                                       .user = administrator,
                                       .ownPrices = true}));
        EXPECT_EQ(lines(issue, "ILOSC, JEDNOSTKA, CENA_NETTO"), taken);
        approve(issue);
    }
}

TEST_F(Documents, AReceiptFollowsPlainUpdatesButKeepsWhatWasIssued)
{
    ref id = receipt({{soldOut, 10}});
    ref delivery = positions(id)[0];
    issue({{soldOut, 4}});
    change(id);
    EXPECT_REFUSED(updatePosition(delivery, "ILOSC = 3"), "rozdysponowany");
    EXPECT_REFUSED(setQuantity(delivery, 0), "rozdysponowany");
    updatePosition(delivery, "ILOSC = 5");
    EXPECT_EQ(levels(soldOut), "6|5|0");
    EXPECT_EQ(lines(id, "FLAGA_STANU"), "2");
    EXPECT_REFUSED(issue({{soldOut, 2}}), "nie ma wystarczającej");
    EXPECT_SOUND();

    updatePosition(delivery, "ILOSC = 50");
    EXPECT_REFUSED(issue({{soldOut, 7}}), "nie ma wystarczającej");
    issue({{soldOut, 6}});
    cancel(id);
    EXPECT_EQ(lines(id, "ILOSC, WYDANO"), "10|10");
    EXPECT_REFUSED(remove(id), "Nie można usunąć dokumentu, ponieważ towar został rozdysponowany lub zarezerwowany!");

    change(id);
    updatePosition(delivery, "ILOSC = 12");
    approve(id);
    EXPECT_EQ(levels(soldOut), "2|0|0");
}

TEST_F(Documents, NumbersAreNeverGivenTwice)
{
    ref byHand = open(type::PZ), clash = open(type::PZ);
    approveAs(byHand, "02/06/2024-MG", 2);
    EXPECT_REFUSED(approveAs(clash, "02/06/2024-mg ", 2), "już istnieje");
    EXPECT_REFUSED(approveAs(clash, "<auto>", 2), "nie może być pusty");
    EXPECT_REFUSED(db.call("WU_SprawdzUnikalnoscNumeru", company, mainWarehouse, "02/06/2024-MG", 1, type::PZ), "już istnieje");
    db.call("WU_SprawdzUnikalnoscNumeru", company, mainWarehouse, "02/06/2024-MG", 1, type::WZ);
    ref next = open(type::PZ);
    approveAs(clash, "<auto>", 1);
    approveAs(next, "<auto>", 1);
    EXPECT_EQ(number(clash) + " " + number(next), "01/06/2024-MG 03/06/2024-MG");

    const Header nextYear{.day = dateOf(2025, 1, 2)};
    ref first = receipt({{paint}}, nextYear), second = receipt({{paint}}, nextYear);
    EXPECT_EQ(number(first), "PZ 0001/25/MG");
    remove(first);
    remove(second);
    EXPECT_EQ(number(receipt({{paint}}, nextYear)), "PZ 0002/25/MG");
}

TEST_F(Documents, AReceiptMovesThePricesWhenAsked)
{
    for (auto [update, price, expected] : {std::tuple{0, 30, "60|100|123"}, {1, 50, "50|100|123"}, {2, 55, "55|100|123"}}) {
        ref id = open(type::PZ);
        add(id, {paint, 1, decimal(price)});
        approveAs(id, "<auto>", 1, update);
        EXPECT_EQ(show("select a.CENA_ZAKUPU_NETTO, c.CENA_NETTO, c.CENA_BRUTTO from ARTYKUL a, CENA_ARTYKULU c"
                       " where c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_CENY = 1 and a.ID_ARTYKULU = {}",
                       paint),
                  expected);
    }
}

TEST_F(Documents, ADeferredReceiptWaits)
{
    ref id = receipt({{soldOut, 3}}, {.day = TODAY() - 2, .deferred = true});
    EXPECT_EQ(levels(soldOut), "0|0|0");
    db.call("HX_ZatwierdzOdlozonyMP", company, id, administrator, storemanEmployee, TODAY(), 1);
    EXPECT_EQ(levels(soldOut), "3|0|0");
    EXPECT_EQ(lines(id, "DATA"), std::to_string(TODAY()));
    EXPECT_REFUSED(db.call("HX_ZatwierdzOdlozonyMP", company, id, administrator, 0, 0, 1), "nie jest odłożony");

    // The form stores the box of deferral by itself, after the change.
    db.execute("update DOKUMENT_MAGAZYNOWY set TRYBREJESTRACJI = 10 where ID_DOK_MAGAZYNOWEGO = {}", id);
    EXPECT_EQ(levels(soldOut), "0|0|0");
}

TEST_F(Documents, ASecondUserGetsNeitherTheDocumentNorItsGoods)
{
    Server otherProgram(file());
    Clerk other(otherProgram);
    ref id = issue({{paint, 10}});
    change(id);
    change(id);
    setQuantity(positions(id)[0], 35);
    EXPECT_REFUSED(other.change(id, storeman), "przez innego użytkownika");
    EXPECT_REFUSED(other.remove(id, storeman), "przez innego użytkownika");
    EXPECT_REFUSED(other.issue({{paint, 6}}, {.user = storeman}), "brakuje 1.|Administrator ma otwarty dokument WZ: 25");
    other.issue({{paint, 5}}, {.user = storeman});
    EXPECT_REFUSED(approveAs(other.open(type::PZ, {.user = storeman}), "<auto>", 1), "przez innego użytkownika");
    approve(id);
    EXPECT_EQ(levels(paint), "0|0|0");
}

TEST_F(Documents, TheInvoiceFollowsItsIssue)
{
    ref id = invoicedIssue(), invoice = std::stoi(header(id, "ID_DOKUMENTU_HANDLOWEGO"));
    auto due = [&] { return db.value<decimal>("select POZOSTALO from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO = {}", invoice); };
    const decimal dueBefore = due();
    const std::string before = everything();
    change(id);
    add(id, {paint, 1});
    db.call("QZ_ObliczVATDokumentuHandlowego", invoice, id, "Netto");
    EXPECT_REFUSED(db.call("QZ_AnulujDokumentPlatnosci", invoice, company, mainWarehouse, "FIFO", storeman), "innego użytkownika");
    cancel(id);
    EXPECT_TRUE(everything() == before);

    change(id);
    add(id, {paint, 1});
    approve(id);
    EXPECT_NEAR(due(), dueBefore + 123, 0.001);

    db.execute("update DOKUMENT_HANDLOWY set FISKALNY_OK = 1");
    EXPECT_REFUSED(change(id), "zafiskalizowanym");
    EXPECT_REFUSED(remove(id), "FISKALNEGO");
    db.execute("update DOKUMENT_HANDLOWY set FISKALNY_OK = 0");
    db.call("QZ_AnulujDokumentPlatnosci", invoice, company, mainWarehouse, "FIFO", administrator);
    EXPECT_EQ(header(id, "ID_DOKUMENTU_HANDLOWEGO"), "null");
    EXPECT_EQ(show("select count(*) from ROZRACHUNEK where TYP_DOK = 'h' and ID_DOKUMENTU = {}", invoice), "0");

    id = invoicedIssue();
    invoice = std::stoi(header(id, "ID_DOKUMENTU_HANDLOWEGO"));
    remove(id);
    EXPECT_EQ(show("select count(*) from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", invoice), "0");
}

TEST_F(Documents, VatTypedForAPurchaseOutlivesACancelledChange)
{
    ref id = db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO > 0 and ROZCHOD = 0");
    ref invoice = std::stoi(header(id, "ID_DOKUMENTU_HANDLOWEGO"));
    auto due = [&] { return db.value<decimal>("select POZOSTALO from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO = {}", invoice); };
    const decimal computed = due();
    change(id);
    db.execute("update INTER_DOKH_VAT set VAT = VAT + 0.01, CZY_MODYFIKOWANO = 1 where ID_DOKUMENTU_HANDLOWEGO = {} and KOD_VAT = '23'",
               invoice);
    approve(id);
    EXPECT_NEAR(due(), computed + 0.01, 0.001);

    const std::string before = everything();
    change(id);
    db.call("QZ_ObliczVATDokumentuHandlowego", invoice, id, "Netto");
    cancel(id);
    EXPECT_TRUE(everything() == before);
}

TEST_F(Documents, AnInvoiceMadeOverANewIssueIsPaidAtItsApproval)
{
    ref id = open(type::WZ);
    db.execute("insert into DOKUMENT_HANDLOWY (ID_FIRMY, TYP_DOKUMENTU, NUMER, DATA_WYSTAWIENIA, ID_KONTRAHENTA, OBLICZANIE_WG_CEN)"
               " values (1, 's', 'FV 1', {}, {}, 'Netto')",
               TODAY(), customer);
    ref invoice = db.lastId();
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO = {} where ID_DOK_MAGAZYNOWEGO = {}", invoice, id);
    add(id, {paint, 2});
    db.call("QZ_ZatwierdzDokumentMagazynowy", id, type::WZ, "WZ ", TODAY(), customer, 0, 0, 1, 0, 0, invoice, "7", "", 0, 2, 0, company,
            mainWarehouse, "Netto", 0, 0, 0, 0, 0, till, 46, 0, administrator, 1, "", 0, "", 0);
    EXPECT_EQ(show("select WARTOSC_BRUTTO, POZOSTALO, ROZLICZONY from DOKUMENT_HANDLOWY_V where ID_DOKUMENTU_HANDLOWEGO = {}", invoice),
              "246|200|1");
}

TEST_F(Documents, AnOpeningBalanceGoesWithItsStockUnlessThatWasIssued)
{
    ref id = receipt({{soldOut, 5}}), sold = issue({{soldOut}});
    auto erase = [&] { db.call("HX_UsunRemanent", company, id, administrator); };
    EXPECT_REFUSED(erase(), "nie jest remanentem");
    db.execute("update DOKUMENT_MAGAZYNOWY set RODZAJ_DOKUMENTU = 'BO' where ID_DOK_MAGAZYNOWEGO = {}", id);
    db.execute("insert into REM_ARTYKUL (ID_DOK_MAGAZYNOWEGO, ID_ARTYKULU, ILOSC) values ({}, {}, 5)", id, soldOut);
    EXPECT_REFUSED(erase(), "rozdysponowany");
    remove(sold);
    erase();
    EXPECT_EQ(levels(soldOut) + " " + show("select count(*) from REM_ARTYKUL"), "0|0|0 0");
}

TEST_F(Documents, ACopyIsApprovedAtOnceOrNotMadeAtAll)
{
    ref source = issue({{cement, 60, 19}}, {.day = TODAY() - 5});
    ref copy = idFrom("HX_PowielDokMagazynowy", company, source, TODAY(), storeman);
    EXPECT_EQ(header(copy, "FLAGA_STANU, ID_UZYTKOWNIKA, WARTOSC_NETTO, KONTRAHENT"), "0|2|1140|Budomex");
    EXPECT_EQ(taken(copy), "40|12; 20|14");
    EXPECT_REFUSED(db.call("HX_PowielDokMagazynowy", company, source, TODAY(), storeman), "nie ma wystarczającej");
    EXPECT_EQ(levels(cement), "30|0|0");
}

TEST_F(Documents, AChainOfAdvancesIsDeletedFromItsEnd)
{
    auto [first, last] = db.select<ref, ref>("select min(ID_DOKUMENTU_HANDLOWEGO), max(ID_DOKUMENTU_HANDLOWEGO)"
                                             " from DOKUMENT_HANDLOWY where ID_OST_KOREKTY = ID_DOKUMENTU_HANDLOWEGO")
                             .at(0);
    db.execute("update DOKUMENT_HANDLOWY set ID_FZAL_ORG = {}, ID_FZAL_OST = {} where ID_DOKUMENTU_HANDLOWEGO in ({}, {})", first, last,
               first, last);
    auto erase = [&](ref invoice) { db.call("QZ_AnulujDokumentPlatnosci", invoice, company, mainWarehouse, "FIFO", administrator); };
    EXPECT_REFUSED(erase(first), "tylko ostatnią");
    erase(last);
    EXPECT_EQ(db.value<ref>("select ID_FZAL_OST from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", first), first);
}

TEST_F(Documents, MarkedDocumentsAreCheckedForOneInvoice)
{
    auto check = [&] { return shown(db.call("HX_CzyWystawicFaktureZWieleDM", company, administrator, 1)); };
    mark(1, document(type::SU, {{transport}}));
    EXPECT_EQ(check(), "SU|2|0");
    mark(1, issue({{paint}}));
    EXPECT_EQ(check(), "WZ|2|0");
    db.call("HX_CzyWystawicRODoWieluWZ", company, administrator, 1);
    const std::pair<ref, const char*> misfits[] = {{issue({{paint}}, {regularCustomer}), "jednego kontrahenta"},
                                                   {receipt({{paint}}), "łączyć"},
                                                   {invoicedIssue(), "ma już"},
                                                   {open(type::WZ), "nie jest zatwierdzony"},
                                                   {transfer({{paint}}), "nie podlega"}};
    for (auto [misfit, words] : misfits) {
        mark(1, misfit);
        EXPECT_REFUSED(check(), words);
        if (text(words) != "ma już") {
            EXPECT_THROW(db.call("HX_CzyWystawicRODoWieluWZ", company, administrator, 1), Refusal) << words;
        }
        db.execute("delete from ZAZNACZONE where ID = {}", misfit);
    }
}

TEST_F(Documents, AllStockCanBeZeroedWhenNobodyWorks)
{
    ref unfinished = open(type::WZ);
    EXPECT_REFUSED(db.call("QZ_ZerujStan", 1), "niezatwierdzone");
    cancel(unfinished);
    receipt({{cement}}, {.day = TODAY() + 1});
    db.execute("insert into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'DataZakSprzDostawa', 'Blokuj')");
    db.call("QZ_ZerujStan", 1);
    EXPECT_EQ(show("select count(*) from ARTYKUL where STAN <> 0 or ZAREZERWOWANO <> 0"), "0");
}
