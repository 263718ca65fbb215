// What the list does to its highlighted or marked orders without their form.
#pragma once
#include "dokument/frame/lists/documentregister.hpp"

namespace order_list {

class Commands final : public Component {
public:
    Commands(Window&, Browse&, Marks&, document_list::DocumentRegister&);
    std::vector<ListOperations::BuiltIn> operations(Handler changeAtPresentPrices);

    ref duplicate();  // answers the copy of the highlighted order, which is open for the user; 0 = nothing to open
    void leaveBuffer();
    bool deleteMarked();
private:
    struct Ending;
    std::vector<ListOperations::BuiltIn> realizations();
    std::vector<ListOperations::BuiltIn> ofStates();
    std::vector<ListOperations::BuiltIn> exchanges();
    void reserve();
    void withdrawReservations();
    void changeStatus();
    void end(const Ending&);
    void reopen(const Ending&);
    void copyToWarehouse();
    void viewAdditionalFields();
    void orderProduction();
    bool anyMarked();
    bool mayHandleMarked();
    bool mayExport();
    bool noneMarkedWhere(text condition, text refusal);
    Browse& list;
    Marks& marks;
    document_list::DocumentRegister& shared;
};

}
