#include "platform/display/places.hpp"
#include "platform/display/icons.hpp"
#include "platform/display/panels.hpp"
#include <QBoxLayout>
#include <QStackedWidget>
#include <QTabBar>

using screen::Gesture, screen::Look, screen::Place;

namespace qt {
namespace {

constexpr int pairGap = 14;  // before a label that follows a field
constexpr int perPair = 3;   // columns of a form's grid: the gap, the label, the field
constexpr int unwrappedButtons = 3, usualButtonWidth = 100;

template <class Layout> Layout* layOut(QWidget* widget, int spacing, Qt::Alignment packed)
{
    auto* layout = new Layout(widget);
    layout->setContentsMargins({});
    layout->setSpacing(spacing);
    layout->setAlignment(packed);
    return layout;
}

bool stretches(const QWidget* widget, Qt::Orientation direction)
{
    return widget->sizePolicy().expandingDirections() & direction
           || (widget->layout() && widget->layout()->expandingDirections() & direction);
}

int leastWidthOf(const QGridLayout& grid, int column)
{
    int widest = 0;
    for (int index = 0; index < grid.count(); ++index) {
        int top = 0, left = 0, rows = 0, columns = 0;
        grid.getItemPosition(index, &top, &left, &rows, &columns);
        if (left == column && columns == 1) widest = std::max(widest, grid.itemAt(index)->minimumSize().width());
    }
    return widest;
}

// A row within a row is only a way to write it.
void flatten(const Place& row, std::vector<const Place*>& all)
{
    for (const Place& part : row.parts) {
        if (part.kind == Place::Row && !part.control) flatten(part, all);
        else all.push_back(&part);
    }
}

}

Places::Places(const Place& layout, const Controls& controls, QWidget* parent, Report report)
    : controls(controls), report(std::move(report))
{
    root = build({.kind = Place::Column, .parts = {withFoot(layout)}}, parent);
}

bool Places::holdsList(const Place& place) const
{
    return hasLook(place, {Look::List}) || std::ranges::any_of(place.parts, [this](const Place& part) { return holdsList(part); });
}

bool Places::endsInFoot(const Place& place) const
{
    return place.parts.size() > 1 && place.parts.back().kind == Place::Row && !holdsList(place.parts.back());
}

// What follows the last list becomes one part; a form without lists has only its last row there.
Place Places::withFoot(const Place& layout)
{
    if (layout.kind != Place::Column || !endsInFoot(layout)) return layout;
    footed = true;
    Place whole = layout;
    auto first = std::find_if(whole.parts.rbegin(), whole.parts.rend(), [this](const Place& part) { return holdsList(part); }).base();
    if (first == whole.parts.begin() || first + 1 == whole.parts.end()) return whole;
    Place foot{.kind = Place::Column, .parts = {first, whole.parts.end()}};
    whole.parts.erase(first, whole.parts.end());
    whole.parts.push_back(std::move(foot));
    return whole;
}

std::vector<QWidget*> Places::feet() const
{
    if (!footed) return {};
    const std::vector<Node>& parts = root.parts.front().parts;
    std::vector all{parts.back().widget};
    for (const Node& page : parts[parts.size() - 2].parts)
        if (page.footed) all.push_back(page.parts.back().widget);
    return all;
}

Places::~Places() { delete root.widget; }

const screen::ControlState* Places::stateOf(const Place& place) const
{
    auto found = controls.find(place.control);
    return found == controls.end() ? nullptr : found->second.state.get();
}

bool Places::hasLook(const Place& place, std::initializer_list<Look> looks) const
{
    return place.kind == Place::Control && stateOf(place) && std::ranges::count(looks, stateOf(place)->look);
}

Places::Node Places::controlNode(const Place& place) const
{
    View* view = stateOf(place) ? controls.at(place.control).view.get() : nullptr;
    return {.place = place, .widget = view ? view->widget : nullptr, .view = view};
}

Places::Node Places::build(const Place& place, QWidget* parent)
{
    if (place.kind == Place::Control) return cell(place, parent);
    Node node{.place = {place.kind, place.control, place.title, {}, place.columns, place.vertical, place.share}};
    switch (place.kind) {
    case Place::Row: fillRow(node, place, parent); break;
    case Place::Tabs: fillTabs(node, place, parent); break;
    case Place::Split: fillSplit(node, place, parent); break;
    case Place::Control:
    case Place::Stretch: break;
    case Place::Form:
    case Place::Grid:
        node.widget = new QWidget(parent);
        place.kind == Place::Form ? fillForm(node, place) : fillGrid(node, place);
        break;
    case Place::Column:
    case Place::Group:
    case Place::Tab:
        auto* panel = new GroupPanel(parent);
        node.widget = panel;
        if (place.kind == Place::Column) panel->column->setSpacing(gap);
        if (place.kind == Place::Tab) panel->column->setContentsMargins(0, gap, 0, 0);
        node.footed = place.kind == Place::Tab && holdsList(place) && endsInFoot(place);
        fillColumn(node, place.parts, *panel->column);
    }
    return node;
}

// A control with its label: to the left of it, or above what has many lines.
Places::Node Places::cell(const Place& place, QWidget* parent)
{
    Node control = controlNode(place);
    if (!control.view || !control.view->label) return control;
    bool above = hasLook(place, {Look::Memo, Look::List});
    Node node{.place = {.kind = Place::Row}, .widget = new QWidget(parent)};
    auto* box = above ? layOut<QHBoxLayout>(node.widget, 2, {}) : layOut<QHBoxLayout>(node.widget, gap, Qt::AlignLeft);
    if (above) box->setDirection(QBoxLayout::TopToBottom);
    box->addWidget(control.view->label);
    box->addWidget(control.widget);
    if (!above) node.leading = {control.view->label};
    node.parts.push_back(std::move(control));
    return node;
}

// Buttons and check boxes alone; a caption may stand among them.
bool Places::flows(const std::vector<const Place*>& parts) const
{
    return std::ranges::all_of(parts, [&](const Place* part) {
        const bool caption = hasLook(*part, {Look::Text}) && stateOf(*part)->picture.empty() && stateOf(*part)->caption.ends_with(':');
        return part->kind == Place::Stretch || hasLook(*part, {Look::Button, Look::Check}) || (caption && part != parts.front());
    });
}

// Many buttons before the totals go on in a second line, so that both fit a narrow workspace. They are taken from `parts`.
void Places::wrapLeadingButtons(Node& node, std::vector<const Place*>& parts, QBoxLayout& row)
{
    auto end = std::ranges::find(parts, Place::Stretch, &Place::kind);
    const std::vector buttons(parts.begin(), end);
    if (end == parts.end() || std::ssize(buttons) <= unwrappedButtons || !flows(buttons)) return;
    Node& flow = node.parts.emplace_back(Node{.place = {.kind = Place::Row}});
    fillFlow(flow, buttons, node.widget);
    static_cast<ButtonFlow*>(flow.widget)->unbrokenWidth = unwrappedButtons * usualButtonWidth;
    row.addWidget(flow.widget);
    parts.erase(parts.begin(), end);
}

void Places::fillRow(Node& node, const Place& place, QWidget* parent, Label** givenUp)
{
    std::vector<const Place*> parts;
    flatten(place, parts);
    if (flows(parts)) return fillFlow(node, parts, parent);
    node.widget = new QWidget(parent);
    auto* row = layOut<QHBoxLayout>(node.widget, lineGap, Qt::AlignLeft);
    wrapLeadingButtons(node, parts, *row);
    for (const Place* part : parts) {
        bool first = part == parts.front();
        if (part->kind == Place::Stretch) row->addStretch();
        Node made = first && givenUp ? formField(*part, node.widget, *givenUp) : build(*part, node.widget);
        if (!made.widget) continue;
        if (part->kind != Place::Control) {
            made.widget->setSizePolicy(part->kind == Place::Group ? QSizePolicy::Expanding : made.widget->sizePolicy().horizontalPolicy(),
                                       made.widget->sizePolicy().verticalPolicy());
            if (!first && part->kind != Place::Group) made.widget->setContentsMargins(gap, 0, 0, 0);
        } else if (!first && !made.leading.empty() && !stateOf(*part)->caption.empty()) made.widget->setContentsMargins(gap, 0, 0, 0);
        if (hasLook(*part, {Look::Check, Look::Radio}) && !first) row->addSpacing(lineGap);
        row->addWidget(made.widget);
        if (first && part->kind != Place::Control) node.leading = made.leading;
        node.parts.push_back(std::move(made));
    }
}

void Places::fillFlow(Node& node, const std::vector<const Place*>& parts, QWidget* parent)
{
    auto* flow = new ButtonFlow(parent);
    node.widget = flow;
    for (const Place* part : parts) {
        Node made = controlNode(*part);
        flow->add(made.widget);
        if (!made.widget) flow->setSizePolicy(QSizePolicy::Expanding, QSizePolicy::Fixed);
        else made.widget->setParent(flow);
        node.parts.push_back(std::move(made));
    }
}

void Places::fillColumn(Node& node, const std::vector<Place>& parts, QBoxLayout& column)
{
    for (const Place& part : parts) {
        if (part.kind == Place::Stretch) column.addStretch();
        Node made = build(part, node.widget);
        if (!made.widget) continue;
        // Buttons at the foot of a window stay there when it is made taller.
        if (&part == &parts.back() && parts.size() > 1 && dynamic_cast<ButtonFlow*>(made.widget) && node.place.kind == Place::Column)
            column.addSpacerItem(new QSpacerItem(0, 2, QSizePolicy::Minimum, QSizePolicy::Minimum));
        bool fixed = made.widget->sizePolicy().horizontalPolicy() == QSizePolicy::Fixed;
        column.addWidget(made.widget, hasLook(part, {Look::List}) || part.kind == Place::Split ? 1 : 0,
                         fixed ? Qt::AlignLeft : Qt::Alignment());
        node.leading.insert(node.leading.end(), made.leading.begin(), made.leading.end());
        node.parts.push_back(std::move(made));
    }
}

bool Places::spansForm(const Place& place) const
{
    return place.kind == Place::Control ? hasLook(place, {Look::List}) : place.kind != Place::Row;
}

// What stands in the field column of a form; its label is handed out for the label column.
Places::Node Places::formField(const Place& place, QWidget* parent, Label*& label)
{
    if (place.kind == Place::Row) {
        Node node{.place = {.kind = Place::Row}};
        fillRow(node, place, parent, &label);
        return node;
    }
    if (spansForm(place)) return build(place, parent);
    Node node = controlNode(place);
    if (node.view) label = node.view->label;
    return node;
}

void Places::fillForm(Node& node, const Place& place)
{
    auto* grid = layOut<QGridLayout>(node.widget, lineGap, Qt::AlignTop);
    grid->setHorizontalSpacing(0);
    int pairs = std::max(1, place.columns), next = 0;
    for (int pair = 0; pair < pairs; ++pair) {
        grid->setColumnMinimumWidth(pair * perPair, pair ? pairGap : 0);
        grid->setColumnStretch(pair * perPair + 2, 1);
    }
    for (const Place& part : place.parts) {
        bool spans =
            part.kind != Place::Stretch && spansForm(part) && (pairs == 1 || part.kind == Place::Tabs || part.kind == Place::Control);
        if (spans && next % pairs) next += pairs - next % pairs;
        int line = next / pairs, column = next % pairs * perPair + 1;
        next += spans ? pairs : 1;
        Label* label = nullptr;
        Node made = formField(part, node.widget, label);
        if (!made.widget) continue;
        bool tall = stretches(made.widget, Qt::Vertical);
        if (label) {
            label->setContentsMargins(0, tall ? lineGap : 0, margin, 0);
            grid->addWidget(label, line, column, tall ? Qt::AlignTop : Qt::AlignVCenter);
            if (column == 1) node.leading.push_back(label);
        }
        bool fills =
            !made.view || stretches(made.widget, Qt::Horizontal) || made.widget->sizePolicy().horizontalPolicy() == QSizePolicy::Preferred;
        if (spansForm(part)) grid->addWidget(made.widget, line, column, 1, spans ? pairs * perPair - 1 : 2);
        else grid->addWidget(made.widget, line, column + 1, fills ? Qt::Alignment() : Qt::AlignLeft);
        node.parts.push_back(std::move(made));
    }
}

void Places::fillGrid(Node& node, const Place& place)
{
    auto* grid = layOut<QGridLayout>(node.widget, lineGap, Qt::AlignTop);
    grid->setHorizontalSpacing(gap);
    int columns = std::max(1, place.columns), next = 0;
    for (const Place& part : place.parts) {
        Node made = build(part, node.widget);
        if (hasLook(part, {Look::Button})) made.widget->setSizePolicy(QSizePolicy::Minimum, QSizePolicy::Fixed);
        // Without an alignment the shortest caption would limit the width of its whole column.
        Qt::Alignment side = hasLook(part, {Look::Check, Look::Radio}) ? Qt::AlignLeft : Qt::Alignment();
        if (made.widget) grid->addWidget(made.widget, next / columns, next % columns, side);
        if (next % columns == 0) node.leading.insert(node.leading.end(), made.leading.begin(), made.leading.end());
        node.parts.push_back(std::move(made));
        ++next;
    }
}

void Places::fillTabs(Node& node, const Place& place, QWidget* parent)
{
    auto* tabs = new TabPanel(parent);
    node.widget = tabs;
    std::vector<int> numbers;
    for (const Place& part : place.parts) {
        node.parts.push_back(build(part.kind == Place::Tab ? part : Place{.kind = Place::Tab, .parts = {part}}, tabs->pages));
        tabs->pages->addWidget(node.parts.back().widget);
        tabs->bar->addTab(str(part.title));
        numbers.push_back(node.parts.back().place.control);
    }
    QObject::connect(tabs->bar, &QTabBar::currentChanged, tabs, [this, tabs, numbers](int index) {
        if (index < 0) return;
        if (numbers[index]) report({.gesture = Gesture::Press, .control = numbers[index], .on = true});
        else tabs->pages->setCurrentIndex(index);
    });
}

void Places::fillSplit(Node& node, const Place& place, QWidget* parent)
{
    auto* split = new SplitPanel(place.vertical, parent, [this, number = place.control](int share) {
        if (number) report({.gesture = Gesture::SplitterMoved, .control = number, .value = share});
    });
    node.widget = split;
    for (const Place& part : place.parts) {
        node.parts.push_back(build({.kind = Place::Column, .parts = {part}}, split));
        split->addWidget(node.parts.back().widget);
    }
    split->setShare(place.share);
}

void Places::setShown(QWidget* widget, bool shown)
{
    bool decided = widget->testAttribute(Qt::WA_WState_ExplicitShowHide);
    if (decided && widget->isHidden() != shown) return;
    widget->setVisible(shown);
    changed = true;
}

bool Places::refresh()
{
    changed = false;
    refresh(root);
    align(root, false);
    return changed;
}

bool Places::refresh(Node& node)
{
    const screen::ControlState* state = stateOf(node.place);
    bool filled = node.view || node.place.kind == Place::Tab;
    for (Node& part : node.parts) filled = refresh(part) || filled;
    node.shows = node.widget && filled && !(state && state->hidden);
    if (!node.widget) return false;
    if (node.place.kind == Place::Split) {
        node.shows = filled;
        static_cast<SplitPanel*>(node.widget)->setShare(state ? state->value : 0);
    } else if (state && !node.view) node.widget->setEnabled(!state->disabled);
    if (node.place.kind != Place::Tab) setShown(node.widget, node.shows);
    if (node.view && node.view->label) setShown(node.view->label, node.shows && node.view->labelled());
    if (node.place.kind == Place::Group)
        static_cast<GroupPanel*>(node.widget)
            ->setTitle(str(state ? state->caption : node.place.title), colourOf(state ? state->style.colour : -1, colour::title));
    if (node.place.kind == Place::Tabs) refreshTabs(node);
    if (auto* flow = node.view ? nullptr : dynamic_cast<ButtonFlow*>(node.widget)) flow->arrange();
    return node.shows;
}

void Places::refreshTabs(Node& node)
{
    auto& tabs = *static_cast<TabPanel*>(node.widget);
    QTabBar& bar = *tabs.bar;
    QSignalBlocker silent(bar);
    int front = -1;
    for (int index = 0; index < bar.count(); ++index) {
        const screen::ControlState* state = stateOf(node.parts[index].place);
        if (!state) continue;
        if (bar.tabText(index) != str(state->caption)) bar.setTabText(index, str(state->caption));
        if (bar.isTabVisible(index) == state->hidden) {
            bar.setTabVisible(index, !state->hidden);
            auto room = state->hidden ? QSizePolicy::Ignored : QSizePolicy::Preferred;
            node.parts[index].widget->setSizePolicy(room, room);
            tabs.pages->layout()->invalidate();  // a page that is not in front tells nobody
            changed = true;
            bar.setIconSize(bar.iconSize());  // Qt lays the tabs out anew only when it is nudged
        }
        if (bar.isTabEnabled(index) == state->disabled) bar.setTabEnabled(index, !state->disabled);
        if (QIcon icon = iconNamed(state->icon); icon.cacheKey() != bar.tabIcon(index).cacheKey()) bar.setTabIcon(index, icon);
        bar.setTabTextColor(index, colourOf(state->style.colour, state->disabled ? colour::faint
                                                                 : state->on     ? colour::accent
                                                                                 : colour::ink));
        bar.setTabToolTip(index, tipOf(str(state->tip)));
        if (state->on) front = index;
    }
    if (front >= 0) bar.setCurrentIndex(front);
    tabs.pages->setCurrentIndex(bar.currentIndex());
}

// Fields under each other begin on one line, whatever frames stand around them.
void Places::align(Node& node, bool alignedAbove)
{
    auto indent = [&](const Label* label) {
        int taken = label->contentsMargins().right() ? 0 : gap;
        for (QWidget* around = label->parentWidget(); around != node.widget; around = around->parentWidget())
            if (around->layout()) taken += around->layout()->contentsMargins().left();
        return taken;
    };
    if (!alignedAbove && node.leading.size() > 1) {
        int edge = 0;
        for (Label* label : node.leading)
            if (label->isVisibleTo(node.widget)) edge = std::max(edge, indent(label) + label->sizeHint().width());
        for (Label* label : node.leading) label->setMinimumWidth(std::max(0, edge - indent(label)));
        alignPairs(node);
    }
    for (Node& part : node.parts) align(part, !part.leading.empty() && std::ranges::count(node.leading, part.leading.front()));
}

// Forms of several pairs that stand under each other share their columns.
void Places::alignPairs(const Node& column)
{
    std::map<int, std::vector<QGridLayout*>> byPairs;
    for (std::vector<const Node*> open{&column}; !open.empty();) {
        const Node& node = *open.back();
        open.pop_back();
        if (node.place.kind == Place::Form && node.place.columns > 1)
            byPairs[node.place.columns].push_back(static_cast<QGridLayout*>(node.widget->layout()));
        else if (node.shows && dynamic_cast<GroupPanel*>(node.widget))
            for (const Node& part : node.parts) open.push_back(&part);
    }
    for (auto& [pairs, grids] : byPairs) {
        for (int index = 2; grids.size() > 1 && index < pairs * perPair; ++index) {
            if (index % perPair == 0) continue;
            int widest = 0;
            for (QGridLayout* grid : grids) widest = std::max(widest, leastWidthOf(*grid, index));
            for (QGridLayout* grid : grids)
                if (grid->columnMinimumWidth(index) != widest) grid->setColumnMinimumWidth(index, widest);
        }
    }
}

void Places::bringForward(const QWidget* control)
{
    for (QWidget* around = control->parentWidget(); around && around != root.widget; around = around->parentWidget()) {
        auto* tabs = dynamic_cast<TabPanel*>(around);
        for (int index = 0; tabs && index < tabs->pages->count(); ++index) {
            if (!tabs->pages->widget(index)->isAncestorOf(control)) continue;
            QSignalBlocker silent(tabs->bar);
            tabs->bar->setCurrentIndex(index);
            tabs->pages->setCurrentIndex(index);
        }
    }
}

}
