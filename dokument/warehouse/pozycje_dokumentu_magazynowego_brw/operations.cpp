// What the popup, the keys and the buttons do with the highlighted or the marked positions.
#include "dokument/analyses.hpp"
#include "form.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/buffer.hpp"
#include "kontrahent/dictionaries.hpp"
#include "kontrahent/prices.hpp"
#include "platform/jurmel/exchange.hpp"
#include "platform/kadris/tables/artykul.hpp"
#include "platform/peldor/operations.hpp"
#include "platform/peldor/slots.hpp"
#include "platform/peldor/tables.hpp"
#include "platform/savorn/partner.hpp"
#include "platform/vestran/additionalfields.hpp"
#include "platform/vestran/desktop.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_form {
namespace {

constexpr byte specifiedWarehouseDocument = 2;       // as the specifications of quantities and margins count
constexpr int32 barcodeNumbering = 8, exportPositions = 0, importPositions = 1;
constexpr std::size_t operationCodeLength = 20;

namespace Code {
constexpr text customerOrders = "1111_000_PLANODBPDM", supplierOrders = "0111_000_PLANDSTPDM", salePrices = "1111_000_CENDOMPZ";
constexpr text articleList = "1111_000_LISTAZPOZDM", barcodes = "1111_000_GENKODKRES";
}

std::string slotAround(text operation, text phase)
{
    const auto slot = SLOTY_PODAJKODGNIAZDAOPERACJIDODATKOWEJ("XGMO", operationsKey, operation, phase);
    return SLOTY_SPRAWDZCZYISTNIEJEGNIAZDO(slot) ? slot : "";
}

bool runAround(text slot, ref position)
{
    const bool allowed = SLOTY_RUN(slot, position, positionMarks, documentId());
    SLOTY_KASUJZMIENNEGNIAZDA(slot);
    return allowed;
}

bool barcodeFormatAgreed()
{
    const auto stored = POBIERZPARAMKONF("s", "FormKodKres");
    auto format = stored;
    FORMATKODUKRESKOWEGO(format, barcodeNumbering);
    if (GLOBALRESPONSE != completed) return false;
    if (format != stored) USTAWPARAMKONF("s", "FormKodKres", format);
    return true;
}

}

