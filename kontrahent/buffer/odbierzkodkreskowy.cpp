// From a scanned code to its article, unit and quantity, and to the article's position on what is being edited.
#include "kontrahent/articles/codelookup.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/runtime/threads.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/settings.hpp"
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

enum class Side { none, sale, purchase };

Side sideOf(ScanContext context, text clipboardKind)
{
    using enum ScanContext;
    if (context == clipboard) {
        const Text<5> kind = clipboardKind;
        context = kind == "DM" ? warehouseDocument : kind == "DH" ? commercialDocument : kind == "ZAM" ? order : clipboard;
    }
    constexpr byte fromCustomer = 1;
    switch (context) {
    case warehouseDocument: return DOKMAG.ROZCHOD == 1 ? Side::sale : Side::purchase;
    case commercialDocument: return DOKH.TYP_DOKUMENTU == "s" ? Side::sale : Side::purchase;
    case order: return ZAM.TYP == fromCustomer ? Side::sale : Side::purchase;
    default: return Side::none;
    }
}

UsualUnit usualUnit(Side side)
{
    return side == Side::sale ? UsualUnit::ofSale : side == Side::purchase ? UsualUnit::ofPurchase : UsualUnit::ofStorage;
}

// Where values are counted from net prices, the weight must lead to the label's amount by them.
bool sellsByGross(ScanContext context)
{
    switch (context) {
    case ScanContext::warehouseDocument: return isGross(DOKMAG.BRUTTO_NETTO);
    case ScanContext::commercialDocument: return isGross(DOKH.OBLICZANIE_WG_CEN);
    case ScanContext::order: return isGross(ZAM.OBLICZANIE_WG_CEN);
    default: return true;
    }
}

// --- The quantity

void takeQuantity(const CodeMatch& match, const BARCODE_INFO& given, BARCODE_INFO& info)
{
    const bool ordinary = info.NTYPE != BarcodeType::inStore && info.NTYPE != BarcodeType::plu;
    GLO::ID_JEDNOSTKI_KRES = match.unit;
    GLO::N_ILOSC_KRES = +match.quantity;
    if (given.NTYPE == presetQuantity && ordinary) GLO::N_ILOSC_KRES = given.NQUANTITY != 0 ? given.NQUANTITY : 1;
    if (ordinary || info.NQUANTITY > 0) info.NAMOUNT = 0;
    if (info.NTYPE != BarcodeType::inStore) info.NQUANTITY = GLO::N_ILOSC_KRES;
}

// A code without a unit counts in the one that a new position of the article would get.
ref unitOfCode(Side side)
{
    ref unit = GLO::ID_JEDNOSTKI_KRES;
    if (!unit && side != Side::none) unit = side == Side::sale ? ART.ID_JEDNOSTKI_SPRZ : ART.ID_JEDNOSTKI_ZAK;
    return unit ? unit : ART.ID_JEDNOSTKI;
}

bool isDivisible(ref unit) { return one<int32>("select PODZIELNA from JEDNOSTKA where ID_JEDNOSTKI={}", unit) == 1; }

// The mark of a missing quantity is no quantity to convert. Nothing is rounded: a twelfth of a box must come back as one piece.
void convert(ref unit, decimal factor, BARCODE_INFO& info)
{
    if (factor <= 0 || info.NQUANTITY == quantityNotGiven) return;
    const decimal own = one<decimal>("select PRZELICZNIK from JEDNOSTKA where ID_JEDNOSTKI={}", unit);
    if (own > 0 && own != factor) info.NQUANTITY = info.NQUANTITY * own / factor;
}

// --- The position

ref documentPosition(text owner, ref id, text condition = "")
{
    if (!id) return 0;
    return one<ref>("select top 1 ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO r where " + std::string(owner)
                        + "={} and +ID_ARTYKULU={} and ILOSC>0" + std::string(condition) + " order by ID_POZ_DOK_MAG",
                    id, ART.ID_ARTYKULU);
}

