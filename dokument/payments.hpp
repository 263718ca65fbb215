// Paying a commercial document: at its approval, on the card terminal, and with payments that came before it.
#pragma once
#include "platform/common/devices/fiscal.hpp"
#include "platform/tables/rozrachunek.hpp"

enum class PaymentsEntered : byte { none = 0, confirmed = 1, leftUnconfirmed = 2 };

// The payments of the document in DOKH, which are rows of ZAPLATA_WIELO_WAL and stay however the window is left. May change the
// form, payer and term in DOKH, for the caller to store. An advance invoice may be confirmed with less than is due.
PaymentsEntered ZatwierdzParagonNew(ref document, decimal due, decimal& paid, decimal& change, bool advanceInvoice = false);
// The payments of a document, or of a settlement when that is given. 1 = confirmed with at least one; otherwise none is left.
// Of a settlement it also asks the day of the payment.
byte ZAPLATY_WIELO_WAL_BRW(ref document, ref settlement, decimal due, decimal* change = nullptr, decimal* paid = nullptr,
                           date* day = nullptr);

// Takes payments for what is still due, as often as the card is refused, and books them.
void payOpenSettlement(const Rozrachunek&);
// In the document's currency; negative = overpaid, on either side.
decimal leftToPay(ref document);
// A change books no money, so the cashier must learn that some is to be given back, or taken where all was paid.
void tellOfDifference(ref document, decimal leftBefore, bool paidAtOnce);
// Nor does another form of payment: tells what the document in DOKH was paid by, and that nothing was booked where it is now paid at once.
void tellWhatStands(bool paidAtOnce);
decimal overpaid(const Rozrachunek&);                   // in its currency; a free payment is one whole
bool returnOverpayment(const Rozrachunek&);             // asks how much and how
bool takeBackPayment(const Rozrachunek&, ref payment);  // and what the terminal took for it goes back to the card

struct DocumentPayment {
    ref document;
    decimal amount = 0;    // in the document's currency; the payments entered for it come before it
    std::string currency;  // empty = the base currency
    decimal advances = 0;  // ZALICZKA
    ref cashRegister, account;
    bool refund = false;
    bool atDesk = false;      // the retail one
    bool byTerminal = false;  // what is paid by card; false = our own card, or one that was charged elsewhere
};
enum class RefusedCard : byte { leavesUnpaid, offersOtherForm };
// Approves a document and books its payment, both or neither. A refused card leaves its part unpaid, or the user may choose another
// form for it. `approve` asks nothing, throws a Refusal and may itself book the payment that it is given, which is 0 after a refusal.
Settling approveAndSettle(const DocumentPayment&, const std::function<void(decimal payment)>& approve, RefusedCard);
// The same for a warehouse document, whose approval settles its deposit for packaging. False = not approved.
bool approveWithDeposit(ref document, const std::function<void()>& approve);
void settle(const DocumentPayment&);  // of an approved document, in the caller's transaction
// Has an approved document's payment authorised on the card terminal, when asked to and there is one, and books it.
Settling TERMINALGENERUJROZLICZENIE(const DocumentPayment&);

// Names to the user what his program charged to cards before it was cut off, and has not booked.
void remindOfUnbookedCharges();

// Tells what becomes of the money that was paid for a commercial document ("h") or a deposit ("m") when that is deleted; empty when
// there is none.
std::string moneyThatStays(ref document, text kind = "h");
// The same for advances on orders A that meet the condition; begins with a new line.
std::string advancesThatStay(const std::string& orders);

// Links unsettled payments to the document in DOKH, up to `toSettle`, and leaves their sum in DOKH.ZALICZKA. Request 6 views.
void KojarzenieRozliczen(byte request, decimal toSettle);

// Currency, rate and its day, which change only with the answer 1. A "1" in `locked` fixes that one of the three.
byte PODAJKURSWALUTYDLADOKMAG(std::string& currency, decimal& rate, date& day, text prompt = "", text locked = "");
