// A stranger presses whatever there is. No window may fail, none may be too large, and the database must stay sound.
// TORVAN_STRANGER=n tries another stranger, for longer, at a firm with other settings.
#include "host/core/host.hpp"
#include "host/core/menu.hpp"
#include "platform/desk/desk.hpp"
#include "platform/procedures/rights/codes.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/services/settings.hpp"
#include "platform/testing/random/work.hpp"
#include "platform/testing/settings.hpp"
#include <deque>
#include <filesystem>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <random>
#include <set>
#include <unistd.h>

using screen::Gesture;
using screen::Look;

namespace {

class Stranger {
public:
    // With half of all rights, or as the administrator.
    Stranger(unsigned seed, bool administrator, bool hasColleague = false)
        : random(seed), settings(drawSettings(database(), 3 * seed + administrator + hasColleague))
    {
        forgetConfiguration();
        if (hasColleague) colleague.emplace(desk.company.file(), seed);
        if (!administrator) {
            for (const Right& right : allRights())
                if (chance(50) || right.code == "SYS")
                    database().execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD) values ({}, {})", sample::guest, right.code);
            desk.pick("Użytkownik", "Gość");
        }
        desk.key(Key::F10);
        USTAWPARAMKONF("s", "URLVies", "http://127.0.0.1:1/");  // no test asks the real service
        USTAWPARAMKONF("s", "UslugiZewnetrzne", "Próba");
    }

    // What went wrong, with the steps that led there; empty = nothing.
    std::string walk(int steps)
    {
        for (int step = 0; step < steps || desk.box(); ++step) {
            std::string wrong = look();
            if (wrong.empty() && step % 100 == 99) wrong = fmt::format("{}", fmt::join(inconsistencies(database()), "\n"));
            if (!wrong.empty()) {
                desk.restart([] {});
                return fmt::format("{}\nat step {} after\n{}\nwith {}", wrong, step, fmt::join(trail, "\n"), settings);
            }
            if (colleague && chance(30)) letColleagueWork();
            if (desk.box()) answer();
            else if (desk.title().empty() || chance(1)) open();
            else act();
        }
        return {};
    }
    std::set<std::string> seen;
private:
    std::string look()
    {
        if (const auto* box = desk.box()) {
            bool broken = contains(box->text, "Błąd bazy danych") || contains(box->text, "Baza danych nie ma")
                          || (box->icon == "stop" && box->text.ends_with(')'));
            bool ownScript = box->text.starts_with("Rozszerzenie zgłosiło błąd");
            return broken && !ownScript ? box->text : "";
        }
        if (desk.title().empty() || !seen.insert(desk.window().procedure).second) return {};
        std::string flaws = desk.flaws();
        if (!flaws.empty()) desk.picture("flaw");
        return flaws.empty() ? "" : desk.title() + ": " + flaws;
    }
    void answer()
    {
        const screen::Question& box = *desk.box();
        if (box.items.empty()) return desk.answerWith(box.kind == screen::Question::Day ? std::to_string(Company::today() - 3) : "");
        screen::Question::Item item = any(box.items);
        if (contains(box.text, "Czy zakończyć pracę programu?")) item.text = "Nie";  // there would be nothing left to press
        note(cut(box.text, 60) + " -> " + item.text);
        if (item.disabled || item.text == "-") desk.answerWith("");
        else desk.answer("", item.text);
    }
    void open()
    {
        text entry = any(std::vector<text>{"Dokumenty magazynowe", "Dokumenty magazynowe", "Dokumenty handlowe", "Dokumenty handlowe",
                                           "Zamówienia", "Sprzedaż detaliczna", "Artykuły", "Kontrahenci"});
        if (const MenuEntry& other = windowMenus()[std::size_t(below(windowMenus().size()))]; other.open && chance(50)) entry = other.shown;
        note(entry);
        desk.hostMenu(entry);
    }
    void act()
    {
        static const std::vector<int> keys{Key::Enter,  Key::Enter, Key::Enter, Key::Insert, Key::F10,   Key::F10,
                                           Key::F2,     Key::Down,  Key::Up,    Key::Tab,    Key::Space, Key::PageDown,
                                           Key::Delete, Key::Esc,   Key::Esc,   Key::Plus,   Key::Minus, Key::Ctrl + Key::PageDown};
        const screen::WindowState& window = desk.window();
        if (chance(2)) return note("scan"), desk.scan(any(std::vector{sample::cementBarcode, sample::screwsBoxBarcode, text("1'%")}));
        if (chance(1)) return desk.wait(200);
        if (chance(45) || window.controls.empty()) {
            int key = chance(25) && !window.alerts.empty() ? any(window.alerts) : any(keys);
            note(fmt::format("key {}", key));
            return desk.key(key);
        }
        use(*any(window.controls));
    }
    void use(screen::ControlState control)
    {
        static const std::vector<text> texts{"1",          "2",   "3,5", "0", "-4", "9999999", "", "budo", "cem", "O'Neill 50% [x] {}",
                                             "2024-06-10", "żółć"};
        if (control.disabled || !desk.inSight(control)) return;
        note(control.caption + cut(control.tip, 40));
        int number = control.number;
        if (control.list) {
            int row = control.list->rows.empty() ? -1 : below(control.list->rows.size()), column = below(control.list->columns.size());
            desk.send({.gesture = any(std::vector{Gesture::SelectRow, Gesture::ContextMenu, Gesture::ContextMenu, Gesture::HeaderClick}),
                       .control = number,
                       .row = row,
                       .column = column});
        } else if (control.look == Look::DropList)
            desk.send({.gesture = Gesture::Change, .control = number, .value = below(control.choices.size()) + 1});
        else if (control.look == Look::Entry || control.look == Look::Memo || control.look == Look::Spin) {
            int window = desk.window().id;
            desk.send({.gesture = Gesture::Focus, .control = number});
            if (desk.box() || desk.title().empty() || desk.window().id != window || desk.window().focus != number || control.readOnly)
                return;
            text typed = any(texts);
            note(typed);
            desk.send({.gesture = Gesture::KeyPress, .key = Key::Enter, .edited = true, .shown = std::string(typed)});
        } else if (control.look == Look::Button || control.look == Look::Check || control.look == Look::Radio || control.look == Look::Tab)
            desk.send({.gesture = Gesture::Press, .control = number});
    }
    void note(text what)
    {
        trail.push_back(fmt::format("  [{}] {}", desk.title(), what));
        if (trail.size() > 12) trail.pop_front();
    }
    int below(std::size_t limit) { return limit ? int(random() % limit) : 0; }
    bool chance(int percent) { return below(100) < percent; }
    template <class T> T any(const std::vector<T>& all) { return all[std::size_t(below(all.size()))]; }

