#include "platform/desk/desk.hpp"
#include "kontrahent/articles.hpp"
#include "platform/display/qt.hpp"
#include "platform/services/scanner.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/globals.hpp"
#include <filesystem>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <fstream>
#include <iterator>
#include <map>
#include <utility>

using namespace screen;

namespace {

std::string plain(text caption)
{
    std::string name = CLIP(replaced(replaced(replaced(caption, "&&", "\1"), "&", ""), "\1", "&"));
    if (name.ends_with(':')) name.pop_back();
    return CLIP(name);
}

const ControlState& numbered(const WindowState& window, int number) { return *window.controls.at(std::size_t(number - 1)); }

// The panels and tabs around a control, outermost first; false when the layout does not have it.
bool findWay(const Place& place, int control, std::vector<int>& way)
{
    if (place.control == control) return true;
    bool encloses = place.control && place.kind != Place::Split;
    if (encloses) way.push_back(place.control);
    for (const Place& part : place.parts)
        if (findWay(part, control, way)) return true;
    if (encloses) way.pop_back();
    return false;
}

enum Reach { Hidden, Behind, InSight };

Reach reachOf(const WindowState& window, const ControlState& control)
{
    std::vector<int> way;
    if (control.hidden || !findWay(*window.layout, control.number, way)) return Hidden;
    Reach reach = InSight;
    for (int number : way) {
        const ControlState& outer = numbered(window, number);
        if (outer.hidden) return Hidden;
        if (outer.look == Look::Tab && !outer.on) reach = Behind;
    }
    return reach;
}

int columnOf(const ListState& list, text header)
{
    auto found =
        std::ranges::find_if(list.columns, [&](const ColumnState& column) { return replaced(column.header, "\n", " ") == header; });
    return found == list.columns.end() ? -1 : int(found - list.columns.begin());
}

bool isField(const ControlState& control)
{
    return control.look == Look::Entry || control.look == Look::Memo || control.look == Look::Spin;
}

int keyOf(text character)
{
    unsigned char c = static_cast<unsigned char>(character[0]);
    if (c == ' ' || c == '\'') return c == ' ' ? Key::Space : Key::Quote;
    return c < 128 && std::isalnum(c) ? std::toupper(c) + (std::isupper(c) ? Key::Shift : 0) : 0;
}

}

class Desk::Screen final : public Display {
public:
    explicit Screen(Desk& desk) : desk(desk) {}

    void show(std::shared_ptr<const WindowState> state) override
    {
        auto found = std::ranges::find(stack, state->id, &WindowState::id);
        if (found == stack.end() && state->aside) return void(stack.insert(stack.begin(), state));
        bool forward = found == stack.end() || (*found)->frontTurn != state->frontTurn;
        if (found != stack.end() && typing.window == state->id && endsTyping(**found, *state)) typing = {};
        if (found == stack.end()) stack.push_back(state);
        else *found = state;
        if (forward && !state->invisible) raise(state->thread);
    }
    void close(int window) override
    {
        std::erase_if(stack, [&](const auto& state) { return state->id == window; });
    }
    void ask(std::shared_ptr<const Question> question) override { boxes.push_back(std::move(question)); }
    void waits(int, std::int64_t) override {}
    void bringForward(int thread) override
    {
        raise(thread);
        std::ranges::stable_partition(boxes, [&](const auto& box) { return box->thread != thread; });
    }
    void host(std::shared_ptr<const HostState> state) override { hostState = *state; }
    void beep(int, int) override {}
    void openOutside(text what) override { desk.opened.emplace_back(what); }
    void copy(text what) override { desk.clipboard = what; }
    std::string pasted() override { return desk.clipboard; }

