// Lists over tables, and the parts that list windows are made of.
#pragma once
#include "platform/kadris/view.hpp"
#include "platform/kadris/window.hpp"
#include "platform/runtime/list.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"

class Marks;

enum class Locator : byte {
    ByType,  // WhileTyping for texts, OnAccept for numbers and dates
    None,
    Step,         // for few rows: to the first with a text that begins as typed, until a pause
    WhileTyping,  // to the first row that begins with the typed text, or has that number
    OnAccept,     // typing moves to the locator's entry; a day or an amount leads to the first row from it on
    Contains,
    Begins  // only rows whose field contains the text, or begins with it
};

struct SortOrder {
    std::string name;
    std::vector<Field> fields;  // the locator searches the first
    Locator locator = Locator::ByType;
    std::string condition = {};                          // holds only in this order
    std::function<std::string(text typed)> search = {};  // Contains, Begins: its own condition; others: a further one
    bool descending = false;                             // reversed by the list's direction
    bool marksWhileTyping = false;                       // Space and the keypad keep marking: for codes, which have no blanks
};

// Who may do what to the rows of a list, as codes of rights.
struct RowRights {
    text add, change, remove;
    ref place = 0;                     // see may
    text look = "";                    // asked before a change too; empty = whoever sees the list
    text missing(byte request) const;  // the right that the user lacks for it; empty = he may
};
constexpr RowRights only(text right, ref place) { return {right, right, right, place}; }
constexpr RowRights only(CompanyRight right) { return only(right, 0); }
inline constexpr RowRights forEverybody = only("everybody", 0);
inline constexpr RowRights askedByWindow = only("window", 0);  // in `before`, for the record at hand, or where the list is opened

// What Dodaj, Popraw, Usuń and Pokaż run with GLOBALREQUEST set, and who may. It leaves GLOBALRESPONSE.
struct RowForm {
    RowForm() = default;
    RowForm(RowRights rights, Handler run) : rights(rights), run(std::move(run)) {}
    explicit operator bool() const { return bool(run); }
    RowRights rights = askedByWindow;
    Handler run;
};

// In this order.
struct BrowseSetup {
    std::vector<SortOrder> sorts;  // none: by id
    std::vector<Range> range;
    std::string filter;
    std::vector<Join> joins;
    Callback<Row&> row;  // may run SQL and ask rights; what it does to the buffer only changes what is shown
    RowForm form;
    Handler changed, chosen, updated;  // see List
    const char* layoutKey = "";
    bool whole = false;  // all rows at once, so that rowNumber counts them
};

// Rows are read when they are needed: after any change of conditions, order or a range's variable the list reads
// itself again before the window waits, once, and only while it is in sight. The buffer then holds the highlighted
// row, as it does at the start of every event; an empty list leaves it empty.
class Browse : public List, public VIEWMANAGER {
public:
    Browse(WINDOWMANAGER&, FILEMANAGER& record, std::vector<Column>, BrowseSetup = {});

    using VIEWMANAGER::key;

    // --- Place
    ref id();             // of the highlighted row, 0 = none
    bool locate(ref id);  // false = not among the list's rows; the place stays
    // The row that was just saved. One that the filters hide is shown all the same, until the highlight leaves it. False = it is out of range.
    bool showSaved(const Value& id);
    bool locateWhere(text condition);  // the first such row
    void first() override;
    void last() override;
    void ResetFromBuffer();  // around the record in the buffer; under request 4 the list opens so
    void UpdateViewRecord() override;
    bool refreshRow();                                  // the highlighted one alone, from the database; false = it is gone
    std::string subjects(const std::vector<ref>& ids);  // names of the first ones, also of rows that the list does not show
    bool stillThere();  // the highlighted row: false = somebody has deleted it, which is told, or there is none
    void eachRow(const std::function<bool(const std::vector<std::string>&)>&) override;
    int rowNumber = 0;  // from 1, for a column "LP" of a list read whole

