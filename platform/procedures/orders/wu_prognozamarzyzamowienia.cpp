// A position's goods cost what was issued for it, then what it has reserved, then what is free, and the rest the purchase price.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/costing.hpp"
#include "platform/procedures/orders/margin.hpp"
#include "platform/procedures/prices/margins.hpp"

namespace {
using namespace orders;

struct Ordered : Group {
    COLUMN(ref,         position, "= p.ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,         article, "= p.ID_ARTYKULU");
    COLUMN(std::string, name, "= a.NAZWA");
    COLUMN(std::string, index, "= a.INDEKS_KATALOGOWY");
    COLUMN(decimal,     quantity, "= round(p.ZAMOWIONO * p.PRZELICZNIK, 6)");
    COLUMN(decimal,     net, "= p.WARTOSC_NETTO");
    COLUMN(decimal,     gross, "= p.WARTOSC_BRUTTO");
    COLUMN(decimal,     leastMarkup, "= a.MIN_NARZUT");
};

struct Arguments : Group {
    COLUMN(ref, order);
    COLUMN(ref, company);
};

Rows forecast(Server& db, const Arguments& a)
{
    Rows all;
    for (const ColumnInfo& column : layoutOf<Margin>().columns) all.names.emplace_back(column.name);
    Costing costing(db);
    for (const Ordered& p : readAll<Ordered>(
             db, "from POZYCJA_ZAMOWIENIA_V p join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_ZAMOWIENIA = {} order by 1",
             a.order)) {
        const Amount cost = costing.costOf({.article = p.article, .quantity = p.quantity, .ordered = p.position}),
                     profit{money(p.net - cost.net), money(p.gross - cost.gross)};
        all.add(costing.remark(), a.order, p.article, p.name, p.index, p.quantity, p.net, cost.net, p.gross, cost.gross,
                prices::percentOf(profit.net, p.net), prices::percentOf(profit.net, cost.net), profit.net, profit.gross, p.leastMarkup, "",
                p.position);
    }
    return all;
}
const Procedure registered{"WU_PrognozaMarzyZamowienia", forecast};
}
