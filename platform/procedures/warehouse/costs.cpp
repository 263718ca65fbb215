#include "platform/procedures/warehouse/costs.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse {
namespace {
constexpr decimal roundingOfLink = 0.015;

Amount rounded(const Amount& cost) { return {money(cost.net), money(cost.gross)}; }
Amount operator-(const Amount& a, const Amount& b) { return {a.net - b.net, a.gross - b.gross}; }

struct Taken {
    decimal quantity = 0;
    Amount cost;
};

Taken takenIn(Server& db, const std::string& table, const std::string& row, const Amount& price)
{
    for (auto [quantity, costed, net, gross] :
         db.select<decimal, bool, decimal, decimal>("select ILOSC, KOSZT_NETTO is not null, KOSZT_NETTO, KOSZT_BRUTTO from " + table + row))
        return {quantity, costed ? Amount{net, gross} : rounded(price * quantity)};
    return {};
}

// What returns to these deliveries have booked for their changed prices.
std::string fromRowsOfReturns(const std::string& deliveries)
{
    return " from (select distinct r.ID_DOK_MAGAZYNOWEGO as CORRECTION, s.ID_POZ_ORYGINALNEJ as FIRST from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s"
           " cross join ZWROT_DO_DOSTAWY z on z.ID_POZ_PRZYCH = s.ID_POZ_DOK_MAG cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r"
           " on r.ID_POZ_DOK_MAG = z.ID_POZ_ROZCH_KOR where s.ID_POZ_DOK_MAG in "
           + deliveries + ") cross join HISTORIA_MAGAZYNU h on h.ID_DOKUMENTU = CORRECTION and h.ID_POZYCJI = FIRST";
}

// What a pending change took goes back first, so that cancelling it leaves the cost as it was.
Amount costLeft(const Taken& held, Taken approved, decimal left)
{
    if (left < approved.quantity || held.quantity <= approved.quantity) approved = {};
    approved.cost += (held.cost - approved.cost) * ((left - approved.quantity) / (held.quantity - approved.quantity));
    return approved.cost;
}
}

Amount priceOf(Server& db, ref delivery)
{
    for (std::string table : {"T_POZYCJA_MAG", "POZYCJA_DOKUMENTU_MAGAZYNOWEGO"})
        for (auto [net, gross, factor] :
             db.select<decimal, decimal, decimal>("select " + receiptPrice + ", price_after_discounts(p.CENA_BRUTTO, p.RABAT, p.RABAT2, "
                                                      + receiptPlaces + "), p.PRZELICZNIK from " + table + " p where ID_POZ_DOK_MAG = {}",
                                                  delivery))
            return Amount{net, gross} * (1 / factor);
    throw Refusal("Nie znaleziono dostawy!");
}

// Positions that an earlier edition has booked without one keep their value until they are changed.
void keepExactPrices(Server& db, ref document)
{
    db.execute(
        "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set CENA_DOKLADNA = iif(d.MODE = 'Brutto', round(price_after_discounts(CENA_BRUTTO,"
        " RABAT, RABAT2, "
            + receiptPlaces
            + ") * 100.0 / (100 + coalesce((select STAWKA from STAWKA_VAT v where v.KOD_VAT = p.KOD_VAT), 0)), 8), 0)"
              " from (select n.BRUTTO_NETTO as MODE, t.BRUTTO_NETTO as BEFORE from DOKUMENT_MAGAZYNOWY n left join T_DOKUMENT_MAGAZYNOWY t"
              " on t.ID_DOK_MAGAZYNOWEGO = n.ID_DOK_MAGAZYNOWEGO where n.ID_DOK_MAGAZYNOWEGO = {}) d"
              " where ID_DOK_MAGAZYNOWEGO = {} and RODZAJ_POZYCJI = 'P'"
              " and (CENA_DOKLADNA <> 0 or (d.MODE = 'Brutto' and (FLAGA_STANU <> EditState::atRest or d.BEFORE is not 'Brutto')))"
              " and (round(CENA_DOKLADNA, 4) <> CENA_NETTO or RABAT <> 0 or RABAT2 <> 0)",
        document, document);
}

