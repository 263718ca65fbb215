#include "dokument/payments/fixture.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/settings.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

using namespace sample;

namespace {
class Packaging : public AroundInvoice {
protected:
    ref lastDocument() { return db.value<ref>("select max(ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY"); }
    std::string positionsOf(ref document)
    {
        return shown(db.query("select ID_ARTYKULU, RODZAJ_POZYCJI, ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO={}",
                              document));
    }
    void link(ref linked, text kind, decimal per, int rounding, decimal least = 0)
    {
        db.execute(
            "insert into ARTYKUL_WIAZANY (ID_ARTYKULU, ID_ARTYKULU_WIAZ, ILOSC, ILOSC_MIN, JEDNOSTKA_WIAZ, ILOSC_WIAZ, PRZELICZNIK_WIAZ,"
            " ZAOKRAGLENIE, RODZAJ) values ({},{},{},{},'szt',1,1,{},{})",
            paint, linked, per, least, rounding, kind);
    }
    void invoiceMarked(const std::vector<ref>& documents)
    {
        open([=, this] {
            ODZNACZALLSQL(MarkKind::warehouseDocuments);
            for (ref document : documents) ZAZNACZSQL(MarkKind::warehouseDocuments, document);
            answer = FAKTURUJRO(MarkKind::warehouseDocuments);
        });
    }
    void takeBackPallets(ref contractor, text quantity)
    {
        open([=, this] { answer = ZWROTOPAKOWAN(0, contractor, administratorEmployee); });
        desk.scan(cementBarcode);  // whose Enter would save the return
        desk.answer("Zeskanowany towar nie został dodany");
        desk.key(Key::Insert);
        desk.keys("Paleta EUR");
        desk.key(Key::Enter);
        desk.fill("Przyjęto", quantity);
        desk.key(Key::F10);
    }

    Company& clerk = desk.company;
    byte answer = 9;
};
}

TEST_F(Packaging, LinkedArticlesAreRoundedAndJoinTheInvoiceWithItsDiscount)
{
    link(transport, "U", 4, 1);
    link(screws, "T", 4, 2);
    link(soldOut, "T", 1, 1);
    link(cement, "T", 1, 1, 11);
    begin({{paint, 10}}, {.discount = -10});
    const auto propose = [this] {
        answer = SprzedazWiazana(DocumentFamily::commercial, TODAY(), Linked::articles, invoice, 0, customer) == LinkedOutcome::added;
    };
    desk.loginAs(guest);
    open(propose);
    EXPECT_EQ(desk.rows("", {"Stan mag."}), "\n\n\n") << "is for who may see the stock";
    desk.key(Key::Esc);
    desk.loginAs(administrator);
    open(propose);
    EXPECT_EQ(desk.rows("", {"R", "Wynikająca z dok.", "Po zaokrągl."}),
              "T | 2,5000 | 2,0000\nT | 10,0000 | 10,0000\nU | 2,5000 | 3,0000\n");
    look("linked_sale");
    desk.key(Key::Down);
    desk.key(Key::Space);
    desk.answer("Nie można realizować pozycji, gdyż stan magazynu wynosi 0!");
    desk.key(Key::F10);
    EXPECT_EQ(answer, 1);
    invoices.approve(invoice);
    EXPECT_EQ(invoices.documents(invoice).size(), 2u);
    EXPECT_EQ(ofInvoice("WARTOSC_NETTO", "DOKUMENT_HANDLOWY"), "1305.36");  // (1000 + 0,40 + 450) less 10 %
}

TEST_F(Packaging, ASavedIssueOffersItsPalletsAndOpensTheirDocument)
{
    desk.run([] { USTAWPARAMKONF("s", "OpakowaniaPowiazane", "Tak"); });
    const ref issue = clerk.issue({{bricks, 1000}});
    clerk.change(issue);
    open([=] {
        DOKMAG.ID_DOK_MAGAZYNOWEGO = issue;
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::change);
        EXPECT_EQ(DOKMAG.ID_DOK_MAGAZYNOWEGO, issue);
    });
    desk.key(Key::Shift + Key::Plus);
    desk.key(Key::F10);
    desk.key(Key::Esc);  // no printouts
    EXPECT_EQ(desk.title(), "Specyfikacja opakowań");
    look("packaging");
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(positionsOf(lastDocument()), "7|R|3");
    EXPECT_EQ(clerk.stock(pallet), 57);

    open([this] { Wybierz_DokMag_brw("", lastDocument(), customer); }, selectRecord);
    desk.choose(clerk.number(issue));
    EXPECT_EQ(desk.rows().find(clerk.number(lastDocument())), std::string::npos);
}

