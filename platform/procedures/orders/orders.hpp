// The life of an order: opened, filled, approved, changed, put back, deleted.
// An order in the form is new unless it has a copy in T_ZAMOWIENIE; its totals are stored when asked for and at approval.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/tables/zamowienie.hpp"
#include <optional>

namespace orders {
// These refuse an order that is gone or not as asked. A user of 0 is anybody.
Zamowienie readOrder(Server&, ref id);
Zamowienie openOrder(Server&, ref id, ref user = 0);  // in the form
Zamowienie ownOrder(Server&, ref id, ref user);       // not locked by another
Zamowienie freeOrder(Server&, ref id);                // not locked at all
inline bool isInForm(const Zamowienie& z) { return z.FLAGA_STANU != atRest && z.FLAGA_STANU != beingRealized; }
inline bool isInCurrency(const Zamowienie& z) { return z.DOK_WAL && !z.SYM_WAL.blank() && z.PRZELICZNIK_WAL > 0; }
ref typeOf(Server&, const Zamowienie&);  // ZO or ZD
// What was realized whole needs a right of its own. Over the order's positions: those that the user may change, beginning with " and";
// empty = all.
std::string changeablePositions(Server&, const Zamowienie&);
std::vector<ref> chosenOrders(Server&, ref order, ref user);  // that one, or for none the user's marked ones by due date

// Inserts the header as a new order, unnumbered and open for ID_UZYTKOWNIKA.
ref addOrder(Server&, Zamowienie header);

// Over an article `a`: the variant by which a product is made unless somebody chooses another. Twins may share those of one article.
inline const std::string usualVariant = "(select min(w.ID_WARIANTU) from PRODUKT_WARIANT w where a.RODZAJ = 'Produkt' and w.DOMYSLNY = 1"
                                        " and w.ID_ARTYKULU = coalesce(a.ID_ARTYKULU_PROD, a.ID_ARTYKULU))";

struct Position {
    ref article;
    decimal quantity = 0, toReserve = 0;  // storage units
    std::string unit;
    decimal factor = 1;
    std::string vatCode;
    Amount price, currencyPrice;  // of one `unit`
    decimal discount = 0;
    std::string priceSource, description;
    ref variant;
    bool passesBlocks = false;  // somebody has ordered it already, at the web shop
};
// The one entrance for positions: completes it and refuses what may not be there, by the rules of admission.hpp.
ref addPosition(Server&, const Zamowienie& open, Position, ref delivery = 0);
void changePosition(Server&, ref position, const Position&, ref delivery = 0);  // 0 keeps the chosen one, below 0 means any
void removePosition(Server&, ref position);

// Selects VAT, NETTO, BRUTTO, NETTO_WAL, BRUTTO_WAL by VAT code, as the invoice will have them: the side that the order enters is
// summed, the other follows from the sum.
std::string valueByRate(ref order);
void storeTotals(Server&, ref order);
void recompute(Server&, ref order);  // the side of its prices that is not entered, and its totals

void beginChange(Server&, const Zamowienie&, ref user);
// Puts a changed order back, deletes a new one. Answers the articles of which others have taken what it had reserved before.
std::string cancelEdit(Server&, const Zamowienie&);
// Gives an order without a number the next one of the format, else that of its type. One numbered by hand stays "<auto>".
void numberOrder(Server&, ref id, const std::optional<numbering::Format>& = {});
void numberByHand(Server&, ref id, text number);
void approve(Server&, ref id);  // a new order or a change
void deleteOrder(Server&, const Zamowienie&);
}
