// Corrections of receipts and issues.
//
// A correction repeats every position of the last document of its chain, with the quantity and price that hold afterwards. From
// the moment it is opened its positions stand in for those: they are the deliveries, and they hold what was taken. It is edited as
// a pending change is, with copies, so the stock follows by the ordinary steps. History and header carry only the difference.
// What a document realized of an order stays realized.
//
// Whoever asks what a position holds now goes to its ID_OST_KOREKTY. Instance codes are copied, so each document of the chain keeps its
// own.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace corrections {
using warehouse::Document;

// The type of the corrections of a `corrected` type: the one that the company has defined for it, by its signature and "k", or else the one with
// the `usual` signature; none = 0. `types` is the table of either family.
ref typeFor(Server&, const std::string& types, ref corrected, text usual);

Document readCorrection(Server&, ref id);  // refuses any other document, and one of a chain with an invoice
// The next correction in the chain of any of its documents, open for the user. A chain with an invoice is corrected only under
// a correction of that invoice, and then also when it moves no goods.
ref add(Server&, ref document, date, ref user, ref employee, ref invoice = 0);
bool changesAnything(Server&, const Document&);
// The three below refuse all but the last correction of a chain.
void beginChange(Server&, const Document&, ref user);
void approve(Server&, const Document& open);
void remove(Server&, const Document&);  // in any state

// For `book`, which has just written the correction's history as if nothing had come before it.
void bookAsChange(Server&, ref correction);
}
