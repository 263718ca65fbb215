// Where payments, corrections and deletions meet: after every step, what is owed, what is held for nothing, and what is in hand.
#include "platform/procedures/commercial/fixture.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/orders/orders.hpp"
#include "platform/procedures/packaging/calls.hpp"
#include "platform/procedures/settlements/credit.hpp"
#include "platform/procedures/settlements/settlements.hpp"

using namespace sample;

namespace {
constexpr text cash = "gotówka", card = "karta kredytowa", byBank = "przelew";

struct Step {
    text told;
    std::function<void()> taken;
    std::string state;  // "owed on documents|free payments|in hand"; of a purchase each is ours
};

class CrossingMoney : public InvoicedCompany {
protected:
    // Each story has a payer of its own.
    void tell(const std::string& story, const std::vector<Step>& steps)
    {
        payer = contractor("Płatnik " + std::to_string(++stories));
        chain.clear();
        for (const Step& step : steps) {
            SCOPED_TRACE(story + ": " + std::string(step.told));
            try {
                step.taken();
            } catch (const Refusal& refusal) {
                ADD_FAILURE() << refusal.what();
            }
            EXPECT_EQ(state(), step.state);
            EXPECT_SOUND();
        }
    }

    std::string state()
    {
        const std::string own = " * iif(SYM_WAL = '', POZOSTALO, POZOSTALO_WAL)), 2)";
        const text contractor = purchase ? "-" : "";
        const auto owed = db.value<decimal>(
            "select round(total(KIERUNEK_ZAPLATY" + own + " from ROZRACHUNEK where TYP_DOK <> 'f' and ID_PLATNIKA = {}", payer);
        const auto inHand = db.value<decimal>("select round(total(iif(t.SYGNATURA in ('KP', 'IW'), 1, -1) * iif(f.SYM_WAL = '', KWOTA,"
                                              " KWOTA_WAL)), 2) from DOKUMENT_FINANSOWY f join TYP_DOKUMENTU_FINANSOWEGO t"
                                              " on t.ID_TYPU = f.ID_TYPU where ID_KONTRAHENTA = {}",
                                              payer);
        const std::string free = show("select 0 - " + std::string(contractor)
                                          + "KIERUNEK_ZAPLATY * iif(SYM_WAL = '', POZOSTALO, POZOSTALO_WAL) from ROZRACHUNEK"
                                            " where TYP_DOK = 'f' and POZOSTALO <> 0 and ID_PLATNIKA = {} order by ID_ROZRACHUNKU",
                                      payer);
        const decimal side = purchase ? -1 : 1;
        // What is owed fills the credit limit, counts as overdue and can be paid.
        const auto claimed =
            db.value<decimal>("select total(max(0, OPEN)) from (select round(total(KIERUNEK_ZAPLATY * POZOSTALO), 2) as OPEN"
                              " from ROZRACHUNEK where TYP_DOK <> 'f' and ID_PLATNIKA = {} group by TYP_DOK)",
                              payer);
        EXPECT_EQ(purchase ? claimed : credit::usedBy(db, payer, TODAY() + 99).overdue, claimed);
        return shown(Rows::of(side * owed + 0.0, free.empty() ? "0" : free, side * inHand + 0.0));
    }

