// The popup of the positions, and the keys that have no button.
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "platform/services/peldor/slots.hpp"
#include "platform/siblings/gristan/fiscal.hpp"

namespace warehouse_form {

void Form::buildMenu()
{
    auto& menu = Positions.Popup;
    auto item = [&](text name, text shown, Handler chosen, text icon) { menu.add(shown, std::move(chosen), icon).name = name; };
    if (!viewing()) {
        menu.add(Add);
        menu.add(Change);
        menu.add(Delete);
        menu.separator();
        menu.add(Describe).name = "OpisNrserii";
        item("Importpozycji", "Import pozycji <Shift+F5>", &Form::importXml, "import");
        item("Eksportpozycji", "Eksport pozycji <Shift+F6>", &Form::exportXml, "eksport");
        menu.separator();
    }
    item("KontaktyKontrahenta", "Kontakty kontrahenta <Ctrl+Alt+K>", &Form::showContacts, "kf_kontrahenta");
    item("Kodyegzemplarzowe", "Kody egzemplarzowe <Ctrl+E>", &Form::showInstanceCodes, "kod_egzemplarzowy");
    menu.add(Barcode, "Kod kreskowy <F11>");
    menu.add(Collector, "Kolektor <Ctrl+F11>").name = "Kolektor";
    item("PolaDodatkowe", "Pola dodatkowe pozycji <Ctrl+Shift+P>", &Form::editPositionFields, "pola_dodat");
    item("PolaDodatkoweG", "Grupowa zmiana pól dodatkowych <Ctrl+Shift+G>", &Form::editMarkedFields, "pola_dodat_zmiana");
    menu.separator();
    menu.add(Filter, "Filtr pozycji <F8>");
    item("KasujFiltry", "Kasuj filtr <Ctrl+F8>", &Form::clearFilter, "kasuj_filtry");
    menu.separator();
    item("Listapowiazanychpozycji", "Lista powiązanych pozycji <Ctrl+A>", &Form::showLinkedPositions, "powiazane_pozycje");
    item("Podgladpozycjiasortymentowej", "Podgląd pozycji asortymentowej <Shift+F2>", &Form::showArticle, "podgl_pozycji_asort");
    item("Hisoriaprzychodowirozchodowpozycji", "Historia przychodów i rozchodów pozycji <Ctrl+H>", &Form::showArticleHistory,
         "przychrozch");
    menu.separator();
    Marked.addItems(menu);
    menu.separator();
    item("Grupowazmianaceny", "Grupowa zmiana ceny <Ctrl+Z>", &Form::changePrices, "cen_grup");
    if (advanceInvoice && !viewing()) item("Grupowazmianaintrastat", "Grupowa zmiana intrastat", &Form::changeIntrastat, "cen_grup");
    item("SpecyfikacjaIlosciowa", "Specyfikacja ilościowa <Ctrl+S>", &Form::showQuantities, "specilosc");
    item("SpecyfikacjaMarzy", "Specyfikacja marży <Ctrl+Shift+M>", &Form::showMargins, "marza");
    item("Rozrachunki", "Rozrachunki płatnika <Ctrl+Shift+R>", &Form::showSettlements, "rozlicz2");
    Operations.addTo(menu);
    menu.separator();
    item("ExportBrowserToExcel", "Eksport do Excela", &Form::exportToSpreadsheet, "export");
    item("Konfiguracjakolumn", "Konfiguracja kolumn", &Form::arrangeColumns, "_konfkol");
    menu.opening = &Form::resetMenu;
}

void Form::resetMenu()
{
    auto& menu = Positions.Popup;
    for (text name : {"Eksportpozycji", "Kodyegzemplarzowe", "Listapowiazanychpozycji", "Podgladpozycjiasortymentowej",
                      "Hisoriaprzychodowirozchodowpozycji"})
        menu.enable(name, !Positions.empty());
    menu.enable("Importpozycji", mayAddPositions());
    menu.enable("Grupowazmianaceny", mayChangePositions());
    menu.enable("KontaktyKontrahenta", DOKMAG.ID_KONTRAHENTA > 0);
    menu.set("Kolektor", isDeferred() ? "Weryfikacja z kolektorem <Ctrl+F11>" : "Kolektor <Ctrl+F11>");
}

void Form::bindKeys()
{
    using namespace Key;
    Marked.Only.key = 0;  // Shift+F5 imports here
    Marked.narrowed = &Form::clearFilter;
    Marked.changed = &Form::marksChanged;
    Counterpart.Value.onKey(Enter, &Form::counterpartEntered);
    Positions.onKey(Shift + Plus, &Form::raiseByOne);
    Positions.onKey(Shift + Minus, &Form::lowerByOne);
    Positions.onKey(Shift + F2, &Form::showArticle);
    Positions.onKey(Shift + F5, &Form::importXml);
    if (!fiscal && !descriptiveOnly) Positions.onKey(Shift + F6, &Form::exportXml);
    Positions.onKey(Ctrl + 'A', &Form::showLinkedPositions);
    Positions.onKey(Ctrl + 'E', &Form::showInstanceCodes);
    Positions.onKey(Ctrl + 'H', &Form::showArticleHistory);
    Positions.onKey(Ctrl + 'S', &Form::showQuantities);
    Positions.onKey(Ctrl + 'Z', &Form::changePrices);
    Positions.onKey(Ctrl + F2, &Form::takeCurrentPrices);
    Positions.onKey(Ctrl + Shift + 'G', &Form::editMarkedFields);
    Positions.onKey(Ctrl + Shift + 'M', &Form::showMargins);
    Positions.onKey(Ctrl + Shift + 'P', &Form::editPositionFields);

    onKey(F4, &Form::nextQuickKind);
    onKey(F5, &Form::refreshPositions);
    onKey(Ctrl + F5, &Form::importDbase);
    onKey(Ctrl + F6, &Form::exportDbase);
    onKey(Ctrl + Alt + 'K', &Form::showContacts);
    onKey(Ctrl + Shift + 'R', &Form::showSettlements);
    onKey(Ctrl + Shift + 'S', OPENDRAWER);
    onKey(Ctrl + Shift + F12, [] { EDYTUJSLOTY("DOKMAG_BRW", "XGMO"); });
}

}
