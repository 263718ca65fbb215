// The long calls of the collector's buffer. Each moves the open lines of a transmission that the user has marked, or all when none is.
// What cannot move stays behind, and the call ends with "Transmisja zrealizowana częściowo:" and the names.
#pragma once
#include "platform/engine/server.hpp"

struct HX_BuforNaDokument : Group {
    static constexpr auto procedure = "HX_BuforNaDokument";
    COLUMN(ref,   company);
    COLUMN(ref,   warehouse);
    COLUMN(ref,   contractor);
    COLUMN(ref,   buffer);
    COLUMN(ref,   document);
    COLUMN(int32, family);  // 1 warehouse, 4 commercial
    COLUMN(date,  day);
    COLUMN(ref,   user);
    COLUMN(bool,  deleteSettled);
    COLUMN(bool,  ownPrices, "optional");
    COLUMN(bool,  defaultUnit, "optional");
    COLUMN(bool,  skipBlocked, "optional");
    COLUMN(bool,  returned, "optional");  // packaging that comes back on a document which could issue it, too
};

struct HX_BuforNaRemanent : Group {
    static constexpr auto procedure = "HX_BuforNaRemanent";
    COLUMN(ref,     company);
    COLUMN(ref,     warehouse);
    COLUMN(ref,     buffer);
    COLUMN(ref,     document);
    COLUMN(Text<5>, signature);
    COLUMN(date,    day);
    COLUMN(ref,     user);
    COLUMN(bool,    deleteSettled);
};