    void letColleagueWork()
    try {
        colleague->work.step();
    } catch (const Done&) {}  // all but what the stranger has made impossible

    // In another program.
    struct Colleague {
        Colleague(const std::string& file, unsigned seed) : db(file), work(db, sample::storeman, seed) {}
        Server db;
        random_work::User work;
    };

    std::mt19937 random;
    std::deque<std::string> trail;
    Desk desk{runHost};
    const std::string settings;
    std::optional<Colleague> colleague;
};

// He types names of files too, and what he writes there goes with him.
struct Playground {
    Playground() { std::filesystem::create_directories(folder), std::filesystem::current_path(folder); }
    ~Playground() { std::filesystem::current_path(before), std::filesystem::remove_all(folder); }
    const std::filesystem::path before = std::filesystem::current_path();
    const std::filesystem::path folder = std::filesystem::temp_directory_path() / fmt::format("torvan-stranger-{}", getpid());
};

void letLoose(bool administrator, bool hasColleague = false)
{
    const Playground playground;
    const char* other = std::getenv("TORVAN_STRANGER");
    Stranger stranger(other ? unsigned(std::atoi(other)) : 1, administrator, hasColleague);
    EXPECT_EQ(stranger.walk(other ? 15'000 : 5'000), "");
    EXPECT_GE(stranger.seen.size(), 10u);
    if (other) fmt::print("Windows seen: {}\n", fmt::join(stranger.seen, " "));
}

}

TEST(Stranger, BreaksNothing) { letLoose(true); }
TEST(Stranger, WithHalfOfTheRightsBreaksNothing) { letLoose(false); }
TEST(Stranger, BreaksNothingBesideAColleague) { letLoose(true, true); }
