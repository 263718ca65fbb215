#include "platform/procedures/prices/margins.hpp"
#include "platform/procedures/orders/costing.hpp"
#include <optional>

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

// What goods bought at net prices cost with VAT follows from their value: a grosz of rounding in the price of a piece would grow with them.
const std::string grossCost = "iif(d.BRUTTO_NETTO = 'Brutto', z.BRUTTO, round(z.NETTO * (100 + coalesce(v.STAWKA, 0)) / 100.0, 2))";

// Lent packaging that comes back takes its cost back.
std::optional<Amount> costOfReturned(Server& db, ref position)
{
    for (auto [quantity, net, gross] : db.select<decimal, decimal, decimal>(
             "select p.ILOSC, a.CENA_ZAKUPU_NETTO, a.CENA_ZAKUPU_BRUTTO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
             " join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU where p.ID_POZ_DOK_MAG = {} and p.RODZAJ_POZYCJI = 'P'",
             position))
        return Amount{money(quantity * net), money(quantity * gross)};
    return std::nullopt;
}

// The deliveries lie with the last correction of a position. What it cost before that is in the history, which knows net values only.
Amount costOf(Server& db, ref position)
{
    if (const auto returned = costOfReturned(db, position)) return *returned;
    const std::string row = " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}";
    const ref last = db.value<ref>("select coalesce(ID_OST_KOREKTY, ID_POZ_DOK_MAG)" + row, position);
    const auto [net, gross] =
        db.select<decimal, decimal>("select total(z.NETTO), total(" + grossCost
                                        + ") from ZAKUP_WYDANIA z join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG ="
                                          " z.ID_POZ_DOK_PRZYCH join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                                          " left join STAWKA_VAT v on v.KOD_VAT = p.KOD_VAT where z.ID_POZ_DOK_MAG = {}",
                                    last)
            .at(0);
    if (last == position) return {money(net), money(gross)};
    decimal booked = 0;
    for (ref each = position; each; each = db.value<ref>("select iif(POZ_KOREKTY, ID_POZ_KORYGOWANEJ, null)" + row, each))
        booked += db.value<decimal>("select total(WARTOSC_ZAKUPU) from HISTORIA_MAGAZYNU where ID_DOKUMENTU = (select ID_DOK_MAGAZYNOWEGO"
                                        + row + ") and ID_POZYCJI = {} and RODZAJ = 'R'",
                                    each, each);
    if (net != 0) return {money(booked), money(booked * gross / net)};
    const auto code = db.value<std::string>("select VAT_ZAKUPU from ARTYKUL where ID_ARTYKULU = (select ID_ARTYKULU" + row + ")", position);
    return fromNet(money(booked), vatRate(db, code));
}

Rows purchaseValue(Server& db, ref position, ref corrected)
{
    Amount cost = costOf(db, position);
    if (corrected) cost += costOf(db, corrected) * -1;
    return Rows::of(cost.net, cost.gross);
}
const TableFunction registeredValue{"HX_FuncPodajWartZakupuPozDokHandl", "netto, brutto", purchaseValue};
}
}
