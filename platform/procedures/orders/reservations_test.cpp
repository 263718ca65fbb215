#include "platform/procedures/orders/pricing.hpp"
#include "platform/sample/invoices.hpp"
#include "platform/testing/fixture.hpp"

using namespace sample;

namespace {
struct Realization : CheckedCompany {
    // As the realization window leads it; answers the message.
    std::string realize(ref order, ref document, const std::string& chosen = "DO_REALIZACJI")
    {
        db.execute("update ZAMOWIENIE set FLAGA_STANU = 5, SEMAFOR = {} where ID_ZAMOWIENIA = {}", administrator, order);
        db.call("WU_AutoRezerwacja", order, "FIFO", 3);
        db.execute("update POZYCJA_ZAMOWIENIA set DO_REZ_USER = DO_REZ_POP, DO_REALIZACJI = " + chosen + " where ID_ZAMOWIENIA = {}",
                   order);
        for (auto [position] : db.select<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", order))
            mark(201, position);
        Value message, code;
        db.run(sqlText("&code = call WU_DodajPozycjeZamowieniaNaDok({}, {}, {}, 1, 1, {}, &message[OUT])", order, document, TODAY(),
                       administrator),
               [&](text name) { return name == "code" ? &code : &message; });
        return textOf(message);
    }
    void correctDelivery(ref delivery)
    {
        const ref receipt =
            db.value<ref>("select ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", delivery);
        const ref correction = idFrom("HX_DodajKorekteDokMag", receipt, TODAY(), administrator, 0);
        updatePosition(positions(correction)[0], "CENA_NETTO = 70");
        db.call("HX_ZatwierdzKorekteDokMag", correction, TODAY(), "", "", administrator);
    }
    // "state|lock: realized|reserved; …"
    std::string state(ref order)
    {
        return show("select STAN_REALIZ, FLAGA_STANU from ZAMOWIENIE where ID_ZAMOWIENIA = {}", order) + ": "
               + show("select ZREALIZOWANO, ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} order by ID_POZYCJI_ZAMOWIENIA",
                      order);
    }
};
}

TEST_F(Realization, OnAnEarlierDayTakesNoGoodsThatCameLater)
{
    db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'DataZakSprzDostawa', 'Blokuj')");
    db.execute("update ARTYKUL set ZASADA_ZDEJMOWANIA_ZE_STANU = 'LIFO' where ID_ARTYKULU = {}", paint);
    receipt({{paint, 5, 61}});
    const ref ordered = order({{paint, 5}}), issue = open(type::WZ, {.day = TODAY() - 1});
    EXPECT_EQ(realize(ordered, issue), "");
    EXPECT_EQ(taken(issue), "5|60") << "although the others were reserved";
    approve(issue);
}

TEST_F(Realization, AnOrderTakesOnlyTheDeliveryThatWasChosen)
{
    const ref later = positions(receipt({{paint, 20, 65}}))[0], ordered = order({{cement, 1}});
    const auto edit = [&](const std::function<void(const Zamowienie&)>& work) {
        db.call("WU_UstawBlokadeNaZamowieniu", ordered, administrator, 2, false);
        db.atomic([&] {
            work(orders::openOrder(db, ordered));
            orders::approve(db, ordered);
        });
    };
    const auto held = [&] {
        return show("select r.ZAREZERWOWANO, p.CENA_NETTO from TABELA_POWIAZAN_ZAMOWIEN r join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                    " using (ID_POZ_DOK_MAG) where r.REZ_REALIZ = 1 and r.ID_ZAMOWIENIA = {} and p.ID_ARTYKULU = {}",
                    ordered, paint);
    };
    ref position;
    edit([&](const Zamowienie& z) {
        position = orders::addPosition(db, z, orders::proposed(db, z, paint, Quantity::inUsualUnits(12)), later);
    });
    EXPECT_EQ(held(), "12|65");
    const ref wz = open(type::WZ);
    realize(ordered, wz, "iif(ID_ARTYKULU = 4, 5, 0)");
    EXPECT_EQ(taken(wz), "5|65");
    approve(wz);
    EXPECT_EQ(held(), "7|65") << "the rest stays where it was";
    EXPECT_REFUSED(edit([&](const Zamowienie& z) {
                       orders::changePosition(db, position, orders::proposed(db, z, paint, Quantity::inUsualUnits(21)));
                   }),
                   "Wybrana dostawa nie zawiera");
    db.call("WU_UsunBlokadeZamowienia", ordered, true);
    remove(wz);
    db.call("WU_UstawStanZamowien", ordered, administrator, company, "Y");
    EXPECT_EQ(held(), "");
    db.call("WU_PrzywrocStanZamowien", ordered, administrator, company, "Y");
    EXPECT_EQ(held(), "12|65");
    correctDelivery(later);
    EXPECT_EQ(held(), "12|70") << "also when the delivery was corrected";
    db.call("WU_UstawStanZamowien", ordered, administrator, company, "Y");
    db.call("WU_PrzywrocStanZamowien", ordered, administrator, company, "Y");
    EXPECT_EQ(held(), "12|70");
}

