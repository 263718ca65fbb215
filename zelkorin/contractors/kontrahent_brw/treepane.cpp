#include "zelkorin/contractors/kontrahent_brw/treepane.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/texts.hpp"
#include "zelkorin/contractors/contractor.hpp"
#include "zelkorin/contractors/kontrahent_brw/rows.hpp"
#include <utility>

namespace contractor_list {
namespace {

constexpr text byTree = "tree", dragged = "kon_drag", treeParameter = "drzewko";

void WypelnijDrzewkoKontrahentow()
{
    if (std::exchange(KONTR_DRZEWKO_LOADED, 1) && !KONTR_DRZEWKO.empty()) return;
    auto active = [](text name, const char* condition, int level = 1) {
        return nodeOf(name, level, std::string("A.ZABLOKOWANY=0 and ") + condition);
    };
    KONTR_DRZEWKO = {nodeOf("Wszystko", 0, "A.ZABLOKOWANY=0"),
                     active("Dostawcy", "A.DOSTAWCA=1"),
                     active("Odbiorcy", "A.ODBIORCA=1"),
                     active("Dostawcy i Odbiorcy", "A.ODBIORCA=1 and A.DOSTAWCA=1"),
                     active("Kontrahenci UE", "A.KontrahentUE=1"),
                     active("Kontrahent wewnętrzny", "A.WEWNETRZNY=1"),
                     active("Operatorzy płatności", "A.OPERATOR_PLATNOSCI=1"),
                     active("Podlegający ewidencji NIP", "A.PLATNIK_VAT=1"),
                     active("Czynni podatnicy VAT", "A.PLATNIK_VAT=1 and A.VAT_CZYNNY=1", 2),
                     active("Pozostali podatnicy VAT", "A.PLATNIK_VAT=1 and A.VAT_CZYNNY=0", 2),
                     active("Podlegający ewidencji PESEL", "A.PLATNIK_VAT=0"),
                     active("Uczestniczący w promocjach", "A.PODLEGA_PROMOCJI=1"),
                     active("Dodani w sklepie internetowym", "A.UTWORZONY_W_SYSTEMIE_ZEWNETRZNYM=1"),
                     active("Dostępni w Brivel B2B", "A.DOSTEPNY_W_B2B=1"),
                     nodeOf("Dodani z Allegro", 1, "A.ID_ALLEGRO<>''"),
                     nodeOf("Zablokowani", 0, "A.ZABLOKOWANY=1")};
}

Queue<TreeNode> dictionary(const std::string& table, const std::string& column)
{
    Queue<TreeNode> nodes{nodeOf("Wszystkie", 0, "")};
    for (auto& [id, name] :
         rows<ref, std::string>("select " + column + ", NAZWA from " + table + " where ID_FIRMY={} order by NAZWA", GLO::ID_FIRMY))
        nodes.push_back(nodeOf(name, 1, sqlText("A." + column + "={}", id), id));
    return nodes;
}

int placeOf(Queue<TreeNode>& nodes, auto TreeNode::*field, const auto& value)
{
    const TreeNode* found = nodes.find(field, value);
    return found ? int(found - nodes.data()) + 1 : 1;
}

}

TreeNode nodeOf(text name, int level, text condition, ref id)
{
    TreeNode node;
    node.NAZWA = name;
    node.IKONA = 1;
    node.POZIOM = level;
    node.WARUNEK = condition;
    node.ID = id;
    return node;
}

TreePane::Shelf::Shelf(TreePane& pane, text caption, text tip)
    : Page(pane.owner, caption), Nodes(pane.owner, nodes, [&pane] { pane.apply(); })
{
    Nodes.tip = tip;
    Nodes.clicked = [&pane](const Column&) { pane.apply(); };  // the node that is highlighted may not be in force
    Nodes.chosen = [&pane] {
        pane.apply();
        pane.owner.select(pane.contractors);
    };
}

TreePane::TreePane(WINDOWMANAGER& window, Browse& contractors)
    : Component(window), contractors(contractors),
      Pages(window, {.changed = [this] { turned(); }}), shelves{{{*this, "&1) Wszyscy", "Rodzaje kontrahentów"},
                                                                 {*this, "&2) Klasyfikacje", "Klasyfikacje kontrahentów"},
                                                                 {*this, "&3) Grupy cenowe", "Grupy cenowe kontrahentów"}}}
{
    int saved = windowNumber(windowName, treeParameter);
    Pages.bringForward(saved == classifications || saved == priceGroups ? saved : roles);
}

Node TreePane::place()
{
    auto& [first, second, third] = shelves;
    return tabs(Pages, tab(first.Page, first.Nodes), tab(second.Page, second.Nodes), tab(third.Page, third.Nodes));
}

void TreePane::prepare() { contractors.dragIdentifier = page() == roles ? "" : dragged; }

void TreePane::keepPage()
{
    if (windowNumber(windowName, treeParameter) != page()) ZAPISZPARAMETROKNA(windowName, treeParameter, page());
}

// The dictionaries are short, and read anew they are never those of another company.
void TreePane::load()
{
    WypelnijDrzewkoKontrahentow();
    auto& [first, second, third] = shelves;
    first.Nodes.shows(first.nodes = KONTR_DRZEWKO);
    second.Nodes.shows(second.nodes = dictionary("KLASYFIKACJA_KONTRAHENTA", "ID_KLASYFIKACJI"));
    third.Nodes.shows(third.nodes = dictionary("GRUPA_KONTRAHENTA", "ID_GRUPY"));
}

void TreePane::start(text role)
{
    load();
    applied = page() == roles ? placeOf(front().nodes, &TreeNode::NAZWA, role) : 1;
    front().Nodes.selectPlace(applied);
    contractors.setFilter(DODAJKOMPONENTFILTRA(front().Nodes.node()->WARUNEK, "A.ZABLOKOWANY=0"), byTree);
}

void TreePane::showRole(text role)
{
    Pages.bringForward(roles);
    front().Nodes.selectPlace(placeOf(front().nodes, &TreeNode::NAZWA, role));
    apply();
}

void TreePane::refresh()
{
    const TreeNode chosen = *front().Nodes.node();
    KONTR_DRZEWKO_LOADED = 0;
    load();
    applied = placeOf(front().nodes, &TreeNode::WARUNEK, chosen.WARUNEK);
    front().Nodes.selectPlace(applied);
    if (front().Nodes.node()->WARUNEK != chosen.WARUNEK) apply();
}

void TreePane::turned()
{
    front().Nodes.selectPlace(1);
    apply();
    owner.select(contractors);
}

void TreePane::apply()
{
    const TreeNode& node = *front().Nodes.node();
    applied = front().Nodes.place();
    if (contractors.filter(byTree) == node.WARUNEK) return;
    contractors.setFilter(node.WARUNEK, byTree);
    contractors.first();
}

bool TreePane::showsOnly(text column) const { return contains(contractors.filter(byTree), std::string(column) + "=1"); }

void TreePane::widen()
{
    front().Nodes.selectPlace(applied = 1);
    contractors.setFilter("", byTree);
}

void TreePane::acceptDrops(const Handler& dropped)
{
    for (Page kind : {classifications, priceGroups}) {
        Tree& nodes = shelves[std::size_t(kind - 1)].Nodes;
        nodes.dropIdentifiers = dragged;
        nodes.dropped = dropped;
    }
}

ref TreePane::shown(Page kind) { return page() == kind ? front().nodes[std::size_t(applied - 1)].ID : ref(); }

TreeNode TreePane::takeTarget()
{
    TreeNode target = *front().Nodes.node();
    front().Nodes.selectPlace(applied);
    return target;
}

}
