// The tree beside a list of documents, whose nodes are conditions. All lists of one kind share its nodes.
#pragma once
#include "platform/kadris/lists.hpp"
#include "platform/kadris/window.hpp"

namespace document_list {

// The window keeps the highlighted node as `nr_poz_drzewka`, and gives the list `condition()` in its Reset.
class ConditionTree : public Tree {
public:
    void open();  // in the window's Open
    void load();  // plants the nodes unless the flag says that they are there

    // Of the highlighted node.
    bool atRoot() { return place() <= 1; }
    std::string condition();  // those of the nodes above it, then its own
    std::string signature();  // of the type that it gives a new document; empty = none
    int32 level();            // from 1
    bool named(text part);    // letter case ignored
protected:
    // Nodes above `topLevel` give those below them no condition.
    ConditionTree(WINDOWMANAGER&, Queue<TreeNode>& nodes, byte& loaded, int32 topLevel = 1);
    virtual bool plant() = 0;  // by `add`; false = reading failed, see FILEERRORMSG
    TreeNode& add(int32 level, text name, text condition, text signature = "");
    void prepare() override;
private:
    Queue<TreeNode>& planted;
    byte& loaded;
    const int32 topLevel;
    int32 keptPlace = 1;
};

}
