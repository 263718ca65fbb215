// The keys and the menu of the rows, and typing quantities into the list.
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/attachments.hpp"
#include "platform/common/devices/fiscal.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/operations.hpp"
#include "platform/services/pictures.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/etykieta_dokumentu.hpp"
#include "platform/tables/jednostka_podstawowa.hpp"

namespace article_list {
namespace {

constexpr auto dragged = "kat_drag";
constexpr std::array contractorItems{"FiltrArtCenInd", "FiltrArtObrotHandl", "FiltrArtObrotZam", "KasujFiltrArtCenInd",
                                     "KasujFiltrArtObrotHandl"};

}

void Articles::bindKeys()
{
    using namespace Key;
    const std::pair<int, Handler> keys[] = {
        {F3, &Articles::individualPrices},
        {Ctrl + F3, &Articles::clearIndividualPrices},
        {F4, &Articles::substitutes},
        {Ctrl + F4, &Articles::clearSubstitutes},
        {Shift + F4, &Articles::linked},
        {Ctrl + Shift + F4, &Articles::clearLinked},
        {Ctrl + Alt + 'H', &Articles::tradeTurnover},
        {Ctrl + Alt + 'G', &Articles::orderTurnover},
        {Ctrl + Shift + 'H', &Articles::clearTurnover},
        {Ctrl + Shift + 'Z', &Articles::clearTurnover},
        {Ctrl + F8, &Articles::clearArticleFilter},
        {Ctrl + F9, &Articles::clearSearch},
        {Shift + F7, &Articles::enteredOnly},
        {Ctrl + 'X', &Articles::toggleGroupEntry},
        {Ctrl + 'M', &Articles::stockInWarehouses},
        {Shift + Insert, &Articles::copy},
        {Shift + Space, [this] { Marked.toggle(); }},
        {Shift + 'Z', &Articles::showPictures},
    };
    for (const auto& [key, handler] : keys) Rows.onKey(key, handler);
    if (GLO::CROSS == 1) Rows.onKey(Alt + Insert, &Articles::cartons);
    onKey(Ctrl + Shift + 'S', &Articles::openDrawer);
    if (fromSlot)
        onKey(Ctrl + Shift + F12,
              [] { MSG_OSTRZEZENIE("Obsługa gniazd rozszerzeń okna jest wyłączona w trybie wywołania kartoteki w gnieździe!"); });
    Rows.clicked = [this](const Column& column) {
        if (column.field == Field(ART.NAZWA) && !ETYD.NAZWA.blank()) post([this] { showStatus(true); });
    };
    Rows.dragIdentifier = dragged;
    for (Tree* pane : {&Categories.Flat, &Categories.Branches}) {
        pane->dropIdentifiers = dragged;
        pane->dropped = &Articles::dropped;
    }
}

byte Articles::TakeFieldEvent()
{
    bool commandWhileTyping = is(Rows) && event() == Event::Alert && Rows.editing() && Rows.binds(keyCode());
    return commandWhileTyping ? notifyLevel : WINDOWMANAGER::TakeFieldEvent();
}

void Articles::buildMenu()
{
    POPUPCLASS& menu = Rows.Popup;
    if (!fromSlot) menu.add("Powiel <Shift+Ins>", &Articles::copy, "powiel");
    menu.separator();
    menu.add("Stany w magazynach <Ctrl+M>", &Articles::stockInWarehouses, "stany_w_mag");
    if (GLO::CROSS == 1) menu.add("Kartony w magazynie <Alt+Insert>", &Articles::cartons, "stany_w_mag");
    menu.separator();
    menu.add(HISTORIA);
    menu.add(DOSTAWY);
    menu.separator();
    Marked.addItems(menu);
    menu.separator();
    if (servesDocuments) menu.add("Grupowe wpisywanie <Ctrl+X>", &Articles::toggleGroupEntry, "wpisz_ep").name = "WpisujGrupowo";
    menu.separator();
    addFilterItems();
    menu.separator();
    POPUPADDEDOKUMENTY(menu);
    Operations.addTo(menu);
    Labels.addToPopup();
    menu.add(
        "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(Rows, "ARTYKUL"); }, "export");
    menu.add(
        "Konfiguracja kolumn", [this] { configureColumns(Rows, "KonfKolArtyk"); }, "_konfkol");
    menu.add(
        "Konfiguracja kolorów", [this] { Rows.configureColours(); }, "konfkolo");
    menu.separator();
    menu.add(
        "Lista szczegółów", [this] { Lower.toggle(); }, "szczegoly");
    POPUPADDZDJECIA(menu, picturesTable);
    menu.separator();
    menu.add("Wykonane zmiany", &Articles::changeLog, "aktywnosc_usera");
    menu.opening = &Articles::updateMenu;
    menu.other = &Articles::takeMenuItem;
}

void Articles::addFilterItems()
{
    constexpr int inner = 2;
    POPUPCLASS& menu = Rows.Popup;
    menu.add(FILTR, "Filtr artykułu <F8>");
    menu.add("Filtr zamienników <F4>", &Articles::substitutes, "filtr_zamiennikow");
    menu.add("Filtr sprzedaży wiązanej <Shift+F4>", &Articles::linked, "sprzedaz_wiazana");
    menu.add("Filtr art. z cenami ind. <F3>", &Articles::individualPrices, "filtr_ceny_ind").name = "FiltrArtCenInd";
    menu.add("Filtr art. z obrotem handlowym <Ctrl+Alt+H>", &Articles::tradeTurnover, "filtr_artykuly_z_obrotem").name =
        "FiltrArtObrotHandl";
    menu.add("Filtr art. zamawianych <Ctrl+Alt+G>", &Articles::orderTurnover, "filtr_wyp").name = "FiltrArtObrotZam";
    menu.add("Kasuj filtr", {}, "kasuj_filtry");
    menu.add(FILTRKASUJ, "Wszystkie <Ctrl+F10>", inner);
    menu.separator(inner);
    menu.add("Artykułu <Ctrl+F8>", &Articles::clearArticleFilter, "", inner);
    menu.add("Zamienników <Ctrl+F4>", &Articles::clearSubstitutes, "", inner);
    menu.add("Sprzedaży wiązanej <Ctrl+Shift+F4>", &Articles::clearLinked, "", inner);
    menu.add("Artykułów z cenami ind. <Ctrl+F3>", &Articles::clearIndividualPrices, "", inner).name = "KasujFiltrArtCenInd";
    menu.add("Artykułów z obrotem handlowym lub zamawianych <Ctrl+Shift+H>", &Articles::clearTurnover, "", inner).name =
        "KasujFiltrArtObrotHandl";
}

void Articles::updateMenu()
{
    for (text name : contractorItems) Rows.Popup.find(name)->hidden = !caller.contractor;
    if (servesDocuments) Rows.Popup.check("WpisujGrupowo", groupEntry);
}

void Articles::takeMenuItem(text name)
{
    if (name == "eDokumenty") attachments();
    else if (name == "PrzegladZdjecia") showPictures();
    else if (name == "ZaznaczZdjecia") {
        ZAZNACZALLSQL(markKind, Rows.selectOf("A.ID_ARTYKULU") + " and A.JEST_ZDJECIE=1", "A.ID_ARTYKULU");
        Marked.refresh();
    } else if (name.find("Zdjecia") != text::npos && Marked.meant()) ZDJECIAOPERACJEGRUPOWE(name, picturesTable, markKind);
    else Operations.run(name);
    Rows.reload();
}

void Articles::enter()
{
    constexpr int quantityColumn = 1;  // beside the marks
    const screen::Input& input = message().input;
    if (groupEntry && (input.gesture != screen::Gesture::DoubleClick || input.column <= quantityColumn)) {
        Rows.columnOf(Rows.entered).picture = JEDP1.PODZIELNA == 1 ? "@n16_`4b" : "@n12b";
        Rows.edit(Rows.entered, &Articles::storeQuantity);
    } else if (Request == selectRecord) choose();
    else if (Buttons.Change.usable()) Buttons.Change.press();
}

void Articles::toggleGroupEntry()
{
    if (!servesDocuments) return;
    groupEntry = !groupEntry;
    if (!groupEntry) {
        ODZNACZALLSQL(quantityKind);
        applyStock();
    }
    showGroupEntry();
}

void Articles::showGroupEntry()
{
    Rows.quantityMarks = groupEntry ? quantityKind : 0;
    Rows.columnOf(Rows.entered).forbidden = !groupEntry;
    Rows.reload();
    Buttons.Select.key = groupEntry ? Key::Shift + Key::Enter : Key::Enter;
    InStock.tip = std::string("F7 Ilość dostępna większe od zera.") + (groupEntry ? "\nShift+F7 Wpisano większe od zera." : "");
}

byte Articles::storeQuantity()
{
    decimal quantity = Rows.entered;
    ref article = ART.ID_ARTYKULU;
    if (quantity == Rows.storedQuantity(article)) return goOn;
    if (!runOrWarn("call HX_ZaznaczIlosc({}, {}, {}, {})", GLO::ID_UZYTKOWNIKA, quantityKind, article, quantity)) return notifyLevel;
    if (quantity > 0) Marked.mark(article);
    else Marked.unmark(article);  // who takes a quantity back wants none of it
    return goOn;
}

void Articles::openDrawer()
{
    start(OPENDRAWER);
    select(Rows);
}

void Articles::history()
{
    select(Rows);
    if (Rows.id()) HISTORIA_ARTYKULU_BRW(caller.contractor);
}

void Articles::attachments()
{
    select(Rows);
    if (ref article = Rows.id()) EDOKVIEW(markKind, article);
    Rows.reload();
}

void Articles::changeLog()
{
    if (ref article = Rows.id()) LOGDOK_BRW(article, markKind);
}

}