TEST_F(Realization, PartOfAPackGoesInPiecesWhereTheirPriceMakesTheSameValue)
{
    const auto shared = [&](decimal pieces, bool divisible, decimal price = 20.5) {
        db.execute("update JEDNOSTKA set PODZIELNA = {} where SKROT = 'op' and ID_ARTYKULU = {}", divisible, screws);
        const ref ordered = order({{screws, 300}}), wz = open(type::WZ);
        db.execute("update POZYCJA_ZAMOWIENIA set JEDNOSTKA = 'op', PRZELICZNIK = 100, CENA_NETTO = {},"
                   " CENA_BRUTTO = round({} * 1.23 + 0.0001, 2) where ID_ZAMOWIENIA = {}",
                   price, price, ordered);
        db.call("WU_SumujZamowienie", ordered);
        EXPECT_EQ(realize(ordered, wz, sqlText("{}", pieces)), "");
        const std::string line = lines(wz, "ILOSC, JEDNOSTKA, PRZELICZNIK, CENA_NETTO, CENA_BRUTTO");
        cancel(wz);
        return line;
    };
    EXPECT_EQ(shared(200, false), "200|op|100|20.5|25.22");
    EXPECT_EQ(shared(141, false, 21), "141|szt|1|0.21|0.26");
    EXPECT_EQ(shared(150, true, 21), "150|szt|1|0.21|0.26") << "as the stock counts whole pieces";
    EXPECT_EQ(shared(141, false), "141|op|100|20.5|25.22") << "28.91, not 29.61";
    EXPECT_EQ(shared(141, false, 0.4), "141|op|100|0.4|0.49") << "a piece would cost nothing";
}

// By hand: 200.00 and 46.00 VAT, where a piece at 0.25 makes 250.00; 180.00 and 41.40; 220.00 and 50.60.
TEST_F(Realization, AnOrdersLineIsOneRowOfAReceiptUnlessThatWouldMissItByAZloty)
{
    receipt({{screws, 5000}, {cable, 5000}});
    for (const auto& [article, quantity, pack, net, discount, worth, rows] :
         {std::tuple(screws, 1000, 1, 0.2, 0, "246", "600|0.25|0; 400|0.24|0"),
          {screws, 1000, 1, 0.2, -10, "221.4", "140|0.25|-10; 860|0.24|-10"},
          {screws, 1000, 1, 0.2, 10, "270.6", "530|0.25|10; 470|0.24|10"},
          {cable, 1000, 1, 0.2, 0, "250", "1000|0.25|0"},
          {screws, 7, 1, 1.11, 0, "9.59", "7|1.37|0"},
          {screws, 248, 1, 0.2, 0, "62", "248|0.25|0"},  // off by 99 grosze
          {screws, 250, 1, 0.2, 0, "61.5", "150|0.25|0; 100|0.24|0"},
          {screws, 250, 12, 1.11, 0, "28.54", "250|1.37|0"}}) {
        const ref ordered = order({{article, decimal(quantity), net}});
        db.execute(
            "update POZYCJA_ZAMOWIENIA set NARZUT = {}, PRZELICZNIK = {}, JEDNOSTKA = iif({} = 1, JEDNOSTKA, 'tuzin') where ID_ZAMOWIENIA = {}",
            discount, pack, pack, ordered);
        db.call("WU_SumujZamowienie", ordered);
        InvoiceClerk biller(db);
        const ref sold = biller.open({.type = type::PR, .paymentForm = "gotówka"});
        db.call("WU_RealizacjaZamowieniawCalosci", show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA = {}", ordered), sold, company,
                mainWarehouse, administrator);
        EXPECT_EQ(show("select ILOSC, CENA_BRUTTO, RABAT from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", sold), rows);
        biller.approve(sold);
        EXPECT_EQ(show("select WARTOSC_BRUTTO from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", sold), worth);
        EXPECT_EQ(state(ordered), "Z|0: " + std::to_string(quantity) + "|0");
    }
}

