// From a scanned code to its article, unit and quantity, and to the article's position on what is being edited.
#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"
#include "platform/tables/pozycja_zamowienia.hpp"
#include "platform/tables/rem_artykul_v.hpp"
#include "platform/tables/torvan_schowek_pozycji_dokumentu_v.hpp"
#include "platform/tables/zamowienie.hpp"

namespace {

struct Terms {
    TradeSide side = TradeSide::none;
    bool issues = false, sells = false;
    bool byGross = true;  // where values are counted from net prices, a weight must lead to the label's amount by them
};

Terms termsOf(ScanContext context, text kind)
{
    using enum ScanContext;
    if (context == clipboard)
        context = kind == "DM" ? warehouseDocument : kind == "DH" ? commercialDocument : kind == "ZAM" ? order : clipboard;
    constexpr byte fromCustomer = 1;
    const auto trade = [](bool sale, text mode) { return Terms{sale ? TradeSide::sale : TradeSide::purchase, sale, sale, isGross(mode)}; };
    switch (context) {
    case warehouseDocument:
        return {sideOfValuation(DOKMAG.WYCENA), DOKMAG.ROZCHOD == 1, DOKMAG.ROZCHOD == 1 && DOKMAG.WYCENA == "S",
                isGross(DOKMAG.BRUTTO_NETTO)};
    case commercialDocument: return trade(DOKH.TYP_DOKUMENTU == "s", DOKH.OBLICZANIE_WG_CEN);
    case order: return trade(ZAM.TYP == fromCustomer, ZAM.OBLICZANIE_WG_CEN);
    default: return {};
    }
}

// --- The position

using FoundPosition = std::tuple<ref, bool>;  // and whether it costs what the label says
const FoundPosition nowhere{0, true};

// Each piece with a label of its own amount is a position: that one is meant. Another one only shows that there is such an article.
FoundPosition byAmount(const std::string& key, const std::string& positions, decimal amount)
{
    constexpr decimal rounding = 0.05;  // by which net prices and those in a currency miss the amount
    const auto found = rows<ref, bool>(sqlText("select top 1 " + key + ", {}<=0 or abs(CENA_BRUTTO-{})<{} ", amount, amount, rounding)
                                       + positions + " order by 2 desc, 1");
    return found.empty() ? nowhere : found[0];
}

FoundPosition documentPosition(text owner, ref id, decimal amount, text condition = "")
{
    if (!id) return nowhere;
    return byAmount("ID_POZ_DOK_MAG",
                    sqlText("from POZYCJA_DOKUMENTU_MAGAZYNOWEGO r where " + std::string(owner) + "={} and +ID_ARTYKULU={} and ILOSC>0"
                                + std::string(condition),
                            id, ART.ID_ARTYKULU),
                    amount);
}

FoundPosition findPosition(ScanContext context, decimal amount)
{
    constexpr text fromDelivery = " and exists (select 1 from TABELA_POWIAZAN_POZYCJI t inner join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                  " on p.ID_POZ_DOK_MAG=t.ID_POZ_DOK_PRZYCH"
                                  " where t.ID_POZ_DOK_ROZCH=r.ID_POZ_DOK_MAG and p.POZ_PRZYCHODU_OK=1)";
    const ref article = ART.ID_ARTYKULU;
    switch (context) {
    case ScanContext::warehouseDocument:
        return documentPosition("ID_DOK_MAGAZYNOWEGO", DOKMAG.ID_DOK_MAGAZYNOWEGO, amount,
                                DOKMAG.WYCENA == "Z" && DOKMAG.ROZCHOD == 1 ? fromDelivery : "");
    case ScanContext::commercialDocument: return documentPosition("ID_DOK_HANDLOWEGO", DOKH.ID_DOKUMENTU_HANDLOWEGO, amount);
    case ScanContext::stocktaking:
        return {one<ref>("select max(ID_POZYCJI) from REM_ARTYKUL where ID_ARTYKULU={} and ID_DOK_MAGAZYNOWEGO={}", article,
                         DOKMAG.ID_DOK_MAGAZYNOWEGO),
                true};
    case ScanContext::order:
        return byAmount(
            "ID_POZYCJI_ZAMOWIENIA",
            sqlText("from POZYCJA_ZAMOWIENIA where ID_ARTYKULU={} and ID_ZAMOWIENIA={} and ZAMOWIONO>0", article, ZAM.ID_ZAMOWIENIA),
            amount);
    case ScanContext::clipboard:
        return {one<ref>("select min(ID_POZYCJI_SCHOWKA) from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_ARTYKULU={} and ID_UZYTKOWNIKA={}",
                         article, GLO::ID_UZYTKOWNIKA),
                true};
    default: return nowhere;
    }
}

FILEMANAGER& positionsOf(ScanContext context)
{
    switch (context) {
    case ScanContext::stocktaking: return REMAV;
    case ScanContext::order: return POZZ;
    case ScanContext::clipboard: return SPD;
    default: return POZDOKMAGV;
    }
}

}

ScannedCode ODBIERZKODKRESKOWY(ScanContext context, text scanned, decimal typedQuantity, text kind)
{
    const std::string code = CLIP(Text<29>(scanned));
    BARCODE_INFO info;
    if (GETBARCODEINFO(code, info) != 1) {
        if (info.NTYPE == BarcodeType::nothing)
            return {.result = ScanResult::ignored, .chosen = {.quantity = Quantity::inUsualUnits(info.NQUANTITY)}};
        MSG_OSTRZEZENIE("Kod kreskowy w błędnym formacie!");
        return {};
    }
    ART.clear();
    const auto match = matchCode(GLO::ID_MAGAZYNU, code, info);
    if (!match) {
        display().beep(0, 0);
        MSG_OSTRZEZENIE(FILEERRORMSG());
        return {};
    }
    ScannedCode answer{.result = ScanResult::unknown, .chosen = match->chosen};
    Chosen& chosen = answer.chosen;
    if (!match->describes) chosen.description.clear();
    chosen.take({.quantity = typedQuantity});
    const Terms terms = termsOf(context, kind);
    const bool known = chosen.article && !ART.read(chosen.article);
    if (!known || (terms.issues && ART.STAN == ART.ZAREZERWOWANO)) display().beep(150, 16);
    if (!known) return answer;
    if (context != ScanContext::stocktaking && !doneOrWarned([] { refuseNeverSaved(database(), ART.ID_ARTYKULU); }))
        return {.result = ScanResult::ignored, .chosen = {.article = chosen.article}};  // told already

    weighLabel(chosen, terms.byGross, terms.sells);
    const prices::Portion portion = prices::portionOf(database(), chosen.article, terms.side, chosen.quantity);
    chosen.measured = !chosen.quantity.known() && portion.unit.divisible;
    answer.storageUnits = portion.storageUnits;
    std::tie(answer.position, answer.atItsPrice) = findPosition(context, chosen.toPay);
    answer.result = !answer.position                                  ? ScanResult::article
                    : positionsOf(context).read(answer.position) != 0 ? ScanResult::failed
                                                                      : ScanResult::position;
    return answer;
}
