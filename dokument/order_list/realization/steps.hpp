// What the roads from an order to a document share.
#pragma once
#include "dokument/orders.hpp"
#include <optional>

namespace realization {

inline constexpr auto preparationFailed = "Wystąpił błąd podczas przygotowania zamówienia do realizacji!|Proszę spróbować ponownie.";

// Takes the order for this program, or tells who has it; `explaining` adds why that matters.
bool lockOrder(ref order, bool explaining);
void releaseOrder(ref order);  // unless an open document has its positions
void offerPresentVat(ref order);
bool anyDeliveryWillDo(ref order);  // asks when one that was chosen for the order has been deleted
// Asks when an advance invoice of the order still has no final one. Nothing = it could not be found out.
std::optional<bool> advanceInvoicesAllow(ref order, DocumentToFill);
// Shows the order's remarks, as the user's settings say. Answers what of them goes onto the document; nothing = he gave the order up.
std::optional<std::string> remarksToCopy(ref order);
// A query of the order positions that the document already has, by ID_POZ_ZAM or ID_POZ_ZAM_ZAL.
std::string positionsOnDocument(DocumentToFill, text tie);

}
