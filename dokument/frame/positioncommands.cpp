#include "dokument/frame/positioncommands.hpp"
#include "dokument/analyses.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/positionreader.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/extensions/operations.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

namespace {

constexpr text positionTable = "Pozycja_dokumentu_magazynowego";

// What the windows and procedures called here name a family by.
struct Names {
    text list, slots;
    CompanyRight columnsRight;
    text customerOrders, supplierOrders, articleList, barcodes;
    int32 allPositions;
    Specified specified;
    CodesOf instanceCodes;
    IntrastatOf intrastat;
    WarehouseOrCommercial repriced;
};
constexpr Names ofWarehouse{.list = "POZ_DOKMAG",
                            .slots = "XGMO",
                            .columnsRight = "KonfKolDokMag",
                            .customerOrders = "1111_000_PLANODBPDM",
                            .supplierOrders = "0111_000_PLANDSTPDM",
                            .articleList = "1111_000_LISTAZPOZDM",
                            .barcodes = "1111_000_GENKODKRES",
                            .allPositions = MarkKind::allWarehousePositions,
                            .specified = Specified::warehouseDocument,
                            .instanceCodes = CodesOf::warehousePosition,
                            .intrastat = IntrastatOf::warehouseDocument,
                            .repriced = WarehouseOrCommercial::warehouse};
constexpr Names ofCommercial{.list = "POZ_DOKHAN",
                             .slots = "XGHO",
                             .columnsRight = "KonfKolDokHandl",
                             .customerOrders = "1111_000_PLANODBPDH",
                             .supplierOrders = "0111_000_PLANDSTPDH",
                             .articleList = "1111_000_LISTAZPOZDH",
                             .barcodes = "1111_000_GENKODKRESH",
                             .allPositions = MarkKind::allCommercialPositions,
                             .specified = Specified::invoice,
                             .instanceCodes = CodesOf::commercialPosition,
                             .intrastat = IntrastatOf::invoice,
                             .repriced = WarehouseOrCommercial::commercial};
const Names& namesOf(const PositionList& list) { return list.ofWarehouse() ? ofWarehouse : ofCommercial; }

}

PositionCommands::PositionCommands(WINDOWMANAGER& window, PositionList& list)
    : Component(window), Operations(window, list.Rows, list.Marked, namesOf(list).list, namesOf(list).slots), list(list)
{
    using namespace Key;
    Browse& rows = list.Rows;
    rows.onKey(Shift + F2, {this, &PositionCommands::showArticle});
    rows.onKey(Ctrl + 'E', {this, &PositionCommands::showInstanceCodes});
    rows.onKey(Ctrl + 'H', {this, &PositionCommands::showHistory});
    rows.onKey(Ctrl + 'S', {this, &PositionCommands::showQuantities});
    rows.onKey(Ctrl + Shift + 'G', {this, &PositionCommands::editMarkedFields});
    rows.onKey(Ctrl + Shift + 'M', {this, &PositionCommands::showMargins});
    rows.onKey(Ctrl + Shift + 'P', {this, &PositionCommands::editFields});
    if (list.ofWarehouse()) rows.onKey(Ctrl + 'A', {this, &PositionCommands::showLinked});
}

void PositionCommands::open() { Tables.hidden = SPRAWDZTABELEDODATKOWE(positionTable) <= 0; }

void PositionCommands::prepare()
{
    Describe.disabled = Tables.disabled = !list.onRow();
    Operations.Choose.disabled = list.document() == 0 || list.access().viewing;
    for (text name :
         {"Kodyegzemplarzowe", "Listapowiazanychpozycji", "Podgladpozycjiasortymentowej", "Historiaprzychodowirozchodowpozycji"})
        list.Rows.Popup.enable(name, !list.Rows.empty());
}

