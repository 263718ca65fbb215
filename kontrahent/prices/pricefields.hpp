// What the windows of prices have in common.
#pragma once
#include "platform/kadris/window.hpp"

namespace pricing {

constexpr auto percentPicture = "@n-7_`2";

std::string columnsQuery();  // the company's price columns: name, id

// A net and a gross price that follow each other by the VAT code.
class NetAndGross : public Component {
public:
    NetAndGross(Window&, Decimal<4>& net, Decimal<4>& gross, Handler changed = {});
    void setNet(decimal);
    std::string vatCode;
    Entry Net, Gross;
private:
    void takeGross();
    Decimal<4>&net, &gross;
    Handler changed;
};

// The base currency, which is stored as an empty symbol, and all others.
void offerCurrencies(DropList&);

}
