// What the list does to its highlighted or marked documents without their form: built-in operations, copies, the fiscal flag.
#pragma once
#include "dokument/frame/lists/documentregister.hpp"

namespace commercial_list {

class Commands final : public Component {
public:
    Commands(Window&, Browse&, Marks&, document_list::DocumentRegister&);
    std::vector<ListOperations::BuiltIn> operations();

    void duplicate();
    void markChain(ref original);  // and show only these
    bool addsForReceipts = false;  // the list is asked to add an invoice that repeats the marked receipts
private:
    bool duplicateAndOpen(text kind);
    void markHighlightedChain();
    void invoiceReceipts();
    void exportToTolvo();
    void exciseDeliveries();
    void switchFiscalFlag();
    Browse& list;
    Marks& marks;
    document_list::DocumentRegister& shared;
};

}
