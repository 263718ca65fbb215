#include "platform/siblings/halveto/printouts.hpp"
#include "platform/services/vestran/marks.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/siblings/halveto/files.hpp"
#include "platform/siblings/halveto/papers.hpp"
#include "platform/siblings/halveto/settings.hpp"
#include "platform/tables/globals.hpp"
#include <algorithm>
#include <fmt/format.h>

namespace {
struct Report {
    text name;     // how the names of its variants begin
    int32 number;  // 0 = it has no settings
    Paper (*paper)(ref);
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
    {"HX_DefProduktu", 0, variantPaper},
    {"HX_AkcyzaDom", 0, excisePaper},
    {"HX_Kontrahent", 0, contractorPaper},
};

struct List {
    text group, question, choices;
    Paper (*paper)();
};
constexpr List lists[] = {
    {"QZ_ZEST_DM", "Wydrukować wskazany dokument czy zestawienie dokumentów?", "&Dokument|&Zestawienie|&Anuluj", warehouseListPaper},
    {"HX_Kontrahent", "Wydrukować kartę wskazanego kontrahenta czy listę kontrahentów?", "&Karta|&Lista|&Anuluj", contractorListPaper},
};

constexpr int32 firstChoice = 1, secondChoice = 2;

void print(const Report& report, const std::vector<ref>& ids)
{
    doneOrWarned([&] {
        const int32 copies = copiesOf(report.number);
        std::vector<Paper> papers;
        for (ref id : ids) papers.insert(papers.end(), copies, report.paper(id));
        const std::string first = papers[0].heading();
        showDocument(ids.size() == 1 ? first : fmt::format("{} i inne ({})", first, ids.size()), "pdf", pdfOf(papers));
    });
}

void print(const List& list)
{
    doneOrWarned([&] {
        const Paper paper = list.paper();
        showDocument(paper.heading() + " " + isoDate(TODAY()), "pdf", pdfOf({paper}));
    });
}

const Report* reportNumbered(int32 number)
{
    const auto found = std::ranges::find(reports, number, &Report::number);
    return number && found != std::end(reports) ? found : nullptr;
}
}

void WYBIERZ_RAPORT(text report, text group, ref id)
{
    const auto single = std::ranges::find_if(reports, [&](const Report& each) { return startsWith(report, each.name); });
    const auto list = std::ranges::find(lists, group, &List::group);
    const bool hasSingle = single != std::end(reports), hasList = list != std::end(lists) && !report.ends_with("_Dom");
    if (!hasSingle && !hasList) return notThereYet(fmt::format("Wydruk {}", report));

    int32 choice = hasSingle && (id || !hasList) ? firstChoice : secondChoice;
    if (choice == firstChoice && hasList) choice = MESSAGE(list->question, "Wydruki", ICON::QUESTION, list->choices);
    if (choice == firstChoice) print(*single, {id});
    if (choice == secondChoice) print(*list);
}

void EXECRAP(int32 number, ref id, byte settings)
{
    GLO::EXECRAPTRYBCICHY = 0;
    const Report* report = reportNumbered(number);
    if (!report) return notThereYet(fmt::format("Wydruk nr {}", number));
    if (settings == 1 && !id) editPrintoutSettings(number);
    else print(*report, {id});
}

byte WYDRUKGRUPOWY(int32 kind)
{
    const auto marked = markedIds(kind);
    if (kind != MarkKind::warehouseDocuments || marked.empty()) return 0;
    const int32 choice = MESSAGE(fmt::format("Zaznaczonych dokumentów: {}.|Czy wydrukować każdy z nich?", marked.size()), "Wydruki",
                                 ICON::QUESTION, "&Tak|&Inny wydruk|&Anuluj");
    if (choice == firstChoice) print(*reportNumbered(warehousePrintout), marked);
    return choice != secondChoice;
}

std::string DRUKARKADOMYSLNA() { return "Plik PDF"; }
