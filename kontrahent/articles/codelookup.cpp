#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

namespace {

// Each statement answers article, unit, quantity, description, whether positions take it, and barcode.
constexpr text fromBarcodes = "select top 1 ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC, OPIS, PRZENOS_OPIS, KOD_KRESKOWY"
                              " from KOD_KRESKOWY where ID_MAGAZYNU={}";

std::string byPlu(ref warehouse, std::uint32_t plu, UsualUnit unit)
{
    // 0 is what articles without a PLU have.
    return sqlText(
        "select top 1 ID_ARTYKULU, coalesce(case when {} then ID_JEDNOSTKI_SPRZ when {} then ID_JEDNOSTKI_ZAK end, ID_JEDNOSTKI),"
        " 1, '', 0, '' from ARTYKUL where ID_MAGAZYNU={} and PLU={} and PLU<>0",
        unit == UsualUnit::ofSale, unit == UsualUnit::ofPurchase, warehouse, plu);
}

// The bounds let the index serve, and keep "%" in a code from matching everything.
std::string byBeginning(ref warehouse, const std::string& beginning)
{
    return sqlText(fromBarcodes, warehouse)
           + sqlText(" and KOD_KRESKOWY>={} and KOD_KRESKOWY<{} order by KOD_KRESKOWY", beginning, beginning + "\uFFFF");
}

// The beginning of a scale's code may be kept as a barcode. Codes of neighbouring articles share six digits, so the
// surer matches come first.
std::vector<std::string> statementsFor(ref warehouse, const std::string& code, const BARCODE_INFO& info, UsualUnit unit, CodeSearch search)
{
    constexpr std::size_t longBeginning = 7, shortBeginning = 6;
    const std::string plu = byPlu(warehouse, info.NPLU, unit);
    if (info.NTYPE == BarcodeType::inStore && code.starts_with('2') && code.size() >= longBeginning && code.substr(2, 5) != "00000")
        return {byBeginning(warehouse, cut(code, longBeginning)), plu, byBeginning(warehouse, cut(code, shortBeginning))};
    if (info.NTYPE == BarcodeType::inStore || info.NTYPE == BarcodeType::plu) return {plu};
    if (search == CodeSearch::asUserSet && !settingIs("u", "WyszArtWgLok", "dokładnie pasujący")) return {byBeginning(warehouse, code)};
    return {sqlText(fromBarcodes, warehouse) + sqlText(" and KOD_KRESKOWY={}", code)};
}

}

std::optional<CodeMatch> matchCode(ref warehouse, text code, const BARCODE_INFO& info, UsualUnit usual, CodeSearch search)
{
    for (const std::string& statement : statementsFor(warehouse, CLIP(code), info, usual, search)) {
        const auto found = rows<ref, ref, decimal, std::string, bool, std::string>(statement);
        if (found.failed) return {};
        for (const auto& [article, unit, quantity, description, passed, barcode] : found)
            return CodeMatch{article, unit, quantity, !CLIP(description).empty(), barcode, passed ? description : ""};
    }
    return CodeMatch{};
}

void weighByAmount(BARCODE_INFO& info, ref article, ref unitId, bool byGross)
{
    if (info.NTYPE != BarcodeType::inStore || info.NQUANTITY > 0 || info.NAMOUNT <= 0) return;
    Server& db = database();
    const auto unit = prices::findUnit(db, article, unitId);
    if (unit && !unit->divisible) {
        info.NQUANTITY = 1;
        return;
    }
    // As the scales know it: without the terms of the contractor.
    const auto offer = prices::bestOffer(db, {article, GLO::ID_KONTR_SPRZEDAZY, TODAY()});
    decimal price = 0;
    if (offer) {
        const decimal rate = prices::rateBefore(db, offer->currency, TODAY()) * (1 + offer->discount / 100);
        const auto vat = db.value<std::string>("select VAT_SPRZEDAZY from ARTYKUL where ID_ARTYKULU={}", article);
        price = byGross ? money(offer->price.gross * rate) : money(offer->price.net * rate) * (1 + vatRate(db, vat) / 100);
    }
    info.NQUANTITY = price > 0 ? toPlaces(info.NAMOUNT / (price * (unit ? unit->factor : 1)), 4) : quantityNotGiven;
    info.NAMOUNT = 0;
}

std::optional<CodeMatch> lookUpCode(ref warehouse, text code, CodeSearch search)
{
    BARCODE_INFO info;
    if (GETBARCODEINFO(code, info) != 1) {
        MSG_OSTRZEZENIE("Kod kreskowy w błędnym formacie!");
        return {};
    }
    auto match = matchCode(warehouse, code, info, UsualUnit::ofSale, search);
    if (!match) MSG_OSTRZEZENIE(FILEERRORMSG());
    if (!match || !match->article || info.NTYPE != BarcodeType::inStore) return match;
    const decimal amount = info.NQUANTITY > 0 ? 0 : info.NAMOUNT;
    weighByAmount(info, match->article, match->unit);
    return CodeMatch{.article = match->article,
                     .unit = match->unit,
                     .quantity = info.NQUANTITY > quantityNotGiven ? info.NQUANTITY : 0,
                     .amount = amount};
}
