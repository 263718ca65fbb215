// What is due for documents, and the financial documents that pay it.
//
// A tie (INTER_FIN_ROZRACH) says how much of a financial document pays a settlement; one that goes the other way, as change does, is
// negative. What is left is always counted anew from the ties, and is negative after an overpayment.
//
// A document is one debt with its corrections, and with the deposits for packaging that it sells. Each has its own settlement, but what
// one takes off pays the others (debts.cpp): so
// POZOSTALO says everywhere what is really owed, and after a correction only what was overpaid is left to be given back.
//
// Money outlives its document: it pays the rest of the debt or becomes a free payment. Until something is built on it, a payment can be
// taken back (commercial/puttingright.cpp). What came before its document is prepayments.hpp.
//
// A financial document pays one document, but for the cash of a payer whose receipts of a day are collected: that one is always worth
// the sum of its ties (collected.cpp). Printed, it takes no more.
#pragma once
#include "platform/engine/server.hpp"
#include "platform/tables/forma_platnosci.hpp"
#include "platform/tables/inter_fin_rozrach.hpp"

namespace settlements {
inline constexpr text ofInvoice = "h", ofWarehouseDocument = "m", ofPayment = "f";  // TYP_DOK
using enum InterFinRozrach::Tie;
using Means = FormaPlatnosci::Means;

struct Sum {
    decimal base = 0, currency = 0;
};
struct Debt {
    text kind;
    ref document, company, warehouse, payer;
    std::string number;
    date day, due;
    std::string paymentForm;
    Sum amount;  // positive is owed to us
    std::string currency;
    ref cost;  // of the document, with a payer of its own
    bool receivableAtZero = true;
};
struct Cashier {
    ref till, user, employee;  // no till: the company's first
    ref account;
    date day;               // none: that of the settlement
    bool hasCard = true;    // false = nobody is there to pay by card, and what would be paid so stays open
    bool settles = true;    // false = a deposit only falls due
    bool sells = false;     // true = at the retail desk, where the right to sell is enough to take the cash
    bool collects = false;  // true = cash joins what the payer has paid this cashier for other receipts of the day
};
struct Payment {
    Means means = Means::cash;
    std::string form;
};

// An invoice for the Union names its currency even when that is the base one, in which money has no symbol.
std::string symbolOfMoney(Server&, text currency);
Means meansOf(Server&, ref company, text paymentForm);
bool goesByCard(Server&, ref company, text paymentForm);
bool areAutomatic(Server&, ref company);  // else no document is paid when it is approved, but for an advance
// The bank or agent that pays for the customer by card, credit or instalments; 0 = none is set for this form.
ref agentOf(Server&, ref company, text paymentForm);
// Who pays what the card of a document does not: in the place of its agent the buyer's own payer. One who gives credit stays.
ref payerBesideCard(Server&, ref company, text paymentForm, ref buyer, ref payer);

ref find(Server&, text kind, ref document);
ref store(Server&, const Debt&);                   // opens or updates the settlement, and answers it
void countPaid(Server&, ref settlement);           // and what is left of its whole debt
ref restOfDebt(Server&, ref settlement);           // the latest other settlement of the same debt, if any
std::string wholeDebtOf(Server&, ref settlement);  // all settlements of the debt, to stand after "in"
// These three are in the settlement's currency.
decimal leftToPay(Server&, ref settlement);
decimal paidDirectly(Server&, ref settlement);                                       // not by linked payments
void pay(Server&, ref settlement, decimal amount, const Payment&, const Cashier&);   // KP, KW, IW or IY, for no more than is left
void book(Server&, ref settlement, decimal amount, const Payment&, const Cashier&);  // the same beyond that, for the others of its debt
struct Way {
    std::string form;
    decimal came;
};
std::vector<Way> waysOfMoney(Server&, ref settlement, int direction);  // 1: the forms that it came to us by, for the whole deal
// How much of the whole debt is owed by that day in the direction of this part of it: of a correction, what has to go back, without what an
// earlier one promises for later.
decimal owedOf(Server&, ref settlement, date by);
// For the whole deal. Packaging may come back on a document of its own: then for all that the payer was lent, on deposits and invoices.
decimal paidByCard(Server&, ref settlement, text paymentForm);
// A terminal gives a card no more than that.
void refuseBeyondCard(Server&, ref settlement, decimal amount, text paymentForm);
// All that was overpaid of the debt, of which this correction or deposit is a part: by the forms that it was paid by, the given one
// first, and what came otherwise by that one. A card gets no more than it has paid, so such a rest stays open.
void giveBack(Server&, ref settlement, const Payment&, const Cashier&);
// Of the whole debt, in its own direction: negative when more was given back than had come.
decimal paidTowards(Server&, ref settlement);
// What a currency is worth that pays the settlement on this day: its document's own rate in that of the document, until the company has a later
// one. 0 = none is known.
decimal rateOn(Server&, ref settlement, text currency, date);
// The document for money that goes back; it still needs its tie.
ref addReturn(Server&, ref settlement, decimal amount, decimal rate, const Payment&, const Cashier&);
// What was paid beyond the amount due. `rate` is that of the day, for a settlement in a currency.
void returnOverpaid(Server&, ref settlement, decimal amount, decimal rate, const Payment&, const Cashier&);
// Of a settlement in a currency: at the rate of the day, also in other money. Refuses more than is left.
void payInCurrencyAsListed(Server&, ref settlement, const std::string& where, decimal rate, const Cashier&);
// The rows of ZAPLATA_WIELO_WAL that `where` names. Those of a form that pays later stay open, unless all have come.
void payAsListed(Server&, ref settlement, const std::string& where, bool allHaveCome, const Cashier&);
// The tie for an amount in the settlement's currency; `invoice` tells a linked payment from one made for the document.
void tie(Server&, ref payment, ref settlement, decimal amount, ref invoice = 0);

struct Money {
    ref company, warehouse, contractor;
    date day;
    bool incoming = true;
    Sum amount;
    std::string currency, description;
    decimal rate = 0;  // 0 = as the two amounts have it
};
ref addFinancialDocument(Server&, const Money&, const Payment&, const Cashier&);

enum Collected { alone = 0, collecting = 1, closed = 2 };  // ZBIORCZY
bool collectsReceipts(Server&, ref company, ref payer);
bool isCollected(Server&, ref payment);
// What such documents hold for the settlement gets documents of its own, before it goes another way than the rest.
void separate(Server&, ref settlement);
// After ties of a payment have gone: without any it goes too, and a collected one is worth the others.
void dropOrLower(Server&, ref payment);

// What the card terminal is to take for what a transaction books on a document, or to give back when it is negative.
class CardMoney {
public:
    CardMoney(Server&, text kind, ref document);  // before anything is booked
    decimal change() const;
private:
    Server& db;
    std::string counted;  // the payments that the change may touch
    decimal before;
};

void remove(Server&, ref settlement);  // with the payments made for it alone
void remove(Server&, text kind, ref document);

// The deposit of an approved RO; with 0 days and a form that settles at once it changes hands now.
void settlePackaging(Server&, ref document, text paymentForm, int days, const Cashier&);
// Packaging that an approved invoice sells is no longer lent: the deposits of its RO lapse, and what was paid of them pays the invoice.
// They are due again when the invoice goes.
decimal paidDeposits(Server&, ref invoice);  // negative when more was paid out
void lapseDeposits(Server&, ref invoice);
void restoreDeposits(Server&, ref invoice);
}
