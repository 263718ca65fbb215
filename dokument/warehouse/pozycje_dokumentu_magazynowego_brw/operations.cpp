// What the popup, the keys and the buttons do with the highlighted or the marked positions.
#include "dokument/analyses.hpp"
#include "dokument/warehouse/pozycje_dokumentu_magazynowego_brw/form.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/services/peldor/tables.hpp"
#include "platform/services/vestran/additionalfields.hpp"
#include "platform/services/vestran/desktop.hpp"
#include "platform/siblings/jurmel/exchange.hpp"
#include "platform/siblings/savorn/partner.hpp"
#include "platform/tables/artykul.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_form {
namespace {

constexpr byte specifiedWarehouseDocument = 2;  // as the specifications of quantities and margins count
constexpr int32 barcodeNumbering = 8, exportPositions = 0, importPositions = 1;

bool barcodeFormatAgreed()
{
    const auto stored = POBIERZPARAMKONF("s", "FormKodKres");
    auto format = stored;
    FORMATKODUKRESKOWEGO(format, barcodeNumbering);
    if (GLOBALRESPONSE != completed) return false;
    if (format != stored) USTAWPARAMKONF("s", "FormKodKres", format);
    return true;
}

bool barcodeGenerated(ref article)
{
    return runOrWarn("call HX_GenerujKodKreskowy({},{},{},0,{})", GLO::ID_FIRMY, DOKMAG.ID_MAGAZYNU, article, GLO::ID_UZYTKOWNIKA);
}

bool barcodesOfMarkedGenerated()
{
    PleaseWait wait("Generowanie kodów kreskowych", "Proszę czekać. Trwa wykonanie ...");
    return runOrWarn("call HX_GenerujKodKreskowy({},0,0,{},{})", GLO::ID_FIRMY, positionMarks, GLO::ID_UZYTKOWNIKA);
}

}

void Form::describePositions()
{
    GLOBALREQUEST = viewing() || fiscal ? viewRecord : 0;
    OPIS_POZYCJI_UPD(marks.empty() ? 0 : positionMarks);
    if (GLOBALRESPONSE == completed && !viewing()) {
        documentChanged = true;
        Positions.reload();
    }
    select(Positions);
}

void Form::editPositionFields()
{
    if (Positions.id() == 0 || !POLA_DODATKOWE_POZ_MAG(Positions.id(), viewing() ? viewRecord : changeRecord)) return;
    documentChanged = true;
    Positions.reload();
}

void Form::editMarkedFields()
{
    if (viewing()) return MSG_OSTRZEZENIE("W trybie podglądu brak możliwości grupowej zmiany pól dodatkowych pozycji!");
    if (marks.empty()) return MSG_OSTRZEZENIE("Proszę zaznaczyć przynajmniej jedną pozycję dokumentu!");
    Texts10 values, flags;
    KLASYFIKATORY_OKNO(positionTable, "id_poz_dok_mag", 0, values, FieldsMode::groupChange, &flags);
    if (GLOBALRESPONSE != completed) return;
    documentChanged |= KLASYFIKATORY_ZAPISZ(positionTable, "id_poz_dok_mag in (" + markedSelect(positionMarks) + ")", 0, values, &flags);
    Positions.reload();
}

void Form::openTables()
{
    const auto listed = "FROM POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V A WHERE " + Positions.condition() + " ORDER BY " + Positions.orderSql();
    const Field sortedBy = Positions.sorts[std::size_t(Positions.sortNumber() - 1)].fields.front();
    TABELE_DODATKOWE(positionTable, Positions.id(), byte(mode), listed, POZDOKMAGV.record().nameOf(sortedBy));
}

