// Positions taken from orders.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "dokument/frame/positionlist.hpp"
#include "dokument/orders.hpp"

namespace warehouse_form {

class OrderRealization : public Component {
public:
    OrderRealization(Window& window, PositionList& list, FormSlots& slots) : Component(window), list(list), slots(slots) {}
    Node place() override { return REALIZACJAZAM; }
    void realize(const OrderToRealize& listed = {});  // without one the user picks
    Button REALIZACJAZAM{owner, "Realizacja zamówień", {this, &OrderRealization::asked}, {.key = Key::Ctrl + 'R'}};
private:
    void asked();
    ref realizeIntoTransfer(const OrderToRealize& listed);
    ref realizeForContractor(const OrderToRealize& listed);
    PositionList& list;
    FormSlots& slots;
};

}
