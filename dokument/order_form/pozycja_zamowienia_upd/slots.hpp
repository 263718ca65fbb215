// The extension slots of the position's form.
#pragma once
#include "dokument/frame/formslots.hpp"
#include "dokument/order_form/pozycja_zamowienia_upd/draft.hpp"
#include <deque>

namespace order_form {

class PositionSlots {
public:
    PositionSlots(Window&, Draft&, bool scanned);  // none runs for a position from a scanned code
    bool allow(text event);                        // the draft takes what they have changed
    void tell(text event, bool stored);
private:
    void publish(SlotVariables&);
    void lend(SlotVariables&, text name, text sqlType, Field);
    void takeBack();
    static std::array<decimal, 4> storedPrices();

    Draft& draft;
    const FormMode mode;
    bool onlyTold = false;
    std::deque<std::string> discarded;  // what a slot that is only told may write
    std::array<decimal, 4> pricesBefore{};
    FormSlots slots;
};

// What the slots of a scanned code learn too.
void publishOrderOfPosition(SlotVariables&, byte request);

}
