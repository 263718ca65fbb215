// The small dictionaries. With GLOBALREQUEST 4 each is a picker: it starts on the row that its buffer holds, and after
// GLOBALRESPONSE 1 the chosen row stands in that buffer. Without a request it is the editor of its table.
#pragma once
#include "platform/values/numbers.hpp"
#include "platform/values/texts.hpp"
#include <functional>

// MAG. Takes GLO::KONTEKST: "MM" offers the targets of a transfer, "KOPIAZAM" the warehouses synchronised with the present one;
// with "MAGIK", "FILTRDOKHANDL" and "GENZAM" several warehouses may be marked, for a caller with a MarkSet.
void MAGAZYN_BRW(ref company);
// Picks one of the company's. One that is not at work is refused, with `consequence` as the second line.
bool pickWorkingWarehouse(text consequence = "");
void TYP_DOKUMENTU_MAGAZYNOWEGO_BRW(text condition = "");  // TYPDMAG; SQL over alias A. Takes GLO::KONTEKST "Rozchody"
void TYP_DOKUMENTU_HANDLOWEGO_BRW(text condition = "");    // TYPDH
void OSOBA_POWIAZANA_BRW(ref contractor, text function = "Odbiorca", int32 document = 4);  // OSOP; 0 = anybody's, -1 = nobody's
void FORMA_DOSTAWY_BRW(ref company);                                                       // FORD
void FORMA_PLATNOSCI_BRW(byte restricted = 0);  // FORP; 1 = only cash, card and the form of the contractor in KON
// What was typed over the present form of payment. A beginning that fits one form is that form, anything else opens `pick`, which leaves its
// own in FORP. `taken` runs for another form than the present one, whose agreed days stay. False = none was chosen.
bool takeTypedPaymentForm(text typed, text present, const std::function<bool()>& pick, const std::function<void()>& taken);
void PRACOWNIK_BRW();  // PRA
// ETYD; of "1" warehouse documents, "2" orders, "3" commercial documents, "7" articles, "8" contractors.
void ETYKIETA_DOKUMENTU_BRW(text kind);
void TYP_KONTRAHENTA_BRW(ref company);            // KLA
void TABELA_ODSETEK_BRW();                        // TABODS
void KRAJ_BRW();                                  // KRA
void WOJEWODZTWO_BRW();                           // WOJ
int32 WALUTY_BRW();                               // WAL; answers the number of its rate table, 0 = none
void RACHUNKI_FIRMY_BRW();                        // RACHFIR
void RACHUNKI_KONTRAHENTA_BRW(byte request = 0);  // RACHKON, of the contractor in KON

void HISTORIASTATUSOWZAMOWIEN_BRW(ref order);  // only shows

// Sets the contractor's login and password for the web shop; only a salted hash is kept.
void HASLO_INTER_0001_002_BRW(ref contractor);

// The article's units. After response 1 the chosen one stands in JED and the answer is the quantity in it; otherwise `quantity`.
decimal WYBIERZJEDNOSTKEARTYKULU(ref article, ref storageUnit, decimal storageQuantity, decimal quantity, decimal factor, text unit);
