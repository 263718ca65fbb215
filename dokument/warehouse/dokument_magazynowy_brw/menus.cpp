// The keys that have no button, and the menus.
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "platform/services/vestran/operations.hpp"
#include "platform/siblings/gristan/fiscal.hpp"

namespace warehouse_list {

void Documents::bindKeys()
{
    using namespace Key;
    Rows.onKey(F3, &Documents::linkedDocuments);
    Rows.onKey(Ctrl + F2, &Documents::changeAtCurrentPrices);
    Rows.onKey(Shift + Insert, &Documents::duplicateByKey);
    Rows.onKey(Ctrl + Shift + 'K', &Documents::switchPosted);
    Rows.onKey(Shift + F7, &Documents::filterByHighlighted);
    onKey(Ctrl + F7, &Documents::clearContractor);
    onKey(Ctrl + F8, &Documents::clearCriteria);
    onKey(Ctrl + F9, &Documents::clearDates);
    onKey(Ctrl + Alt + 'K', &Documents::contacts);
    onKey(Ctrl + Shift + 'S', &OPENDRAWER);
}

void Documents::buildMenu()
{
    POPUPCLASS& menu = Rows.Popup;
    menu.clear();
    for (Button* button : {&Buttons.Select, &Buttons.Insert, &Buttons.Change, &Buttons.Delete}) menu.add(*button);
    if (!context.browsing && Request != viewRecord) menu.add("Powiel dokument <Shift+Ins>", &Documents::duplicate, "powiel");
    menu.add(Buttons.View);
    menu.separator();
    menu.add(Corrections);
    menu.add(Sum);
    menu.add("Kontakty kontrahenta <Ctrl+Alt+K>", &Documents::contacts, "kf_kontrahenta");
    menu.separator();
    menu.add(Printouts);
    menu.separator();
    Marked.addItems(menu);
    menu.separator();
    addFilterItems();
    POPUPADDEDOKUMENTY(menu);
    menu.find("eDokumenty")->mimicked = &Attachments;
    Operations.addTo(menu);
    Labels.addToPopup();
    menu.add("Dodaj zadanie NOSTREL", &Documents::addTask, "zegarek");
    menu.separator();
    menu.add("Eksport do Excela", &Documents::exportRows, "export");
    menu.add("Konfiguracja kolumn", &Documents::arrangeColumns, "_konfkol");
    menu.separator();
    menu.add(
        "Lista szczegółów", [this] { Lower.toggle(); }, "szczegoly");
    menu.add("Podgląd dokumentu handlowego", &Documents::viewInvoice, "poddokhan2");
    menu.separator();
    menu.add("Wykonane zmiany", &Documents::changeLog, "aktywnosc_usera");

    Lower.Corrections.Popup.add("Zaznacz dokument i jego korekty", &Documents::markCorrections, "_zaznall");
}

void Documents::addFilterItems()
{
    constexpr int subMenu = 2;
    POPUPCLASS& menu = Rows.Popup;
    menu.add(WYBORKONTR, "Filtr kontrahenta");
    menu.add("Filtr podświetlonego kontrahenta <Shift+F7>", &Documents::filterByHighlighted, "filtrkontr");
    menu.add(FILTR, "Filtr dokumentu");
    menu.add(Dates.FILTRCZASU, "Filtr zakresu dat");
    menu.add("Kasuj filtr", {}, "kasuj_filtry");
    addClearingItems(menu, subMenu);
}

void Documents::addClearingItems(POPUPCLASS& menu, int level)
{
    menu.add(FILTRKASUJ, "Kasuj wszystkie filtry", level);
    menu.separator(level);
    menu.add("Kasuj filtr zakresu dat <Ctrl+F9>", &Documents::clearDates, "", level);
    menu.add("Kasuj filtr dokumentu <Ctrl+F8>", &Documents::clearCriteria, "", level);
    menu.add("Kasuj filtr kontrahenta <Ctrl+F7>", &Documents::clearContractor, "", level);
}

void Documents::chooseWhatToClear()
{
    POPUPCLASS menu(*this);
    addClearingItems(menu, 1);
    menu.ASK(&FILTRDROP);
}

}
