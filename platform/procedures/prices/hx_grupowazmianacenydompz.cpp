// The sale prices typed on the marked positions of a receipt become their articles' default prices.
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include <fmt/format.h>

namespace {
struct Arguments : Group {
    COLUMN(ref,   document);
    COLUMN(int32, marks);
    COLUMN(ref,   user);
};

Rows change(Server& db, const Arguments& a)
{
    int leftOut = 0;
    for (auto [article, net, gross] : db.select<ref, decimal, decimal>(
             "select ID_ARTYKULU, round(CN_SPRZ_PZ / PRZELICZNIK, 2), round(CB_SPRZ_PZ / PRZELICZNIK, 2)"
             " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and RODZAJ_POZYCJI = 'P' and ILOSC > 0"
             " and CN_SPRZ_PZ > 0 and ID_POZ_DOK_MAG in "
                 + marked(a.marks, a.user) + " order by ID_POZ_DOK_MAG",
             a.document)) {
        if (db.value<bool>("select " + isInForm(sqlText("{}", article)))) ++leftOut;
        else
            db.execute("update CENA_ARTYKULU set CENA_NETTO = {}, CENA_BRUTTO = {} where ID_ARTYKULU = {}"
                       " and ID_CENY = (select ID_CENY_DOM from ARTYKUL where ID_ARTYKULU = {})",
                       net, gross, article, article);
    }
    if (leftOut) throw Done(fmt::format("Pominięto artykuły, które są właśnie poprawiane: {}.", leftOut));
    return {};
}
const Procedure registered{"HX_GrupowaZmianaCenyDomPZ", change};
}
