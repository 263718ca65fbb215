// Codes of two columns that many tables have. What only one table knows stands beside its column.
#pragma once
#include "platform/values/numbers.hpp"

// TRYBREJESTRACJI of a document and of its positions; a warehouse document has that of its invoice. A final invoice is an ordinary one in
// a chain of advances. Orders have a numbering of their own.
struct Registration {
    enum Mode : byte { ordinary = 0, unregistered = 1, nonTurnover = 2, advance = 3, pattern = 4, deferred = 10 };
    // Over a document or a position, after its alias.
    static constexpr auto movesGoods = "TRYBREJESTRACJI in (Registration::ordinary, Registration::deferred)";
    static constexpr auto isRegistered = "TRYBREJESTRACJI in (Registration::ordinary, Registration::advance, Registration::deferred)";
};

// FLAGA_STANU: what an edit that is still open has done to the row. SEMAFOR says whose edit it is.
struct EditState {
    enum State : byte {
        atRest = 0,
        added = 1,
        changed = 2,
        attached = 10,  // a position whose document the open edit of an invoice has attached
        detached = 11,  // a warehouse document that such an edit has taken off
    };
};