    // --- Order and locator
    std::vector<SortOrder> sorts;
    void SetSort(int number);               // from 1; empties the locator. Again after changing `sorts`
    void setSorts(std::vector<SortOrder>);  // the chosen order stays while one of its name is among them
    int sortNumber() const { return sort; }
    void setDescending(bool);
    bool descending() const { return reversed; }
    bool sortsByHeader = true;  // a click on a header picks the order that begins with that column
    // For short lists: a click on any other column of the view sorts by it too, with or without a key, until SetSort. A click
    // on a computed column gives the list its own order back.
    void sortByAnyHeader(std::vector<Field> excluded = {});
    const std::string& typed() const { return locatorText; }
    void search(text typed);  // as the locator does; empty ends the search
    bool findsOrBeeps();      // for Enter
    bool finds();             // false: what was typed fits no row. The highlight stands where it was, and is not taken for it
    virtual bool asksAboutMiss() const { return false; }  // a row that does not begin as typed may be chosen after a question
    bool searchOnEnter = false;                           // Contains and Begins wait for Enter in the locator's entry
    Locator locator() const;

    // --- Insert, change, delete, view, select
    virtual byte Ask(byte request);  // right → record read anew → before → buffer primed → form → place on the record → after
    RowForm form;
    Callback<byte> before;           // request; 5 stops
    Callback<byte, byte> after;      // request, response
    void pick();                     // the row stays in the buffer, the window ends with 1
    std::function<bool()> validate;  // false leaves out the row in the buffer; a condition is faster

    // --- Keys that the company gave its operations and tables. They get what no command of the list or the window takes.
    std::function<bool(int)> operationKey, tableKey;  // false = not one of theirs
    bool takeCompanyKey(int key);
protected:
    friend class Marks;
    friend class SortBox;
    friend class ListButtons;
    void read() override;
    void prepare() override;
    bool outdated() override;
    void forgetRows() override;
    int readMore(int rows) override;
    void jump(int way, int rowsInSight) override;
    void rowEdited() override { refreshRow(); }
    void highlightMoved() override;
    const Field* sortedField(bool& descending) const override;
    bool takeKey(const screen::Input&) override;
    void takeGesture(const screen::Input&) override;
    void click(const Column&) override;
    void clickHeader(const Column&) override;
    bool choose() override;
private:
    struct Held {
        Values values, computed;
    };
    struct Place {
        std::optional<Values> row;
        bool atStart, atEnd;
    };
    void goTo(Place);
    void endTyping();
    std::string keyIs(const Value&) const;
    std::vector<Values> validPage(const Values* from, int count, bool backwards, bool inclusive = false);
    void readAround(const Values* anchor, bool atEnd = false);
    void take(std::vector<Values> rows, int at);
    Row shownRow();
    Line build(Held&);
    void settle();
    void applyOrder();
    void seek();
    std::string soughtValue() const;
    std::string soughtText() const;
    bool takeLocatorKey(const screen::Input&);
    std::string signature() const;
    std::string scope() const;
    void redrawRow();
    void trim(bool keepAbove);
    void measure();
    WINDOWMANAGER& manager;
    std::vector<Held> held;
    std::vector<const Column*> computedColumns;
    Place wished{};
    std::string readFor, readWithin, locatorText;
    Value announced;
    struct {
        Value id;
        std::string list;  // the conditions under which it was saved: others take it away
    } saved;
    bool isSaved(const Value& id) const { return id == saved.id && saved.list == readFor; }
    std::optional<std::vector<Field>> unsortable;  // set by sortByAnyHeader
    Field byHeader;
    int sort = 1;
    bool reversed = false, whole = false, misses = false;
    bool typedEarlier = false;  // something else was done since: the next letter begins anew
    enum class Extent : byte { Unknown, Guessed, Counted } extent = Extent::Unknown;  // of the rows that are not read
    ref openOn;
    Marks* marks = nullptr;
    Entry* locatorEntry = nullptr;
    class ListButtons* buttons = nullptr;
};
using BROWSECLASS = Browse;

// Dodaj (Ins), Popraw (F2), Usuń (Del) for a list with a form, Wybierz (Enter) under request 4, Zamknij (Esc); also in the
// list's popup, and grey while it is empty. Pokaż (Shift+F2) is hidden until the window shows it.
class ListButtons : public Component {
public:
    ListButtons(WINDOWMANAGER&, Browse&);
    Node place() override { return row(Insert, Change, Delete, View, Select, stretch(), Close); }
    void prepare() override;
    void needRows(std::initializer_list<Control*>);  // further controls that are grey while the list is empty
    bool readOnly = false;                           // Dodaj, Popraw and Usuń stay grey; so under request 6
    Button Insert, Change, Delete, View, Select, Close;
private:
    Browse& list;
    std::vector<Control*> dependent, greyedHere;
};

