// The tree beside the list of orders: registers, sides, states and priorities.
#pragma once
#include "dokument/frame/lists/conditiontree.hpp"

namespace order_list {

class RegisterTree final : public document_list::ConditionTree {
public:
    explicit RegisterTree(WINDOWMANAGER&);

    // The node's condition for the list. `withKeys` adds the terms that lead to its keys, which pays unless the rows are few anyway.
    std::string filter(bool withKeys);
    bool inBuffer();
    byte side();  // of a new order
    void selectRegister(bool buffer);
private:
    bool plant() override;
    void addStates(byte side);
};

}
