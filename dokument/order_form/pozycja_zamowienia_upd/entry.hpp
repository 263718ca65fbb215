// The ways to a position of the order in ZAM: from the article list, a code or a row of the list, to its form or past it.
#pragma once
#include "dokument/frame/readerparts.hpp"

namespace order_form {

struct PositionRequest {
    enum class By {
        row,          // `position` is changed or deleted
        articleList,  // the user picks one article, or marks many
        scanner,      // `code`; an empty one is asked for
        quickCode,    // `chosen`
        step          // `position` gets `step` units more
    };
    byte request;  // insert for all but `row`
    By by;
    ref position;
    std::string code;
    ReaderMode reader = ReaderMode::adds;
    int step = 0;
    Chosen chosen;
};

struct PositionOutcome {
    bool done = false;    // the order has changed
    bool single = false;  // by one article from the list, so that the next may follow
    ref position;         // stored or found
};

// `scanSlots` are the codes of those that learn of a scanned code.
PositionOutcome pozycja_zamowienia_upd(const PositionRequest&, std::vector<std::string> scanSlots, byte& limitLifted);

}