    // The window moved the focus, or wrote over what was typed and not yet told.
    bool endsTyping(const WindowState& before, const WindowState& now) const
    {
        return before.focusTurn != now.focusTurn
               || (typing.unsent && numbered(before, typing.control).shown != numbered(now, typing.control).shown);
    }
    void raise(int thread)
    {
        std::ranges::stable_partition(stack, [&](const auto& state) { return state->thread != thread; });
    }
    const WindowState* front() const
    {
        for (auto state = stack.rbegin(); state != stack.rend(); ++state) {
            bool blocked = std::ranges::count(stack, (*state)->id, &WindowState::below);
            if (!blocked && !(*state)->invisible && !(*state)->minimised) return state->get();
        }
        return nullptr;
    }
    [[noreturn]] void fail(text what) const
    {
        std::string seen = front() ? "window \"" + front()->title + "\":" : "no window";
        if (front())
            for (const auto& control : front()->controls)
                if (std::string name = plain(control->caption.empty() ? control->tip : control->caption); !name.empty() && !control->hidden)
                    seen += " [" + name + "]";
        if (!boxes.empty()) seen += "\nbox: " + desk.question();
        throw std::runtime_error(std::string(what) + "\n" + seen);
    }
    const WindowState& window() const
    {
        if (!front()) fail("No window is open");
        return *front();
    }
    const ControlState* best(const std::function<int(const ControlState&)>& fits) const
    {
        const ControlState* found = nullptr;
        int bestRank = 0;
        for (const auto& control : window().controls)
            if (int fit = fits(*control)) {
                Reach reach = reachOf(window(), *control);
                int rank = (reach != Hidden) * 1000 + fit * 100 + reach * 10 + !control->disabled;
                if (rank > bestRank) std::tie(found, bestRank) = std::pair(control.get(), rank);
            }
        return found;
    }
    // An exact name wins over its beginning, and a control that can be worked over a label of the same name.
    const ControlState* lookUp(text name) const
    {
        return best([wanted = plain(name)](const ControlState& control) {
            int worked = control.look == Look::Text || control.look == Look::Group ? 0 : control.look == Look::Tab ? 1 : 2;
            if (plain(control.caption) == wanted || plain(control.tip) == wanted) return 5 + worked;
            return plain(control.caption).starts_with(wanted) || control.tip.starts_with(wanted) ? 1 + worked : 0;
        });
    }
    const ControlState& find(text name) const
    {
        const ControlState* control = lookUp(name);
        if (!control) fail(fmt::format("No control \"{}\"", name));
        return *control;
    }
    // Working a list brings its tab forward, as a person would; looking at it does not.
    const ControlState& findList(text header) { return reveal(listWith(header)); }
    const ControlState& seeList(text header) const
    {
        const ControlState& list = listWith(header);
        if (reachOf(window(), list) == Behind)
            fail(fmt::format("The list \"{}\" is on a tab behind: press the tab first, or use rowsOnTab", header));
        return list;
    }
    const ControlState& listWith(text header) const
    {
        const ControlState* list = best([&](const ControlState& control) {
            if (!control.list || (!header.empty() && columnOf(*control.list, header) < 0 && control.tip != header)) return 0;
            return control.number == window().focus ? 3 : control.list->headers && reachOf(window(), control) == InSight ? 2 : 1;
        });
        if (!list || reachOf(window(), *list) == Hidden) fail(fmt::format("No list \"{}\"", header));
        return *list;
    }
    const ControlState& reveal(const ControlState& control)
    {
        int number = control.number;
        std::vector<int> way;
        findWay(*window().layout, number, way);
        for (int outer : way)
            if (numbered(window(), outer).look == Look::Tab && !numbered(window(), outer).on)
                send({.gesture = Gesture::Press, .control = outer});
        return numbered(window(), number);
    }
    const ControlState& reach(text name)
    {
        const ControlState& control = find(name);
        if (reachOf(window(), control) == Hidden) fail(fmt::format("\"{}\" is hidden", name));
        if (control.disabled) fail(fmt::format("\"{}\" is disabled", name));
        return reveal(control);
    }
    int findRow(const ListState& list, text cell) const
    {
        for (bool exact : {true, false})
            for (std::size_t row = 0; row < list.rows.size(); ++row)
                for (const screen::Cell& one : list.rows[row]->cells)
                    if (exact ? one.text == cell : contains(one.text, cell)) return int(row);
        return -1;
    }
    // The list that has the row, scrolled until the row is read.
    std::pair<int, int> scrollTo(text cell, text header)
    {
        int number = findList(header).number;
        auto list = [&] { return numbered(window(), number).list; };
        for (int direction : {1, -1})
            while (findRow(*list(), cell) < 0 && (direction > 0 ? list()->below : list()->above))
                send({.gesture = Gesture::More, .control = number, .value = direction * 100});
        if (int row = findRow(*list(), cell); row >= 0) return {number, row};
        for (const auto& other : window().controls)
            if (header.empty() && other->list && reachOf(window(), *other) == InSight && findRow(*other->list, cell) >= 0)
                return {other->number, findRow(*other->list, cell)};
        fail(fmt::format("No row \"{}\" among\n{}", cell, desk.rows(header)));
    }
    void send(Input input)
    {
        if (!boxes.empty()) fail("A box is in the way");
        const WindowState& to = window();
        input.window = to.id;
        input.focus = to.focus;
        if (typing.window == to.id && typing.control == to.focus && std::exchange(typing.unsent, false)) {
            input.edited = true;
            input.shown = typing.shown;
        }
        if (input.gesture != Gesture::Change) typing = {};
        tell(std::move(input));
    }
    void tell(Input input)
    {
        input.sequence = ++sequence;
        report(std::move(input));
        settle();
    }
    void reply(int value, text typed = "")
    {
        int id = boxes.back()->id;
        boxes.pop_back();
        tell({.gesture = Gesture::Answer, .window = id, .value = value, .typed = std::string(typed)});
    }
    void enter(const ControlState& field, text whole)
    {
        if (field.readOnly) fail("\"" + field.caption + "\" is read-only");
        typing = {window().id, field.number, field.length ? cut(whole, std::size_t(field.length)) : std::string(whole), true};
        if (field.everyChange && !field.list) send({.gesture = Gesture::Change, .control = field.number});
    }

