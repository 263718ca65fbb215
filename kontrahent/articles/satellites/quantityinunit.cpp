#include "kontrahent/articles/satellites/quantityinunit.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/common/printouts/words.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/session.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/values/wholeunits.hpp"
#include <map>

namespace {

ArticleUnit findUnit(ref unit, ref article, text abbreviation)
{
    for (auto& [shown, factor, divisible] :
         rows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu({}, {}, {}, {})", unit, GLO::ID_FIRMY, article, abbreviation))
        return {shown, factor, divisible};
    return {};
}

std::map<std::string, std::string> lastUnits;  // as saved last, by form
const OfUser units{lastUnits};

}

ArticleUnit ArticleUnit::withId(ref unit) { return findUnit(unit, 0, ""); }
ArticleUnit ArticleUnit::named(ref article, text abbreviation) { return findUnit(0, article, abbreviation); }
bool ArticleUnit::holds(decimal quantity) const { return divisible || isWhole(toPlaces(quantity, 4)); }

QuantityInUnit::QuantityInUnit(WINDOWMANAGER& window, text unitCaption, Decimal<6>& stored, Decimal<6>& factor, Text<10>& unit)
    : Component(window), Quantity(window, "&Ilość", entered, {.accepted = {this, &QuantityInUnit::takeQuantity}, .width = 14}),
      Unit(window, unitCaption, unit, {this, &QuantityInUnit::chooseUnit}, {.readOnly = true, .skipped = true}), manager(window),
      stored(stored), factor(factor), unit(unit)
{
    Unit.Pick.onKey(Key::Ctrl + Key::Quote, [this] { recallUnit(); });
}

void QuantityInUnit::close()
{
    if (manager.Response == completed) lastUnits[manager.procedure] = CLIP(unit);
}

void QuantityInUnit::begin(ref ofArticle, ref storageUnit)
{
    article = ofArticle;
    storageId = storageUnit;
    storage = ArticleUnit::withId(storageUnit);
    if (unit.blank()) {
        unit = storage.abbreviation;
        stored = factor = 1;
    }
    if (factor <= 0) factor = 1;
    entered = inUnit(stored, factor);
    ArticleUnit own = ArticleUnit::named(article, unit);
    Quantity.picture = own.holds(entered) ? own.picture() : ArticleUnit().picture();
}

std::string QuantityInUnit::storedText() const { return quantityText(stored) + " " + storage.abbreviation; }

// A third of a dozen must stay four pieces when it is only accepted again.
void QuantityInUnit::takeQuantity()
{
    if (entered != inUnit(stored, factor)) stored = toPlaces(entered * factor, 4);
}

void QuantityInUnit::chooseUnit()
{
    if (manager.acceptTyped()) return;
    WYBIERZJEDNOSTKEARTYKULU(article, storageId, stored, entered, factor, unit);
    if (GLOBALRESPONSE != completed) return;
    unit = JED.SKROT;
    factor = JED.PRZELICZNIK;
    begin(article, storageId);
    manager.select(Quantity);
}

void QuantityInUnit::recallUnit()
{
    const auto last = lastUnits.find(manager.procedure);
    if (last == lastUnits.end() || manager.acceptTyped()) return;
    const ArticleUnit recalled = ArticleUnit::named(article, last->second);
    if (recalled.abbreviation.empty()) return;  // this article lacks it
    unit = recalled.abbreviation;
    factor = recalled.factor;
    stored = toPlaces(entered * factor, 4);
    begin(article, storageId);
}

bool chooseFromArticles(text mode, ref warehouse)
{
    GLO::KONTEKST = mode;
    return picked(SUROWCE_BRW, warehouse);
}
