// From a scanned code to its article, unit and quantity, and to the article's position on what is being edited.
#include "kontrahent/buffer.hpp"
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

struct Match : Group {
    COLUMN(ref,         ID_ARTYKULU);
    COLUMN(ref,         ID_JEDNOSTKI);
    COLUMN(decimal,     DOM_ILOSC);
    COLUMN(byte,        PRZENOS_OPIS);
    COLUMN(std::string, OPIS);
};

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

// --- The article

Found<Match> byBarcode(text condition)
{
    return records<Match>(sqlText("select top 1 ID_ARTYKULU, ID_JEDNOSTKI, DOM_ILOSC, PRZENOS_OPIS, OPIS from KOD_KRESKOWY"
                                  " where ID_MAGAZYNU={} and ",
                                  GLO::ID_MAGAZYNU)
                          + std::string(condition) + " order by KOD_KRESKOWY");
}

// In the order of the codes an equal one comes before all that only begin so.
Found<Match> byBeginning(text beginning) { return byBarcode(sqlText("KOD_KRESKOWY like {}", likeEscaped(beginning) + "%")); }

// Articles without a PLU hold 0.
Found<Match> byPlu(std::uint32_t plu, Side side)
{
    return records<Match>("select top 1 ID_ARTYKULU, 1 DOM_ILOSC,"
                          " coalesce(case when {} then ID_JEDNOSTKI_SPRZ when {} then ID_JEDNOSTKI_ZAK end, ID_JEDNOSTKI) ID_JEDNOSTKI"
                          " from ARTYKUL where ID_MAGAZYNU={} and PLU={} and PLU<>0",
                          side == Side::sale, side == Side::purchase, GLO::ID_MAGAZYNU, plu);
}

// The beginning of a scale's code may be kept as a barcode. Codes of neighbouring articles share six digits, so the
// surer matches come first.
Found<Match> byInStoreCode(text code, std::uint32_t plu, Side side)
{
    constexpr std::size_t longBeginning = 7, shortBeginning = 6;
    if (!code.starts_with('2') || code.size() < longBeginning || code.substr(2, 5) == "00000") return byPlu(plu, side);
    Found<Match> found = byBeginning(code.substr(0, longBeginning));
    if (found.empty() && !found.failed) found = byPlu(plu, side);
    if (found.empty() && !found.failed) found = byBeginning(code.substr(0, shortBeginning));
    return found;
}

Found<Match> findArticle(text code, const BARCODE_INFO& info, Side side)
{
    if (info.NTYPE == BarcodeType::inStore) return byInStoreCode(code, info.NPLU, side);
    if (info.NTYPE == BarcodeType::plu) return byPlu(info.NPLU, side);
    Found<Match> found = byBarcode(sqlText("KOD_KRESKOWY={}", code));
    return found.empty() && !found.failed && !settingIs("u", "WyszArtWgLok", "dokładnie pasujący") ? byBeginning(code) : found;
}

// --- The quantity

void takeQuantity(const Match& match, const BARCODE_INFO& given, BARCODE_INFO& info)
{
    const bool ordinary = info.NTYPE != BarcodeType::inStore && info.NTYPE != BarcodeType::plu;
    GLO::ID_JEDNOSTKI_KRES = match.ID_JEDNOSTKI;
    GLO::N_ILOSC_KRES = match.DOM_ILOSC;
    if (given.NTYPE == presetQuantity && ordinary) GLO::N_ILOSC_KRES = given.NQUANTITY != 0 ? given.NQUANTITY : 1;
    if (info.NTYPE != BarcodeType::plu) info.NAMOUNT = 0;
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
    const Found<Match> found = findArticle(code, info, side);
    if (found.failed) {
        display().beep(0, 0);
        MSG_OSTRZEZENIE(FILEERRORMSG());
        return ScanResult::failed;
    }
    const Match match = found.empty() ? Match{} : found[0];
    takeQuantity(match, given, info);
    if (match.PRZENOS_OPIS == 1) description = Text<500>(match.OPIS);
    const bool known = match.ID_ARTYKULU && !ART.read(match.ID_ARTYKULU);
    if (!known || (side == Side::sale && ART.STAN == ART.ZAREZERWOWANO)) display().beep(150, 16);
    if (!known) return ScanResult::unknown;
    if (info.NQUANTITY == 0 && info.NTYPE != BarcodeType::inStore && isDivisible(unitOfCode(side))) info.NQUANTITY = quantityNotGiven;

    position = findPosition(context);
    if (!position) return ScanResult::article;
    FILEMANAGER& positions = positionsOf(context);
    if (positions.read(position)) return ScanResult::failed;
    if (keepQuantity != 1) convert(unitOfCode(side), positions.record().field("PRZELICZNIK").asNumber(), info);
    return ScanResult::position;
}
