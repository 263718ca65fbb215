// What the windows of prices have in common.
#pragma once
#include "platform/kadris/window.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include <optional>

struct Artykul;
struct CenaArtykulu;

namespace pricing {

constexpr auto percentPicture = "@n-7_`2";
constexpr byte fromColumn = 1, fixed = 2;  // TRYB of an individual price; 0 keeps only a name and an index

std::string columnsQuery();        // the company's price columns: name, id
std::string storedColumnsQuery();  // without those that are computed from another

prices::SaleVat saleVatOf(const Artykul&);

// How many prices the call has changed; nothing = it failed, with FILEERRORMSG. The user is told of articles that were left out.
std::optional<int32> changeOfArticles(text call);

// Markups and margins compare the gross prices where the company enters those, and for articles under the VAT-margin scheme.
bool countsOnGross(const Artykul&);
struct Profit {
    decimal sale, purchase;  // on that side, in the currency of the sale
    Decimal<2> markup() const { return purchase != 0 ? (sale - purchase) / purchase * 100 : 0; }
    Decimal<2> margin() const { return sale != 0 ? (sale - purchase) / sale * 100 : 0; }
};
Profit profitOf(const Artykul&, const CenaArtykulu& terms, const Amount& price);

// A net and a gross price that follow each other.
class NetAndGross : public Component {
public:
    NetAndGross(Window&, Decimal<4>& net, Decimal<4>& gross, Handler changed = {});
    void setNet(decimal);
    void setGross(decimal);
    prices::SaleVat vat;
    std::optional<bool> grossTyped;  // the side that the other has followed last
    Entry Net, Gross;
private:
    Decimal<4>&net, &gross;
    Handler changed;
};

// The base currency, which is stored as an empty symbol, and all others.
void offerCurrencies(DropList&);

// The forms of the price in CENKON and in CENIND; a new one is also given to the articles `alike`.
void editContractorsPrice(std::vector<ref> alike);
void editGroupsPrice(std::vector<ref> alike);
// Of the price group in GRU.
void showGroupsArticlePrices();
void showGroupsCategoryPrices();

}
