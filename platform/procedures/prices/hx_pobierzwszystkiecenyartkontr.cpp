// Every sale price of a storage unit that the contractor could get, a row each.
#include "platform/procedures/prices/prices.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,   article);
    COLUMN(ref,   contractor);
    COLUMN(int32, unused);
    COLUMN(date,  day);
};

Rows list(Server& db, const Arguments& a)
{
    Rows rows;
    for (const prices::Offer& o : prices::offers(db, {a.article, a.contractor, a.day}))
        rows.add(o.price.net, o.price.gross, o.currency, o.discount, o.name, o.description, prices::rateBefore(db, o.currency, a.day),
                 int(o.kind), std::int64_t(o.record), o.source());
    return rows;
}
const Procedure registered{"HX_PobierzWszystkieCenyArtKontr", list};
}
