// The popup of the positions, and the commands that change their prices together.
#pragma once
#include "dokument/commercial_form/parties.hpp"
#include "dokument/frame/positioncommands.hpp"
#include "dokument/frame/positionreader.hpp"

namespace commercial_form {

class PositionTools : public Component {
public:
    PositionTools(Window&, const Edit&, PositionList&, PositionCommands&);
    void buildMenu(PositionReader&, Parties&, Discount&);
private:
    void changePrices();
    void setListPrices();
    void changeIntrastat();
    const Edit& edit;
    PositionList& list;
    PositionCommands& commands;
};

}
