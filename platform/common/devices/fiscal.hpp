// The fiscal printer, its cash drawer and the card terminal. All are simulated (simulation.hpp), and a company has none until
// they are chosen. `window` is the owner of their messages; 0 may always be passed. A failure has been told to the user.
//
// Whatever books money that may come by card, or go back to one, runs in `bookWithCard`: a sale, a correction, a deposit, a payment under
// Rozrachunki. Approval, settlement and slip are one transaction. It is tried first, so that the terminal is asked for exactly what it
// books, and only for what can be booked; while it asks, the document is still open. A charge whose transaction fails is refunded; one that
// a killed program left is named at its user's next login, then used or refunded, never taken again. The forms of documents use
// `approveAndSettle` (dokument/payments.hpp), which also offers another form when a card is refused.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>

byte ISDEFAULTFPRN();  // 1 = there is a printer
byte ISINVOICEFPRN();  // 1 = it prints invoices too
void XFPRNSETHWND(int32 window);
void OPENDRAWER();

// --- Approved commercial documents. 0 = not printed. The slip is also shown as a text file.
int32 XPRINTFISCALBILL(int32 window, ref document);
// Asks first, as a fiscalised invoice can no longer be changed. At the retail desk it neither asks nor shows.
int32 XPRINTFISCALINVOICE(int32 window, ref document, bool atDesk = false);
void FPRNFROMDOCH(int32 = 0);                             // the marked receipts
int32 XPRINTFISCALPAYBACK(int32 window, decimal amount);  // cash paid out

// --- The open receipt in DOKH
// What the caller does to end a sale. The payments come first, then the terminal, then approval and slip together or neither.
// A refusal or failure leaves the receipt open and unnumbered, and the card is refunded.
struct SaleSteps {
    std::function<bool()> takePayments;  // false = the cashier went back
    std::function<void()> approve;       // and settle, as in a CardBooking
};
enum class BillEnd : int32 { printerFailed = 0, finished = 1, notPaid = 2 };  // the last leaves an open bill open
BillEnd PRINTFISCALBILL(int32 window, const SaleSteps&);

// One line of a bill that is printed position by position.
struct BILL_ITEM {
    static constexpr std::size_t nameLength = 47, unitLength = 15;
    static constexpr real exempt = -1, notTaxed = -2;  // NVAT
    // A line that takes goods off the bill has `takenOff` added, one that takes packaging off `packagingTakenOff`.
    enum Mode : int32 { plain = 0, discount = 2, markup = 4, packagingIssued = 10, packagingReturned = 11 };
    static constexpr int32 takenOff = 5, packagingTakenOff = 2;

    std::string CNAME, CUNIT;
    real NVAT = 0;
    real NPRICE = 0, NXPRICE = 0;  // gross, before and after discounts
    real NQUANTITY = 0;
    real NBRUTTO = 0, NXBRUTTO = 0;
    real NPAYOUT = 0;  // value of packaging
    real NDISCOUNT = 0;
    int32 NMODE = plain;
    int32 NFLOAT = 0;  // 1 = the unit is divisible
};
int32 XPOS_PRINTITEM(int32 window, const BILL_ITEM&, int32 first);  // first 1 opens the bill; 0 = failed
BillEnd XPOS_ENDBILL(int32 window, const SaleSteps&);
int32 XPOS_CANCELBILL(int32 window);  // 1 = no bill of the receipt is open any more

// --- The terminal
int32 ISDEFAULTEFT();                                                                 // 1 = there is one
int32 AUTHORIZATIONEFT(int32 window, decimal amount, ref document, text kind = "h");  // negative = refund; 1 = authorised

// What a card pays: a commercial document ("h"), or the deposit of a warehouse document ("m"); or a free payment ("f") that goes back.
struct PaidDocument {
    ref id;
    text kind = "h";
};
// Whatever books money that may come by card is done so, whichever window does it. The work is tried first, and undone if it books
// anything on a card. Only then does the terminal ask, while everything is as open as before; the work is done for good when it
// books exactly what the card was charged with. A charge that a cut-off program has left is used, or refunded.
struct CardBooking {
    PaidDocument paid;
    bool byTerminal = true;             // false = the money is ours, as for a purchase
    std::function<void()> book;         // approves and settles: asks nothing, throws a Refusal, and may run several times
    std::function<void()> print = {};   // once all is paid, and also together with it or not at all
    std::function<void()> undone = {};  // after a failure, before the card is refunded
};
enum class Settling : byte { done = 0, cardRefused = 1, failed = 2 };  // a failure has been told, a refusal has not
Settling bookWithCard(const CardBooking&);
// Takes back what was charged for something that did not come about. False = failed.
bool voidCardCharge(const PaidDocument&);
// The same, and its bill is broken off: for a receipt that goes on away from the retail desk, or not at all.
bool withdrawFromDevices(ref document);
