// Another contractor, day or term on an open document, and what follows from it.
#include "platform/procedures/commercial/copies.hpp"
#include "platform/procedures/commercial/fixture.hpp"
#include "platform/procedures/orders/calls.hpp"
#include "platform/procedures/orders/realization.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/calls.hpp"

using namespace sample;

namespace {
struct Headers : InvoicedCompany {
    Headers()
    {
        db.execute("update ARTYKUL set ODWROTNY = 1 where ID_ARTYKULU = {}", cement);
        db.execute("update KONTRAHENT set VAT_CZYNNY = (ID_KONTRAHENTA = {})", customer);
    }
    void setting(text key, text value)
    {
        db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, {}, {})", key, value);
    }
    void give(ref document, ref contractor, date day = TODAY())
    {
        auto typed = db.records<HX_ZmienNaglowekDokMag>("select * from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document).at(0);
        typed.ID_KONTRAHENTA = contractor;
        typed.DATA = day;
        db.run(call(typed));
    }
    void type(ref invoice, const std::function<void(HX_ZmienNaglowekDokHandl&)>& change)
    {
        auto typed =
            db.records<HX_ZmienNaglowekDokHandl>("select * from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", invoice).at(0);
        change(typed);
        db.run(call(typed));
    }
    void realize(ref order, ref document)
    {
        db.atomic([&] {
            const auto locked = orders::lockForRealization(db, order, administrator);
            const auto onto = warehouse::readDocument(db, document);
            orders::chooseAll(db, locked);
            orders::carryOver(db, locked, {[&](bool) { return std::optional(onto); }}, orders::Chosen::all);
        });
    }
    std::string ties(int family, ref document)
    {
        return db.value<std::string>("select dbo.HX_Func_PowiazaniaKontrahenta({}, {})", family, document);
    }
    std::string codes(ref invoice)
    {
        return show(
            "select trim(KOD_VAT), CENA_NETTO, CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {} order by 1",
            invoice);
    }
    ref issueOf(ref invoice) { return biller.documents(invoice).at(0); }
};
}

TEST_F(Headers, WhatCameWithTheContractorGoesWithHim)
{
    db.execute("update ARTYKUL set AKCYZA = 1 where ID_ARTYKULU in ({}, {})", paint, cable);
    db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY = 1, SYM_KRAJU = 'DE' where ID_KONTRAHENTA = {}", regularCustomer);
    const ref order = this->order({{screws, 100}}, regularCustomer), issue = open(type::WZ, {.contractor = regularCustomer});
    db.call("HX_DodajDomDostaweDlaDok", issue, 1, regularCustomer);
    add(issue, {paint});
    const ref marked = add(issue, {cable});
    updatePosition(marked, "AKCYZA = 0, I_KOD_KRAJU_PRZEZ_WYS = 'DE', I_PODLEGA_DEKLARACJI = 1");  // by the person
    realize(order, issue);
    const auto state = [&] {
        return header(issue, "KONTRAHENT") + ", " + lines(issue, "AKCYZA, I_KOD_KRAJU_PRZEZ_WYS, ID_POZ_ZAM > 0") + ", "
               + show(
                   "select (select count(*) from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}), STAN_REALIZ from ZAMOWIENIE where ID_ZAMOWIENIA = {}",
                   issue, order);
    };
    EXPECT_EQ(state(), "Dom i Ogród, 1||null; 0|DE|null; 0||1, 1|Z");
    EXPECT_THAT(ties(1, issue), testing::AllOf(testing::HasSubstr("Dom i Ogród"), testing::HasSubstr("przestaną realizować")));
    give(issue, customer);
    EXPECT_EQ(state(), "Budomex, 0||null; 0|PL|null; 0||null, 0|N");
    EXPECT_EQ(ties(1, issue), "");
    approve(issue);
}

TEST_F(Headers, GoodsOfAnInvoiceGoToTheBuyersUsualAddress)
{
    const auto usual = [&](ref invoice) {
        return show("select count(*) from DOSTAWA a join KONTRAHENT k on k.ID_MIEJSCA_DOSTAWY_DOM = a.ID_MIEJSCA_DOSTAWY"
                    " where a.ID_DOK_MAGAZYNOWEGO = {} and k.ID_KONTRAHENTA = {}",
                    issueOf(invoice), regularCustomer);
    };
    const Terms delivered{.contractor = regularCustomer};
    EXPECT_EQ(usual(biller.invoice({{paint}}, delivered)), "1");
    EXPECT_EQ(usual(biller.invoice({{transport}}, delivered)), "0");
    EXPECT_EQ(usual(biller.invoice({{paint}}, {.type = type::PR, .contractor = regularCustomer})), "0") << "taken at the counter";

    const ref meantForAnother = biller.open();
    biller.add(meantForAnother, {paint});
    EXPECT_EQ(usual(meantForAnother), "0");
    type(meantForAnother, [](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = regularCustomer; });
    EXPECT_EQ(usual(meantForAnother), "1");
    biller.approve(meantForAnother);

    const ref elsewhere = biller.invoice({{paint}}, delivered);
    db.execute("insert into MIEJSCE_DOSTAWY (ID_KONTRAHENTA) values ({})", regularCustomer);
    db.execute("update DOSTAWA set ID_MIEJSCA_DOSTAWY = {} where ID_DOK_MAGAZYNOWEGO = {}", db.lastId(), issueOf(elsewhere));
    EXPECT_EQ(usual(idFrom("HX_PowielDokHandl", mainWarehouse, administrator, elsewhere, TODAY())), "0")
        << "a copy goes where the goods went";
}