// Ten bags at 20.00, whichever way they reach the invoice.
TEST_F(Realization, AnOrdersPositionsGetTheUsualDiscountOnce)
{
    const struct {
        text setting;
        decimal usual, ordered, onInvoice;
        text worth;
        decimal threshold = 0;  // that the invoice reaches
    } cases[] = {
        {"Nie", -10, 0, -10, "200"},   {"Tak", -10, 0, -10, "200"},     {"Tak", -5, -5, -5, "190"},       {"Żadnych", -5, -5, -5, "190"},
        {"Tak", -5, -14.5, -5, "171"},  // his own discount and the usual one made one on the order
        {"Nie", -10, 0, -3, "194"},    {"Nie", -10, -10, -3, "180"},    {"Tak", -10, -10, -3, "174.6"},   {"Żadnych", -10, 0, -3, "200"},
        {"Tak", 0, -5, -5, "190"},     {"Nie", -10, 0, -10, "196", -2}, {"Tak", -5, -5, -5, "186.2", -2},
    };
    InvoiceClerk biller(db);
    const auto ontoInvoice = [&](ref ordered, const Terms& terms) {
        const ref invoice = biller.open(terms);
        db.call("WU_RealizacjaZamowieniawCalosci", show("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA = {}", ordered), invoice, company,
                mainWarehouse, administrator);
        return invoice;
    };
    const auto overIssue = [&](ref ordered, const Terms& terms) {
        const ref issued = open(type::WZ), invoice = biller.open(terms);
        realize(ordered, issued);
        approve(issued);
        db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, issued, administrator);
        return invoice;
    };
    receipt({{cement, 1000}});
    for (const auto& c : cases) {
        db.execute("update KONTRAHENT set DOMYSLNY_RABAT = {} where ID_KONTRAHENTA = {}", c.usual, customer);
        db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'RabatDokHZam', {})", c.setting);
        const auto place = [&] {
            const ref ordered = order({{cement, 10, 20}});
            db.execute("update POZYCJA_ZAMOWIENIA set NARZUT = {} where ID_ZAMOWIENIA = {}", c.ordered, ordered);
            db.call("WU_SumujZamowienie", ordered);
            return ordered;
        };
        const auto discounted = [&](ref invoice) {
            const int firstNew = c.threshold == 0;  // that reaches them all
            db.call("HX_RabatDokumentuNaPozycje", invoice, 0, c.onInvoice, firstNew, c.threshold);
            return invoice;
        };
        const auto worth = [&](ref invoice) {
            return show("select position_value(CENA_NETTO, RABAT, RABAT2, 2, ILOSC, PRZELICZNIK) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
                        " where ID_DOK_HANDLOWEGO = {}",
                        invoice);
        };
        const std::string name = sqlText("{} {} {} {} {}", c.setting, c.usual, c.ordered, c.onInvoice, c.threshold);
        const ref direct = discounted(ontoInvoice(place(), {.discount = c.onInvoice}));
        biller.approve(direct);
        EXPECT_EQ(worth(direct), c.worth) << name;
        const ref later = discounted(overIssue(place(), {.discount = c.onInvoice}));
        biller.approve(later);
        EXPECT_EQ(worth(later), c.worth) << name << " over an issue";
        const ref advance = discounted(ontoInvoice(place(), {.discount = c.onInvoice, .registration = 3}));
        biller.approve(advance, 100);
        EXPECT_EQ(worth(biller.finalInvoice(advance)), c.worth) << name << " after an advance";
    }
}

