#include "dokument/order_form/pozycja_zamowienia_upd/draft.hpp"
#include "dokument/frame/positionoffer.hpp"
#include "dokument/frame/pricing.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/descriptions.hpp"
#include "platform/tables/jednostka.hpp"
#include "platform/tables/kontrahent.hpp"

namespace order_form {
namespace {

Decimal<4> inUnit(decimal storageQuantity) { return storageQuantity / POZZ.PRZELICZNIK; }

// 100 pieces are 8.3333 dozen, and must not come back as 99.9996.
decimal inStorageUnits(Decimal<4> quantity, decimal before)
{
    return quantity != 0 && quantity == inUnit(before) ? before : prices::storageUnits(quantity, POZZ.PRZELICZNIK);
}

}

Draft::Draft()
{
    terms = {.gross = isGross(),
             .foreign = inCurrency(),
             .rate = inCurrency() && ZAM.PRZELICZNIK_WAL != 0 ? +ZAM.PRZELICZNIK_WAL : 1,
             .step = inCurrency() && !fromCustomer() ? finePrice : grosz};
    if (KON.ID_KONTRAHENTA != ZAM.ID_KONTRAHENTA) KON.read(ZAM.ID_KONTRAHENTA);
    if (!JED.read(ART.ID_JEDNOSTKI)) {
        storageUnit = JED.SKROT;
        storageDivisible = JED.PODZIELNA;
    }
    discountLocked = !takesDiscounts();
}

Draft Draft::proposed(const Chosen& chosen)
{
    Draft draft;
    draft.chosen = chosen;
    POZZ.clear();
    POZZ.ID_ZAMOWIENIA = orderId();
    POZZ.ID_ARTYKULU = ART.ID_ARTYKULU;
    POZZ.ID_POZ_DOSTAWY = chosen.delivery;
    POZZ.KOD_VAT = orders::vatCodeFor(database(), ZAM, ART.ID_ARTYKULU);
    const prices::Portion portion = portionOf(chosen, fromCustomer() ? TradeSide::sale : TradeSide::purchase);
    POZZ.JEDNOSTKA = portion.unit.abbreviation;
    POZZ.PRZELICZNIK = portion.unit.factor;
    draft.divisible = portion.unit.divisible;
    POZZ.ZAMOWIONO = portion.storageUnits;
    draft.ordered = POZZ.ZAMOWIONO > 0 ? +inUnit(POZZ.ZAMOWIONO) : 1;
    if (const auto listed = draft.takeListPrice(labelledPrice(chosen, portion))) {
        POZZ.ZNACZNIK_CENY = listed->source;
        POZZ.NARZUT = listed->discount;
        draft.NAZWA_CENY = listed->offer.name;
        if (draft.terms.foreign) draft.WAL_CENY = listed->offer.currency;
    }
    draft.takeDetails();
    draft.compute();
    return draft;
}

// The setting has a digit each for the delivery's description, its serial number, which orders lack, and its additional fields.
void Draft::takeDetails()
{
    POZZ.OPIS = chosen.description;
    POZZ.ID_WARIANTU = orders::variantFor(database(), ART.ID_ARTYKULU);
    if (fromCustomer() && chosen.delivery) {
        const std::string wanted = POBIERZPARAMKONF("s", "PrzenosZDostZam") + "000";
        if (wanted[2] == '1') KLASYFIKATORY_INITUSE("Pozycja_dokumentu_magazynowego", "id_poz_dok_mag", chosen.delivery, fields);
        if (wanted[0] == '1')
            POZZ.OPIS =
                CLIP(POZZ.OPIS) + (POZZ.OPIS.blank() ? "" : " ")
                + CLIP(one<std::string>("select OPIS from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG={}", chosen.delivery));
    }
    if (POZZ.OPIS.blank()) POZZ.OPIS = DOMYSLNYOPISDOK(DescriptionOf::orderPosition, orderType());
}

Draft Draft::stored()
{
    ART.read(POZZ.ID_ARTYKULU);
    Draft draft;
    if (position_calls::readUnit(0, POZZ.JEDNOSTKA)) draft.divisible = JED.PODZIELNA;
    if (POZZ.PRZELICZNIK == 0) POZZ.PRZELICZNIK = 1;
    if (!draft.takesDiscounts()) POZZ.NARZUT = 0;
    KLASYFIKATORY_INITUSE(positionTable, positionKey, POZZ.ID_POZYCJI_ZAMOWIENIA, draft.fields, changeRecord);
    draft.toReserve = inUnit(POZZ.DO_REZERWACJI);
    draft.takeStoredPrice();
    draft.takeStorageQuantity();
    draft.opened = POZZ;
    draft.fieldsAtOpening = draft.fields;
    draft.grossAtOpening = draft.inBase(draft.WART_BRUTTO);
    return draft;
}

bool Draft::changed() const
{
    PozycjaZamowienia before = opened;
    return adding() || fields != fieldsAtOpening || POZZ.record().values() != Record(before).values();
}

void Draft::compute()
{
    computeQuantities();
    computePrices();
}

void Draft::computeQuantities()
{
    POZZ.ZAMOWIONO = inStorageUnits(ordered, POZZ.ZAMOWIONO);
    const decimal left = std::max<decimal>(POZZ.ZAMOWIONO - POZZ.ZREALIZOWANO, 0);
    if (!reserves()) toReserve = 0;
    else if (reservesAutomatically()) toReserve = inUnit(left);
    POZZ.DO_REZERWACJI = inStorageUnits(toReserve, toReserve == inUnit(left) ? left : +POZZ.DO_REZERWACJI);
}

void Draft::computePrices()
{
    POZZ.NARZUT = std::max<decimal>(POZZ.NARZUT, -100);
    otherPrice = terms.toOtherBasis(price, POZZ.KOD_VAT, terms.step);
    const decimal discounted = ROUND(price + price * POZZ.NARZUT / 100, terms.step), value = ROUND(discounted * ordered, grosz);
    (terms.gross ? CENA_BRUTTO_ZRABATEM : CENA_NETTO_ZRABATEM) = discounted;
    (terms.gross ? CENA_NETTO_ZRABATEM : CENA_BRUTTO_ZRABATEM) = terms.toOtherBasis(discounted, POZZ.KOD_VAT, grosz);
    (terms.gross ? WART_BRUTTO : WART_NETTO) = value;
    (terms.gross ? WART_NETTO : WART_BRUTTO) = terms.toOtherBasis(value, POZZ.KOD_VAT, grosz);
    CENANETTOJM = net() / POZZ.PRZELICZNIK;
    CENABRUTTOJM = gross() / POZZ.PRZELICZNIK;
    const decimal base = terms.foreign ? inBase(price) : +price;
    (terms.gross ? POZZ.CENA_BRUTTO : POZZ.CENA_NETTO) = base;
    (terms.gross ? POZZ.CENA_NETTO : POZZ.CENA_BRUTTO) = terms.toOtherBasis(base, POZZ.KOD_VAT, grosz);
    POZZ.CENA_NETTO_WAL = terms.foreign ? net() : 0;
    POZZ.CENA_BRUTTO_WAL = terms.foreign ? gross() : 0;
}

void Draft::takeStorageQuantity()
{
    ordered = inUnit(POZZ.ZAMOWIONO);
    compute();
}

void Draft::takeStoragePrice()
{
    price = ROUND((terms.gross ? CENABRUTTOJM : CENANETTOJM) * POZZ.PRZELICZNIK, terms.step);
    compute();
}

void Draft::takeStoredPrice()
{
    if (terms.foreign) price = terms.gross ? POZZ.CENA_BRUTTO_WAL : POZZ.CENA_NETTO_WAL;
    else price = terms.gross ? POZZ.CENA_BRUTTO : POZZ.CENA_NETTO;
}

Draft::Goods Draft::goods() const
{
    const Goods now{POZZ.ZAMOWIONO, POZZ.DO_REZERWACJI};
    return now == rounded ? exact : now;
}

void Draft::takeUnit(text name, decimal factor, bool isDivisible)
{
    exact = goods();
    POZZ.ZAMOWIONO = exact.ordered;
    POZZ.DO_REZERWACJI = exact.toReserve;
    const decimal former = POZZ.PRZELICZNIK;
    POZZ.JEDNOSTKA = name;
    POZZ.PRZELICZNIK = factor == 0 ? 1 : factor;
    const bool listed = POZZ.ZNACZNIK_CENY != "m" && (adding() || standsAtListPrice(former));
    if (!listed || !takeListPrice()) price = said.inUnit(price, former, POZZ.PRZELICZNIK, terms.step);
    divisible = isDivisible;
    ordered = inUnit(POZZ.ZAMOWIONO);
    toReserve = inUnit(POZZ.DO_REZERWACJI);
    if (!divisible) {
        ordered = std::round(ordered);
        toReserve = std::round(toReserve);
    }
    compute();
    rounded = {POZZ.ZAMOWIONO, POZZ.DO_REZERWACJI};
}

void Draft::takeChosenPrice(const ChosenPrice& chosen)
{
    offer = offerOf(chosen);
    const auto terms = takeListPrice();
    if (!terms) return;
    NAZWA_CENY = chosen.name;
    WAL_CENY = chosen.currency;
    POZZ.ZNACZNIK_CENY = terms->source;
    if (!discountLocked) POZZ.NARZUT = terms->discount;
    compute();
}

prices::Deal Draft::deal() { return orders::dealOf(database(), ZAM, GLO::ID_UZYTKOWNIKA); }

prices::Given Draft::articleIn(decimal factor)
{
    return {.article = ART.ID_ARTYKULU, .unit = {.abbreviation = CLIP(POZZ.JEDNOSTKA), .factor = factor}, .vatCode = CLIP(POZZ.KOD_VAT)};
}

bool Draft::standsAtListPrice(decimal factor)
{
    offer = prices::offerAt(database(), deal(), articleIn(factor), price, POZZ.ZNACZNIK_CENY);
    return offer.has_value();
}

// Of the position's unit: the proposed price, or the one that somebody has chosen from the list.
std::optional<prices::Terms> Draft::takeListPrice(decimal labelled)
{
    prices::Given given = articleIn(POZZ.PRZELICZNIK);
    given.chosen = offer;
    given.labelled = labelled;
    auto listed = termsOf(deal(), given, true);
    if (!listed) return std::nullopt;
    const Amount& own = terms.foreign ? listed->currencyPrice : listed->price;
    price = terms.gross ? own.gross : own.net;
    return listed;
}

void Draft::notePriceByHand()
{
    NAZWA_CENY.clear();
    POZZ.ZNACZNIK_CENY = "m";
}

void Draft::orderInstead(decimal storageQuantity)
{
    POZZ.ZAMOWIONO = std::max<decimal>(toPlaces(storageQuantity, ordered.places), POZZ.ZREALIZOWANO);
    POZZ.DO_REZERWACJI = std::min<decimal>(POZZ.DO_REZERWACJI, POZZ.ZAMOWIONO - POZZ.ZREALIZOWANO);
    toReserve = inUnit(POZZ.DO_REZERWACJI);
    takeStorageQuantity();
}

}
