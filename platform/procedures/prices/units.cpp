#include "platform/procedures/prices/units.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace prices {
std::string usualUnit(TradeSide side)
{
    const text own = side == TradeSide::sale ? "ID_JEDNOSTKI_SPRZ" : side == TradeSide::purchase ? "ID_JEDNOSTKI_ZAK" : "";
    return own.empty() ? "a.ID_JEDNOSTKI" : "coalesce(" + savedColumn("ARTYKUL", own, "a") + ", a.ID_JEDNOSTKI)";
}

std::string filledUnit(const std::string& wanted, const std::string& storageUnits)
{
    const std::string factor = savedColumn("JEDNOSTKA", "PRZELICZNIK", "w");
    return "coalesce((select w.ID_JEDNOSTKI from JEDNOSTKA w left join JEDNOSTKA s on s.ID_JEDNOSTKI = a.ID_JEDNOSTKI where w.ID_JEDNOSTKI = "
           + wanted + " and round(round(" + storageUnits + " * 1.0 / " + factor + ", iif(w.PODZIELNA and s.PODZIELNA, 4, 0)) * " + factor
           + ", 4) = round(" + storageUnits + ", 4)), a.ID_JEDNOSTKI)";
}

Portion portionOf(Server& db, ref article, TradeSide side, const Quantity& quantity, ref company)
{
    const auto ofArticle = [&](const std::string& unit) {
        return presentUnit(db, article, db.value<ref>("select " + unit + " from ARTYKUL a where a.ID_ARTYKULU = {}", article), {}, company);
    };
    const decimal amount = quantity.amount();
    if (quantity.counts() == Quantity::Counts::storageUnits) {
        const std::string& kept = quantity.shownIn();
        const std::string wanted = kept.empty() ? usualUnit(side) : sqlText("{}", presentUnit(db, article, 0, kept, company).id);
        return {ofArticle(filledUnit(wanted, sqlText("{}", amount))), amount};
    }
    const Unit unit = quantity.counts() == Quantity::Counts::usualUnits ? ofArticle(usualUnit(side))
                                                                        : presentUnit(db, article, quantity.unit(), {}, company);
    return {unit, unit.storageUnits(amount)};
}
}
