#include "dokument/retail/desk/bill.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/values/positionvalue.hpp"
#include <fmt/format.h>
#include <utility>

namespace retail_desk {
namespace {
using Position = PozycjaDokumentuMagazynowegoV;

std::string printedName(const Position& p)
{
    const auto wanted = [](text identifier) { return settingIs("s", "DrukIdentyfNaParag", identifier); };
    if (p.PLU != 0 && (p.RODZAJ_ARTYKULU == "O" || wanted("PLU"))) return fmt::format("{:06} {}", p.PLU, CLIP(p.NAZWA));
    if (wanted("indeks katalogowy")) return CLIP(p.INDEKS_KATALOGOWY) + " " + CLIP(p.NAZWA);
    if (wanted("indeks handlowy") && !p.INDEKS_HANDLOWY.blank()) return CLIP(p.INDEKS_HANDLOWY) + " " + CLIP(p.NAZWA);
    if (wanted("domyślny kod kreskowy") && !p.KOD_KRESKOWY.blank()) return CLIP(p.KOD_KRESKOWY) + " " + CLIP(p.NAZWA);
    return CLIP(p.NAZWA);
}

int32 modeOf(const Position& p, decimal discount, bool takenOff)
{
    if (p.RODZAJ_ARTYKULU == "O")
        return (p.RODZAJ_POZYCJI == "R" ? BILL_ITEM::packagingIssued : BILL_ITEM::packagingReturned)
               + takenOff * BILL_ITEM::packagingTakenOff;
    return (discount < 0 ? BILL_ITEM::discount : discount > 0 ? BILL_ITEM::markup : BILL_ITEM::plain) + takenOff * BILL_ITEM::takenOff;
}

}

bool hasDivisibleUnit(const PozycjaDokumentuMagazynowego& p)
{
    const auto unit =
        rows<std::string, decimal, bool>("call HX_PobierzJednostkeArtykulu(0,{},{},{})", GLO::ID_FIRMY, p.ID_ARTYKULU, p.JEDNOSTKA);
    return !unit.empty() && std::get<2>(unit[0]);
}

// What is taken off is worth the difference of two rounded values, so that the bill keeps the sum of the document.
BILL_ITEM billItem(const Position& p, decimal quantity, bool takenOff)
{
    Position rest = p;
    rest.ILOSC = p.ILOSC - quantity;
    const PositionValue whole(p, p.CENA_BRUTTO), left(rest, p.CENA_BRUTTO);
    BILL_ITEM item;
    item.CNAME = cut(printedName(p), BILL_ITEM::nameLength);
    item.CUNIT = CLIP(p.JEDNOSTKA);
    item.NVAT = p.KOD_VAT == "ZW" ? BILL_ITEM::exempt : p.KOD_VAT == "NP" ? BILL_ITEM::notTaxed : POBIERZSTAWKEVAT(p.KOD_VAT);
    item.NFLOAT = hasDivisibleUnit(p);
    item.NQUANTITY = ROUND(whole.quantity - left.quantity, 0.0001);
    item.NPRICE = p.CENA_BRUTTO;
    item.NBRUTTO = ROUND(item.NPRICE * item.NQUANTITY, 0.01);
    item.NXPRICE = whole.price;
    item.NXBRUTTO = ROUND(whole.value - left.value, 0.01);
    item.NPAYOUT = p.RODZAJ_ARTYKULU == "O" ? item.NBRUTTO : 0;
    item.NMODE = modeOf(p, whole.discount, takenOff);
    return item;
}

void Bill::prepare()
{
    Fiscal.disabled = opened || (!fiscal && !ISDEFAULTFPRN());
    Fiscal.forbidden = lacking("DetalWylFiskal");
}

void Bill::begin(bool byLines)
{
    lineByLine = byLines;
    fiscal = ISDEFAULTFPRN();
    printed.clear();
    opened = failed = storno = false;
}

void Bill::send(const BILL_ITEM& item)
{
    if (failed) return;
    failed = XPOS_PRINTITEM(owner.id(), item, !opened) == 0;
    opened = opened || !failed;
}

void Bill::followPositions()
{
    if (!lineByLine || !isFiscal() || failed) return;
    const auto stored = tryRecords<Position>("select * from POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V where ID_DOK_HANDLOWEGO={} and ILOSC<>0"
                                             " order by ID_POZ_DOK_MAG",
                                             DOKH.ID_DOKUMENTU_HANDLOWEGO);
    if (stored.failed) {
        failed = true;
        return MSG_OSTRZEZENIE(FILEERRORMSG());
    }
    auto before = std::exchange(printed, {});
    for (const Position& now : stored) {
        const auto line = before.extract(now.ID_POZ_DOK_MAG);
        const decimal more = ROUND(now.ILOSC - (line ? decimal(line.mapped().ILOSC) : 0), 0.000001);
        if (more != 0) send(more > 0 ? billItem(now, more, false) : billItem(line.mapped(), -more, true));
        printed[now.ID_POZ_DOK_MAG] = now;
    }
    for (const auto& [id, deleted] : before) send(billItem(deleted, deleted.ILOSC, true));
}

BillEnd Bill::end(const SaleSteps& steps)
{
    if (!lineByLine) return PRINTFISCALBILL(owner.id(), steps);
    followPositions();
    const BillEnd outcome = failed ? BillEnd::printerFailed : XPOS_ENDBILL(owner.id(), steps);
    failed = outcome == BillEnd::printerFailed;
    if (outcome == BillEnd::finished) opened = false;
    return outcome;
}

bool Bill::breakOff()
{
    if (XPOS_CANCELBILL(owner.id()) != 1) return false;
    printed.clear();
    opened = failed = false;
    fiscal = 0;
    return true;
}

void Bill::enterStorno()
{
    storno = !settingIs("s", "BlokFuncHaslo") || HASLOFUNKCJI("KDGBR_LKKEKY");
    if (storno) MSG_INFORMACJA("Paragon został wprowadzony w tryb stornowania!");
    else MSG_OSTRZEZENIE("Paragon nie został wprowadzony w tryb stornowania!");
}

}