    Desk& desk;
    std::vector<std::shared_ptr<const WindowState>> stack;  // bottom to top
    std::vector<std::shared_ptr<const Question>> boxes;
    HostState hostState{.title = "Torvan"};
    struct {
        int window = 0, control = 0;
        std::string shown;
        bool unsent = false;
    } typing;
    std::int64_t sequence = 0;
    std::string folder;
    int exceptions = std::uncaught_exceptions();
};

// Not politely: what a procedure would still write to may be gone. What one window leaves for the next goes with the program.
static void cutOffWindows()
{
    endThreads(0);
    GLO::KONTEKST.clear();
    GLO::KONTEKST_ARTYKULU.clear();
    GLO::ARTYKUL_RESPONSE.clear();
    GLO::ARTYKUL_THREAD = GLO::ARTYKUL_CALL_THREAD = GLO::BRWOPENING = 0;
    articleAwaited.reset();
}

Desk::Desk(std::function<void()> host) : Desk(Company::Sample, std::move(host)) {}

Desk::Desk(Company::Start start, std::function<void()> host) : company(start), own(std::make_unique<Screen>(*this))
{
    own->folder = company.file() + ".files";
    std::filesystem::create_directories(own->folder);
    GLO::CUDOCUMENTS = GLO::CUTEMP = own->folder;
    useDisplay(own.get());
    advance(0);
    GLO::ID_UZYTKOWNIKA = 0;  // nobody has worked in this company before
    loginAs(sample::administrator);
    if (!host)
        host = [this] {
            Surface hidden([](WindowState& state) { state.invisible = true; });
            for (Event event; (event = hidden.next().event) != Event::Close;) hostEvents.push_back(event);
        };
    GLO::WATEKAPP = open(std::move(host));
}

Desk::~Desk() noexcept(false)
{
    std::string left = question();
    cutOffWindows();
    useDisplay(nullptr);
    std::error_code ignored;
    std::filesystem::remove_all(own->folder, ignored);
    if (!left.empty() && std::uncaught_exceptions() == own->exceptions) throw std::runtime_error("A box was left unanswered: " + left);
}

