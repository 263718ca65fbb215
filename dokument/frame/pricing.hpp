// What an article costs on the document that is being entered, as the database prices it (prices/terms.hpp).
#pragma once
#include "dokument/frame.hpp"
#include "platform/procedures/prices/terms.hpp"

// What the positions of the document in DOKMAG have in common, or of the invoice in DOKH, if there is one.
prices::Deal dealInForm();
// Nothing: the article has no price, which is told unless it `mayLack`.
std::optional<prices::Terms> termsOf(const prices::Deal&, const prices::Given&, bool mayLack = false);
// What was typed ahead or a label asks for one unit, gross and in the base currency; 0 = nothing.
inline decimal labelledPrice(const Chosen& chosen, const prices::Portion& portion)
{
    return chosen.price > 0 ? chosen.price : chosen.toPay / (portion.amount() > 0 ? portion.amount() : 1);
}
prices::Offer offerOf(const ChosenPrice&);
