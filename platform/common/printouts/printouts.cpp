#include "platform/common/printouts/printouts.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/common/printouts/files.hpp"
#include "platform/common/printouts/papers.hpp"
#include "platform/common/printouts/settings.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <fmt/format.h>
#include <stdexcept>
#include <utility>

namespace {
struct Report {
    text name;     // how the names of its variants begin
    int32 number;  // 0 = it has no settings
    Paper (*paper)(ref);
    void (*begin)(ref) = nullptr;  // what is to be written beforehand
};
constexpr int32 warehousePrintout = 3;
constexpr Report reports[] = {
    {"QZ_WZ", warehousePrintout, warehousePaper},
    {"QZ_PZ", warehousePrintout, warehousePaper},
    {"QZ_MW", warehousePrintout, warehousePaper},
    {"QZ_MP", warehousePrintout, warehousePaper},
    {"QZ_REM", 0, warehousePaper},
    {"QZ_RO", 54, warehousePaper},
    {"QZ_FV", 1, commercialPaper},
    {"QZ_Paragon", 5, commercialPaper},
    {"QZ_Rachunek", 23, commercialPaper},
    {"WU_FVRR", 45, commercialPaper},
    {"QZ_FM", 61, commercialPaper},
    {"QZ_IW", 110, paymentPaper, closePayment},
    {"QZ_KP", 111, paymentPaper, closePayment},
    {"WU_Zamowienia", 0, orderPaper},
    {"HX_DefProduktu", 0, variantPaper},
    {"HX_AkcyzaDom", 0, excisePaper},
    {"HX_Kontrahent", 0, contractorPaper},
};

struct ListPrintout {
    text group, question, choices;
    Paper (*paper)();
    Paper (*duplicate)(ref) = nullptr;  // the third choice, of the single document
};
constexpr ListPrintout listPrintouts[] = {
    {"QZ_ZEST_DM", "Wydrukować wskazany dokument czy zestawienie dokumentów?", "&Dokument|&Zestawienie|&Anuluj", warehouseListPaper},
    {"QZ_ZEST_DH", "Wydrukować wskazany dokument czy zestawienie dokumentów?", "&Dokument|&Zestawienie|D&uplikat|&Anuluj",
     commercialListPaper, commercialDuplicate},
    {"WU_ZEST_ZAM", "Wydrukować wskazane zamówienie czy zestawienie zamówień?", "&Zamówienie|Z&estawienie|&Anuluj", orderListPaper},
    {"HX_Kontrahent", "Wydrukować kartę wskazanego kontrahenta czy listę kontrahentów?", "&Karta|&Lista|&Anuluj", contractorListPaper},
    {"HX_PrgLojal", "", "", loyaltyListPaper},
};

constexpr int32 firstChoice = 1, secondChoice = 2, thirdChoice = 3;

// Somebody may be saving the document, or typing another address into its contractor's form.
Paper paperOf(const Report& report, ref id)
{
    if (report.begin) report.begin(id);
    Paper paper;
    asSaved(database(), [&] { paper = report.paper(id); });
    return paper;
}

// All into one file.
void print(const std::function<const Report&(ref)>& reportFor, const std::vector<ref>& ids)
{
    doneOrWarned([&] {
        std::vector<Paper> papers;
        for (ref id : ids) {
            const Report& report = reportFor(id);
            papers.insert(papers.end(), copiesOf(report.number), paperOf(report, id));
        }
        const std::string first = papers[0].heading();
        showDocument(ids.size() == 1 ? first : fmt::format("{} i inne ({})", first, ids.size()), "pdf", pdfOf(papers));
    });
}

void print(const Report& report, const std::vector<ref>& ids)
{
    print([&](ref) -> const Report& { return report; }, ids);
}

// As its electronic image. Those of earlier approvals stay.
void fileWithCommercialDocument(ref document)
{
    doneOrWarned([&] {
        const Paper paper = paperOf({.paper = commercialImage}, document);
        database().execute("insert into EDOKUMENT (UZYCIE, ID_OBIEKTU, NAZWA_PLIKU, TYP, DATA_CZAS, ID_UZYTKOWNIKA, TRESC)"
                           " values ({},{},{},'pdf',getdate(),{},{})",
                           +MarkKind::commercialDocuments, document, safeFileName(paper.heading()) + ".pdf", GLO::ID_UZYTKOWNIKA,
                           Blob{pdfOf({paper})});
    });
}

void print(const ListPrintout& list)
{
    doneOrWarned([&] {
        const Paper paper = list.paper();
        showDocument(paper.heading() + " " + isoDate(TODAY()), "pdf", pdfOf({paper}));
    });
}

const Report* reportNamed(text name)
{
    const auto found = std::ranges::find_if(reports, [&](const Report& each) { return startsWith(name, each.name); });
    return found != std::end(reports) ? found : nullptr;
}

const Report& commercialReport(ref document) { return *reportNamed(ownOrPlainReportOf(commercialDocument(document))); }

const Report* reportNumbered(int32 number)
{
    const auto found = std::ranges::find(reports, number, &Report::number);
    return number && found != std::end(reports) ? found : nullptr;
}
}

