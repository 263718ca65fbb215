// The costs that raise the price of a purchase: their list, totals and buttons, for a tab of the document's form.
#pragma once
#include "platform/kadris/browse.hpp"

// Of the document in DOKH. Ins, F2, Del and Shift+F2 work while the list is in sight.
class CostComponents : public Component {
public:
    struct Form {
        std::function<bool()> viewOnly;
        std::function<bool()> hasPositions;  // or has just been given warehouse documents
        Handler changed;                     // a component was stored or deleted, and the base prices are recomputed
        bool ofCorrection = false;
    };
    CostComponents(WINDOWMANAGER&, Form);
    Node place() override;
    void prepare() override;
    void reload();

    Decimal<2> KOSZT_N, KOSZT_V, KOSZT_B;  // sums of net, VAT and gross
private:
    void add();
    void edit(byte request);
    void remove();
    void afterChange();
    void sum();
    Form document;
    int32 count = 0;
    std::string currency;
    ref summedFor;
    Browse Rows;
    Button Insert, Change, Delete, View;
    Label Net, Vat, Gross, Currency;
};