TEST_F(Headers, AnApprovedIssueThatGoesBackToItsContractorHasItsAddressBack)
{
    const ref invoice = biller.invoice({{paint}}, {.contractor = regularCustomer}), issue = issueOf(invoice);
    db.call("HX_DodajDomDostaweDlaDok", issue, 1, regularCustomer);
    db.execute("update DOSTAWA set DATA_PLANOWANA = {} where ID_DOK_MAGAZYNOWEGO = {}", TODAY() + 5, issue);
    const auto address = [&] { return show("select * from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", issue); };
    const std::string before = address();
    biller.change(invoice);
    type(invoice, [](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = customer; });
    EXPECT_EQ(address(), "") << "he has none";
    type(invoice, [](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = regularCustomer; });
    biller.approve(invoice);
    EXPECT_EQ(address(), before);
}

TEST_F(Headers, WhatAPersonTypedStaysWhileContractorsComeAndGo)
{
    db.execute("update ARTYKUL set AKCYZA = 1 where ID_ARTYKULU in ({}, {})", paint, cable);
    db.execute("update KONTRAHENT set AKCYZA_ZWOLNIONY = 1, SYM_KRAJU = 'DE' where ID_KONTRAHENTA = {}", regularCustomer);
    const ref issue = open(type::WZ);
    add(issue, {paint});
    updatePosition(add(issue, {cable}), "AKCYZA = 1, I_KOD_KRAJU_PRZEZ_WYS = 'DE', I_PODLEGA_DEKLARACJI = 1");
    const auto marks = [&] { return lines(issue, "AKCYZA, I_KOD_KRAJU_PRZEZ_WYS"); };
    for (auto [contractor, expected] : {std::pair{customer, "0|; 1|DE"}, {regularCustomer, "1|; 1|DE"}, {customer, "0|; 1|DE"}}) {
        give(issue, contractor);
        EXPECT_EQ(marks(), expected);
    }

    give(issue, regularCustomer);
    db.call("HX_DodajDomDostaweDlaDok", issue, 1, regularCustomer);
    db.execute("insert into MIEJSCE_DOSTAWY (ID_KONTRAHENTA) values ({})", regularCustomer);
    const ref site = db.lastId();  // not his usual place
    db.execute("update DOSTAWA set ID_MIEJSCA_DOSTAWY = {}, DATA_PLANOWANA = {} where ID_DOK_MAGAZYNOWEGO = {}", site, TODAY() + 5, issue);
    const auto address = [&] { return show("select * from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", issue); };
    const std::string typed = address();
    give(issue, customer);
    EXPECT_EQ(address(), "") << "he has none";
    give(issue, regularCustomer);
    EXPECT_EQ(address(), typed);

    db.execute("insert into MIEJSCE_DOSTAWY (ID_KONTRAHENTA) values ({})", customer);
    db.execute("update KONTRAHENT set ID_MIEJSCA_DOSTAWY_DOM = {} where ID_KONTRAHENTA = {}", db.lastId(), customer);
    give(issue, customer);
    EXPECT_EQ(show("select m.ID_KONTRAHENTA, DATA_PLANOWANA - {} from DOSTAWA join MIEJSCE_DOSTAWY m using (ID_MIEJSCA_DOSTAWY)"
                   " where ID_DOK_MAGAZYNOWEGO = {}",
                   TODAY(), issue),
              "2|5");

    const auto place = [&] { return db.value<ref>("select ID_MIEJSCA_DOSTAWY from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", issue); };
    give(issue, regularCustomer);
    EXPECT_EQ(place(), site);
    give(issue, customer);
    db.execute("update DOSTAWA set ID_MIEJSCA_DOSTAWY = {} where ID_DOK_MAGAZYNOWEGO = {}", site, issue);
    give(issue, supplier);
    EXPECT_EQ(place(), site) << "the place of another customer was chosen on purpose";
    approve(issue);
    EXPECT_EQ(show("select count(*) from DOSTAWA_ODLOZONA"), "0");
}

