// The arithmetic of a position, apart from its window: from quantity, price, discount and VAT code to values and stored prices.
#pragma once
#include "dokument/frame/priceterms.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

namespace position_form {
using namespace position_calls;

enum class Entered { quantity, storageQuantity };

// Factor, discount, VAT code and storage quantity are those of `stored`, whose four prices every computation rewrites.
class Amounts {
public:
    explicit Amounts(PozycjaDokumentuMagazynowego& stored) : stored(stored) {}

    void takeStoredPrice();
    void takeStoragePrice();
    bool takeOtherPrice();                // false = no price leads to the typed one; the nearest is taken
    bool takeGrossValue(bool divisible);  // gives the quantity; false = there is no price to divide by
    void take(const prices::Terms&);      // their prices, which are those of the position's unit
    void compute(Entered = Entered::quantity);

    decimal netAfterDiscount() const { return terms.gross ? CENAZRABATEM2 : CENAZRABATEM; }
    decimal grossAfterDiscount() const { return terms.gross ? CENAZRABATEM : CENAZRABATEM2; }
    decimal owedInBase(decimal documentDiscount) const;  // gross, with the document's discount on top of the position's own

    PriceTerms terms;
    Decimal<4> ILOSC;            // in the document's unit, as all prices but CENANBMAG
    Decimal<4> CENANB, CENANB2;  // on the document's basis, on the other one
    Decimal<4> CENANBMAG;
    Decimal<4> CENAZRABATEM, CENAZRABATEM2;
    Decimal<2> WAR_NETTO, WAR_BRUTTO, WartoscNettoPLN, WartoscBruttoPLN, MARZAZ_VAT;
    Decimal<6> PoprzedniPrzelicznik = 1;  // the factor that CENANB is meant for
private:
    decimal toOtherBasis(decimal amount, decimal step) const;
    void computeQuantities(Entered);
    void storePrices();
    PozycjaDokumentuMagazynowego& stored;
    SaidPrice said, saidCost;
};

}
