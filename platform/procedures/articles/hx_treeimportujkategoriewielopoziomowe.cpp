// Adds what another warehouse's tree has more; articles that stand on no branch may follow by their catalogue index.
#include "platform/procedures/articles/categorytree.hpp"

namespace {

struct Import : Group {
    COLUMN(ref,  warehouse);
    COLUMN(ref,  source);
    COLUMN(ref,  user);
    COLUMN(bool, tiesArticles);
};

Rows importTree(Server& db, const Import& a)
{
    articles::CategoryTree tree(db, a.warehouse);
    std::vector<ref> path{ref()};  // the copies from the top down to the last one
    for (auto& [branch, level, name] : db.select<ref, int, std::string>(
             "select ID_KATEGORII_TREE, POZIOM, NAZWA from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU = {} and POZIOM > 0 order by KOD_TREE",
             a.source)) {
        path.resize(std::min(path.size(), std::size_t(level)));
        path.push_back(tree.addMissing(path.back(), name));
        if (!a.tiesArticles) continue;
        db.execute("update ARTYKUL set ID_KATEGORII_TREE = {} where ID_MAGAZYNU = {} and ID_KATEGORII_TREE is null and INDEKS_KATALOGOWY in"
                   " (select INDEKS_KATALOGOWY from ARTYKUL where ID_MAGAZYNU = {} and ID_KATEGORII_TREE = {} and INDEKS_KATALOGOWY <> '')",
                   path.back(), a.warehouse, a.source, branch);
    }
    tree.store();
    return {};
}
const Procedure registered{"HX_TreeImportujKategorieWielopoziomowe", importTree};

}
