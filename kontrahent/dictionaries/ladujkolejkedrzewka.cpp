#include "kontrahent/dictionaries.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/globals.hpp"

namespace {

constexpr byte onlyFlat = 1, onlyTree = 2;
ref flatOf, treeOf;  // the warehouses that the queues hold

void loadFlat(ref warehouse)
{
    ART_DRZEWKO.clear();
    TreeNode& all = ART_DRZEWKO.emplace_back();
    all.NAZWA = "Wszystkie";
    all.IKONA = 1;
    for (auto& [id, name] :
         rows<ref, std::string>("select ID_KATEGORII, NAZWA from KATEGORIA_ARTYKULU where ID_MAGAZYNU={} order by NAZWA", warehouse)) {
        TreeNode& node = ART_DRZEWKO.emplace_back();
        node.NAZWA = name;
        node.IKONA = node.POZIOM = 1;
        node.WARUNEK = sqlText("A.ID_KATEGORII={}", id);
        node.ID = id;
    }
    flatOf = warehouse;
}

void loadTree(ref warehouse)
{
    auto branches =
        records<TreeNode>("select k.ID_KATEGORII_TREE ID, k.NAZWA, k.KOD_TREE KOD,"
                          " k.POZIOM * case when u.ROZWIN_ZWIN in (1, -1) then u.ROZWIN_ZWIN else k.ROZWIN_ZWIN end POZIOM"
                          " from KATEGORIA_ARTYKULU_TREE k"
                          " left join INTER_UZYTKOWNIK_KAT_TREE u on u.ID_KATEGORII_TREE=k.ID_KATEGORII_TREE and u.ID_UZYTKOWNIKA={}"
                          " where k.ID_MAGAZYNU={} order by k.KOD_TREE",
                          GLO::ID_UZYTKOWNIKA, warehouse);
    ART_DRZEWKOTREE.assign(branches.begin(), branches.end());
    for (TreeNode& node : ART_DRZEWKOTREE) node.IKONA = std::abs(node.POZIOM) + 1;
    treeOf = warehouse;
}

}

void LADUJKOLEJKEDRZEWKA(ref warehouse, byte what)
{
    if (!ART_DRZEWKO_LOADED) flatOf = treeOf = 0;
    if (what != onlyTree && flatOf != warehouse) loadFlat(warehouse);
    if (what != onlyFlat && treeOf != warehouse) loadTree(warehouse);
    ART_DRZEWKO_LOADED = 1;
}