void PositionCommands::offerOperations(std::vector<ListOperations::BuiltIn> own)
{
    constexpr byte fromCustomers = 1, toSuppliers = 2;
    const Names& names = namesOf(list);
    auto orders = [this](byte which) { return [this, which] { PokazHistorieZamowienArtykulu(list.highlightedArticle(), which); }; };
    auto listArticles = [this] { UTWORZLISTEARTYKULOWZPOZDOK(list.family(), list.document(), list.Marked.kind); };
    own.insert(own.begin(),
               {{names.customerOrders, "Planowane odbiory artykułu", actingOn(ActsOn::highlighted, everybody(orders(fromCustomers)))},
                {names.supplierOrders, "Planowane dostawy artykułu", actingOn(ActsOn::highlighted, everybody(orders(toSuppliers)))}});
    own.push_back({names.articleList, "Utwórz listę artykułów z zaznaczonych pozycji", everybody(listArticles)});
    own.push_back({names.barcodes, "Generuj kody kreskowe",
                   needsIn([this] { return list.warehouse(); }, "EArtyk", {this, &PositionCommands::makeBarcodes})});
    Operations.parent = list.documentField();
    Operations.withoutButton = !isEditing(list.mode());
    Operations.permits = [this, &names](text code) {
        if (list.ofWarehouse() || !list.access().viewing || code == names.customerOrders || code == names.supplierOrders) return goOn;
        MSG_OSTRZEZENIE("Operacja nie może być wykonana w trybie podglądu dokumentu!");
        return notifyLevel;
    };
    Operations.finished = {&list, &PositionList::refresh};
    Operations.offer(std::move(own));
}

void PositionCommands::addInstanceCodesItem(POPUPCLASS& menu)
{
    menu.add("Kody egzemplarzowe <Ctrl+E>", {this, &PositionCommands::showInstanceCodes}, "kod_egzemplarzowy").name = "Kodyegzemplarzowe";
}

void PositionCommands::addRowItems(POPUPCLASS& menu, PositionReader& reader)
{
    addInstanceCodesItem(menu);
    reader.addItems(menu);
    menu.add("Pola dodatkowe pozycji <Ctrl+Shift+P>", {this, &PositionCommands::editFields}, "pola_dodat");
    menu.add("Grupowa zmiana pól dodatkowych <Ctrl+Shift+G>", {this, &PositionCommands::editMarkedFields}, "pola_dodat_zmiana");
    menu.separator();
    list.Filter.addItems(menu);
    menu.separator();
    addArticleItems(menu);
    menu.separator();
    list.Marked.addItems(menu);
}

void PositionCommands::addArticleItems(POPUPCLASS& menu)
{
    const text linked = list.ofWarehouse() ? "Lista powiązanych pozycji <Ctrl+A>" : "Lista powiązanych pozycji";
    menu.add(linked, {this, &PositionCommands::showLinked}, "powiazane_pozycje").name = "Listapowiazanychpozycji";
    menu.add("Podgląd pozycji asortymentowej <Shift+F2>", {this, &PositionCommands::showArticle}, "podgl_pozycji_asort").name =
        "Podgladpozycjiasortymentowej";
    menu.add("Historia przychodów i rozchodów pozycji <Ctrl+H>", {this, &PositionCommands::showHistory}, "przychrozch").name =
        "Historiaprzychodowirozchodowpozycji";
}

void PositionCommands::addSpecificationItems(POPUPCLASS& menu)
{
    menu.add("Specyfikacja ilościowa <Ctrl+S>", {this, &PositionCommands::showQuantities}, "specilosc");
    menu.add("Specyfikacja marży <Ctrl+Shift+M>", {this, &PositionCommands::showMargins}, "marza");
}

void PositionCommands::addListItems(POPUPCLASS& menu)
{
    Operations.addTo(menu);
    menu.separator();
    menu.add(
        "Eksport do Excela", [this] { EXPORTBROWSERTOEXCEL(list.Rows); }, "export");
    menu.add(
        "Konfiguracja kolumn", [this] { configureColumns(list.Rows, namesOf(list).columnsRight); }, "_konfkol");
}

