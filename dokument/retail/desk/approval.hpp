// One attempt to finish the receipt: checks, payments, printer, terminal, and what follows an approved document.
#pragma once
#include "dokument/payments.hpp"
#include "dokument/retail/desk/header.hpp"

namespace retail_desk {

class Approval {
public:
    enum class Outcome { stays, finished, billFailed };
    struct Parts {
        WINDOWMANAGER& window;
        Receipt& receipt;
        FormSlots& slots;
        Header& header;
        Terms& terms;
        Lines& lines;
        Bill& bill;
        const Options& options;
    };
    explicit Approval(const Parts& parts) : desk(parts) {}

    void begin()  // of each receipt
    {
        linkedOffered = false;
        acceptsThreshold.reset();
        thresholdGiven = false;
        handedBack = 0;
    }
    Outcome run(bool asInvoice);

    bool invoice = false;
    Decimal<2> change;  // of the last sale
private:
    Outcome attempt();
    bool linkedArticlesAdded();
    bool numberIsFree() const;
    bool headerPasses();
    bool reverseChargePasses();
    bool detailsPass();
    void offerThreshold();
    void takeThresholdBack();

    bool paymentsTaken();
    void approveOnServer() const;
    static DocumentPayment payment();
    Outcome printOnDesk();
    Outcome approveWithoutPrinter(bool invoiceToPrinter);
    void followUp(bool invoiceToPrinter);
    bool approveIssuesOnly();

    Parts desk;
    bool linkedOffered = false;
    std::optional<bool> acceptsThreshold;
    bool thresholdGiven = false;  // the positions have it while it counts
    decimal changeDue = 0;
    decimal handedBack = 0;  // of the cash that was entered, which stays when the approval fails
};

}
