#include "platform/common/dictionaries/dictionary.hpp"
#include "platform/common/dictionaries/pickers.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/magazyn.hpp"
#include <fmt/format.h>
#include <utility>

namespace {
void prepareWarehouse(byte request)
{
    if (request == insertRecord) MAG.STAN_MAGAZYNU = "Praca";
}

void warehouseStored(byte request)
{
    if (request == changeRecord && MAG.ID_MAGAZYNU == GLO::ID_MAGAZYNU) {
        GLO::NAZWA_MAGAZYNU = MAG.NAZWA;
        GLO::TORVAN_WYROZNIK_SYNCHRONIZACJI = MAG.WYROZNIK_SYNCHRONIZACJI;
        post(Event::Reload, GLO::WATEKAPP);  // its status line has the name
    }
    GLO::TORVAN_MIEJSCE_WYSTAWIENIA = "";
}

// Goods are never moved to the warehouse that they are in.
void startOnATarget(ref company)
{
    if (MAG.ID_MAGAZYNU > 0 && MAG.ID_MAGAZYNU != GLO::ID_MAGAZYNU) return;
    MAG.ID_MAGAZYNU =
        one<ref>("select top 1 ID_MAGAZYNU from MAGAZYN where ID_FIRMY={} and ID_MAGAZYNU<>{} order by NAZWA", company, GLO::ID_MAGAZYNU);
}

Dictionary warehouses(ref& company, bool marks)
{
    Dictionary dictionary{"Magazyn_Brw",
                          "Magazyny",
                          "Magazyn",
                          MAG,
                          {{"Symbol", MAG.SYMBOL}, {"Nazwa", MAG.NAZWA, "", 36}, {"Stan", MAG.STAN_MAGAZYNU, "", 12}},
                          {.sorts = {{"nazwa", {MAG.NAZWA}}, {"symbol", {MAG.SYMBOL}}}, .range = {{MAG.ID_FIRMY, company}}},
                          {{"&Symbol", MAG.SYMBOL, Dictionary::unique},
                           {"&Nazwa", MAG.NAZWA, Dictionary::unique},
                           {"&Miejsce wystawienia", MAG.MIEJSCE_WYSTAWIENIA},
                           {"&Wyróżnik synchronizacji", MAG.WYROZNIK_SYNCHRONIZACJI}},
                          only("Konfig")};
    if (marks) dictionary.columns.insert(dictionary.columns.begin(), {"", MAG.ID_MAGAZYNU, Column::iconOnly});
    dictionary.uses = {{"ID_MAGAZYNU"}, {"ID_MAGAZYNU_DOCELOWEGO"}};
    dictionary.kept = [] { return MAG.ID_MAGAZYNU == GLO::ID_MAGAZYNU; };
    dictionary.prepare = prepareWarehouse;
    dictionary.stored = warehouseStored;
    return dictionary;
}

class SeveralWarehouses final : public DictionaryWindow {
public:
    explicit SeveralWarehouses(ref& company) : DictionaryWindow(warehouses(company, true))
    {
        layout(column(row(Sorting, stretch(), Marked), Rows, Buttons));
    }
private:
    Marks Marked{*this, Rows, MarkKind::warehouses, "magazynów"};
};
}

void MAGAZYN_BRW(ref company)
{
    const auto context = std::exchange(GLO::KONTEKST, "");
    if (context == "MAGIK" || context == "FILTRDOKHANDL" || context == "GENZAM") {
        SeveralWarehouses(company).Run();
        return;
    }
    Dictionary dictionary = warehouses(company, false);
    if (context == "MM") {
        dictionary.title = "Magazyn docelowy";
        startOnATarget(company);
    }
    if (context == "KOPIAZAM") {
        dictionary.title = "Magazyny zsynchronizowane";
        dictionary.list.filter = sqlText("A.WYROZNIK_SYNCHRONIZACJI<>'' and A.WYROZNIK_SYNCHRONIZACJI="
                                         "(select WYROZNIK_SYNCHRONIZACJI from MAGAZYN where ID_MAGAZYNU={})",
                                         GLO::ID_MAGAZYNU);
    }
    DictionaryWindow(dictionary).Run();
}

bool pickWorkingWarehouse(text consequence)
{
    if (!picked(MAGAZYN_BRW, GLO::ID_FIRMY)) return false;
    return MAG.STAN_MAGAZYNU == "Praca"
           || refused(fmt::format("Magazyn jest w stanie {}!{}{}", CLIP(MAG.STAN_MAGAZYNU), consequence.empty() ? "" : "|", consequence));
}
