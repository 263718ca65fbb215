// Barcodes, instance codes and the data collector's buffer.
#pragma once
#include "platform/values/fields.hpp"

struct BARCODE_INFO;

namespace ScanContext {  // what is being edited: DOKMAG, DOKH, DOKMAG, ZAM, the user's clipboard
constexpr byte warehouseDocument = 1, commercialDocument = 2, stocktaking = 3, order = 4, clipboard = 5;
}
namespace ScanResult {
constexpr byte failed = 0, unknown = 1, position = 2, article = 3, ignored = 33;
}
constexpr std::uint32_t presetQuantity = 6;  // NTYPE on entry: NQUANTITY replaces the default quantity of a barcode
constexpr real quantityNotGiven = 0.0001;    // NQUANTITY afterwards: the code has none, and its unit is divisible

// Looks a code up for what is open on this thread. 0 failed, 1 no such article, 2 the article is in ART and its position
// `position` in POZDOKMAGV, REMAV, POZZ or SPD, with the quantity in that position's unit unless `keepQuantity` is 1;
// 3 it is in ART and has none. Leaves GLO::ID_JEDNOSTKI_KRES and N_ILOSC_KRES. `description` gets what the barcode carries;
// for the clipboard it brings its kind, "DM", "DH" or "ZAM".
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