void Form::offerOperations()
{
    Operations.parent = DOKMAG.ID_DOK_MAGAZYNOWEGO;
    Operations.withoutButton = viewing();
    Operations.finished = &Form::refreshPositions;
    Operations.offer({{"1111_000_PLANODBPDM", "Planowane odbiory artykułu", &Form::showCustomerOrders},
                      {"0111_000_PLANDSTPDM", "Planowane dostawy artykułu", &Form::showSupplierOrders},
                      {"1111_000_CENDOMPZ", "Grupowa zmiana domyślnej ceny sprzedaży", &Form::setSalePrices},
                      {"1111_000_LISTAZPOZDM", "Utwórz listę artykułów z zaznaczonych pozycji", &Form::listArticles},
                      {"1111_000_GENKODKRES", "Generuj kody kreskowe", &Form::generateBarcodes}});
}

void Form::showCustomerOrders() { PokazHistorieZamowienArtykulu(highlightedArticle(), 1); }
void Form::showSupplierOrders() { PokazHistorieZamowienArtykulu(highlightedArticle(), 2); }
void Form::listArticles() { UTWORZLISTEARTYKULOWZPOZDOK(warehouseFamily, documentId(), positionMarks); }

void Form::setSalePrices()
{
    if (confirmed("Czy wykonać grupową zmianę domyślnej ceny sprzedaży dla zaznaczonych pozycji?"))
        runOrWarn("call HX_GrupowaZmianaCenyDomPZ({},{},{})", documentId(), positionMarks, GLO::ID_UZYTKOWNIKA);
}

ref Form::highlightedArticle()
{
    Positions.UpdateViewRecord();
    return Positions.id() > 0 ? POZDOKMAGV.ID_ARTYKULU : ref();
}

void Form::generateBarcodes()
{
    if (!POBIERZUPRAWNIENIE("EArtyk", DOKMAG.ID_MAGAZYNU)) return MSG_OSTRZEZENIE("Brak uprawnień na edytowanie artykułów!");
    const ref article = highlightedArticle();
    const bool single = marks.empty();
    if (single && article == 0) return;
    const std::string question = single ? "Czy generować kod kreskowy dla artykułu " + CLIP(POZDOKMAGV.NAZWA) + " z pozycji?"
                                        : "Czy generować kody kreskowe dla artykułów z zaznaczonych pozycji?";
    if (!confirmed(question) || !barcodeFormatAgreed()) return;
    if (!(single ? barcodeGenerated(article) : barcodesOfMarkedGenerated())) return;
    MSG_INFORMACJA(single ? "Generowanie kodu kreskowego zostało zakończone." : "Generowanie kodów kreskowych zostało zakończone.");
}

void Form::showArticleHistory()
{
    if (!POBIERZUPRAWNIENIE("ArtykHist")) return MSG_OSTRZEZENIE("Brak uprawnień na oglądanie historii artykułu!");
    if (!ART.read(highlightedArticle())) HISTORIA_ARTYKULU_BRW(DOKMAG.ID_KONTRAHENTA);
}

void Form::showArticle()
{
    if (!POBIERZUPRAWNIENIE("OArtyk")) return MSG_OSTRZEZENIE("Brak uprawnień na oglądanie artykułu!");
    if (ART.read(highlightedArticle())) return;
    GLOBALREQUEST = viewRecord;
    ARTYKUL_UPD();
}

void Form::showContacts()
{
    if (DOKMAG.ID_KONTRAHENTA > 0) KONTAKT_BRW(DOKMAG.ID_KONTRAHENTA, 0, 1, Counterpart.Value.password ? "" : counterpartName);
}

void Form::showSettlements()
{
    if (DOKMAG.ID_KONTRAHENTA == 0) return MSG_OSTRZEZENIE("Proszę wybrać kontrahenta!");
    GLO::KONTEKST = std::to_string(DOKMAG.ID_KONTRAHENTA);
    if (const int32 open = WEZOKNO("Rozr")) ::post(Event::RefreshFor, open);
    else ::post(Event::OpenSettlements, GLO::WATEKAPP);
    GLO::KONTEKST = "";  // the event carries its own copy
}

