// Abbreviation, factor, divisibility and id of a unit of the article; no row when there is none.
#include "platform/procedures/prices/prices.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,      unit);
    COLUMN(ref,      company);
    COLUMN(ref,      article);
    COLUMN(Text<10>, abbreviation);
};

Rows find(Server& db, const Arguments& a)
{
    std::optional<prices::Unit> unit = prices::findUnit(db, a.article, a.unit, a.abbreviation, a.company);
    return unit ? Rows::of(unit->abbreviation, unit->factor, unit->divisible, unit->id) : Rows{};
}
const Procedure registered{"HX_PobierzJednostkeArtykulu", find};
}
