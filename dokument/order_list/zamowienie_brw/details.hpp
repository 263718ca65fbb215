// The tabs under the list: what belongs to one order.
#pragma once
#include "dokument/frame/lists/detailtabs.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/zamowienie_v.hpp"

namespace order_list {

class Details final : public document_list::DetailTabs {
    ZamowienieV order;
    DokumentHandlowyV invoice;  // of the realization that is being read
    Text<5> RD;
    document_list::DeliveryRows delivery;
public:
    Details(WINDOWMANAGER&, Browse& orders);
    Node place() override;
    void open() override;
private:
    void follow() override;
    std::vector<Column> realizationColumns();
    void fillPosition(Row&);
    void fillRealization(Row&);
    void viewGoods();
    void viewInvoice();
    Browse Positions, Realizations, Deliveries;
    Tab PositionsPage, RealizationsPage, DeliveriesPage;
};

}
