#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/amounts.hpp"
#include "platform/services/amounts.hpp"

namespace position_form {

decimal Amounts::toOtherBasis(decimal amount, decimal step) const { return terms.toOtherBasis(amount, stored.KOD_VAT, step); }

void Amounts::takeStoredPrice()
{
    if (terms.foreign) CENANB = terms.gross ? stored.CENA_BRUTTO_WAL : stored.CENA_NETTO_WAL;
    else CENANB = terms.gross ? stored.CENA_BRUTTO : stored.CENA_NETTO;
}

void Amounts::takeStoragePrice() { CENANB = ROUND(CENANBMAG * stored.PRZELICZNIK, terms.step); }

bool Amounts::takeOtherPrice() { return terms.takeOtherPrice(CENANB, CENANB2, stored.KOD_VAT); }

bool Amounts::takeGrossValue(bool divisible)
{
    if (grossAfterDiscount() == 0) return false;
    ILOSC = toPlaces(WAR_BRUTTO / grossAfterDiscount(), divisible ? ILOSC.places : 0);
    return true;
}

void Amounts::take(const prices::Terms& given)
{
    if (terms.margin) stored.CZB_MARZA = saidCost.inUnit(stored.CZB_MARZA, PoprzedniPrzelicznik, stored.PRZELICZNIK, grosz);
    stored.CENA_NETTO = given.price.net;
    stored.CENA_BRUTTO = given.price.gross;
    stored.CENA_NETTO_WAL = given.currencyPrice.net;
    stored.CENA_BRUTTO_WAL = given.currencyPrice.gross;
    takeStoredPrice();
    PoprzedniPrzelicznik = stored.PRZELICZNIK;
}

// 100 pieces are 8.3333 dozen, and must not come back as 99.9996.
void Amounts::computeQuantities(Entered entered)
{
    const Decimal<4> ofStorage = stored.ILOSC / stored.PRZELICZNIK;
    if (entered == Entered::storageQuantity) ILOSC = ofStorage;
    else if (ILOSC != ofStorage || ILOSC == 0) stored.ILOSC = prices::storageUnits(ILOSC, stored.PRZELICZNIK);
}

void Amounts::compute(Entered entered)
{
    if (stored.PRZELICZNIK == 0) stored.PRZELICZNIK = 1;
    computeQuantities(entered);
    CENANB = said.inUnit(CENANB, PoprzedniPrzelicznik, stored.PRZELICZNIK, terms.step);
    if (terms.margin) stored.CZB_MARZA = saidCost.inUnit(stored.CZB_MARZA, PoprzedniPrzelicznik, stored.PRZELICZNIK, grosz);
    PoprzedniPrzelicznik = stored.PRZELICZNIK;

    const decimal percent = Decimal<2>(100 + stored.RABAT);
    CENANB2 = toOtherBasis(CENANB, terms.step);
    CENANBMAG = ROUND(CENANB / stored.PRZELICZNIK, terms.step);
    CENAZRABATEM = ROUND(CENANB * percent / 100, terms.step);
    CENAZRABATEM2 = ROUND(CENANB2 * percent / 100, terms.step);

    const decimal value = ROUND(ILOSC * CENAZRABATEM, grosz), inBase = ROUND(terms.rate * ILOSC * CENAZRABATEM, grosz);
    (terms.gross ? WAR_BRUTTO : WAR_NETTO) = value;
    (terms.gross ? WAR_NETTO : WAR_BRUTTO) = toOtherBasis(value, grosz);
    (terms.gross ? WartoscBruttoPLN : WartoscNettoPLN) = inBase;
    (terms.gross ? WartoscNettoPLN : WartoscBruttoPLN) = toOtherBasis(inBase, grosz);
    storePrices();
    if (!terms.margin) return;
    MARZAZ_VAT = CENAZRABATEM > 0 ? Decimal<4>(CENAZRABATEM - stored.CZB_MARZA) * ILOSC : 0;
    stored.CENA_NETTO = OBLICZNETTO(stored.CENA_BRUTTO, stored.KOD_VAT, grosz, stored.CZB_MARZA);
}

decimal Amounts::owedInBase(decimal documentDiscount) const
{
    const PositionValue one({.price = CENANB, .discount = stored.RABAT, .documentDiscount = documentDiscount});
    const decimal value = ROUND(ILOSC * one.price * (terms.foreign ? terms.rate : 1), grosz);
    return terms.gross ? value : toOtherBasis(value, grosz);
}

// Prices are stored before the discount. A base price comes from the converted value, so that the two values agree.
void Amounts::storePrices()
{
    decimal base = CENANB;
    if (terms.foreign) base = ILOSC > 0 ? ROUND(ROUND(ILOSC * CENANB, grosz) * terms.rate, grosz) / ILOSC : CENANB * terms.rate;
    base = ROUND(base, grosz);
    (terms.gross ? stored.CENA_BRUTTO : stored.CENA_NETTO) = base;
    (terms.gross ? stored.CENA_NETTO : stored.CENA_BRUTTO) = toOtherBasis(base, grosz);
    (terms.gross ? stored.CENA_BRUTTO_WAL : stored.CENA_NETTO_WAL) = terms.foreign ? +CENANB : 0;
    (terms.gross ? stored.CENA_NETTO_WAL : stored.CENA_BRUTTO_WAL) = terms.foreign ? +CENANB2 : 0;
}

}
