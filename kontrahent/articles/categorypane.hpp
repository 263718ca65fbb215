// The categories beside a list of articles.
#pragma once
#include "platform/kadris/browse.hpp"
#include "platform/kadris/lists.hpp"

// Flat categories on one tab, the tree on the other. The highlighted one is the list's condition "category" and stays in
// GLO::ID_KATEGORII for the next list, but the picker for a document begins with all articles. The tab and the depth of the tree's choice are
// window parameters.
class CategoryPane : public Component {
public:
    // In a selection the flat categories leave out blocked articles, which have a row of their own, and the depth is not kept.
    enum class Use : byte { catalogue, selection };
    CategoryPane(WINDOWMANAGER&, Browse& articles, Use = Use::catalogue);
    Node place() override { return tabs(Kinds, tab(FlatPage, Flat), tab(TreePage, Branches)); }
    void close() override;

    void load(ref warehouse);  // the category chosen last is highlighted, when that warehouse has it
    void selectAll();
    void beginAnew() { applied = {}; }  // the next load shows all categories
    void keepChoice();                  // for a new article, which gets the category of its list, and for the next list
    bool flatInFront() const { return Kinds.front() == 1; }
    const TreeNode* chosen();  // null in an empty tree

    Sheet Kinds;
    Tab FlatPage, TreePage;
    Tree Flat, Branches;
private:
    Tree& front() { return flatInFront() ? Flat : Branches; }
    void apply();
    void setBlockedApart();
    std::string branchCondition(const TreeNode&) const;
    void setDepth(bool onlyNode);
    void keepToggled();
    void unfold(int state);
    Browse& articles;
    const bool selecting, picking;
    ref warehouse, applied;
    Queue<TreeNode> flat, branches;  // copies: another list may load the shared queues for another warehouse
    bool onlyNode = false;
};
