// The delivery to issue from when the user gives a code instead of picking an article: the first with free goods that bears it. An index
// finds its article without any, too: it can be ordered, a service needs none, and the position tells who has the goods.
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace {

struct Candidate : Group {
    COLUMN(ref,  delivery, "= p.ID_POZ_DOK_MAG");
    COLUMN(ref,  article,  "= a.ID_ARTYKULU");
    COLUMN(ref,  piece,    "= a.ID_JEDNOSTKI");
    COLUMN(date, day,      "= p.DATA");
};

std::string bearing(text kind, text code)
{
    if (same(kind, "Indeks katalogowy")) return sqlText("a.INDEKS_KATALOGOWY = {}", code);
    if (same(kind, "Indeks handlowy")) return sqlText("a.INDEKS_HANDLOWY = {}", code);
    if (same(kind, "Nr serii")) return sqlText("p.NR_SERII = {}", code);
    if (same(kind, "Kod egzemplarzowy"))
        return sqlText("exists (select 1 from KOD_EGZEMPLARZA k where k.ID_POZYCJI_DOK_MAG = p.ID_POZ_DOK_MAG and k.KOD_EGZEMPLARZA = {}"
                       " and k.FLAGA_STANU <> KodEgzemplarza::deleted and ",
                       code)
               + codes::timesIssued("k", "p.ID_ARTYKULU") + " < " + codes::timesAvailable("k", "p.ID_ARTYKULU") + ")";
    throw Refusal("Nieznany rodzaj kodu: " + std::string(kind));
}

Rows articleWithIndex(Server& db, ref warehouse, text kind, text code)
{
    return db.query("select ID_ARTYKULU, 0, " + prices::usualUnit(TradeSide::sale) + ", 0, 0 from ARTYKUL a where ID_MAGAZYNU = {} and "
                        + bearing(kind, code) + " order by 1 limit 1",
                    warehouse);
}

Rows deliveryWithCode(Server& db, ref warehouse, int32 /*family*/, std::string kind, std::string code)
{
    if (CLIP(code).empty()) return {};
    const bool piece = same(kind, "Kod egzemplarzowy");
    const std::string deliveries = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where ",
                      free = sqlText("a.ID_MAGAZYNU = {} and p.POZ_PRZYCHODU_OK = 1", warehouse)
                             + " and p.ILOSC - p.WYDANO - p.ZAREZERWOWANO > 0 and ",
                      inOrder = " order by p.DATA, 1";
    auto candidates = readAll<Candidate>(db, deliveries + free + bearing(kind, code) + inOrder);
    // A piece may have come back to another delivery than the one that had brought it.
    if (candidates.empty() && piece)
        candidates =
            readAll<Candidate>(db, deliveries + free + "a.ID_ARTYKULU in (select p.ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where "
                                       + bearing(kind, code) + " and p.POZ_PRZYCHODU_OK = 1 and p.ILOSC <= p.WYDANO)" + inOrder);
    const auto unitOf = [&](const Candidate& c) {
        if (piece) return c.piece;  // however many the usual unit holds
        return db.value<ref>("select " + prices::usualUnit(TradeSide::sale) + " from ARTYKUL a where ID_ARTYKULU = {}", c.article);
    };
    // Each article has its own order of issue; among several articles the one delivered first wins.
    if (!candidates.empty())
        for (const warehouse::Share& share : warehouse::freeDeliveries(db, candidates[0].article))
            for (const Candidate& c : candidates)
                if (c.delivery == share.delivery) return Rows::of(c.article, 0, unitOf(c), c.delivery, c.day);
    return contains(kind, "Indeks") ? articleWithIndex(db, warehouse, kind, code) : Rows();
}
const TableFunction registered{"HX_FuncPodajDostaweDoRozchodu", "id_artykulu, id_jednostki_alt, id_jednostki, id_pozycji, data",
                               deliveryWithCode};

}
