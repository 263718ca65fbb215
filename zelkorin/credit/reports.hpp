// The paid credit reports that were ordered for a contractor.
#pragma once
#include "platform/kadris/browse.hpp"

class CreditReports : public Component {
public:
    // `rated` and `firm` are those of the window's last rating.
    CreditReports(WINDOWMANAGER&, ref contractor, const bool& rated, const std::string& firm);
    Node place() override { return column(Orders, row(Order, Check, Fetch, Show, Save, stretch())); }
private:
    void order();
    void check();
    void fetchAndAsk();
    void askAndShow();
    bool load();
    void show();
    void save();
    void file();

    ref contractor;
    const bool& rated;
    const std::string& firm;
    std::string orderedBy;
    Browse Orders;
    Button Order, Check, Fetch, Show, Save;
};

ref CofaceZamowRaport(ref contractor, byte rated);  // the new order, 0 = none
