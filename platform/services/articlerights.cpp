#include "platform/services/articlerights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"

namespace {

std::vector<ref> warehousesIn(const std::string& query)
{
    std::vector<ref> ids;
    for (const auto& [id] : rows<ref>(query)) ids.push_back(id);
    return ids;
}

}

ref warehouseOfArticle(ref article) { return one<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU={}", article); }

bool maySeeStockBefore(const DokumentMagazynowy& count)
{
    const bool opening = count.RODZAJ_DOKUMENTU == "BO" || count.RODZAJ_DOKUMENTU == "BT";
    return may("ArtykOgladStanow", count.ID_MAGAZYNU) && may(opening ? "BilPodgladStanuPrzed" : "RemPodgladStanuPrzed", count.ID_MAGAZYNU);
}

bool mayOpenArticles() { return mayOrWarned("Artyk", "Brak uprawnień na dostęp do artykułów!", GLO::ID_MAGAZYNU); }

std::vector<ref> warehousesOfArticles(int32 marks, ref current)
{
    const std::string articles = ILEZAZNACZONYCH(marks) ? markedSelect(marks) : sqlText("{}", current);
    return warehousesIn("select distinct ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU in (" + articles + ")");
}

std::vector<ref> warehousesOfCompany() { return warehousesIn(sqlText("select ID_MAGAZYNU from MAGAZYN where ID_FIRMY={}", GLO::ID_FIRMY)); }

bool permittedIn(const std::vector<ref>& warehouses, text right, text refusal)
{
    for (const ref warehouse : warehouses) {
        if (may(right, warehouse)) continue;
        std::string told(refusal);
        if (warehouse != GLO::ID_MAGAZYNU)
            told += "|Zmiana objęłaby artykuły magazynu: " + one<std::string>("select NAZWA from MAGAZYN where ID_MAGAZYNU={}", warehouse);
        return mayOrWarned(right, told, warehouse);
    }
    return true;
}
