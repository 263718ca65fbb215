// The positions of orders that name one article: their list in PZAV with its filters and marks, and the article's quantities.
#pragma once
#include "kontrahent/orders.hpp"
#include "platform/common/dialogs/daterange.hpp"
#include "platform/tables/pozycje_zamowien_artykulu_v.hpp"

class OrderedPositions : public Component {
public:
    static constexpr auto quantityPicture = "@n-14_`4";
    static std::string quantityText(decimal);  // a whole one without places

    struct Use {
        byte side = 0;  // 0 = both
        int32 marks = 0;
        const char* layoutKey = "";
        bool seesNames = true, sortsByName = false;
        std::vector<Column> reservations;  // the columns that follow "Zrealizowano"
        Callback<Row&> row = {};
    };
    OrderedPositions(WINDOWMANAGER&, Use);  // of the article in ART

    Node place() override { return column(row(Name, Index, stretch()), row(Stock, Coming, Leaving, Reserved, stretch())); }
    Node filters() { return row(Filter, SavedFilters, Dates, ClearAll, ClearSome, Refresh); }
    void open() override;
    void prepare() override;
    void close() override;
    void refresh();
    void addMenuItems();  // marking and filters
    void addShowingItems();
    void openOrder(bool toChange);

    const ref article;
private:
    std::vector<Column> columns();
    std::vector<SortOrder> sorts() const;
    void fillRow(Row&);
    void readArticle();
    void presetCriteria();
    void applyCriteria();
    void editCriteria();
    void chooseSavedCriteria();
    void dropCriteria();
    void dropFilters();
    void addClearingItems(POPUPCLASS&, int level);
    void chooseWhatToClear();

    WINDOWMANAGER& window;
    const Use use;
    struct {
        std::string name, index, stock, coming, leaving, reserved;
    } figures;
    struct {
        Decimal<2> net, netValue, grossValue, currencyNet, currencyNetValue, currencyGrossValue;
    } prices;
    OrderCriteria criteria;
public:
    Label Name{owner, "Nazwa asortymentu", figures.name, {.bold = true}};
    Label Index{owner, "Indeks katalogowy", figures.index, {.bold = true}};
    Label Stock{owner, "Stan magazynu", figures.stock};
    Label Coming{owner, "Dostawcy dostarczą", figures.coming};
    Label Leaving{owner, "Odbiorcy odbiorą", figures.leaving};
    Label Reserved{owner, "Zarezerwowano", figures.reserved};
    Browse Rows;
    SortBox Sort{window, Rows};
    Marks Marked{window, Rows, use.marks, "pozycji"};
    DateRangeFilter Dates{window, Rows, "A.DATA"};
    Button Filter{owner, command::filter, {this, &OrderedPositions::editCriteria}, {.tip = "F8 Filtr zamówień."}};
    Button SavedFilters{owner,
                        command::savedFilters,
                        {this, &OrderedPositions::chooseSavedCriteria},
                        {.tip = "Shift+F8 Lista zapisanych filtrów zamówień"}};
    Button ClearAll{owner, command::clearFilters, {this, &OrderedPositions::dropFilters}, {.tip = "Ctrl+F10 Kasuj wszystkie filtry."}};
    Button ClearSome{
        owner, "", {this, &OrderedPositions::chooseWhatToClear}, {.icon = "rozwin2", .skipped = true, .tip = "Kasuj filtry wariantowo."}};
    Button Refresh{owner, command::refresh, {this, &OrderedPositions::refresh}};
};
