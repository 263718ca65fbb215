// What a position costs, whichever way it comes: its unit, VAT code, prices and discounts, and why. A way tells the deal and what a person
// gave. When one of them changes it asks again: a former answer has been rounded and cannot be converted.
#pragma once
#include "platform/procedures/prices/prices.hpp"
#include "platform/values/positionvalue.hpp"

namespace prices {
// The discount of a header and that of a price make one on an order; a document keeps both.
enum class Joining : byte { replaces, fillsZeros, compounds, sideBySide };

// What the positions of a document or an order have in common.
struct Deal {
    ref contractor;
    ref document;  // its own prices are not the last ones
    date day;      // whose prices are in force
    bool sale = true;
    bool lastPriceFirst = false;
    bool settlesPackaging = false;
    std::string mode = "Netto";  // the side that is entered: Netto or Brutto
    std::string currency;        // empty: the base one
    decimal rate = 1;            // of that currency
    date rateDay;                // a price in another one goes by the last rate up to this day, which is that of `rate`, if there is one
    bool taxesMargin = false;
    decimal discount = 0;         // of the header
    decimal invoiceDiscount = 0;  // that an issue gets when it is invoiced
    Joining joining = Joining::sideBySide;
    bool specialPricesStand = false;  // the header's discount leaves individual and promotional prices alone

    // What a position gets besides its own discount, sooner or later.
    decimal besides() const { return discount != 0 ? discount : invoiceDiscount; }
    int places() const { return PositionValue::placesFor(!sale && !currency.empty()); }
    // The price of one unit in the deal's currency, rounded as positions are, and what that is in the base currency.
    struct Priced {
        Amount base, currency;
    };
    Priced priced(const Amount& exact, decimal vat) const;
};
// What an invoice says about the prices of its positions.
struct InvoiceTerms : Group {
    COLUMN(date,     DATA_SPRZEDAZY);
    COLUMN(date,     DATA_WYSTAWIENIA);
    COLUMN(Text<6>,  OBLICZANIE_WG_CEN);
    COLUMN(byte,     DOK_WAL);
    COLUMN(Text<3>,  SYM_WAL);
    COLUMN(decimal,  PRZELICZNIK_WAL);
    COLUMN(decimal,  PRZELICZNIK_WAL_PZ);
    COLUMN(date,     DATA_KURS_WAL);
    COLUMN(byte,     MARZOWY);
    COLUMN(decimal,  NARZUT_RABAT);
};
Deal dealOf(Server&, const warehouse::Document&, ref user = 0);  // none: who has it open
Deal dealOf(Server&, const warehouse::Document&, const InvoiceTerms&, ref user);
bool settlesPackaging(Server&, ref document);  // an RO of its own; one that goes with goods lends anew
// As the user wants it; the nameless customers of a till have no last price.
bool lastPriceFirst(Server&, ref user, ref contractor);

// The price of one unit that a person enters on the deal's documents.
decimal enteredPrice(const Deal&, const Terms&);

struct Given {
    ref article;
    Unit unit;
    std::string vatCode;          // empty: the article's own
    std::optional<Offer> chosen;  // from the list of prices; else the best one counts
    decimal labelled = 0;         // what a label asks for one `unit`, gross and in the base currency
    decimal marginPrice = 0;      // what one `unit` was bought for; 0: as the delivery says, or else the article
    ref delivery;                 // that the goods are issued from, when somebody has chosen it
};

struct Terms {
    Offer offer;  // why it costs that
    Unit unit;
    std::string vatCode, source;
    Amount exact;                 // of a storage unit in the deal's currency, not rounded
    Amount price, currencyPrice;  // of one `unit`
    decimal discount = 0, documentDiscount = 0;
    decimal marginPrice = 0;
    std::string note;  // of a price in another currency: the rate by which it came onto a document without one

    ref column() const { return offer.kind == defaultColumn ? offer.record : ref(); }
    warehouse::ProposedPrice proposal() const { return {price, currencyPrice, discount, documentDiscount, source}; }
};

// The same if each price of the list were proposed, the best first.
std::vector<Terms> termsToChoose(const Quotations&, const Deal&, Given);

// The price of the list at which a position stands, entered so, for `given.unit`. Of another unit it is asked anew, not rescaled. Nothing:
// somebody has given it another.
std::optional<Offer> offerAt(Server&, const Deal&, const Given&, decimal entered, text source);

// Of these positions `p` of one document or order: the ids, to stand after "in", of those that stand at what the list proposed under its
// former deal and costs something else now. What somebody has typed or chosen stays.
std::string pricedAnew(Server&, const std::string& table, const std::string& positions, const Deal& before, const Deal& now);

// SQL over a position `p`: of a document or an order, whether discounts may change its price at all; of a document, whether that of the
// header does.
extern const std::string takesDiscounts;
std::string takesDocumentDiscount(Server&, ref company);
bool takesDocumentDiscount(Server&, ref company, ref article, text source);  // the same of a price that no position has yet
// `change` gives these positions `p` of open documents prices from elsewhere. The discount of an invoice reaches some and not others.
void changeSources(Server&, ref company, const std::string& positions, const std::function<void()>& change);
}