void WYBIERZ_RAPORT(text report, text group, ref id)
{
    const Report* single = reportNamed(report);
    const auto list = std::ranges::find(listPrintouts, group, &ListPrintout::group);
    const bool hasSingle = single, hasList = list != std::end(listPrintouts) && !report.ends_with("_Dom");
    if (!hasSingle && !hasList) throw std::logic_error(fmt::format("There is no printout {}", report));

    int32 choice = hasSingle && (id || !hasList) ? firstChoice : secondChoice;
    if (choice == firstChoice && hasList) choice = MESSAGE(list->question, "Wydruki", ICON::QUESTION, list->choices);
    if (choice == firstChoice) print(*single, {id});
    if (choice == secondChoice) print(*list);
    if (choice == thirdChoice && list->duplicate)
        print(Report{.name = single->name, .number = single->number, .paper = list->duplicate}, {id});
}

void printForCustomer(ref commercialDocument)
{
    Report report = commercialReport(commercialDocument);
    report.paper = commercialImage;
    print(report, {commercialDocument});
}

void EXECRAP(int32 number, ref id, byte settings)
{
    const bool silent = std::exchange(GLO::EXECRAPTRYBCICHY, 0);
    const Report* report = reportNumbered(number);
    if (!report) throw std::logic_error(fmt::format("There is no printout number {}", number));
    if (settings == 1 && !id) editPrintoutSettings(number);
    else if (silent) fileWithCommercialDocument(id);
    else print(*report, {id});
}

byte WYDRUKGRUPOWY(int32 kind)
{
    const auto marked = markedIds(kind);
    const bool commercial = kind == MarkKind::commercialDocuments;
    if ((kind != MarkKind::warehouseDocuments && kind != MarkKind::orders && !commercial) || marked.empty()) return 0;
    const int32 choice = MESSAGE(fmt::format("Zaznaczonych dokumentów: {}.|Czy wydrukować każdy z nich?", marked.size()), "Wydruki",
                                 ICON::QUESTION, "&Tak|&Inny wydruk|&Anuluj");
    if (choice == firstChoice && commercial) print(commercialReport, marked);
    else if (choice == firstChoice)
        print(kind == MarkKind::orders ? *reportNamed("WU_Zamowienia") : *reportNumbered(warehousePrintout), marked);
    return choice != secondChoice;
}

std::string reportOf(const DokumentHandlowyV& document)
{
    const auto is = [&](std::initializer_list<text> signatures) { return std::ranges::count(signatures, CLIP(document.SYGNATURA)) > 0; };
    if (is({"FV", "FW", "FUE", "FN"})) return document.DOK_WAL ? "QZ_FV_W" : "QZ_FV_S";
    if (is({"FM", "PM"})) return "QZ_FM";
    if (is({"PR"})) return "QZ_Paragon_S";
    if (is({"RZ"})) return "QZ_Rachunek_S";
    if (is({"FVk", "PRk", "FNk"})) return "QZ_FVk_S";
    if (is({"FMk", "PMk"})) return "QZ_FMk";
    if (is({"FZ"})) return document.WEWNETRZNY ? "QZ_FV_Z_WEW" : "QZ_FV_Z";
    if (is({"FZUE"})) return "QZ_FV_Z_WNT";
    if (is({"FZk", "RZk"}) && document.DOK_WAL) return "QZ_FVk_Z_WNT";
    if (is({"FZk", "RZk"}) && document.WEWNETRZNY) return "QZ_FVk_Z_WEW";
    if (is({"FR"})) return "WU_FVRR_Z";
    if (is({"FRk"})) return "WU_FVRRKOR_Z";
    if (is({"N", "DRS"})) return "QZ_ZEST_DH";
    // A type that the firm has added.
    return document.TYP_DOKUMENTU == "s" ? "QZ_FV_S" : document.TYP_DOKUMENTU == "z" ? "QZ_FV_Z" : "QZ_ZEST_DH";
}

std::string ownOrPlainReportOf(const DokumentHandlowyV& document)
{
    const std::string own = reportOf(document);
    return reportNamed(own) ? own : document.DOK_KOREKTY ? "QZ_FVk_S" : "QZ_FV_S";
}

void POLECENIEPRZELEWU(ref settlement) { print(Report{.paper = transferOrderPaper}, {settlement}); }

std::string DRUKARKADOMYSLNA() { return "Plik PDF"; }
