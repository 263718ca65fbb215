// Purchase prices and stock of the main warehouse, and a user who may see those of the second one alone: wherever the lists' menus and
// buttons lead, and the windows' behind them, neither shows, nor a sum of them.
#include "dokument/commercial.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/globals.hpp"
#include "zelkorin/contractors.hpp"
#include <cmath>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <set>

using namespace sample;
using screen::Gesture, screen::Look;

namespace {

constexpr decimal secretPrice = 73911.13, secretStock = 41273.57;

// A multiple of a secret, net or with VAT.
bool isSecret(decimal figure)
{
    for (const decimal secret : {secretPrice, toPlaces(secretPrice * 1.23, 2), toPlaces(secretPrice * 1.08, 2), secretStock}) {
        const decimal times = figure / secret;
        if (times > 0.9 && times < 1000 && std::abs(times - std::round(times)) * secret < 0.006) return true;
    }
    return false;
}

// Figures stand as "73 911,13" on the screen and as "73911.13" in files.
bool tellsSecret(const std::string& words)
{
    std::string figure;
    for (std::size_t i = 0; i <= words.size(); ++i) {
        const char c = i < words.size() ? words[i] : '\n';
        if (std::isdigit(static_cast<unsigned char>(c))) figure += c;
        else if (c == ',' || c == '.') figure += '.';
        else if (c != ' ' || figure.empty()) {
            if (figure.size() > 5 && isSecret(std::strtod(figure.c_str(), nullptr))) return true;
            figure.clear();
        }
    }
    return false;
}

struct Start {
    text name;
    std::function<void()> open;
    ref warehouse;  // where he is at work
};
void PrintTo(const Start& start, std::ostream* out) { *out << start.name; }

class Secrets : public testing::TestWithParam<Start>, public AtDesk {
protected:
    struct Door {
        std::string name;
        std::function<void()> open;
    };
    using Way = std::vector<Door>;

    void SetUp() override
    {
        for (const char* hidden :
             {"update ARTYKUL set CENA_ZAKUPU_NETTO={0}, CENA_ZAKUPU_BRUTTO={0}, STAN={1} where ID_MAGAZYNU={2}",
              "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO={0}, CENA_BRUTTO={0}, CENA_DOKLADNA=0 where RODZAJ_POZYCJI='P'"
              " and ID_ARTYKULU in (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={2})",
              "update TABELA_POWIAZAN_POZYCJI set KOSZT_NETTO={0}, KOSZT_BRUTTO={0}",
              "update DOKUMENT_MAGAZYNOWY set WARTOSC_NETTO={0}, WARTOSC_BRUTTO={0} where PRZYCHOD=1 and ID_MAGAZYNU={2}",
              "update DOKUMENT_HANDLOWY set WARTOSC_NETTO={0}, WARTOSC_BRUTTO={0} where TYP_DOKUMENTU<>'s'",
              "update HISTORIA_MAGAZYNU set WARTOSC_ZAKUPU={0}, ZYSK={0}, CENA=iif(RODZAJ='P', {0}, CENA) where ID_ARTYKULU in"
              " (select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU={2})"})
            db.execute(fmt::format(fmt::runtime(hidden), secretPrice, secretStock, mainWarehouse));
        for (const Right& right : allRights())
            if (right.code != "Uzytk")
                db.execute("insert into UPRAWNIENIE (ID_UZYTKOWNIKA, KOD, ID_MIEJSCA) values ({}, {}, {})", guest, right.code,
                           right.code == "ArtykCenOZ" || right.code == "ArtykOgladStanow" ? secondWarehouse : ref());
        desk.run([] { login(guest, company, GetParam().warehouse); });
    }

    void lookAt(const std::string& words, const std::string& place)
    {
        if (tellsSecret(words)) leaks.insert(place);
    }
    void lookAtWindow(const std::string& way)
    {
        for (const auto& control : desk.window().controls) {
            if (!desk.inSight(*control)) continue;
            lookAt(control->caption + "\n" + control->shown + "\n" + control->tip, way + ": " + control->caption + control->tip);
            if (!control->list) continue;
            for (const auto& row : control->list->rows)
                for (std::size_t i = 0; i < row->cells.size(); ++i)
                    lookAt(row->cells[i].text + "\n" + row->cells[i].tip, way + ": " + control->list->columns[i].header);
        }
    }
    // Answers boxes, and reads what they have written.
    void lookAround(const std::string& way)
    {
        for (int boxes = 0; boxes < 10 && desk.box(); ++boxes) {
            lookAt(desk.question(), way);
            if (desk.box()->kind == screen::Question::SaveFile) {
                const std::string file = std::string(GLO::CUTEMP) + "/saved.xml";
                desk.answerWith(file);
                if (!desk.box() || !desk.question().starts_with("Zapisano")) continue;
                lookAt(readFile(file), way + ": file");
            } else desk.answer("");
        }
        for (const std::string& file : desk.opened)
            if (file.ends_with(".csv")) lookAt(readFile(file), way + ": file");
        desk.opened.clear();
        if (desk.box() || desk.title().empty()) return;
        lookAtWindow(way);
        const int window = desk.window().id;
        for (std::size_t i = 0; i < desk.window().controls.size(); ++i) {
            const auto control = desk.window().controls[i];
            if (control->look != Look::Tab || control->on || control->hidden || control->disabled) continue;
            desk.send({.gesture = Gesture::Press, .control = control->number, .on = true});
            if (desk.box() || desk.window().id != window) return;
            lookAtWindow(way);
        }
    }

