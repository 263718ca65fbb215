// Moves an article, or the marked ones, to a branch of the tree of categories.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/holders.hpp"

namespace {

struct Move : Group {
    COLUMN(ref,   warehouse);
    COLUMN(ref,   article);
    COLUMN(ref,   branch);
    COLUMN(ref,   user);
    COLUMN(int32, kind);
};

Rows moveToBranch(Server& db, const Move& a)
{
    if (!anyRow(db, "from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE = {} and ID_MAGAZYNU = {}", a.branch, a.warehouse))
        throw Refusal("W tym magazynie nie ma takiej kategorii wielopoziomowej!");
    const std::string chosen = articles::chosen(a.article, a.kind, a.user);
    db.execute("update ARTYKUL set ID_KATEGORII_TREE = {} where +ID_MAGAZYNU = {} and ID_ARTYKULU in " + chosen + " and not "
                   + isInForm("ARTYKUL.ID_ARTYKULU"),
               a.branch, a.warehouse);
    endWithoutThoseInForms(db, chosen, a.kind, a.user);
    return {};
}
const Procedure registered{"HX_TreeZmienKategorie", moveToBranch};

}
