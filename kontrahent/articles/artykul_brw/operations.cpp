// Operations on the marked articles, and moving articles to the category they are dropped on.
#include "platform/services/operations.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/common/devices/collector.hpp"
#include "platform/common/dialogs/fieldsofrow.hpp"
#include "platform/common/dialogs/groupchange.hpp"
#include "platform/common/printouts/labels.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/articlerights.hpp"
#include "platform/services/filters.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/torvan_lista_obiektow.hpp"

namespace article_list {
namespace {

constexpr text blockTrade = "1111_000_BLOKART", unblockTrade = "1111_000_ODBLOKART";
constexpr text questionTitle = "TORVAN: Pytanie";
constexpr byte importPrices = 1, exportPrices = 2;

constexpr ListOperations::WithoutMarks groupOfNone{"Aby wykonać operację grupową należy zaznaczyć przynajmniej jeden artykuł!", true},
    markOne{"Aby wykonać operację należy zaznaczyć przynajmniej jeden artykuł!"}, nothingMarked{"Brak zaznaczonych asortymentów!"};

std::string markedCondition() { return "id_artykulu in (" + markedSelect(markKind) + ")"; }

bool runWaiting(const std::string& call)
{
    {
        PleaseWait wait("Artykuły", "Proszę czekać. Trwa wykonanie ...");
        if (runSql(call)) return true;
    }
    MSG_OSTRZEZENIE(FILEERRORMSG());
    return false;
}

}

void Articles::offerOperations()
{
    Operations.Choose.hidden = fromSlot;
    Operations.finished = &Articles::reread;
    const auto inList = [this](text right, Handler run) { return needsIn([this] { return Rows.warehouse(); }, right, std::move(run)); };
    Operations.offer({
        {"1111_000_ROZCHWSZYST", "Rozchód całego stanu zaznaczonych", everybody(&Articles::issueEverything), groupOfNone},
        {"0011_000_AKTCENAPROD", "Przeliczenie cen zakupu produktów", inList("ArtykCenEZ", &Articles::recomputeProducts)},
        {"0111_000_MINMAXREZ_A", "Grupowa zmiana stanów min. i maks.",
         inList("ArtykStanMinMaxRez", [] { STANYMINMAXREZGRUPOWAZMIANA(markKind); }), markOne},
        {"0011_004_DRANVIKO_sc", "Stan na składzie celnym", actingOn(ActsOn::highlighted, everybody(&DRANVIKO_SKL_CEL))},
        {"0111_000_HISTZAMART1", "Historia zamówień od odbiorców",
         actingOn(ActsOn::highlighted, everybody([] { HISTORIAZAMOWIENASORT(1); }))},
        {"0111_000_HISTZAMART2", "Historia zamówień do dostawców",
         actingOn(ActsOn::highlighted, everybody([] { HISTORIAZAMOWIENASORT(2); }))},
        {"0011_000_POLADOD", "Pola dodatkowe", actingOn(ActsOn::highlighted, inList("OArtyk", &Articles::additionalFields))},
        {"0011_000_POLADODGRUP", "Grupowa zmiana pól dodatkowych", inList("EArtyk", &Articles::additionalFieldsOfMarked), groupOfNone},
        {"0111_000_DRUKETY", "Drukowanie etykiet", everybody([] { LPRNFROMKART(0); }), markOne, false},
        {"0011_000_UPDCOLL", "Wysłanie do kolektora danych", everybody(&Articles::sendToCollector), markOne, false},
        {"1111_000_GENKODKRES", "Generowanie kodów kreskowych", inList("EArtyk", &Articles::generateBarcodes)},
        {"1111_000_KASKODKRES", "Kasowanie kodów kreskowych", inList("EArtyk", &Articles::deleteBarcodes)},
        {"1111_000_GRUPCENA", "Grupowa zmiana cen",
         inList("ArtykCenES", [this] { GRUPOWAZMIANACENY(markKind, Rows.id(), POBIERZPARAMKONF("s", "AlgOblCenSprz")); }), nothingMarked},
        {"1111_000_OSTCENDOST", "Ceny zakupu z ostatniej dostawy", inList("ArtykCenEZ", &Articles::pricesOfLastDeliveries), nothingMarked},
        {"1111_000_GRUPDANHAN", "Grupowa zmiana danych handlowych", inList("EArtyk", [] { GrupowaZmianaArt(markKind); }), nothingMarked},
        {"1111_000_VAT22NA23", "Zmiana stawki VAT z 22% na 23%", actingOn(ActsOn::nothing, inList("EArtyk", &Articles::changeVat))},
        {"1111_000_EXPCENEXCEL", "Eksport cen do arkusza", inList("ArtykCenSprz", [this] { exchangePrices(exportPrices); })},
        {"1111_000_IMPCENEXCEL", "Import cen z arkusza", inList("ArtykCenES", [this] { exchangePrices(importPrices); })},
        {"1111_000_IMPARTCSV", "Import artykułów z pliku CSV", actingOn(ActsOn::nothing, inList("DArtyk", &IMPORTCSV_BRW))},
        {"1111_000_CENA_CROSS", "Kopiowanie cen między cennikami",
         inList("ArtykCenES", [this] { AKTUALIZUJ_CENY_CROSS(Rows.warehouse()); }), markOne},
        {"1111_000_LISTART", "Zaznaczenie według listy artykułów", actingOn(ActsOn::nothing, everybody(&Articles::markNamedList))},
        {blockTrade, "Zablokowanie obrotu", inList("BlokArt", [this] { block(blockTrade); }), markOne},
        {unblockTrade, "Odblokowanie obrotu", inList("BlokArt", [this] { block(unblockTrade); }), markOne},
    });
}

bool Articles::maySeeStock()
{
    constexpr text refusal = "Brak uprawnień na oglądanie stanów artykułów!";
    if (!mayOrWarned("ArtykOgladStanow", refusal, Rows.warehouse())) return false;
    return Rows.rights().stock || refused(refusal);  // while stock is being taken
}

// The quantities on the document would tell the stock.
void Articles::issueEverything()
{
    if (!caller.issues())
        MSG_OSTRZEZENIE("Operację tą można wykonać tylko dla zaznaczonych artykułów|przy grupowym wprowadzaniu na dokument rozchodu!");
    else if (maySeeStock()) post(&Articles::chooseWholeStock);
}

// Only who has agreed gives the marks their quantities, in place of typed ones.
void Articles::chooseWholeStock()
{
    Chosen chosen{.article = Rows.id()};
    if (!mayChoose(chosen) || !runOrWarn("call HX_PrzygotujWszystkoDoRozchodu({}, {})", markKind, GLO::ID_UZYTKOWNIKA)) return;
    ODZNACZALLSQL(quantityKind);
    Marked.refresh();
    if (Marked.count() == 0) return MSG_OSTRZEZENIE("Zaznaczone artykuły nie mają wolnego stanu!");
    answer(chosen, false);
}

// The collector's file keeps to the ordinary right, but cannot know that stock is being taken.
void Articles::sendToCollector()
{
    if (!caller.takesStock() || maySeeStock()) DCOLLFROMKART("1");
}

void Articles::recomputeProducts()
{
    if (!permittedIn(warehousesOfArticles(markKind), "ArtykCenEZ")) return;
    if (confirmed("Czy przeliczyć ceny zakupu zaznaczonych produktów zgodnie z definicją?"))
        runOrWarn("call HX_PrzeliczCeneProduktu({}, {})", markKind, GLO::ID_UZYTKOWNIKA);
}

void Articles::additionalFields()
{
    ref article = Rows.id();
    if (!article) return;
    if (editFieldsOfRow("Artykul", article, may("EArtyk", Rows.warehouse()) ? changeRecord : viewRecord))
        runOrWarn("call WU_SynchroArtykuly({}, 2)", article);
}

void Articles::additionalFieldsOfMarked()
{
    if (!mayEditMarked()) return;
    Texts10 values, flags;
    KLASYFIKATORY_OKNO("Artykul", "", 0, values, FieldsMode::groupChange, &flags);
    if (GLOBALRESPONSE != completed || !KLASYFIKATORY_ZAPISZ("Artykul", markedAndFree("ID_ARTYKULU", markKind), 0, values, &flags)) return;
    runOrWarn("call HX_SynchroArtykuly({}, {}, {}, {})", GLO::ID_FIRMY, Rows.warehouse(), GLO::ID_UZYTKOWNIKA, markKind);
    tellSkipped("ARTYKUL", "ID_ARTYKULU", markKind);
}

void Articles::generateBarcodes()
{
    ref article = Rows.id();
    bool many = Marked.count() > 0;
    if ((!many && !article) || !mayEditMarked()) return;
    if (!confirmed(many ? "Czy generować kody kreskowe dla zaznaczonych artykułów?"
                        : "Czy generować kod kreskowy dla artykułu " + CLIP(ART.NAZWA) + "?"))
        return;
    if (!confirmBarcodeFormat()) return;
    constexpr text call = "call HX_GenerujKodKreskowy({}, {}, {}, {}, {})";
    if (many ? runWaiting(sqlText(call, GLO::ID_FIRMY, 0, 0, markKind, GLO::ID_UZYTKOWNIKA))
             : runOrWarn(call, GLO::ID_FIRMY, Rows.warehouse(), article, 0, GLO::ID_UZYTKOWNIKA))
        MSG_INFORMACJA(many ? "Generowanie kodów kreskowych zostało zakończone." : "Generowanie kodu kreskowego zostało zakończone.");
}

void Articles::deleteBarcodes()
{
    ref article = Rows.id();
    bool many = Marked.count() > 0;
    if ((!many && !article) || !mayEditMarked()) return;
    std::string question =
        many ? "Czy kasować kody kreskowe dla zaznaczonych artykułów?" : "Czy kasować kod kreskowy dla artykułu " + CLIP(ART.NAZWA) + "?";
    if (MESSAGE("UWAGA!|Ta operacja jest nieodwracalna!||" + question, questionTitle, ICON::WARNING, BUTTON::YES + BUTTON::NO, BUTTON::NO)
        != BUTTON::YES)
        return;
    if (!many) runOrWarn("call HX_KasujKodKreskowy({}, {}, 0, 0)", Rows.warehouse(), article);
    else if (runWaiting(sqlText("call HX_KasujKodKreskowy({}, 0, {}, {})", Rows.warehouse(), markKind, GLO::ID_UZYTKOWNIKA)))
        MSG_INFORMACJA("Kasowanie kodów kreskowych zostało zakończone.");
}

void Articles::pricesOfLastDeliveries()
{
    if (!permittedIn(warehousesOfArticles(markKind), "ArtykCenEZ")) return;
    if (confirmed("Czy wykonać aktualizację ceny zakupu dla zaznaczonych asortymentów?")
        && runOrWarn("call HX_AktualizujCeneZOstatniejDostawy({}, {})", GLO::ID_UZYTKOWNIKA, markKind))
        MSG_INFORMACJA("Aktualizacja została zakończona pomyślnie.");
}

void Articles::changeVat()
{
    if (!permittedIn(warehousesOfCompany(), "EArtyk", "Brak uprawnień na edytowanie artykułów!")) return;
    if (Message_VAT("Czy zmienić stawkę vat z 22% na 23% dla wszystkich asortymentów, we wszystkich magazynach? "
                    "(więcej o zmianach stawek VAT w pomocy programu - naciśnij F1)",
                    questionTitle, ICON::WARNING, std::to_string(BUTTON::YES + BUTTON::NO), BUTTON::NO)
        != BUTTON::YES)
        return;
    constexpr int32 gross = 1, net = 2;
    int32 recomputed = MESSAGE("Zmiana stawki VAT powoduje konieczność przeliczenia cen sprzedaży i zakupu.|"
                               "Wybierz które ceny zostana przeliczone:",
                               questionTitle, ICON::WARNING, "&Brutto|&Netto|&Anuluj");
    if (recomputed != gross && recomputed != net) return;
    EXECSQLWIN(sqlText("call HX_ZmienVAT({}, '22', '23', {})", GLO::ID_FIRMY, recomputed == gross ? "Brutto" : "Netto"),
               "Proszę czekać. Trwa aktualizacja asortymentu i cenników...",
               "Czas zakończenia uzależniony jest od ilości magazynów i asortymentów w każdym z nich.");
    refresh();
}

void Articles::exchangePrices(byte direction)
{
    PARAMETRYRPORTUG = {};
    if (Marked.count() > 0) PARAMETRYRPORTUG.WARUNEK = "a." + markedCondition();
    else PARAMETRYRPORTUG.FILTR = "+" + Rows.condition();
    IMPORTEKSPORTCENEXCEL(direction);
}

void Articles::markNamedList()
{
    LISTY_OBIEKTOW("102", "4", "", Rows.warehouse());
    if (GLOBALRESPONSE != completed) return;
    std::string elements = sqlText("select ID_ELEMENTU from TORVAN_ELEMENTY_LISTY_OBIEKTOW where ID_LISTY={}", MLO.ID_LISTY);
    std::string condition = "A.ID_ARTYKULU in (" + elements + ")";
    if (!MLO.ID_MAGAZYNU)
        condition += " or A.INDEKS_KATALOGOWY in (select INDEKS_KATALOGOWY from ARTYKUL"
                     " where INDEKS_KATALOGOWY<>'' and ID_ARTYKULU in ("
                     + elements + "))";
    std::string ofWarehouse = sqlText("select A.ID_ARTYKULU from ARTYKUL A where A.ID_MAGAZYNU={}", Rows.warehouse());
    ZAZNACZALLSQL(markKind, ofWarehouse + " and (" + condition + ")", "A.ID_ARTYKULU");
    Marked.refresh();
    if (Marked.count() > 0) Marked.showOnly(true);
}

void Articles::block(text code)
{
    ref article = Rows.id();
    if (!article || !permittedIn(warehousesOfArticles(markKind, article), rightOfColumn("ARTYKUL", "ZABLOKOWANY"))) return;
    WYKONAJOPERACJE("ART_BRW", code, markKind, article);
    EXECSQLWIN(sqlText("call HX_SynchroArtykuly({}, {}, {}, {})", GLO::ID_FIRMY, Rows.warehouse(), GLO::ID_UZYTKOWNIKA, markKind));
}

void Articles::dropped()
{
    ref article = Rows.id();
    const TreeNode target = Categories.chosen() ? *Categories.chosen() : TreeNode();
    Categories.load(Rows.warehouse());  // the highlight returns to the category that the list shows
    if (fromSlot || !article || !target.ID || !(Marked.marked(article) ? Marked.meant() && mayEditMarked() : mayEdit())) return;
    if (Categories.flatInFront()) moveToCategory(article, target);
    else moveToBranch(article, target);
    reread();
}

void Articles::moveToCategory(ref article, const TreeNode& category)
{
    bool all = Marked.marked(article);
    if (all && !confirmed("Czy wszystkie zaznaczone artykuły przenieść do kategorii " + category.NAZWA + "?")) return;
    if (lossOfPricesRefused(category.ID, all ? "(" + markedSelect(markKind) + ")" : sqlText("({})", article))) return;
    bool renumber = confirmed("Czy po przypisaniu do nowej kategorii nadać nowe numery katalogowe i handlowe?");
    runOrWarn("call HX_ZmienKategorie({}, {}, {}, {}, {}, {}, {})", Rows.warehouse(), article, category.ID, GLO::ID_UZYTKOWNIKA,
              all ? markKind : 0, renumber, TODAY());
}

void Articles::moveToBranch(ref article, const TreeNode& branch)
{
    if (branchRefused(branch.ID)) return;
    bool all = Marked.marked(article);
    if (all && !confirmed("Czy wszystkie zaznaczone artykuły przenieść do kategorii wielopoziomowej " + branch.NAZWA + "?")) return;
    runOrWarn("call HX_TreeZmienKategorie({}, {}, {}, {}, {})", Rows.warehouse(), article, branch.ID, GLO::ID_UZYTKOWNIKA,
              all ? markKind : 0);
}

}
