#include "dokument/warehouse/dokument_magazynowy_brw/documentlist.hpp"
#include "platform/services/documentrights.hpp"

namespace warehouse_list {
namespace {

constexpr text byWarehouse = "warehouse";

std::vector<Column> documentColumns()
{
    std::vector<Column> columns{
        {.field = DOKMAG.ID_DOK_MAGAZYNOWEGO, .picture = Column::iconOnly, .fixed = true},
        {"Numer", DOKMAG.NUMER, "", 16},
        {"Data", DOKMAG.DATA},
        {"Kontrahent", DOKMAG.KONTRAHENT, "", 28},
        {"Wartość netto", DOKMAG.WARTOSC_NETTO, amountPicture},
        {"Wartość brutto", DOKMAG.WARTOSC_BRUTTO, amountPicture},
        {"Numer dokumentu handlowego", DOKMAG.NUMERDH, "", 26},
        {"Data dok.handl.", DOKMAG.DATADH},
        {"Uwagi", DOKMAG.UWAGI, "@s255", 30},
    };
    document_list::addAdditionalColumns(columns, DOKMAG.record());
    columns.insert(columns.end(),
                   {
                       {"Wyróżnik", DOKMAG.WYROZNIK, "", 16},
                       {"Data do wystawienia faktury", DOKMAG.DATA_DH_WYMAGANA},
                       {.header = "Zał.", .field = DOKMAG.LICZBA_ZALACZNIKOW, .picture = "@n2b", .width = 6, .tip = "Załączniki"},
                       {"Kod kreskowy", DOKMAG.KOD_KRESKOWY, "", 16},
                       {"Data VAT", DOKMAG.DATA_VAT},
                       {"Odebrał", DOKMAG.ODEBRAL, "", 22},
                   });
    return columns;
}

// An order by amount leaves out those that are hidden: their places would give them away.
std::vector<SortOrder> documentSorts()
{
    return {{"data", {DOKMAG.DATA}},
            {"numer", {DOKMAG.NUMER}},
            {"kontrahent", {DOKMAG.KONTRAHENT}},
            {.name = "kwota", .fields = {DOKMAG.WARTOSC_NETTO}, .condition = pricesVisible()},
            {"kontrahent (intuicja)", {DOKMAG.KONTRAHENT}, Locator::Contains},
            {.name = "numer (intuicja)", .fields = {DOKMAG.NUMER}, .locator = Locator::Contains, .marksWhileTyping = true},
            {.name = "kod kreskowy", .fields = {DOKMAG.KOD_KRESKOWY}, .locator = Locator::Contains, .marksWhileTyping = true}};
}

int32 stateColour()
{
    namespace Colour = document_list::StateColour;
    if (DOKMAG.TRYBREJESTRACJI > 0) return Colour::unregistered;
    if (DOKMAG.DOK_ZAKSIEGOWANY) return Colour::posted;
    if (DOKMAG.DO_KSIEGOWANIA) return Colour::toPost;
    return DOKMAG.DOK_ZABLOKOWANY ? Colour::blocked : noColour;
}

bool invoiceOverdue()
{
    return DOKMAG.DATA_DH_WYMAGANA > 0 && !DOKMAG.ID_DOKUMENTU_HANDLOWEGO && !DOKMAG.ID_FZAL_ORG && TODAY() > DOKMAG.DATA_DH_WYMAGANA;
}

void fillRow(Row& row)
{
    document_list::colourDocument(row, DOKMAG.record(), stateColour());
    if (invoiceOverdue()) row[DOKMAG.DATA_DH_WYMAGANA].icon = "wykrz";
    if (DOKMAG.LICZBA_ZALACZNIKOW > 0) row[DOKMAG.LICZBA_ZALACZNIKOW].icon = "zalaczniki";
}

}

DocumentList::DocumentList(WINDOWMANAGER& window, Handler form)
    : Browse(window, DOKMAG, documentColumns(),
             {.sorts = documentSorts(), .row = &fillRow, .form = {askedByWindow, std::move(form)}, .layoutKey = "Dokument_Magazynowy_Brw"})
{}

void DocumentList::showWarehouses(const std::vector<ref>& chosen)
{
    warehouses = chosen;
    readByIds(false);
}

// "+0" rules out the keys that begin with the warehouse. Over several warehouses they would need a sort of all rows, and a
// few ids are found faster by themselves.
void DocumentList::readByIds(bool byIds)
{
    std::string ids;
    for (std::int64_t warehouse : warehouses) ids += sqlText(ids.empty() ? "{}" : ",{}", warehouse);
    setFilter(warehouses.size() == 1 && !byIds ? "A.ID_MAGAZYNU=" + ids : "A.ID_MAGAZYNU+0 in (" + ids + ")", byWarehouse);
}

std::string DocumentList::warehouseCondition() const { return filter(byWarehouse); }

}
