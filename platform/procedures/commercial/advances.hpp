// Chains of advance invoices. Every member has the positions of the whole deal, but an advance taxes only the payment, never more in
// a rate than the earlier members left of it; the final invoice taxes the rest.
#pragma once
#include "platform/procedures/commercial/vat.hpp"

namespace invoices::advances {
enum Method { byHand = 0, byNet = 1, byGross = 2, highestRateFirst = 3 };  // PROPORCJA_ZAL_AUTO_NETTO_BRUTTO

inline bool isLast(const Invoice& h) { return !h.ID_FZAL_ORG || h.DOK_KOREKTY || h.ID_FZAL_OST == h.id(); }
void joinChain(Server&, Invoice&);  // at approval; refuses a chain that has gone on meanwhile
void leaveChain(Server&, const Invoice&);
// The correction of an advance refunds some of it, which later members may tax again. So it stays as it is once the chain has gone
// on or is closed, and the chain waits while it is open.
void refuseFixedRefund(Server&, const Invoice& correction);
void refuseOpenCorrection(Server&, ref first);

vat::ByCode taxedBefore(Server&, const Invoice&);  // by the other members
// The codes of earlier members that no position has any more, with those of the positions that name them as their former one.
std::map<std::string, std::vector<std::string>> formerCodes(Server&, const Invoice&);
// Another rate has changed one side of the agreed prices, and the advances count on the other.
decimal Amount::*agreedSide(Server&, const Invoice&);
// Its positions less that. What was taxed by a former code stays so, and only the rest bears the present one.
vat::ByCode rest(Server&, const Invoice&);
vat::ByCode taxedPart(Server&, const Invoice&);      // its ownGross, shared out among the rates
void followVatTable(Server&, const Invoice&);        // INTER_DOKH_VAT_FZAL and the proportions
decimal leftOfChain(Server&, const Invoice& first);  // gross, in its currency

// "from" the warehouse documents that stand in for the final invoice of a chain.
std::string issuesOf(const Invoice& first);
}
