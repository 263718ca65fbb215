// The rows of the list: columns, colours, icons and sort orders.
#pragma once
#include "dokument/frame/lists/documentregister.hpp"
#include "dokument/warehouse/documentstate.hpp"

namespace warehouse_list {

class DocumentList : public Browse {
public:
    DocumentList(WINDOWMANAGER&, Handler form);
    void showWarehouses(const std::vector<ref>&);
    std::string warehouseCondition() const;
    void readByIds(bool);  // while a condition names a few documents by their ids
private:
    std::vector<ref> warehouses;
};

}
