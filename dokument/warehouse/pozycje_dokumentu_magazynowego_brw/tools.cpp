#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/tools.hpp"
#include "dokument/analyses.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/headerparts.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/document.hpp"
#include "platform/common/exchange/exchange.hpp"
#include "platform/common/exchange/partner.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

namespace warehouse_form {
namespace {

void showSettlements() { openSettlementsOf(DOKMAG.ID_KONTRAHENTA); }

byte hasMargins()
{
    if (!documentIs("RO")) return goOn;
    MSG_OSTRZEZENIE("Na dokumentach RO brak możliwości uruchomienia funkcji \"Specyfikacja marży\".");
    return notifyLevel;
}

}

PositionTools::PositionTools(WINDOWMANAGER& window, PositionList& list, PositionCommands& commands)
    : Component(window), list(list), commands(commands)
{
    using namespace Key;
    commands.beforeMargins = hasMargins;
    list.Marked.Only.key = 0;  // Shift+F5 imports here
    list.Rows.onKey(Shift + F5, {this, &PositionTools::importXml});
    list.Rows.onKey(Shift + F6, [this] {
        if (this->list.access().change || this->list.access().viewing) exportXml();
    });
    list.Rows.onKey(Ctrl + 'Z', {this, &PositionTools::changePrices});
    list.Rows.onKey(Ctrl + F2, [&commands] { commands.offerListPrices(DOKMAG.NUMER); });
    window.onKey(Ctrl + F5, {this, &PositionTools::importDbase});
    window.onKey(Ctrl + F6, [] { EksportDoPeltraDos(); });
    window.onKey(Ctrl + Shift + 'R', showSettlements);
}

void PositionTools::offerOperations()
{
    const auto ofDocument = [] { return ref(DOKMAG.ID_MAGAZYNU); };
    commands.offerOperations({{"1111_000_CENDOMPZ", "Grupowa zmiana domyślnej ceny sprzedaży",
                               needsIn(ofDocument, "ArtykCenES", {this, &PositionTools::setSalePrices})}});
}

void PositionTools::buildMenu(PositionReader& reader, Handler showContacts, bool withIntrastat)
{
    auto& menu = list.Rows.Popup;
    if (list.mode() != FormMode::view) {
        list.addItems(menu);
        menu.separator();
        menu.add(commands.Describe);
        menu.add("Import pozycji <Shift+F5>", {this, &PositionTools::importXml}, "import").name = "Importpozycji";
        menu.add("Eksport pozycji <Shift+F6>", {this, &PositionTools::exportXml}, "eksport").name = "Eksportpozycji";
        menu.separator();
    }
    menu.add("Kontakty kontrahenta <Ctrl+Alt+K>", std::move(showContacts), "kf_kontrahenta").name = "KontaktyKontrahenta";
    commands.addRowItems(menu, reader);
    menu.separator();
    menu.add("Grupowa zmiana ceny <Ctrl+Z>", {this, &PositionTools::changePrices}, "cen_grup").name = "Grupowazmianaceny";
    if (withIntrastat) menu.add("Grupowa zmiana intrastat", {&commands, &PositionCommands::changeIntrastat}, "cen_grup");
    commands.addSpecificationItems(menu);
    menu.add("Rozrachunki płatnika <Ctrl+Shift+R>", showSettlements, "rozlicz2");
    commands.addListItems(menu);
}

void PositionTools::prepare()
{
    auto& menu = list.Rows.Popup;
    menu.enable("Eksportpozycji", !list.Rows.empty());
    menu.enable("Importpozycji", list.access().add);
    menu.enable("Grupowazmianaceny", list.access().change);
    menu.enable("KontaktyKontrahenta", DOKMAG.ID_KONTRAHENTA > 0);
}

void PositionTools::changePrices()
{
    if (!list.access().change) return;
    if (documentIs("RO")) return MSG_OSTRZEZENIE("Dla dokumentów RO nie można zmienić ceny!");
    if (documentIs("MP") && isDeferred()) return MSG_OSTRZEZENIE("Dla dokumentów MP odłożonych w czasie nie można modyfikować ceny!");
    const decimal before = DOKMAG.WARTOSC_BRUTTO;
    if (!commands.changePrices(DOKMAG.WYCENA, DOKMAG.BRUTTO_NETTO)) return;
    if (!documentIs("WZ") || DOKMAG.ID_KONTRAHENTA == 0) return;
    if (KontrolaLimituKupieckiegoKwoty(DocumentFamily::warehouse, list.limitLifted, DOKMAG.WARTOSC_BRUTTO, before))
        PozostalyLimitKupiecki[DocumentFamily::warehouse] -= DOKMAG.WARTOSC_BRUTTO - before;
}

void PositionTools::setSalePrices()
{
    if (list.access().viewing) return MSG_OSTRZEZENIE("Operacja nie może być wykonana w trybie podglądu dokumentu!");
    if (!confirmed("Czy wykonać grupową zmianę domyślnej ceny sprzedaży dla zaznaczonych pozycji?")) return;
    chooseSalePrices(sqlText("call HX_GrupowaZmianaCenyDomPZ({},{},{})", documentId(), list.Marked.kind, GLO::ID_UZYTKOWNIKA));
}

void PositionTools::importXml()
{
    if (!list.access().add || documentIs("RO")) return;
    const auto import = [] { IMPORT_EKSPORT_POZYCJE(DocumentFamily::warehouse, documentId(), Exchange::importPositions); };
    if (list.alters(import)) list.wereAdded();
}

void PositionTools::exportXml()
{
    if (list.Rows.id() > 0 && !documentIs("RO")) IMPORT_EKSPORT_POZYCJE(DocumentFamily::warehouse, documentId(), Exchange::exportPositions);
}

void PositionTools::importDbase()
{
    if (documentId() == 0) return MSG_OSTRZEZENIE("Proszę określić typ dokumentu i wybrać kontrahenta!");
    if (!list.access().add) return;
    const auto import = [] {
        if (GLO::WARIANTDEDYKOWANY != 1) ImportZPeltraDos();
        else if (documentIs("PZ")) IMPORTFCNAPZ();
    };
    if (list.alters(import)) list.wereAdded();
    POZDMAG.clear();
    owner.select(list.Rows);
}

}
