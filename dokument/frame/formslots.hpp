// The extension slots of a document's form.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/kadris/hooks.hpp"

// A code is the prefix, D while adding or P while changing, and the event; the one with A follows either. A view runs none.
//   FormSlots Slots{*this, {.prefix = "XGMO", …}};      if (!Slots.allow("Z1")) return;
class FormSlots {
public:
    struct Form {
        text prefix;
        int32 context, positionContext;
        const ref& document;
        const FormMode& mode;      // no longer `resume`
        Hooks::Variables publish;  // what every slot sees; `running` tells which one it is
        Handler takeBack;          // after a slot that did not refuse: what follows from the values that it may have changed
        Handler refresh;           // a slot has set $OdswiezListePozycji; without it the variable is not published
        bool withAny = true;       // false: no slots with A
    };
    FormSlots(Window&, Form);

    std::vector<std::string> codes(text event) const;
    const std::string& running() const { return current; }

    // --- Of the document. False = refused.
    bool allow(text event, const Hooks::Variables& more = {});  // the first refusal ends the run
    void tell(text event, const Hooks::Variables& more = {});   // nobody can refuse any more
    void tell(text event, ref secondId, const Hooks::Variables& more);
    void tellOutcome(text event, bool succeeded);  // with $CzyDodano and $CzyPoprawiono
    bool run(text code, const Hooks::Variables& more = {});
    bool runForDocument(text code, ref other, const Hooks::Variables& more = {})  // about another one, such as an order
    {
        return run(form.context, code, other, form.document, more);
    }

    // --- Around adding, changing or deleting a position: the request's own event, then that of any request
    bool allowPosition(byte request, ref position, const Hooks::Variables& more = {});
    void tellPosition(byte request, ref position, bool done);
    bool runForPosition(text code, ref id, ref secondId, const Hooks::Variables& more = {});
private:
    bool run(int32 context, text code, ref id, ref secondId, const Hooks::Variables& more);
    std::vector<std::string> positionCodes(byte request, char phase) const;
    Window& owner;
    Form form;
    std::string current;
};

Hooks::Variables slotFlag(text name, bool value);  // one more variable for a slot
