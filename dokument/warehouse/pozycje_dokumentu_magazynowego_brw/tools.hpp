// What only a warehouse document does with its positions: prices, import and export. It also puts the list's popup together.
#pragma once
#include "dokument/frame/positioncommands.hpp"
#include "dokument/frame/positionreader.hpp"

namespace warehouse_form {

class PositionTools : public Component {
public:
    PositionTools(WINDOWMANAGER&, PositionList&, PositionCommands&);
    void prepare() override;
    void offerOperations();
    void buildMenu(PositionReader&, Handler showContacts, bool withIntrastat);
private:
    void changePrices();
    void setSalePrices();
    void importXml();
    void exportXml();
    void importDbase();
    PositionList& list;
    PositionCommands& commands;
};

}