    // Without saving anything.
    void closeAll()
    {
        for (int steps = 0; steps < 30 && (desk.box() || desk.windows() > 0); ++steps)
            if (!desk.box()) desk.key(Key::Esc);
            else if (contains(desk.question(), "bez zapisywania")) desk.answer("", "Tak");
            else if (contains(desk.question(), "zapisać")) desk.answer("", "Nie");
            else desk.answer("");
        if (desk.box() || desk.windows() > 0) desk.restart([] {});
    }
    bool reach(const Way& way)
    {
        closeAll();
        desk.open(GetParam().open);
        desk.key(Key::Ctrl + Key::F10);     // the filters that the last door has left
        desk.key(Key::Shift + Key::Space);  // marks the row for what asks for marked ones
        for (const Door& door : way) {
            if (desk.box() || desk.title().empty()) return false;
            door.open();
            for (int boxes = 0; boxes < 5 && desk.box(); ++boxes) desk.answer("");
        }
        return !desk.box() && !desk.title().empty();
    }
    Way doors()
    {
        Way all;
        const int window = desk.window().id;
        for (const auto& control : std::vector(desk.window().controls)) {
            if (control->hidden || control->disabled) continue;
            const int number = control->number;
            const std::string name = control->caption.empty() ? control->tip : control->caption;
            if (control->look == Look::Button)
                all.push_back({name, [this, number] { desk.send({.gesture = Gesture::Press, .control = number}); }});
            if (!control->list || !desk.inSight(*control)) continue;
            const auto openMenu = [this, number, row = control->list->selected] {
                desk.send({.gesture = Gesture::ContextMenu, .control = number, .row = row});
            };
            openMenu();
            if (desk.box() && desk.box()->kind == screen::Question::Menu)
                for (const auto& item : desk.box()->items)
                    if (item.text != "-" && !item.disabled)
                        all.push_back({item.text, [this, openMenu, item = item.text] {
                                           openMenu();
                                           if (desk.box()) desk.answer("", item);
                                       }});
            while (desk.box()) desk.answer("");
            if (desk.window().id != window) break;
        }
        // A form is walked once, and a new record has nothing to show.
        std::ranges::stable_partition(all, [](const Door& door) { return contains(door.name, "Popraw"); });
        return all;
    }
    void walk(const Way& way, const std::string& told)
    {
        constexpr std::size_t farthest = 2;
        const std::string here = desk.window().procedure;
        for (const Door& door : doors()) {
            const std::string there = told + " > " + door.name;
            SCOPED_TRACE(there);
            if (!reach(way) || desk.window().procedure != here) continue;
            door.open();
            lookAround(there);
            if (desk.box() || desk.title().empty() || !seen.insert(desk.window().procedure).second || way.size() + 1 >= farthest) continue;
            const std::string reached = desk.window().procedure;
            Way farther = way;
            farther.push_back(door);
            if (reach(farther) && desk.window().procedure == reached) walk(farther, there);
        }
    }

    std::set<std::string> leaks, seen;
};

TEST_P(Secrets, ShowBehindNoDoor)
{
    reach({});
    seen.insert(desk.window().procedure);
    lookAround("");
    walk({}, "");
    EXPECT_EQ(leaks, std::set<std::string>());
    EXPECT_GT(seen.size(), 10u);
    reach({});
}

INSTANTIATE_TEST_SUITE_P(, Secrets,
                         testing::Values(Start{"Articles", ARTYKUL_BRW, mainWarehouse},
                                         Start{"Contractors", [] { KONTRAHENT_BRW(); }, mainWarehouse},
                                         Start{"WarehouseDocuments", [] { DOKUMENT_MAGAZYNOWY_BRW(); }, secondWarehouse},
                                         Start{"Invoices", DOKUMENT_HANDLOWY_BRW, secondWarehouse},
                                         Start{"Orders", ZAMOWIENIE_BRW, mainWarehouse}),
                         [](const auto& tested) { return std::string(tested.param.name); });

}
