// What crosses between windows and whatever shows them: plain values only. A display shows states and reports
// what the person did; it decides nothing. Qt shows them on a screen, tests press and read them without one.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <memory>

namespace Key {
constexpr int Back = 8, Tab = 9, Enter = 13, Esc = 27, Space = 32, PageUp = 33, PageDown = 34, End = 35, Home = 36, Left = 37, Up = 38,
              Right = 39, Down = 40, Insert = 45, Delete = 46, Multiply = 106, Plus = 107, Minus = 109, Divide = 111, Quote = 222, F1 = 112,
              F2 = 113, F3 = 114, F4 = 115, F5 = 116, F6 = 117, F7 = 118, F8 = 119, F9 = 120, F10 = 121, F11 = 122, F12 = 123;
constexpr int Shift = 256, Ctrl = 512, Alt = 1024;  // added; Alt alone is Alt pressed and released
constexpr int LeftClick = 1, RightClick = 2, DoubleClick = 5;
}

namespace screen {

// Codes that rules of focus and keys test.
enum class Look : int16 {
    Text = 3,
    Image = 4,
    Entry = 8,
    Button = 9,
    Prompt = 10,
    Check = 12,
    Group = 13,
    List = 14,
    Combo = 15,
    Spin = 16,
    Memo = 17,
    Sheet = 19,
    Tab = 20,
    Radio = 21,
    Progress = 25,
    Region = 32,
    DropList = 33,
    Splitter = 37,
    Slider = 39
};

struct Style {  // colours are 00BBGGRR, -1 = as the theme has it
    int32 colour = -1, background = -1;
    bool bold = false, italic = false;
    int size = 0;  // points; 0 = as the theme has it
    std::string font;
    bool operator==(const Style&) const = default;
};

struct Cell {
    std::string text;
    int icon = 0;  // from 1, into ListState::icons
    int32 colour = -1, background = -1, selectedColour = -1, selectedBackground = -1;
    bool bold = false;
    std::string tip;
};
struct Row {
    std::vector<Cell> cells;
    int level = 0;  // trees: depth from 1
    bool branch = false, open = false;
    int treeIcon = 0;
};
enum class Align : byte { Left, Right, Centre };
struct ColumnState {
    std::string header, group;  // group: a second header line over neighbours of the same group
    int width = 0;              // characters; 0 hides
    Align align = Align::Left;
    bool icon = false, fixed = false, sorted = false, descending = false;
    bool byHand = false;  // the person chose its width; the others follow their contents and the room
    std::string tip;
    bool operator==(const ColumnState&) const = default;
};
struct ListState {
    std::vector<ColumnState> columns;
    std::vector<std::string> icons;
    std::vector<std::shared_ptr<const Row>> rows;   // the part of the list that is read
    std::int64_t origin = 0;                        // place of the first of them, counted so that a row keeps its place
    bool above = false, below = false;              // more rows beyond: the display asks for them with Gesture::More
    std::int64_t unreadAbove = 0, unreadBelow = 0;  // how many; of a large list only a guess
    int selected = -1;                              // into rows
    int selectedColumn = -1;
    int editedColumn = -1;  // the selected row's cell is an entry showing `edited`
    std::string edited, editedPicture;
    bool tree = false, headers = true;
    int rowHeight = 0;  // eighths of a character's height (11 is usual), 0 = as the theme has it
    std::string font;
    int fontSize = 0;
    std::string dragIdentifier, dropIdentifiers;  // separated by |
    std::string emptyText;                        // stands in a list without rows
    bool operator==(const ListState&) const = default;
};

struct ControlState {
    int number = 0;
    Look look = Look::Text;
    std::string caption;  // "&x" marks the access letter
    std::string shown;    // the screen text of fields
    std::string tip, icon, picture;
    std::string keyHint;  // "Shift+F2", beside or in a button
    bool hidden = false, disabled = false, readOnly = false, required = false, skipped = false;
    bool on = false;           // check box, radio, toggle button, tab that is in front
    bool everyChange = false;  // fields: report each change of the text at once
    bool seeks = false;        // fields: who comes back types another text, as another number into a number
    bool password = false, standard = false, drop = false;
    int length = 0;            // most characters, 0 = any
    int lines = 1, width = 0;  // wished size in characters, 0 = what the content suggests
    Style style;
    int32 box = -1;                           // colour of a frame around the control
    int caret = -1;                           // where the window puts it, in characters; -1 = where it is
    int low = 0, high = 0, value = 0;         // progress, slider, spin (low = high: no bounds); drop list: choice from 1
    int step = 1;                             // spin
    int tics = 0;                             // slider: values from one mark to the next, 0 = no marks
    bool vertical = false, valueTip = false;  // slider; the tip follows the thumb while it is dragged
    std::vector<std::string> choices;
    std::vector<int> alerts;  // keys that the window takes in place of the control
    std::shared_ptr<const ListState> list;
    std::string bytes;  // image data
    bool operator==(const ControlState&) const = default;
};

// Where controls stand. Rows and columns close up when parts are hidden.
struct Place {
    enum Kind : byte { Control, Row, Column, Group, Tabs, Tab, Grid, Split, Stretch, Form } kind = Control;
    int control = 0;    // Control; Group, Tabs, Tab, Split: the control that stands for it, 0 = none
    std::string title;  // Group, Tab without a control
    std::vector<Place> parts;
    int columns = 0;        // Grid; Form: pairs of label and field in a line
    bool vertical = false;  // Split: one part above the other
    int share = 0;          // Split: thousandths of the first part
};

struct Stroke {
    int key = 0;
    std::string typed;  // the character, when it has one
};

struct WindowState {
    int id = 0, thread = 0;
    int below = 0;  // window of the same thread that this one blocks, 0 = none
    std::string procedure, title, icon;
    std::shared_ptr<const Place> layout;
    std::vector<std::shared_ptr<const ControlState>> controls;  // an unchanged control keeps its pointer
    int focus = 0;
    std::int64_t focusTurn = 0;   // grows when the window itself moved the focus
    std::int64_t frontTurn = 0;   // grows when the window asked to come to the front
    std::vector<int> alerts;      // keys the window takes wherever the focus is, those of its buttons among them:
                                  // Ctrl+A selects the text of a field only where no button wants it
    std::vector<Stroke> passed;   // keys for the control with the focus itself: an alerted one that the window lets
    std::int64_t passedTurn = 0;  // through, Down pressed by code to open a drop list; taken when the number grows
    int width = 0, height = 0;    // least characters and lines, 0 = what the layout suggests
    std::string position;         // as the display reported it last time, empty = its own choice
    bool maximised = false, minimised = false, invisible = false;
    bool aside = false;  // shows in a corner above the others, and leaves them the keyboard
};

// A box that stands until it is answered.
struct Question {
    enum Kind : byte { Message, Menu, OpenFile, SaveFile, Folder, Colour, Day } kind = Message;
    int id = 0, thread = 0, window = 0;  // window: the one it stands over, 0 = none
    std::string title, text, icon;       // icon: info, warning, question, stop
    struct Item {
        std::string text, icon, key;  // menus: "-" = separator
        bool disabled = false, checked = false;
        int level = 0;  // menus: 1 = in the sub-menu of the item before
    };
    std::vector<Item> items;  // buttons of a message, entries of a menu
    int standard = 0;         // from 1: button that Enter presses
    int control = 0;          // menus and days: the control below which it opens, 0 = at the mouse
    std::string value;        // proposed file, colour or day number
};

// Only a click into a field moves the focus by itself. After a click on anything else it still stands where it was,
// and `focus` and `shown` tell the field that is being left: the window accepts that one, then moves the focus.
enum class Gesture : byte {
    Press,        // control: a button, check box, radio, tab or region was used; `on` its new state
    Change,       // control: the text changed (fields that report every change), a choice was made (`value` from 1), slider or spin moved
    Focus,        // control got the focus by mouse; `focus` and `shown` still tell the field that it left
    KeyPress,     // key, with the character typed in `typed` when it has one; in a list `value` = whole rows in sight
    SelectRow,    // control, row: by mouse, with `column`
    DoubleClick,  // control, row, column
    ContextMenu,  // right button on a control; in a list on that row, which the window selects first; row -1 = below the last
    More,         // control: the person scrolls past the rows read; value < 0 above, > 0 below: how many are wanted
    Jump,         // control: the scrollbar stands far from the rows read, at `value` of `wholeWay`; `row` = rows in sight
    Toggle,       // tree branch of `row` opened or closed by mouse
    HeaderClick,
    ColumnMoved,
    ColumnResized,  // column; value = new place, or width in characters
    Drag,
    Drop,           // control, row; `typed` = drag identifier; Drop also `from`, `fromRow`
    SplitterMoved,  // control; value = thousandths of the first part
    CloseBox,       // window 0: the program is to end
    Maximise,
    Minimise,
    Restore,
    Resized,
    Activated,  // this window has the person's attention now, and the one before has lost it
    Blocked,    // a click on a window that waits under another one
    Answer,     // question `window` = its id; value = chosen item from 1, 0 = closed; `typed` = file, colour or day
                // window 0: a code entered in the host's scanner field, in `typed`
    Menu        // host: the entry whose id is `value`. Alt alone and F10 without a window open the menu by themselves
};

constexpr int wholeWay = 1'000'000;

struct Input {
    Gesture gesture{};
    int window = 0, control = 0;
    int key = 0, row = -1, column = -1, value = 0;
    bool on = false;
    std::string typed;
    // The field with the focus as it looks now, so that no typed character is lost; a list tells its cell editor.
    int focus = 0;
    bool edited = false;  // its text was changed by the person since the last report
    std::string shown;
    int caret = -1;
    int from = 0, fromRow = -1;
    std::string position;       // Resized, CloseBox: an opaque text for WindowState::position
    std::int64_t sequence = 0;  // given by the display, growing
};

// The host's main window.
struct HostState {
    std::string title;
    struct Entry {
        std::string text, icon, key;
        int level = 0;  // 0 = a menu, 1 = an entry, 2 = in the sub-menu of the entry before
        int id = 0;     // reported when it is chosen
        bool disabled = false, inToolbar = false;
    };
    std::vector<Entry> menu;
    std::vector<std::string> zones;  // status bar, from zone 1
};

class Display {
public:
    virtual ~Display() = default;
    virtual void show(std::shared_ptr<const WindowState>) = 0;  // opens or updates
    virtual void close(int window) = 0;
    virtual void ask(std::shared_ptr<const Question>) = 0;
    // The thread waits again and has dealt with all input up to `sequence`. Until then the display holds keys and
    // clicks for its windows, and replays them to what has the focus afterwards. A message box drops what was
    // typed before it showed.
    virtual void waits(int thread, std::int64_t sequence) = 0;
    // No thread has work left from input up to `sequence`: whatever it started or handed over to another thread shows now.
    // Called under the run-time's lock, so it may only take note.
    virtual void rests(std::int64_t /*sequence*/) {}
    // Somebody wants a window of the thread, which reads nothing until its question is answered. Under the lock, as `rests`.
    virtual void bringForward(int /*thread*/) {}
    virtual void host(std::shared_ptr<const HostState>) = 0;
    virtual void beep(int tone, int length) = 0;
    virtual void openOutside(text addressOrFile) = 0;  // with the desktop's program for it
    virtual void copy(text) = 0;                       // to the clipboard
    virtual std::string pasted() = 0;
};

}
