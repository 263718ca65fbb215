// With TORVAN_PICTURES set, the pictures stay in that folder.
#include "platform/display/fixture.hpp"
#include "platform/display/icons.hpp"
#include <QImage>
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace samples;

namespace {

const HostState host{"Torvan",
                     {{"&Magazyn"},
                      {"&Dokumenty", "dokumenty", "", 1, 1, false, true},
                      {"&Kartoteki"},
                      {"&Artykuły", "artykuly", "", 1, 2, false, true},
                      {"&Kontrahenci", "kontrahenci", "", 1, 3, false, true},
                      {"&Program"},
                      {"&Ustawienia", "ustawienia", "", 1, 4}},
                     {"", "Hurtownia Przykład", "Magazyn główny", "Anna Nowak"}};

QImage draw(text name, const std::vector<std::shared_ptr<const WindowState>>& windows, const Question* box = nullptr)
{
    const char* kept = std::getenv("TORVAN_PICTURES");
    std::string file = fmt::format("{}/display_{}.png", kept ? kept : testing::TempDir(), name);
    drawPicture(host, windows, box, file);
    QImage picture(file.c_str());
    if (!kept) std::filesystem::remove(file);
    return picture;
}

ListState categories()
{
    ListState tree{.columns = {{.width = 24}}, .icons = {"1.ico", "2.ico"}, .selected = 2, .tree = true};
    for (auto [name, level, branch] :
         {std::tuple{"Wszystkie", 1, true}, {"Spożywcze", 2, true}, {"Nabiał", 3, false}, {"Chemia", 2, false}}) {
        auto node = rowOf({name});
        *node = {node->cells, level, branch, true, std::min(level, 2)};
        tree.rows.push_back(node);
    }
    return tree;
}

ListState articles(int count)
{
    ListState list{.columns = {{.width = 2, .icon = true, .fixed = true},
                               {.header = "Nazwa", .width = 40, .sorted = true},
                               {"Indeks", "", 14},
                               {"Stan", "", 10, Align::Right},
                               {"J.m.", "", 5},
                               {"Netto", "Cena", 11, Align::Right},
                               {"Brutto", "Cena", 11, Align::Right},
                               {"Producent", "", 22}},
                   .icons = {"boxoff", "~BOXON.ICO"},
                   .below = count > 0,
                   .selected = count ? 3 : -1,
                   .emptyText = "Brak pozycji"};
    for (int n = 0; n < count; ++n) {
        auto line = rowOf({"", fmt::format("Śmietana żuławska {}% 400 g", n + 10), fmt::format("NAB-{:04}", n), "1 240,00", "szt.", "4,20",
                           "4,41", "Mleczarnia Łąka"});
        line->cells[0].icon = n % 4 ? 1 : 2;
        line->cells[3].colour = n % 5 == 3 ? 255 : -1;
        line->cells[2].background = n == 6 ? 0xccffff : -1;
        list.rows.push_back(line);
    }
    return list;
}

Sketch listWindow()
{
    Sketch s{{.id = 1, .thread = 2, .title = "Kartoteka artykułów", .icon = "artykuly", .focus = 1}};
    Place list = s.list(articles(40));
    Place details{.kind = Place::Tabs, .parts = {s.tab("&Dostawy", true, {s.list(articles(0))}), s.tab("&Ceny", false, {s.entry("Cena")})}};
    Place right{.kind = Place::Split, .parts = {list, details}, .vertical = true, .share = 700};
    std::vector<Place> buttons;
    for (auto name : {"Dostawy", "Stany w magazynach", "Historia obrotów", "Zamienniki", "Kody kreskowe", "Wydruki", "Operacje dodatkowe"})
        buttons.push_back(s.button(name, "dostawy", "Ctrl+D"));
    s.layout(
        column({row({s.add({.look = Look::DropList, .caption = "&Sortuj", .value = 1, .choices = {"wg nazwy", "wg indeksu"}}),
                     s.button("", "rosnaco"), s.entry("Szukaj", "śmie"), stretch, s.button("Filtr", "filtryes", "F8"),
                     s.button("", "kasuj_filtry", "Ctrl+F10"), s.add({.look = Look::Check, .caption = "Tylko na stanie", .on = true})}),
                {.kind = Place::Split, .parts = {s.list(categories()), right}, .share = 180},
                row(buttons),
                row({s.button("&Dodaj", "dodaj2", "Ins"), s.button("&Popraw", "popraw2", "F2"), s.button("&Usuń", "usun2", "Del"),
                     s.add({.look = Look::Button, .caption = "Pokaż", .icon = "pokaz2", .disabled = true}), stretch,
                     s.add({.look = Look::Button, .caption = "Więcej", .drop = true}), s.button("Zamknij", "zamknij", "Esc")})}));
    return s;
}

Sketch formWindow()
{
    Sketch s{{.id = 2, .thread = 2, .below = 1, .title = "Artykuł — zmiana", .focus = 1}};
    Place name = s.add({.look = Look::Entry, .caption = "&Nazwa", .shown = "Śmietana żuławska", .required = true, .length = 100});
    Place basics = form({name, row({s.entry("&Indeks", "NAB-0003"), s.button("", "szukaj"), s.entry("PKWiU", "10.51", "s10")}),
                         row({s.entry("Ważny do", "2026-12-31", "d17"), s.button("", "kalendarz")}),
                         s.add({.look = Look::Check, .caption = "Artykuł &zablokowany"}), s.add({.look = Look::Memo, .caption = "Uwagi"})});
    Place prices =
        form({s.entry("Cena netto", "4,20", "n14_`2"),
              s.add({.look = Look::Entry, .caption = "Brutto", .shown = "4,41", .picture = "n14_`2", .readOnly = true}),
              s.add({.look = Look::DropList, .caption = "Stawka VAT", .value = 1, .choices = {"5%"}}),
              s.add({.look = Look::Spin, .caption = "Dni", .shown = "14", .picture = "n3"}),
              s.add({.look = Look::Text, .caption = "Wartość", .shown = "5 208,00", .picture = "n14_`2", .style = {.bold = true}}),
              s.add({.look = Look::Entry, .caption = "Marża", .shown = "12", .picture = "n6", .disabled = true})},
             2);
    Place kinds =
        group("Rodzaj", {s.add({.look = Look::Radio, .caption = "Towar", .on = true}), s.add({.look = Look::Radio, .caption = "Usługa"})});
    s.layout(
        column({group("Dane podstawowe", {basics}), row({group("Ceny", {prices}), kinds}),
                row({stretch, s.add({.look = Look::Button, .caption = "&Zapisz", .icon = "zapisz", .keyHint = "F10", .standard = true}),
                     s.button("Anuluj", "anuluj", "Esc")})}));
    return s;
}

}

