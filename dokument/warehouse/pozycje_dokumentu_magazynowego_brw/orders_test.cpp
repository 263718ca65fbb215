#include "dokument/orders.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/fixture.hpp"

using namespace sample;

TEST_F(WarehouseForm, OrderFromTheOrderListIsRealizedWithoutAKeyPress)
{
    const ref order = clerk.order({{cement, 7}, {cable, 2}});
    db.execute("update ZAMOWIENIE set OSOBA_ZAMAWIAJACA='Ewa Lis', UWAGI='do południa' where ID_ZAMOWIENIA={}", order);
    set("s", "PrzenosOsobeZamNaMag", "Pytaj");
    slot("XGMOARLZ2", sqlText("select $CzyZrealizowano || ($IdObiektu2 = {}) as DokMagPole01", order));
    set("u", "OstrzZamPrzyReal", "Kopiuj na dokument");
    desk.open([order] { Wybierz_typ_dokumentu_magazynowego_brw({.id = order, .contractor = customer}, true); });
    desk.answer("Czy ustawić osobę zamawiającą Ewa Lis w polu \"Odebrał\" dokumentu?", "Tak");
    findDocument();
    EXPECT_EQ(quantities(), "Cement portlandzki 25 kg | 7,0000\nPrzewód YDY 3x1,5 | 2,0000\n");
    EXPECT_THAT(desk.selected("Nr zamówienia"), testing::StartsWith("ZO "));
    desk.key(Key::F10);
    EXPECT_EQ(header("FLAGA_STANU, ID_KONTRAHENTA, UWAGI, ODEBRAL, POLE1"), "0|2|do południa|Ewa Lis|11");
}

TEST_F(WarehouseForm, RealizationNeedsItsRight)
{
    loginWith({"DDokMag"});
    openNew("WZ", customer);
    desk.key(Key::Ctrl + 'R');
    desk.answer("Brak uprawnień na realizację zamówień!");
    desk.key(Key::Esc);
}
