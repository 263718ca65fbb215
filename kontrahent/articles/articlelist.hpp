// What the two lists of articles share: columns, computed prices, colours, rights and sort orders.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/tables/artykul.hpp"

// Both lists keep their parameters and their column layout under this name.
inline constexpr auto articleListKey = "Artykul_Brw";

// What the user may see of the articles of one warehouse.
struct ArticleRights {
    ArticleRights() = default;
    explicit ArticleRights(ref warehouse);
    bool stock = false, purchasePrices = false, salePrices = false;
};

// Values of the row being read that no table holds.
struct ArticleFigures {
    Decimal<4> entered, available, net, gross;
    Decimal<2> margin;
    Text<1> kind;
};

// The articles of one warehouse. Reading a row also fills ARTZAL, ETYD, CENART2, CEN, CENART and JEDP1.
class ArticleList : public ArticleFigures, public Browse {
public:
    ArticleList(WINDOWMANAGER&, Buffer<Artykul>& record, Handler form = {});

    void shorten();  // the orders of the short list; before the window opens
    // What the rights do not cover stays blank, and the order by it is taken away.
    void show(ref warehouse, const ArticleRights&);
    ref warehouse() const { return shownWarehouse; }
    const ArticleRights& rights() const { return allowed; }
    bool sortedBy(const Field&) const;
    bool intuitive() const;  // the order is one of the two that search the name
    // Before a choice: false = the article is not what was typed, and the user would rather not go on.
    bool asksAboutMiss() const override;
    bool agreesWithLocator();
    decimal storedQuantity(ref article) const;  // of its mark of kind `quantityMarks`

    void configureColours();

    ref reference;             // highlighted as the one whose substitutes or linked articles are shown
    bool stocktaking = false;  // locks colour the whole row
    int32 quantityMarks = 0;   // kind of the marks whose quantities fill `entered`; 0 = none
protected:
    bool takeKey(const screen::Input&) override;
    bool choose() override { return chosen && asksAboutMiss() ? List::choose() : Browse::choose(); }
private:
    struct Colours {
        int32 text = noColour, background = noColour;
    };
    const SortOrder& sortOrder() const { return sorts[std::size_t(sortNumber() - 1)]; }
    std::vector<SortOrder> offeredSorts(bool withPurchasePrice);
    void readColours();
    void fillRow(Row&);
    void withholdFrom(Row&);
    void computePrices();
    Colours stateColours() const;
    void colour(Row&);
    void setIcons(Row&);
    Artykul& article;
    ref shownWarehouse;
    ArticleRights allowed;
    bool shortened = false;
    Colours belowMinimum, aboveMaximum, promoted, blocked;
};

// Condition over alias A for the switch "only what is available", as the user's settings define it.
std::string availableCondition();
// Why an article cannot be chosen that is gone or that `holder` has open.
std::string goneOrLocked(ref holder = {});
