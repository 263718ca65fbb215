// The status that the user gives an order, and its comment. Both reach the server after the approval.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

class Status : public Component {
public:
    Status(Window& window, Edit& edit, FormSlots& slots) : Component(window), edit(edit), slots(slots) {}
    Node place() override { return tab(Page, Automatic, form(row(Chosen, stretch())), Comment, row(Standard, History, stretch())); }
    void open() override;
    void prepare() override;
    void publish(SlotVariables&);
    void takeBack();
    bool changed() const { return letter != letterAtOpening || comment != commentAtOpening; }
    void ZapiszStatusZamowienia();
    Label Manual{owner, "", {.bold = true}};  // for the head of the window
private:
    void chosen();
    void addStandardComment();
    void showHistory();

    Edit& edit;
    FormSlots& slots;
    std::string offered;  // their letters
    Text<1> letter, letterAtOpening, accepted;
    Text<1000> comment, commentAtOpening;

    Tab Page{owner, "&3) Status zamówienia"};
    Label Automatic{owner, ""};
    DropList Chosen{owner, "Status", letter, "", {.accepted = {this, &Status::chosen}, .width = 44}};
    Memo Comment{owner, "Komentarz", comment, {.lines = 5}};
    Button Standard{owner, "Wstaw komentarz", {this, &Status::addStandardComment}, {.icon = "folder"}};
    Button History{owner, "Historia zmian statusu", {this, &Status::showHistory}, {.icon = "zegarek", .key = Key::Ctrl + Key::Shift + 'H'}};
};

void addStandardText(Text<1000>& remarks);  // one that the user picks

}
