// Barcodes, instance codes and the data collector's buffer.
#pragma once
#include "platform/values/fields.hpp"

struct BARCODE_INFO;

// What is being edited: DOKMAG, DOKH, DOKMAG, ZAM, the user's clipboard.
enum class ScanContext : byte { warehouseDocument = 1, commercialDocument = 2, stocktaking = 3, order = 4, clipboard = 5 };
enum class ScanResult : byte { failed = 0, unknown = 1, position = 2, article = 3, ignored = 33 };
constexpr std::uint32_t presetQuantity = 6;  // NTYPE on entry: NQUANTITY replaces the default quantity of a barcode
constexpr real quantityNotGiven = 0.0001;    // NQUANTITY afterwards: the code has none, and its unit is divisible

// Looks a code up for what is open on this thread. 0 failed, 1 no such article, 2 the article is in ART and its position
// `position` in POZDOKMAGV, REMAV, POZZ or SPD, with the quantity in that position's unit unless `keepQuantity` is 1;
// 3 it is in ART and has none. Leaves GLO::ID_JEDNOSTKI_KRES and N_ILOSC_KRES. `description` gets what the barcode carries;
// for the clipboard it brings its kind, "DM", "DH" or "ZAM".
ScanResult ODBIERZKODKRESKOWY(ScanContext, text code, BARCODE_INFO& info, ref& position, std::string& description, byte keepQuantity = 0);
// Ask for a code; `startEmpty` 0 offers the one given. 1 = confirmed, else `code` is emptied.
byte OKNOKODUKRESKOWEGO(std::string& code, byte startEmpty);
// Kind "Indeks katalogowy", "Indeks handlowy", "Kod egzemplarzowy" or "Nr serii".
byte OKNOKODUEGZSERII(std::string& code, byte startEmpty, text kind);

enum class CodesOf : byte { warehousePosition = 1, orderPosition = 2, commercialPosition = 3, customsPosition = 6, productionPosition = 7 };
// Instance codes of a position; `difference` more or fewer are expected.
void KODY_EGZEMPLARZOWE_BRW(ref position, CodesOf, byte mode, int32 difference = 0);

enum class GoodsFor : byte { commercial = 0, stocktaking = 1, warehouse = 2, order = 3, production = 6 };
// Both put goods on the document, and answer above 0 when they did.
ref OKNOBUFORA(GoodsFor, ref document, ref employee, byte verify = 0);
ref CROSS_KARTONY_BRW(GoodsFor, ref warehouse, ref document);
