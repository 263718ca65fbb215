#include "dokument/warehouse/dokument_magazynowy_brw/documentlist.hpp"
#include "platform/services/vestran/documentrights.hpp"

namespace warehouse_list {
namespace {

constexpr text byWarehouse = "warehouse";
constexpr int32 red = rgb(255, 0, 0), blue = rgb(0, 0, 255), lightBlue = rgb(0, 128, 255), grey = rgb(192, 192, 192);
constexpr int32 violet = rgb(128, 128, 255), teal = rgb(0, 128, 128), brown = rgb(128, 64, 0);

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
    for (int number = 1; Field field = DOKMAG.record().field("POLE" + std::to_string(number)); ++number)
        columns.push_back({"POLE " + std::to_string(number), field, "", 16});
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

// The locator passes over hidden values: it would give any of them away in a few tries.
std::vector<SortOrder> documentSorts()
{
    return {{"data", {DOKMAG.DATA}},
            {"numer", {DOKMAG.NUMER}},
            {"kontrahent", {DOKMAG.KONTRAHENT}},
            {.name = "kwota", .fields = {DOKMAG.WARTOSC_NETTO}, .search = [](text) { return pricesVisible(); }},
            {"kontrahent (intuicja)", {DOKMAG.KONTRAHENT}, Locator::Contains},
            {.name = "numer (intuicja)", .fields = {DOKMAG.NUMER}, .locator = Locator::Contains, .marksWhileTyping = true},
            {.name = "kod kreskowy", .fields = {DOKMAG.KOD_KRESKOWY}, .locator = Locator::Contains, .marksWhileTyping = true}};
}

int32 stateColour()
{
    if (DOKMAG.TRYBREJESTRACJI > 0) return grey;
    if (DOKMAG.DOK_ZAKSIEGOWANY) return teal;
    if (DOKMAG.DO_KSIEGOWANIA) return violet;
    return DOKMAG.DOK_ZABLOKOWANY ? brown : noColour;
}

void colour(Row& row)
{
    if (DOKMAG.SEMAFOR == GLO::ID_UZYTKOWNIKA) row.colour = row.selectedColour = red;
    else if (DOKMAG.SEMAFOR) std::tie(row.colour, row.selectedColour) = std::pair(blue, lightBlue);
    else row.colour = stateColour();
    if (DOKMAG.ET_NAZWA.blank()) return;
    Cell& number = row[DOKMAG.NUMER];
    number.colour = number.selectedColour = DOKMAG.ET_KOLOR_NAPISU;
    number.background = number.selectedBackground = DOKMAG.ET_KOLOR_TLA;
}

bool invoiceOverdue() { return DOKMAG.DATA_DH_WYMAGANA > 0 && !DOKMAG.ID_DOKUMENTU_HANDLOWEGO && TODAY() > DOKMAG.DATA_DH_WYMAGANA; }

void fillRow(Row& row)
{
    hideForbiddenValues(DOKMAG);
    colour(row);
    if (invoiceOverdue()) row[DOKMAG.DATA_DH_WYMAGANA].icon = "wykrz";
    if (DOKMAG.LICZBA_ZALACZNIKOW > 0) row[DOKMAG.LICZBA_ZALACZNIKOW].icon = "zalaczniki";
}

}

void hideForbiddenValues(DokumentMagazynowy& document)
{
    if (!maySeePrices(document)) document.WARTOSC_NETTO = document.WARTOSC_BRUTTO = 0;
}

DocumentList::DocumentList(WINDOWMANAGER& window, Handler form)
    : Browse(window, DOKMAG, documentColumns(),
             {.sorts = documentSorts(), .row = &fillRow, .form = std::move(form), .layoutKey = "Dokument_Magazynowy_Brw"})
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

void DocumentList::showNewest()
{
    if (descending()) first();
    else last();
}

}
