// What the form asks, proposes and passes on when a sale goes otherwise than it was planned.
#include "dokument/commercial_form/fixture.hpp"
#include "platform/common/devices/simulation.hpp"

using namespace sample;

namespace {

constexpr text noAccount = "Nie wybrano numeru rachunku bankowego", otherCurrency = "Waluta dokumentu i rachunku konta";

TEST_F(InvoiceForm, AnAdvanceThatCannotPayTheDocumentIsAskedAbout)
{
    const ref order = clerk.order({{cement, 10}}), payer = clerk.contractor("Centrala");
    invoices.payInAdvance(order, 200);
    db.execute("update KONTRAHENT set NIP='7770000000' where ID_KONTRAHENTA={}", payer);
    db.execute("update KONTRAHENT set ID_PLATNIKA={} where ID_KONTRAHENTA={}", payer, customer);
    openNew("FV", customer);
    payBy("gotówka");
    realize(order);
    const std::string told = db.value<std::string>("select NUMER from ZAMOWIENIE where ID_ZAMOWIENIA={}", order) + ": 200,00 PLN, Budomex";
    desk.key(Key::F10);
    desk.answer(told, "Nie");
    EXPECT_EQ(header("FLAGA_STANU"), "1");
    desk.key(Key::F10);
    desk.answer(told, "Tak");
    EXPECT_EQ(header("FLAGA_STANU, ZALICZKA, ZAPLACONO"), "0|0|246");
}

TEST_F(InvoiceForm, AFarmersInvoiceIsChosenOverAReceiptAndGivenUp)
{
    open([] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::create, false, {.type = "PZ", .contractor = supplier}); });
    const ref position = clerk.add(db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"), {cement, 10, 10});
    const auto taxed = [&] {
        return shown(db.query("select trim(KOD_VAT), CENA_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", position));
    };
    desk.key(Key::F5);
    desk.press("Rejestruj dok. handl.");
    desk.key(Key::F10);
    desk.pick("Typ", "Faktura VAT RR");
    EXPECT_EQ(taxed(), "7|10.7");
    EXPECT_EQ(desk.field("Brutto"), "107,00");
    abandon();
    EXPECT_EQ(taxed(), "23|12.3");
    abandon();
}

TEST_F(InvoiceForm, CreditIsAskedForOnlyWhenMoreIsOwedThanBefore)
{
    set("s", "BlokFuncHaslo", "Nie");
    const ref buyer = clerk.contractor("Odbiorca");
    const auto lend = [&](decimal limit) {
        db.execute(
            "update KONTRAHENT set NIP='7770000000', BLOKOWANIE=4, LIMIT_KUPIECKI={}, FORMA_PLATNOSCI='przelew' where ID_KONTRAHENTA={}",
            limit, buyer);
    };
    const auto change = [&](const std::function<void()>& what) {
        askDispatcher(changeRecord);
        what();
        desk.key(Key::F10);
        if (desk.question().starts_with(noAccount)) desk.answer(noAccount, "Tak");
    };
    const auto sell = [&](text quantity) {
        desk.press("1) Pozycje dokumentu");
        desk.key(Key::F2);
        desk.type("Ilość", quantity);
        desk.key(Key::F10);
    };
    lend(1000);
    invoices.prepayment(100, {.contractor = buyer});
    invoice = invoices.invoice({{cement, 10}}, {.contractor = buyer});
    lend(10);
    change([&] { desk.type("Uwagi", "dowóz"); });
    change([&] { sell("8"); });
    EXPECT_EQ(header("UWAGI, FLAGA_STANU, POZOSTALO"), "dowóz|0|196.8");
    change([&] {
        desk.key(Key::Ctrl + 'L');
        desk.key(Key::Insert);
        desk.key(Key::Esc);
    });
    EXPECT_EQ(header("ZALICZKA, POZOSTALO"), "100|96.8");
    askDispatcher(changeRecord);
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Delete);
    desk.key(Key::Esc);
    desk.answer("Przekroczono limit kupiecki!");
    desk.key(Key::F10);
    desk.answer(noAccount, "Tak");
    desk.answer("Przekroczono limit kupiecki!");
    abandon();
    EXPECT_EQ(header("ZALICZKA, POZOSTALO"), "100|96.8");
}

