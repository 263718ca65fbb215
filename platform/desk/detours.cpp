#include "platform/desk/detours.hpp"
#include "host/core/host.hpp"
#include "platform/engine/schema.hpp"
#include <algorithm>
#include <deque>
#include <filesystem>
#include <fmt/format.h>
#include <fstream>
#include <iterator>
#include <map>
#include <set>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <utility>

namespace detours {
namespace {
using screen::ControlState, screen::Gesture, screen::Look;

constexpr std::int64_t newIds = 1'000'000'000, newIdsOfTable = 1'000'000;

// Habits, logs and histories of edits.
const std::set<text> notCompared{"PARAMETR_OKNA", "KOLUMNA_OKNA", "PARAMETR_KONFIGURACJI", "LOG_ZMIAN",
                                 "LOG_WYKONANIA", "BLOKADA",      "OPERACJA_DODATKOWA"};

std::vector<const TableInfo*> compared()
{
    std::vector<const TableInfo*> found;
    std::ranges::copy_if(tables(), std::back_inserter(found),
                         [](const TableInfo* table) { return !table->isView() && !table->inMemory && !notCompared.contains(table->name); });
    return found;
}

// New rows of each table begin at another million, so that an id tells wherever it stands whose it is. What there was is kept aside.
void begin(Server& db)
{
    db.atomic([&] {
        db.execute("delete from main.sqlite_sequence");
        std::int64_t first = newIds;
        for (const TableInfo* table : tables())
            if (!table->isView() && !table->inMemory && table->id())
                db.execute("insert into main.sqlite_sequence (name, seq) values ({}, {})", table->name, first += newIdsOfTable);
        for (const TableInfo* table : compared()) db.execute(fmt::format("create temp table BEFORE_{0} as select * from {0}", table->name));
    });
}

// Ids as "TABLE#2", by their order: what was deleted on the way leaves gaps.
class Names {
public:
    explicit Names(Server& db)
    {
        for (const TableInfo* table : tables())
            if (!table->isView() && !table->inMemory && table->id())
                for (int place = 0; auto& [id] : db.select<std::int64_t>(fmt::format("select {0} from {1} where {0} > {2} order by {0}",
                                                                                     table->id()->name, table->name, newIds)))
                    names[std::to_string(id)] = fmt::format("{}#{}", table->name, ++place);
    }
    std::string spell(std::string value) const
    {
        std::string all;
        for (std::size_t at; (at = value.find(':')) != std::string::npos && isTime(value, at);) value.replace(at - 2, 8, "(now)");
        for (std::size_t at = 0; at < value.size();) {
            std::size_t end = at;
            while (end < value.size() && std::isdigit(static_cast<unsigned char>(value[end]))) ++end;
            if (end == at) {
                all += value[at] == '\n' ? '|' : value[at];
                ++at;
                continue;
            }
            const std::string digits = value.substr(at, end - at);
            const auto found = names.find(digits);
            all += found != names.end() ? found->second : digits.size() == 10 && digits[0] == '1' ? "(gone)" : digits;
            at = end;
        }
        return CLIP(all);
    }
private:
    static bool isTime(const std::string& value, std::size_t at)
    {
        return at >= 2 && value.size() >= at + 6 && value[at + 3] == ':' && std::isdigit(static_cast<unsigned char>(value[at - 1]));
    }
    std::map<std::string, std::string> names;
};

// Of every row that is new, other than before or gone: its values, of one that there was only the changed ones.
class Cells {
public:
    explicit Cells(Server& db) : names(db)
    {
        for (const TableInfo* table : compared()) add(db, *table);
        std::ranges::sort(all);
    }
    std::vector<std::string> all;
private:
    using Row = std::vector<std::string>;
    std::vector<Row> rowsOf(Server& db, const std::string& from, const std::string& notIn) const
    {
        std::vector<Row> found;
        for (const auto& values : db.run("select * from " + from + " except select * from " + notIn).rows) {
            Row& row = found.emplace_back();
            for (const Value& value : values) row.push_back(names.spell(textOf(value)));
        }
        return found;
    }
    void add(Server& db, const TableInfo& table)
    {
        const auto& columns = table.layout->columns;
        const auto key = std::ranges::find_if(columns, [](const ColumnInfo& column) { return hasNote(column, "key"); }) - columns.begin();
        const bool hasKey = key < std::ssize(columns);
        const std::string now(table.name), before = "temp.BEFORE_" + now;
        std::map<std::string, Row> former;
        for (const Row& row : rowsOf(db, before, now))
            if (hasKey) former[row[std::size_t(key)]] = row;
            else addWhole(table, "was:", row);
        for (const Row& row : rowsOf(db, now, before)) {
            if (!hasKey) {
                addWhole(table, "", row);
                continue;
            }
            const auto was = former.extract(row[std::size_t(key)]);
            for (std::size_t i = 0; i < columns.size(); ++i)
                if (!was || was.mapped()[i] != row[i])
                    all.push_back(fmt::format("{} {} {}={}", now, row[std::size_t(key)], columns[i].name, row[i]));
        }
        for (const auto& [id, row] : former) addWhole(table, "was:", row);
    }
    void addWhole(const TableInfo& table, text word, const Row& row)
    {
        std::string cells = fmt::format("{} {}", table.name, word);
        for (std::size_t i = 0; i < row.size(); ++i) cells += fmt::format(" {}={}", table.layout->columns[i].name, row[i]);
        all.push_back(cells);
    }
    const Names names;
};

class Person {
public:
    Person(const Work& work, std::vector<Slip> slips, Outcome& outcome) : work(work), slips(std::move(slips)), outcome(outcome)
    {
        desk.key(Key::F10);  // the login
        if (work.prepare) work.prepare(desk.company.db);
        begin(desk.company.db);
    }
    void doWork(bool looksForSlips)
    {
        for (const Slip& slip : slips)
            if (slip.way == Slip::deleted) {
                for (std::size_t i = 0; i < work.steps.size(); ++i) take(i);
                work.remove(desk);
                leaveTo(windowsAtStart);
            }
        for (std::size_t i = 0; i < work.steps.size(); ++i) {
            const bool last = i + 1 == work.steps.size();
            if (last) {
                for (std::size_t late : postponed) take(late);
                for (const Slip& slip : slips)
                    if (slip.way == Slip::refused) saveInVain();
            }
            if (std::ranges::any_of(slips, [&](const Slip& slip) { return slip.way == Slip::late && slip.after == i; })) {
                postponed.push_back(i);
                continue;
            }
            take(i);
            if (last && looksForSlips && work.remove) add({.after = i, .way = Slip::deleted, .name = "is deleted, and made anew"});
            if (last) break;
            if (looksForSlips) lookForSlips(i);
            for (const Slip& slip : slips)
                if (slip.after == i) make(slip);
        }
        leaveTo(windowsAtStart);
    }
    Server& db() { return desk.company.db; }
private:
    const std::vector<std::shared_ptr<const ControlState>>& controls() { return desk.window().controls; }
    ControlState control(int number) { return *controls().at(std::size_t(number - 1)); }

