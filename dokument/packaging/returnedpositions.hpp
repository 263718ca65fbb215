// The packaging taken back on the open RO in DOKMAG: its list, commands and the quantity of the highlighted row.
#pragma once
#include "dokument/warehouse.hpp"
#include "platform/kadris/browse.hpp"

class ReturnedPositions : public Component {
public:
    ReturnedPositions(WINDOWMANAGER&, const FormMode& formMode);
    Node place() override;
    void prepare() override;
    void sum();  // into DOKMAG

    bool changed = false;
    Browse Rows;
    SortBox Sort;
private:
    void add();
    bool edit(byte request);
    void step(int by);
    byte quantityTyped();
    bool storeQuantity();
    void fill(Row&);
    void takeHighlighted();
    void follow();
    const FormMode& mode;
    Decimal<4> rowQuantity, ILOSC_ZM;
    Decimal<2> rowValue;
    Button Insert, Change, Delete;
    Entry Quantity;
    Button Up, Down;
};
