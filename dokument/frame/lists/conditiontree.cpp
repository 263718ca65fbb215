#include "dokument/frame/lists/conditiontree.hpp"
#include "platform/services/messages.hpp"
#include "platform/tables/record.hpp"

namespace document_list {

ConditionTree::ConditionTree(WINDOWMANAGER& window, Queue<TreeNode>& nodes, byte& loaded, int32 topLevel)
    : Tree(window, nodes), planted(nodes), loaded(loaded), topLevel(topLevel)
{
    window.remember("nr_poz_drzewka", keptPlace);
}

void ConditionTree::open()
{
    load();
    selectPlace(keptPlace);
}

void ConditionTree::prepare()
{
    Tree::prepare();
    keptPlace = place();
}

void ConditionTree::load()
{
    if (loaded) return;
    planted.clear();
    loaded = plant();
    if (!loaded)
        MSG_OSTRZEZENIE("Wystąpił błąd podczas inicjacji drzewa filtrów!|Korzystanie z drzewa filtrów bedzie niemożliwe.|Błąd:"
                        + FILEERRORMSG());
}

TreeNode& ConditionTree::add(int32 level, text name, text condition, text signature)
{
    TreeNode& added = planted.emplace_back();
    added.NAZWA = name;
    added.IKONA = 1;
    added.POZIOM = level;
    added.NUMER = int32(planted.size());
    added.WARUNEK = condition;
    added.SYGNATURA = signature;
    return added;
}

std::string ConditionTree::condition()
{
    std::string all;
    for (int at = place() - 1, below = INT32_MAX; at >= 0 && below > topLevel; --at) {
        const TreeNode& one = planted[std::size_t(at)];
        if (std::abs(one.POZIOM) >= below) continue;
        below = std::abs(one.POZIOM);
        all = one.WARUNEK + (all.empty() ? "" : " AND " + all);
    }
    return all;
}

std::string ConditionTree::signature() { return node() ? CLIP(node()->SYGNATURA) : ""; }
int32 ConditionTree::level() { return node() ? std::abs(node()->POZIOM) : 0; }
bool ConditionTree::named(text part) { return node() && contains(folded(node()->NAZWA), folded(part)); }

}
