// What every list of positions has, also an order's: marks, the filter F8, and commands on a position's article.
#pragma once
#include "dokument/analyses.hpp"
#include "platform/kadris/browse.hpp"

// It knows which positions of its document are marked without asking the table.
class PositionMarks : public Marks {
public:
    // `ofDocument` gives a select of the ids of the form's positions.
    PositionMarks(WINDOWMANAGER&, Browse&, int32 kind, text noun, std::function<std::string()> ofDocument);
    const std::vector<ref>& own() const { return mine; }
    bool any() const { return !mine.empty(); }
    std::string ownList() const;  // "4,7", to stand in "in (…)"
private:
    void remember();
    std::function<std::string()> ofDocument;
    std::vector<ref> mine;
};

class PositionFilter : public Component {
public:
    PositionFilter(Window&, Browse&, Marks&, PositionsOf);
    Node place() override { return row(Edit, Clear); }
    void addItems(POPUPCLASS&);
    void clear();
    Button Edit, Clear;
private:
    void edit();
    void apply(text condition);
    Browse& list;
    PositionsOf positions;
};

// The additional fields of all marked positions at once; true = stored.
bool editFieldsOfMarked(text table, text keyColumn, const PositionMarks&);
// The additional tables of the highlighted position, from which the user may step through the list. `view` is the list's record.
void openTablesOfPosition(text table, Browse&, FILEMANAGER& view, byte request);

// Each asks for its right; an article of 0 does nothing.
void showArticleCard(ref article);
void showArticleHistory(ref article, ref contractor);
void generateBarcodes(ref warehouse, PositionMarks&, ref article, text articleName);  // of the marked, else of this one