    void take(std::size_t i)
    {
        try {
            if (i == 0) windowsAtStart = desk.windows();
            work.steps[i].take(desk);
            if (i == 0) formAt = desk.windows();
        } catch (const std::exception& e) {
            throw std::runtime_error(fmt::format("Step \"{}\": {}", work.steps[i].name, e.what()));
        }
    }
    // --- The slips that there are
    void lookForSlips(std::size_t after)
    {
        const Step& step = work.steps[after];
        if (step.takeBack) add({.after = after, .way = Slip::retaken, .name = "is taken back and taken anew"});
        if (step.anyTime) add({.after = after, .way = Slip::late, .name = "comes last"});
        if (desk.box() || desk.title().empty()) return;
        const auto has = [&](text button) {
            return std::ranges::any_of(controls(), [&](const auto& one) {
                return one->look == Look::Button && !one->hidden && replaced(one->caption, "&", "") == button;
            });
        };
        if (has("Wybierz") && !has("Zapisz")) return;
        add({.after = after, .way = Slip::begunAnew, .name = "is given up, and begun again"});
        if (work.resume && desk.windows() == formAt) add({.after = after, .way = Slip::cutOff, .name = "the program is cut off after it"});
        if (after + 2 == work.steps.size()) add({.after = after, .way = Slip::refused, .name = "is refused once"});
        for (const auto& one : controls()) offer(after, *one);
    }
    void offer(std::size_t after, const ControlState& one)
    {
        if (one.disabled || one.hidden || !desk.reachable(one)) return;
        const std::string name = replaced(one.caption.empty() ? one.tip : one.caption, "&", "");
        const auto offers = [&](Slip::Way way, text what, int choice = 0) {
            for (bool agrees : {true, false})
                if (!agrees || way != Slip::opened)
                    add({.after = after,
                         .way = way,
                         .control = one.number,
                         .choice = choice,
                         .agrees = agrees,
                         .name = fmt::format("[{}] {}{}", name, what, agrees ? " (Tak)" : "")});
        };
        if (one.look == Look::Check || (one.look == Look::Radio && !one.on)) offers(Slip::toggled, "toggled");
        if (one.look == Look::DropList)
            for (int choice = 1; choice <= std::ssize(one.choices); ++choice)
                if (choice != one.value) offers(Slip::chosen, one.choices[std::size_t(choice - 1)], choice);
        if ((one.look == Look::Entry || one.look == Look::Memo || one.look == Look::Spin) && !one.readOnly) offers(Slip::typed, "typed");
        if (one.look == Look::Button && name.starts_with("Wybierz: "))
            for (int row : {1, 2, 3}) offers(Slip::picked, fmt::format("row {}", row), row);
        else if (one.look == Look::Button && !endsForm(name)) offers(Slip::opened, "opened");
    }
    static bool endsForm(text name) { return name == "Zapisz" || name == "Zatwierdź" || name == "Anuluj" || name == "Zamknij"; }
    void add(Slip slip)
    {
        slip.name = fmt::format("{} / {}: {}", work.steps[slip.after].name, desk.title(), slip.name);
        outcome.slips.push_back(std::move(slip));
    }