TEST_F(InvoiceForm, WhatARefusedCardLeavesToATransferIsDueWhenTransfersAre)
{
    desk.run([] { simulation::connect({.TERMINAL = simulation::Devices::refuses}); });
    db.execute("update FORMA_PLATNOSCI set DNI_NALEZNOSCI=10 where NAZWA='przelew'");
    for (auto [begins, days] : {std::pair{"Wystawienia", "10"}, {"Sprzedaży", "7"}}) {
        set("s", "TermPlatOdDaty", begins);
        openNew("FV", customer);
        put({cement, 5});
        payBy("karta kredytowa");
        desk.type("Data dostawy / wykonania usługi", daysAgo(3));
        desk.key(Key::F10);
        desk.answer("Terminal odrzucił");
        replaceRefusedCard("przelew");
        EXPECT_EQ(header("POZOSTALO, TERMIN_PLAT - DATA_WYSTAWIENIA") + " "
                      + shown(db.query("select TERMIN_PLATNOSCI - DATA from ROZRACHUNEK where TYP_DOK='h' and ID_DOKUMENTU={}", invoice)),
                  "123|" + std::string(days) + " " + days)
            << begins;
    }
}

TEST_F(InvoiceForm, ZlotyPayAnInvoiceForTheUnionInZloty)
{
    invoices.prepayment(100);
    openNew("FUE", customer);
    pickRow("Wybierz: Waluta", "PLN");
    add("Cement portl", "10", {{"Cena netto", "20"}});
    desk.key(Key::Ctrl + 'L');
    desk.key(Key::Insert);
    desk.key(Key::Esc);
    save();
    EXPECT_EQ(header("ZALICZKA, WARTOSC_BRUTTO_WAL, POZOSTALO_WAL, POZOSTALO"), "100|200|100|100");
    invoices.remove(invoice);
    EXPECT_EQ(shown(db.query("select kwota from dbo.HX_Func_PodajZaliczkiPlatnika(1, 'f', {}, 0, 's', 'PLN')", customer)), "100");
}

TEST_F(InvoiceForm, AnAcceptedDayOfGoodsIsNotAskedAboutAgain)
{
    const ref received = clerk.receipt({{cement, 10}}, {.day = TODAY() - 5});
    openNew("FZ", supplier);
    db.call("QZ_DolaczWZdoDokumentuHandlowego", invoice, received, administrator);
    desk.key(Key::F5);
    set("s", "KontrDatDokMag", "Blokuj");
    desk.key(Key::F10);
    desk.answer("Brak możliwości zatwierdzenia dokumentu.");
    set("s", "KontrDatDokMag", "Brak reakcji");
    desk.key(Key::F10);
    save();
    set("s", "KontrDatDokMag", "Blokuj");
    askDispatcher(changeRecord);
    desk.type("Uwagi", "reklamacja");
    desk.key(Key::F10);
    save();
    EXPECT_EQ(header("FLAGA_STANU, UWAGI"), "0|reklamacja");
    askDispatcher(changeRecord);
    desk.type("Data zakupu", daysAgo(1));
    desk.key(Key::F10);
    desk.answer("Brak możliwości zatwierdzenia dokumentu.");
    abandon();
}

TEST_F(InvoiceForm, ATypedRateIsThatOfTheVatTooWhicheverDayWasProposed)
{
    db.execute("update KURS_WALUTY set KURS=4");
    for (text workingDay : {"Nie", "Tak"}) {
        set("s", "PropKursDzienRob", workingDay);
        openNew("FW", customer);
        desk.type("Kurs do podatku dochodow.", "5");
        add("Cement portl", "10", {{"Cena netto", "10"}});
        desk.key(Key::F10);
        desk.answer(otherCurrency, "Tak");
        EXPECT_EQ(header("WARTOSC_BRUTTO_WAL, WARTOSC_BRUTTO, ID_BANKU, PRZELICZNIK_WAL"), "100|500|-2|5") << workingDay;
    }
}

}
