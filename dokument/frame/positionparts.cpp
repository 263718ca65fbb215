#include "dokument/frame/positionparts.hpp"
#include "dokument/analyses.hpp"
#include "kontrahent/articles.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/services/additionalfields.hpp"
#include "platform/services/extensions/tables.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include <algorithm>

namespace {

bool barcodesOfMarkedGenerated(PositionMarks& marks)
{
    PleaseWait wait("Generowanie kodów kreskowych", "Proszę czekać. Trwa wykonanie ...");
    return runOrWarn("call HX_GenerujKodKreskowy({},0,0,{},{})", GLO::ID_FIRMY, marks.kind, GLO::ID_UZYTKOWNIKA);
}

}

PositionMarks::PositionMarks(WINDOWMANAGER& window, Browse& list, int32 kind, text noun, std::function<std::string()> ofDocument)
    : Marks(window, list, kind, noun), ofDocument(std::move(ofDocument))
{
    changed = {this, &PositionMarks::remember};
    noneMarked = "Brak zaznaczonych pozycji!";
}

void PositionMarks::remember()
{
    mine.clear();
    if (count() == 0) return;
    for (const auto& [position] : rows<ref>(ofDocument() + " intersect " + markedSelect(kind) + " order by 1")) mine.push_back(position);
}

std::string PositionMarks::ownList() const
{
    std::string listed;
    for (ref position : mine) listed += (listed.empty() ? "" : ",") + std::to_string(position);
    return listed;
}

PositionFilter::PositionFilter(Window& window, Browse& list, Marks& marks, PositionsOf positions)
    : Component(window), Edit(window, command::filter, {this, &PositionFilter::edit}, {.tip = "Filtr pozycji."}),
      Clear(window, "", {this, &PositionFilter::clear},
            {.icon = "czysc", .key = Key::Ctrl + Key::F8, .skipped = true, .tip = "Ctrl+F8 Kasuj filtr pozycji."}),
      list(list), positions(positions)
{
    marks.narrowed = {this, &PositionFilter::clear};
}

void PositionFilter::addItems(POPUPCLASS& menu)
{
    menu.add(Edit, "Filtr pozycji <F8>");
    menu.add("Kasuj filtr <Ctrl+F8>", {this, &PositionFilter::clear}, "kasuj_filtry").name = "KasujFiltry";
}

void PositionFilter::edit()
{
    const auto condition = FILTRPOZDOK(positions);
    if (GLOBALRESPONSE == completed) apply(condition);
}

void PositionFilter::clear()
{
    // Named first: GCC 12 turns `(a ? b : c) = {}` into zeroed bytes, which are no texts.
    PositionCriteria& kept = positions == PositionsOf::orders ? GLOFPZ : GLOFP;
    kept = {};
    apply("");
}

void PositionFilter::apply(text condition)
{
    list.setFilter(condition, "F8");
    Edit.icon = condition.empty() ? "filtrno" : "filtryes";
}

bool editFieldsOfMarked(text table, text keyColumn, const PositionMarks& marks)
{
    Texts10 values, flags;
    KLASYFIKATORY_OKNO(table, keyColumn, 0, values, FieldsMode::groupChange, &flags);
    return GLOBALRESPONSE == completed
           && KLASYFIKATORY_ZAPISZ(table, std::string(keyColumn) + " in (" + marks.ownList() + ")", 0, values, &flags);
}

void openTablesOfPosition(text table, Browse& rows, FILEMANAGER& view, byte request)
{
    const auto listed = "FROM " + view.source() + " A WHERE " + rows.condition() + " ORDER BY " + rows.orderSql();
    const Field sortedBy = rows.sorts[std::size_t(rows.sortNumber() - 1)].fields.front();
    TABELE_DODATKOWE(table, rows.id(), request, listed, view.record().nameOf(sortedBy));
}

void showArticleCard(ref article)
{
    if (ART.read(article) || !mayOrWarned("OArtyk", "Brak uprawnień na oglądanie artykułu!", ART.ID_MAGAZYNU)) return;
    GLOBALREQUEST = viewRecord;
    ARTYKUL_UPD();
}

void showArticleHistory(ref article, ref contractor)
{
    if (mayOrWarned("ArtykHist", "Brak uprawnień na oglądanie historii artykułu!") && !ART.read(article)) HISTORIA_ARTYKULU_BRW(contractor);
}

void generateBarcodes(ref warehouse, PositionMarks& marks, ref article, text articleName)
{
    if (!mayOrWarned("EArtyk", "Brak uprawnień na edytowanie artykułów!", warehouse)) return;
    if (marks.any()) {
        if (confirmed("Czy generować kody kreskowe dla artykułów z zaznaczonych pozycji?") && confirmBarcodeFormat()
            && barcodesOfMarkedGenerated(marks))
            MSG_INFORMACJA("Generowanie kodów kreskowych zostało zakończone.");
        return;
    }
    if (article == 0 || !confirmed("Czy generować kod kreskowy dla artykułu " + CLIP(articleName) + " z pozycji?")) return;
    if (confirmBarcodeFormat()
        && runOrWarn("call HX_GenerujKodKreskowy({},{},{},0,{})", GLO::ID_FIRMY, warehouse, article, GLO::ID_UZYTKOWNIKA))
        MSG_INFORMACJA("Generowanie kodu kreskowego zostało zakończone.");
}
