// The rows of the list: columns, colours, icons and sort orders.
#pragma once
#include "dokument/warehouse/documentstate.hpp"
#include "platform/kadris/browse.hpp"

namespace warehouse_list {

inline constexpr auto amountPicture = "@n-14_`2";

class DocumentList : public Browse {
public:
    DocumentList(WINDOWMANAGER&, Handler form);
    void showWarehouses(const std::vector<ref>&);
    std::string warehouseCondition() const;
    void readByIds(bool);  // while a condition names a few documents by their ids
    void showNewest();     // the row with the greatest value of the order, at whichever end it stands
private:
    std::vector<ref> warehouses;
};

// For a row handler: a document whose prices the user may not see is shown, and exported, as worth 0.
void hideForbiddenValues(DokumentMagazynowy&);

}
