// Lists of rows in memory.
#pragma once
#include "platform/runtime/list.hpp"
#include "platform/tables/globals.hpp"

class RowsInMemory : public List {
protected:
    using List::List;
    bool takeKey(const screen::Input&) override;
    bool seek(const screen::Input&);  // the next row with the letters typed in a row; false = the key means something else
private:
    std::string sought;
    std::int64_t soughtAt = 0;
};

// The columns show fields of `current`, which holds a copy of the highlighted row. After changing the vector: reload().
class MemoryList : public RowsInMemory {
public:
    template <class T> MemoryList(Window& window, std::vector<T>& rows, T& current, std::vector<Column> columns, Callback<Row&> row = {})
        : MemoryList(
            window, [&rows] { return int(rows.size()); }, [&rows, &current](int i) { current = i < 0 ? T() : rows[std::size_t(i)]; },
            std::move(columns), std::move(row))
    {}
    void UpdateViewRecord() override;
    void eachRow(const std::function<bool(const std::vector<std::string>&)>&) override;
protected:
    void read() override;
    bool outdated() override { return size() != sizeRead; }
private:
    MemoryList(Window&, std::function<int()> size, std::function<void(int)> load, std::vector<Column>, Callback<Row&>);
    std::function<int()> size;
    std::function<void(int)> load;
    int sizeRead = 0;
};

// A tree over nodes in the order of a walk from the top, each with its level from 0 or 1, negative while collapsed.
// Space, Left, Right and the mouse open and close branches. Other windows may share and change the nodes.
class Tree : public RowsInMemory {
public:
    Tree(Window&, Queue<TreeNode>& nodes, Handler changed = {});
    void shows(Queue<TreeNode>&);
    TreeNode* node();                              // highlighted; null in an empty tree
    int place();                                   // of it in the queue, from 1; 0 = none
    void selectPlace(int);                         // opens the branches above it; `changed` does not run
    std::vector<std::string> iconNames{"folder"};  // by TreeNode::IKONA, from 1
    Handler toggled;                               // the highlighted node's sign has changed
    void UpdateViewRecord() override {}
    void eachRow(const std::function<bool(const std::vector<std::string>&)>&) override;
protected:
    void read() override;
    bool outdated() override;
    void toggle() override;
    void highlightMoved() override;
    bool takeKey(const screen::Input&) override;
private:
    bool isBranch(std::size_t place) const;
    std::size_t fingerprint() const;
    Queue<TreeNode>* nodes;
    std::vector<int> placeOfLine;
    std::string label;
    std::size_t readAs = 0;
    int chosenPlace = 0;
};
