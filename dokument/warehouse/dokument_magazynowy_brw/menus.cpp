// The menus of the list and of its corrections.
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"

namespace warehouse_list {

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
    Register.addContacts(menu);
    menu.separator();
    menu.add(Printouts);
    menu.separator();
    Marked.addItems(menu);
    menu.separator();
    Filters.addTo(menu);
    Register.addTools(menu, Operations, Labels);
    menu.add("Podgląd dokumentu handlowego", &Documents::viewInvoice, "poddokhan2");
    menu.separator();
    Register.addChangeLog(menu);

    Lower.Corrections.Popup.add("Zaznacz dokument i jego korekty", &Documents::markCorrections, "_zaznall");
}

}
