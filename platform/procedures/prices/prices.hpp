// What an article costs a contractor, by the prices that were last saved. How deliveries change that is in deliveries.hpp.
#pragma once
#include "platform/procedures/warehouse/documents.hpp"
#include <cmath>
#include <map>
#include <memory>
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
    bool onlyListed = false;  // may be chosen, but is not proposed
    text source() const;      // the letter that positions keep
    // A last price then leaves out the discount that the document gives anyway, and a gift.
    Offer proposedBeside(decimal documentDiscount) const;
};
struct Question {
    ref article, contractor;
    date day;
    bool sale = true;
    bool lastPriceFirst = false;
    ref document;  // being entered: its own prices are not the last ones
    bool settlesPackaging = false;
    decimal documentDiscount = 0;  // that the position gets besides
};
// All prices in force, the best first; other price columns than the default one come last.
std::vector<Offer> offers(Server&, const Question&);
// The one to propose.
std::optional<Offer> bestOffer(Server&, const Question&);

struct Deal;  // terms.hpp
struct Given;
struct Terms;

// What an article and the contractor say about its prices.
struct PricedArticle : Group {
    COLUMN(ref,         article, "= a.ID_ARTYKULU");
    COLUMN(ref,         category, "= a.ID_KATEGORII");
    COLUMN(ref,         defaultColumn, "= a.ID_CENY_DOM");
    COLUMN(bool,        noIndividualPrices, "= a.WYLACZ_CENY_IND");
    COLUMN(bool,        packaging, "= a.RODZAJ like 'O%'");
    COLUMN(bool,        discountable, "= a.PODLEGA_RABATOWANIU = 1 and a.RODZAJ not like 'O%'");
    COLUMN(date,        promotionTo, "= a.PROMOCJA_DO");
    COLUMN(bool,        promotionDiscountable, "= a.PROMOCJA_RABAT");
    COLUMN(std::string, currency, "= rtrim(a.SYM_WAL)");
    COLUMN(decimal,     purchaseNet, "= case a.SYM_WAL when '' then a.CENA_ZAKUPU_NETTO else a.C_ZAKUPU_NETTO_WAL end");
    COLUMN(decimal,     purchaseGross, "= case a.SYM_WAL when '' then a.CENA_ZAKUPU_BRUTTO else a.C_ZAKUPU_BRUTTO_WAL end");
    COLUMN(decimal,     baseCost, "= a.CENA_ZAKUPU_BRUTTO");
    COLUMN(std::string, saleVat, "= a.VAT_SPRZEDAZY");
    COLUMN(std::string, purchaseVat, "= a.VAT_ZAKUPU");
    COLUMN(ref,         group, "= k.ID_GRUPY");
    COLUMN(bool,        promoted, "= coalesce(k.PODLEGA_PROMOCJI, 1)");
    // Whether it is worth while to look there; an open form may have changed the list.
    COLUMN(bool,        onOwnList, "= exists (select 1 from CENNIK_KONTRAHENTA c where c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_KONTRAHENTA = k.ID_KONTRAHENTA)"
                                   " or exists (select 1 from T_KARTOTEKA where TABELA = 'CENNIK_KONTRAHENTA')");
    COLUMN(bool,        onGroupList, "= exists (select 1 from CENNIK_INDYWIDUALNY c where c.ID_ARTYKULU = a.ID_ARTYKULU and c.ID_GRUPY = k.ID_GRUPY)"
                                     " or exists (select 1 from T_KARTOTEKA where TABELA = 'CENNIK_INDYWIDUALNY')");
};

// The same for many articles, whose terms one statement reads. `articles` stands after "in".
class Quotations {
public:
    Quotations(Server&, ref contractor, const std::string& articles);
    ~Quotations();
    std::vector<Offer> offers(const Question&) const;  // of that contractor and one of those articles
    std::optional<Offer> bestOffer(const Question&) const;
    std::optional<Terms> terms(const Deal&, const Given&) const;  // nothing when the article has no price
    // As the function below, for a document of that contractor.
    std::optional<warehouse::NewPosition> atListPrice(const warehouse::Document&, ref article, const Quantity&, ref delivery = 0) const;
private:
    class Quotation;
    const PricedArticle* find(ref article) const;
    decimal vatOf(const std::string& code) const;
    Server& db;
    std::vector<PricedArticle> articles;
    mutable std::vector<Cena> columns;
    mutable std::map<std::string, decimal> vatRates;
    mutable std::shared_ptr<const Deal> last;
};
decimal rateOn(Server&, text currency, date);      // the last one up to that day: 1 for the base currency, 0 when none is known
decimal rateBefore(Server&, text currency, date);  // that of the day before
struct DayRate {
    date day;
    decimal rate;
};
DayRate workingDayRateBefore(Server&, text currency, date);  // of the last working day before, as documents bear it
// Of a saved document, for the next ones. A day that has a rate keeps it.
void keepTypedRate(Server&, text currency, date, decimal rate);

// Of a quantity with four places; one that is as near to whole storage units as those allow means them: 8.3333 dozen are 100.
inline decimal storageUnits(decimal quantity, decimal factor)
{
    const decimal exact = quantity * factor, whole = std::round(exact);
    return whole != 0 && toPlaces(whole / factor, 4) == toPlaces(quantity, 4) ? whole : toPlaces(exact, 4);
}

struct Unit {
    ref id;
    std::string abbreviation;
    decimal factor = 1;
    bool divisible = false;
    decimal storageUnits(decimal quantity) const { return prices::storageUnits(quantity, factor); }
};
// As last saved: by id, else by abbreviation (the article's own before the dictionary's), else the article's storage unit.
std::optional<Unit> findUnit(Server&, ref article, ref unit = 0, text abbreviation = {}, ref company = 0);
// The same for what was noted earlier: a unit that is gone or was renamed since gives way to the storage unit.
Unit presentUnit(Server&, ref article, ref unit, text abbreviation, ref company);

// What a position makes of a quantity. Here alone it is decided which unit the position takes, and how many storage units are meant.
struct Portion {
    Unit unit;
    decimal storageUnits = 0;
    decimal amount() const { return toPlaces(storageUnits / unit.factor, 4); }  // of `unit`
};
Portion portionOf(Server&, ref article, TradeSide, const Quantity&, ref company = 0);
// Over ARTYKUL as a: the id of the unit that a position takes by itself.
std::string usualUnit(TradeSide);

// The position as the form would propose it on the document, for its contractor; nothing when the article has no price.
std::optional<warehouse::NewPosition> atListPrice(Server&, const warehouse::Document&, ref article, const Quantity&);
// Positions `p` of open documents take the present price and discounts, for another contractor than the document's when he is named. Left
// alone: positions from orders, issues at purchase prices, articles without a price.
void takePresent(Server&, const std::string& positions, ref contractor = 0, ref user = 0);
}
