// The stored sale prices of ART, which change while the form is open and which others may change too.
#pragma once
#include "platform/values/fields.hpp"
#include <map>
#include <vector>

namespace article_form {

class PriceRows {
public:
    using NetPrices = std::map<ref, Decimal<4>>;  // by column
    static NetPrices stored();
    void note() { left = stored(); }         // as the form has left them
    std::vector<ref> movedByOthers() const;  // the columns, since
private:
    NetPrices left;
};

}
