// The tree beside the contractors, which narrows them by role, classification or price group.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"

namespace contractor_list {

TreeNode nodeOf(text name, int level, text condition, ref id = 0);

class TreePane : public Component {
public:
    enum Page { roles = 1, classifications, priceGroups };
    TreePane(WINDOWMANAGER&, Browse& contractors);
    Node place() override;
    void prepare() override;
    void close() override { keepPage(); }

    void start(text role);     // on that node of the first page, else at the top; without the blocked
    void showRole(text role);  // the same, coming from any page
    void refresh();
    void widen();  // nothing is narrowed, until a node is chosen
    void keepPage();
    bool showsOnly(text column) const;  // contractors in whom it is 1
    ref shown(Page);                    // the entry of that dictionary to which the list is narrowed; 0 = none
    Page page() const { return Page(Pages.front()); }
    TreeNode takeTarget();  // that was dropped on; the highlight returns to the node in force
    void acceptDrops(const Handler& dropped);
private:
    struct Shelf {
        Shelf(TreePane&, text caption, text tip);
        Queue<TreeNode> nodes;
        Tab Page;
        Tree Nodes;
    };
    Shelf& front() { return shelves[std::size_t(page() - 1)]; }
    void load();
    void turned();
    void apply();

    Browse& contractors;
    int applied = 1;  // place of the node in force
    Sheet Pages;
    std::array<Shelf, 3> shelves;
};

}