void offerBuiltInOperations()
{
    offerOperations(operationsKey, {{Code::customerOrders, "Planowane odbiory artykułu"},
                                    {Code::supplierOrders, "Planowane dostawy artykułu"},
                                    {Code::salePrices, "Grupowa zmiana domyślnej ceny sprzedaży"},
                                    {Code::articleList, "Utwórz listę artykułów z zaznaczonych pozycji"},
                                    {Code::barcodes, "Generuj kody kreskowe"}});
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

void Form::chooseOperation() { runOperation(OPERACJE_DODATKOWE(operationsKey)); }

void Form::runOperation(text given)
{
    const std::string code = CLIP(given);
    if (code.empty()) return;
    const ref position = Positions.id();
    if (const auto before = slotAround(code, "Przed"); !before.empty() && !runAround(before, position)) return refreshPositions();
    Positions.UpdateViewRecord();
    performOperation(code, position, POZDOKMAGV.ID_ARTYKULU);
    const auto after = slotAround(code, "Po");
    if (!after.empty()) runAround(after, position);
    if (KASOWACZAZNACZENIEPOOPERACJIDODATKOWEJ(operationsKey, code) == 1) ODZNACZALLSQL(positionMarks);
    rereadMarks();
    if (!after.empty() || ODSWIEZYCLISTEPOOPERACJIDODATKOWEJ(operationsKey, code) == 1) refreshPositions();
    select(Positions);
}

void Form::performOperation(text code, ref position, ref article)
{
    const auto name = cut(code, operationCodeLength);
    if (name == Code::customerOrders) PokazHistorieZamowienArtykulu(article, 1);
    else if (name == Code::supplierOrders) PokazHistorieZamowienArtykulu(article, 2);
    else if (name == Code::articleList) UTWORZLISTEARTYKULOWZPOZDOK(warehouseFamily, documentId(), positionMarks);
    else if (name == Code::barcodes) generateBarcodes(article);
    else if (name != Code::salePrices) WYKONAJOPERACJEZEWNETRZNA(operationsKey, code, position, positionMarks, documentId());
    else if (confirmed("Czy wykonać grupową zmianę domyślnej ceny sprzedaży dla zaznaczonych pozycji?"))
        runOrWarn("call HX_GrupowaZmianaCenyDomPZ({},{},{})", documentId(), positionMarks, GLO::ID_UZYTKOWNIKA);
}

void Form::generateBarcodes(ref article)
{
    if (!POBIERZUPRAWNIENIE("EArtyk", DOKMAG.ID_MAGAZYNU)) return MSG_OSTRZEZENIE("Brak uprawnień na edytowanie artykułów!");
    const bool single = marks.empty();
    if (single && article == 0) return;
    const std::string question = single ? "Czy generować kod kreskowy dla artykułu " + CLIP(POZDOKMAGV.NAZWA) + " z pozycji?"
                                        : "Czy generować kody kreskowe dla artykułów z zaznaczonych pozycji?";
    if (!confirmed(question) || !barcodeFormatAgreed()) return;
    const text call = "call HX_GenerujKodKreskowy({},{},{},{},{})";
    if (single) {
        if (runOrWarn(call, GLO::ID_FIRMY, DOKMAG.ID_MAGAZYNU, article, 0, GLO::ID_UZYTKOWNIKA))
            MSG_INFORMACJA("Generowanie kodu kreskowego zostało zakończone.");
    }
    else if (runOrWarn(call, GLO::ID_FIRMY, 0, 0, positionMarks, GLO::ID_UZYTKOWNIKA))
        MSG_INFORMACJA("Generowanie kodów kreskowych zostało zakończone.");
    Positions.reload();
}

void Form::showArticleHistory()
{
    if (!POBIERZUPRAWNIENIE("ArtykHist")) return MSG_OSTRZEZENIE("Brak uprawnień na oglądanie historii artykułu!");
    if (Positions.id() > 0 && !ART.read(POZDOKMAGV.ID_ARTYKULU)) HISTORIA_ARTYKULU_BRW(DOKMAG.ID_KONTRAHENTA);
}

void Form::showArticle()
{
    if (!POBIERZUPRAWNIENIE("OArtyk")) return MSG_OSTRZEZENIE("Brak uprawnień na oglądanie artykułu!");
    if (Positions.id() == 0 || ART.read(POZDOKMAGV.ID_ARTYKULU)) return;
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
    GLO::KONTEKST = "";                              // the event carries its own copy
}

void Form::changePrices()
{
    if (!mayChangePositions()) return;
    if (kindIs("RO")) return MSG_OSTRZEZENIE("Dla dokumentów RO nie można zmienić ceny!");
    if (kindIs("MP") && isDeferred()) return MSG_OSTRZEZENIE("Dla dokumentów MP odłożonych w czasie nie można modyfikować ceny!");
    if (!hasPositions) return;
    const decimal before = DOKMAG.WARTOSC_BRUTTO;
    GRUPOWAZMIANACENY(marks.empty() ? MarkKind::allWarehousePositions : positionMarks, documentId(), DOKMAG.WYCENA, DOKMAG.BRUTTO_NETTO);
    if (GLOBALRESPONSE != completed) return;
    documentChanged = true;
    refreshPositions();
    if (!kindIs("WZ") || DOKMAG.ID_KONTRAHENTA == 0) return;
    if (KontrolaLimituKupieckiegoKwoty(LimitKind::warehouseIssue, limitLifted, DOKMAG.WARTOSC_BRUTTO, before) == 1)
        PozostalyLimitKupiecki[LimitKind::warehouseIssue] -= DOKMAG.WARTOSC_BRUTTO - before;
}

void Form::takeCurrentPrices()
{
    if (marks.empty() || !mayChangePositions()) return;
    if (!confirmed("Czy zmienić ceny na zaznaczonych pozycjach dokumentu nr " + CLIP(DOKMAG.NUMER) + " na aktualne z cennika?")) return;
    if (!runOrWarn("call WU_UstawCenyAktualneDM_DH({},{},{},{},{})", documentId(), GLO::ID_UZYTKOWNIKA, warehouseFamily, positionMarks,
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
    if (kindIs("RO")) return MSG_OSTRZEZENIE("Na dokumentach RO brak możliwości uruchomienia funkcji \"Specyfikacja marży\".");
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
    if (!mayAddPositions() || kindIs("RO")) return;
    IMPORT_EKSPORT_POZYCJE(warehouseFamily, documentId(), importPositions);
    positionsWereChanged();
}

void Form::exportXml()
{
    if (Positions.id() > 0 && !kindIs("RO")) IMPORT_EKSPORT_POZYCJE(warehouseFamily, documentId(), exportPositions);
}

void Form::importDbase()
{
    if (documentId() == 0) return MSG_OSTRZEZENIE("Proszę określić typ dokumentu i wybrać kontrahenta!");
    if (!mayAddPositions()) return;
    if (GLO::WARIANTDEDYKOWANY != 1) ImportZPeltraDos();
    else if (kindIs("PZ")) IMPORTFCNAPZ();
    POZDMAG.clear();
    positionsWereChanged();
    select(Positions);
}

void Form::exportDbase() { EksportDoPeltraDos(); }

void Form::exportToSpreadsheet() { EXPORTBROWSERTOEXCEL(Positions); }

void Form::configureColumns()
{
    if (!POBIERZUPRAWNIENIE("KonfKolDokMag")) return MSG_OSTRZEZENIE("Brak uprawnień na konfigurację kolumn!");
    KONFIGURACJA_KOLUMN(Positions);
}

}
