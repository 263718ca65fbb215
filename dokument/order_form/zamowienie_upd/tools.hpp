// What is done with the highlighted or marked positions beside entering them: the list's menu, its keys and operations.
#pragma once
#include "dokument/order_form/zamowienie_upd/positions.hpp"
#include "platform/common/extensions/listoperations.hpp"

namespace order_form {

class PositionTools : public Component {
public:
    PositionTools(WINDOWMANAGER&, Edit&, Positions&, Handler showContacts);
    Node place() override { return row(Describe, Operations, Tables); }
    void offerOperations();  // in Init
    void buildMenu();        // after the base's Open
    void prepare() override;
private:
    enum class Needs { row, contractor, reservations, changing, adding };
    struct Command {
        text caption;
        int key;
        text icon;
        Needs needs;
        Handler run;
    };
    std::vector<Command> describing();
    std::vector<Command> ofFields();
    std::vector<Command> exchanging();
    std::vector<Command> looking();
    std::vector<Command> summing();
    void addItems(const std::vector<Command>&);
    bool possible(Needs) const;
    ref position() const { return list.Rows.id(); }

    void describe();
    void editCodes();
    void editFields();
    void editMarkedFields();
    void openTables();
    void importPositions();
    void exportPositions();
    void showHistory(text right);
    void showStock();
    void showMargin();
    void changePrices();
    void manageReservations();
    void useClipboard(text mode);

    Edit& edit;
    Positions& list;
    Handler showContacts;
    std::vector<std::pair<std::string, Needs>> items;
    ListOperations Operations;
    Button Describe{owner, "Opis", {this, &PositionTools::describe}, {.icon = "opis_nrserii", .key = Key::Ctrl + Key::Shift + 'O'}};
    Button Tables{owner, command::additionalTables, {this, &PositionTools::openTables}};
};

}