// Sort choice (F6), direction (Ctrl+Up) and the locator's entry; kept as `sortowanie` and `porządek`.
class SortBox : public Component {
public:
    SortBox(WINDOWMANAGER&, Browse&, Handler changed = {});
    Node place() override { return row(Order, Direction, Search); }
    void open() override;
    void prepare() override;
    void close() override;
    DropList Order;
    Button Direction;
    Entry Search;
    bool kept = true;
private:
    void takeTyping();
    void takeLeft();
    void takeEntered();
    void markMiss();
    WINDOWMANAGER& manager;
    Browse& list;
    Handler changed;
    int number = 1, shownNumber = 0;
    bool shownDescending = false, marked = false;
    std::string sought;
};

// The marks of this opening of the list, which nobody else sees or changes (services/marks.hpp). What a picker ends with goes to its caller, if
// that waits for marks. They show as a box in the column that shows the row's id with Column::iconOnly (or else the first),
// Space, Shift+Space, keypad + - *, a click, and a check box that counts them and shows only the marked (Shift+F5).
class Marks : public Component {
public:
    Marks(WINDOWMANAGER&, Browse&, int32 kind, text noun);  // "dokumentów"
    Node place() override { return Only; }
    void open() override;
    void prepare() override;
    void close() override;
    int32 count() const { return counted; }
    bool marked(ref id);
    void mark(ref id);
    void unmark(ref id);
    void toggle();   // the highlighted row
    void markAll();  // the list's whole filtered set, in one statement
    void invert();
    void clear();
    void refresh();  // after somebody else has changed them
    void showOnly(bool);
    bool showsOnly() const { return only; }
    std::string condition() const;  // "A.ID in (select …)"
    std::vector<ref> ids() const;   // in the order of marking
    // Before a command acts on the marked rows: those that the list does not show now are named, and let go unless the person means them too.
    // False = it must not act.
    bool meant();
    // The function for each marked row, under a progress window. A row that is done loses its mark at once, so that work which was stopped
    // can be begun again for the rest. True = all are done.
    enum class Step : byte { done, leftOut, stop };
    bool walk(text title, const std::function<Step(ref)>&, std::string (*progressText)(ref) = nullptr);
    void handOn(int thread);                  // as an answer, to work that waits there (MarkSet)
    void addTo(POPUPCLASS&);                  // sub-menu "Zaznaczanie"
    POPUPCLASS::Item& addItems(POPUPCLASS&);  // the same without a sub-menu; answers "Pokaż zaznaczone"

    int32 kind;
    Field id;                // what is marked; at first the list's key
    Field box;               // the column that has the boxes beside its text; a click there marks
    std::string noneMarked;  // told when only the marked are asked for and there are none
    bool ofCaller = false;   // it works on the marks that its caller has made, and leaves them there
    bool active = true;      // false: no boxes and no keys
    Handler allowed;         // before the highlighted row is marked by hand; 5 refuses
    Handler changed;
    Handler narrowed;  // only the marked are shown from now on
    Handler widened;   // and no longer
    Check Only;        // the right button on it counts the list's rows
private:
    friend class Browse;
    void learn(const std::vector<std::vector<Value>>& rows);
    void recount(bool allRows);
    void countRows();
    void switchOnly();
    void decorate(Row&);
    bool takeKey(int key);
    const Column* boxColumn() const;
    WINDOWMANAGER& manager;
    Browse& list;
    std::optional<MarkSet> own;
    bool asked = false;  // in the event at hand
    std::string noun, ofRows, rowsCountedFor;
    std::vector<ref> known;  // marked among the rows being built
    int32 counted = 0;
    byte only = 0;
};

// A whole window that picks a row of a table: request 4, response 1, the row in the buffer. With a form it is the
// table's editor too.
class Picker : public WINDOWMANAGER {
public:
    Picker(text procedure, text title, FILEMANAGER& record, std::vector<Column>, BrowseSetup = {});
    Browse Rows;
    SortBox Sorting{*this, Rows};
    ListButtons Buttons{*this, Rows};
};

bool KONFIGURACJA_KOLUMN(List&);             // dialog: which columns, their order and width; true = changed
void configureColumns(List&, CompanyRight);  // the same for who has the right; others are told
// The columns in sight of all rows as a spreadsheet file, which is opened. `key` names the file.
void EXPORTBROWSERTOEXCEL(List&, text key = "");