TEST_F(Realization, TheNextInvoiceOfAnIssueTakesOverADiscountThatAnOrderHadGivenToSomeOfIt)
{
    const ref ordered = order({{cement, 10, 20}}), issued = open(type::WZ);
    db.execute("update POZYCJA_ZAMOWIENIA set NARZUT = -10 where ID_ZAMOWIENIA = {}", ordered);
    db.call("WU_SumujZamowienie", ordered);
    realize(ordered, issued);
    add(issued, {paint, 2, 100});
    approve(issued);
    InvoiceClerk biller(db);
    const auto shownOf = [&](ref invoice) {
        return show("select NARZUT_RABAT, WARTOSC_NETTO from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", invoice);
    };
    const ref first = biller.invoiceOf({issued}, {.discount = -10});
    EXPECT_EQ(shownOf(first), "-10|360");
    biller.remove(first, true);
    EXPECT_EQ(shownOf(biller.invoiceOf({issued})), "-10|360");
}

TEST_F(Realization, AnotherDeliveryCanBeChosenForAnOrder)
{
    const ref pz = receipt({{paint, 20, 65}}), later = positions(pz)[0], ordered = order({{paint, 12}});
    const ref position = db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", ordered);
    const auto choose = [&](ref delivery, bool givenUp = false) {
        db.call("WU_UstawBlokadeNaZamowieniu", ordered, administrator, 2, false);
        db.atomic([&] {
            const Zamowienie z = orders::openOrder(db, ordered);
            orders::Position same = orders::proposed(db, z, paint, Quantity::inUsualUnits(12));
            same.toReserve = 12;
            orders::changePosition(db, position, same, delivery);
            if (givenUp) orders::cancelEdit(db, orders::readOrder(db, ordered));
            else orders::approve(db, ordered);
        });
        return show("select r.ZAREZERWOWANO, p.CENA_NETTO from TABELA_POWIAZAN_ZAMOWIEN r join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                    " using (ID_POZ_DOK_MAG) where r.REZ_REALIZ = 1 and r.ID_ZAMOWIENIA = {}",
                    ordered);
    };
    EXPECT_EQ(choose(later), "12|65");
    EXPECT_EQ(choose(0), "12|65");
    EXPECT_EQ(choose(-1, true), "12|65");
    EXPECT_EQ(choose(-1), "12|60");
    EXPECT_REFUSED(choose(positions(receipt({{paint, 2}}))[0]), "nie zawiera");
    db.call("WU_UsunBlokadeZamowienia", ordered, true);
    EXPECT_REFUSED(choose(positions(receipt({{cement, 20}}))[0]), "innego artykułu");
    db.call("WU_UsunBlokadeZamowienia", ordered, true);

    choose(later);
    db.call("WU_WycofajRezerwacjeDlaZaznZamowien", ordered, administrator);
    EXPECT_EQ(orders::withoutChosenDelivery(db, ordered), "");
    remove(pz);
    EXPECT_EQ(orders::withoutChosenDelivery(db, ordered), "Farba akrylowa biała 10 l");
}

TEST_F(Realization, OnlyReservationsOfTheChosenDeliveryMoveToItsOrder)
{
    const ref later = positions(receipt({{paint, 20, 65}}))[0], first = order({{paint, 45}}), second = order({{cement, 1}});
    const auto positionOf = [&](ref id) {
        return db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {} and ID_ARTYKULU = {}", id,
                             paint);
    };
    const auto held = [&] { return show("select ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_ARTYKULU = {} order by 1", paint); };
    db.call("WU_UstawBlokadeNaZamowieniu", second, administrator, 2, false);
    db.atomic([&] {
        const Zamowienie z = orders::openOrder(db, second);
        orders::addPosition(db, z, orders::proposed(db, z, paint, Quantity::inUsualUnits(12)), later);
        orders::approve(db, second);
    });
    db.call("WU_UstawStanZamowien", second, administrator, company, "Y");
    const ref wz = open(type::WZ);
    add(wz, {paint, 13}, later);
    db.call("WU_PrzywrocStanZamowien", second, administrator, company, "Y");
    cancel(wz);
    ASSERT_EQ(held(), "2; 45");  // of which 5 on the chosen delivery, where 13 are free
    const auto move = [&] {
        db.call("WU_ZapiszPozycjeDoPrzeniesieniaRezerwacji", positionOf(first), positionOf(second), 8, administrator);
        db.call("WU_PrzeniesRezerwacjewgKierunku", positionOf(first), administrator, true);
    };
    move();
    EXPECT_EQ(held(), "7; 40");
    EXPECT_REFUSED(move(), "na innej dostawie");
}

