// Issues at purchase prices that took goods from the receipt get its present prices. Their count comes back as the error's text.
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include <map>

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(int32, unused);
    COLUMN(ref,   document);
    COLUMN(ref,   user);
};

Rows revalue(Server& db, const Arguments& a)
{
    if (readDocument(db, a.document).isOpen()) throw Refusal("Dokument przychodu nie jest zatwierdzony!");
    std::map<ref, std::vector<ref>> issues;
    for (auto [document, position] :
         db.select<ref, ref>("select distinct r.ID_DOK_MAGAZYNOWEGO, r.ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s"
                             " cross join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_PRZYCH = coalesce(s.ID_OST_KOREKTY, s.ID_POZ_DOK_MAG)"
                             " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH"
                             " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = r.ID_DOK_MAGAZYNOWEGO"
                             " where s.ID_DOK_MAGAZYNOWEGO = {} and d.WYCENA = 'Z'",
                             a.document))
        issues[document].push_back(position);
    if (issues.empty()) return {};
    for (const auto& [document, positions] : issues) {
        Document d = readDocument(db, document);
        if (d.isOpen())
            throw Refusal(Refusal::held, "Dokument rozchodu " + CLIP(d.NUMER) + " jest właśnie modyfikowany" + heldBy(db, d.SEMAFOR) + "!");
        beginChange(db, d, a.user);
        for (ref position : positions) {
            costAnew(db, position, a.document);
            valueAtPurchasePrice(db, position);
            followPosition(db, position);
        }
        approve(db, document, {.onlyRevalues = true});
    }
    throw Done("Przeliczono rozchody: " + std::to_string(issues.size()) + ".");
}
const Procedure registered{"HX_PrzeliczRozchodyWcenachZakupu", revalue};
}