void link(Server& db, ref issue, ref delivery, decimal quantity, Returned isReturn)
{
    const std::string row = sqlText(" where ID_POZ_DOK_ROZCH = {} and ID_POZ_DOK_PRZYCH = {}", issue, delivery);
    const Amount price = priceOf(db, delivery);
    const Taken held = takenIn(db, "TABELA_POWIAZAN_POZYCJI", row, price);
    const decimal left = quantityOf(held.quantity + quantity);
    Amount cost = held.cost;
    if (quantity > 0) {
        // Rounded over all that the delivery has given, so that its issues together cost exactly its value.
        const auto issued = db.value<decimal>("select WYDANO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", delivery);
        cost += rounded(price * (issued + quantity)) - rounded(price * issued);
    } else cost = costLeft(held, takenIn(db, "T_TABELA_POWIAZAN_POZYCJI", row, price), left);
    if (isReturn == Returned::toCopy)
        if (const Taken copied = takenIn(db, "T_TABELA_POWIAZAN_POZYCJI", row, price); copied.quantity == left) cost = copied.cost;

    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set WYDANO = round(WYDANO + {}, 6) where ID_POZ_DOK_MAG = {}", quantity, delivery);
    if (held.quantity > 0) db.execute("delete from TABELA_POWIAZAN_POZYCJI" + row);
    if (left > 0)
        db.execute("insert into TABELA_POWIAZAN_POZYCJI (ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH, ILOSC, KOSZT_NETTO, KOSZT_BRUTTO)"
                   " values ({}, {}, {}, {}, {})",
                   issue, delivery, left, cost.net, cost.gross);
    if (std::fabs(price.net * held.quantity - held.cost.net) > roundingOfLink
        && !anyRow(db, "from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR = {} and ID_POZ_PRZYCH = {}", issue,
                   delivery))  // a return: when booked
        revalueIssued(db, delivery);
}

void fixCosts(Server& db, ref document)
{
    for (std::string side : {"ID_POZ_DOK_ROZCH", "ID_POZ_DOK_PRZYCH"})
        db.execute("update TABELA_POWIAZAN_POZYCJI as l set (KOSZT_NETTO, KOSZT_BRUTTO) = (select z.NETTO, z.BRUTTO from ZAKUP_WYDANIA z"
                   " where z.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH and z.ID_POZ_DOK_PRZYCH = l.ID_POZ_DOK_PRZYCH)"
                   " where KOSZT_NETTO is null and "
                   + side + " in " + idsOfPositions(document));
}

// The row stands with the last approved position of the delivery's chain, and holds what the earlier ones and the returns do not. That of a
// return stands with the correction, unless this is older than the price; it names the first position of the chain and no contractor, as it is
// neither bought from nor sold to him.
void revalueIssued(Server& db, ref delivery, ref correction)
{
    const decimal price = priceOf(db, delivery).net;
    auto [quantity, share] =
        db.select<decimal, decimal>("select total(ILOSC), total(round(ILOSC * {}, 2) - KOSZT_NETTO) from TABELA_POWIAZAN_POZYCJI"
                                    " where ID_POZ_DOK_PRZYCH = {} and abs(ILOSC * {} - KOSZT_NETTO) > {}",
                                    price, delivery, price, roundingOfLink)
            .at(0);
    auto [position, document, first, chain] =
        db.select<ref, ref, ref, ref>(
              "select a.ID_POZ_DOK_MAG, a.ID_DOK_MAGAZYNOWEGO, p.ID_POZ_ORYGINALNEJ, d.ID_DOK_ORYGINALNEGO"
              " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
              " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO a on a.ID_POZ_DOK_MAG = iif(d.FLAGA_STANU = {} and p.POZ_KOREKTY = 1,"
              " p.ID_POZ_KORYGOWANEJ, p.ID_POZ_DOK_MAG) where p.ID_POZ_DOK_MAG = {}",
              +added, delivery)
            .at(0);
    if (correction && readDocument(db, correction).DATA >= readDocument(db, document).DATA) {
        position = first;
        document = correction;
        quantity = db.value<decimal>("select total(ILOSC_ZWRACANA) from ZWROT_DO_DOSTAWY where ID_POZ_PRZYCH = {} and ID_POZ_ROZCH_KOR in "
                                         + idsOfPositions(correction),
                                     delivery);
    }
    db.execute("delete from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {} and ID_POZYCJI = {} and KOREKTA = {}", document, position,
               +ofIssuedPrice);
    const auto [returned, ofReturns] =
        db.select<decimal, decimal>("select total(ILOSC), total(WARTOSC_ZAKUPU)" + fromRowsOfReturns(sqlText("({})", delivery))).at(0);
    if (document != correction) quantity += returned;
    const decimal rest =
        money(share - ofReturns
              - db.value<decimal>("select total(h.WARTOSC_ZAKUPU) from DOKUMENT_MAGAZYNOWY d cross join HISTORIA_MAGAZYNU h"
                                  " on h.ID_DOKUMENTU = d.ID_DOK_MAGAZYNOWEGO cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                  " on p.ID_POZ_DOK_MAG = h.ID_POZYCJI where d.ID_DOK_ORYGINALNEGO = {} and p.ID_POZ_ORYGINALNEJ = {}"
                                  " and h.KOREKTA = {}",
                                  chain, first, +ofIssuedPrice));
    if (rest == 0) return;
    db.execute(
        "insert into HISTORIA_MAGAZYNU (ID_ARTYKULU, ID_POZYCJI, ID_DOKUMENTU, ID_DOK_HANDLOWEGO, ID_KONTRAHENTA,"
        " ID_MAGAZYNU_DOCELOWEGO, ID_TYPU, RODZAJ, NUMER, DATA, KONTRAHENT, WYCENA, KOREKTA, ILOSC, CENA, WARTOSC_ZAKUPU, ZYSK)"
        " select p.ID_ARTYKULU, p.ID_POZ_DOK_MAG, d.ID_DOK_MAGAZYNOWEGO, d.ID_DOKUMENTU_HANDLOWEGO, iif(d.ROZCHOD = 1, null,"
        " d.ID_KONTRAHENTA), d.ID_MAGAZYNU_DOCELOWEGO, d.ID_TYPU, 'P', d.NUMER, d.DATA, iif(d.ROZCHOD = 1, '', d.KONTRAHENT), d.WYCENA,"
        " {}, {}, {}, {}, {}"
        " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = {}"
        " where p.ID_POZ_DOK_MAG = {}",
        +ofIssuedPrice, quantityOf(quantity), quantity > 0 ? money(rest / quantity) : 0, rest, -rest, document, position);
}