TEST_F(Realization, AnEditThatIsGivenUpReturnsWhatItMovedAndTellsWhatItLost)
{
    const ref first = order({{paint, 25}}), second = order({{paint, 10}}), third = order({{paint, 15}});
    const auto positionOf = [&](ref id) {
        return db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", id);
    };
    const auto change = [&](ref id) { db.call("WU_UstawBlokadeNaZamowieniu", id, administrator, 2, false); };
    const auto giveUp = [&](ref id) { return shown(db.call("WU_UsunBlokadeZamowienia", id, true)); };
    const auto held = [&] { return state(first) + "; " + state(second) + "; " + state(third); };
    const std::string before = held();
    for (auto [edited, listed] : {std::pair(third, first), std::pair(second, third)}) {
        change(edited);
        db.call("WU_ZapiszPozycjeDoPrzeniesieniaRezerwacji", positionOf(listed), positionOf(edited), 4, administrator);
        db.call("WU_PrzeniesRezerwacjewgKierunku", positionOf(listed), administrator, edited == third);
        EXPECT_NE(show("select ZAREZERWOWANO from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", third), "5");
        EXPECT_EQ(giveUp(edited), "");
        EXPECT_EQ(held(), before);
    }
    change(second);
    db.atomic([&] { orders::removePosition(db, positionOf(second)); });
    issue({{paint, 8}});
    EXPECT_EQ(giveUp(second), "Farba akrylowa biała 10 l");
    EXPECT_EQ(state(second), "N|0: 0|2");
}

TEST_F(Realization, ReservedGoodsGoOnlyToTheirOrder)
{
    ref ordered = order({{cement, 110, 18}, {transport}});
    EXPECT_EQ(levels(cement), "150|0|110");
    EXPECT_REFUSED(issue({{cement, 41}}), "nie ma wystarczającej");
    EXPECT_EQ(taken(issue({{cement, 40}})), "40|14");

    ref wz = open(type::WZ);
    EXPECT_EQ(realize(ordered, wz), "Nie przeniesiono w całości na dokument: Transport");
    EXPECT_EQ(lines(wz, "ILOSC, CENA_NETTO"), "110|18");
    EXPECT_EQ(state(ordered), "C|5: 110|0; 0|0");
    EXPECT_SOUND();
    cancel(wz);
    EXPECT_EQ(state(ordered), "N|0: 0|110; 0|0");

    wz = open(type::WZ);
    realize(ordered, wz, "30");
    approve(wz);
    EXPECT_EQ(state(ordered), "C|0: 30|80; 0|0");
    EXPECT_EQ(show("select DO_ODBIORCOW from ARTYKUL where ID_ARTYKULU = {}", cement), "80");

    change(wz);
    setQuantity(positions(wz)[0], 10);
    cancel(wz);
    EXPECT_EQ(state(ordered), "C|0: 30|80; 0|0");
    remove(wz);
    EXPECT_EQ(state(ordered), "N|0: 0|110; 0|0");
}

TEST_F(Realization, AnOrderReservedByHandReturnsToItsWish)
{
    ref ordered = order({{paint, 50}});
    db.execute("update ZAMOWIENIE set AUTO_REZERWACJA = 0 where ID_ZAMOWIENIA = {}", ordered);
    db.execute("update POZYCJA_ZAMOWIENIA set DO_REZ_USER = 5, DO_REZERWACJI = 5 where ID_ZAMOWIENIA = {}", ordered);
    db.execute("update ZAMOWIENIE set FLAGA_STANU = 5, SEMAFOR = {} where ID_ZAMOWIENIA = {}", administrator, ordered);
    db.call("WU_ZdejmijSemaforNaZamowieniu", ordered, administrator);
    EXPECT_EQ(levels(paint), "40|0|5");
    db.call("WU_AutoRezerwacja", ordered, "FIFO", 3, administrator);
    EXPECT_EQ(levels(paint), "40|0|40");
    EXPECT_REFUSED(db.call("WU_WycofajrezerwacjePrzyRealizacji", ordered, 1, storeman), "innego użytkownika");
    db.call("WU_WycofajrezerwacjePrzyRealizacji", ordered, 1, administrator);
    EXPECT_EQ(levels(paint), "40|0|5");

    ref wz = open(type::WZ);
    realize(ordered, wz, "20");
    approve(wz);
    EXPECT_EQ(state(ordered), "C|0: 20|5");
}