ref findPosition(ScanContext context)
{
    constexpr text fromDelivery = " and exists (select 1 from TABELA_POWIAZAN_POZYCJI t inner join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                  " on p.ID_POZ_DOK_MAG=t.ID_POZ_DOK_PRZYCH"
                                  " where t.ID_POZ_DOK_ROZCH=r.ID_POZ_DOK_MAG and p.POZ_PRZYCHODU_OK=1)";
    const ref article = ART.ID_ARTYKULU;
    switch (context) {
    case ScanContext::warehouseDocument:
        return documentPosition("ID_DOK_MAGAZYNOWEGO", DOKMAG.ID_DOK_MAGAZYNOWEGO,
                                DOKMAG.WYCENA == "Z" && DOKMAG.ROZCHOD == 1 ? fromDelivery : "");
    case ScanContext::commercialDocument: return documentPosition("ID_DOK_HANDLOWEGO", DOKH.ID_DOKUMENTU_HANDLOWEGO);
    case ScanContext::stocktaking:
        return one<ref>("select max(ID_POZYCJI) from REM_ARTYKUL where ID_ARTYKULU={} and ID_DOK_MAGAZYNOWEGO={}", article,
                        DOKMAG.ID_DOK_MAGAZYNOWEGO);
    case ScanContext::order:
        return one<ref>("select min(ID_POZYCJI_ZAMOWIENIA) from POZYCJA_ZAMOWIENIA"
                        " where ID_ARTYKULU={} and ID_ZAMOWIENIA={} and ZAMOWIONO>0",
                        article, ZAM.ID_ZAMOWIENIA);
    case ScanContext::clipboard:
        return one<ref>("select min(ID_POZYCJI_SCHOWKA) from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU where ID_ARTYKULU={} and ID_UZYTKOWNIKA={}",
                        article, GLO::ID_UZYTKOWNIKA);
    default: return 0;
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

ScanResult ODBIERZKODKRESKOWY(ScanContext context, text scanned, BARCODE_INFO& info, ref& position, std::string& description,
                              byte keepQuantity)
{
    const std::string code = CLIP(Text<29>(scanned));
    const BARCODE_INFO given = info;
    if (GETBARCODEINFO(code, info) != 1) {
        if (info.NTYPE == BarcodeType::nothing) return ScanResult::ignored;
        MSG_OSTRZEZENIE("Kod kreskowy w błędnym formacie!");
        return ScanResult::failed;
    }
    ART.clear();
    const Side side = sideOf(context, description);
    const auto match = matchCode(GLO::ID_MAGAZYNU, code, info, usualUnit(side));
    if (!match) {
        display().beep(0, 0);
        MSG_OSTRZEZENIE(FILEERRORMSG());
        return ScanResult::failed;
    }
    takeQuantity(*match, given, info);
    if (!match->note.empty()) description = Text<500>(match->note);
    const bool known = match->article && !ART.read(match->article);
    if (!known || (side == Side::sale && ART.STAN == ART.ZAREZERWOWANO)) display().beep(150, 16);
    if (!known) return ScanResult::unknown;
    if (context != ScanContext::stocktaking && !doneOrWarned([] { refuseUnsaved(database(), ART.ID_ARTYKULU); })) {
        info = {};
        return ScanResult::ignored;  // told already
    }
    if (info.NQUANTITY == 0 && info.NTYPE != BarcodeType::inStore && isDivisible(unitOfCode(side))) info.NQUANTITY = quantityNotGiven;
    weighByAmount(info, ART.ID_ARTYKULU, unitOfCode(side), sellsByGross(context));
    if (side == Side::purchase) info.NAMOUNT = 0;  // the label's price is that of a sale

    const bool pricedByPiece = info.NTYPE == BarcodeType::inStore && info.NAMOUNT > 0;  // each such piece is a position of its own
    position = pricedByPiece ? ref() : findPosition(context);
    if (!position) return ScanResult::article;
    FILEMANAGER& positions = positionsOf(context);
    if (positions.read(position)) return ScanResult::failed;
    if (keepQuantity != 1) convert(unitOfCode(side), positions.record().field("PRZELICZNIK").asNumber(), info);
    return ScanResult::position;
}
