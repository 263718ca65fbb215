#include "dokument/order_list/zamowienie_brw/fixture.hpp"
#include "kontrahent/orders.hpp"
#include "platform/sample/invoices.hpp"

using namespace sample;

namespace {

class OrdersOnDocuments : public OrderList {
protected:
    // Answers the invoice.
    ref invoiced(text number, const Terms& terms, decimal paid = -1)
    {
        const ref id = order(number, {{cement, 1, 100}}), invoice = biller.open(terms);
        db.call("WU_RealizacjaZamowieniawCalosci", number, invoice, company, mainWarehouse, administrator);
        biller.approve(invoice, paid);
        EXPECT_EQ(db.value<int>("select FLAGA_STANU from ZAMOWIENIE where ID_ZAMOWIENIA={}", id), 0);
        return invoice;
    }
    std::string numberOf(ref invoice)
    {
        return db.value<std::string>("select NUMER from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", invoice);
    }
    std::string matching(const OrderCriteria& criteria)
    {
        GLOFZ = criteria;
        desk.open(ZAMOWIENIE_BRW);
        const std::string found = numbers();
        desk.key(Key::Ctrl + Key::F8);
        desk.key(Key::Esc);
        return found;
    }
    InvoiceClerk biller{db};
    const Terms advance{.mode = "Brutto", .registration = 3};
};

TEST_F(OrdersOnDocuments, AreFoundByWhatBecameOfThem)
{
    const ref sale = invoiced("sprzedane", {}), part = invoiced("zadatek", advance, 50);
    invoiced("opłacone", advance, 123);
    biller.finalInvoice(invoiced("rozliczone", advance, 50));
    const ref loose = biller.documents(invoiced("wydane", {}))[0];
    biller.remove(db.value<ref>("select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", loose), true);

    EXPECT_EQ(matching({.NADOKONUMERZE = 1, .NUMERDOKMH = numberOf(sale)}), "sprzedane");
    EXPECT_EQ(matching({.NADOKONUMERZE = 2, .NUMERDOKMH = clerk.number(loose)}), "wydane");
    EXPECT_EQ(matching({.NADOKONUMERZE = 3, .NUMERDOKMH = numberOf(part)}), "zadatek");
    EXPECT_EQ(matching({.FZALBEZKON = 1}), "zadatek opłacone");
    EXPECT_EQ(matching({.FZALNA100PROC = 1}), "opłacone");
    EXPECT_EQ(matching({.DOKMAGBEZHANDL = 1}), "wydane");
}

TEST_F(OrdersOnDocuments, AreFoundByAnArticleThatWasChosenInAnotherWarehouse)
{
    order("cement");
    order("farba", {{paint, 1}});
    db.execute("insert into ARTYKUL (ID_MAGAZYNU, INDEKS_KATALOGOWY) select {}, INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU={}",
               thirdWarehouse, cement);
    EXPECT_EQ(matching({.ASORTYMENT = db.lastId()}), "cement");
}

TEST_F(OrdersOnDocuments, AnAdvanceInvoiceShowsAmongTheRealizationsAndLeadsToItsChain)
{
    const ref first = invoiced("ZO", advance, 50);
    desk.open(ZAMOWIENIE_BRW);
    standOn("ZO");
    EXPECT_EQ(desk.rowsOnTab("Nr dok. mag.", {"Nr dok. mag.", "Nr dok. handl.", "RD"}), " | " + numberOf(first) + " | FZAL\n");
    operate("Realizacja na dokument handlowy");
    say("Zamówienie jest powiązane z fakturą zaliczkową.");
    EXPECT_THAT(desk.rows(), testing::HasSubstr(numberOf(first)));
}

}