    Terms terms(text form)
    {
        return {.type = purchase ? type::FZ : type::FV,
                .contractor = payer,
                .paymentForm = std::string(form),
                .currency = currency,
                .rate = rate};
    }
    void sell(decimal quantity, text form) { chain = {biller.invoice({{transport, quantity, 100}}, terms(form))}; }
    void setQuantities(decimal quantity)
    {
        for (ref position : biller.positions(chain.back())) updatePosition(position, "ILOSC = " + std::to_string(quantity));
    }
    void correct(decimal quantity, text form)
    {
        chain.push_back(biller.correct(chain[0]));
        setQuantities(quantity);
        db.execute("update DOKUMENT_HANDLOWY set FORMA_PLATNOSCI = {} where ID_DOKUMENTU_HANDLOWEGO = {}", form, chain.back());
        biller.approve(chain.back());
    }
    void change(decimal quantity)
    {
        biller.change(chain.back());
        setQuantities(quantity);
        biller.approve(chain.back());
    }
    void remove()
    {
        biller.remove(chain.back());
        chain.pop_back();
    }
    ref settlement(text kind = settlements::ofInvoice, ref document = 0)
    {
        return settlements::find(db, kind, document ? document : chain[0]);
    }
    void pay(decimal amount, text form = byBank) { payFor(settlement(), amount, form); }
    void payFor(ref due, decimal amount, text form)
    {
        const decimal today = currency.empty() ? 1 : rateOfDay;
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_ROZRACHUNKU, ID_UZYTKOWNIKA, FORMA_PLAT, KWOTA, SYM_WAL, KWOTA_WAL, PRZELICZNIK_WAL)"
                   " values ({}, {}, {}, {}, {}, {}, {})",
                   due, administrator, form, money(amount * today), currency, currency.empty() ? 0 : amount, today);
        db.call("HX_RozliczZaplatyRozrachunku", due, TODAY(), till, administrator, 0, today);
    }
    ref payment(decimal amount)
    {
        return db.value<ref>("select max(ID_DOKUMENTU_FINANSOWEGO) from DOKUMENT_FINANSOWY where ID_KONTRAHENTA = {}"
                             " and iif(SYM_WAL = '', KWOTA, KWOTA_WAL) = {}",
                             payer, amount);
    }
    void takeBack(decimal amount) { db.call("HX_CofnijPlatnosc", payment(amount), administrator); }
    void giveBack(ref overpaid, decimal amount)
    {
        db.call("HX_ZwrocNadplate", overpaid, amount, rateOfDay, cash, TODAY(), till, administrator);
    }
    ref freePayment()
    {
        return db.value<ref>("select max(ID_ROZRACHUNKU) from ROZRACHUNEK where TYP_DOK = 'f' and ID_PLATNIKA = {}", payer);
    }
    void sellFor(ref advance, decimal amount, decimal quantity, text form)
    {
        chain = {biller.open(terms(form))};
        biller.add(chain[0], {transport, quantity, 100});
        db.call("HX_PodlaczZaliczkeDo", chain[0], amount, advance, 1, administrator);
        biller.approve(chain[0]);
    }

    ref payer;
    std::vector<ref> chain;
    bool purchase = false;
    std::string currency;
    decimal rate = 4, rateOfDay = 4.5;
private:
    int stories = 0;
};
}

