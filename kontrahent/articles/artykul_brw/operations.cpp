// Operations on the marked articles, labels, and moving articles to the category they are dropped on.
#include "kontrahent/articles.hpp"
#include "kontrahent/articles/artykul_brw/window.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/darvone/devices.hpp"
#include "platform/folmera/labels.hpp"
#include "platform/kadris/tables/etykieta_dokumentu.hpp"
#include "platform/kadris/tables/torvan_lista_obiektow.hpp"
#include "platform/mirsalo/pickers.hpp"
#include "platform/peldor/operations.hpp"
#include "platform/peldor/slots.hpp"
#include "platform/vestran/additionalfields.hpp"
#include "platform/vestran/filters.hpp"
#include "platform/vestran/messages.hpp"
#include "platform/vestran/operations.hpp"
#include "platform/vestran/rights.hpp"
#include "platform/vestran/settings.hpp"
#include "platform/vestran/sql.hpp"

namespace ArtykulBrw {
namespace {

constexpr text printLabels = "0111_000_DRUKETY", feedCollector = "0011_000_UPDCOLL";
constexpr text blockTrade = "1111_000_BLOKART", unblockTrade = "1111_000_ODBLOKART";
constexpr text questionTitle = "TORVAN: Pytanie";
constexpr byte importPrices = 1, exportPrices = 2;
constexpr int32 barcodeNumbering = 8;

// What an operation says when nothing is marked. The first ends it without its closing slot.
constexpr text groupOfNone = "Aby wykonać operację grupową należy zaznaczyć przynajmniej jeden artykuł!";
constexpr text markOne = "Aby wykonać operację należy zaznaczyć przynajmniej jeden artykuł!";
constexpr text nothingMarked = "Brak zaznaczonych asortymentów!";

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

ref chosenLabel()
{
    GLOBALREQUEST = selectRecord;
    ETYKIETA_DOKUMENTU_BRW("7");
    return GLOBALRESPONSE == completed ? ETYD.ID_ETYKIETY : ref();
}

}

void Articles::operationsWindow()
{
    select(Rows);
    operate(OPERACJE_DODATKOWE(listKey));
}

void Articles::operate(text code)
{
    if (fromSlot || code.empty()) return;
    ref article = Rows.id();
    Marked.refresh();
    if (!runAround(code, "Przed", article) || !runOperation(code) || answered) return;
    if (code != printLabels && code != feedCollector) runAround(code, "Po", article);
    if (KASOWACZAZNACZENIEPOOPERACJIDODATKOWEJ(listKey, code) == 1) Marked.clear();
    Marked.refresh();
    Rows.reload();
    followHighlight();
    select(Rows);
}

bool Articles::runAround(text code, text phase, ref article)
{
    std::string slot = CLIP(SLOTY_PODAJKODGNIAZDAOPERACJIDODATKOWEJ(slotPrefix, listKey, code, phase));
    return slot.empty() || Slots.runSlot(slot, article);
}

std::vector<Articles::Operation> Articles::builtInOperations()
{
    return {
        {"1111_000_ROZCHWSZYST", "Rozchód całego stanu zaznaczonych", groupOfNone, &Articles::issueEverything},
        {"0011_000_AKTCENAPROD", "Przeliczenie cen zakupu produktów", "", &Articles::recomputeProducts},
        {"0111_000_MINMAXREZ_A", "Grupowa zmiana stanów min. i maks.", markOne, [] { STANYMINMAXREZGRUPOWAZMIANA(markKind); }},
        {"0011_004_DRANVIKO_sc", "", "", &DRANVIKO_SKL_CEL},
        {"0111_000_HISTZAMART1", "Historia zamówień od odbiorców", "", [] { HISTORIAZAMOWIENASORT(1); }},
        {"0111_000_HISTZAMART2", "Historia zamówień do dostawców", "", [] { HISTORIAZAMOWIENASORT(2); }},
        {"0011_000_POLADOD", "Pola dodatkowe", "", &Articles::additionalFields},
        {"0011_000_POLADODGRUP", "Grupowa zmiana pól dodatkowych", groupOfNone, &Articles::additionalFieldsOfMarked},
        {printLabels, "Drukowanie etykiet", markOne, [] { LPRNFROMKART(0); }},
        {feedCollector, "Wysłanie do kolektora danych", markOne, [] { DCOLLFROMKART("1"); }},
        {"1111_000_GENKODKRES", "Generowanie kodów kreskowych", "", &Articles::generateBarcodes},
        {"1111_000_KASKODKRES", "Kasowanie kodów kreskowych", "", &Articles::deleteBarcodes},
        {"1111_000_GRUPCENA", "Grupowa zmiana cen", nothingMarked,
         [this] { GRUPOWAZMIANACENY(markKind, Rows.id(), POBIERZPARAMKONF("s", "AlgOblCenSprz")); }},
        {"1111_000_OSTCENDOST", "Ceny zakupu z ostatniej dostawy", nothingMarked, &Articles::pricesOfLastDeliveries},
        {"1111_000_GRUPDANHAN", "Grupowa zmiana danych handlowych", nothingMarked, [] { GrupowaZmianaArt(markKind); }},
        {"1111_000_VAT22NA23", "Zmiana stawki VAT z 22% na 23%", "", &Articles::changeVat},
        {"1111_000_EXPCENEXCEL", "Eksport cen do arkusza", "", [this] { exchangePrices(exportPrices); }},
        {"1111_000_IMPCENEXCEL", "Import cen z arkusza", "", [this] { exchangePrices(importPrices); }},
        {"1111_000_IMPARTCSV", "Import artykułów z pliku CSV", "", [] { IMPORTCSV_BRW("ARTYKUL"); }},
        {"1111_000_CENA_CROSS", "Kopiowanie cen między cennikami", markOne, [this] { AKTUALIZUJ_CENY_CROSS(Rows.warehouse()); }},
        {"1111_000_LISTART", "Zaznaczenie według listy artykułów", "", &Articles::markNamedList},
        {blockTrade, "Zablokowanie obrotu", markOne, [this] { block(blockTrade); }},
        {unblockTrade, "Odblokowanie obrotu", markOne, [this] { block(unblockTrade); }}};
}

// One without a caption belongs to a special edition, which defines it by its code.
void Articles::offerBuiltInOperations()
{
    std::vector<BuiltInOperation> offered;
    for (const Operation& operation : builtInOperations())
        if (!operation.caption.empty()) offered.push_back({operation.code, operation.caption});
    offerOperations(listKey, offered);
}

bool Articles::runOperation(text code)
{
    std::vector<Operation> builtIn = builtInOperations();
    auto found = std::ranges::find(builtIn, CLIP(code), &Operation::code);
    if (found == builtIn.end()) WYKONAJOPERACJEZEWNETRZNA(listKey, code, Rows.id(), markKind);
    else if (found->withoutMarks.empty() || Marked.count() > 0) found->run(*this);
    else {
        MSG_OSTRZEZENIE(found->withoutMarks);
        return found->withoutMarks != groupOfNone;
    }
    return true;
}

void Articles::issueEverything()
{
    if (!caller.issues())
        MSG_OSTRZEZENIE("Operację tą można wykonać tylko dla zaznaczonych artykułów|przy grupowym wprowadzaniu na dokument rozchodu!");
    else if (runOrWarn("call HX_PrzygotujWszystkoDoRozchodu({}, {})", markKind, GLO::ID_UZYTKOWNIKA)) post(&Articles::choose);
}

void Articles::recomputeProducts()
{
    if (confirmed("Czy przeliczyć ceny zakupu zaznaczonych produktów zgodnie z definicją?"))
        runOrWarn("call HX_PrzeliczCeneProduktu({}, {})", markKind, GLO::ID_UZYTKOWNIKA);
}

void Articles::additionalFields()
{
    ref article = Rows.id();
    if (!article) return;
    Texts10 values;
    KLASYFIKATORY_INITUSE("Artykul", "id_artykulu", article, values);
    bool editable = POBIERZUPRAWNIENIE("EArtyk", Rows.warehouse());
    KLASYFIKATORY_OKNO("Artykul", "id_artykulu", article, values, editable ? changeRecord : FieldsMode::view);
    if (editable && GLOBALRESPONSE == completed) KLASYFIKATORY_ZAPISZ("Artykul", "id_artykulu", article, values);
}

void Articles::additionalFieldsOfMarked()
{
    Texts10 values, flags;
    KLASYFIKATORY_OKNO("Artykul", "", 0, values, FieldsMode::groupChange, &flags);
    if (GLOBALRESPONSE == completed) KLASYFIKATORY_ZAPISZ("Artykul", markedCondition(), 0, values, &flags);
}

void Articles::generateBarcodes()
{
    ref article = Rows.id();
    bool many = Marked.count() > 0;
    if ((!many && !article) || !may("EArtyk", "edytowanie")) return;
    if (!confirmed(many ? "Czy generować kody kreskowe dla zaznaczonych artykułów?"
                        : "Czy generować kod kreskowy dla artykułu " + CLIP(ART.NAZWA) + "?"))
        return;
    std::string stored = POBIERZPARAMKONF("s", "FormKodKres"), format = stored;
    FORMATKODUKRESKOWEGO(format, barcodeNumbering);
    if (GLOBALRESPONSE != completed) return;
    if (CLIP(format) != CLIP(stored)) USTAWPARAMKONF("s", "FormKodKres", CLIP(format));
    constexpr text call = "call HX_GenerujKodKreskowy({}, {}, {}, {}, {})";
    if (many ? runWaiting(sqlText(call, GLO::ID_FIRMY, 0, 0, markKind, GLO::ID_UZYTKOWNIKA))
             : runOrWarn(call, GLO::ID_FIRMY, Rows.warehouse(), article, 0, GLO::ID_UZYTKOWNIKA))
        MSG_INFORMACJA(many ? "Generowanie kodów kreskowych zostało zakończone." : "Generowanie kodu kreskowego zostało zakończone.");
}

void Articles::deleteBarcodes()
{
    ref article = Rows.id();
    bool many = Marked.count() > 0;
    if ((!many && !article) || !may("EArtyk", "edytowanie")) return;
    std::string question = many ? "Czy kasować kody kreskowe dla zaznaczonych artykułów?"
                                : "Czy kasować kod kreskowy dla artykułu " + CLIP(ART.NAZWA) + "?";
    if (MESSAGE("UWAGA!|Ta operacja jest nieodwracalna!||" + question, questionTitle, ICON::WARNING, BUTTON::YES + BUTTON::NO, BUTTON::NO)
        != BUTTON::YES)
        return;
    if (!many) runOrWarn("call HX_KasujKodKreskowy({}, {}, 0, 0)", Rows.warehouse(), article);
    else if (runWaiting(sqlText("call HX_KasujKodKreskowy({}, 0, {}, {})", Rows.warehouse(), markKind, GLO::ID_UZYTKOWNIKA)))
        MSG_INFORMACJA("Kasowanie kodów kreskowych zostało zakończone.");
}

void Articles::pricesOfLastDeliveries()
{
    if (confirmed("Czy wykonać aktualizację ceny zakupu dla zaznaczonych asortymentów?")
        && runOrWarn("call HX_AktualizujCeneZOstatniejDostawy({}, {})", GLO::ID_UZYTKOWNIKA, markKind))
        MSG_INFORMACJA("Aktualizacja została zakończona pomyślnie.");
}

void Articles::changeVat()
{
    if (Message_VAT("Czy zmienić stawkę vat z 22% na 23% dla wszystkich asortymentów, we wszystkich magazynach? "
                    "(więcej o zmianach stawek VAT w pomocy programu - naciśnij F1)", questionTitle, ICON::WARNING,
                    std::to_string(BUTTON::YES + BUTTON::NO), BUTTON::NO) != BUTTON::YES)
        return;
    constexpr int32 gross = 1, net = 2;
    int32 recomputed = MESSAGE("Zmiana stawki VAT powoduje konieczność przeliczenia cen sprzedaży i zakupu.|"
                               "Wybierz które ceny zostana przeliczone:", questionTitle, ICON::WARNING, "&Brutto|&Netto|&Anuluj");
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
                     " where INDEKS_KATALOGOWY<>'' and ID_ARTYKULU in (" + elements + "))";
    ZAZNACZALLSQL(markKind, sqlText("select A.ID_ARTYKULU from ARTYKUL A where A.ID_MAGAZYNU={}", Rows.warehouse()) + " and (" + condition + ")",
                  "A.ID_ARTYKULU");
    Marked.refresh();
    if (Marked.count() > 0) Marked.showOnly(true);
}

void Articles::block(text code)
{
    ref article = Rows.id();
    if (!article) return;
    WYKONAJOPERACJE(listKey, code, markKind, article);
    EXECSQLWIN(sqlText("call HX_SynchroArtykuly({}, {}, {}, {})", GLO::ID_FIRMY, Rows.warehouse(), GLO::ID_UZYTKOWNIKA, markKind));
}

bool Articles::takeLabelItem(text name)
{
    if (name == "PrzypiszE" || name == "PrzypiszZE") setLabel(true, name.ends_with("ZE"));
    else if (name == "SkasujE" || name == "SkasujZE") setLabel(false, name.ends_with("ZE"));
    else if (name == "FiltrujE") Rows.setFilter("A.ID_ETYKIETY>0", byLabel);
    else if (name == "SzukajEKasuj") drop({byLabel});
    else if (name != "SzukajE") return false;
    else if (ref label = chosenLabel()) Rows.setFilter(sqlText("A.ID_ETYKIETY={}", label), byLabel);
    return true;
}

void Articles::setLabel(bool assign, bool ofMarked)
{
    ref article = Rows.id();
    if (ofMarked ? Marked.count() == 0 : !article) return;
    if (!POBIERZUPRAWNIENIE("DEtykietyArtyk"))
        return MSG_OSTRZEZENIE(std::string("Brak uprawnień do ") + (assign ? "dodawania" : "usuwania") + " etykiet dla artykułów!");
    ref label = assign ? chosenLabel() : ref();
    if (assign && !label) return;
    runOrWarn(sqlText("update ARTYKUL set ID_ETYKIETY={} where ", label) + (ofMarked ? markedCondition() : sqlText("ID_ARTYKULU={}", article)));
    Rows.reload();
}

void Articles::dropped()
{
    ref article = Rows.id();
    const TreeNode target = Categories.chosen() ? *Categories.chosen() : TreeNode();
    Categories.load(Rows.warehouse());               // the highlight returns to the category that the list shows
    if (fromSlot || !article || !target.ID || !may("EArtyk", "edytowanie")) return;
    if (Categories.flatInFront()) moveToCategory(article, target);
    else moveToBranch(article, target);
    Rows.reload();
    followHighlight();
}

void Articles::moveToCategory(ref article, const TreeNode& category)
{
    bool all = Marked.marked(article);
    if (all && !confirmed("Czy wszystkie zaznaczone artykuły przenieść do kategorii " + category.NAZWA + "?")) return;
    bool renumber = confirmed("Czy po przypisaniu do nowej kategorii nadać nowe numery katalogowe i handlowe?");
    runOrWarn("call HX_ZmienKategorie({}, {}, {}, {}, {}, {}, {})", Rows.warehouse(), article, category.ID, GLO::ID_UZYTKOWNIKA,
              all ? markKind : 0, renumber, TODAY());
}

void Articles::moveToBranch(ref article, const TreeNode& branch)
{
    if (!runSql(sqlText("call HX_KontrolaKatTree({}, {})", GLO::ID_FIRMY, branch.ID))) {
        std::string objection = FILEERRORMSG();
        if (!contains(objection, "?")) return MSG_OSTRZEZENIE(objection);
        if (confirmed(objection)) return;
    }
    bool all = Marked.marked(article);
    if (all && !confirmed("Czy wszystkie zaznaczone artykuły przenieść do kategorii wielopoziomowej " + branch.NAZWA + "?")) return;
    runOrWarn("call HX_TreeZmienKategorie({}, {}, {}, {}, {})", Rows.warehouse(), article, branch.ID, GLO::ID_UZYTKOWNIKA, all ? markKind : 0);
}

}
