#include "platform/procedures/packaging/links.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"

namespace packaging {
namespace {
// `document` and `condition` are over positions `p`, their documents `d` and links `w`.
std::vector<Link> linksOf(Server& db, const std::string& document, const std::string& condition)
{
    return readAll<Link>(
        db, "from (select " + document
                + " as document, w.ID_ARTYKULU_WIAZ as article, w.ILOSC_MIN as leastGoods, sum(p.ILOSC) as goods,"
                  " sum(round(w.ILOSC_WIAZ * p.ILOSC / w.ILOSC, 2)) as quantity, w.JEDNOSTKA_WIAZ as unit, w.ZAOKRAGLENIE as rounding,"
                  " case when w.PRZELICZNIK_WIAZ > 0 then w.PRZELICZNIK_WIAZ else 1 end as factor"
                  " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join "
                + savedRows("ARTYKUL_WIAZANY")
                + " w on w.ID_ARTYKULU = p.ID_ARTYKULU"
                  " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                  " where p.RODZAJ_POZYCJI = 'R' and p.ILOSC > 0 and w.ILOSC > 0 and "
                + condition + " group by 1, 2, 3 having sum(p.ILOSC) >= w.ILOSC_MIN) group by 1, 2");
}
}

std::vector<Link> soldTogether(Server& db, int family, ref document)
{
    const std::string added = sqlText("p.FLAGA_STANU = {} and ", +warehouse::added) + warehouse::positionsOf(family, document);
    std::vector<Link> links = linksOf(db, "null", "w.RODZAJ <> 'O' and " + added);
    for (Link& link : links)
        link.quantity -= db.value<decimal>(
            "select total(p.ILOSC) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.RODZAJ_POZYCJI = 'R' and +p.ID_ARTYKULU = {} and " + added,
            link.article);
    std::erase_if(links, [](const Link& link) { return quantityOf(link.quantity) <= 0; });
    return links;
}

std::vector<Link> packagingOf(Server& db, int family, ref document, ref user)
{
    const bool ofWarehouse = family == warehouse::ofWarehouse;
    std::string chosen =
        document ? sqlText("({})", document) : marked(ofWarehouse ? MarkKind::warehouseDocuments : MarkKind::commercialDocuments, user);
    std::string positions =
        !ofWarehouse ? "p.ID_DOK_HANDLOWEGO in " + chosen
                     : "p.ID_DOK_MAGAZYNOWEGO in (select coalesce(c.ID_OST_KOREKTY, c.ID_DOK_MAGAZYNOWEGO) from DOKUMENT_MAGAZYNOWY c"
                       " where c.ID_DOK_MAGAZYNOWEGO in "
                           + chosen + ")";
    return linksOf(db, "coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO)", "w.RODZAJ = 'O' and " + positions);
}

decimal wholeQuantity(Server& db, const Link& link)
{
    constexpr int up = 1;
    if (prices::findUnit(db, link.article).value_or(prices::Unit{}).divisible) return link.quantity;
    return link.rounding == up ? std::ceil(link.quantity) : std::floor(link.quantity);
}

bool isMarked(Server& db, const Link& link, ref user)
{
    return anyRow(db, "from ZAZNACZONE where UZYCIE = {} and ID_SESJI = {} and ID = {} and ID2 = {}", MarkKind::linkedArticles, user,
                  link.article, link.document);
}

ref returnOf(Server& db, ref document)
{
    return db.value<ref>("select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_RO = {}", document);
}
}
