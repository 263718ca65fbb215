#include "kontrahent/articles/categorypane.hpp"
#include "kontrahent/articles/articlelist.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/procedures/articles/categorytree.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"

namespace {

constexpr auto notBlocked = "A.ZABLOKOWANY=0";

std::string codesBelow(const TreeNode& node) { return articles::codesFrom(node.KOD, std::abs(node.POZIOM)); }

void storeState(int state, const std::string& branches)
{
    runOrWarn(sqlText("insert or replace into INTER_UZYTKOWNIK_KAT_TREE (ID_UZYTKOWNIKA, ID_KATEGORII_TREE, ROZWIN_ZWIN)"
                      " select {}, ID_KATEGORII_TREE, {} from KATEGORIA_ARTYKULU_TREE where ",
                      GLO::ID_UZYTKOWNIKA, state)
              + branches);
    ART_DRZEWKO_LOADED = 0;
}

}

CategoryPane::CategoryPane(WINDOWMANAGER& window, Browse& articles, Use use)
    : Component(window), Kinds(window, {.changed = [this] { selecting ? apply() : selectAll(); }}), FlatPage(window, "&1) Kategorie"),
      TreePage(window, "&2) Kategorie wielopoziomowe"), Flat(window, flat, [this] { apply(); }),
      Branches(window, branches, [this] { apply(); }), articles(articles), selecting(use == Use::selection),
      picking(!selecting && window.Request == selectRecord)
{
    Kinds.bringForward(windowNumber(articleListKey, "kategoria") == 1 ? 1 : 2);
    Flat.tip = "Kategorie asortymentu";
    Branches.tip = "Drzewo kategorii";
    Branches.iconNames = {"folder", "1", "2", "3", "4", "5", "6", "7", "8", "9", "10"};
    Branches.toggled = [this] { keepToggled(); };
    onlyNode = !selecting && windowNumber(articleListKey, "kattree_podkategorie") == 1;
    POPUPCLASS& menu = Branches.Popup;
    menu.add("Tylko z tej kategorii", [this] { setDepth(true); }).name = "k1";
    menu.add("Ze wszystkich podkategorii", [this] { setDepth(false); }).name = "k2";
    menu.separator();
    menu.add("Zwiń wszystko", [this] { unfold(collapsedBranch); }).hidden = selecting;
    menu.add("Rozwiń wszystko", [this] { unfold(expandedBranch); }).hidden = selecting;
    menu.opening = [this] {
        Branches.Popup.check("k1", onlyNode);
        Branches.Popup.check("k2", !onlyNode);
    };
}

void CategoryPane::close()
{
    keepChoice();
    if (!selecting) ZAPISZPARAMETROKNA(articleListKey, "kattree_podkategorie", onlyNode);
}

// The id says nothing without its tab, and another list may have been used meanwhile.
void CategoryPane::keepChoice()
{
    GLO::ID_KATEGORII = applied;
    ZAPISZPARAMETROKNA(articleListKey, "kategoria", Kinds.front());
}

void CategoryPane::load(ref shown)
{
    ref wanted = warehouse == shown ? applied : picking ? ref() : GLO::ID_KATEGORII;
    warehouse = shown;
    LADUJKOLEJKEDRZEWKA(warehouse, 0);
    Flat.shows(flat = ART_DRZEWKO);
    Branches.shows(branches = ART_DRZEWKOTREE);
    // A tree without a root would leave no way to see all articles.
    if (branches.empty() || branches[0].POZIOM != 0) branches.insert(branches.begin(), flat[0]);
    if (selecting) setBlockedApart();
    Queue<TreeNode>& nodes = flatInFront() ? flat : branches;
    const TreeNode* found = nodes.find(&TreeNode::ID, wanted);
    front().selectPlace(found ? int(found - nodes.data()) + 1 : 1);
    apply();
    if (selecting && front().place() == 1) articles.setFilter(wanted && !found ? "" : notBlocked, "category");
}

void CategoryPane::setBlockedApart()
{
    for (TreeNode& node : flat) node.WARUNEK = (node.WARUNEK.blank() ? "" : node.WARUNEK + " and ") + notBlocked;
    TreeNode& blocked = flat.emplace_back();
    blocked.NAZWA = "Zablokowane";
    blocked.IKONA = 1;
    blocked.WARUNEK = "A.ZABLOKOWANY=1";
}

void CategoryPane::selectAll()
{
    front().selectPlace(1);
    apply();
}

const TreeNode* CategoryPane::chosen() { return front().node(); }

void CategoryPane::apply()
{
    const TreeNode* node = chosen();
    applied = node ? node->ID : ref();
    keepChoice();
    articles.setFilter(!node ? "" : flatInFront() ? std::string(node->WARUNEK) : branchCondition(*node), "category");
}

std::string CategoryPane::branchCondition(const TreeNode& node) const
{
    if (onlyNode) return sqlText("A.ID_KATEGORII_TREE is {}", node.ID);
    if (node.POZIOM == 0) return "";
    return sqlText("A.ID_KATEGORII_TREE in (select ID_KATEGORII_TREE from KATEGORIA_ARTYKULU_TREE"
                   " where ID_MAGAZYNU={} and KOD_TREE like {})",
                   warehouse, codesBelow(node));
}

void CategoryPane::setDepth(bool only)
{
    onlyNode = only;
    apply();
}

void CategoryPane::keepToggled()
{
    if (const TreeNode* node = Branches.node())
        storeState(node->POZIOM < 0 ? collapsedBranch : expandedBranch, sqlText("ID_KATEGORII_TREE={}", node->ID));
}

void CategoryPane::unfold(int state)
{
    const TreeNode* node = Branches.node();
    if (!node) return;
    storeState(state, sqlText("ID_MAGAZYNU={} and KOD_TREE like {}", warehouse, codesBelow(*node)));
    load(warehouse);
}