    // --- Making and mending them
    void make(const Slip& slip)
    {
        if (slip.way == Slip::retaken) {
            work.steps[slip.after].takeBack(desk);
            return take(slip.after);
        }
        if (slip.way == Slip::begunAnew) {
            leaveTo(windowsAtStart);
            for (std::size_t i = 0; i <= slip.after; ++i) take(i);
            return;
        }
        if (slip.way == Slip::cutOff) {
            desk.restart(runHost);
            desk.key(Key::F10);
            return work.resume(desk);
        }
        if (slip.way == Slip::late || slip.way == Slip::refused) return;
        const int window = desk.window().id, focus = desk.window().focus;
        std::vector<int> tabs;
        for (const auto& one : controls())
            if (one->look == Look::Tab && one->on) tabs.push_back(one->number);
        desk.reveal(slip.control);
        shown.clear();
        for (const auto& one : controls()) shown.push_back(one->shown);
        const ControlState before = control(slip.control);
        agrees = slip.agrees;
        own = window;
        turn(slip, before);
        if (!inFront()) throw std::runtime_error("The form has gone");
        turnBack(slip, before);
        if (!inFront()) throw std::runtime_error("The form has gone");
        for (int tab : tabs)
            if (!control(tab).on) desk.send({.gesture = Gesture::Press, .control = tab});
        if (focus && desk.window().focus != focus) desk.send({.gesture = Gesture::Focus, .control = focus});
        settle();
    }
    void turn(const Slip& slip, const ControlState& before)
    {
        switch (slip.way) {
        case Slip::toggled:
        case Slip::opened: formerRadio = 0, press(slip.control); break;
        case Slip::chosen: choose(slip.control, slip.choice); break;
        case Slip::typed: type(slip.control, otherThan(before.shown)); break;
        case Slip::picked: pick(slip.control, slip.choice); break;
        default: break;
        }
        settle();
    }
    void turnBack(const Slip& slip, const ControlState& before)
    {
        desk.reveal(slip.control);
        switch (slip.way) {
        case Slip::toggled:
            if (before.look == Look::Check && control(slip.control).on != before.on) press(slip.control);
            else if (before.look == Look::Radio) press(formerRadio);
            chooseMissing();
            break;
        case Slip::chosen:
            if (control(slip.control).value != before.value) choose(slip.control, before.value);
            break;
        case Slip::typed:
            if (control(slip.control).shown != before.shown) type(slip.control, before.shown);
            break;
        case Slip::picked: pickBack(slip.control); break;
        default: break;
        }
        settle();
    }
    void press(int number)
    {
        if (control(number).look == Look::Radio)
            for (int other = number - 1; other > 0 && control(other).look == Look::Radio; --other)
                if (control(other).on) formerRadio = other;
        if (control(number).look == Look::Radio && !formerRadio)
            for (int other = number + 1; other <= std::ssize(controls()) && control(other).look == Look::Radio; ++other)
                if (control(other).on) formerRadio = other;
        desk.send({.gesture = Gesture::Press, .control = number, .on = !control(number).on});
    }
    void choose(int number, int choice) { desk.send({.gesture = Gesture::Change, .control = number, .value = choice}); }
    void type(int number, const std::string& value)
    {
        desk.send({.gesture = Gesture::Focus, .control = number});
        if (desk.box() || !inFront() || desk.window().focus != number) return;
        desk.send({.gesture = Gesture::KeyPress, .key = Key::Tab, .edited = true, .shown = value});
    }
    static std::string otherThan(const std::string& shown)
    {
        if (shown.size() == 10 && shown[4] == '-' && shown[7] == '-') return shown == "2024-06-07" ? "2024-06-10" : "2024-06-07";
        const bool number = !shown.empty() && shown.find_first_not_of("0123456789,-  ") == std::string::npos;
        return number ? (shown.starts_with("7") ? "3" : "7") : shown == "Inne" ? "Nowe" : "Inne";
    }
    // The field stands right before its button.
    void pick(int button, int rows)
    {
        press(button);
        if (!isPicker()) return;
        for (; rows > 0; --rows) desk.key(Key::Down);
        desk.key(Key::Enter);
    }
    void pickBack(int button)
    {
        const ControlState field = control(button - 1);
        const std::string& before = shown[std::size_t(button - 2)];
        if (field.shown == before) return;
        if (!field.readOnly) {
            type(field.number, before);
            settle(true);
            if (control(field.number).shown == before) return;
        }
        if (before.empty()) {
            desk.send({.gesture = Gesture::Focus, .control = field.number});
            desk.key(Key::Delete);
            settle();
            if (control(field.number).shown.empty()) return;
        }
        press(button);
        chooseMissing(before);
    }
    bool isPicker() { return !desk.box() && !inFront() && !desk.title().empty() && !listsInSight().empty(); }
    std::vector<ControlState> listsInSight()  // a tree may stand before the list that it filters
    {
        std::vector<ControlState> lists;
        for (const auto& one : controls())
            if (one->list && desk.inSight(*one)) lists.push_back(*one);
        return lists;
    }
    // A list has opened to give back what a field of the form has lost: `wanted`, or whatever it has.
    void chooseMissing(const std::string& wanted = "")
    {
        if (!isPicker()) return;
        if (!wanted.empty() && chooseAmong({wanted})) return;
        std::vector<std::string> telling;
        std::ranges::copy_if(shown, std::back_inserter(telling), [](const std::string& one) { return one.size() > 3; });
        chooseAmong(telling);
    }
    bool chooseAmong(const std::vector<std::string>& texts)
    {
        for (const ControlState& list : listsInSight())
            for (std::size_t row = 0; row < list.list->rows.size(); ++row) {
                std::string cells;
                for (const auto& cell : list.list->rows[row]->cells) cells += cell.text + " ";
                for (const std::string& lost : texts)
                    if (isAmong(lost, cells)) {
                        desk.send({.gesture = Gesture::SelectRow, .control = list.number, .row = int(row)});
                        desk.key(Key::Enter);
                        return true;
                    }
            }
        return false;
    }
    static bool isAmong(text words, text cells)
    {
        for (text word : split(words, ' '))
            if (!contains(cells, word)) return false;
        return true;
    }
    bool inFront() { return !desk.box() && !desk.title().empty() && desk.window().id == own; }
    // Answers boxes, and gives up whatever has opened above the form.
    void settle(bool picks = false)
    {
        for (int steps = 0; !inFront(); ++steps) {
            if (steps > 30) throw std::runtime_error("Does not go back to the form: " + desk.title() + "\n" + desk.question());
            if (desk.box()) answer();
            else if (desk.title().empty()) throw std::runtime_error("The form has gone");
            else if (std::exchange(picks, false)) desk.key(Key::Enter);
            else if (agrees && steps < 10 && desk.has("Zatwierdź") && desk.enabled("Zatwierdź")) desk.press("Zatwierdź");
            else desk.key(Key::Esc);
        }
    }
    void answer()
    {
        const screen::Question& box = *desk.box();
        for (text wanted : {agrees ? text("Tak") : text("Nie"), text("Anuluj")})
            for (const auto& item : box.items)
                if (box.kind == screen::Question::Message && replaced(item.text, "&", "") == wanted) return desk.answer("", item.text);
        if (box.kind == screen::Question::Message) desk.answer("");
        else desk.answerWith("");
    }
    void leaveTo(int windows)
    {
        for (int steps = 0; desk.box() || (desk.windows() > windows && !desk.title().empty()); ++steps) {
            if (steps > 30) throw std::runtime_error("Can't be given up: " + desk.title() + "\n" + desk.question());
            if (!desk.box()) desk.key(Key::Esc);
            else if (contains(desk.question(), "zapisa") && !contains(desk.question(), "bez zapisywania")) desk.answer("", "Nie");
            else if (std::ranges::any_of(desk.box()->items, [](const auto& item) { return replaced(item.text, "&", "") == "Tak"; }))
                desk.answer("", "Tak");
            else desk.answer("");
        }
    }
    // The database refuses whatever would make the record one that counts.
    void saveInVain()
    {
        constexpr std::pair<text, text> counting[] = {{"DOKUMENT_MAGAZYNOWY", "FLAGA_STANU"}, {"DOKUMENT_HANDLOWY", "FLAGA_STANU"},
                                                      {"ZAMOWIENIE", "FLAGA_STANU"},          {"ARTYKUL", "NAZWA"},
                                                      {"ARTYKUL", "INDEKS_HANDLOWY"},         {"KONTRAHENT", "NAZWA"},
                                                      {"KONTRAHENT", "TELEFON_FIRMOWY"}};
        for (auto [table, column] : counting)
            db().execute(fmt::format("create trigger REFUSED_{0}_{1} before update of {1} on {0} when new.{1} <> old.{1}"
                                     " begin select raise(abort, 'Nie tym razem!'); end",
                                     table, column));
        own = desk.window().id;
        agrees = false;
        desk.key(Key::F10);
        for (int steps = 0; !inFront(); ++steps) {
            if (steps > 30 || desk.title().empty()) throw std::runtime_error("It was not refused: " + desk.title());
            if (desk.box()) answer();
            else desk.key(Key::F10);
        }
        for (auto [table, column] : counting) db().execute(fmt::format("drop trigger REFUSED_{}_{}", table, column));
    }

