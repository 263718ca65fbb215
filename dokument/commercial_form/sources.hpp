// Where positions come from when nobody enters them: orders, warehouse documents, receipts and the chain of advances.
#pragma once
#include "dokument/commercial_form/currency.hpp"

namespace commercial_form {

class Sources : public Component {
public:
    Sources(Window& window, Edit& edit, FormSlots& slots, PositionList& list, Currency& currency, Discount& discount, Payment& payment)
        : Component(window), edit(edit), slots(slots), list(list), currency(currency), discount(discount), payment(payment)
    {}
    Node place() override { return row(Orders, Documents); }
    void prepare() override;
    void offerContractors();  // open orders and documents without an invoice
    void realizeOrders();
    void attachMarked();
    void repeatReceipts();
private:
    bool takesOrders() const;
    bool takesDocuments() const;
    void addRealized(RealizedOrder&);
    void chooseDocuments();
    void documentsAttached();
    Edit& edit;
    FormSlots& slots;
    PositionList& list;
    Currency& currency;
    Discount& discount;
    Payment& payment;
    Button Orders{owner, "Realizacja zamówień", {this, &Sources::realizeOrders}, {.key = Key::Ctrl + 'R'}};
    Button Documents{owner, "Dokumenty magazynowe", {this, &Sources::chooseDocuments}, {.key = Key::Ctrl + 'M'}};
};

// Advance invoices and the final one. Only the first of a chain has positions of its own, and only until a second follows.
class Advances : public Component {
public:
    Advances(Window& window, const Edit& edit, PositionList& list, const Totals& totals)
        : Component(window), edit(edit), list(list), totals(totals)
    {}
    Node place() override { return Proportions; }
    void open() override;
    void prepare() override;

    static void continueChain(ref first);  // a new header takes over from its first invoice
    void headerCreated();
    bool positionsFixed() const;
    bool allowsChangeOfRow(bool byDoubleClick) const;  // the one in POZDOKMAGV; or the user is told
    bool approvable() const { return !broken; }
    bool ratesValid() const;
    void afterApproval();
private:
    bool hasSeveralRates() const;
    void UstawProporcjeZaliczki();
    void copyPositions();
    const Edit& edit;
    PositionList& list;
    const Totals& totals;
    bool goodsIssued = false, broken = false;
    Button Proportions{
        owner, "% VAT", {this, &Advances::UstawProporcjeZaliczki}, {.tip = "Proporcje opodatkowania zaliczki w stawkach VAT"}};
};

}
