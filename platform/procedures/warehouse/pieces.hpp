// Goods that are told apart piece by piece: what their instance codes say beyond the document that names them.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace warehouse {
// A piece that the pending change of a receipt or of a transfer calls by another code. Read before the edit of the codes ends.
struct RenamedPiece : Group {
    COLUMN(ref,         delivery, "= r.ID_POZ_DOK_MAG");
    COLUMN(std::string, was, "= k.KOD_POPRZEDNI");
    COLUMN(std::string, now, "= k.KOD_EGZEMPLARZA");
};
std::vector<RenamedPiece> renamedPieces(Server&, const Document&);
// Transfers that have sent them on call them so too, on both halves, and so do orders that wait for them. What was sold keeps the code that
// stands on the customer's document.
void followNames(Server&, const std::vector<RenamedPiece>&);

// A piece that an approved issue of the document has taken came back before, if a correction left that open.
void settleReturned(Server&, const Document&);
// Goods come back from the deliveries that were chosen, and with them the pieces that only those had brought.
void dropCodesOfReturned(Server&, ref correctedPosition);
// What an issue took, in the order in which it gives back: pieces whose codes it still has come last.
std::vector<Share> namedLast(Server&, ref issue, const std::vector<Share>& taken);
}
