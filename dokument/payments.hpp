// Paying a commercial document: at its approval, on the card terminal, and with payments that came before it.
#pragma once
#include "platform/values/fields.hpp"

enum class PaymentsEntered : byte { none = 0, confirmed = 1, leftUnconfirmed = 2 };

// The payments of the document in DOKH, which are rows of ZAPLATA_WIELO_WAL and stay however the window is left. May change the
// form, payer and term in DOKH, for the caller to store. An advance invoice may be confirmed with less than is due.
PaymentsEntered ZatwierdzParagonNew(ref document, decimal due, decimal& paid, decimal& change, bool advanceInvoice = false);
// The payments of a document, or of a settlement when that is given. 1 = confirmed with at least one; otherwise none is left.
byte ZAPLATY_WIELO_WAL_BRW(ref document, ref settlement, decimal due, decimal* change = nullptr, decimal* paid = nullptr);

struct DocumentPayment {
    ref document;
    decimal amount = 0;    // in the document's currency
    std::string currency;  // empty = the base currency
    decimal advances = 0;  // ZALICZKA
    ref cashRegister, account;
    bool refund = false;
    bool byTerminal = false;
};
enum class Settling : byte { done = 0, cardRefused = 1, failed = 2 };  // a failure has been told, a refusal has not
// Has an approved document's payment authorised on the card terminal, when asked to and there is one, and books it.
Settling TERMINALGENERUJROZLICZENIE(const DocumentPayment&);

// Links unsettled payments to the document in DOKH, up to `toSettle`, and leaves their sum in DOKH.ZALICZKA. Request 6 views.
void KojarzenieRozliczen(byte request, decimal toSettle);

// Currency, rate and its day, which change only with the answer 1. A "1" in `locked` fixes that one of the three.
byte PODAJKURSWALUTYDLADOKMAG(std::string& currency, decimal& rate, date& day, text prompt = "", text locked = "");
