// The receipt that the retail desk holds in DOKH: its life on the server, from opening to suspension or cancellation.
//
// The desk is one window for receipt after receipt: `Receipt`, `Lines`, `Header`, `Terms`, `Bill` (what the printer has of it) and
// `Approval`. A suspended receipt is an open one that no program holds. Printer, drawer and terminal are simulated
// (common/devices/simulation.hpp) and write one roll, WYDRUK_FISKALNY.
#pragma once
#include "dokument/frame/headerparts.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace retail_desk {

// The procedures take a signed value as its size and this.
inline int32 signFor(decimal value) { return value < 0 ? 0 : 2; }

struct SuspendedReceipt {
    ref id;
    std::string number, contractor;
    Decimal<2> gross;
};

// Every failure has been told when a member answers false.
class Receipt {
public:
    explicit Receipt(text summing) : summing(summing) {}
    static ref id() { return DOKH.ID_DOKUMENTU_HANDLOWEGO; }
    static bool anonymous() { return DOKH.ID_KONTRAHENTA == GLO::ID_KONTR_SPRZEDAZY; }
    static ref invoiceType();
    static text usualForm();  // of payment, for the buyer in KON

    bool prime();   // DOKH for the anonymous buyer, not yet on the server
    bool create();  // stores it
    bool resume(ref suspended);
    bool suspend();
    bool cancel();
    static bool storeHeader();  // what a resumed receipt must find again, also after a crash
    bool storeFields() const;
    static void followIssueDay();  // the days of sale and payment move with it
    static void followCalendar();  // one that was left overnight is today's, unless its day was typed
    void takeType(ref type);       // with its numbering

    // The user's open receipts of this warehouse that no window has: suspended, or left by a program that was cut off.
    static std::vector<SuspendedReceipt> suspended();
    static void tidyUp();  // of those that such a program left, the empty ones go

    Numbering numbering;
    Texts10 fields;
    Decimal<2> currentPayment;  // only a slot sets it
private:
    std::string summing;
};

std::pair<decimal, decimal> totalsOf(ref receipt, text mode, bool* failed = nullptr);  // net and gross

}