// A piece is 123 gross.
TEST_F(CrossingMoney, OfADocumentAndItsCorrections)
{
    for (bool bought : {false, true})
        for (text symbol : {"", "EUR"}) {
            purchase = bought;
            currency = symbol;
            const std::string side = (bought ? "purchase " : "sale ") + currency;
            tell(side + " paid in part", {{"10 pieces", [&] { sell(10, byBank); }, "1230|0|0"},
                                          {"a part is paid", [&] { pay(1000); }, "230|0|1000"},
                                          {"to less", [&] { correct(5, cash); }, "0|0|615"},
                                          {"to more", [&] { correct(8, byBank); }, "369|0|615"},
                                          {"to nothing", [&] { correct(0, cash); }, "0|0|0"},
                                          {"last correction deleted", [&] { remove(); }, "984|0|0"},
                                          {"second deleted", [&] { remove(); }, "615|0|0"},
                                          {"first deleted", [&] { remove(); }, "1230|0|0"},
                                          {"invoice deleted", [&] { remove(); }, "0|0|0"}});
            tell(side + " overpaid", {{"10 pieces in cash", [&] { sell(10, cash); }, "0|0|1230"},
                                      {"changed to less", [&] { change(6); }, "-492|0|1230"},
                                      {"given back", [&] { giveBack(settlement(), 492); }, "0|0|738"},
                                      {"changed to more", [&] { change(8); }, "246|0|738"},
                                      {"refund taken back", [&] { takeBack(492); }, "-246|0|1230"},
                                      {"corrected without paying out", [&] { correct(5, byBank); }, "-615|0|1230"},
                                      {"correction changed", [&] { change(7); }, "-369|0|1230"},
                                      {"corrected in cash", [&] { correct(6, cash); }, "0|0|738"},
                                      {"corrections deleted", [&] { remove(), remove(); }, "246|0|738"},
                                      {"invoice deleted", [&] { remove(); }, "0|738|738"},
                                      {"its money pays the next", [&] { sellFor(freePayment(), 738, 10, byBank); }, "492|0|738"}});
            tell(side + " with a payment taken back", {{"10 pieces", [&] { sell(10, byBank); }, "1230|0|0"},
                                                       {"paid twice", [&] { pay(500), pay(730); }, "0|0|1230"},
                                                       {"half comes back", [&] { correct(5, cash); }, "0|0|615"},
                                                       {"the refund was wrong", [&] { takeBack(615); }, "-615|0|1230"},
                                                       {"so was a payment", [&] { takeBack(730); }, "115|0|500"},
                                                       {"correction deleted", [&] { remove(); }, "730|0|500"},
                                                       {"invoice deleted", [&] { remove(); }, "0|500|500"},
                                                       {"pays the next", [&] { sellFor(freePayment(), 500, 10, byBank); }, "730|0|500"},
                                                       {"that comes back", [&] { correct(0, cash); }, "0|0|0"},
                                                       {"yet it does not", [&] { remove(); }, "1230|0|0"},
                                                       {"never was", [&] { remove(); }, "0|0|0"}});
            tell(side + " with a correction changed", {{"10 pieces in cash", [&] { sell(10, cash); }, "0|0|1230"},
                                                       {"half comes back", [&] { correct(5, cash); }, "0|0|615"},
                                                       {"it was less", [&] { change(7); }, "246|0|615"},
                                                       {"that is paid", [&] { pay(246); }, "0|0|861"},
                                                       {"correction deleted", [&] { remove(); }, "369|0|861"}});
        }
}

TEST_F(CrossingMoney, GoesBackByTheWayThatItCame)
{
    const auto refund = [&] { return payments(chain.back()); };
    tell("mixed", {{"10 pieces",
                    [&] {
                        chain = {biller.open(terms(byBank))};
                        biller.add(chain[0], {transport, 10, 100});
                        for (auto [form, amount] : {std::pair{cash, 400}, {card, 300}, {byBank, 530}})
                            db.execute("insert into ZAPLATA_WIELO_WAL (ID_DOKUMENTU_HANDLOWEGO, FORMA_PLAT, KWOTA) values ({}, {}, {})",
                                       chain[0], form, amount);
                        biller.approve(chain[0], 1230);
                    },
                    "530|0|700"},
                   {"the transfer has come", [&] { pay(530); }, "0|0|1230"},
                   {"less",
                    [&] {
                        correct(3, cash);
                        EXPECT_EQ(refund(), "KW|400; IY|300; KW|161");
                    },
                    "0|0|369"}});

    tell("advance", {{"half is paid",
                      [&] {
                          chain = {biller.advance({{transport, 10, 123}}, 615, terms(card))};
                      },
                      "0|0|615"},
                     {"the rest is open",
                      [&] {
                          chain = {biller.openInChain(chain[0], 0)};
                          db.execute("update DOKUMENT_HANDLOWY set FORMA_PLATNOSCI = 'przelew' where ID_DOKUMENTU_HANDLOWEGO = {}",
                                     chain[0]);
                          biller.approve(chain[0]);
                      },
                      "615|0|615"},
                     {"less than was advanced",
                      [&] {
                          correct(3, cash);
                          EXPECT_EQ(refund(), "IY|246");
                      },
                      "0|0|369"},
                     {"correction deleted", [&] { remove(); }, "861|0|369"},
                     {"final invoice deleted", [&] { remove(); }, "246|0|369"}});
}