TEST_F(Headers, AnOrderKeepsItsPlannedDayWhileContractorsComeAndGo)
{
    const ref order = this->order({{paint}}, regularCustomer);
    db.call("WU_UstawBlokadeNaZamowieniu", order, administrator, 2, false);
    db.call("HX_DodajDomDostaweDlaDok", order, 202, regularCustomer);
    db.execute("update DOSTAWA set DATA_PLANOWANA = {} where ID_ZAMOWIENIA = {}", TODAY() + 5, order);
    const auto planned = [&](ref contractor) {
        auto typed = db.records<WU_ZmienNaglowekZamowienia>("select * from ZAMOWIENIE where ID_ZAMOWIENIA = {}", order).at(0);
        typed.ID_KONTRAHENTA = contractor;
        db.run(call(typed));
        return show("select DATA_PLANOWANA - {} from DOSTAWA where ID_ZAMOWIENIA = {}", TODAY(), order);
    };
    EXPECT_EQ(planned(customer), "") << "he has no address";
    EXPECT_EQ(planned(regularCustomer), "5");
    db.call("WU_UsunBlokadeZamowienia", order, false);
    EXPECT_EQ(show("select count(*) from DOSTAWA_ODLOZONA"), "0");
}

TEST_F(Headers, AnOrderKeepsTypedTermsThatAgreeWithAnothersOwn)
{
    const ref order = this->order({{paint}});
    db.execute("update KONTRAHENT set FORMA_PLATNOSCI = iif(ID_KONTRAHENTA = {}, 'pobranie', 'przelew'), TERMIN_NALEZNOSCI = 7,"
               " PRIORYTET = iif(ID_KONTRAHENTA = {}, 1, 2), DOMYSLNY_RABAT = iif(ID_KONTRAHENTA = {}, -5, 0)",
               regularCustomer, regularCustomer, regularCustomer);
    db.call("WU_UstawBlokadeNaZamowieniu", order, administrator, 2, false);
    const auto terms = [&](const std::function<void(WU_ZmienNaglowekZamowienia&)>& change) {
        auto typed = db.records<WU_ZmienNaglowekZamowienia>("select * from ZAMOWIENIE where ID_ZAMOWIENIA = {}", order).at(0);
        change(typed);
        db.run(call(typed));
        return show("select FORMA_PLATNOSCI, DNI_PLATNOSCI, PRIORYTET_ZAMOWIENIA, RABAT_NARZUT from ZAMOWIENIE where ID_ZAMOWIENIA = {}",
                    order);
    };
    const auto giveTo = [&](ref contractor) { return terms([&](auto& z) { z.ID_KONTRAHENTA = contractor; }); };
    const auto type = [&](text form, int32 priority, decimal discount) {
        return terms([&](auto& z) {
            z.FORMA_PLATNOSCI = form;
            z.DNI_PLATNOSCI = 7;
            z.PRIORYTET_ZAMOWIENIA = priority;
            z.RABAT_NARZUT = discount;
        });
    };
    type("przelew", 2, 0);
    EXPECT_EQ(giveTo(regularCustomer), "pobranie|7|1|-5") << "what came with the former one";
    EXPECT_EQ(giveTo(customer), "przelew|7|2|0");
    type("pobranie", 1, -5);
    EXPECT_EQ(giveTo(regularCustomer), "pobranie|7|1|-5");
    EXPECT_EQ(giveTo(customer), "pobranie|7|1|-5") << "typed";
    db.call("WU_UsunBlokadeZamowienia", order, false);
}

TEST_F(Headers, AnOrderThatGoesAbroadByMistakeKeepsItsGrossPrices)
{
    db.execute("update KONTRAHENT set KONTRAHENTUE = 1 where ID_KONTRAHENTA = {}", regularCustomer);
    const ref order = this->order({{paint}});
    db.call("WU_UstawBlokadeNaZamowieniu", order, administrator, 2, false);
    db.execute(
        "update ZAMOWIENIE set DOK_WAL = 1, SYM_WAL = 'EUR', PRZELICZNIK_WAL = 4, OBLICZANIE_WG_CEN = 'Brutto' where ID_ZAMOWIENIA = {}",
        order);
    db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO = 3.4, CENA_BRUTTO = 4.18, CENA_NETTO_WAL = 0.85, CENA_BRUTTO_WAL = 1.04,"
               " ZNACZNIK_CENY = 'm' where ID_ZAMOWIENIA = {}",
               order);
    const auto priced = [&](ref contractor) {
        auto typed = db.records<WU_ZmienNaglowekZamowienia>("select * from ZAMOWIENIE where ID_ZAMOWIENIA = {}", order).at(0);
        typed.ID_KONTRAHENTA = contractor;
        db.run(call(typed));
        return show("select trim(KOD_VAT), CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL from POZYCJA_ZAMOWIENIA"
                    " where ID_ZAMOWIENIA = {}",
                    order);
    };
    EXPECT_EQ(priced(regularCustomer), "0|3.4|3.4|0.85|0.85");
    EXPECT_EQ(priced(customer), "23|3.4|4.18|0.85|1.04");
    db.call("WU_UsunBlokadeZamowienia", order, false);
}

