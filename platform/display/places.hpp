// Turns the tree of places into widgets and layouts, and keeps them closed up as controls hide.
#pragma once
#include "platform/display/views.hpp"
#include <map>

class QBoxLayout;
class QGridLayout;

namespace qt {

struct Mirrored {
    std::shared_ptr<const screen::ControlState> state;
    std::unique_ptr<View> view;
};
using Controls = std::map<int, Mirrored>;  // by number

class Places {
public:
    Places(const screen::Place& layout, const Controls&, QWidget* parent, Report);
    ~Places();
    QWidget* widget() const { return root.widget; }
    std::vector<QWidget*> feet() const;         // the totals and buttons below the last list: the window's, then those of its tabs
    bool refresh();                             // true when something came into sight or left it
    void bringForward(const QWidget* control);  // the tabs around it

private:
    struct Node {
        screen::Place place;  // without its parts
        QWidget* widget = nullptr;
        View* view = nullptr;
        std::vector<Node> parts;
        std::vector<Label*> leading;        // labels at the left edge, to be as wide as those above and below
        bool shows = true, footed = false;  // footed: a tab whose last part is a foot
    };
    screen::Place withFoot(const screen::Place&);
    bool holdsList(const screen::Place&) const;
    bool endsInFoot(const screen::Place&) const;
    Node build(const screen::Place&, QWidget* parent);
    Node controlNode(const screen::Place&) const;
    void fillRow(Node&, const screen::Place&, QWidget* parent, Label** givenUp = nullptr);
    void fillFlow(Node&, const std::vector<const screen::Place*>&, QWidget* parent);
    void fillColumn(Node&, const std::vector<screen::Place>&, QBoxLayout&);
    bool flows(const std::vector<const screen::Place*>&) const;
    void wrapLeadingButtons(Node&, std::vector<const screen::Place*>&, QBoxLayout&);
    void fillForm(Node&, const screen::Place&);
    void fillGrid(Node&, const screen::Place&);
    void fillTabs(Node&, const screen::Place&, QWidget* parent);
    void fillSplit(Node&, const screen::Place&, QWidget* parent);
    Node cell(const screen::Place&, QWidget* parent);
    Node formField(const screen::Place&, QWidget* parent, Label*& label);
    bool spansForm(const screen::Place&) const;
    bool refresh(Node&);
    void refreshTabs(Node&);
    static void alignPairs(const Node&);
    void align(Node&, bool alignedAbove);
    const screen::ControlState* stateOf(const screen::Place&) const;
    bool hasLook(const screen::Place&, std::initializer_list<screen::Look>) const;
    void setShown(QWidget*, bool);

    const Controls& controls;
    Report report;
    bool changed = false, footed = false;
    Node root;
};

}
