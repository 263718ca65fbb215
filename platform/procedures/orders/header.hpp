// Who changes the header of an order in the form. Its contractor and its day hold at once: what came with the former ones, in the header, on
// its positions and in the address of delivery, gives way to what the new ones bring; what a person has typed himself stays.
//
// The form stores what was typed by WU_ZmienNaglowekZamowienia, and takes up what the answer says. Prices of another contractor are only
// offered to the person (WU_UstawCenyAktualne), and so is a discount in place of another.
#pragma once
#include "platform/procedures/orders/orders.hpp"

namespace orders {
// Both change `now` alone, as long as the order has no row.
void followContractor(Server&, const Zamowienie& before, Zamowienie& now);
void followDay(Server&, const Zamowienie& before, Zamowienie& now);
}