void Desk::restart(std::function<void()> host)
{
    cutOffWindows();
    own->boxes.clear();
    GLO::WATEKAPP = open(std::move(host));
}

void Desk::loginAs(ref user) { login(user, sample::company, sample::mainWarehouse); }

int Desk::open(std::function<void()> procedure)
{
    int thread = start(std::move(procedure));
    settle();
    return thread;
}

void Desk::run(std::function<void()> procedure)
{
    if (running(open(std::move(procedure)))) own->fail("The procedure waits");
}

void Desk::wait(int hundredths)
{
    for (int step = std::max(1, hundredths / 100); hundredths > 0; hundredths -= step) {
        advance(std::min(step, hundredths));
        settle();
    }
}

void Desk::scan(text code)
{
    open([code = std::string(code)] { scanned(code); });
}

void Desk::post(Event event, int thread)
{
    open([=] { ::post(event, thread); });
}

// --- In the window in front

void Desk::press(text name)
{
    const ControlState& control = own->reach(name);
    own->send({.gesture = Gesture::Press, .control = control.number, .on = !control.on});
}

void Desk::key(int code) { own->send({.gesture = Gesture::KeyPress, .key = code}); }

void Desk::fill(text name, text value)
{
    const ControlState* field = own->best([&](const ControlState& c) { return isField(c) && plain(c.caption) == plain(name); });
    if (!field || field->disabled || reachOf(window(), *field) == Hidden) field = &own->reach(name);
    if (!isField(*field)) own->fail(fmt::format("\"{}\" is no field", name));
    int number = own->reveal(*field).number, id = window().id;
    if (window().focus != number) own->send({.gesture = Gesture::Focus, .control = number});
    if (!own->boxes.empty() || window().id != id || window().focus != number)
        own->fail(fmt::format("The focus did not go to \"{}\"", name));
    own->enter(numbered(window(), number), value);
}

void Desk::type(text name, text value)
{
    fill(name, value);
    key(Key::Tab);
}

void Desk::keys(text characters)
{
    while (!characters.empty()) {
        std::string one = cut(characters, 1);
        characters.remove_prefix(one.size());
        if (!window().focus) own->fail("Nothing has the focus");
        const ControlState& target = numbered(window(), window().focus);
        if (!isField(target) && !(target.list && target.list->editedColumn >= 0)) {
            own->send({.gesture = Gesture::KeyPress, .key = keyOf(one), .typed = one});
            continue;
        }
        bool goesOn = own->typing.window == window().id && own->typing.control == target.number;
        own->enter(target, (goesOn ? own->typing.shown : target.caret >= 0 ? target.shown : "") + one);
    }
}

void Desk::pick(text name, text choice)
{
    const ControlState& list = own->reach(name);
    auto found = std::ranges::find(list.choices, choice);
    if (found == list.choices.end()) found = std::ranges::find_if(list.choices, [&](text one) { return one.starts_with(choice); });
    if (found == list.choices.end()) own->fail(fmt::format("No choice \"{}\" among {}", choice, fmt::join(list.choices, "|")));
    own->send({.gesture = Gesture::Change, .control = list.number, .value = int(found - list.choices.begin()) + 1});
}

void Desk::choose(text cell, text list)
{
    auto [control, row] = own->scrollTo(cell, list);
    own->send({.gesture = Gesture::SelectRow, .control = control, .row = row});
}

void Desk::click(text cell, text header)
{
    auto [control, row] = own->scrollTo(cell, header);
    own->send(
        {.gesture = Gesture::SelectRow, .control = control, .row = row, .column = columnOf(*numbered(window(), control).list, header)});
}

void Desk::drop(text cell, text list)
{
    const ControlState source = own->findList("");
    auto [control, row] = own->scrollTo(cell, list);
    own->send({.gesture = Gesture::Drop,
               .control = control,
               .row = row,
               .typed = source.list->dragIdentifier,
               .from = source.number,
               .fromRow = source.list->selected});
}

void Desk::clickHeader(text header)
{
    const ControlState& list = own->findList(header);
    own->send({.gesture = Gesture::HeaderClick, .control = list.number, .column = columnOf(*list.list, header)});
}

