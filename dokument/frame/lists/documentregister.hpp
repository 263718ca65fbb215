// What every register of documents or orders does with its highlighted and marked rows.
#pragma once
#include "dokument/frame/lists/detailtabs.hpp"
#include "platform/common/extensions/listoperations.hpp"
#include "platform/kadris/hooks.hpp"
#include "platform/services/documentrights.hpp"

class ListLabels;

namespace document_list {

// Takes the list's `before`, `after`, `changed`, `updated` and `clicked`: slots around insert, change and delete, the status
// line, the details. Has the keys F3, Ctrl+Alt+K, Ctrl+Shift+K and Ctrl+Shift+S. Reads the list's buffer by the names of
// columns; what a register lacks counts as 0.
class DocumentRegister final : public Component {
public:
    enum class Linked : byte { commercialDocument = 1, warehouseDocument = 2, order = 3 };  // as the host's assistant numbers them
    struct Subject {
        text table;       // of `registers`
        text listKey;     // "DOKMAG_BRW"
        text slotPrefix;  // "XGMLY"
        text noun;        // "Dokument magazynowy", the subject of a task
        Linked linked;
        text exportKey;
        CompanyRight columnsRight;
        DocumentFamily family;
    };
    DocumentRegister(WINDOWMANAGER&, Browse&, Marks&, DetailTabs&, Subject);
    void close() override;

    void takeEvent();  // first in the window's TakeEvent
    void refresh();
    Handler refreshing;  // the window's own share of that: tree and filters

    // Whether the list's `form` may go on: not while a list is opening, nor in one that only shows.
    bool takesRequests() const;
    ref requested;  // the document of the request in hand; an insert puts the new one here

    bool readHighlighted();          // into the buffer, as the database has it now; false = none, or gone and told
    void describeRows(bool marked);  // into PARAMETRYRPORTUG
    // The marked documents, or else the user's choice between the highlighted one, which `report` names, and the list.
    void print(const std::function<std::string()>& report, text listReport);
    void showMarked();  // after somebody else has marked

    // Items of the list's menu, which each list puts in its own order.
    void addContacts(POPUPCLASS&);
    void addTools(POPUPCLASS&, ListOperations&, ListLabels&);  // from the attachments to the switch of the details
    void addChangeLog(POPUPCLASS&);

    // Asks this of each marked document, or else of the highlighted one; a refusal is told. `on` is a command that asks it first,
    // `onHighlighted` one that never acts on the marked.
    bool may(Action);
    Command on(Action, Handler);
    Command onHighlighted(Action, Handler);

    // Built-in operations.
    ListOperations::BuiltIn flagging(text code, text caption, ListOperations::WithoutMarks = {});
    void editAdditionalFields();
    void changeFieldsOfMarked();

    Button Attachments, ODSWIEZB;
private:
    bool mayWithHighlighted(Action);
    byte beforeRequest(byte request);
    void afterRequest(byte request, byte response);
    void highlightMoved();
    void showStatus();
    void cellClicked(const Column&);
    void attachments();
    void contacts();
    void newTask();
    void linkedDocuments();
    void switchPosted();
    WINDOWMANAGER& manager;
    Browse& list;
    Marks& marks;
    DetailTabs& details;
    const Subject subject;
    Hooks slots;
    ref labelAskedOf;  // the status line tells this document's label in place of its state
};

namespace StateColour {
constexpr int32 unregistered = rgb(192, 192, 192), toPost = rgb(128, 128, 255), posted = rgb(0, 128, 128), blocked = rgb(128, 64, 0);
}
// For a row handler: red while the user holds the document, blue while another does, else `state`; the number as its label.
void colourDocument(Row&, const Record& document, int32 state);
void addAdditionalColumns(std::vector<Column>&, const Record& document);  // POLE 1 to POLE 10
void showNewest(Browse&);  // the row with the greatest value of the order, at whichever end it stands

}
