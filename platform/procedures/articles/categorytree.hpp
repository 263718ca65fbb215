// The tree of categories of one warehouse, changed in memory and numbered anew when it is stored.
#pragma once
#include "platform/procedures/common/rows.hpp"

namespace articles {

// What KOD_TREE is like for a branch and all below it.
std::string codesFrom(text code, int level);

class CategoryTree {
public:
    struct Branch {
        ref id;
        int level;
        std::string code, name;
    };

    CategoryTree(Server&, ref warehouse);
    static CategoryTree of(Server&, ref branch);  // refuses one that does not exist

    std::size_t placeOf(ref branch) const;       // refuses one that is not in this tree
    std::size_t endOf(std::size_t place) const;  // just after all that is below it
    // Behind the last branch under `parent`, or of the top when that is 0.
    ref add(ref parent, text name);
    ref addMissing(ref parent, text name);  // unless a branch of that name stands there
    // With all below it, to stand before `before` at that level.
    void move(std::size_t place, std::size_t before, int level);
    void remove(std::size_t from, std::size_t to);  // their articles lose the category
    void store();                                   // refuses a tree too deep or too wide for the codes

    std::vector<Branch> branches;  // in the order of a walk from the top, levels from 1
private:
    Server& db;
    ref warehouse;
};

}
