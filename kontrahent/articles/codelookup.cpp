#include "kontrahent/articles/codelookup.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"

namespace {

// Each statement answers article, unit, quantity, description and barcode.
constexpr text fromBarcodes = "select top 1 ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC, OPIS, KOD_KRESKOWY"
                              " from KOD_KRESKOWY where ID_MAGAZYNU={}";

std::string byPlu(ref warehouse, std::uint32_t plu)
{
    // 0 is what articles without a PLU have.
    return sqlText("select top 1 ID_ARTYKULU, coalesce(ID_JEDNOSTKI_SPRZ, ID_JEDNOSTKI), 1, '', '' from ARTYKUL"
                   " where ID_MAGAZYNU={} and PLU={} and PLU<>0",
                   warehouse, plu);
}

// The bounds let the index serve, and keep "%" in a code from matching everything.
std::string byBeginning(ref warehouse, const std::string& beginning)
{
    return sqlText(fromBarcodes, warehouse)
           + sqlText(" and KOD_KRESKOWY>={} and KOD_KRESKOWY<{} order by KOD_KRESKOWY", beginning, beginning + "\uFFFF");
}

std::vector<std::string> statementsFor(ref warehouse, const std::string& code, const BARCODE_INFO& info, CodeSearch search)
{
    if (info.NTYPE == BarcodeType::inStore && code.starts_with('2') && code.substr(2, 5) != "00000")
        return {byBeginning(warehouse, cut(code, 7)), byPlu(warehouse, info.NPLU), byBeginning(warehouse, cut(code, 6))};
    if (info.NTYPE == BarcodeType::inStore || info.NTYPE == BarcodeType::plu) return {byPlu(warehouse, info.NPLU)};
    if (search == CodeSearch::asUserSet && !settingIs("u", "WyszArtWgLok", "dokładnie pasujący")) return {byBeginning(warehouse, code)};
    return {sqlText(fromBarcodes, warehouse) + sqlText(" and KOD_KRESKOWY={}", code)};
}

}

std::optional<CodeMatch> lookUpCode(ref warehouse, text code, CodeSearch search)
{
    BARCODE_INFO info;
    if (GETBARCODEINFO(code, info) != 1) {
        MSG_OSTRZEZENIE("Kod kreskowy w błędnym formacie!");
        return {};
    }
    for (const std::string& statement : statementsFor(warehouse, CLIP(code), info, search)) {
        auto found = rows<ref, ref, decimal, std::string, std::string>(statement);
        if (found.failed) {
            MSG_OSTRZEZENIE(FILEERRORMSG());
            return {};
        }
        for (auto& [article, unit, quantity, description, barcode] : found)
            return info.NTYPE == BarcodeType::inStore ? CodeMatch{article, unit, info.NQUANTITY}
                                                      : CodeMatch{article, unit, quantity, !CLIP(description).empty(), barcode};
    }
    return CodeMatch{};
}