void PositionCommands::describe()
{
    const byte request = list.access().describe ? 0 : viewRecord;
    if (completes(request, OPIS_POZYCJI_UPD, list.Marked.any() ? list.Marked.kind : 0) && request != viewRecord) list.wereDescribed();
    owner.select(list.Rows);
}

void PositionCommands::editFields()
{
    if (list.Rows.id() > 0 && POLA_DODATKOWE_POZ_MAG(list.Rows.id(), list.access().viewing ? viewRecord : changeRecord))
        list.wereDescribed();
}

void PositionCommands::editMarkedFields()
{
    if (list.access().viewing) return MSG_OSTRZEZENIE("W trybie podglądu brak możliwości grupowej zmiany pól dodatkowych pozycji!");
    if (!list.Marked.any()) return MSG_OSTRZEZENIE("Proszę zaznaczyć przynajmniej jedną pozycję dokumentu!");
    if (editFieldsOfMarked(positionTable, "id_poz_dok_mag", list.Marked)) list.wereDescribed();
}

void PositionCommands::openTables() { openTablesOfPosition(positionTable, list.Rows, POZDOKMAGV, byte(list.mode())); }

void PositionCommands::showLinked()
{
    if (list.Rows.id() > 0) POWIAZANEPOZYCJE(std::string(POZDOKMAGV.RODZAJ_POZYCJI), list.Rows.id());
}

void PositionCommands::showInstanceCodes()
{
    const ref position = list.Rows.id();
    if (!position) return;
    KODY_EGZEMPLARZOWE_BRW(position, namesOf(list).instanceCodes, byte(list.mode()));
    if (one<bool>("select top 1 1 from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG={} and FLAGA_STANU<>EditState::atRest", position))
        list.wereDescribed();
}

void PositionCommands::showQuantities()
{
    if (list.document() > 0) SpecyfikacjaJednostek(namesOf(list).specified, list.document());
}

void PositionCommands::showMargins()
{
    if (list.Rows.id() > 0 && !beforeMargins(owner)) SpecyfikacjaMarzy(namesOf(list).specified, list.document(), 0, list.Rows.orderText());
}

void PositionCommands::makeBarcodes()
{
    const ref article = list.highlightedArticle();
    generateBarcodes(list.warehouse(), list.Marked, article, CLIP(POZDOKMAGV.NAZWA));
}

void PositionCommands::setListPrices(bool all)
{
    if (runOrWarn("call WU_UstawCenyAktualneDM_DH({},{},{},{},{})", list.document(), GLO::ID_UZYTKOWNIKA, namesOf(list).repriced,
                  all ? 0 : list.Marked.kind, list.contractor()))
        list.wereRepriced();
}

void PositionCommands::offerListPrices(text documentNumber)
{
    if (!list.Marked.any() || !list.access().change || (list.mode() == FormMode::change && !mayReprice(list.family()))) return;
    if (confirmed("Czy zmienić ceny na zaznaczonych pozycjach dokumentu nr " + CLIP(documentNumber) + " na aktualne z cennika?"))
        setListPrices(false);
}

bool PositionCommands::changePrices(text valuation, text calculationMode)
{
    if (!list.any()) return false;
    GRUPOWAZMIANACENY(list.Marked.any() ? list.Marked.kind : namesOf(list).allPositions, list.document(), valuation, calculationMode);
    if (GLOBALRESPONSE != completed) return false;
    list.wereRepriced();
    return true;
}

void PositionCommands::changeIntrastat()
{
    if (!list.any()) return;
    GRUPOWAZMIANAINTRASTAT(list.document(), list.Marked.kind, list.Marked.any(), namesOf(list).intrastat);
    if (GLOBALRESPONSE == completed) list.wereDescribed();
}