void Form::changePrices()
{
    if (!mayChangePositions()) return;
    if (documentIs("RO")) return MSG_OSTRZEZENIE("Dla dokumentów RO nie można zmienić ceny!");
    if (documentIs("MP") && isDeferred()) return MSG_OSTRZEZENIE("Dla dokumentów MP odłożonych w czasie nie można modyfikować ceny!");
    if (!hasPositions) return;
    const decimal before = DOKMAG.WARTOSC_BRUTTO;
    GRUPOWAZMIANACENY(marks.empty() ? MarkKind::allWarehousePositions : positionMarks, documentId(), DOKMAG.WYCENA, DOKMAG.BRUTTO_NETTO);
    if (GLOBALRESPONSE != completed) return;
    documentChanged = true;
    refreshPositions();
    if (!documentIs("WZ") || DOKMAG.ID_KONTRAHENTA == 0) return;
    if (KontrolaLimituKupieckiegoKwoty(LimitKind::warehouseIssue, limitLifted, DOKMAG.WARTOSC_BRUTTO, before) == 1)
        PozostalyLimitKupiecki[LimitKind::warehouseIssue] -= DOKMAG.WARTOSC_BRUTTO - before;
}

void Form::takeCurrentPrices()
{
    if (marks.empty() || !mayChangePositions()) return;
    if (confirmed("Czy zmienić ceny na zaznaczonych pozycjach dokumentu nr " + CLIP(DOKMAG.NUMER) + " na aktualne z cennika?"))
        setListPrices(positionMarks);
}

// Kind 0 takes all positions. The contractor is named, as the server learns of a new one only with the saving.
void Form::setListPrices(int32 markKind)
{
    if (!runOrWarn("call WU_UstawCenyAktualneDM_DH({},{},{},{},{})", documentId(), GLO::ID_UZYTKOWNIKA, warehouseFamily, markKind,
                   DOKMAG.ID_KONTRAHENTA))
        return;
    documentChanged = true;
    refreshPositions();
}

void Form::changeIntrastat()
{
    if (!hasPositions) return;
    GRUPOWAZMIANAINTRASTAT(documentId(), positionMarks, !marks.empty(), warehouseFamily);
    if (GLOBALRESPONSE != completed) return;
    documentChanged = true;
    Positions.reload();
}

void Form::showQuantities() { SpecyfikacjaJednostek(specifiedWarehouseDocument, documentId()); }

void Form::showMargins()
{
    if (Positions.id() == 0) return;
    if (documentIs("RO")) return MSG_OSTRZEZENIE("Na dokumentach RO brak możliwości uruchomienia funkcji \"Specyfikacja marży\".");
    SpecyfikacjaMarzy(specifiedWarehouseDocument, documentId(), 0, Positions.orderText());
}

void Form::showInstanceCodes()
{
    if (Positions.id() > 0) KODY_EGZEMPLARZOWE_BRW(Positions.id(), warehouseFamily, byte(mode));
}

void Form::showLinkedPositions()
{
    if (Positions.id() > 0) POWIAZANEPOZYCJE(std::string(POZDOKMAGV.RODZAJ_POZYCJI), Positions.id());
}

void Form::importXml()
{
    if (!mayAddPositions() || documentIs("RO")) return;
    IMPORT_EKSPORT_POZYCJE(warehouseFamily, documentId(), importPositions);
    positionsWereChanged();
}

void Form::exportXml()
{
    if (Positions.id() > 0 && !documentIs("RO")) IMPORT_EKSPORT_POZYCJE(warehouseFamily, documentId(), exportPositions);
}

void Form::importDbase()
{
    if (documentId() == 0) return MSG_OSTRZEZENIE("Proszę określić typ dokumentu i wybrać kontrahenta!");
    if (!mayAddPositions()) return;
    if (GLO::WARIANTDEDYKOWANY != 1) ImportZPeltraDos();
    else if (documentIs("PZ")) IMPORTFCNAPZ();
    POZDMAG.clear();
    positionsWereChanged();
    select(Positions);
}

void Form::exportDbase() { EksportDoPeltraDos(); }

void Form::exportToSpreadsheet() { EXPORTBROWSERTOEXCEL(Positions); }

void Form::arrangeColumns() { configureColumns(Positions, "KonfKolDokMag"); }

}
