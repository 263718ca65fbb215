#include "dokument/costs/costcomponents.hpp"
#include "dokument/payments/fixture.hpp"

using namespace sample;

namespace {
class CostsTab final : public WINDOWMANAGER {
public:
    CostsTab() : WINDOWMANAGER("CostsTab", "Koszty") { layout(Costs); }
private:
    CostComponents Costs{*this, {.viewOnly = [] { return false; }, .hasPositions = [] { return true; }}};
};

// A purchase for 100 and 300 EUR at 4,00.
class Costs : public AroundInvoice {
protected:
    void SetUp() override
    {
        begin({{cement, 10, 10}, {paint, 10, 30}}, {.type = type::FZ, .currency = "EUR", .rate = 4});
        open([] { CostsTab().Run(); });
    }
    void enter(text name, text netPrice)
    {
        desk.key(Key::Insert);
        desk.type("Nazwa", name);
        desk.key(Key::F10);
        desk.answer("z zerową ilością!");
        desk.type("Ilość", "2");
        desk.type("Cena netto", netPrice);
    }
    std::string basePrices()
    {
        return shown(
            db.query("select CENA_NETTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO={} order by ID_POZ_DOK_MAG", invoice));
    }
};
}

TEST_F(Costs, ACostRaisesTheBasePricesOfThePositionsThatBearIt)
{
    enter("Fracht", "20");
    desk.key(Key::F10);
    EXPECT_EQ(basePrices(), "44; 132");
    EXPECT_EQ(desk.field("brutto"), "49,20");
    look("costs");

    desk.key(Key::F2);
    desk.press("wybrane pozycje");
    desk.press("2) Pozycje PZ");
    desk.key(Key::Insert);
    desk.key(Key::Enter);
    desk.answer("Wybrana pozycja jest już związana z pozycją kosztu!");
    desk.choose("Farba akrylowa biała 10 l");
    desk.key(Key::Delete);
    look("cost_positions");
    desk.key(Key::F10);
    EXPECT_EQ(basePrices(), "56; 120");

    desk.key(Key::Delete);
    desk.answer("Czy usunąć składnik kosztowy?", "Tak");
    EXPECT_EQ(basePrices(), "40; 120");
}

TEST_F(Costs, APositionThatIsEnteredAnewBearsItsCostAgain)
{
    enter("Fracht", "20");
    desk.press("wybrane pozycje");
    desk.press("2) Pozycje PZ");
    desk.key(Key::Insert);
    desk.choose("Cement portlandzki 25 kg");
    desk.key(Key::Enter);
    desk.key(Key::F10);
    EXPECT_EQ(basePrices(), "56; 120");
    db.call("QZ_AnulujPozycje", invoices.positions(invoice)[0], "R", "T", "FIFO");
    invoices.add(invoice, {cement, 10, 10});
    db.call("HX_WyliczCenyBazowe", invoice, 0, "Netto", 4, 0);
    EXPECT_EQ(basePrices(), "120; 56");
    invoices.approve(invoice);
    EXPECT_EQ(shown(db.query("select count(*), (select count(*) from KOSZT_BEZ_POZYCJI) from INTER_KOSZT_POZ")), "1|0");
}

TEST_F(Costs, ACostOnAllPositionsReachesOneAddedLater)
{
    enter("Fracht", "25");
    desk.key(Key::F10);
    invoices.add(invoice, {cable, 100, 1});
    db.call("HX_WyliczCenyBazowe", invoice, 0, "Netto", 4, 0);
    EXPECT_EQ(basePrices(), "44; 132; 4.4");
}

TEST_F(Costs, ACostWithAPayerIsOwedSeparately)
{
    enter("Cło", "1");
    desk.type("Wartość brutto", "123");
    EXPECT_EQ(desk.field("Cena netto") + " " + desk.field("Wartość netto"), "50,00 100,00");
    desk.press("Płatnik");
    desk.key(Key::F10);
    desk.answer("Proszę wypełnić numer rozrachunku!");
    desk.type("Numer", "C/1");
    desk.type("Ilość dni", "3");
    look("cost");
    desk.key(Key::F10);
    invoices.approve(invoice);
    EXPECT_EQ(shown(db.query("select DO_ZAPLATY_WAL, TERMIN_PLATNOSCI-DATA from ROZRACHUNEK where NUMER='C/1'")), "100|3");
}

TEST_F(Costs, ACancelledNewCostLeavesNothing)
{
    enter("Fracht", "20");
    desk.press("wybrane pozycje");
    desk.press("Dodaj wszystkie");
    desk.press("Anuluj");
    EXPECT_EQ(ofInvoice("count(*)", "KOSZT_DOK_HANDL") + shown(db.query("select count(*) from INTER_KOSZT_POZ")), "00");
}
