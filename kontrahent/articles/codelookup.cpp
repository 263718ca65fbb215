#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <cmath>

namespace {

// Each statement answers article, unit, quantity, description, and whether it is for positions too; the code stands last so that its index
// gives the order. What a colleague is changing in the article's form is scanned as it was.
std::string fromBarcodes(ref warehouse)
{
    return "select top 1 ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC, OPIS, PRZENOS_OPIS, KOD_KRESKOWY from " + savedRows("KOD_KRESKOWY")
           + sqlText(" where ID_MAGAZYNU={}", warehouse);
}

// 0 is what articles without a PLU have.
std::string byPlu(ref warehouse, std::uint32_t plu)
{
    return sqlText("select top 1 ID_ARTYKULU, null, 1, '', 0 from ARTYKUL where ID_MAGAZYNU={} and PLU={} and PLU<>0", warehouse, plu);
}

// The bounds let the index serve, and keep "%" in a code from matching everything.
std::string byBeginning(ref warehouse, const std::string& beginning)
{
    return fromBarcodes(warehouse)
           + sqlText(" and KOD_KRESKOWY>={} and KOD_KRESKOWY<{} order by KOD_KRESKOWY", beginning, beginning + "\uFFFF");
}

// The beginning of a scale's code may be kept as a barcode. Codes of neighbouring articles share six digits, so the
// surer matches come first.
std::vector<std::string> statementsFor(ref warehouse, const std::string& code, const BARCODE_INFO& info, CodeSearch search)
{
    constexpr std::size_t longBeginning = 7, shortBeginning = 6;
    const std::string plu = byPlu(warehouse, info.NPLU);
    if (info.NTYPE == BarcodeType::inStore && code.starts_with('2') && code.size() >= longBeginning && code.substr(2, 5) != "00000")
        return {byBeginning(warehouse, cut(code, longBeginning)), plu, byBeginning(warehouse, cut(code, shortBeginning))};
    if (info.NTYPE == BarcodeType::inStore || info.NTYPE == BarcodeType::plu) return {plu};
    if (search == CodeSearch::asUserSet && !settingIs("u", "WyszArtWgLok", "dokładnie pasujący")) return {byBeginning(warehouse, code)};
    return {fromBarcodes(warehouse) + sqlText(" and KOD_KRESKOWY={}", code)};
}

// Scales weigh what is kept in kilograms. Other labels were printed for the sale, whatever the goods are scanned for.
Quantity labelled(ref article, decimal amount, ref unit)
{
    const auto kept = prices::findUnit(database(), article);
    if (kept && same(kept->abbreviation, "kg")) return Quantity::ofCode(amount, kept->id);
    return Quantity::ofCode(amount, prices::portionOf(database(), article, TradeSide::sale, Quantity::ofCode(0, unit)).unit.id);
}

// Gross, of one `unit`, as the scales know it: without the terms of the contractor.
decimal scalePrice(ref article, const prices::Unit& unit, bool byGross)
{
    Server& db = database();
    const auto offer = prices::bestOffer(db, {article, GLO::ID_KONTR_SPRZEDAZY, TODAY()});
    if (!offer) return 0;
    const Amount price = offer->price * (prices::rateBefore(db, offer->currency, TODAY()) * (1 + offer->discount / 100) * unit.factor);
    const auto vat = db.value<std::string>("select VAT_SPRZEDAZY from ARTYKUL where ID_ARTYKULU={}", article);
    return byGross ? money(price.gross) : money(price.net) * (1 + vatRate(db, vat) / 100);
}

}

std::optional<CodeMatch> matchCode(ref warehouse, text code, const BARCODE_INFO& info, CodeSearch search)
{
    const bool label = info.NTYPE == BarcodeType::inStore;  // it tells the quantity, or what that costs
    for (const std::string& statement : statementsFor(warehouse, CLIP(code), info, search)) {
        const auto found = tryRows<ref, ref, decimal, std::string, bool>(statement);
        if (found.failed) return {};
        for (const auto& [article, unit, quantity, description, describes] : found)
            return CodeMatch{{.article = article,
                              .quantity = label ? labelled(article, info.NQUANTITY, unit) : Quantity::ofCode(quantity, unit),
                              .weighed = label,
                              .toPay = label && info.NQUANTITY <= 0 ? info.NAMOUNT : 0,
                              .description = CLIP(description)},
                             describes};
    }
    return CodeMatch{};
}

void weighLabel(Chosen& chosen, bool byGross, bool sold)
{
    if (chosen.toPay <= 0 || chosen.quantity.known() || chosen.measured) return;
    const prices::Unit unit = prices::portionOf(database(), chosen.article, TradeSide::sale, chosen.quantity).unit;
    if (!unit.divisible) {
        chosen.quantity = Quantity::ofCode(1, unit.id);
        if (!sold) chosen.toPay = 0;
        return;
    }
    const decimal price = scalePrice(chosen.article, unit, byGross), amount = price > 0 ? chosen.toPay / price : 0;
    const auto storage = prices::findUnit(database(), chosen.article);
    const bool inWholeUnits = storage && !storage->divisible;  // as grams that are sold by the kilogram
    chosen.quantity =
        inWholeUnits ? Quantity::inStorageUnits(std::round(amount * unit.factor)) : Quantity::ofCode(toPlaces(amount, 4), unit.id);
    chosen.measured = !chosen.quantity.known();
    chosen.toPay = 0;
}

bool isBarcode(ref warehouse, text code)
{
    BARCODE_INFO info;
    if (GETBARCODEINFO(code, info) != 1) return false;
    const auto match = matchCode(warehouse, code, info, CodeSearch::whole);
    return match && match->chosen.article;
}

std::optional<Chosen> lookUpCode(ref warehouse, text code, CodeSearch search)
{
    BARCODE_INFO info;
    if (GETBARCODEINFO(code, info) != 1) {
        MSG_OSTRZEZENIE("Kod kreskowy w błędnym formacie!");
        return {};
    }
    const auto match = matchCode(warehouse, code, info, search);
    if (match) return match->chosen;
    MSG_OSTRZEZENIE(FILEERRORMSG());
    return {};
}
