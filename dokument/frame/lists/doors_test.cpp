// Every way out of the lists of documents, orders, articles and contractors, in the hands of a user who may only open the list.
#include "dokument/commercial.hpp"
#include "dokument/orders.hpp"
#include "dokument/warehouse.hpp"
#include "kontrahent/articles.hpp"
#include "platform/desk/fixture.hpp"
#include "platform/kadris/window.hpp"
#include "platform/tables/globals.hpp"
#include "platform/testing/shown.hpp"
#include "zelkorin/contractors.hpp"
#include <gtest/gtest.h>
#include <set>

namespace {

struct Drop {
    text row, page, node, tree;
};
struct List {
    text name;
    std::function<void()> open;
    std::vector<text> rights;
    text header;     // that only this list has
    text everybody;  // what it lets him do
    text unasked = "";
    text row = "";  // to stand on; empty = the first
    std::vector<Drop> drops = {};
};
void PrintTo(const List& list, std::ostream* out) { *out << list.name; }

// Marks, filters and the look of the list, which are nobody else's affair.
constexpr text ofTheList = "Zaznacz wszystko|Odznacz wszystko|Odwróć zaznaczone|Pokaż zaznaczone|Zaznacz / odznacz|Zaznacz wszystkie|"
                           "Odznacz wszystkie|Odwróć zaznaczenie|Pokaż tylko zaznaczone|Filtr podświetlonego kontrahenta|Filtr dokumentu|"
                           "Filtr zakresu dat|Kasuj wszystkie filtry|Kasuj filtr zakresu dat|Kasuj filtr dokumentu|Kasuj filtr kontrahenta|"
                           "Tylko z etykietą|Filtruj wg wybranej etykiety|Wyłącz filtr etykiet|Eksport do Excela|Lista szczegółów|"
                           "Wykonane zmiany|Zaznaczenie dokumentu i jego korekt";

// The windows and menus in which that is done from its buttons and keys.
constexpr text ofAnyList[] = {"Filtr ",       "Zapisane filtry",  "Szukaj zapisu",   "Zakres dat",         "To okno nie ma pomocy",
                              "pełny zakres", "Kasuj wszystkie ", "Pokaż wszystkie", "Operacje dodatkowe", "SYMULACJA: otwarcie szuflady"};

class Doors : public testing::TestWithParam<List>, public AtDesk {
protected:
    const List& list = GetParam();

    void openOnMarked()
    {
        desk.open(list.open);
        if (!list.row.empty()) desk.choose(list.row, list.header);
        desk.key(Key::Shift + Key::Space);
    }
    // Agrees to whatever is asked on the way out. Answers whether a box has named a right.
    bool leave()
    {
        bool refused = false;
        for (int steps = 30; steps > 0 && (desk.box() || desk.windows() > 0); --steps) {
            refused |= desk.question().find("prawnie") != std::string::npos;
            if (desk.box()) desk.answer("");
            else desk.key(Key::Esc);
        }
        EXPECT_EQ(desk.windows(), 0) << desk.title();
        return refused;
    }
    std::vector<std::string> items()
    {
        openOnMarked();
        desk.menu("", list.header);
        std::vector<std::string> all;
        const auto& shown = desk.box()->items;
        for (std::size_t i = 0; i < shown.size(); ++i) {
            const bool opensOthers = i + 1 < shown.size() && shown[i + 1].level > shown[i].level;
            if (shown[i].text != "-" && !shown[i].disabled && !opensOthers && !contains(ofTheList, shown[i].text))
                all.push_back(shown[i].text);
        }
        leave();
        return all;
    }
    // Of the buttons around the list, and of all keys that it and the window take.
    std::vector<std::pair<std::string, std::function<void()>>> doorsOutsideTheMenu()
    {
        std::vector<std::pair<std::string, std::function<void()>>> all;
        openOnMarked();
        std::set<int> keys{Key::Enter, Key::Insert, Key::Delete, Key::DoubleClick};
        for (const auto& control : desk.window().controls) {
            const std::string name = control->caption.empty() ? control->tip : control->caption;
            if (control->look == screen::Look::Button && !control->disabled && desk.inSight(*control))
                all.emplace_back(name, [this, name] { desk.press(name); });
            keys.insert(control->alerts.begin(), control->alerts.end());
        }
        keys.insert(desk.window().alerts.begin(), desk.window().alerts.end());
        leave();
        for (int key : keys) all.emplace_back(keyName(key), [this, key] { desk.key(key); });
        return all;
    }
    std::string records()
    {
        std::string all =
            shown(db.query("select count(*), sum(ZABLOKOWANY), total(ID_ETYKIETY), total(ID_KATEGORII), total(ID_KATEGORII_TREE),"
                           " total(CENA_ZAKUPU_NETTO) from ARTYKUL"))
            + shown(db.query("select count(*), total(ID_ETYKIETY), total(ID_GRUPY), total(SEMAFOR) from KONTRAHENT"));
        for (text table : {"DOKUMENT_MAGAZYNOWY", "DOKUMENT_HANDLOWY", "ZAMOWIENIE"})
            all += shown(db.query("select count(*), sum(DOK_ZABLOKOWANY), total(ID_ETYKIETY), total(WARTOSC_NETTO), total(SEMAFOR) from "
                                  + std::string(table)));
        return all;
    }
};

// A new item, operation or button that asks nothing shows up here: it names its right, or is written down as everybody's.
TEST_P(Doors, AskARightOrAreEverybodys)
{
    if (same(list.name, "WarehouseDocuments")) {
        openOnMarked();
        db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO=(select min(ID_DOKUMENTU_HANDLOWEGO) from DOKUMENT_HANDLOWY)"
                   " where NUMER={}",
                   desk.selected("Numer"));
        leave();
    }
    loginWithOnly(list.rights);
    const std::string before = records();
    std::string open;
    for (const std::string& item : items()) {
        SCOPED_TRACE(item);
        openOnMarked();
        desk.menu(item, list.header);
        if (!leave()) open += item + "\n";
    }
    EXPECT_EQ(open, list.everybody);
    EXPECT_EQ(records(), before);
}

