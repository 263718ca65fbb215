// Barcodes, instance codes and the data collector's buffer.
#pragma once
#include "kontrahent/chosen.hpp"

// What is being edited: DOKMAG, DOKH, DOKMAG, ZAM, the user's clipboard.
enum class ScanContext : byte { warehouseDocument = 1, commercialDocument = 2, stocktaking = 3, order = 4, clipboard = 5 };
enum class ScanResult : byte { failed = 0, unknown = 1, position = 2, article = 3, ignored = 33 };

struct ScannedCode {
    ScanResult result = ScanResult::failed;
    ref position;              // that holds the article, when there is one
    bool atItsPrice = true;    // false = it costs something else than the label says
    Chosen chosen;             // of an ignored code only a quantity, which the next one may take, or the article that was refused
    decimal storageUnits = 0;  // that the chosen quantity stands for; 0 = nobody has told how much
};
// Looks a code up for what is open on this thread: failed, which was told; no such article; the article is in ART and its position in
// POZDOKMAGV, REMAV, POZZ or SPD; it is in ART and has none. Of the clipboard `kind` is "DM", "DH" or "ZAM". A quantity that was typed
// before replaces every one but that of a label of the scales.
ScannedCode ODBIERZKODKRESKOWY(ScanContext, text code, decimal typedQuantity = 0, text kind = "");
// Ask for a code; `startEmpty` 0 offers the one given. 1 = confirmed, else `code` is emptied.
byte OKNOKODUKRESKOWEGO(std::string& code, byte startEmpty);
// Kind "Indeks katalogowy", "Indeks handlowy", "Kod egzemplarzowy" or "Nr serii".
byte OKNOKODUEGZSERII(std::string& code, byte startEmpty, text kind);

enum class CodesOf : byte { warehousePosition = 1, orderPosition = 2, commercialPosition = 3, customsPosition = 6, productionPosition = 7 };
// Instance codes of a position; `difference` more or fewer are expected. Answers the one chosen, if any.
std::string KODY_EGZEMPLARZOWE_BRW(ref position, CodesOf, byte mode, int32 difference = 0);

enum class GoodsFor : byte { commercial = 0, stocktaking = 1, warehouse = 2, order = 3, production = 6 };
// Both put goods on the document, and answer above 0 when they did.
ref OKNOBUFORA(GoodsFor, ref document, ref employee, byte verify = 0);
ref CROSS_KARTONY_BRW(GoodsFor, ref warehouse, ref document);
