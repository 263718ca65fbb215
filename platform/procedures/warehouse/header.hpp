// Who changes the contractor and the day of an open warehouse document. What came with the former one gives way to what the new one
// brings; what a person has typed himself stays. The header holds both at once, so deliveries, prices and further positions go by them.
//
// Goods that a position took from an order of the former contractor stay on the document, and the order is open again. Whoever is about to
// change a contractor asks `tiesToContractor` first, and the person.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse {
void changeContractor(Server&, const Document& open, ref contractor);
// Refuses a day on which the goods were not there yet, where the company wants that. At approval the prices stand: they have been seen.
enum class Prices { follow, stand };
void changeDay(Server&, const Document& open, date, Prices = Prices::follow);
// Positions that came in this edit and have the list's price of the former day take that of the new one. An invoice's documents are priced
// by the days in its header, which is when it is sold, and by its rate when it is in a currency.
struct PricedBy {
    date day, issued;
    decimal rate = 0;
    date rateDay = 0;
};
void followPriceDay(Server&, const Document& open, const PricedBy& before);

// By when a document of the type is to be invoiced, as its author wishes; none for a type that is not invoiced.
date invoiceDayFor(Server&, ref type, ref author, date);
void setInvoiceDay(Server&, const Document&);  // unless it has one

// In words: what of the contractor's hangs on the positions `p`, which belong to `documents`, and stays his when they go to another.
// Nothing = no question.
std::string tiesToContractor(Server&, ref contractor, const std::string& positions, const std::string& documents);
}