TEST_F(Packaging, ASavedTransferOffersNone)
{
    desk.run([] { USTAWPARAMKONF("s", "OpakowaniaPowiazane", "Tak"); });
    const ref sent = clerk.open(type::MW);
    clerk.add(sent, {bricks, 1000});
    open([=] {
        DOKMAG.ID_DOK_MAGAZYNOWEGO = sent;
        POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::resume);
    });
    desk.key(Key::Shift + Key::Plus);
    desk.key(Key::F10);
    EXPECT_EQ(desk.windows(), 0);
    EXPECT_EQ(positionsOf(sent), "9|R|1001");
}

TEST_F(Packaging, MarkedPackagingComesBackToo)
{
    open([=, this] { answer = ZWROTOPAKOWAN(0, retail, administratorEmployee); });
    desk.key(Key::Insert);
    desk.choose("Paleta EUR");
    desk.key(Key::Space);
    desk.key(Key::Enter);
    desk.answer("Czy wprowadzić zaznaczony asortyment na dokument?", "Tak");
    EXPECT_EQ(desk.field("Do zwrotu"), "49,20");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać wprowadzone zmiany?", "Nie");
}

TEST_F(Packaging, ReturnedPalletsArePaidForInCash)
{
    takeBackPallets(retail, "2");
    desk.key(Key::Plus);
    EXPECT_EQ(desk.field("Do zwrotu"), "147,60");
    look("return");
    desk.key(Key::F10);
    desk.type("Wypłata", "100");
    desk.answer("Proszę wprowadzić kwotę większą od należności!");
    desk.fill("Wypłata", "150");
    look("payout");
    desk.key(Key::F10);
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(clerk.stock(pallet), 63);
    EXPECT_EQ(shown(db.query("select substr(NUMER,1,2), KWOTA from DOKUMENT_FINANSOWY order by ID_DOKUMENTU_FINANSOWEGO desc limit 1")),
              "KW|147.6");
    EXPECT_EQ(desk.opened.size(), 2u);
}

TEST_F(Packaging, ACardGetsBackNoMoreThanItHasPaidForPackaging)
{
    constexpr text card = "karta kredytowa";
    const auto lend = [&](decimal pallets, text form) {
        settlements::settlePackaging(db, clerk.document(type::RO, {{pallet, pallets}}), form, 0, {.user = administrator});
    };
    lend(1, card);
    lend(2, "gotówka");
    const auto payOut = [&](text form) {
        desk.key(Key::F10);
        desk.pick("Forma płatności", form);
        desk.type("Termin płatności (dni)", "0");
        desk.key(Key::F10);
    };
    takeBackPallets(customer, "2");
    payOut(card);
    desk.answer("Na kartę można zwrócić najwyżej tyle, ile nią zapłacono: 49,20");
    payOut("gotówka");
    EXPECT_EQ(answer, 1);
    takeBackPallets(customer, "1");
    payOut(card);
    desk.answer("Czy zwrot na kartę przyjęty?", "Tak");
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(shown(db.query("select UWAGI, KWOTA from DOKUMENT_FINANSOWY order by ID_DOKUMENTU_FINANSOWEGO desc limit 2")),
              "karta kredytowa|49.2; |98.4");
}

TEST_F(Packaging, ACardOfANamelessCustomerIsPaidBackThroughItsAgent)
{
    set("s", "PłatnikKarta", std::to_string(supplier));
    const ref lent = clerk.document(type::RO, {{pallet, 1}}, {.contractor = retail});
    settlements::settlePackaging(db, lent, "karta kredytowa", 0, {.user = administrator});
    takeBackPallets(retail, "1");
    desk.key(Key::F10);
    desk.pick("Forma płatności", "karta kredytowa");
    desk.type("Termin płatności (dni)", "0");
    desk.key(Key::F10);
    desk.answer("Czy zwrot na kartę przyjęty?", "Tak");
    EXPECT_EQ(answer, 1);
}

