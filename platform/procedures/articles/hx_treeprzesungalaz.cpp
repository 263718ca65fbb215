// Moves a branch with all below it: past a neighbour, into the neighbour above or a target, or out behind its parent.
#include "platform/procedures/articles/categorytree.hpp"

namespace {

using articles::CategoryTree;
constexpr int32 up = 1;

struct Move : Group {
    COLUMN(ref,   branch);
    COLUMN(ref,   user);
    COLUMN(int32, direction);
    COLUMN(bool,  changesLevel);
    COLUMN(ref,   target);
};

// The nearest one above at that level, unless a branch nearer to the top comes first.
std::optional<std::size_t> above(const CategoryTree& tree, std::size_t place, int level)
{
    while (place-- > 0)
        if (tree.branches[place].level <= level) return tree.branches[place].level == level ? std::optional(place) : std::nullopt;
    return {};
}

void moveInto(CategoryTree& tree, std::size_t place, std::size_t target)
{
    if (target >= place && target < tree.endOf(place)) throw Refusal("Nie można przenieść gałęzi do jej własnej podgałęzi!");
    tree.move(place, tree.endOf(target), tree.branches[target].level + 1);
}

// At the edge of its parent a branch stays where it is.
Rows moveBranch(Server& db, const Move& a)
{
    CategoryTree tree = CategoryTree::of(db, a.branch);
    const std::size_t place = tree.placeOf(a.branch), next = tree.endOf(place);
    const int level = tree.branches[place].level;
    const auto neighbour = above(tree, place, level), parent = above(tree, place, level - 1);
    if (a.target) moveInto(tree, place, tree.placeOf(a.target));
    else if (a.direction == up && neighbour) a.changesLevel ? moveInto(tree, place, *neighbour) : tree.move(place, *neighbour, level);
    else if (a.direction != up && a.changesLevel && parent) tree.move(place, tree.endOf(*parent), level - 1);
    else if (a.direction != up && !a.changesLevel && next < tree.branches.size() && tree.branches[next].level == level)
        tree.move(place, tree.endOf(next), level);
    tree.store();
    return {};
}
const Procedure registered{"HX_TreePrzesunGalaz", moveBranch};

}
