// The tabs under the list: what belongs to one document.
#pragma once
#include "dokument/warehouse/documentstate.hpp"
#include "platform/siblings/peldor/additionaltables.hpp"

namespace warehouse_list {

// Only the tab in front is read, and none while the tabs are hidden.
class Details : public Component {
    DokumentMagazynowy document;
    Decimal<4> c_netto_z_rab, c_brutto_z_rab;
    Text<50> TypAdresu;
public:
    Details(WINDOWMANAGER&, Browse& documents);
    Node place() override;
    void open() override;
    void close() override;

    void show(const DokumentMagazynowy&);  // read anew also when it is the same one
    void toggle();

    Browse Positions, Orders, Corrections, Delivery;
    AdditionalTables Tables;
private:
    std::vector<Column> positionColumns();
    std::vector<Column> deliveryColumns();
    void fillPosition();
    void applyDiscounts();
    void viewOrder();
    WINDOWMANAGER& manager;
    Sheet Pages;
    Tab PositionsPage, OrdersPage, CorrectionsPage, DeliveryPage;
    byte wanted = 1;
};

}