TEST_F(Packaging, AnAbandonedReturnLeavesNothing)
{
    const ref before = lastDocument();
    takeBackPallets(customer, "1");
    desk.key(Key::Esc);
    desk.answer("Czy chcesz zapisać wprowadzone zmiany?", "Anuluj");
    desk.key(Key::Minus);
    desk.answer("Czy usunąć zaznaczony rekord?", "Tak");
    desk.key(Key::F10);
    desk.answer("Nie wprowadzono żadnej pozycji!");
    desk.press("Anuluj");
    EXPECT_EQ(answer, 0);
    EXPECT_EQ(lastDocument(), before);
}

TEST_F(Packaging, AnApprovedReturnIsChangedWithItsDeposit)
{
    const ref back = clerk.document(type::RO, {{pallet, -2}});
    open([=, this] { answer = ZWROTOPAKOWAN(back, 0, 0); });
    desk.fill("Przyjeto", "0");
    desk.key(Key::F10);
    desk.answer("Czy usunąć", "Nie");
    EXPECT_EQ(desk.field("Przyjeto"), "2") << "and nothing is approved";
    desk.type("Przyjeto", "5");
    desk.key(Key::F10);
    EXPECT_EQ(answer, 1);
    EXPECT_EQ(clerk.stock(pallet), 65);
    EXPECT_EQ(db.value<decimal>("select DO_ZAPLATY from ROZRACHUNEK where TYP_DOK='m' and ID_DOKUMENTU={}", back), 246);
}

TEST_F(Packaging, WithoutTheRightThePayoutKeepsToTheUsualFormsAndTheTillStaysShut)
{
    desk.loginAs(storeman);
    takeBackPallets(customer, "1");
    desk.key(Key::F10);
    desk.key(Key::Tab);
    desk.answer("Lista możliwych form płatności została ograniczona !");
    EXPECT_EQ(desk.control("Forma płatności").choices.size(), 3u);
    EXPECT_FALSE(desk.enabled("Termin płatności (dni)"));
    desk.key(Key::F10);
    desk.answer("Brak uprawnień na dodawanie kasowych dokumentów finansowych!");

    db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, 'DDokFinKas')", storeman);
    desk.loginAs(storeman);
    desk.key(Key::F10);
    desk.key(Key::F10);
    EXPECT_EQ(answer, 1);
}

TEST_F(Packaging, WhatWasKeptIsReceivedAsGoodsAndInvoicedOnce)
{
    const ref given = clerk.document(type::RO, {{pallet, 5}}), back = clerk.document(type::RO, {{pallet, -2}});
    invoiceMarked({given, clerk.issue({{paint, 1}})});
    desk.answer("nie jest zatwierdzonym dokumentem RO!");
    invoiceMarked({given, back});
    look("packaging_invoicing");
    desk.press("Generuj PZ");
    desk.key(Key::F10);
    desk.answer("Proszę najpierw wygenerować PZ.");
    EXPECT_EQ(answer, 0);

    clerk.receipt({{palletGoods, 1}});
    invoiceMarked({given, back});
    desk.press("Ilość brakująca");
    desk.key(Key::F10);
    EXPECT_EQ(positionsOf(lastDocument()), "8|P|2");
    desk.key(Key::F10);
    invoice = db.value<ref>("select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", back);
    desk.key(Key::F10);
    EXPECT_EQ(leftToPay(), 147.6);
    EXPECT_EQ(clerk.stock(palletGoods), 0);

    invoiceMarked({given});
    desk.answer("został już zafakturowany!");
}

TEST_F(Packaging, AnInvoiceAsksForWhatThePaidDepositsLeave)
{
    const ref paid = clerk.document(type::RO, {{pallet, 2}}), owed = clerk.document(type::RO, {{pallet, 1}});
    settlements::settlePackaging(db, paid, "gotówka", 0, {.user = administrator});
    settlements::settlePackaging(db, owed, "przelew", 14, {.user = administrator});
    clerk.receipt({{palletGoods, 3}});
    invoiceMarked({paid, owed});
    desk.press("Generuj PZ");
    desk.key(Key::F10);
    desk.answer("zostanie zaliczona na jej poczet: 98,40");
    invoice = db.value<ref>("select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", paid);
    desk.press("Wybierz: Forma płatności");
    desk.choose("gotówka");
    desk.key(Key::Enter);
    EXPECT_EQ(desk.field("Wpłata bieżąca"), "49,20");
    look("invoice with deposits");
    desk.key(Key::F10);
    EXPECT_EQ(money() + " " + std::to_string(int(leftToPay())), "KP|49.2 0");
}
