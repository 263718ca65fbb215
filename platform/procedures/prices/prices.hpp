// What an article costs a contractor, and how deliveries change that.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"
#include <optional>

struct Cena;

namespace prices {
enum Kind { column = 1, defaultColumn = 2, promotion = 3, groupByCategory = 4, group = 5, contractorList = 6, lastPrice = 7, purchase = 8 };

struct Offer {
    Kind kind;
    ref record;    // the price column, the group or the contractor
    Amount price;  // of a storage unit
    decimal discount = 0;
    std::string currency;  // empty: the base one
    std::string name, description;
    Amount invoiced;      // the price in the currency of the document's invoice, when it was offered in that
    text source() const;  // the letter that positions keep
};
struct Question {
    ref article, contractor;
    date day;
    bool sale = true;
    bool lastPriceFirst = false;
    ref document;  // being entered: its own prices are not the last ones
};
// All prices in force, the one to propose first; other price columns than the default one come last.
std::vector<Offer> offers(Server&, const Question&);
std::optional<Offer> bestOffer(Server&, const Question&);
// The same for many articles, whose terms one statement reads. `articles` stands after "in".
class Quotations {
public:
    Quotations(Server&, ref contractor, const std::string& articles);
    ~Quotations();
    std::vector<Offer> offers(const Question&) const;  // of that contractor and one of those articles
    std::optional<Offer> bestOffer(const Question&) const;
    // As the functions below, for a document of that contractor.
    std::optional<Offer> offerOn(const warehouse::Document&, ref article) const;
    std::optional<warehouse::NewPosition> atListPrice(const warehouse::Document&, ref article, decimal quantity, text unit = {}) const;
private:
    struct Terms;
    class Quotation;
    const Terms* termsOf(ref article) const;
    Server& db;
    std::vector<Terms> terms;  // by article
    mutable std::vector<Cena> columns;
};
decimal rateBefore(Server&, text currency, date);  // 1 for the base currency, 0 when none is known
struct DayRate {
    date day;
    decimal rate;
};
DayRate workingDayRateBefore(Server&, text currency, date);  // of the last working day before, as documents bear it

struct Unit {
    ref id;
    std::string abbreviation;
    decimal factor = 1;
    bool divisible = false;
    decimal storageUnits(decimal quantity) const { return toPlaces(quantity * factor, 4); }  // as typed ones; three thirds are one
};
// By id, else by abbreviation (the article's own before the dictionary's), else the article's storage unit.
std::optional<Unit> findUnit(Server&, ref article, ref unit = 0, text abbreviation = {}, ref company = 0);
// The same for what was noted earlier: a unit that is gone or was renamed since gives way to the storage unit.
Unit presentUnit(Server&, ref article, ref unit, text abbreviation, ref company);

// The best offer for the contractor and the day of a document, in the base currency.
std::optional<Offer> offerOn(Server&, const warehouse::Document&, ref article);
// The position as the form would propose it on the document, for its contractor; nothing when the article has no price.
std::optional<warehouse::NewPosition> atListPrice(Server&, const warehouse::Document&, ref article, decimal quantity, text unit = {});
// Articles take the prices of a receipt's added and changed positions. `update` is a warehouse::PriceUpdate.
void followReceipt(Server&, ref document, int update);
void followLastDelivery(Server&, ref article);  // its purchase price alone
}
