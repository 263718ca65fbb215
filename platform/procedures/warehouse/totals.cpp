#include "platform/procedures/warehouse/totals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/values/positionvalue.hpp"
#include <map>

namespace warehouse {
namespace {
struct Position : Group {
    COLUMN(std::string, code, "= rtrim(p.KOD_VAT)");
    COLUMN(decimal,     rate, "= v.STAWKA");
    COLUMN(bool,        against, "= p.RODZAJ_POZYCJI = case d.ROZCHOD when 1 then 'P' else 'R' end");
    COLUMN(Text<1>,     RODZAJ_POZYCJI);
    COLUMN(decimal,     ILOSC);
    COLUMN(decimal,     PRZELICZNIK);
    COLUMN(decimal,     RABAT);
    COLUMN(decimal,     RABAT2);
    COLUMN(decimal,     CENA_NETTO);
    COLUMN(decimal,     CENA_BRUTTO);
    COLUMN(decimal,     CENA_DOKLADNA);
    COLUMN(decimal,     CENA_NETTO_WAL);
    COLUMN(decimal,     CENA_BRUTTO_WAL);
    COLUMN(decimal,     CZB_MARZA);
};
}

std::vector<VatLine> vatLines(Server& db, const std::string& condition, text mode)
{
    struct Sum {
        decimal rate = 0, base = 0, currency = 0;
        decimal untaxed = 0;  // of a sale on the margin: what the goods cost
    };
    std::map<std::string, Sum> sums;
    bool gross = isGross(mode);
    for (const Position& p : readAll<Position>(
             db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
                 " left join STAWKA_VAT v on v.KOD_VAT = p.KOD_VAT where p.ILOSC <> 0 and "
                     + condition)) {
        int sign = p.against ? -1 : 1;
        Sum& sum = sums[p.code];
        sum.rate = p.rate;
        const PositionValue worth(p, gross ? p.CENA_BRUTTO : p.CENA_NETTO);
        sum.base = money(sum.base + sign * worth.value);
        if (gross) sum.untaxed = money(sum.untaxed + sign * std::min(worth.value, money(worth.quantity * p.CZB_MARZA)));
        sum.currency = money(sum.currency + sign * PositionValue(p, gross ? p.CENA_BRUTTO_WAL : p.CENA_NETTO_WAL).value);
    }
    std::vector<VatLine> lines;
    auto both = gross ? fromGross : fromNet;
    for (const auto& [code, sum] : sums) {
        Amount base = both(money(sum.base - sum.untaxed), sum.rate);
        base += {sum.untaxed, sum.untaxed};
        lines.push_back({{base, both(sum.currency, sum.rate)}, code});
    }
    return lines;
}

Totals totalsOf(Server& db, ref document, text mode, const std::string& narrowed)
{
    ref corrected =
        db.value<ref>("select ID_DOK_KORYGOWANEGO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and DOK_KOREKTY = 1", document);
    Totals totals;
    for (auto [side, sign] : {std::pair{document, 1}, {corrected, -1}}) {
        if (!side) continue;
        for (const VatLine& line : vatLines(db, sqlText("p.ID_DOK_MAGAZYNOWEGO = {}", side) + narrowed, mode)) {
            totals.base += line.base * sign;
            totals.currency += line.currency * sign;
        }
    }
    return totals;
}

void storeTotals(Server& db, ref document)
{
    auto mode = db.value<std::string>("select BRUTTO_NETTO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document);
    Amount sum = totalsOf(db, document, mode).base;
    updateRow(db, "DOKUMENT_MAGAZYNOWY", document, {{"WARTOSC_NETTO", sum.net}, {"WARTOSC_BRUTTO", sum.gross}});
}

std::string narrowedTo(int positions)
{
    enum { goodsAndServices = 2, packaging = 3 };
    return positions == goodsAndServices ? " and p.RODZAJ_ARTYKULU <> 'O'" : positions == packaging ? " and p.RODZAJ_ARTYKULU = 'O'" : "";
}

// The other side stays where it agrees with the entered one, so that the mode can be changed there and back.
void completePrices(Server& db, text table, const std::string& condition, text mode)
{
    const std::string factor = "(1 + coalesce((select STAWKA from STAWKA_VAT v where v.KOD_VAT = p.KOD_VAT), 0) / 100.0)";
    const std::string purchase =
        table == "POZYCJA_ZAMOWIENIA"
            ? sqlText("(select z.TYP from ZAMOWIENIE z where z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA) = {}", +orders::toSupplier)
            : "p.RODZAJ_POZYCJI = 'P'";
    const std::string ofCurrency =
        sqlText("iif(" + purchase + ", {}, {})", PositionValue::placesFor(true), PositionValue::placesFor(false));
    std::string changes;
    for (const auto& [currency, places] : {std::pair<std::string, std::string>{"", "2"}, {"_WAL", ofCurrency}}) {
        const std::string net = "CENA_NETTO" + currency, gross = "CENA_BRUTTO" + currency;
        const auto rounded = [](const std::string& price, const std::string& to) { return "round(" + price + ", " + to + ")"; };
        // What goods taxed by their margin were bought for bears no VAT.
        const auto taxed = [&](const std::string& price, const std::string& share, const std::string& whole) {
            if (!currency.empty() || table == "POZYCJA_ZAMOWIENIA") return whole;
            return "iif(p.CZB_MARZA > 0, " + price + " " + share + " * max(" + price + " - p.CZB_MARZA, 0), " + whole + ")";
        };
        const auto completed = [&](const std::string& side, const std::string& entered, const std::string& fromSide,
                                   const std::string& fromEntered) {
            return side + " = iif(" + entered + " in (" + rounded(fromSide, places) + ", " + rounded(fromSide, "2") + "), " + side + ", "
                   + rounded(fromEntered, places) + ")";
        };
        changes += changes.empty() ? "" : ", ";
        changes += isGross(mode) ? completed(net, gross, taxed(net, "+ (" + factor + " - 1)", net + " * " + factor),
                                             taxed(gross, "- (1 - 1 / " + factor + ")", gross + " / " + factor))
                                 : completed(gross, rounded(net, places), gross + " / " + factor, net + " * " + factor);
    }
    db.execute("update " + std::string(table) + " as p set " + changes + " where " + condition);
}
}
