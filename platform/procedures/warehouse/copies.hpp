// Positions in the likeness of others. They are added like any other, so a rule that holds for a new position holds for a copy.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse {
// What an issue leaves out of the receipt that its goods are on, and a receipt out of the issue.
inline constexpr text receiptPrices = "AKCYZA, AKT_CEN_PRZY_DOSTAWIE, CN_SPRZ_PZ, CB_SPRZ_PZ, CENA_N_KGO, CENA_B_KGO, OPIS_CENY";

// SQL of what a position `p` of an invoice in a currency was agreed at, in the base one: the stored price of a purchase may hold costs
// besides. Null on other documents.
#define AGREED_IN_CURRENCY(PRICE)                                                                                                          \
    "(select round(p." PRICE "_WAL * iif(h.PRZELICZNIK_WAL_PZ > 0, h.PRZELICZNIK_WAL_PZ, h.PRZELICZNIK_WAL), 4) from DOKUMENT_HANDLOWY h"  \
    " where h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO and h.DOK_WAL = 1 and p." PRICE "_WAL <> 0)"

enum class Copied {
    sameSale,  // for an advance, an invoice for receipts: everything, and no block holds up what was begun
    anew,  // for a duplicate: other goods, so without batch, expiry date, parcel and what they were bought for, at a rate still in force
    ofTemplate,  // the same, at the prices that the template was made for
};
// `change` adjusts the terms before they are stored.
ref copyPosition(Server&, const Document& open, ref original, Copied, const std::function<void(NewPosition&)>& change = {});
// The delivery address, unless the copy has one; the contractor's usual one when he is another.
void copyAddress(Server&, ref original, const Document& copy);
// The contractor's usual address gives way to another one until the first goods are on the document.
void makeWayForAddress(Server&, const Document&);
}
