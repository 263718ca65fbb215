// What the collector's buffer and the cartons put their goods on, and how a transmission gets there.
#pragma once
#include "kontrahent/buffer.hpp"

namespace goods_buffer {

struct Target {
    using Kind = GoodsFor;
    enum class Side : byte { none = 0, in = 1, out = 2 };  // the way that its goods go
    static Target read(Kind, ref id, ref warehouse);
    bool isDocument() const { return kind == Kind::commercial || kind == Kind::warehouse; }

    Kind kind;
    ref id, warehouse, contractor;
    date day;
    bool gross = false;
    Text<5> signature;
    Side side = Side::none;
};

struct TransferOptions {
    byte deleteSettled = 0, ownPrices = 0, defaultUnit = 0, skipBlocked = 0;
};

struct Outcome {
    bool ran = false;      // false: the target takes nothing, or the start was refused and the user told
    std::string failure;   // of the last call, for the caller to tell
    bool partial = false;  // that only left some lines out
};
struct ProgressTexts {
    text title, action;
};
Outcome transfer(const Target&, ref buffer, const TransferOptions&, const ProgressTexts& ontoAnOrder);
// Lowers a warehouse document or an order to what the transmission confirms. False = it was not carried to its end.
bool verify(const Target&, ref buffer, const TransferOptions&);

}
