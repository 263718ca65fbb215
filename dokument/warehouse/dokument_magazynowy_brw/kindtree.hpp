// The tree of the kinds and types of warehouse documents, which all lists of the program share.
#pragma once
#include "dokument/frame/lists/conditiontree.hpp"

struct TypDokumentuMagazynowego;

namespace warehouse_list {

class KindTree final : public document_list::ConditionTree {
public:
    explicit KindTree(WINDOWMANAGER& window) : ConditionTree(window, DOKMAG_DRZEWKO, DOKMAG_DRZEWKO_LOADED) { tip = "Rodzaje dokumentów"; }

    // Of the highlighted node.
    bool namesIds();  // its condition lists a few documents by their ids
    bool showsPackaging();
    std::string newSignature();  // at the root the user's usual type
    bool offersAdding();         // false: nobody adds that type by hand, and the user was told what to do instead
private:
    bool plant() override;
    void openSection(const TypDokumentuMagazynowego& first);
    void addOtherRegisters();
};

}
