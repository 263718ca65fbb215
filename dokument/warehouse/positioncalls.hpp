// What the dispatcher and the two position forms share. All works on POZDMAG, its article in ART and its document in DOKMAG.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/services/amounts.hpp"
#include "platform/values/fields.hpp"

namespace position_calls {

bool documentIs(text kind);
// "Netto" or "Brutto" of the document decides which price is typed.
bool documentIsGross();
bool isReceipt();
decimal availableQuantity();
decimal disposedQuantity();  // issued from a receipt position or reserved on it
const char* pictureOfUnits(bool divisible);
std::string spokenQuantity(decimal quantity);  // for a message: "2,5"

// A unit of the article by its id or (id 0) its abbreviation, into JED. False: there is none, or a failure that was told.
bool readUnit(ref id, text abbreviation);
bool readTypedUnit(text abbreviation);  // only one that the article has

// The question to ask when the position, with the document's others, takes the stock below its minimum or above its maximum; empty = none.
// It speaks in the unit of that factor.
std::string stockLimitQuestion(text unit, decimal factor = 1);
bool stockHasLimits();  // services have none, nor what does not move yet
// A quantity raised piece by piece is asked about once, as it crosses the limit.
bool quickChangeAgreed(decimal before);

// False = refused, with the reason in FILEERRORMSG. A new position leaves its id in the buffer.
bool storeNew(bool isNew, decimal documentDiscount, ref delivery);
bool storeChange(text action, decimal previousQuantity, bool agreedBelowCost = false);
bool cancelStored();

}
