// The tabs under the list: what belongs to one document.
#pragma once
#include "dokument/frame/lists/detailtabs.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace commercial_list {

ref settlementOf(ref document);  // 0 = it has none

class Details final : public document_list::DetailTabs {
    DokumentHandlowy document;
    ref settlement;
    Decimal<4> C_NETTO_Z_RAB, C_BRUTTO_Z_RAB, W_NETTO, W_BRUTTO;
    Text<2> korekta_zbiorcza_flaga;
public:
    Details(WINDOWMANAGER&, Browse& documents);
    Node place() override;
    void open() override;

    Browse Goods, Positions, Orders, Corrections, Payments;
private:
    void follow() override;
    std::vector<Column> positionColumns();
    std::vector<Column> correctionColumns();
    void fillPosition(Row&);
    void valuePosition();
    void viewGoods();
    Tab GoodsPage, PositionsPage, OrdersPage, CorrectionsPage, PaymentsPage;
};

}
