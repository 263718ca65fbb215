#include "dokument/commercial_form/tools.hpp"

namespace commercial_form {

PositionTools::PositionTools(Window& window, const Edit& edit, PositionList& list, PositionCommands& commands)
    : Component(window), edit(edit), list(list), commands(commands)
{
    list.Rows.onKey(Key::Ctrl + 'Z', {this, &PositionTools::changePrices});
    list.Rows.onKey(Key::Ctrl + Key::F2, {this, &PositionTools::setListPrices});
}

void PositionTools::buildMenu(PositionReader& reader, Parties& parties, Discount& discount)
{
    auto& menu = list.Rows.Popup;
    if (!edit.viewing()) {
        list.addItems(menu);
        menu.separator();
        menu.add(commands.Describe);
    }
    menu.add("Kontakty kontrahenta <Ctrl+Alt+K>", {&parties, &Parties::showContacts}, "kf_kontrahenta").name = "KontaktyKontrahenta";
    commands.addRowItems(menu, reader);
    menu.separator();
    menu.add("Grupowa zmiana ceny <Ctrl+Z>", {this, &PositionTools::changePrices}, "cen_grup");
    menu.add("Grupowa zmiana intrastat", {this, &PositionTools::changeIntrastat}, "grupowy_intrastat");
    commands.addSpecificationItems(menu);
    menu.add("Informacja o progach rabatowych <Alt+P>", {&discount, &Discount::PokazProgiRabatowe}, "progi_rab");
    menu.add("Rozrachunki płatnika <Ctrl+Shift+R>", {&parties, &Parties::showSettlements}, "rozlicz2");
    commands.addListItems(menu);
}

void PositionTools::changePrices()
{
    if (!list.access().change) return MSG_OSTRZEZENIE("Zmiana specyfikacji dokumentu nie jest możliwa!");
    if (!edit.mayChangePositions()) return;
    const decimal before = DOKH.WARTOSC_BRUTTO;
    edit.store();
    if (commands.changePrices(CLIP(DOKH.TYP_DOKUMENTU), DOKH.OBLICZANIE_WG_CEN)) chargeCreditLimit(list, before);
}

void PositionTools::setListPrices()
{
    if (list.Marked.any() && isSale() && DOKH.MARZOWY) return MSG_OSTRZEZENIE("Dla dokumentów VAT-marża operacja niedozwolona!");
    if (edit.mayChangePositions()) commands.offerListPrices(DOKH.NUMER);
}

void PositionTools::changeIntrastat()
{
    if (edit.viewing() || !list.any()) return;
    if (typeIs("FUE", "FZUE")) commands.changeIntrastat();
    else MSG_OSTRZEZENIE("Operacja możliwa tylko dla unijnych dokumentów FUE i FZUE.");
}

}
