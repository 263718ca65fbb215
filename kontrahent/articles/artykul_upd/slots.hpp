// The company's slots at the opening, saving and cancelling of the form.
#pragma once
#include "kontrahent/articles/artykul_upd/editing.hpp"
#include "platform/kadris/hooks.hpp"

namespace article_form {

class Slots {
public:
    static constexpr text prefix = "XGAO";
    Slots(Editing&, Callback<text> kindWanted);
    bool allow(text event);  // O1, O2, Z1, A1: they may change the article. None runs while it is only viewed
    void tell(text event);   // Z2, A2
private:
    void publish(SlotVariables&);
    bool run(char action, text event, const Hooks::Variables& more = {});
    char ownAction() const { return editing.isNew() ? 'D' : 'P'; }
    Editing& editing;
    Callback<text> kindWanted;
    Hooks hooks;
    std::string kind;
    bool readsBack = true;
};

Field additionalField(std::size_t place);  // of ART, from 0

}
