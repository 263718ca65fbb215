// The tree of the kinds and types of warehouse documents, which all lists of the program share.
#pragma once
#include "platform/kadris/lists.hpp"

namespace warehouse_list {

class KindTree : public Tree {
public:
    explicit KindTree(Window& window) : Tree(window, DOKMAG_DRZEWKO) { tip = "Rodzaje dokumentów"; }
    void load();  // only when the types have changed since

    // Of the highlighted node.
    bool atRoot() { return place() <= 1; }
    std::string condition();  // its own and those of the nodes above it
    bool namesIds();          // that condition lists a few documents by their ids
    bool showsPackaging();
    bool showsDeferred();
    std::string signature();  // of the type that a new document gets; empty = none
};

}
