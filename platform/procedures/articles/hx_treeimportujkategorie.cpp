// Adds a top branch for each flat category that has no branch of its name, and puts those of the category's articles there that have none.
#include "platform/procedures/articles/categorytree.hpp"

namespace {

struct Import : Group {
    COLUMN(ref, warehouse);
    COLUMN(ref, user);
};

Rows importFlat(Server& db, const Import& a)
{
    articles::CategoryTree tree(db, a.warehouse);
    for (auto& [category, name] :
         db.select<ref, std::string>("select ID_KATEGORII, NAZWA from KATEGORIA_ARTYKULU where ID_MAGAZYNU = {}"
                                     " and NAZWA not in (select NAZWA from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU = {}) order by NAZWA",
                                     a.warehouse, a.warehouse))
        db.execute("update ARTYKUL set ID_KATEGORII_TREE = {} where ID_MAGAZYNU = {} and ID_KATEGORII = {} and ID_KATEGORII_TREE is null",
                   tree.add(0, name), a.warehouse, category);
    tree.store();
    return {};
}
const Procedure registered{"HX_TreeImportujKategorie", importFlat};

}
