// Declared and not built yet. Who builds one deletes its line.
#include "dokument/orders.hpp"
#include "platform/services/vestran/messages.hpp"

void ZAMOWIENIE_BRW() { notThereYet("Lista zamówień"); }
void WYBOR_POZ_ZAM_DO_REALIZACJI(byte) { notThereYet("Pozycje zamówienia do realizacji"); }
ref Zamowienie_Select(byte, byte, byte, ref)
{
    notThereYet("Wybór zamówienia do realizacji");
    return 0;
}
void PrzenoszenieRezerwacji(ref, ref) { notThereYet("Przenoszenie rezerwacji"); }
void PrognozaMarzyZamowienia(ref, ref, text) { notThereYet("Specyfikacja marży zamówienia"); }
std::string Zamowienie_wybierz(byte, ref, ref)
{
    notThereYet("Wybór zamówienia");
    return {};
}
byte RealizacjaZamowieniaONumerze() { return notThereYet("Realizacja zamówienia o podanym numerze"), 0; }
