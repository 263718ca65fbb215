// The additional operations of a list window.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/kadris/hooks.hpp"
#include "platform/services/command.hpp"

// The button Operacje (Ctrl+O), the operations' own keys and popup items, the slots before and after each, and the editor of
// the list's slots (Ctrl+Shift+F12). A code that is not built in runs the company's own operation.
//   ListOperations Operations{*this, Rows, Marked, "DOKMAG_BRW", "XGML"};     in Init: Operations.offer({{code, caption, needs(right, &W::run)}})
class ListOperations : public Component {
public:
    struct WithoutMarks {
        text warning;       // empty = the operation needs no marks
        bool ends = false;  // the slot after it does not run then
    };
    struct BuiltIn {
        text code, caption;  // without a caption it is offered only where the company defines the code
        Command command;     // 5 = ends here, without the slot after it and the clearing of marks
        WithoutMarks withoutMarks = {};
        bool slotAfter = true;
    };

    ListOperations(WINDOWMANAGER&, Browse&, Marks&, text listKey, text slotPrefix);
    Node place() override { return Choose; }
    void open() override;

    void offer(std::vector<BuiltIn>);
    void addTo(POPUPCLASS&);  // takes the popup's `other`
    void run(text code);

    Handler applies;                                   // 5 = not now: no operation and no slot runs
    std::function<bool(ActsOn)> rowTakesAny;           // false = none runs while that row is highlighted
    Callback<text> permits;                            // the same for the operation of this code
    Field parent;                                      // for a list of positions: its document, the second id of operations and slots
    std::function<bool(text code, ref row)> runsSlot;  // a form runs the slots itself, to show them its variables
    Handler finished;                                  // an operation has come to its regular end
    Button Choose;                                     // hidden or disabled before opening: no operation runs, by any way
    bool withoutButton = false;                        // keys and popup items work although the button is grey
private:
    bool available() const { return withoutButton ? Choose.visible() : Choose.usable(); }
    const BuiltIn* builtInOf(text code) const;
    bool mayRun(text code);
    void dropGone(const std::vector<ref>& shownBefore);
    bool runBetweenSlots(text code);
    bool runOwn(text code, ref record);
    bool perform(const BuiltIn&);
    bool runSlot(text code, text phase, ref record);
    ref parentId() const { return parent ? ref(parent.asNumber()) : ref(); }
    Browse& list;
    Marks& marks;
    std::string listKey;
    Hooks slots;
    std::vector<BuiltIn> builtIn;
};