TEST_F(Headers, GoodsAndPricesGoByTheTypedDay)
{
    setting("DataZakSprzDostawa", "Blokuj");
    setting("FIFO_LIFO", "LIFO");
    const date later =
        db.value<date>("select max(DATA) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = {} and RODZAJ_POZYCJI = 'P'", cement);
    const ref issue = open(type::WZ);
    add(issue, {cement, 40});
    EXPECT_EQ(taken(issue), "40|14");
    give(issue, customer, later - 1);
    EXPECT_EQ(taken(issue) + " " + levels(cement), "40|12 150|40|0");
    give(issue, customer);
    setQuantity(positions(issue)[0], 120);
    EXPECT_REFUSED(give(issue, customer, later - 1), "nie ma wystarczającej ilości");
    EXPECT_EQ(header(issue, "DATA"), show("select {}", TODAY()));
    approve(issue);
}

TEST_F(Headers, ListPricesFollowTheDayAndTypedOnesStay)
{
    constexpr int commercial = 4;
    db.execute("update ARTYKUL set PROMOCJA_OD = {}, PROMOCJA_DO = {}, PROMOCJA_PROCENT = -30 where ID_ARTYKULU = {}", TODAY() - 9,
               TODAY() - 1, paint);
    const ref issue = open(type::WZ), invoice = biller.open(), issueOfInvoice = (biller.add(invoice, {paint}), issueOf(invoice));
    add(issue, {paint});
    db.call("WU_UstawCenyAktualneDM_DH", issue, administrator, +warehouse::ofWarehouse, 0);
    db.call("WU_UstawCenyAktualneDM_DH", invoice, administrator, commercial, 0);
    updatePosition(add(issue, {paint, 1, 55}), "ZNACZNIK_CENY = 'm'");
    const ref order = db.value<ref>(call(WU_DodajZamowienie{.company = company,
                                                            .contractor = customer,
                                                            .warehouse = mainWarehouse,
                                                            .side = 1,
                                                            .day = TODAY(),
                                                            .user = administrator,
                                                            .basis = "Netto"}));
    db.call("WU_DodajAsortymentNaZam", order, administrator, paint, 0, TODAY(), 1);
    const ref advanced = biller.add(invoice, {paint});
    updatePosition(advanced, "ZNACZNIK_CENY = 'k', ID_POZ_ZAM_ZAL = (select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA)");
    for (auto [day, price] : {std::pair{TODAY() - 2, "70"}, {TODAY(), "100"}}) {
        give(issue, customer, day);
        type(invoice, [&](auto& h) { h.DATA_WYSTAWIENIA = h.DATA_SPRZEDAZY = day; });
        EXPECT_EQ(lines(issue, "CENA_NETTO") + ", " + lines(issueOfInvoice, "CENA_NETTO"), std::string(price) + "; 55, " + price + "; 100")
            << "what an order says stands on its advance too";
        auto typed = db.records<WU_ZmienNaglowekZamowienia>("select * from ZAMOWIENIE where ID_ZAMOWIENIA = {}", order).at(0);
        typed.DATA = day;
        db.run(call(typed));
        EXPECT_EQ(show("select CENA_NETTO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", order), price);
    }
    cancel(issue);
    biller.cancel(invoice);
    db.call("WU_UsunBlokadeZamowienia", order, false);
}