TEST_F(CrossingMoney, ThatWasOverpaidPaysTheNextInvoice)
{
    const auto overpaid = [&] {
        return db.select<ref, decimal>("select id_rozrachunku, kwota from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, {}, {})", payer,
                                       purchase ? "z" : "s", currency);
    };
    const auto sellForIt = [&](decimal quantity) {
        const auto found = overpaid();
        ASSERT_EQ(found.size(), 1u);
        const auto [settlement, amount] = found[0];
        sellFor(settlement, std::min(amount, quantity * 123), quantity, byBank);
    };
    for (bool bought : {false, true})
        for (text symbol : {"", "EUR"}) {
            purchase = bought;
            currency = symbol;
            ref first;
            tell(std::string(bought ? "purchase " : "sale ") + currency,
                 {{"paid", [&] { sell(10, cash), first = chain[0]; }, "0|0|1230"},
                  {"some comes back", [&] { correct(6, byBank); }, "-492|0|1230"},
                  {"a piece is sold for it", [&] { sellForIt(1); }, "-369|0|1230"},
                  {"ten more", [&] { sellForIt(10); }, "861|0|1230"},
                  {"are not", [&] { remove(); }, "0|369|1230"},
                  {"and are", [&] { sellFor(freePayment(), 369, 10, byBank); }, "861|0|1230"},
                  {"half of them comes back", [&] { correct(2, byBank); }, "-123|0|1230"},
                  {"a last piece", [&] { sellForIt(1); }, "0|0|1230"}});
            EXPECT_EQ(overpaid().size(), 0u);
        }

    purchase = false;
    currency = "";
    const auto sellForEuro = [&] {
        chain = {biller.open(terms(cash))};
        biller.add(chain[0], {transport, 10, 100});
        db.execute("insert into ZAPLATA_WIELO_WAL (ID_DOKUMENTU_HANDLOWEGO, FORMA_PLAT, KWOTA, SYM_WAL, KWOTA_WAL, PRZELICZNIK_WAL)"
                   " values ({}, {}, 1230, 'EUR', 300, 4.1)",
                   chain[0], cash);
        biller.approve(chain[0], 1230);
    };
    tell("in euro notes", {{"paid", sellForEuro, "0|0|300"},
                           {"half comes back", [&] { correct(5, byBank); }, "-615|0|300"},
                           {"five more", [&] { sellForIt(5); }, "0|0|300"},
                           {"are not", [&] { remove(); }, "0|615|300"}});
}

TEST_F(CrossingMoney, InACurrencyWhoseRateChanges)
{
    currency = "EUR";
    const auto left = [&] { return show("select POZOSTALO_WAL, POZOSTALO from ROZRACHUNEK where ID_ROZRACHUNKU = {}", settlement()); };
    const auto changeRate = [&] {
        biller.change(chain[0]);
        db.call("HX_KopiaDataVAT_DokMag", chain[0], biller.documents(chain[0])[0], TODAY(), TODAY() - 1, 5, "EUR");
        biller.approve(chain[0]);
        EXPECT_EQ(left(), "615|3075");
    };
    tell("euro", {{"10 pieces", [&] { sell(10, byBank); }, "1230|0|0"},
                  {"half is paid", [&] { pay(615); }, "615|0|615"},
                  {"at another rate", changeRate, "615|0|615"},
                  {"the rest is paid", [&] { pay(615); }, "0|0|1230"}});

    // What the window proposes for 33.33 and 33.37 is 5.67 in base money, which is 33.35.
    currency = "CZK";
    rate = rateOfDay = 0.17;
    for (decimal price : {33.33, 33.37}) {
        const auto sellOne = [&] {
            chain = {biller.invoice({{transport, 1, price}}, {.contractor = payer, .mode = "Brutto", .currency = currency, .rate = rate})};
        };
        const std::string amount = shown(Rows::of(price));
        tell("koruna", {{"a piece", sellOne, amount + "|0|0"}, {"is paid", [&] { pay(33.35); }, "0|0|" + amount}});
    }
}

