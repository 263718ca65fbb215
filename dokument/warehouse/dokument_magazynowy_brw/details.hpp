// The tabs under the list: what belongs to one document.
#pragma once
#include "dokument/frame/lists/detailtabs.hpp"
#include "dokument/warehouse/documentstate.hpp"

namespace warehouse_list {

class Details final : public document_list::DetailTabs {
    DokumentMagazynowy document;
    Decimal<4> c_netto_z_rab, c_brutto_z_rab;
    document_list::DeliveryRows delivery;
public:
    Details(WINDOWMANAGER&, Browse& documents);
    Node place() override;
    void open() override;

    Browse Positions, Orders, Corrections, Delivery;
private:
    void follow() override { document = DOKMAG; }
    void fillPosition(Row&);
    void applyDiscounts();
    Tab PositionsPage, OrdersPage, CorrectionsPage, DeliveryPage;
};

}
