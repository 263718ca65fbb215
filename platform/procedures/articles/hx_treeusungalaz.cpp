// Deletes a branch with those below it, or the whole tree of a warehouse. Their articles lose the category.
#include "platform/procedures/articles/categorytree.hpp"

namespace {

using articles::CategoryTree;

struct OneBranch : Group {
    COLUMN(ref, branch);
    COLUMN(ref, user);
};
struct BranchOfWarehouse : Group {
    COLUMN(ref, warehouse);
    COLUMN(ref, branch);
    COLUMN(ref, user);
};
struct WholeTree : Group {
    COLUMN(ref, warehouse);
    COLUMN(ref, user);
};

Rows removeFrom(CategoryTree tree, ref branch)
{
    const std::size_t place = tree.placeOf(branch);
    tree.remove(place, tree.endOf(place));
    return {};
}

Rows removeBranch(Server& db, const OneBranch& a) { return removeFrom(CategoryTree::of(db, a.branch), a.branch); }
Rows removeOfWarehouse(Server& db, const BranchOfWarehouse& a) { return removeFrom({db, a.warehouse}, a.branch); }

Rows removeAll(Server& db, const WholeTree& a)
{
    CategoryTree tree(db, a.warehouse);
    tree.remove(0, tree.branches.size());
    return {};
}

const Procedure registered[]{
    {"HX_TreeUsunGalaz", removeBranch}, {"HX_TreeUsun", removeOfWarehouse}, {"HX_TreeUsunGalazWszystkie", removeAll}};

}
