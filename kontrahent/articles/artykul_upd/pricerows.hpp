// The stored sale prices of ART, which change while the form is open. A cancel takes back what the form did to them, and nothing of what
// others did meanwhile; so does the next login of its user when the program died (procedures/prices/unsaved.cpp).
#pragma once
#include "platform/values/fields.hpp"
#include <map>

namespace article_form {

class PriceRows {
public:
    void begin();
    bool change(text call);      // false = refused; FILEERRORMSG says why
    bool willChange();           // by a window that the form opens next
    bool changedIn(ref column);  // by that window; columns computed from others have followed
    bool restore();
    bool movedByOthers() const;  // since the form's last change
private:
    using NetPrices = std::map<ref, Decimal<4>>;  // by column
    static NetPrices stored();
    bool run(std::initializer_list<text> calls);
    NetPrices left;
};

}
