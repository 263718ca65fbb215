// Declared and not built yet. Who builds one deletes its line.
#include "dokument/orders.hpp"
#include "platform/services/vestran/messages.hpp"

void GENZAM() { notThereYet("Generator zamówień"); }
void Wybierz_typ_dokumentu_magazynowego_brw(byte, byte, text) { notThereYet("Realizacja na dokument magazynowy"); }
void Wybierz_typ_dokumentu_handlowego_brw(byte, byte, text) { notThereYet("Realizacja na dokument handlowy"); }
void WYBOR_POZ_ZAM_DO_REALIZACJI(byte) { notThereYet("Pozycje zamówienia do realizacji"); }
ref Zamowienie_Select(byte, byte, byte, ref)
{
    notThereYet("Wybór zamówienia do realizacji");
    return 0;
}
byte RealizacjaZamowieniaONumerze() { return notThereYet("Realizacja zamówienia o podanym numerze"), 0; }
