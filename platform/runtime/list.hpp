// What all lists share: columns, rows, the highlight, keys, editing in place and the popup. Where the rows come from
// is told by Browse (a table), MemoryList (a vector) and Tree.
#pragma once
#include "platform/runtime/popup.hpp"
#include <optional>

struct Column {
    std::string header;
    Field field;               // of the list's record, or a variable that the row handler computes
    std::string picture = {};  // empty: as the type suggests; iconOnly: no text
    int width = 0;             // characters; 0 = as the picture suggests
    bool hidden = false;       // until the user shows it
    bool forbidden = false;    // no right to it, or not in use: never filled, offered or exported
    bool fixed = false;        // stays in sight when the list scrolls sideways
    std::string group = {}, tip = {};
    bool byHand = false;  // the user chose the width
    static constexpr auto iconOnly = "icon";
};

struct Cell {
    std::optional<std::string> shown;  // in place of the field's value
    std::string icon, tip;
    int32 colour = noColour, background = noColour, selectedColour = noColour, selectedBackground = noColour;  // none: the row's
    bool bold = false;
};

// What a row handler fills in. The cells' texts are taken from the columns' fields after it has run.
class Row {
public:
    explicit Row(const std::vector<Column>& columns) : cells(columns.size()), columns(columns) {}
    Cell& operator[](const Field&);  // of the first column that shows the field
    std::vector<Cell> cells;         // as the columns were declared
    int32 colour = noColour, background = noColour, selectedColour = noColour, selectedBackground = noColour;
    bool bold = false;
    int level = 0;  // trees
    bool branch = false, open = false;
    std::string icon;
private:
    const std::vector<Column>& columns;
};

class List : public Control {
public:
    // As declared; headers, pictures and `forbidden` may change at any time, followed by reload().
    std::vector<Column> columns;
    Column& columnOf(const Field&);
    void setColumns(std::vector<Column>);
    std::vector<int> order;  // places in `columns`, as the user arranged them
    std::string layoutKey;   // under which widths and order are kept for the user; empty = not kept
    std::string emptyText = "Brak danych";
    std::string dragIdentifier, dropIdentifiers;
    bool headers = true;
    int rowHeight = 0;
    POPUPCLASS Popup;  // at the right button and the menu key, when it has items

    // `changed` runs when the highlight is on another record, also after reading; the record is in place then.
    Callback<Row&> fill;                             // the record holds the row being read
    Handler chosen;                                  // Enter or a double click
    Handler updated;                                 // rows were read: buttons, totals
    Callback<const Column&> clicked, headerClicked;  // 5 = dealt with
    Handler dropped;                                 // the highlight is on the row dropped on; message().input tells the source

    void reload();  // rows again, same place; put off until they are needed
    bool empty();
    int selectedRow();  // from 0 among the rows read; -1 = none
    void selectRow(int);
    bool move(int rows);  // the highlight; false = it was at the end already
    virtual void first();
    virtual void last();
    virtual void UpdateViewRecord() = 0;  // highlighted row into the record; done before every event
    // Every row of the whole list as it would be shown, until the function answers false.
    virtual void eachRow(const std::function<bool(const std::vector<std::string>& cells)>&) = 0;
    std::vector<int> columnsInSight() const;
    static int widthOf(const Column&);

    // The highlighted row's cell becomes an entry. Enter, Up, Down or leaving puts the text into the field and calls
    // `entered`: 5 keeps the editor. Then the row is shown again and the highlight moves on; with `again` the editor follows it.
    void edit(const Field&, Handler entered, bool again = false);
    bool editing() const { return editor.column >= 0; }
    void endEditing();  // dropping what was typed
protected:
    List(Window&, std::vector<Column>);
    using Line = std::shared_ptr<const screen::Row>;
    Line render(Row&);
    std::vector<std::string> textsOf(const Row&) const;
    void ensure();  // reads now what was put off
    virtual void read() = 0;
    virtual bool outdated() { return false; }
    virtual void forgetRows();  // reading has failed: the list stays empty until it has a reason to read again
    // While row handlers run, what they ask of the list is put off.
    class Reading {
    public:
        explicit Reading(List& list) : flag(list.reading), before(flag) { flag = true; }
        Reading(const Reading&) = delete;
        ~Reading() { flag = before; }
    private:
        bool& flag;
        bool before;
    };
    virtual int readMore(int /*rows*/) { return 0; }        // below 0: above; answers how many came
    virtual void jump(int /*way*/, int /*rowsInSight*/) {}  // see Gesture::Jump
    virtual void rowEdited() { reload(); }
    virtual void toggle() {}
    virtual void highlightMoved();
    virtual const Field* sortedField(bool& /*descending*/) const { return nullptr; }
    void refresh() override;
    void prepare() override;
    void beforeEvent() override;
    bool takesFocus() const override { return true; }
    void takeTyped(const screen::Input&) override;
    std::string typingFault() const override;
    byte finishTyping() override;
    bool takeKey(const screen::Input&) override;
    void takeGesture(const screen::Input&) override;
    virtual void click(const Column&);
    virtual void clickHeader(const Column&);
    virtual bool choose();

    std::vector<Line> lines;
    int highlight = -1;
    std::int64_t origin = 0, unreadAbove = 0, unreadBelow = 0;
    bool moreAbove = false, moreBelow = false, tree = false, stale = true;
    bool announce = false;  // `changed` is due
private:
    bool takeEditorKey(int key);
    void takeRowGesture(const screen::Input&);
    bool isAlone() const;
    void moveColumn(int from, int to);
    void showMenu(bool atMouse);
    int iconNumber(const std::string& name);
    screen::ColumnState stateOf(const Column&) const;
    struct {
        int column = -1;
        std::string shown;
        Handler entered;
        bool again = false;
    } editor;
    std::vector<std::string> icons;
    std::vector<bool> withIcons;
    std::vector<int> sight;  // the columns that the lines were made for
    int sideways = -1;
    bool reading = false, unread = false;
};
