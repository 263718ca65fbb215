// The one cash document of a payer for his receipts of a day.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/numbering/numbering.hpp"
#include "platform/procedures/settlements/settlements.hpp"

namespace settlements {
namespace {
struct CollectedPart : Group {
    COLUMN(ref,         payment, "= f.ID_DOKUMENTU_FINANSOWEGO");
    COLUMN(ref,         company, "= f.ID_FIRMY");
    COLUMN(ref,         warehouse, "= f.ID_MAGAZYNU");
    COLUMN(ref,         type, "= f.ID_TYPU");
    COLUMN(date,        day, "= f.DATA");
    COLUMN(std::string, paid, "= r.NUMER");
    COLUMN(bool,        shared, "= exists (select 1 from INTER_FIN_ROZRACH o where o.ID_DOKUMENTU_FINANSOWEGO = f.ID_DOKUMENTU_FINANSOWEGO"
                                " and +o.ID_ROZRACHUNKU <> r.ID_ROZRACHUNKU)");
};
const std::string tiesOfPart = " where ID_DOKUMENTU_FINANSOWEGO = {} and +ID_ROZRACHUNKU = {}";
}

bool collectsReceipts(Server& db, ref company, ref payer)
{
    return anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and ZBIORCZE_PLATNOSCI = 1", payer)
           && same(companySetting(db, company, "KPDoDetalu"), "Zbiorcze");
}

bool isCollected(Server& db, ref payment)
{
    return anyRow(db, "from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO = {} and ZBIORCZY <> {}", payment, +alone);
}

void separate(Server& db, ref settlement)
{
    for (const CollectedPart& part : readAll<CollectedPart>(
             db,
             "from ROZRACHUNEK r cross join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO in (select ID_DOKUMENTU_FINANSOWEGO"
             " from INTER_FIN_ROZRACH where ID_ROZRACHUNKU = r.ID_ROZRACHUNKU) where r.ID_ROZRACHUNKU = {} and f.ZBIORCZY <> {}",
             settlement, +alone)) {
        ref own = part.payment;
        if (part.shared) {
            const auto number =
                numbering::take(db, {numbering::financialDocument, part.company, part.warehouse, part.type, part.day}).shown;
            db.commitDurably();
            own = copyRow(db, "DOKUMENT_FINANSOWY", part.payment, {{"NUMER", number}});
            db.execute("update INTER_FIN_ROZRACH set ID_DOKUMENTU_FINANSOWEGO = {}" + tiesOfPart, own, part.payment, settlement);
            dropOrLower(db, part.payment);
            dropOrLower(db, own);
        }
        updateRow(db, "DOKUMENT_FINANSOWY", own, {{"ZBIORCZY", +alone}, {"OPIS", Text<50>("Zapłata za " + part.paid)}});
    }
}

void dropOrLower(Server& db, ref payment)
{
    const std::string ties = sqlText("from INTER_FIN_ROZRACH where ID_DOKUMENTU_FINANSOWEGO = {}", payment);
    if (!anyRow(db, ties)) db.execute("delete from DOKUMENT_FINANSOWY where ID_DOKUMENTU_FINANSOWEGO = {}", payment);
    else
        db.execute("update DOKUMENT_FINANSOWY set KWOTA = (select round(total(abs(KWOTA)), 2) " + ties
                       + ") where ID_DOKUMENTU_FINANSOWEGO = {} and ZBIORCZY <> {}",
                   payment, +alone);
}
}
