// Declared and not built yet. Who builds one deletes its line.
#include "kontrahent/buffer.hpp"
#include "platform/vestran/messages.hpp"

byte ODBIERZKODKRESKOWY(byte, text, BARCODE_INFO&, ref&, std::string&, byte) { notThereYet("Odczyt kodu kreskowego"); return 0; }
byte OKNOKODUKRESKOWEGO(std::string&, byte) { notThereYet("Kod kreskowy"); return 0; }
byte OKNOKODUEGZSERII(std::string&, byte, text) { notThereYet("Kod egzemplarza lub serii"); return 0; }

void KODY_EGZEMPLARZOWE_BRW(ref, byte, byte, int32) { notThereYet("Kody egzemplarzowe"); }
ref OKNOBUFORA(byte, ref, ref, byte) { notThereYet("Bufor kolektora"); return 0; }
ref CROSS_KARTONY_BRW(byte, ref, ref) { notThereYet("Kartony"); return 0; }
