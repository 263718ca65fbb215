// Declared and not built yet. Who builds one deletes its line.
#include "dokument/orders.hpp"
#include "platform/vestran/messages.hpp"

void ZAMOWIENIE_BRW() { notThereYet("Lista zamówień"); }
ref REALIZACJAZAMOWIEN(ref, date, byte, ref, byte, byte) { notThereYet("Realizacja zamówień"); return 0; }
void WYBOR_POZ_ZAM_DO_REALIZACJI(byte) { notThereYet("Pozycje zamówienia do realizacji"); }
void SCHOWEKPOZYCJI(text, ref, text) { notThereYet("Schowek pozycji"); }
