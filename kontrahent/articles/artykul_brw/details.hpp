// The tabs under the list of articles.
#pragma once
#include "kontrahent/articles/articlelist.hpp"
#include "platform/common/extensions/additionaltables.hpp"
#include "platform/kadris/lists.hpp"

namespace article_list {

class Details : public Component {
public:
    Details(WINDOWMANAGER&, ArticleList&);
    Node place() override;
    void open() override;
    void prepare() override;
    void close() override;

    void show(const Artykul&);  // only the tab in front is read
    void applyRights();         // those of the list
    void showContractor(ref contractor, const std::string& priceCondition);
    void toggle() { Pages.hidden = !Pages.hidden; }
private:
    struct Stock {
        std::string warehouse, unit, company;
        Decimal<4> stock, available, reserved;
        bool seen = true;
    };
    void fillPrice(Row&);
    void fillSubstitute(Row&);
    void fillUnit(Row&);
    void fillLink(Row&);
    void fillVariant(Row&);
    void fillIndividualPrice(Row&);
    void readStock();
    void readPicture();
    void followWidths();

    ArticleList& articles;
    Artykul article;
    bool stockRead = false, pictureRead = false;
    Decimal<2> markup, margin;
    std::vector<Stock> stocks;
    Stock stock;
    Decimal<4> availableInUnit, stockInUnit, reservedInUnit, linkedInUnit, produced;
    std::string forPurchase, forSale, forReference, side, pricing;

    Sheet Pages;
    Tab PricesPage, StockPage, SubstitutesPage, UnitsPage, LinksPage, VariantsPage, RemarksPage, DescriptionPage, IndividualPage;
    Browse Prices;
    MemoryList Stocks;
    Browse Substitutes, Units, Links, Variants, IndividualPrices;
    Memo Remarks, Description;
    Image Picture;
public:
    Button Preview;
    AdditionalTables Tables;
};

}
