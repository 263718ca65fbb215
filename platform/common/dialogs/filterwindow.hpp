// What every filter window is made of. The window edits a working copy of the kept criteria, and its parts follow the
// copy's values by themselves, so nothing has to be refreshed after a saved filter was loaded or the criteria were cleared.
//   Criteria FK1;
//   FilterFrame Frame{*this, "KONTR_BRW", FK, FK1};
//   layout(Frame.around(tabs(…), row(Fields, Tables)));
#pragma once
#include "platform/kadris/window.hpp"
#include <deque>

// The name of the saved filter with its buttons (F8, Ins, F2), Czyść ustawienia (Ctrl+K), Zatwierdź (F10) and Zamknij (Esc).
// Only Zatwierdź changes `kept`, and the window then answers 1. The criteria have a field ID_FILTRAF8.
class FilterFrame : public Component {
public:
    FilterFrame(WINDOWMANAGER&, text listKey, const Record& kept, const Record& working);  // fills the working copy
    Node around(Node criteria, Node extras);                                               // the extras stand in the bottom bar
    void open() override;
    void prepare() override;
    int version() const { return replacements; }  // grows whenever the working copy is replaced as a whole

    WINDOWMANAGER& window;
    Handler cleared;   // all fields are empty: presets
    Handler replaced;  // at the opening, after loading and after clearing
    Handler check;     // before Zatwierdź and before saving; 5 stops
    Label Title;
    Button Load, SaveAs, Save, Clear, Ok, Cancel;
private:
    void load();
    void save(byte request);
    void clear();
    void confirm();
    void takeValues();
    void showTitle();
    std::string listKey;
    Record kept, working;
    Field savedId;
    int replacements = 0;
};

// "Pola dodatkowe" (Ctrl+P): opens the criteria on a register's additional fields, and is ticked while there are any.
class FieldsCriterion : public Component {
public:
    FieldsCriterion(Window&, text table, Texts10& values, Texts10& operators, text caption = "Pola dodatkowe", int key = Key::Ctrl + 'P');
    Node place() override { return Box; }
    void prepare() override;
    Check Box;
private:
    std::string table;
    Texts10& values;
    byte on = 0;
};

// "Tabele dodatkowe" (Ctrl+T): the same for one of its additional tables; giving up there takes the criterion away.
class TablesCriterion : public Component {
public:
    TablesCriterion(Window&, text table, ref& tableId, Field condition);
    Node place() override { return Box; }
    void prepare() override;
    Check Box;
private:
    void edit();
    std::string table;
    ref& tableId;
    Field condition;
    byte on = 0;
};

// A check box that lets one row of a dictionary be picked, and shows its name. Its controls are two cells of a grid.
class ChosenCriterion : public Component {
public:
    // `pick` runs under request 4 and sets `value` when the response is 1. `nameQuery` has {} for the value; empty = it is the name.
    ChosenCriterion(FilterFrame&, text caption, Field value, Handler pick, text nameQuery = "");
    Node place() override { return row(Box, Name); }
    void prepare() override;
    bool picksWhenTicked = false;
    Check Box;
    PickEntry Name;
private:
    void toggle();
    void choose();
    FilterFrame& frame;
    Field value;
    Handler pick;
    std::string nameQuery, name;
    Value named;
    int version = 0;
    byte on = 0;
};

// A check box with the bounds "od" and "do", which are grey and empty without it.
class RangeCriterion : public Component {
public:
    // With a `complaint` an upper bound below the lower one is refused.
    RangeCriterion(WINDOWMANAGER&, text caption, Field on, Field from, Field to, const char* picture, text complaint = "");
    Node place() override { return row(Box, bounds()); }
    Node bounds() { return row(From, To, stretch()); }
    void prepare() override;
    void keepsOrder();  // a bound that passes the other takes it along
    Check Box;
    Entry From, To;
private:
    void toggle();
    byte checkBounds();
    WINDOWMANAGER& window;
    std::string complaint;
};

void takeScanInto(WINDOWMANAGER&, Entry&, text code);  // for a criterion that the scanner fills

// The radio buttons of one variable in a titled frame.
class Options : public Component {
public:
    Options(Window&, text title, Field, const std::vector<Choice>&, const Setup& = {});
    Options(Window&, text title, Field, text captions, const Setup& = {});  // "wszyscy|tak|nie" stand for 0, 1, 2
    Node place() override { return group(Frame, arranged(Node::Kind::Column)); }
    Node across() { return group(Frame, arranged(Node::Kind::Row)); }
    Node across(Node more);  // with fields after the buttons
    std::deque<Radio> Buttons;
    struct Titled : Panel {  // its access letter leads to the button that is on
        Titled(Window& window, text title, std::deque<Radio>& buttons) : Panel(window, title), buttons(buttons) {}
        void use() override;
        std::deque<Radio>& buttons;
    } Frame;
private:
    Node arranged(Node::Kind);
};
