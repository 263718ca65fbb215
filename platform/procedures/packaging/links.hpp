// Articles that go with the goods of a document: returnable packaging, and what is sold together with them.
//
// Packaging is lent on an RO against a deposit. The invoice for what was kept takes the deposit's place: while it stands, the RO can be
// neither changed nor deleted, nothing is due on it, and what was paid on it is an overpayment.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace packaging {
// What is due of one linked article. Goods that do not reach the least quantity of their link count for nothing.
struct Link : Group {
    COLUMN(ref,         document);  // of packaging only
    COLUMN(ref,         article);
    COLUMN(decimal,     quantity, "= sum(quantity)");  // storage units, not rounded to whole ones
    COLUMN(std::string, unit);
    COLUMN(decimal,     factor);
    COLUMN(decimal,     goods, "= sum(goods)");
    COLUMN(decimal,     leastGoods, "= max(leastGoods)");
    COLUMN(int32,       rounding);
};
// What is sold together with the new positions of a document and is not among them yet, as it is on a copy. An invoice counts as one,
// whatever its warehouse documents.
std::vector<Link> soldTogether(Server&, int family, ref document);
// The packaging of the issues of a document; of all the marked ones when it is 0. A chain of corrections counts once, with
// its last quantities, under its first document.
std::vector<Link> packagingOf(Server&, int family, ref document, ref user);
decimal wholeQuantity(Server&, const Link&);  // as the storage unit allows
bool isMarked(Server&, const Link&, ref user);
ref returnOf(Server&, ref document);  // the RO that settles its packaging
}
