// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/buffer.hpp"
#include "platform/services/vestran/messages.hpp"

void KODY_EGZEMPLARZOWE_BRW(ref, byte, byte, int32) { notThereYet("Kody egzemplarzowe"); }
ref OKNOBUFORA(byte, ref, ref, byte)
{
    notThereYet("Bufor kolektora");
    return 0;
}
ref CROSS_KARTONY_BRW(byte, ref, ref)
{
    notThereYet("Kartony");
    return 0;
}
