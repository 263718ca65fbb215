// Stores the change of a position and takes or gives back goods. "Del" or a quantity of 0 removes it.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,      document);
    COLUMN(ref,      invoice);
    COLUMN(ref,      position);
    COLUMN(ref,      article);
    COLUMN(Text<1>,  direction);
    COLUMN(Text<1>,  articleKind);
    COLUMN(date,     day);
    COLUMN(Text<10>, unit);
    COLUMN(decimal,  factor);
    COLUMN(Text<3>,  vatCode);
    COLUMN(decimal,  net);
    COLUMN(decimal,  gross);
    COLUMN(decimal,  currencyNet);
    COLUMN(decimal,  currencyGross);
    COLUMN(decimal,  discount);
    COLUMN(int32,    discountSign);
    COLUMN(decimal,  packagingIssued);
    COLUMN(decimal,  packagingReceived);
    COLUMN(decimal,  quantity);
    COLUMN(decimal,  previousQuantity);  // callers differ in what they pass
    COLUMN(Text<6>,  withdrawal);
    COLUMN(Text<1>,  valuation);
    COLUMN(Text<3>,  action);
    COLUMN(ref,      corrected);
    COLUMN(Text<20>, parcel);
    COLUMN(int32,    registration);
    COLUMN(Text<1>,  priceSource, "optional");
    COLUMN(decimal,  marginPrice, "optional default -1");
};

constexpr text positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

// The window of returns counts what came back in the position's unit.
decimal receivedInStorageUnits(const Arguments& a, decimal factor)
{
    bool agrees = quantityOf(std::fabs(a.packagingIssued - a.packagingReceived) - a.quantity) == 0;
    return agrees ? a.packagingReceived : a.packagingReceived * factor;
}

Rows change(Server& db, const Arguments& a)
{
    openDocumentOf(db, a.position);
    if (a.action == "Del" || quantityOf(a.quantity) == 0) {
        removePosition(db, a.position, a.withdrawal);
        return {};
    }
    if (!a.direction.blank()
        && !anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {} and RODZAJ_POZYCJI = {}", a.position, a.direction))
        throw Refusal("Zmiana kierunku pozycji jest niemożliwa!");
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
    if (!a.priceSource.blank()) updateRow(db, positions, a.position, {{"ZNACZNIK_CENY", a.priceSource}});
    if (a.marginPrice >= 0) updateRow(db, positions, a.position, {{"CZB_MARZA", a.marginPrice}});
    followPosition(db, a.position, a.withdrawal);
    return {};
}
const Procedure registered{"QZ_ZatwierdzZmianePozycji", change};
}
