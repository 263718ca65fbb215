// The stored sale prices of an article: their two sides, and what follows when one of them changes.
#pragma once
#include "platform/procedures/common/amounts.hpp"
#include "platform/tables/cena_artykulu.hpp"

namespace prices {

// Under the VAT-margin scheme the gross purchase price is `untaxed`, and a sale below it bears no VAT at all.
struct SaleVat {
    decimal rate = 0, untaxed = 0;

    decimal grossOf(decimal net) const { return money(net + std::max(net - untaxed, 0.0) * rate / 100); }
    decimal netOf(decimal gross) const { return money(gross - std::max(gross - untaxed, 0.0) * rate / (100 + rate)); }
    // A pair that was entered from either side.
    bool agrees(const Amount& price) const { return grossOf(price.net) == money(price.gross) || netOf(price.gross) == money(price.net); }
    SaleVat inCurrency(decimal exchangeRate) const { return {rate, exchangeRate > 0 ? untaxed / exchangeRate : untaxed}; }
};

// SQL of the side that follows the entered one, as SaleVat counts it. `rate` and `untaxed` are SQL too.
std::string followingSide(const std::string& entered, bool isGross, const std::string& rate, const std::string& untaxed, int places = 2);
// For "update CENA_ARTYKULU set …": the side that the mode does not enter, by the VAT of the stored article.
std::string otherSideOfPrice(text mode);

// Markups count on the gross purchase price where the company enters gross prices, and for every article under the VAT-margin scheme.
bool entersGross(Server&, ref warehouse);
// SQL of CENA_NETTO and CENA_BRUTTO by a markup on the purchase price of the article `a`: one side, and 0 until completeSides.
std::string sidesByMarkup(const std::string& percent, bool companyEntersGross);
void completeSides(Server&, const std::string& rowsOfPrices);

// After prices have come from where the article may have another VAT: the net side stands.
void agreeWithVat(Server&, ref article);

// Columns that are computed from others store what they come to.
void storeDependentPrices(Server&, ref article, decimal vatRate);

// The sale prices follow a change of the purchase prices.
struct HX_PrzeliczCenyDlaArt : Group {
    static constexpr auto procedure = "HX_PrzeliczCenyDlaArt";
    COLUMN(ref,      article);
    COLUMN(ref,      category);
    COLUMN(bool,     keepSalePrices);  // else the markups stay
    COLUMN(decimal,  net);
    COLUMN(decimal,  formerNet);
    COLUMN(decimal,  gross);
    COLUMN(decimal,  formerGross);
    COLUMN(decimal,  currencyNet);
    COLUMN(decimal,  formerCurrencyNet);
    COLUMN(decimal,  currencyGross);
    COLUMN(decimal,  formerCurrencyGross);
    COLUMN(Text<3>,  currency);        // given when the prices in it have changed
    COLUMN(Text<3>,  formerCurrency);  // given when the currency itself has
    COLUMN(date,     day);
    COLUMN(Text<10>, mode);
    COLUMN(decimal,  vatRate);
    COLUMN(bool,     onMargin);
    COLUMN(ref,      column, "optional");  // the price column that alone follows
};

// One sale price after a delivery, which may leave it as it is. One that is below the purchase price moves only `alsoAtLoss`.
CenaArtykulu afterDelivery(Server&, const HX_PrzeliczCenyDlaArt&, const CenaArtykulu&, bool alsoAtLoss);
// The same where it is to stay: it remembers by which markup it was set, so that later deliveries find it.
CenaArtykulu leftByDelivery(Server&, const HX_PrzeliczCenyDlaArt&, CenaArtykulu, bool alsoAtLoss);

// Answers the net and the gross purchase price in the base currency, by the day's rate.
struct HX_PrzeliczCenyZakupuArtykulow : Group {
    static constexpr auto procedure = "HX_PrzeliczCenyZakupuArtykulow";
    COLUMN(ref,      article);
    COLUMN(int32,    marks);
    COLUMN(ref,      user);
    COLUMN(date,     day);
    COLUMN(Text<3>,  currency);
    COLUMN(decimal,  price);  // on the side of the mode
    COLUMN(Text<20>, kept);
    COLUMN(Text<10>, mode);
    COLUMN(Text<3>,  vatCode);
};

}
