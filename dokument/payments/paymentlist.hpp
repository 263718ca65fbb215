// The payments entered for a document or a settlement, with their buttons and sums.
#pragma once
#include "platform/kadris/browse.hpp"

constexpr text takingPayment = "Trwa przyjmowanie zapłaty.";  // why a scan is refused

std::string whatIsPaid(ref document, ref settlement);  // number and contractor, and whether we pay; the document is in DOKH

class PaymentList : public Component {
public:
    // Those of the settlement when it is given: the user's own, as another may be entering his at the same time.
    PaymentList(WINDOWMANAGER&, ref document, ref settlement, decimal due, std::vector<Column>, SortOrder, bool startsAsCash = false);
    Node place() override { return column(Rows, row(Buttons.Insert, Buttons.Change, Buttons.Delete, stretch())); }
    void sum();
    bool removeAll();
    void moveTo(date);  // with the rates of that day
    static std::string aboutSmallChange();

    Decimal<2> DO_ZAPLATY, WPLATA_GOT, WPLATA_KART, WPLATA_PRZELEW, WPLATA_INNA, WPLATA_RAZEM, POZOSTALO, RESZTA;
    std::vector<std::string> forms;    // of each payment
    date day = TODAY();                // of the payments
    bool overpaidWithoutCash = false;  // the document was lowered after its payments were entered
    decimal handedBack = 0;            // change for the last payment in cash, which was stored without it
    Callback<byte> stored;             // request; the payment is in ZWW, and the sums have it
    // The agent of a form of payment pays for the buyer, also what comes later.
    std::function<bool()> agentPays = [] { return false; };
    Browse Rows;
    ListButtons Buttons;
private:
    const ref settlement;
    std::string condition;
};
