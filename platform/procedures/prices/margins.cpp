#include "platform/procedures/prices/margins.hpp"
#include "platform/procedures/orders/costing.hpp"

namespace prices {
namespace {
Rows forecast(Server& db, const WU_PrognozaMarzyPozycji& a)
{
    orders::Costing costing(db, CLIP(a.withdrawal));
    PositionMargin m;
    m.weigh({money(a.net), money(a.gross)}, costing.costOf({.article = a.article,
                                                            .quantity = a.quantity,
                                                            .ordered = a.ofOrder ? a.position : ref(),
                                                            .issue = a.ofOrder ? ref() : a.position,
                                                            .delivery = a.delivery,
                                                            .fromStock = a.direction != "P"}));
    m.message = costing.remark();
    m.article = a.article;
    m.position = a.position;
    m.quantity = a.factor > 0 ? a.quantity / a.factor : a.quantity;
    std::tie(m.name, m.index, m.leastMarkup) =
        db.select<std::string, std::string, decimal>("select NAZWA, INDEKS_KATALOGOWY, MIN_NARZUT from ARTYKUL where ID_ARTYKULU = {}",
                                                     a.article)
            .at(0);
    Rows answer{{}, {Record(m).values()}};
    for (const ColumnInfo& column : layoutOf<PositionMargin>().columns) answer.names.emplace_back(column.name);
    return answer;
}
const Procedure registered{forecast};

// The last correction of a position holds its deliveries; the position gets the share of its own quantity, less that of `corrected`.
Rows purchaseValue(Server& db, ref position, ref corrected)
{
    const std::string positions = " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}";
    const decimal quantity =
        db.value<decimal>("select ILOSC" + positions, position) - db.value<decimal>("select ILOSC" + positions, corrected);
    const auto [taken, net, gross] = db.select<decimal, decimal, decimal>(
                                           "select total(ILOSC), total(NETTO), total(BRUTTO) from ZAKUP_WYDANIA where ID_POZ_DOK_MAG = {}",
                                           db.value<ref>("select coalesce(ID_OST_KOREKTY, ID_POZ_DOK_MAG)" + positions, position))
                                         .at(0);
    const decimal share = taken > 0 ? quantity / taken : 0;
    return Rows::of(money(net * share), money(gross * share));
}
const TableFunction registeredValue{"HX_FuncPodajWartZakupuPozDokHandl", "netto, brutto", purchaseValue};
}
}