    const Work& work;
    const std::vector<Slip> slips;
    Outcome& outcome;
    std::vector<std::size_t> postponed;
    std::vector<std::string> shown;  // by the controls before the slip
    bool agrees = false;
    int own = 0, windowsAtStart = 0, formAt = 0, formerRadio = 0;
    Desk desk{runHost};
};

void write(const std::string& file, const Outcome& outcome)
{
    std::ofstream out(file);
    out << replaced(outcome.failure, "\n", "|") << "\n" << outcome.slips.size() << "\n";
    for (const Slip& s : outcome.slips)
        out << s.after << " " << int(s.way) << " " << s.control << " " << s.choice << " " << s.agrees << " " << replaced(s.name, "\n", " ")
            << "\n";
    for (const std::string& cell : outcome.cells) out << cell << "\n";
}

Outcome read(const std::string& file)
{
    Outcome outcome;
    std::ifstream in(file);
    std::string line;
    if (!std::getline(in, outcome.failure)) return {.failure = "The process died"};
    std::size_t count = 0;
    in >> count;
    for (Slip slip; count > 0; --count) {
        int way = 0;
        in >> slip.after >> way >> slip.control >> slip.choice >> slip.agrees;
        slip.way = Slip::Way(way);
        in.get();
        std::getline(in, slip.name);
        outcome.slips.push_back(slip);
    }
    while (std::getline(in, line))
        if (!line.empty()) outcome.cells.push_back(line);
    return outcome;
}

// One that runs in a process of its own.
class Running {
public:
    explicit Running(const std::function<void(Outcome&)>& work)
    {
        close(mkstemp(file.data()));
        child = fork();
        if (child < 0) throw std::runtime_error("No process");
        if (child > 0) return;
        constexpr rlimit mostWork{60, 60};  // of processor time: others may be busy
        constexpr unsigned longest = 600;
        setrlimit(RLIMIT_CPU, &mostWork);
        alarm(longest);
        Outcome outcome;
        try {
            work(outcome);
        } catch (const std::exception& e) {
            outcome.failure = e.what();
        }
        write(file, outcome);
        _exit(0);
    }
    Outcome end()
    {
        waitpid(child, nullptr, 0);
        Outcome outcome = read(file);
        std::filesystem::remove(file);
        return outcome;
    }
private:
    std::string file = std::filesystem::temp_directory_path() / "torvan-detour-XXXXXX";
    pid_t child = 0;
};

Running start(const Work& work, const std::vector<Slip>& slips, const Outcome& straight)
{
    return Running([&](Outcome& outcome) {
        Person person(work, slips, outcome);
        person.doWork(false);
        const auto cells = Cells(person.db()).all;
        std::vector<std::string> missing, added;
        std::ranges::set_difference(straight.cells, cells, std::back_inserter(missing));
        std::ranges::set_difference(cells, straight.cells, std::back_inserter(added));
        for (const auto& cell : missing) outcome.cells.push_back("- " + cell);
        for (const auto& cell : added) outcome.cells.push_back("+ " + cell);
    });
}

}

Outcome straight(const Work& work)
{
    return Running([&](Outcome& outcome) {
               Person person(work, {}, outcome);
               person.doWork(true);
               outcome.cells = Cells(person.db()).all;
           })
        .end();
}

Outcome with(const Work& work, const std::vector<Slip>& slips, const Outcome& straight) { return start(work, slips, straight).end(); }

std::vector<Outcome> alone(const Work& work, const std::vector<Slip>& slips, const Outcome& straight)
{
    constexpr std::size_t atOnce = 4;
    std::vector<Outcome> outcomes;
    std::deque<Running> running;
    for (const Slip& slip : slips) {
        if (running.size() == atOnce) {
            outcomes.push_back(running.front().end());
            running.pop_front();
        }
        running.push_back(start(work, {slip}, straight));
    }
    for (Running& one : running) outcomes.push_back(one.end());
    return outcomes;
}

}
