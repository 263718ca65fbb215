// The VAT of a commercial document: its tax points, the check against the supplier's amounts, the shares of an advance.
#pragma once
#include "platform/values/fields.hpp"

struct TaxedDocument {
    ref id;
    date issued, arrived, received;  // DATA_WYSTAWIENIA, DATA_WPLYWU, DATA_OTRZYMANIA
    std::string currency;            // empty = the base currency
    std::string kind;                // "s" sale, "z" purchase
    std::string signature;           // of its type
};
// The tax point of each warehouse document; request 6 views. `day` comes as the day of the sale, or empty, and with the answer 1
// becomes the latest VAT date.
byte LISTADATVATDLAFAKTURY(byte request, const TaxedDocument&, date& day);

// The user compares the VAT of the purchase in DOKH with the supplier's document; response 1 = it agrees. The totals are left in
// DOKH either way. GLOBALREQUEST 6 only views. The first works on the register, the others on the VAT table and that of the EU.
void KONTROLAVATZPZ_2014(ref commercialDocument);
void KONTROLAVATZPZ(ref commercialDocument);
void KONTROLAVATUEZPZ(ref commercialDocument);

// How an approved advance invoice is shared among its VAT rates; request 6 views. `prepare` first rewrites its VAT table.
void ProporcjeZaliczki(byte request, bool prepare, ref document);
// The form of the row in INTPZ.
void UPDATEINTER_DOKH_VAT_PROPORCJE_ZALICZKI();