TEST(Pictures, EachWindowAndQuestionAddsToThePicture)
{
    QImage list = draw("list", {listWindow().state()});
    EXPECT_EQ(list.size(), QSize(1366, 768));
    EXPECT_NE(list, draw("bare", {}));
    EXPECT_NE(list, draw("form", {listWindow().state(), formWindow().state()}));
    std::pair<text, Question> questions[] = {
        {"message",
         {.title = "TORVAN: Pytanie",
          .text = "Dane zostały zmienione.\nCzy zapisać <zmiany>?",
          .icon = "question",
          .items = {{"&Tak"}, {"&Nie"}, {"&Popraw"}}}},
        {"menu",
         {.kind = Question::Menu, .items = {{"Dodaj <Ins>", "dodaj2"}, {"-"}, {"Wydruki"}, {.text = "Lista", .level = 1}}, .control = 1}},
        {"day", {.kind = Question::Day, .control = 1, .value = "78165"}},
    };
    for (auto& [name, question] : questions) {
        question.thread = 2;
        question.window = 1;
        EXPECT_NE(list, draw(name, {listWindow().state()}, &question)) << name;
    }
}

TEST(Pictures, AFileThatCannotBeWrittenIsAFailure) { EXPECT_THROW(drawPicture(host, {}, nullptr, "/dev/null/a.png"), std::runtime_error); }

TEST(Pictures, EveryNamedIconHasADrawing)
{
    Sketch s{{.id = 1, .thread = 1, .title = "Ikony"}};
    std::vector<Place> all;
    for (const std::string& name : qt::iconNames()) all.push_back(s.button(name, name));
    s.layout(row(all));
    draw("icons", {s.state()});
    for (const std::string& name : qt::iconNames()) EXPECT_FALSE(qt::iconNamed("~" + UPPER(name) + ".ico").isNull()) << name;
    EXPECT_TRUE(qt::iconNamed("bleblepustembp").isNull());
}

TEST(Layout, ButtonsWrapAndHiddenControlsGiveUpTheirRoom)
{
    Pixels list = leastSize(*listWindow().state());
    EXPECT_LT(list.width, 900);
    EXPECT_LT(list.height, roomForWindows.height);

    Sketch s{{.id = 1, .thread = 1}};
    s.layout(column({form({s.entry("Pierwsze"), s.entry("Drugie")}), group("Grupa", {s.entry("Trzecie")})}));
    int whole = leastSize(*s.state()).height;
    s[2].hidden = true;
    int oneLine = whole - leastSize(*s.state()).height;
    EXPECT_GT(oneLine, 20);
    s[3].hidden = true;
    EXPECT_GT(whole - leastSize(*s.state()).height, 2 * oneLine + 20);
}
