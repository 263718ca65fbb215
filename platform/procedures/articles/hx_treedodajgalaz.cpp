// Adds the last branch under the one with that code, or at the top.
#include "platform/procedures/articles/categorytree.hpp"
#include <algorithm>

namespace {

struct Addition : Group {
    COLUMN(ref,      company);
    COLUMN(ref,      warehouse);
    COLUMN(Text<50>, name);
    COLUMN(Text<30>, code);
    COLUMN(int32,    level);
};

Rows addBranch(Server& db, const Addition& a)
{
    articles::CategoryTree tree(db, a.warehouse);
    auto parent = std::ranges::find(tree.branches, CLIP(a.code), &articles::CategoryTree::Branch::code);
    if (a.level > 0 && parent == tree.branches.end()) throw Refusal("Nie ma takiej kategorii wielopoziomowej!");
    tree.add(a.level > 0 ? parent->id : ref(), a.name);
    tree.store();
    return {};
}
const Procedure registered{"HX_TreeDodajGalaz", addBranch};

}