TEST_F(Headers, AMendedSlipLeavesNoTrace)
{
    setting("DataZakSprzDostawa", "Blokuj");
    setting("FIFO_LIFO", "LIFO");
    const date earlier =
        db.value<date>("select max(DATA) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU = {} and RODZAJ_POZYCJI = 'P'", cement) - 1;
    using Typed = HX_ZmienNaglowekDokHandl;
    const auto otherDay = [&](Typed& h) { h.DATA_WYSTAWIENIA = h.DATA_SPRZEDAZY = earlier; };
    const auto otherBuyer = [](Typed& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = regularCustomer; };
    const auto triangular = [](Typed& h) { h.TROJSTRONNY_UE = 1; };
    const auto otherMode = [](Typed& h) { h.OBLICZANIE_WG_CEN = h.OBLICZANIE_WG_CEN == "Netto" ? "Brutto" : "Netto"; };
    struct Case {
        text name;
        Terms terms;
        std::function<void(Typed&)> slip;
    };
    for (const Case& c : {
             Case{"day", {}, otherDay},
             Case{"day of a discounted sale by gross prices", {.mode = "Brutto", .discount = -10}, otherDay},
             Case{"buyer", {}, otherBuyer},
             Case{"buyer abroad", {.type = type::FUE, .currency = "EUR"}, otherBuyer},
             Case{"triangular purchase", {.type = type::FZUE, .currency = "EUR"}, triangular},
             Case{"mode", {}, otherMode},
             Case{"mode of a purchase in a currency", {.type = type::FZ, .currency = "EUR"}, otherMode},
         }) {
        SCOPED_TRACE(c.name);
        const ref invoice = biller.open(c.terms);
        for (ref article : {cement, paint}) biller.add(invoice, {article, 3});
        db.call("WU_UstawCenyAktualneDM_DH", invoice, administrator, 2, 0);
        const auto state = [&] {
            std::string all = of(invoice, "ID_KONTRAHENTA, DATA_WYSTAWIENIA, OBLICZANIE_WG_CEN", "DOKUMENT_HANDLOWY");
            for (ref document : biller.documents(invoice))
                all += "\n" + header(document, "ID_KONTRAHENTA, DATA, BRUTTO_NETTO") + "\n" + taken(document) + "\n"
                       + lines(document, "KOD_VAT, CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, RABAT, RABAT2, ZNACZNIK_CENY");
            return all;
        };
        const auto put = [&](const Typed& typed) {
            db.run(call(typed));
            db.call("HX_PrzeliczPozDokAlgorytmem", invoice, 2, typed.OBLICZANIE_WG_CEN, "");
        };
        const std::string before = state();
        const auto right = db.records<Typed>("select * from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", invoice).at(0);
        Typed wrong = right;
        c.slip(wrong);
        put(wrong);
        EXPECT_NE(state(), before);
        put(right);
        EXPECT_EQ(state(), before);
        biller.cancel(invoice);
    }
}

TEST_F(Headers, EveryIssueHasADayForItsInvoice)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('u', 0, {}, 'DMDniDoFaktury', '7')", administrator);
    const auto due = [&](ref issue) { return header(issue, "DATA_DH_WYMAGANA - DATA"); };
    const ref invoice = biller.invoice({{cement}}), issue = issueOf(invoice);
    set(invoice, "DATA_DH_WYMAGANA = 0", "DOKUMENT_MAGAZYNOWY");  // as older files have it
    biller.remove(invoice, true);
    EXPECT_EQ(due(issue), "7");
    EXPECT_EQ(due(idFrom("HX_PowielDokMagazynowy", company, issue, TODAY() + 3, administrator)), "7");
    change(issue);
    give(issue, customer, TODAY() - 1);
    approve(issue);
    EXPECT_EQ(due(issue), "7");
}

TEST_F(Headers, AReverseChargeEndsWithItsBuyerAndItsMark)
{
    const ref invoice = biller.open({.contractor = customer});
    biller.add(invoice, {cement});
    biller.add(invoice, {paint});
    const auto charge = [&] {
        type(invoice, [](auto& h) { h.ODWROTNY = 1; });
        db.call("HX_UstawOdwrotneObciazenie", invoice, 0);
        EXPECT_EQ(codes(invoice), "--|20|20; 23|100|123");
    };
    charge();
    type(invoice, [](auto& h) { h.ODWROTNY = 0; });
    EXPECT_EQ(codes(invoice), "23|20|24.6; 23|100|123") << "a mistaken tick";
    charge();
    type(invoice, [](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = regularCustomer; });
    EXPECT_EQ(codes(invoice) + " " + of(invoice, "ODWROTNY"), "23|20|24.6; 23|100|123 0") << "he pays no VAT";

    type(invoice, [](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = customer; });
    charge();
    biller.approve(invoice);
    db.execute("update KONTRAHENT set VAT_CZYNNY = 0 where ID_KONTRAHENTA = {}", customer);
    const ref copy = idFrom("HX_PowielDokHandl", mainWarehouse, administrator, invoice, TODAY());
    EXPECT_EQ(codes(copy) + " " + of(copy, "ODWROTNY"), "23|20|24.6; 23|100|123 0") << "a copy for one who no longer pays VAT";
    biller.cancel(copy);
}

TEST_F(Headers, ACopyTakesNoRateThatWasTypedForTheOriginal)
{
    db.execute("update KURS_WALUTY set KURS = 4");
    const ref invoice = biller.open({.currency = "EUR", .rate = 7});
    set(invoice, "ID_BANKU = -2");
    biller.add(invoice, {paint, 1, 100});
    biller.approve(invoice);
    EXPECT_EQ(of(invoice, "WARTOSC_NETTO"), "700");
    const ref copy = idFrom("HX_PowielDokHandl", mainWarehouse, administrator, invoice, TODAY());
    EXPECT_EQ(of(copy, "PRZELICZNIK_WAL, PRZELICZNIK_WAL_PZ, ID_BANKU") + " " + codes(copy), "4|4|0 0|400|400");
    biller.cancel(copy);
}

