// One run of the order's form: what it may do, what has happened, and the header's row on the server.
#pragma once
#include "dokument/order_form/order.hpp"
#include "platform/procedures/orders/calls.hpp"

namespace order_form {

class Edit {
public:
    FormMode mode = FormMode::view;  // a resumed order is `create` or `change`, as it was left
    bool writable = false;           // not a view, and the user has the right
    bool otherWarehouse = false;     // resumed in a warehouse that is not its own
    bool modified = false;           // positions or prices
    bool hasPositions = false;       // whatever the filters hide
    ref payer;
    ref contractor;  // he and the day as they were stored last
    date day;
    byte limitLifted = 0;           // 1 = the credit limit no longer applies to the order
    Decimal<2> net, vat, gross;     // in the order's currency
    std::function<void()> reloads;  // the list of positions

    bool adding() const { return mode == FormMode::create; }
    bool viewing() const { return mode == FormMode::view; }
    byte request() const { return viewing() ? viewRecord : byte(mode); }
    byte allowedRequest() const { return writable ? request() : viewRecord; }  // for the windows that it opens
    bool mayChangePositions() const { return writable && orderId() > 0; }
    bool mayAddPositions() const { return mayChangePositions() && !otherWarehouse; }

    static WU_ZmienNaglowekZamowienia typed();  // what the user may have changed in ZAM
    static std::vector<Value> header();
    // On the server too, once the order is there. What follows from another contractor or day is in ZAM then. False: the next call tries again.
    bool ZapiszZmianyNaglowka();
    void PrzeliczSumyZamowienia();
    void refresh();  // rows and totals
    void positionsChanged();
    // For a window that stores at once what a cancel takes back: the order is modified when the select answers otherwise after it.
    void watching(const std::string& select, const std::function<void()>& window);
    bool creditAllows(bool onlyRead = false);  // a refusal is told
private:
    std::vector<Value> written;
};

}