void Desk::menu(text item, text name)
{
    if (own->boxes.empty()) {
        const ControlState& list = own->findList(name);
        own->send({.gesture = Gesture::ContextMenu, .control = list.number, .row = list.list->selected});
    }
    if (own->boxes.empty() || own->boxes.back()->kind != Question::Menu) own->fail("No menu is open");
    if (item.empty()) return;
    const auto& items = own->boxes.back()->items;
    auto found = std::ranges::find_if(items, [&](const Question::Item& one) { return plain(one.text) == plain(item); });
    if (found == items.end())
        found = std::ranges::find_if(items, [&](const Question::Item& one) { return contains(plain(one.text), item); });
    if (found == items.end() || found->disabled) own->fail(fmt::format("No usable item \"{}\"", item));
    own->reply(int(found - items.begin()) + 1);
}

void Desk::hostMenu(text entry)
{
    const auto& menu = own->hostState.menu;
    auto found = std::ranges::find_if(menu, [&](const HostState::Entry& one) { return one.id && plain(one.text) == plain(entry); });
    if (found == menu.end() || found->disabled) own->fail(fmt::format("No usable entry \"{}\"", entry));
    own->tell({.gesture = Gesture::Menu, .value = found->id});
}

void Desk::send(Input input) { own->send(std::move(input)); }
const Question* Desk::box() { return own->boxes.empty() ? nullptr : own->boxes.back().get(); }
std::string Desk::drawing() const
{
    std::ifstream file(opened.back(), std::ios::binary);
    const std::string pdf{std::istreambuf_iterator(file), {}};
    return pdf.substr(0, pdf.find("/CreationDate"));
}

void Desk::closeBox() { own->send({.gesture = Gesture::CloseBox}); }

void Desk::activate(text title)
{
    auto found = std::ranges::find_if(own->stack, [&](const auto& state) { return !state->invisible && state->title.starts_with(title); });
    if (found == own->stack.end()) own->fail(fmt::format("No window \"{}\"", title));
    auto state = *found;
    own->raise(state->thread);
    if (state->minimised) own->tell({.gesture = Gesture::Restore, .window = state->id});
    bool blocked = !own->front() || own->front()->thread != state->thread;
    own->tell({.gesture = blocked ? Gesture::Blocked : Gesture::Activated, .window = blocked ? state->id : window().id});
}

// --- Boxes

void Desk::answer(text expected, text button)
{
    if (own->boxes.empty() || !(contains(question(), expected) || contains(question(), replaced(expected, "|", "\n"))))
        own->fail(fmt::format("No box says \"{}\"", expected));
    const Question& box = *own->boxes.back();
    if (button.empty()) return own->reply(box.kind == Question::Message ? std::max(box.standard, 1) : 0);
    auto found = std::ranges::find_if(box.items, [&](const Question::Item& one) { return plain(one.text) == plain(button); });
    if (found == box.items.end()) own->fail(fmt::format("The box has no button \"{}\"", button));
    own->reply(int(found - box.items.begin()) + 1);
}

void Desk::answerWith(text value)
{
    if (own->boxes.empty()) own->fail("No box is open");
    own->reply(!value.empty(), value);
}

std::string Desk::question()
{
    if (own->boxes.empty()) return {};
    const Question& box = *own->boxes.back();
    if (box.kind == Question::Message) return box.text;
    std::string all = box.kind == Question::Menu ? "" : "[" + box.title + "]";
    for (const Question::Item& item : box.items)
        if (item.text != "-") all += plain(item.text) + "\n";
    return all;
}

// --- What is to be seen

std::string Desk::title() { return own->front() ? own->front()->title : ""; }
std::string Desk::shown() { return title() + "\n" + rows(); }
const WindowState& Desk::window() { return own->window(); }
const ControlState& Desk::control(text name) { return own->find(name); }
int Desk::windows() { return int(std::ranges::count(own->stack, false, &WindowState::invisible)); }
std::string Desk::status(int zone) { return zone <= std::ssize(own->hostState.zones) ? own->hostState.zones[std::size_t(zone - 1)] : ""; }

