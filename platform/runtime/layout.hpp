// Where controls stand, without coordinates. The order of a layout is the Tab order.
//   layout(column(form(Name, row(Price, Currency)), Positions, row(Add, stretch(), Close)));
#pragma once
#include "platform/runtime/controls.hpp"

class Component;

class Node {
public:
    using Kind = screen::Place::Kind;
    Node(Control& control) : control(&control) {}
    Node(Component&);
    Node(Kind kind, std::vector<Node> parts, Control* control = nullptr, text title = "", int columns = 0, bool vertical = false)
        : kind(kind), control(control), parts(std::move(parts)), title(title), columns(columns), vertical(vertical)
    {}
    Kind kind = Kind::Control;
    Control* control = nullptr;
    std::vector<Node> parts;
    std::string title;
    int columns = 0;
    bool vertical = false;
};

// Several controls or a behaviour that a window gains by one line. It stands in a layout whole, or its controls do.
class Component {
public:
    explicit Component(Window&);
    Component(const Component&) = delete;
    virtual ~Component() = default;
    virtual Node place() { return {Node::Kind::Row, {}}; }
    virtual void open() {}     // the window opens
    virtual void prepare() {}  // the window is about to wait
    virtual void close() {}    // the window was open and ends
protected:
    Window& owner;
};

inline Node stretch() { return {Node::Kind::Stretch, {}}; }
template <class... P> Node row(P&&... parts) { return {Node::Kind::Row, {Node(parts)...}}; }
template <class... P> Node column(P&&... parts) { return {Node::Kind::Column, {Node(parts)...}}; }
// Fields under each other with their labels aligned; formOf(2, …) puts two in a line.
template <class... P> Node formOf(int pairs, P&&... parts) { return {Node::Kind::Form, {Node(parts)...}, nullptr, "", pairs}; }
template <class... P> Node form(P&&... parts) { return formOf(1, parts...); }
template <class... P> Node grid(int columns, P&&... parts) { return {Node::Kind::Grid, {Node(parts)...}, nullptr, "", columns}; }
template <class... P> Node group(text title, P&&... parts) { return {Node::Kind::Group, {Node(parts)...}, nullptr, title}; }
template <class... P> Node group(Panel& panel, P&&... parts) { return {Node::Kind::Group, {Node(parts)...}, &panel}; }
template <class... P> Node tab(Tab& page, P&&... parts) { return {Node::Kind::Tab, {Node(parts)...}, &page}; }
template <class... P> Node tabs(Sheet& sheet, P&&... pages) { return {Node::Kind::Tabs, {Node(pages)...}, &sheet}; }
inline Node beside(Splitter& splitter, Node left, Node right) { return {Node::Kind::Split, {left, right}, &splitter}; }
inline Node above(Splitter& splitter, Node upper, Node lower) { return {Node::Kind::Split, {upper, lower}, &splitter, "", 0, true}; }
