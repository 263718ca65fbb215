// A person at the program, without pixels: tests and the demonstration work real windows through it. Every call
// returns when all threads wait again, so the database and shared values may be read in between. A step that a person
// could not take (no such button, a grey one, a box in the way) throws, with what is on the screen.
//
// Controls are named by caption, with or without "&" and ":", or by tip; lists by any of their headers, and
// without a name it is the list with the focus, else the first in sight. A tab behind is brought forward to work
// its controls, but `rows` and `selected` refuse a list that is behind.
#pragma once
#include "platform/runtime/threads.hpp"
#include "platform/testing/company.hpp"

class Desk {
public:
    // A fresh sample company, logged in as its administrator in the main warehouse. `host` runs on thread 1; without
    // one that thread only notes the events it gets.
    explicit Desk(std::function<void()> host = {});
    explicit Desk(Company::Start, std::function<void()> host = {});
    ~Desk() noexcept(false);  // cuts off all windows; throws when a box was left unanswered
    void loginAs(ref user);
    void restart(std::function<void()> host);  // the program is cut off as it stands, no window closing, and starts again

    int open(std::function<void()> procedure);  // on a thread of its own, whose number it answers
    void run(std::function<void()> procedure);  // the same for one that must end without waiting
    void wait(int hundredths);                  // moves the clock
    void scan(text code);
    void post(Event, int thread);

    // --- In the window in front
    void press(text control);  // by mouse: button, check box, radio, tab
    void key(int code);
    void type(text field, text value);  // moves there, replaces its text and leaves it by Tab
    void fill(text field, text value);  // the same without leaving
    void keys(text characters);         // to what has the focus: a field, a list's locator or its editor
    void pick(text dropList, text choice);
    void choose(text cell, text list = "");  // highlights the first row with such a cell, else containing the text
    void click(text cell, text header);      // in that row and column
    void drop(text cell, text list);         // the highlighted row of the list with the focus onto that row
    void clickHeader(text header);
    void menu(text item, text list = "");  // of the popup that is open, else of the list's; no item only opens it
    void hostMenu(text entry);
    void closeBox();
    void send(screen::Input);   // any gesture
    void activate(text title);  // another window comes to the front

    // --- Boxes
    void answer(text expected, text button = "");  // a box that contains the text; without a button its standard one
    void answerWith(text value);                   // a file, colour or day number; empty cancels
    const screen::Question* box();                 // null = none
    std::string question();                        // text of the box, or the items of the menu a line each; empty = none

    // --- What is to be seen
    std::string title();                                                      // empty = no window
    std::string shown();                                                      // the title, then the list's rows
    std::string rows(text list = "", std::vector<std::string> headers = {});  // "a | b\n" for each row read; all columns or those named
    std::string rowsOnTab(text list, std::vector<std::string> headers = {});  // the same after a click on its tab
    std::string selected(text header);                                        // that cell of the highlighted row
    screen::Cell cell(text row, text header);
    std::string iconOf(text row, text header);  // header empty = the first column
    std::string field(text name);               // its text; "1" or "0" for a check box or radio
    std::string focus();                        // caption of what has the focus; "lista" for a list
    bool has(text control);                     // not hidden
    bool enabled(text control);
    bool inSight(const screen::ControlState&);
    bool reachable(const screen::ControlState&);  // perhaps on a tab behind
    void reveal(int control);                     // brings its tab forward
    const screen::ControlState& control(text name);
    const screen::WindowState& window();
    int windows();  // how many are open
    std::string status(int zone);
    std::vector<std::string> opened;  // files and addresses handed to the desktop
    std::string drawing() const;      // of the PDF that was opened last, without the moment when it was made
    std::vector<Event> hostEvents;
    std::string clipboard;

    // The screen as `name`.png in the folder that TORVAN_PICTURES names; nothing without it.
    void picture(text name);
    // What is wrong with the window in front: larger than the screen, an access letter twice. Empty = nothing.
    std::string flaws();

    Company company;
private:
    class Screen;
    std::unique_ptr<Screen> own;
};
