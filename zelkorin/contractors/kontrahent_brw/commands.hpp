// What both windows over the list of contractors can do with it.
#pragma once
#include "platform/common/extensions/listoperations.hpp"
#include "platform/services/marks.hpp"

namespace contractor_list {

inline constexpr int32 markKind = MarkKind::contractors;

// The user's criteria, and the buttons that set and clear them.
class CriteriaFilter : public Component {
public:
    CriteriaFilter(WINDOWMANAGER&, Browse&, SortBox&);
    Node place() override { return row(FILTR, LISTAFILTROWBUTTON, FILTRKASUJ, FILTRDROP); }
    void open() override;
    void prepare() override;
    void addTo(POPUPCLASS&);
    void giveWay();   // to whom it hides; it was perhaps left from browsing, and the next list has it again
    void clearAll();  // with the locator; a tree and "only the marked" stay

    Handler clearing;  // further filters, at clearAll
    Button FILTR, LISTAFILTROWBUTTON, FILTRKASUJ, FILTRDROP;
private:
    void apply(text condition);
    void edit();
    void load();
    void clear();
    void askWhatToClear();

    Browse& list;
    SortBox& sort;
};

// Finds a contractor by its barcode, typed after F11 or scanned.
class CodeSearch {
public:
    // Filters that hide the contractor give way in `reveal`: the highlight must not stay on another one, which would then be picked.
    CodeSearch(WINDOWMANAGER&, Browse&, Callback<bool> reveal, Handler typedAndFound = {});  // reveal learns whether it is blocked
private:
    void ask();
    void takeScanned(text code);
    bool standOn(text code);

    Window& owner;
    Browse& list;
    Callback<bool> reveal;
    Handler typedAndFound;
};

// --- Around the form. The contractor is the highlighted one.
byte runForm(byte request);
bool mayBegin(byte request, ref contractor);  // an insert or a change; a change takes the lock
byte editAndLog(byte request, ref& contractor);
bool mayDelete();
byte deleteAndLog();
void view(Browse&);
void editBankAccounts(Browse&);

void print(Browse&, Marks&);
void offerOperations(ListOperations&, Browse&, Marks&);
void addMarkItems(POPUPCLASS&, Marks&);
void addExportItems(Browse&);

}
