// Declared and not built yet. Who builds one deletes its line.
#include "dokument/costs/costform.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/retail.hpp"
#include "dokument/vat.hpp"
#include "platform/services/vestran/messages.hpp"

byte LISTADATVATDLAFAKTURY(byte, const TaxedDocument&, date&) { return notThereYet("Moment obowiązku podatkowego VAT"), 0; }
void KONTROLAVATUEZPZ(ref) { notThereYet("Weryfikacja kwot z faktury", "Czy przyjąć kwoty VAT wyliczone przez program?"); }
void ProporcjeZaliczki(byte, bool, ref) { notThereYet("Sposób opodatkowania zaliczki"); }
void ListaDokHandlKorektyZbiorczej(ref, byte) { notThereYet("Lista korygowanych dokumentów handlowych"); }

byte DOKUMENTYMAGDOKHANDL(byte) { return notThereYet("Powiązania dokumentów magazynowych"), 0; }
void INFO_PROGIRABATOWE_DOKHANDL() { notThereYet("Rabaty i progi rabatowe"); }
void Koszt_dok_han_upd(bool) { notThereYet("Składnik kosztu"); }

byte ZWROTOPAKOWAN(ref, ref, ref) { return notThereYet("Zwrot opakowań"), 0; }