TEST_F(Headers, AMistakenReverseChargeLeavesTheAgreedPrices)
{
    for (const Terms& terms : {Terms{.mode = "Brutto"}, Terms{.mode = "Netto"}, Terms{.mode = "Brutto", .currency = "EUR", .rate = 4.3}}) {
        const ref invoice = biller.open(terms);
        set(invoice, "DOK_WAL_KRAJOWY = DOK_WAL");
        for (decimal gross : {1.04, 19.99, 24.6, 100.02}) {
            const decimal net = money(gross / 1.23);
            updatePosition(biller.add(invoice, {cement}),
                           sqlText("KOD_VAT = '23', CENA_NETTO = {}, CENA_BRUTTO = {}, CENA_NETTO_WAL = {}, CENA_BRUTTO_WAL = {}", net,
                                   gross, terms.currency.empty() ? 0 : net, terms.currency.empty() ? 0 : gross));
        }
        const auto prices = [&] {
            return lines(issueOf(invoice), "trim(KOD_VAT), CENA_NETTO, CENA_BRUTTO, CENA_NETTO_WAL, CENA_BRUTTO_WAL, CENA_UZGODNIONA");
        };
        const std::string agreed = prices();
        for (int times : {1, 2}) {
            type(invoice, [](auto& h) { h.ODWROTNY = 1; });
            db.call("HX_UstawOdwrotneObciazenie", invoice, 0);
            EXPECT_TRUE(prices().starts_with("--|0.85|0.85|")) << prices();
            type(invoice, [](auto& h) { h.ODWROTNY = 0; });
            EXPECT_EQ(prices(), agreed) << times;
        }
        biller.cancel(invoice);
    }
}

TEST_F(Headers, ATriangularTradeThatWasTickedByMistakeIsTaxedAsBefore)
{
    for (const auto& [type, article, code, ticked] : {std::tuple{type::FUE, paint, "0", "0"}, {type::FZUE, soldOut, "23", "0"}}) {
        const ref invoice = biller.open({.type = type, .currency = "EUR"});
        updatePosition(biller.add(invoice, {article, 1, 10}), sqlText("KOD_VAT = {}", code));
        const auto tick = [&](byte mark) {
            this->type(invoice, [&](auto& h) { h.TROJSTRONNY_UE = mark; });
            return codes(invoice).substr(0, std::string(mark ? ticked : code).size() + 1);
        };
        EXPECT_EQ(tick(1), std::string(ticked) + "|");
        EXPECT_EQ(tick(0), std::string(code) + "|");
        biller.cancel(invoice);
    }
}

TEST_F(Headers, AnIssueThatWasOnlyAttachedStaysWithWhomItWasIssuedTo)
{
    const ref issued = issue({{paint}}, {.contractor = customer}), invoice = biller.open({.contractor = customer});
    biller.add(invoice, {screws, 100});
    db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issued, administrator);
    EXPECT_THAT(ties(4, invoice), testing::HasSubstr("pozostaną wystawione na niego: " + number(issued)));
    type(invoice, [](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = regularCustomer; });
    EXPECT_EQ(of(invoice, "group_concat(ID_KONTRAHENTA)", "DOKUMENT_MAGAZYNOWY"), "2,4");
    biller.approve(invoice);
    EXPECT_EQ(of(invoice, "group_concat(ID_KONTRAHENTA)", "DOKUMENT_MAGAZYNOWY"), "2,4");
}

TEST_F(Headers, GrossAndNetPricesComeBackWithTheirMode)
{
    const ref invoice = biller.open({.mode = "Brutto"});
    for (decimal price : {0.03, 0.1, 1.99, 10.01, 19.99, 100.02}) biller.add(invoice, {screws, 10, price});
    const std::string before = codes(invoice), sums = show("call QZ_SumujDokumentHandlowy({}, 's', 'Brutto', 1)", invoice);
    for (text mode : {"Netto", "Brutto"}) db.call("HX_PrzeliczPozDokAlgorytmem", invoice, 2, mode, "");
    EXPECT_EQ(codes(invoice), before);
    EXPECT_EQ(show("call QZ_SumujDokumentHandlowy({}, 's', 'Brutto', 1)", invoice), sums);
    biller.cancel(invoice);
}

