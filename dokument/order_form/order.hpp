// What the windows of the order in ZAM share.
#pragma once
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/orders/pricing.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/zamowienie.hpp"

namespace order_form {

constexpr text orderTable = "Zamowienie", orderKey = "id_zamowienia";
constexpr text positionTable = "Pozycja_zamowienia", positionKey = "id_pozycji_zamowienia";
constexpr auto money = "@n-14_`2";

// How a header's discount meets that of a position; the way chosen last is kept for all forms of the user, and for what the database adds.
inline prices::Joining& discountWay() { return orders::discountWayOf(GLO::ID_UZYTKOWNIKA); }

inline ref orderId() { return ZAM.ID_ZAMOWIENIA; }
inline bool fromCustomer() { return ZAM.TYP == Zamowienie::fromCustomer; }
inline bool inBuffer() { return ZAM.TRYBREJESTRACJI == Zamowienie::buffer; }
inline bool inCurrency() { return !ZAM.SYM_WAL.blank(); }
inline bool isGross() { return ZAM.OBLICZANIE_WG_CEN == "Brutto"; }
inline bool reservesAutomatically() { return fromCustomer() && ZAM.AUTO_REZERWACJA == Zamowienie::automatic; }
inline text tradeLetter() { return fromCustomer() ? "s" : "z"; }
ref orderType(byte side = ZAM.TYP);  // ZO or ZD
bool maySeePrices();
bool mayChangeRealized();  // a position of which nothing is left; a refusal is told
void reserveEverything();
enum class TypedPrices : byte { follow, stay };
bool setListPrices(TypedPrices);  // of its contractor, on all positions; a failure is told
bool surely(text question);       // Nie is proposed

// The description of the position in POZZ, which all of `marked` get when there are any. Response 1 = stored.
void pozycja_zamowienia_opis_upd(byte request, text marked = "");
// Links payments to the order at once and leaves their sum in ZAM.ZALICZKA; `gross` is in the order's currency.
void KojarzenieZaliczekZam(byte request, decimal gross);

}
