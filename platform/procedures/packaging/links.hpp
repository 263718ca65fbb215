// Articles that go with the goods of a document: returnable packaging, and what is sold together with them.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"

namespace packaging {
struct Link : Group {
    COLUMN(ref,         document, "= coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO)");
    COLUMN(ref,         article, "= w.ID_ARTYKULU_WIAZ");
    COLUMN(decimal,     quantity, "= sum(round(w.ILOSC_WIAZ * p.ILOSC / w.ILOSC, 2))");  // storage units, not rounded to whole ones
    COLUMN(std::string, unit, "= w.JEDNOSTKA_WIAZ");
    COLUMN(decimal,     factor, "= case when w.PRZELICZNIK_WIAZ > 0 then w.PRZELICZNIK_WIAZ else 1 end");
    COLUMN(decimal,     goods, "= sum(p.ILOSC)");
    COLUMN(decimal,     leastGoods, "= max(w.ILOSC_MIN)");
    COLUMN(int32,       rounding, "= w.ZAOKRAGLENIE");
};
// A row for each linked article and warehouse document. `condition` is over positions `p` and links `w`.
std::vector<Link> linksOf(Server&, const std::string& condition);
// The packaging of the issues of a document; of all the marked ones when it is 0. A chain of corrections counts once, with
// its last quantities, under its first document.
std::vector<Link> packagingOf(Server&, int family, ref document, ref user);
decimal wholeQuantity(Server&, const Link&);  // as the storage unit allows
bool isMarked(Server&, const Link&, ref user, ref document);
ref returnOf(Server&, ref document);  // the RO that settles its packaging
}