std::string Desk::rows(text name, std::vector<std::string> headers)
{
    const ListState& list = *own->seeList(name.empty() && !headers.empty() ? headers[0] : name).list;
    std::vector<std::size_t> places;
    for (const std::string& header : headers) {
        if (columnOf(list, header) < 0) own->fail("No column \"" + header + "\"");
        places.push_back(std::size_t(columnOf(list, header)));
    }
    for (std::size_t i = 0; headers.empty() && i < list.columns.size(); ++i)
        if (!list.columns[i].header.empty() || !list.columns[i].icon) places.push_back(i);
    std::string all;
    for (const auto& row : list.rows) {
        for (text separator; std::size_t place : places) all.append(std::exchange(separator, " | ")).append(row->cells[place].text);
        all += "\n";
    }
    return all;
}

std::string Desk::rowsOnTab(text name, std::vector<std::string> headers)
{
    own->findList(name.empty() && !headers.empty() ? headers[0] : name);
    return rows(name, std::move(headers));
}

std::string Desk::selected(text header)
{
    const ListState& list = *own->seeList(header).list;
    return list.selected < 0 ? "" : list.rows[std::size_t(list.selected)]->cells.at(std::size_t(std::max(columnOf(list, header), 0))).text;
}

screen::Cell Desk::cell(text row, text header)
{
    auto [control, place] = own->scrollTo(row, header);
    const ListState& list = *numbered(window(), control).list;
    return list.rows[std::size_t(place)]->cells.at(std::size_t(header.empty() ? 0 : columnOf(list, header)));
}

std::string Desk::iconOf(text row, text header)
{
    int icon = cell(row, header).icon;
    return icon ? numbered(window(), own->scrollTo(row, header).first).list->icons.at(std::size_t(icon - 1)) : "";
}

std::string Desk::field(text name)
{
    const ControlState& found = own->find(name);
    if (found.look == Look::Check || found.look == Look::Radio) return found.on ? "1" : "0";
    bool beingTyped = own->typing.unsent && own->typing.window == window().id && own->typing.control == found.number;
    return beingTyped ? own->typing.shown : found.shown;
}

std::string Desk::focus()
{
    if (!window().focus) return {};
    const ControlState& found = numbered(window(), window().focus);
    return found.list ? "lista" : plain(found.caption.empty() ? found.tip : found.caption);
}

bool Desk::has(text name)
{
    const ControlState* found = own->lookUp(name);
    return found && reachOf(window(), *found) != Hidden;
}

bool Desk::enabled(text name) { return has(name) && !own->find(name).disabled && !own->find(name).readOnly; }
bool Desk::inSight(const ControlState& control) { return reachOf(window(), control) == InSight; }
bool Desk::reachable(const ControlState& control) { return reachOf(window(), control) != Hidden; }
void Desk::reveal(int control) { own->reveal(numbered(window(), control)); }

void Desk::picture(text name)
{
    const char* folder = std::getenv("TORVAN_PICTURES");
    if (!folder || !*folder) return;
    std::filesystem::create_directories(folder);
    drawPicture(own->hostState, own->stack, own->boxes.empty() ? nullptr : own->boxes.back().get(), fmt::format("{}/{}.png", folder, name));
}

std::string Desk::flaws()
{
    std::string found;
    if (Pixels size = leastSize(window()); size.width > roomForWindows.width || size.height > roomForWindows.height)
        found += fmt::format("needs {} x {} pixels\n", size.width, size.height);
    std::map<std::string, std::string> owners;
    for (const auto& control : window().controls) {
        std::string caption = replaced(control->caption, "&&", "");
        auto at = caption.find('&');
        if (at == std::string::npos || reachOf(window(), *control) != InSight) continue;
        auto [first, fresh] = owners.emplace(UPPER(cut(caption.substr(at + 1), 1)), caption);
        if (!fresh) found += fmt::format("\"{}\" and \"{}\" share a letter\n", first->second, caption);
    }
    return found;
}
