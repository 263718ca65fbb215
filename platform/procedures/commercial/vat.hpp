// The VAT of a commercial document.
//
// It is counted in the document's own currency from the sum of each rate, and spread over the tax points, the last of which takes
// what rounding leaves. These entries are the register (INTER_DOK_VAT); the table by rate and the header are only their sums.
// Base amounts of a currency document are each entry's amounts at the rate of its tax point.
#pragma once
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include <map>

namespace invoices::vat {
struct TaxPoint {
    ref document;
    date day, rateDay;
    decimal rate = 1;
    bool stored = false;
    date delivered;  // when the goods first left or came; 0 while they are only being entered
};
struct Entry : warehouse::Totals {
    TaxPoint point;
    std::string code;
    bool typed = false;
};
using Entries = std::vector<Entry>;
using ByCode = std::map<std::string, Amount>;  // in the document's own currency

// When what was delivered on a day is taxed by that invoice.
date dayOfTax(const Invoice&, date delivered);
// Of the last working day before, in a currency; a rate that was typed on the document for that day stands.
void takeRateOfDay(Server&, const Invoice&, TaxPoint&);
// After the header of an open document has changed: a tax point that followed from the former days follows from the present ones, one that
// a person has set stays.
void moveTaxPoints(Server&, const Invoice& before, const Invoice& now);
// One for each warehouse document with positions, the latest last. One that is not stored yet has the header's rate,
// of a correction that of the document which it corrects.
std::vector<TaxPoint> taxPointsOf(Server&, const Invoice&);
void storeTaxPoint(Server&, const Invoice&, const TaxPoint&);
void fixTaxPoints(Server&, const Invoice&);  // stores those that are not yet
std::string baseCurrency(Server&);

// What the positions `p` add up to; of a correction after less before. `narrowed` is empty or begins with " and".
ByCode valueOfPositions(Server&, const Invoice&, const std::string& narrowed = {});
Entries spread(Server&, const Invoice&, const ByCode&);
// What the document taxes: with the costs that affect VAT and the amounts typed for them; an advance its payment, a final invoice the rest.
Entries entriesOf(Server&, const Invoice&);
Entries costsOf(Server&, const Invoice&, const std::string& narrowed);  // of a correction those before it too, negative
warehouse::Totals sumOf(const Entries&);
Amount sumOf(const ByCode&);
inline Rows rowOf(const warehouse::Totals& t) { return Rows::of(t.base.net, t.base.gross, t.currency.net, t.currency.gross); }
inline const Amount& own(const Invoice& h, const warehouse::Totals& amounts) { return h.DOK_WAL ? amounts.currency : amounts.base; }

void store(Server&, const Invoice&, const Entries&);  // all tables, and the header's totals
void recompute(Server&, const Invoice&);              // what was typed goes to the T_ twins, from where the user may restore it
void restoreTyped(Server&, const Invoice&, bool european);
void confirmRegister(Server&, const Invoice&);  // as the user left it

void makeCopy(Server&, const Invoice&);  // when a change begins
void putCopyBack(Server&, const Invoice&);
void dropCopies(Server&, const Invoice&);
void remove(Server&, const Invoice&);
}
