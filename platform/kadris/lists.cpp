#include "platform/kadris/lists.hpp"
#include "platform/kadris/typedwords.hpp"
#include "platform/runtime/window.hpp"
#include <algorithm>
#include <cctype>
#include <utility>

bool RowsInMemory::takeKey(const screen::Input& input)
{
    if (!List::takeKey(input)) return seek(input);
    sought.clear();
    return true;
}

bool RowsInMemory::seek(const screen::Input& input)
{
    if (binds(Key::Space) || window().binds(Key::Space)) return false;  // between two words it would mark a row or grant a right
    const bool goesOn = !sought.empty() && goesOnAfter(soughtAt);
    const byte first = input.typed.empty() ? 0 : byte(input.typed[0]);
    const bool begins = first >= 128 || std::isalnum(first);
    if (editing() || first < ' ' || (!goesOn && !begins) || window().binds(input.key) || empty()) return false;
    sought = (goesOn ? sought : "") + input.typed;
    soughtAt = clockNow();
    const int size = int(lines.size());
    for (bool inside : {false, true})
        for (int step = 0; step < size; ++step) {
            const int at = (highlight + step) % size;
            auto fits = [&](const screen::Cell& cell) {
                return inside ? contains(cell.text, sought) : LOWER(cell.text).starts_with(LOWER(sought));
            };
            if (std::ranges::none_of(lines[std::size_t(at)]->cells, fits)) continue;
            selectRow(at);
            return true;
        }
    if (begins) display().beep(48, 16);
    else sought.clear();  // a blank that fits no row marks or opens one
    return begins;
}

// --- MemoryList

MemoryList::MemoryList(Window& window, std::function<int()> size, std::function<void(int)> load, std::vector<Column> given,
                       Callback<Row&> row)
    : RowsInMemory(window, std::move(given)), size(std::move(size)), load(std::move(load))
{
    fill = std::move(row);
}

void MemoryList::read()
{
    sizeRead = size();
    lines.clear();
    for (int i = 0; i < size(); ++i) {
        load(i);
        Row row(columns);
        fill(window(), row);
        lines.push_back(render(row));
    }
    highlight = std::min(std::max(highlight, 0), size() - 1);
    load(highlight);
    announce = true;
}

void MemoryList::UpdateViewRecord() { load(selectedRow()); }

void MemoryList::eachRow(const std::function<bool(const std::vector<std::string>&)>& visit)
{
    ensure();
    for (int i = 0; i < size(); ++i) {
        load(i);
        Row row(columns);
        fill(window(), row);
        if (!visit(textsOf(row))) break;
    }
    UpdateViewRecord();
}

// --- Tree

Tree::Tree(Window& window, Queue<TreeNode>& given, Handler handler) : RowsInMemory(window, {}), nodes(&given)
{
    setColumns({{"", label, "", 24}});
    changed = std::move(handler);
    tree = true;
    headers = false;
}

void Tree::shows(Queue<TreeNode>& other)
{
    nodes = &other;
    chosenPlace = 0;
    reload();
}

bool Tree::isBranch(std::size_t at) const
{
    return at + 1 < nodes->size() && std::abs((*nodes)[at + 1].POZIOM) > std::abs((*nodes)[at].POZIOM);
}

std::size_t Tree::fingerprint() const
{
    std::size_t print = nodes->size();
    for (const TreeNode& one : *nodes) print = print * 31 + std::hash<std::string>()(one.NAZWA) + std::size_t(one.POZIOM * 16 + one.IKONA);
    return print;
}

bool Tree::outdated() { return fingerprint() != readAs; }

void Tree::read()
{
    readAs = fingerprint();
    lines.clear();
    placeOfLine.clear();
    highlight = -1;
    int top = nodes->empty() ? 0 : std::abs(nodes->front().POZIOM), hiddenBelow = INT32_MAX;
    for (std::size_t at = 0; at < nodes->size(); ++at) {
        const TreeNode& one = (*nodes)[at];
        int level = std::abs(one.POZIOM);
        if (level > hiddenBelow) continue;
        hiddenBelow = one.POZIOM < 0 ? level : INT32_MAX;
        label = one.NAZWA;
        Row row(columns);
        row.level = std::max(level - top, 0) + 1;
        row.branch = isBranch(at);
        row.open = one.POZIOM >= 0;
        if (one.IKONA >= 1 && one.IKONA <= std::ssize(iconNames)) row.icon = iconNames[std::size_t(one.IKONA - 1)];
        fill(window(), row);
        if (int(at) < std::max(chosenPlace, 1)) highlight = int(lines.size());
        lines.push_back(render(row));
        placeOfLine.push_back(int(at) + 1);
    }
    int now = highlight < 0 ? 0 : placeOfLine[std::size_t(highlight)];
    if (int before = std::exchange(chosenPlace, now); before && before != now) announce = true;
}

int Tree::place()
{
    ensure();
    return chosenPlace;
}

TreeNode* Tree::node() { return place() ? &(*nodes)[std::size_t(chosenPlace - 1)] : nullptr; }

void Tree::selectPlace(int wanted)
{
    chosenPlace = wanted >= 1 && wanted <= std::ssize(*nodes) ? wanted : 0;
    int level = chosenPlace ? std::abs((*nodes)[std::size_t(chosenPlace - 1)].POZIOM) : 0;
    for (int at = chosenPlace - 2; at >= 0; --at)
        if (int32& above = (*nodes)[std::size_t(at)].POZIOM; std::abs(above) < level) level = above = std::abs(above);
    announce = false;
    reload();
}

void Tree::highlightMoved()
{
    chosenPlace = placeOfLine[std::size_t(highlight)];
    announce = true;
}

void Tree::toggle()
{
    TreeNode* one = node();
    if (!one || !isBranch(std::size_t(chosenPlace - 1))) return;
    one->POZIOM = -one->POZIOM;
    window().raise(one->POZIOM < 0 ? Event::Contracted : Event::Expanded, this);
    toggled(window());
}

bool Tree::takeKey(const screen::Input& input)
{
    if (input.key != Key::Space && input.key != Key::Left && input.key != Key::Right) return RowsInMemory::takeKey(input);
    if (seek(input)) return true;
    if (node() && (input.key == Key::Space || (input.key == Key::Right) == (node()->POZIOM < 0))) toggle();
    return true;
}

void Tree::eachRow(const std::function<bool(const std::vector<std::string>&)>& visit)
{
    for (const TreeNode& one : *nodes)
        if (!visit({one.NAZWA})) return;
}
