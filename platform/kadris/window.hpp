// The frame of every window procedure, and what forms are made of.
//
// Run: Request is taken → Init → Open → Ask → the window shows → events → Kill → GLOBALRESPONSE. The frame itself keeps
// position, splitters and column layouts, serves help and the scanner, comes to the front at event 1025, lets Enter
// and the arrows move like Tab and highlights the focused field.
#pragma once
#include "platform/kadris/focus.hpp"
#include "platform/kadris/guards.hpp"
#include "platform/runtime/window.hpp"
#include "platform/tables/globals.hpp"

class FILEMANAGER;
class ListLayouts;

constexpr byte insertRecord = 1, changeRecord = 2, deleteRecord = 3, selectRecord = 4, viewRecord = 6;  // requests
constexpr byte completed = 1, cancelled = 2;                                                            // responses

class WINDOWMANAGER : public Window {
public:
    WINDOWMANAGER(text procedure, text title);  // Request is readable from here on
    byte Run();                                 // answers what it leaves in GLOBALRESPONSE

    // Rights, own record, slots "before opening". Not 0: the window never shows, Kill still runs, and the answer is
    // Response, or 2 while that is 0: so Init may do a whole job without a window.
    virtual byte Init();
    // States of controls, filters. An override calls the base first; lists are read after it. Under request 6 the
    // base makes the fields read-only, and the override names the exceptions.
    virtual void Open();
    virtual void Ask() {}          // title by request, just before showing
    virtual void PrimeFields() {}  // presets of an insert
    virtual byte Kill();           // always; Opened tells whether the window was shown
    virtual void Reset() {}        // states that follow from values; runs after Open and after every event
    void Update();                 // all typed texts into their variables, without events
    virtual byte TakeCompleted();  // after a good save: Response 1, close request
    byte TakeEvent() override;
    byte TakeWindowEvent() override;
    byte TakeCloseEvent() override;  // a form that `edits` asks before Esc or the close box drops what was entered

    byte Request = 0, Response = 0, Opened = 0;
    Control* FirstField = nullptr;      // gets the focus; none = the first list, or the first field of a form
    bool acceptingAll = false;          // OK is walking the fields
    EnterAsTabClass EnterAsTab{*this};  // lists keep their keys; AddExcludedControl in the constructor for others
    FocusHighlightClass FocusHighlight{*this};

    // --- Ending. All ask TakeCloseEvent, which may refuse.
    void finish(byte response);          // Response is set at once, and cleared again when the window stays
    void closes();                       // Zamknij of a list: the caller gets 2 under request 4, else 1
    void cancels();                      // Anuluj: the caller gets 2, Response stays 0
    void saves();                        // OK: acceptAll, the edited record stored, TakeCompleted
    byte acceptAll();                    // every usable field accepted in Tab order; a refused or empty required one gets the focus
    byte refuse(text why);               // warning; answers 5
    byte refuse(text why, Control& at);  // and the focus goes there

    // --- In the constructor or Init
    void help(text page) { helpPage = page; }
    void remember(text key, Field);  // window parameter: read now when there is one, saved when the window ends
    std::string parameters;          // window name of the parameters; at first the procedure's
    void takesScans(Callback<text> scan) { scanned = std::move(scan); }
    void refusesScans(text why);                        // or its digits would be an amount, and its Enter an answer that nobody has given
    void registeredAs(text key) { registerKey = key; }  // leaves the register of open windows when it ends
    // The form's record. Insert: a buffer with an id is cleared, then PrimeFields; the row is inserted by saves(), or
    // at once with `rowAtOpening` and deleted again by a cancel. Change: only changed columns are written. Delete: asks
    // and deletes without showing. A cancel puts the buffer back.
    void edits(FILEMANAGER&, bool rowAtOpening = false);
    void remembers(Entry&, int key = Key::Ctrl + Key::Quote);  // the key brings the value last saved in this form
    void keepsUnlessChosen(FILEMANAGER&);                      // the buffer is put back unless the answer is 1; lists do so under request 4
protected:
    void failed(text what) override;
    void closeRefused() override;
    void eventTaken() override
    {
        guards.ask();
        Reset();
    }
private:
    byte initRecord();
    byte storeRecord();
    void work(ListLayouts&);
    void end(const ListLayouts&);
    void putBuffersBack(byte response);
    void showHelp();
    void takeScan();
    void followOtherWindows();
    std::vector<Value> fieldValues() const;
    Control* firstField() const;
    FieldGuards guards;
    std::string helpPage, registerKey;
    Callback<text> scanned;
    std::vector<std::pair<std::string, Field>> remembered;
    std::vector<Entry*> histories;
    std::vector<std::pair<FILEMANAGER*, std::vector<Value>>> keptBuffers;
    FILEMANAGER* edited = nullptr;
    std::vector<Value> atOpening, fieldsAtOpening;
    std::int64_t changesSeen = -1;  // the database's count when the person went to another window
    bool insertsAtOpening = false, inserted = false, cancelClicked = false;
    byte closingResponse = cancelled;
};

// Zapisz (F10) and Anuluj (Esc). The typed field is accepted, then `check` may stop the save with 5.
class FormButtons : public Component {
public:
    explicit FormButtons(WINDOWMANAGER&, Handler check = {}, text okCaption = command::save.caption);
    Node place() override { return row(stretch(), Ok, Cancel); }
    void open() override;
    Button Ok, Cancel;
};

// A field with a small button that picks its value; Ctrl+Down in the field presses it, as does Setup::key anywhere.
class PickEntry : public Component {
public:
    PickEntry(Window&, text caption, Field, Handler pick, const Setup& = {});
    Node place() override { return row(Value, Pick); }
    void prepare() override;  // the button is hidden and disabled with the field
    Entry Value;
    Button Pick;
    bool typing = true;  // false: the field is read-only and the button still works
};

class DateEntry : public PickEntry {  // a day picked from the calendar is accepted like a typed one
public:
    DateEntry(Window&, text caption, Field, const Setup& = {});
};

// A button that steps through the modes of the barcode reader and shows the present one.
class ScannerMode : public Component {
public:
    struct Mode {
        int number;
        const char* icon;
        const char* tip;
    };
    ScannerMode(Window&, std::vector<Mode>, int key = Key::F9, Handler changed = {});
    Node place() override { return Switch; }
    void prepare() override;
    int mode;  // at first that of the first
    Button Switch;
private:
    std::vector<Mode> modes;
};

// Stands during long work: while (…) { if (!wait.step(done, all)) break; … }. Not inside a transaction.
class PleaseWait : private Window {
public:
    PleaseWait(text title, text what, bool stoppable = false);
    bool step(std::int64_t done, std::int64_t all, text what = "");  // false = the user stopped it
private:
    byte TakeCloseEvent() override { return Stop.hidden ? notifyLevel : goOn; }
    Label What;
    Progress Bar{*this};
    Button Stop;
    std::int64_t shownAt = 0;
};

date KALENDARZ(const Control& below, date chosen);  // unchanged when cancelled
void WALIDACJA(text message, Control* focus = nullptr);
// Rows of a query as choices of a drop list: the text, then the value.
std::vector<Choice> choicesOf(text sql);