TEST_F(CrossingMoney, OfAnotherPayerAndOfAReceipt)
{
    const ref buyer = contractor("Oddział");
    const auto buys = [&](decimal quantity) {
        Terms branch = terms(byBank);
        branch.contractor = buyer;
        chain = {biller.open(branch)};
        biller.add(chain[0], {transport, quantity, 100});
        set(chain[0], "ID_PLATNIKA = " + std::to_string(std::int64_t(payer)));
        biller.approve(chain[0]);
    };
    tell("payer", {{"the branch buys", [&] { buys(10); }, "1230|0|0"},
                   {"its payer pays", [&] { pay(1000); }, "230|0|1000"},
                   {"it returns", [&] { correct(5, cash); }, "0|0|615"},
                   {"all deleted", [&] { remove(), remove(); }, "0|615|615"}});
    EXPECT_EQ(show("select count(*) from ROZRACHUNEK where ID_PLATNIKA = {}", buyer), "0");

    const auto makeInternal = [&] {
        biller.change(chain[0]);
        set(chain[0], "WEWNETRZNY = 1");
        biller.approve(chain[0]);
        EXPECT_EQ(of(chain[0], "ZAPLACONO"), "0");
    };
    tell("nobody", {{"sold for cash", [&] { sell(10, cash); }, "0|0|1230"}, {"to ourselves", makeInternal, "0|1230|1230"}});

    ref repeated;
    const auto invoiceReceipt = [&] {
        mark(4, chain[0]);
        repeated = biller.open({.type = type::FN, .contractor = payer, .registration = 2});
        db.run(call(WU_FakturaNieobrotowaDoWieluParagonow{.invoice = repeated,
                                                          .kind = "s",
                                                          .contractor = payer,
                                                          .day = TODAY(),
                                                          .mode = "Brutto",
                                                          .company = company,
                                                          .warehouse = mainWarehouse,
                                                          .user = administrator}));
        biller.approve(repeated);
    };
    const auto correctBoth = [&] {
        correct(2, cash);
        chain.push_back(repeated);
        const ref correction = biller.correct(repeated);
        for (ref position : biller.positions(correction)) updatePosition(position, "ILOSC = 2");
        set(correction, "FORMA_PLATNOSCI = 'gotówka'");
        biller.approve(correction);
    };
    tell("receipt",
         {{"sold for cash",
           [&] {
               chain = {biller.invoice({{transport, 3, 123}}, {.type = type::PR, .contractor = payer, .paymentForm = "gotówka"})};
           },
           "0|0|369"},
          {"invoiced", invoiceReceipt, "0|0|369"},
          {"one comes back", correctBoth, "0|0|246"}});
}

TEST_F(CrossingMoney, ACardGetsBackNoMoreThanItHasPaid)
{
    const auto onCard = [&] {
        return db.value<decimal>("select total(iif(t.SYGNATURA = 'IW', f.KWOTA, -f.KWOTA)) from DOKUMENT_FINANSOWY f"
                                 " join TYP_DOKUMENTU_FINANSOWEGO t on t.ID_TYPU = f.ID_TYPU where f.ID_KONTRAHENTA = {} and f.UWAGI = {}",
                                 payer, card);
    };
    const auto returnRest = [&](text form) { payFor(settlement(settlements::ofInvoice, chain.back()), 730, form); };
    const auto returnAll = [&] {
        correct(0, card);
        db.run(
            call(HX_GenerujRozliczenieDokumentuHandlowego{.invoice = chain.back(), .amount = 1230, .till = till, .user = administrator}));
    };
    tell("part by bank", {{"sold", [&] { sell(10, byBank); }, "1230|0|0"},
                          {"some by card", [&] { pay(500, card); }, "730|0|500"},
                          {"the rest by bank", [&] { pay(730); }, "0|0|1230"},
                          {"all comes back", returnAll, "-730|0|730"},
                          {"the rest in cash",
                           [&] {
                               EXPECT_EQ(onCard(), 0);
                               EXPECT_REFUSED(returnRest(card), "Na kartę można zwrócić najwyżej");
                               db.execute("delete from ZAPLATA_WIELO_WAL");
                               returnRest(cash);
                           },
                           "0|0|0"}});

    const auto returnAdvance = [&](text form) { db.call("HX_ZwrocNadplate", freePayment(), 100, 0, form, TODAY(), till, administrator); };
    for (text paidBy : {cash, card})
        tell("advance", {{"comes", [&] { biller.prepayment(100, {.contractor = payer, .paymentForm = std::string(paidBy)}); }, "0|100|100"},
                         {"and goes",
                          [&] {
                              if (paidBy != card) {
                                  EXPECT_REFUSED(returnAdvance(card), "Na kartę można zwrócić najwyżej");
                              }
                              returnAdvance(paidBy);
                          },
                          "0|0|0"}});
}

