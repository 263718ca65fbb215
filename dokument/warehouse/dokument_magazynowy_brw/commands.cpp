// Commands that only look: printouts, totals, what is tied to a document, and the search by barcode.
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse/dokument_magazynowy_brw/window.hpp"
#include "kontrahent/buffer.hpp"
#include "platform/services/peldor/operations.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/siblings/halveto/printouts.hpp"
#include "platform/siblings/lorvisk/attachments.hpp"
#include "platform/siblings/nostrel/tasks.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "zelkorin/contractors.hpp"

namespace warehouse_list {
namespace {

constexpr auto listReport = "QZ_ZEST_DM";

std::string reportOf(const DokumentMagazynowy& document)
{
    const std::string own = "QZ_" + CLIP(document.RODZAJ_DOKUMENTU);
    if (ofKind(document, {"WZ", "PZ"})) return document.DOK_KOREKTY ? own + "k" : own;
    if (ofKind(document, {"MW", "MP", "RO"})) return own;
    return isStocktaking(document) ? "QZ_REM" : listReport;
}

}

std::string numberOfDocument(ref document)
{
    return CLIP(FUNCSQL("select NUMER from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO={}", document));
}

bool permitted(bool granted, text refusal)
{
    if (!granted) MSG_OSTRZEZENIE(refusal);
    return granted;
}

// Into DOKMAG, as the database has it now.
bool Documents::readHighlighted()
{
    if (Rows.empty()) return false;
    if (DOKMAG.read(Rows.id()) == 0) return true;
    MSG_OSTRZEZENIE("Dokument nie istnieje. Mógł zostać usunięty przez innego użytkownika.");
    Rows.reload();
    return false;
}

void Documents::describeRows(bool marked)
{
    PARAMETRYRPORTUG = {};
    PARAMETRYRPORTUG.WARUNEK = marked ? Marked.condition() : Rows.filterText();
    PARAMETRYRPORTUG.KOLEJNOSC = Rows.orderText();
}

void Documents::print()
{
    PARAMETRYRPORTUG = {};
    if ((Marked.count() > 0 && WYDRUKGRUPOWY(markKind)) || !readHighlighted()) return;
    describeRows(Marked.count() > 0);
    WYBIERZ_RAPORT(reportOf(DOKMAG), listReport, Rows.id());
    Rows.reload();
}

void Documents::sum()
{
    if (!permitted(POBIERZUPRAWNIENIE("SumDokMag"), "Brak uprawnień na sumowanie dokumentów magazynowych!")) return;
    describeRows(false);
    Suma_DokMag(Marked.count() > 0, Kinds.showsPackaging());
}

void Documents::exportRows() { EXPORTBROWSERTOEXCEL(Rows, "DOK_MAG"); }
void Documents::arrangeColumns() { configureColumns(Rows, "KonfKolDokMag"); }

// --- What is tied to the highlighted document

void Documents::attachments()
{
    if (Rows.empty()) return;
    EDOKVIEW(markKind, Rows.id());
    Rows.reload();
}

// An issue that realized an advance invoice has no commercial document of its own.
void Documents::viewInvoice()
{
    if (!readHighlighted()) return;
    const ref invoice = DOKMAG.ID_DOKUMENTU_HANDLOWEGO ? DOKMAG.ID_DOKUMENTU_HANDLOWEGO : DOKMAG.ID_FZAL_ORG;
    if (!invoice || DOKH.read(invoice) != 0)
        return MSG_OSTRZEZENIE("Dokument magazynowy nie jest powiązany z żadnym dokumentem handlowym!");
    if (!permitted(POBIERZUPRAWNIENIE("ODokHandl"), "Brak uprawnień na podgląd dokumentów handlowych!")) return;
    if (DOKH.DOK_KOREKTY) return KOREKTA_PRE(viewRecord);
    GLOBALREQUEST = changeRecord;
    DOKUMENT_HANDLOWY_UPD(viewRecord);
}

void Documents::contacts()
{
    constexpr byte ownRole = 0, readOnly = 1;
    if (readHighlighted() && DOKMAG.ID_KONTRAHENTA) KONTAKT_BRW(DOKMAG.ID_KONTRAHENTA, ownRole, readOnly, CLIP(DOKMAG.KONTRAHENT));
}

void Documents::addTask()
{
    if (Rows.empty()) return;
    GENNOSTREL = {};
    GENNOSTREL.ID_KONTRAHENTA = DOKMAG.ID_KONTRAHENTA;
    GENNOSTREL.TEMAT = "Dokument magazynowy nr " + CLIP(DOKMAG.NUMER);
    NOSTREL_DODAJ_SRC(TODAY(), CLOCK(), DOKMAG.ID_PRACOWNIKA);
}

void Documents::linkedDocuments()
{
    constexpr byte ofWarehouseDocument = 2;
    if (Rows.empty()) return;
    GLO::ASYSTENTGRUPA = {};
    GLO::ASYSTENTGRUPA.ID = std::to_string(Rows.id());
    GLO::ASYSTENTGRUPA.RODZAJ = ofWarehouseDocument;
    GLO::ASYSTENTGRUPA.UZYCIE = markKind;
    GLO::ASYSTENTGRUPA.TYTUL = "Dokumenty powiązane z " + CLIP(DOKMAG.NUMER);
    ::post(Event::OpenLinked, GLO::WATEKAPP);
}

void Documents::changeLog()
{
    if (!Rows.empty()) LOGDOK_BRW(Rows.id(), markKind);
}

// --- Barcodes

void Documents::askForBarcode() { searchBarcode(""); }

void Documents::takeScan(text code)
{
    if (!showBarcode(code)) searchBarcode(std::string(code));
}

void Documents::searchBarcode(std::string code)
{
    if (OKNOKODUKRESKOWEGO(code, code.empty()) && !showBarcode(code))
        MSG_OSTRZEZENIE("Dokument o wprowadzonym kodzie kreskowym " + CLIP(code) + " nie został znaleziony!");
}

// False = the listed warehouses have no such document.
bool Documents::showBarcode(text code)
{
    if (CLIP(code).empty()) return false;  // it would match every document without a code
    ref document =
        one<ref>("select A.ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY A where A.KOD_KRESKOWY={} and " + Rows.warehouseCondition(), code);
    if (!document) return false;
    select(Rows);
    if (!Rows.locate(document)) MSG_INFORMACJA("Dokument o kodzie kreskowym " + CLIP(code) + " nie spełnia warunków ustawionych filtrów.");
    return true;
}

}