TEST_F(Headers, TheTaxOfAPurchaseFollowsTheDayOfItsInvoice)
{
    const date today = TODAY();
    const auto taxed = [&](ref invoice) { return of(invoice, sqlText("DATA_VAT - {}", today), "INTER_DOK_VAT"); };
    const auto receive = [&](ref invoice, int later) {
        biller.change(invoice);
        type(invoice, [&](auto& h) { h.DATA_OTRZYMANIA = today + later; });
        biller.approve(invoice);
    };
    const ref invoice = biller.invoice({{paint}}, {.type = type::FZ});
    for (int later : {40, 20, 0}) {
        receive(invoice, later);
        EXPECT_EQ(taxed(invoice), std::to_string(later));
    }
    biller.change(invoice);
    db.call("HX_KopiaDataVAT_DokMag", invoice, issueOf(invoice), today + 7, date(), 1, "");
    biller.approve(invoice);
    receive(invoice, 3);
    EXPECT_EQ(taxed(invoice), "7") << "set by a person";
}

TEST_F(Headers, ASaleTookPlaceWhenItsLastGoodsLeft)
{
    const date today = TODAY();
    const auto move = [&](ref goods, date day) {
        change(goods);
        db.execute("update DOKUMENT_MAGAZYNOWY set DATA = {}, DATA_VAT = {} where ID_DOK_MAGAZYNOWEGO = {}", day, day, goods);
        approve(goods);
    };
    const ref first = issue({{cement}}, {.day = today - 9}), second = issue({{paint}}, {.day = today - 8}),
              invoice = biller.invoiceOf({first, second});
    const auto sold = [&] { return of(invoice, sqlText("{} - DATA_SPRZEDAZY", today)); };
    EXPECT_EQ(sold(), "8");
    move(second, today - 5);
    EXPECT_EQ(sold(), "5");
    move(first, today - 6);
    EXPECT_EQ(sold(), "5");
}

TEST_F(Headers, ATypedRateServesTheNextDocumentsOfADayThatHasNone)
{
    const date day = TODAY() - 1;  // as `open` has it
    db.execute("delete from KURS_WALUTY");
    const auto listed = [&] { return show("select KURS from KURS_WALUTY where SYM_WALUTY = 'EUR' and DATA = {}", day); };
    const ref ordered = order({{paint}}, supplier);
    db.call("WU_UstawBlokadeNaZamowieniu", ordered, administrator, 2, false);
    auto planned = approvalOf(orders::readOrder(db, ordered));
    planned.inCurrency = true;
    planned.currency = "EUR";
    planned.rate = 4;
    planned.rateDay = day;
    db.run(call(planned));
    EXPECT_EQ(listed(), "") << "an order's rate is its own";
    const ref given = biller.open({.currency = "EUR", .rate = 43});
    set(given, sqlText("DATA_KURS_WAL_PZ = {}", day));
    biller.add(given, {paint});
    EXPECT_EQ(listed(), "") << "it may still be given up";
    biller.approve(given);
    EXPECT_EQ(listed(), "43");
    biller.invoice({{paint}}, {.currency = "EUR", .rate = 4.5});
    EXPECT_EQ(listed(), "43");
    biller.change(given);
    type(given, [](auto& h) { h.PRZELICZNIK_WAL = h.PRZELICZNIK_WAL_PZ = 4.3; });
    set(given, "PRZELICZNIK_WAL_VAT = 4.3", "DOKUMENT_MAGAZYNOWY");
    biller.approve(given);
    EXPECT_EQ(listed(), "4.3") << "it was mistyped";
    EXPECT_EQ(prices::rateOn(db, "EUR", day + 7), 0) << "no rate of another week";
    biller.remove(given);
    EXPECT_EQ(listed(), "");
}

TEST_F(Headers, TheRateMovesWithTheTaxPoint)
{
    const date may = dateOf(2024, 5, 29), june = dateOf(2024, 6, 12);
    db.execute("update KURS_WALUTY set KURS = iif(DATA < {}, 4, 5)", dateOf(2024, 6, 1));
    const ref invoice = biller.invoice({{paint, 1, 100}}, {.type = type::FZ, .day = may, .currency = "EUR", .rate = 4});
    for (const auto& [day, entry] : {std::pair{june, "500|115"}, {may, "400|92"}}) {
        biller.change(invoice);
        type(invoice, [&](auto& h) { h.DATA_OTRZYMANIA = day; });
        biller.approve(invoice);
        EXPECT_EQ(of(invoice, "DATA_VAT, NETTO, VAT", "INTER_DOK_VAT"), shown(Rows::of(day)) + "|" + entry);
    }
}

