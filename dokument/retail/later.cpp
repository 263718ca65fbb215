// Declared and not built yet. Who builds one deletes its line.
#include "dokument/retail.hpp"
#include "platform/services/vestran/messages.hpp"

byte SprzedazWiazana(byte, date, byte, ref, ref, ref)
{
    notThereYet("Sprzedaż wiązana i opakowania");
    return 0;
}
void Wybierz_DokMag_brw(text, ref, ref) { notThereYet("Wybór dokumentu do rozliczenia opakowań"); }
byte FAKTURUJRO(int32)
{
    notThereYet("Fakturowanie dokumentów RO");
    return 0;
}