TEST_F(Realization, ASuppliersOrderBecomesAReceipt)
{
    ref ordered = order({{soldOut, 8}}, supplier), wz = open(type::WZ), pz = open(type::PZ);
    EXPECT_REFUSED(realize(ordered, wz), "tego rodzaju");
    EXPECT_EQ(shown(db.call("WU_SumujPozycjeZaznaczoneDoRealizacji", administrator, 201)), "640|787.2");
    EXPECT_EQ(realize(ordered, pz), "");
    approve(pz);
    EXPECT_EQ(state(ordered), "Z|0: 8|0");
    EXPECT_EQ(show("select STAN, OD_DOSTAWCOW from ARTYKUL where ID_ARTYKULU = {}", soldOut), "8|0");
}

TEST_F(Realization, AnOrderFollowsANewRateOfVat)
{
    ref ordered = order({{paint, 2}});
    auto totals = [&] { return show("select WARTOSC_NETTO, WARTOSC_BRUTTO from ZAMOWIENIE where ID_ZAMOWIENIA = {}", ordered); };
    db.call("WU_KontrolaStawekVATnaZamowieniu", ordered);
    db.execute("update ARTYKUL set VAT_SPRZEDAZY = '8' where ID_ARTYKULU = {}", paint);
    EXPECT_REFUSED(db.call("WU_KontrolaStawekVATnaZamowieniu", ordered), "?");
    db.call("WU_ZmienNettoBruttoZamowienia", ordered, administrator, 2);
    db.call("WU_PrzeliczZmianeVATnaZamowieniu", ordered);
    EXPECT_EQ(totals(), "227.78|246");
}

TEST_F(Realization, AnOrderIsWorthWhatItsInvoiceWillBe)
{
    const std::vector<Line> lines{{paint, 1, 1.11}, {cement, 1, 1.11}, {screws, 1, 1.11}};
    const ref ordered = order(lines), invoice = InvoiceClerk(db).invoice(lines);
    const auto totals = [&](text table, text key, ref id) {
        return show("select WARTOSC_NETTO, WARTOSC_BRUTTO from " + std::string(table) + " where " + std::string(key) + " = {}", id);
    };
    EXPECT_EQ(totals("ZAMOWIENIE", "ID_ZAMOWIENIA", ordered), "3.33|4.1");
    EXPECT_EQ(totals("DOKUMENT_HANDLOWY", "ID_DOKUMENTU_HANDLOWEGO", invoice), "3.33|4.1");
}

TEST_F(Realization, AnOpenAdvanceIsAskedAbout)
{
    ref ordered = order({{paint, 2}});
    auto asked = [&] { return db.call("WU_KontrolaZamowieniaFzal", ordered, 0, 1, "").code; };
    EXPECT_EQ(asked(), 0);
    InvoiceClerk biller(db);
    const ref other = biller.invoice({{paint}});
    db.execute("update ARTYKUL set VAT_SPRZEDAZY = '22' where ID_ARTYKULU = {}", paint);
    db.execute("update STAWKA_VAT set AKTYWNY = 1 where KOD_VAT = '22'");
    const ref advance = biller.advance({{paint, 2}}, 100);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_ZAM_ZAL = (select max(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA)"
               " where ID_DOK_HANDLOWEGO = {}",
               advance);
    EXPECT_EQ(asked(), 1);
    EXPECT_EQ(show("select dbo.WU_Func_FzalPodajStawkiVAT({}), dbo.WU_Func_CzyZaliczkowaPoZmianieVAT({}, {}),"
                   " dbo.WU_Func_CzyZaliczkowaPoZmianieVAT({}, {})",
                   advance, other, advance, advance, advance),
              "22|1|0");
}
