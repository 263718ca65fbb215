// What was paid for the order beforehand: payments linked to it, and a new advance that the approval takes into the till.
#pragma once
#include "dokument/order_form/zamowienie_upd/edit.hpp"

namespace order_form {

class Advances : public Component {
public:
    Advances(Window& window, Edit& edit) : Component(window), edit(edit) {}
    Node place() override { return column(group(New, form(row(Amount, stretch())), Print), group("Płatności", row(Sum, List, stretch()))); }
    void open() override;
    void prepare() override;
    bool changed() const { return amount != 0; }
    bool offered();    // before the approval: the user may add the new advance, and wants to
    bool add() const;  // in its transaction; false = failed, with FILEERRORMSG
    void wasAdded();
private:
    void readSum();
    void link();
    byte amountTyped();
    void print() const;

    Edit& edit;
    Decimal<2> amount;
    Text<3> prints = POBIERZPARAMKONF("u", "WydrDokFinPoZam");
    Panel New{owner, "Rejestracja nowej zaliczki w kasie"};
    Entry Amount{owner, "Kwota", amount, {.accepted = {this, &Advances::amountTyped}, .picture = "@n14_`2", .width = 14}};
    Check Print{owner,  "Drukuj dokument kasowy po zapisie.",
                prints, "Tak",
                "Nie",  {.accepted = [this] { USTAWPARAMKONF("u", "WydrDokFinPoZam", prints); }}};
    Entry Sum{owner, "Suma płatności", ZAM.ZALICZKA, {.picture = money, .readOnly = true, .skipped = true, .width = 14}};
    Button List{owner, "Lista płatności", {this, &Advances::link}, {.icon = "rozlicz2", .key = Key::Ctrl + 'L'}};
};

}