TEST_F(Headers, UnionTradeIsTaxedWithItsInvoice)
{
    const date may = dateOf(2024, 5, 20);
    for (const auto& [type, issued, day] : {std::tuple{type::FUE, dateOf(2024, 6, 10), dateOf(2024, 6, 10)},
                                            {type::FUE, dateOf(2024, 6, 25), dateOf(2024, 6, 15)},
                                            {type::FZUE, dateOf(2024, 5, 28), dateOf(2024, 5, 28)},
                                            {type::FZUE, dateOf(2024, 6, 25), dateOf(2024, 6, 15)}}) {
        const bool sale = type == type::FUE;
        const ref goods = sale ? issue({{paint}}, {.day = may}) : receipt({{paint}}, {.day = may});
        const ref invoice = biller.open({.type = type, .day = issued, .currency = "EUR"});
        set(invoice, sqlText("DATA_OTRZYMANIA = {}", dateOf(2024, 7, 5)));
        db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, goods, administrator);
        biller.approve(invoice);
        EXPECT_EQ(of(invoice, "DATA_VAT", "INTER_DOK_VAT"), shown(Rows::of(day))) << (sale ? "sale " : "purchase ") << isoDate(issued);
    }
}

TEST_F(Headers, AFarmersInvoiceOverAReceiptBearsHisRate)
{
    const ref received = open(type::PZ, {.contractor = supplier});
    add(received, {paint, 1, 100});
    const auto change = [&](text former, text present) { db.call("HX_ZmienVatDlaTypuDokHandl", received, former, present, TODAY()); };
    change("", "FR");
    EXPECT_EQ(lines(received, "KOD_VAT, CENA_BRUTTO"), "7|107");
    change("FR", "FZ");
    EXPECT_EQ(lines(received, "KOD_VAT, CENA_BRUTTO"), "23|123");
    const auto invoice = db.value<ref>(call(QZ_DodajDokumentHandlowy{.type = type::FR,
                                                                     .number = "1/RR",
                                                                     .numberingMode = 2,
                                                                     .paymentForm = "przelew",
                                                                     .issueDay = TODAY(),
                                                                     .saleDay = TODAY(),
                                                                     .contractor = supplier,
                                                                     .mode = "Netto",
                                                                     .document = received,
                                                                     .user = administrator}));
    approve(received);
    EXPECT_EQ(totals(invoice), "100|107|107");
}

TEST_F(Headers, WhoBelongsToTheFirmOwesNothing)
{
    db.execute("update KONTRAHENT set WEWNETRZNY = 1 where ID_KONTRAHENTA = {}", regularCustomer);
    const auto buyers = [&](ref invoice, std::initializer_list<ref> all) {
        std::string marks;
        for (ref buyer : all) {
            type(invoice, [&](auto& h) { h.ID_KONTRAHENTA = h.ID_PLATNIKA = buyer; });
            marks += of(invoice, "WEWNETRZNY");
        }
        return marks;
    };
    const ref invoice = biller.open({.contractor = customer});
    biller.add(invoice, {paint});
    EXPECT_EQ(buyers(invoice, {regularCustomer, customer, regularCustomer}), "101");
    biller.approve(invoice);
    EXPECT_EQ(of(invoice, "POZOSTALO") + payments(invoice), "0");
    EXPECT_EQ(of(biller.invoice({{paint}}, {.contractor = regularCustomer}), "WEWNETRZNY, POZOSTALO"), "1|0");
}

TEST_F(Headers, ANewSaleSaysHowTheFirmOwesItsVat)
{
    const auto marks = [&](ref invoice) { return of(invoice, "MP, METODA_KASOWA"); };
    const auto tax = [&](bool smallTaxpayer, bool cashMethod) {
        db.execute("update FIRMA set MP = {}, METODA_KASOWA = {}", smallTaxpayer, cashMethod);
    };
    tax(true, true);
    const ref sale = biller.invoice({{transport}}), pattern = biller.invoice({{transport}}, {.registration = 4});
    EXPECT_EQ(marks(sale) + " " + marks(biller.invoice({{transport}}, {.type = type::FZ})), "1|1 0|0");
    tax(true, false);
    const ref copy = idFrom("HX_PowielDokHandl", mainWarehouse, administrator, sale, TODAY());
    EXPECT_EQ(marks(copy), "1|0");
    biller.cancel(copy);
    tax(false, false);
    EXPECT_EQ(marks(db.value<ref>(call(WU_GenerujDokSeryjne{.user = administrator, .pattern = pattern, .day = TODAY()}))), "0|0");
    EXPECT_EQ(marks(sale), "1|1") << "what was issued stands";
}

TEST_F(Headers, AFarmerGetsHisRefundWhateverIsMarked)
{
    const ref invoice = biller.open({.type = type::FR, .contractor = supplier});
    biller.add(invoice, {soldOut, 10, 10});
    type(invoice, [](auto& h) { h.ODWROTNY = 1; });
    biller.approve(invoice);
    EXPECT_EQ(totals(invoice), "100|123|123");
}
