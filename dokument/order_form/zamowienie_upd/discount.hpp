// The header's discount, which is only what positions are given: the order's value follows from theirs.
#pragma once
#include "dokument/order_form/zamowienie_upd/edit.hpp"
#include <optional>

namespace order_form {

class Discount : public Component {
public:
    Discount(Window& window, Edit& edit) : Component(window), edit(edit) {}
    Node place() override { return row(Percent, Convert, Configure, stretch()); }
    void open() override { applied = ZAM.RABAT_NARZUT; }
    void prepare() override;
    // What the person wants who finds another discount on the order than the usual one of the customer in KON; nothing = there is no question.
    std::optional<Decimal<2>> agreedWithContractor() const;
    void takeContractors();  // the header has it already; positions have lost one that ended with the former contractor
    void ZmianaRabatuNaPozycjach();
private:
    void applyChosenWay();
    void convert();
    void configure();

    Edit& edit;
    Decimal<2> applied;
    Entry Percent{owner,
                  "Rabat/Narzut [-/+] dla pozycji",
                  ZAM.RABAT_NARZUT,
                  {.accepted = {this, &Discount::ZmianaRabatuNaPozycjach},
                   .picture = "@n-7_`2",
                   .tip = "Rabat / narzut dla domyślny dla pozycji zamówień.\nNa końcową wartość zamówienia wpływają\n"
                          "TYLKO rabaty / narzuty poszczególnych pozycji.",
                   .width = 8}};
    Button Convert{owner,
                   "Rabat",
                   {this, &Discount::convert},
                   {.icon = "rozlicz2",
                    .key = Key::Alt + 'R',
                    .skipped = true,
                    .tip = "Ustawia rabat /narzut dla wszystkich pozycji\nzamówienia  <Alt+R>"}};
    Button Configure{
        owner, "", {this, &Discount::configure}, {.icon = "ustawienia", .skipped = true, .tip = "Konfiguracja rabatu na pozycjach."}};
};

}
