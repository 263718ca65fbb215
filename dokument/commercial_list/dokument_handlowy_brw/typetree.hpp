// The tree of the types of commercial documents, which all lists of the program share.
#pragma once
#include "dokument/frame/lists/conditiontree.hpp"
#include "dokument/warehouse.hpp"

struct TypDokumentuHandlowego;

namespace commercial_list {

class TypeTree final : public document_list::ConditionTree {
public:
    explicit TypeTree(WINDOWMANAGER& window) : ConditionTree(window, DOKHANDL_DRZEWKO, DOKHANDL_DRZEWKO_LOADED) { tip = "Typy dokumentów"; }

    // Of the highlighted node.
    std::string filter(bool withKeys);  // its condition; without keys where another condition of the list has a better one
    NewDocument newDocument();
private:
    bool plant() override;
    void openGroup(const TypDokumentuHandlowego& first);
    void addType(const TypDokumentuHandlowego&);
};

}
