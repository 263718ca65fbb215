// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/dictionaries.hpp"
#include "platform/services/vestran/messages.hpp"

void HISTORIA_ARTYKULU_BRW(ref) { notThereYet("Historia obrotów magazynowych"); }
void HISTORIAZAMOWIENASORT(byte) { notThereYet("Zamówienia dla asortymentu"); }
ref STANYWMAGAZYNACH()
{
    notThereYet("Stany w magazynach");
    return 0;
}
void DRANVIKO_SKL_CEL() { notThereYet("Stan w składzie celnym"); }
void POWIAZANEPOZYCJE(text, ref) { notThereYet("Powiązane pozycje"); }
