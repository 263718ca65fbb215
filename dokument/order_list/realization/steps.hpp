// What the roads from an order to a document share.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <optional>

namespace realization {

enum DocumentKind : byte { warehouseDocument = 1, commercialDocument = 2 };

inline constexpr auto preparationFailed = "Wystąpił błąd podczas przygotowania zamówienia do realizacji!|Proszę spróbować ponownie.";

// Takes the order for this program, or tells who has it; `explaining` adds why that matters.
bool lockOrder(ref order, bool explaining);
void releaseOrder(ref order);  // unless an open document has its positions
void offerPresentVat(ref order);
// Asks when an advance invoice of the order still has no final one. Nothing = it could not be found out.
std::optional<bool> advanceInvoicesAllow(ref order, ref document, DocumentKind);
// Shows the order's remarks or notes them in RELZAM, as the user's settings say. False = he gave the order up.
bool remarksAccepted(ref order);
// A query of the order positions that the document being filled already has, by ID_POZ_ZAM or ID_POZ_ZAM_ZAL.
std::string positionsOnDocument(text tie);

}
