#include "platform/runtime/popup.hpp"
#include "platform/services/extensions/operations.hpp"

void POPUPADDETYKIETY(text, POPUPCLASS& popup)
{
    popup.ADDITEM("Etykiety", "EtykietyE", 1).icon = "etykieta";
    popup.ADDITEM("Przypisz etykietę", "PrzypiszE", 2);
    popup.ADDITEM("Usuń etykietę", "SkasujE", 2);
    popup.separator(2);
    popup.ADDITEM("Przypisz etykietę zaznaczonym", "PrzypiszZE", 2);
    popup.ADDITEM("Usuń etykiety zaznaczonych", "SkasujZE", 2);
    popup.separator(2);
    popup.ADDITEM("Tylko z etykietą", "FiltrujE", 2);
    popup.ADDITEM("Filtruj wg wybranej etykiety", "SzukajE", 2);
    popup.ADDITEM("Wyłącz filtr etykiet", "SzukajEKasuj", 2);
    popup.separator();
}
