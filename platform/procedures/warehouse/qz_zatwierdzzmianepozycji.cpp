// Stores the change of a position and takes or gives back goods. "Del" or a quantity of 0 removes it.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/clearance.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

namespace {
using namespace warehouse;

constexpr text positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";
constexpr decimal leastCorrection = 0.0051;  // of a price: the form rounds to the grosz

// The window of returns counts what came back in the position's unit.
decimal receivedInStorageUnits(const QZ_ZatwierdzZmianePozycji& a, decimal factor)
{
    bool agrees = quantityOf(std::fabs(a.packagingIssued - a.packagingReceived) - a.quantity) == 0;
    return agrees ? a.packagingReceived : a.packagingReceived * factor;
}

// What the correction of an issue or of an invoice changes of the position. Another VAT code moves one of its prices, never both.
void demandCorrecting(Server& db, const Document& d, const QZ_ZatwierdzZmianePozycji& a)
{
    if (!d.DOK_KOREKTY || (!d.ROZCHOD && !d.ID_DOKUMENTU_HANDLOWEGO)) return;
    const auto stored =
        db.records<PozycjaDokumentuMagazynowego>("select * from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", a.position)
            .at(0);
    if (quantityOf(stored.ILOSC) != quantityOf(a.quantity))
        demandRight("KorDokHandlIlosc", "Brak uprawnień na korygowanie ilości!", d.ID_MAGAZYNU);
    const auto moved = [](decimal before, decimal after) { return std::fabs(after - before) > leastCorrection; };
    const bool repriced = stored.CENA_NETTO_WAL != 0
                              ? moved(stored.CENA_NETTO_WAL, a.currencyNet) && moved(stored.CENA_BRUTTO_WAL, a.currencyGross)
                              : moved(stored.CENA_NETTO, a.net) && moved(stored.CENA_BRUTTO, a.gross);
    const PricedOn here{d.ID_MAGAZYNU, d.RODZAJ_DOKUMENTU, d.WYCENA, d.ID_DOKUMENTU_HANDLOWEGO != 0, true};
    if (const text missing = repriced ? missingForPrice(here) : ""; !missing.empty())
        throw MissingRight(withMissingRight("Brak uprawnień na korygowanie cen!", missing));
}

Rows change(Server& db, const QZ_ZatwierdzZmianePozycji& a)
{
    const Document d = openDocumentOf(db, a.position);
    demandCorrecting(db, d, a);
    if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {} and ILOSC <> {}", a.position, quantityOf(a.quantity)))
        demand(db, Action::change, d);
    if (a.action == "Del" || quantityOf(a.quantity) == 0) {
        removePosition(db, a.position, a.withdrawal);
        return {};
    }
    if (!a.direction.blank()
        && !anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {} and RODZAJ_POZYCJI = {}", a.position, a.direction))
        throw Refusal("Zmiana kierunku pozycji jest niemożliwa!");
    if (anyRow(
            db,
            "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join ARTYKUL x on x.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_POZ_DOK_MAG = {}"
            " and x.ZABLOKOWANY = 1 and max(p.ILOSC, coalesce((select t.ILOSC from T_POZYCJA_MAG t where t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG),"
            " 0)) < {} and not (p.RODZAJ_ARTYKULU = 'O' and p.RODZAJ_POZYCJI = 'P')",
            a.position, quantityOf(a.quantity)))
        throw Refusal("Obrót artykułem został zablokowany!");
    decimal factor = a.factor > 0 ? a.factor : 1;
    updateRow(db, positions, a.position,
              {
                  {"JEDNOSTKA", CLIP(a.unit)},
                  {"PRZELICZNIK", factor},
                  {"ILOSC", a.quantity},
                  {"KOD_VAT", CLIP(a.vatCode)},
                  {"CENA_NETTO", a.net},
                  {"CENA_BRUTTO", a.gross},
                  {"CENA_NETTO_WAL", a.currencyNet},
                  {"CENA_BRUTTO_WAL", a.currencyGross},
                  {"RABAT", signedDiscount(a.discount, a.discountSign)},
                  {"OPAKOWANIA_WYDANO", a.packagingIssued},
                  {"OPAKOWANIA_PRZYJETO", receivedInStorageUnits(a, factor)},
                  {"NR_PACZKI", CLIP(a.parcel)},
              });
    if (!a.priceSource.blank())
        prices::changeSources(db, d.ID_FIRMY, sqlText("p.ID_POZ_DOK_MAG = {}", a.position), [&] {
            updateRow(db, positions, a.position, {{"ZNACZNIK_CENY", a.priceSource}});
        });
    if (a.marginPrice >= 0) updateRow(db, positions, a.position, {{"CZB_MARZA", a.marginPrice}});
    if (a.belowCost) clearance::agreeToPrice(db, a.position);
    if (!d.DOK_KOREKTY && same(companySetting(db, d.ID_FIRMY, "CenaZakSprz"), "Blokuj"))
        clearance::refuseBelowCost(db, sqlText("p.ID_POZ_DOK_MAG = {}", a.position));
    followPosition(db, a.position, a.withdrawal);
    return {};
}
const Procedure registered{change};
}
