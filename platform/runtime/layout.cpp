// From a layout to the numbers of controls and the places that a display gets.
#include "platform/runtime/window.hpp"
#include <algorithm>

using screen::Look;

namespace {

bool holds(const Node& node, const Control* control)
{
    return node.control == control || std::ranges::any_of(node.parts, [&](const Node& part) { return holds(part, control); });
}

const Control* firstOf(const Node& node)
{
    if (node.control) return node.control;
    for (const Node& part : node.parts)
        if (const Control* found = firstOf(part)) return found;
    return nullptr;
}

}

Node::Node(Component& component) : Node(component.place()) {}

Component::Component(Window& window) : owner(window) { window.components.push_back(this); }

void Window::layout(Node given)
{
    if (places) throw std::logic_error("Układ okna podany po jego otwarciu");
    tree = std::move(given);
    // Sheets know their tabs from now on, so that one can be brought forward before the window opens.
    auto findTabs = [](auto& again, const Node& node) -> void {
        for (const Node& part : node.parts) again(again, part);
        if (node.kind != Node::Kind::Tabs) return;
        auto& pages = static_cast<Sheet*>(node.control)->tabs;
        pages.clear();
        for (const Node& part : node.parts) pages.push_back(part.control);
    };
    findTabs(findTabs, *tree);
}

Node Window::plainLayout()
{
    std::vector<Node> wholes;
    for (Component* component : components) wholes.push_back(component->place());
    Node fields = form(), lists = column(), buttons = row();
    for (Control* control : members) {
        auto whole = std::ranges::find_if(wholes, [&](const Node& node) { return holds(node, control); });
        if (whole != wholes.end() && firstOf(*whole) != control) continue;
        Node node = whole == wholes.end() ? Node(*control) : *whole;
        if (control->look == Look::List) lists.parts.push_back(node);
        else if (control->look != Look::Button) fields.parts.push_back(node);
        else if (whole == wholes.end()) buttons.parts.push_back(node);
        else buttons.parts.insert(buttons.parts.end(), node.parts.begin(), node.parts.end());
    }
    if (std::ranges::none_of(buttons.parts, [](const Node& node) { return node.kind == Node::Kind::Stretch; }))
        buttons.parts.insert(buttons.parts.begin(), stretch());
    Node all = column(fields);
    all.parts.insert(all.parts.end(), lists.parts.begin(), lists.parts.end());
    all.parts.push_back(buttons);
    return all;
}

screen::Place Window::placeOf(const Node& node, Control* parent)
{
    screen::Place place{.kind = node.kind, .title = node.title, .columns = node.columns, .vertical = node.vertical};
    if (Control* control = node.control) {
        if (control->number) throw std::logic_error("Kontrolka dwa razy w układzie okna: " + control->caption + control->tip);
        place.control = control->number = int(std::ranges::count_if(members, [](Control* c) { return c->number; })) + 1;
        control->parent = parent;
        if (node.kind == Node::Kind::Split) place.share = control->value;
        else if (node.kind != Node::Kind::Control) parent = control;
    }
    for (const Node& part : node.parts) place.parts.push_back(placeOf(part, parent));
    return place;
}

void Window::arrange()
{
    if (places) return;
    for (Control* control : members)
        for (const Handler* handler : {&control->accepted, &control->changed, &control->selected}) handler->check(*this);
    places = std::make_shared<screen::Place>(placeOf(tree ? *tree : plainLayout(), nullptr));
    tree.reset();
    int last = int(std::ranges::count_if(members, [](Control* c) { return c->number; }));
    for (Control* control : members) {
        if (control->number) continue;
        if (!control->hidden) throw std::logic_error("Kontrolki brak w układzie okna: " + control->caption + control->tip);
        control->number = ++last;
    }
    std::ranges::sort(members, {}, &Control::number);
    for (Control* control : members)
        if (control->look == Look::Sheet) control->refresh();
}
