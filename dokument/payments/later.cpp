// Declared and not built yet. Who builds one deletes its line.
#include "dokument/costs/costform.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/payments.hpp"
#include "dokument/retail.hpp"
#include "dokument/vat.hpp"
#include "platform/services/vestran/messages.hpp"

PaymentsEntered ZatwierdzParagonNew(ref, decimal, decimal&, decimal&, bool) { return notThereYet("Wpłaty"), PaymentsEntered::none; }
byte ZAPLATY_WIELO_WAL_BRW(ref, ref, decimal, decimal*, decimal*) { return notThereYet("Wpłaty w innych walutach"), 0; }
Settling TERMINALGENERUJROZLICZENIE(const DocumentPayment&) { return notThereYet("Rozliczenie dokumentu"), Settling::failed; }
void KojarzenieRozliczen(byte, decimal) { notThereYet("Zaliczki i płatności nierozliczone"); }
byte PODAJKURSWALUTYDLADOKMAG(std::string&, decimal&, date&, text, text) { return notThereYet("Kurs waluty"), 0; }

byte LISTADATVATDLAFAKTURY(byte, const TaxedDocument&, date&) { return notThereYet("Moment obowiązku podatkowego VAT"), 0; }
void KONTROLAVATUEZPZ(ref) { notThereYet("Weryfikacja kwot z faktury", "Czy przyjąć kwoty VAT wyliczone przez program?"); }
void ProporcjeZaliczki(byte, bool, ref) { notThereYet("Sposób opodatkowania zaliczki"); }
void ListaDokHandlKorektyZbiorczej(ref, byte) { notThereYet("Lista korygowanych dokumentów handlowych"); }

byte DOKUMENTYMAGDOKHANDL(byte) { return notThereYet("Powiązania dokumentów magazynowych"), 0; }
void INFO_PROGIRABATOWE_DOKHANDL() { notThereYet("Rabaty i progi rabatowe"); }
void Koszt_dok_han_upd(bool) { notThereYet("Składnik kosztu"); }

byte ZWROTOPAKOWAN(ref, ref, ref) { return notThereYet("Zwrot opakowań"), 0; }