TEST_F(CrossingMoney, OfDeposits)
{
    ref lent;
    const auto deposit = [&] { return settlement(settlements::ofWarehouseDocument, lent); };
    const auto lend = [&](decimal quantity) { lent = document(sample::type::RO, {{pallet, quantity}}, {.contractor = payer}); };
    const auto settleAtOnce = [&](text form) { settlements::settlePackaging(db, lent, form, 0, {.user = administrator}); };
    const auto changeTo = [&](decimal quantity, text form) {
        Clerk::change(lent);
        setQuantity(Clerk::positions(lent)[0], quantity);
        Clerk::approve(lent);
        settleAtOnce(form);
    };
    const auto money = [&] {
        return show("select left(NUMER, 2), KWOTA from DOKUMENT_FINANSOWY where ID_KONTRAHENTA = {} order by 0 + ID_DOKUMENTU_FINANSOWEGO",
                    payer);
    };
    const auto invoiceIt = [&] {
        receipt({{palletGoods, 5}});
        mark(1, lent);
        const HX_FakturadlaRO kept{.company = company, .warehouse = mainWarehouse, .user = administrator, .marks = 1, .day = TODAY()};
        chain = {fromValue<ref>(db.run(call(kept)).rows.at(0).at(0))};
        set(chain[0], "FORMA_PLATNOSCI = 'przelew'");
        biller.approve(chain[0]);
    };
    tell("kept", {{"pallets are lent", [&] { lend(5); }, "246|0|0"},
                  {"the deposit is paid", [&] { payFor(deposit(), 200, byBank); }, "46|0|200"},
                  {"the pallets are kept", [&] { invoiceIt(); }, "46|0|200"},
                  {"the invoice is paid", [&] { pay(46); }, "0|0|246"},
                  {"two come back", [&] { correct(3, cash); }, "0|0|147.6"},
                  {"that was wrong", [&] { remove(); }, "98.4|0|147.6"},
                  {"the invoice is deleted", [&] { remove(); }, "98.4|0|147.6"},
                  {"they were not lent", [&] { Clerk::remove(lent); }, "0|147.6|147.6"}});

    std::vector<ref> ofPallets;
    const auto sellForThem = [&] {
        ofPallets = chain;
        sellFor(db.value<ref>("select id_rozrachunku from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, 's', '')", payer), 98.4, 1,
                byBank);
    };
    const auto keepPaid = [&] { lend(5), settleAtOnce(cash), invoiceIt(); };
    tell("pays goods", {{"paid pallets are kept", keepPaid, "0|0|246"},
                        {"two come back", [&] { correct(3, byBank); }, "-98.4|0|246"},
                        {"goods are sold for them", sellForThem, "24.6|0|246"},
                        {"they did not come back", [&] { chain = ofPallets, remove(); }, "123|0|246"},
                        {"nor were they kept", [&] { remove(); }, "123|0|246"},
                        {"nor lent", [&] { Clerk::remove(lent); }, "24.6|147.6|246"}});
    tell("given back", {{"paid pallets are kept", keepPaid, "0|0|246"},
                        {"two come back", [&] { correct(3, byBank); }, "-98.4|0|246"},
                        {"money for them", [&] { giveBack(settlement(), 98.4); }, "0|0|147.6"},
                        {"they did not come back", [&] { remove(); }, "98.4|0|147.6"},
                        {"nor were they kept", [&] { remove(); }, "98.4|0|147.6"}});

    tell("changed", {{"paid in cash", [&] { lend(5), settleAtOnce(cash); }, "0|0|246"},
                     {"nothing changes", [&] { changeTo(5, cash); }, "0|0|246"},
                     {"more", [&] { changeTo(6, card); }, "0|0|295.2"},
                     {"less",
                      [&] {
                          changeTo(2, card);
                          EXPECT_EQ(money(), "KP|246; IW|49.2; IY|49.2; KW|147.6");
                      },
                      "0|0|98.4"}});
}

