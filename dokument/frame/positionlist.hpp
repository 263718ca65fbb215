// The positions of the warehouse document in DOKMAG or the commercial one in DOKH.
#pragma once
#include "dokument/frame/positionparts.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/positioncalls.hpp"

// What the user may do with the positions just now. The form sets it in its Reset.
struct PositionAccess {
    bool viewing = true;    // the form only shows the document
    bool open = false;      // the header exists, and descriptions and tables can be reached
    bool describe = false;  // descriptions can be changed
    bool change = false;    // positions can be changed and deleted
    bool add = false;
};

// The list with its orders, filters and marks, and Dodaj, Popraw and Usuń, which lead to the family's dispatcher.
// The form gives the columns and computes the rows. PositionCommands and PositionReader build on it.
class PositionList : public Component {
public:
    enum Kinds : int { allKinds = 1, goodsAndServices, packagingOnly };  // as the summing procedures take them
    struct Form {
        DocumentFamily family;  // warehouse or commercial
        const FormMode& mode;   // for the dispatcher
        std::vector<Column> columns;
        Callback<Row&> row;     // POZDOKMAGV holds it, with the cells of number and name filled
        Handler sum;            // the positions or the kinds shown have changed
        Callback<byte> before;  // a request by button or key; 5 refuses
        Handler added;          // after each attempt to add a position
        bool atDesk = false;    // the commercial document is a receipt at the retail desk
    };
    PositionList(WINDOWMANAGER&, Form);
    Node searchRow() { return row(Sort, KindsShown, Filter, stretch(), Marked); }
    Node buttons() { return row(Add, Change, Delete); }
    void setAccess(const PositionAccess&);
    void addItems(POPUPCLASS&);  // of the three buttons

    // --- The document
    DocumentFamily family() const { return form.family; }
    bool ofWarehouse() const { return form.family == DocumentFamily::warehouse; }
    bool atDesk() const { return form.atDesk; }
    FormMode mode() const { return form.mode; }
    Field documentField() const;
    ref document() const;
    ref contractor() const;
    ref warehouse() const;
    date day() const;
    ref employee() const;
    bool issues() const;

    // --- The positions
    const PositionAccess& access() const { return allowed; }
    Kinds kinds() const { return Kinds(shownKinds); }
    bool any() const { return hasPositions; }  // whatever the filters hide
    bool onRow() { return allowed.open && hasPositions && !Rows.empty(); }
    ref highlightedArticle();  // and its position is in POZDOKMAGV
    void refresh();            // rows and sums
    void wereDescribed();      // these three also note that the document has changed
    void wereRepriced();
    void wereChanged();
    void wereAdded();  // several, by whatever way: the form's own steps follow as after one
    // Whether positions come, go or change their quantity meanwhile: after what was given up, closing need not ask.
    bool alters(const std::function<void()>& run);
    // True: one position was stored or deleted.
    bool dispatch(byte request, FormMode asMode, ArticleSource source = ArticleSource::list, const Chosen& = {});

    bool changed = false;       // anything in them
    bool goodsChanged = false;  // by adding, changing or deleting
    byte limitLifted = 0;       // 1 = the credit limit no longer applies to the document
    TypedAhead next;            // for the next article
private:
    void fill(Row&);
    void wereRead();
    void kindsChosen();
    void add();
    void change();
    void remove();
    bool refuses(byte request);
    void dispatchHighlighted(byte request);
    std::string ownPositions() const;

    Form form;
    PositionAccess allowed;
    bool hasPositions = false;
    int shownKinds = allKinds;
public:
    Browse Rows;
    SortBox Sort;
    PositionMarks Marked;
    PositionFilter Filter{owner, Rows, Marked, PositionsOf::documents};
    DropList KindsShown{owner,
                        "Pokaż",
                        shownKinds,
                        "Wszystkie pozycje|Towary i usługi|Opakowania",
                        {.accepted = {this, &PositionList::kindsChosen}, .key = Key::F7, .skipped = true, .tip = "F7 Rodzaj pozycji."}};
    Button Add{owner, command::add, {this, &PositionList::add}};
    Button Change{owner,
                  command::change,
                  {this, &PositionList::change},
                  {.tip = "Szybka zmiana ilości możliwa za pomocą\nklawiatury numerycznej:\n"
                          "Shift+Plus zwiększa ilość o 1 \nShift+Minus zmniejsza ilość o 1"}};
    Button Delete{owner, command::remove, {this, &PositionList::remove}};
};

// --- For the rows, of the position in POZDOKMAGV
std::vector<Column> columnsOfAdditionalFields();  // "POLE 1" to "POLE 10"
decimal inUnitOfPosition(decimal stored);
std::string orderNumberOf(ref orderPosition);
// The arrow of a price against the contractor's last one; its colour says whether the difference is good for the company.
const char* priceTrendIcon(decimal present, decimal last, bool sale);