void revalueReturned(Server& db, ref correction)
{
    for (ref delivery :
         readIds(db, "select distinct ID_POZ_PRZYCH from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR in " + idsOfPositions(correction)))
        revalueIssued(db, delivery, correction);
}

void forgetReturned(Server& db, const std::string& deliveries)
{
    db.execute("delete from HISTORIA_MAGAZYNU where ID_HISTORII in (select ID_HISTORII" + fromRowsOfReturns(deliveries) + ")");
}

void costAnew(Server& db, ref issue, ref receipt)
{
    for (ref delivery :
         readIds(db,
                 "select ID_POZ_DOK_PRZYCH from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH = {} and +ID_POZ_DOK_PRZYCH in"
                 " (select ID_OST_KOREKTY from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {})",
                 issue, receipt)) {
        const Amount price = priceOf(db, delivery);
        db.execute("update TABELA_POWIAZAN_POZYCJI set KOSZT_NETTO = round(ILOSC * {}, 2), KOSZT_BRUTTO = round(ILOSC * {}, 2)"
                   " where ID_POZ_DOK_ROZCH = {} and ID_POZ_DOK_PRZYCH = {}",
                   price.net, price.gross, issue, delivery);
        revalueIssued(db, delivery);
    }
}

// The average of the deliveries' own prices where it gives the cost: rounding would make the price of a small quantity look odd.
std::string priceTakenBy(const std::string& issue)
{
    const auto priceIn = [](const std::string& table) {
        return "(select " + receiptPrice + " / p.PRZELICZNIK from " + table + " p where p.ID_POZ_DOK_MAG = z.ID_POZ_DOK_PRZYCH)";
    };
    return "(select iif(round(LISTED, 2) = round(COST, 2), LISTED, COST) / nullif(QUANTITY, 0) from (select total(z.ILOSC) as QUANTITY,"
           " total(z.NETTO) as COST, total(z.ILOSC * coalesce("
           + priceIn("T_POZYCJA_MAG") + ", " + priceIn("POZYCJA_DOKUMENTU_MAGAZYNOWEGO")
           + ")) as LISTED from ZAKUP_WYDANIA z where z.ID_POZ_DOK_MAG = " + issue + "))";
}

// The limit, which is none, keeps SQLite from working a price out for each column that it sets.
void valueAt(Server& db, const std::string& prices)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set RABAT = 0, CENA_DOKLADNA = round(n.PRICE * p.PRZELICZNIK, 8),"
               " CENA_NETTO = round(round(n.PRICE * p.PRZELICZNIK, 8), 4), CENA_BRUTTO = round(n.PRICE * p.PRZELICZNIK"
               " * (1 + coalesce((select STAWKA from STAWKA_VAT v where v.KOD_VAT = p.KOD_VAT), 0) / 100.0), 2) from ("
               + prices + " limit -1) n where p.ID_POZ_DOK_MAG = n.ID and n.PRICE is not null");
}

void valueAtPurchasePrice(Server& db, ref position)
{
    valueAt(db, sqlText("select i.ID, " + priceTakenBy("i.ID") + " as PRICE from (select {} as ID) i", position));
}
}
