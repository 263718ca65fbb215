// What both kinds of document do with their highlighted or marked positions, other than changing goods and prices.
#pragma once
#include "dokument/frame/positionlist.hpp"
#include "platform/common/extensions/listoperations.hpp"

class PositionReader;

// Its keys are bound to the list by themselves; the form puts the groups of items into its popup, between its own.
class PositionCommands : public Component {
public:
    PositionCommands(WINDOWMANAGER&, PositionList&);
    Node place() override { return row(Operations, Describe, Tables); }
    void open() override;
    void prepare() override;

    // In Init: the shared operations, with the form's own among them.
    void offerOperations(std::vector<ListOperations::BuiltIn> own = {});
    void addInstanceCodesItem(POPUPCLASS&);
    void addRowItems(POPUPCLASS&, PositionReader&);  // codes, reader, fields, filter, article and marks
    void addSpecificationItems(POPUPCLASS&);
    void addListItems(POPUPCLASS&);  // operations, export and columns

    // Of the marked positions, or with `all` of every one. The contractor is named, as the server may not know of a new one yet.
    void setListPrices(bool all);
    void offerListPrices(text documentNumber);
    bool changePrices(text valuation, text calculationMode);  // true = changed
    void changeIntrastat();
    void describe();
    void editFields();
    void showQuantities();

    Handler beforeMargins;  // 5 refuses
    ListOperations Operations;
    Button Describe{
        owner, "Opis/Nr serii", {this, &PositionCommands::describe}, {.icon = "opis_nrserii", .key = Key::Ctrl + Key::Shift + 'O'}};
    Button Tables{owner, command::additionalTables, {this, &PositionCommands::openTables}};
private:
    void addArticleItems(POPUPCLASS&);
    void editMarkedFields();
    void openTables();
    void showArticle() { showArticleCard(list.highlightedArticle()); }
    void showHistory() { showArticleHistory(list.highlightedArticle(), list.contractor()); }
    void showLinked();
    void showInstanceCodes();
    void showMargins();
    void makeBarcodes();
    PositionList& list;
};
