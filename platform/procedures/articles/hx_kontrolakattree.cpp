// May articles stand on this branch? A refusal with a question mark is asked, and Yes gives the branch up.
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/articles/categorytree.hpp"
#include "platform/procedures/common/refusals.hpp"

namespace {

struct Branch : Group {
    COLUMN(ref, company);
    COLUMN(ref, branch);
};

Rows checkBranch(Server& db, const Branch& a)
{
    auto found = db.select<ref, int, std::string>(
        "select ID_MAGAZYNU, POZIOM, KOD_TREE from KATEGORIA_ARTYKULU_TREE where ID_KATEGORII_TREE = {} and ID_FIRMY = {}", a.branch,
        a.company);
    if (found.empty()) throw Refusal("Nie ma takiej kategorii wielopoziomowej!");
    auto& [warehouse, level, code] = found[0];
    if (anyRow(db, "from KATEGORIA_ARTYKULU_TREE where ID_MAGAZYNU = {} and POZIOM > {} and KOD_TREE like {}", warehouse, level,
               articles::codesFrom(code, level)))
        throw Refusal(refusals::question, "Wybrana kategoria wielopoziomowa ma podkategorie. Czy zrezygnować z tej kategorii?");
    return {};
}
const Procedure registered{"HX_KontrolaKatTree", checkBranch};

}
