// What issued goods cost.
//
// A link to a delivery keeps the cost at which its goods were taken, whatever happens to the delivery later. When the delivery's
// price changes, the share that had been issued gets a row of its own in the history, so the history's value stays that of the stock.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/tables/historia_magazynu.hpp"

namespace warehouse {
using enum HistoriaMagazynu::Correction;

// Over a booked receipt `p`. The net price that a gross one leaves is not rounded, so that the goods are worth what was paid for them;
// CENA_DOKLADNA keeps it, as it does the cost of transferred goods.
inline const std::string receiptPlaces = "iif(p.CENA_NETTO_WAL <> 0, 4, 2)";
inline const std::string receiptPrice =
    "iif(p.CENA_DOKLADNA <> 0, p.CENA_DOKLADNA, price_after_discounts(p.CENA_NETTO, p.RABAT, p.RABAT2, " + receiptPlaces + "))";
inline const std::string receiptValue = "position_value(" + receiptPrice + ", 0, 0, 8, p.ILOSC, p.PRZELICZNIK)";
void keepExactPrices(Server&, ref document);  // of its receipts, before they are booked
Amount priceOf(Server&, ref delivery);        // of a storage unit, after discounts; a pending change of it does not count yet

// The issue takes the quantity from the delivery; a negative one goes back.
// What comes back to an issue that had it before its pending change costs what it did.
enum class Returned { no, toCopy };
void link(Server&, ref issue, ref delivery, decimal quantity, Returned = Returned::no);
// Links of older files have no cost of their own yet: those that the document's edit could change get it now.
void fixCosts(Server&, ref document);
// Brings the row of the issued share in line with the delivery's price. What the correction of an issue changes in it stands with that.
void revalueIssued(Server&, ref delivery, ref correction = 0);
void revalueReturned(Server&, ref correction);  // at all deliveries of the corrected issue
void forgetReturned(Server&, const std::string& deliveries);
// What the issue took from the receipt costs what the receipt says now.
void costAnew(Server&, ref issue, ref receipt);

// SQL for the net purchase price of a storage unit of what an issue took, averaged by quantity; null when it took nothing. `issue` names the
// column with the position's id.
std::string priceTakenBy(const std::string& issue);
// Positions are worth exactly so much for a storage unit; their prices are that, rounded. `prices` selects ID and PRICE; a null changes nothing.
void valueAt(Server&, const std::string& prices);
void valueAtPurchasePrice(Server&, ref position);
}
