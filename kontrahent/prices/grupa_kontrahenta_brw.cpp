#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/grupa_kontrahenta.hpp"

namespace {

void groupStored(byte request)
{
    KONTR_DRZEWKO_LOADED = 0;  // the contractors' tree has a node for each group
    if (request != deleteRecord && GRU.DOMYSLNA)
        runOrWarn("update GRUPA_KONTRAHENTA set DOMYSLNA=0 where ID_FIRMY={} and ID_GRUPY<>{}", GRU.ID_FIRMY, GRU.ID_GRUPY);
}

class PriceGroups final : public DictionaryWindow {
public:
    explicit PriceGroups(Dictionary described) : DictionaryWindow(std::move(described))
    {
        Buttons.needRows({&ByCategory, &ByArticle});
        Rows.Popup.add(ByCategory);
        Rows.Popup.add(ByArticle);
        layout(column(row(Sorting, stretch(), ByCategory, ByArticle), Rows, Buttons));
    }
private:
    // As a picker it may stand over one of these lists.
    const bool withoutPrices =
        Request == selectRecord || !may("ArtykCenSprz", GLO::ID_MAGAZYNU) || !may("ArtykCenSprzIG", GLO::ID_MAGAZYNU);
    Button ByCategory{*this, "Ceny &kategorii", pricing::showGroupsCategoryPrices, {.hidden = withoutPrices, .key = Key::Ctrl + 'K'}};
    Button ByArticle{*this, "Ceny &artykułów", pricing::showGroupsArticlePrices, {.hidden = withoutPrices, .key = Key::Ctrl + 'A'}};
};

}

void GRUPA_KONTRAHENTA_BRW(ref company)
{
    if (!mayOrWarned("GrupCen", "Brak uprawnień na dostęp do grup cenowych!")) {
        GLOBALREQUEST = 0;
        GLOBALRESPONSE = cancelled;
        return;
    }
    if (company < 1) company = GLO::ID_FIRMY;
    PriceGroups(
        {.procedure = "Grupa_Kontrahenta_Brw",
         .title = "Grupy cenowe kontrahentów",
         .formTitle = "Grupa cenowa",
         .record = GRU,
         .columns = {{"Nazwa", GRU.NAZWA, "", 50}},
         .list = {.sorts = {{"nazwa", {GRU.NAZWA}}}, .range = {{GRU.ID_FIRMY, company}}, .row = [](Row& row) { row.bold = GRU.DOMYSLNA; }},
         .inputs = {{"&Nazwa", GRU.NAZWA, Dictionary::unique}, {"&Domyślna", GRU.DOMYSLNA, Dictionary::optional, Dictionary::Look::Check}},
         .rights = only("Konfig"),
         .uses = {{"ID_GRUPY", "KONTRAHENT"}, {"ID_GRUPY", "CENA_GRUPY"}, {"ID_GRUPY", "CENNIK_INDYWIDUALNY"}},
         .stored = groupStored})
        .Run();
}
