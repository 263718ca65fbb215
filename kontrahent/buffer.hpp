// Barcodes, instance codes and the data collector's buffer.
#pragma once
#include "platform/values/fields.hpp"

struct BARCODE_INFO;

// Looks a code up for the document open on this thread (context 1 = DOKMAG). 0 failed, 1 no such article, 2 the article
// is in ART and has the position `position`, 3 it is in ART and has none. `description` gets what the barcode carries.
byte ODBIERZKODKRESKOWY(byte context, text code, BARCODE_INFO& info, ref& position, std::string& description, byte keepQuantity = 0);
// Ask for a code; `startEmpty` 0 offers the one given. 1 = confirmed, else `code` is emptied.
byte OKNOKODUKRESKOWEGO(std::string& code, byte startEmpty);
// Kind "Indeks katalogowy", "Indeks handlowy", "Kod egzemplarzowy" or "Nr serii".
byte OKNOKODUEGZSERII(std::string& code, byte startEmpty, text kind);

// Instance codes of a position (kind 1 = of a warehouse document); `difference` more or fewer are expected.
void KODY_EGZEMPLARZOWE_BRW(ref position, byte kind, byte mode, int32 difference = 0);
// Both put goods on a commercial document (kind 0), stock-taking (1), warehouse document (2) or order (3), and answer
// above 0 when they did.
ref OKNOBUFORA(byte kind, ref document, ref employee, byte verify = 0);
ref CROSS_KARTONY_BRW(byte kind, ref warehouse, ref document);