TEST_F(CrossingMoney, OfAnOrderThatIsSoldInParts)
{
    for (text symbol : {"", "EUR"}) {
        currency = symbol;
        ref ordered;
        const auto place = [&] {
            ordered = order({{transport, 10, 100}}, payer);
            if (currency.empty()) return;
            orders::beginChange(db, orders::freeOrder(db, ordered), administrator);
            db.call("WU_PrzeliczWalutyPozycjiZamowienia", ordered, currency, true, TODAY(), rate, rate);
            db.execute("update POZYCJA_ZAMOWIENIA set CENA_NETTO_WAL = 100, CENA_BRUTTO_WAL = 123 where ID_ZAMOWIENIA = {}", ordered);
            orders::approve(db, ordered);
        };
        const auto payInAdvance = [&] { biller.payInAdvance(ordered, 500); };
        const auto choose = [&](decimal quantity) {
            const ref position = db.value<ref>("select ID_POZYCJI_ZAMOWIENIA from POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = {}", ordered);
            db.execute("update POZYCJA_ZAMOWIENIA set DO_REALIZACJI = {} where ID_POZYCJI_ZAMOWIENIA = {}", quantity, position);
            mark(201, position, position);
        };
        const auto sellOrdered = [&](decimal quantity) {
            chain = {biller.open(terms(byBank))};
            choose(quantity);
            Value leftOut;
            db.run(call(QZ_RealizacjaZamowien{.document = chain[0],
                                              .order = ordered,
                                              .side = "s",
                                              .day = TODAY(),
                                              .contractor = payer,
                                              .basis = "Netto",
                                              .company = company,
                                              .warehouse = mainWarehouse,
                                              .user = administrator}),
                   [&](text) { return &leftOut; });
            biller.approve(chain[0]);
        };
        const auto invoiceIssueOf = [&](decimal quantity) {
            const ref service = open(sample::type::SU, {.contractor = payer});
            choose(quantity);
            db.call("WU_DodajPozycjeZamowieniaNaDok", ordered, service, TODAY(), 1, 1, administrator, "");
            Clerk::approve(service);
            chain = {biller.invoiceOf({service}, terms(byBank))};
        };
        const bool abroad = !currency.empty();  // where a piece bears no VAT
        const std::string leftOfAdvance = abroad ? "0|200|500" : "0|131|500";
        tell("order " + currency, {{"placed", place, "0|0|0"},
                                   {"paid in advance", payInAdvance, "0|500|500"},
                                   {"three pieces are sold", [&] { sellOrdered(3); }, leftOfAdvance},
                                   {"four more", [&] { sellOrdered(4); }, abroad ? "200|0|500" : "361|0|500"},
                                   {"they are not", [&] { remove(); }, leftOfAdvance},
                                   {"they come back", [&] { sellOrdered(2), correct(1, cash); }, abroad ? "0|0|400" : "0|0|492"}});
        if (abroad) continue;
        tell("order by its issue", {{"paid in advance", [&] { place(), payInAdvance(); }, "0|500|500"},
                                    {"an issue is invoiced", [&] { invoiceIssueOf(3); }, "0|131|500"},
                                    {"another", [&] { invoiceIssueOf(2); }, "115|0|500"}});
        const auto lendNothing = [&] {
            place(), payInAdvance();
            db.execute("insert or replace into PARAMETR_KONFIGURACJI values ('s', 1, 0, 'WliczajWZDoLimitu', 'Tak')");
            db.execute("update KONTRAHENT set BLOKOWANIE = 4, LIMIT_KUPIECKI = 0 where ID_KONTRAHENTA = {}", payer);
        };
        const auto sellOthers = [&] {
            EXPECT_REFUSED(issue({{paint, 1, 100}}, {.contractor = payer}), "Przekroczono limit");
            EXPECT_REFUSED(sell(1, byBank), "Przekroczono limit");
        };
        tell("order without credit", {{"paid in advance", lendNothing, "0|500|500"},
                                      {"other goods", sellOthers, "0|500|500"},
                                      {"those ordered", [&] { invoiceIssueOf(3); }, "0|131|500"}});
    }
}
