// The position in POZZ while it is being entered, apart from its window. Its article is in ART.
#pragma once
#include "dokument/frame/priceterms.hpp"
#include "dokument/order_form/order.hpp"
#include "kontrahent/chosen.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/pozycja_zamowienia.hpp"

namespace order_form {

// POZZ keeps its quantities in storage units throughout; those here, and all prices, are in the position's unit.
class Draft {
public:
    static Draft proposed(const Chosen&);  // a new position at the contractor's price
    static Draft stored();

    void compute();  // everything else from `ordered`, `toReserve`, `price`, the discount and the VAT code
    void takeStorageQuantity();
    void takeStoragePrice();
    void takeStoredPrice();
    void takeUnit(text name, decimal factor, bool isDivisible);  // the goods and the price of a storage unit stay
    struct Goods {
        decimal ordered = 0, toReserve = 0;
        bool operator==(const Goods&) const = default;
    };
    // In storage units. While nobody has typed another quantity, those of before an indivisible unit rounded them.
    Goods goods() const;
    void takeChosenPrice(const ChosenPrice&);
    void notePriceByHand();
    void orderInstead(decimal storageQuantity);  // no less than is realized, and the reservation no more than is left

    bool adding() const { return opened.ID_POZYCJI_ZAMOWIENIA == 0; }
    bool changed() const;
    bool reserves() const { return fromCustomer() && !startsWith(ART.RODZAJ, "U"); }
    bool isPackaging() const { return startsWith(ART.RODZAJ, "O"); }
    bool takesDiscounts() const { return ART.PODLEGA_RABATOWANIU == 1 && !isPackaging(); }
    decimal net() const { return terms.gross ? otherPrice : price; }
    decimal gross() const { return terms.gross ? price : otherPrice; }
    decimal inBase(decimal value) const { return ROUND(value * terms.rate, grosz); }

    PriceTerms terms;
    PozycjaZamowienia opened;    // empty for a new one
    decimal grossAtOpening = 0;  // in the base currency
    Chosen chosen;
    Texts10 fields, fieldsAtOpening;

    Decimal<4> ordered, toReserve;
    Decimal<4> price, otherPrice;  // on the order's basis, on the other one
    Decimal<4> CENANETTOJM, CENABRUTTOJM, CENA_NETTO_ZRABATEM, CENA_BRUTTO_ZRABATEM;
    Decimal<2> WART_NETTO, WART_BRUTTO;
    Text<50> NAZWA_CENY;
    Text<3> WAL_CENY;
    Text<10> storageUnit;
    bool divisible = true, storageDivisible = true;
    byte discountLocked = 0;
private:
    Draft();
    void takeDetails();
    void computeQuantities();
    void computePrices();
    static prices::Deal deal();
    static prices::Given articleIn(decimal factor);
    bool standsAtListPrice(decimal factor);  // of its former unit; then `offer` is that price
    std::optional<prices::Terms> takeListPrice(decimal labelled = 0);

    SaidPrice said;
    Goods exact, rounded;
    std::optional<prices::Offer> offer;  // that somebody has chosen, now or before
};

}
