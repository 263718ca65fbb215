// What the procedures of the register of articles share.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"

namespace articles {
enum Series { catalogueIndex = 5, tradeIndex = 6, barcode = 8 };  // kinds of NUMERACJA

// To stand after "in": the user's marks of the kind, or with kind 0 the one article.
std::string chosen(ref article, int kind, ref user);

struct Counter {
    Series series;
    ref company, warehouse, category;
};
// The mask with its run of # replaced by the next number for which `taken` is false; the counter moves there.
std::string nextByMask(Server&, const Counter&, text mask, const std::function<bool(const std::string&)>& taken);
// The next indexes by the masks of the article's category; one without a running number stays as it is.
void giveIndexes(Server&, ref article);

// The prices in the article's purchase currency follow by the day's rate, when one is known.
void setPurchasePrice(Server&, ref article, const Amount& price);
}
