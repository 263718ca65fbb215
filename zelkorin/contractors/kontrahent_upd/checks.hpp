// What must hold before the contractor in KON is stored. Each check that stops leads back to its field.
#pragma once
#include "zelkorin/contractors/kontrahent_upd/identity.hpp"
#include "zelkorin/contractors/kontrahent_upd/trade.hpp"

namespace contractor_form {

struct Checks {
    byte ofFields(bool nameIsNew) const;
    byte ofName() const;
    byte ofShop() const;

    WINDOWMANAGER& window;
    Names& names;
    TaxNumbers& tax;
    Communication& communication;
    Codes& codes;
    Credit& credit;
    DocumentDefaults& defaults;
private:
    byte ofEmail() const;
    byte ofRoles() const;
    byte ofNip() const;
    byte ofPesel() const;
    byte ofAccount() const;
};

}