class DoorsOutsideTheMenu : public Doors {};

TEST_P(DoorsOutsideTheMenu, AskARightOrOnlyNarrowTheList)
{
    loginWithOnly(list.rights);
    const std::string before = records();
    std::string open;
    for (const auto& [name, press] : doorsOutsideTheMenu()) {
        SCOPED_TRACE(name);
        openOnMarked();
        desk.key(Key::Ctrl + Key::F10);  // the filters that the last door has left
        press();
        const bool opened = desk.box() || desk.windows() > 1;
        const std::string what = desk.question().empty() ? desk.title() : cut(desk.question(), 30);
        if (!leave() && opened && std::ranges::none_of(ofAnyList, [&](text own) { return what.starts_with(own); }))
            open += name + ": " + what + "\n";
    }
    EXPECT_EQ(open, list.unasked);
    EXPECT_EQ(records(), before);
}

TEST_P(Doors, OntoATreeAskARight)
{
    loginWithOnly(list.rights);
    const std::string before = records();
    for (const auto& [row, page, node, tree] : list.drops)
        for (const bool marked : {false, true}) {
            SCOPED_TRACE(node);
            desk.open(list.open);
            if (!page.empty()) desk.press(page);
            desk.choose(row, list.header);
            if (marked) desk.key(Key::Shift + Key::Space);
            desk.drop(node, tree);
            EXPECT_TRUE(leave());
        }
    EXPECT_EQ(records(), before);
}

const List lists[] = {
    {"Articles",
     ARTYKUL_BRW,
     {"SYS", "Artyk"},
     "R",
     "Kartony w magazynie\nFiltr artykułu\nFiltr zamienników\nFiltr sprzedaży wiązanej\nArtykułu\nZamienników\nSprzedaży wiązanej\n"
     "Drukowanie etykiet\nHistoria zamówień do dostawców\nHistoria zamówień od odbiorców\nRozchód całego stanu zaznaczonych\n"
     "Stan na składzie celnym\nWysłanie do kolektora danych\nZaznaczenie według listy artykułów\nKonfiguracja kolorów\nPodgląd zdjęć\n"
     "Zaznacz artykuły ze zdjęciami\nZapisz zdjęcia zaznaczonych do folderu\n",
     "",
     "",
     {{"Cement portlandzki 25 kg", "", "Budowa", "Drzewo kategorii"}}},
    {"Contractors",
     [] { KONTRAHENT_BRW(); },
     {"SYS", "Kontr", "OKontrO"},
     "Nazwa kontrahenta",
     "Kontakty kontrahenta\nZadania NOSTREL kontrahenta\nStrona WWW kontrahenta\nDrukowanie etykiet adresowych\nE-mail do zaznaczonych\n"
     "Ocena wiarygodności\nSMS do zaznaczonych\nZaznaczenie według listy kontrahentów\n",
     "Ctrl+Alt+K: Lista kontaktów kontrahenta Adamczyk Usługi Remontowe\n",
     "Budomex",
     {{"Budomex", "3) Grupy cenowe", "Wykonawcy", "Grupy cenowe kontrahentów"}}},
    {"WarehouseDocuments",
     [] { DOKUMENT_MAGAZYNOWY_BRW(std::to_string(GLO::ID_MAGAZYNU)); },
     {"SYS", "DokMag"},
     "Data VAT",
     "Zatwierdzanie MM odłożonego w czasie\n"},
    {"Invoices",
     DOKUMENT_HANDLOWY_BRW,
     {"SYS", "ODokHandl"},
     "Pozostało",
     "Faktury zaliczkowe\nDokumenty magazynowe\nWydruki\ne-Dokumenty (załączniki)\nDrukowanie etykiet\nDrukowanie etykiet adresowych\n"
     "Eksport dokumentów do pliku XML\nPola dodatkowe\nWysłanie do kolektora danych\nZatwierdzanie zakupu odłożonego w czasie\n",
     "F. zaliczk.: Faktury zaliczkowe\nWydruki: Zaznaczonych dokumentów: 1.\nCz\ne-Dokumenty: Dokumenty elektroniczne: FZ 0005/24\n"
     "Pokaż: Podgląd dokumentu handlowego (Administrator)\nShift+F2: Podgląd dokumentu handlowego (Administrator)\n"
     "Ctrl+D: Zaznaczonych dokumentów: 1.\nCz\nCtrl+E: Dokumenty elektroniczne: FZ 0005/24\nCtrl+M: Dokumenty magazynowe dokumentu handlowego\nCtrl+Z: Faktury zaliczkowe\n"},
    {"Orders", ZAMOWIENIE_BRW, {"SYS", "Zam"}, "Priorytet", "Schowek pozycji\n"}};
const auto nameOfList = [](const auto& tested) { return std::string(tested.param.name); };

INSTANTIATE_TEST_SUITE_P(, Doors, testing::ValuesIn(lists), nameOfList);
// Without the articles, whose filters stay from one opening to the next until no row is left to try a key on.
INSTANTIATE_TEST_SUITE_P(, DoorsOutsideTheMenu, testing::ValuesIn(std::begin(lists) + 1, std::end(lists)), nameOfList);

}
