#include "platform/procedures/warehouse/stock.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/warehouse/corrections.hpp"
#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/warehouse/pieces.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include <algorithm>
#include <functional>
#include <map>
#include <utility>

namespace warehouse {
namespace {
struct Position : Group {
    COLUMN(ref,     id, "= p.ID_POZ_DOK_MAG");
    COLUMN(ref,     article, "= p.ID_ARTYKULU");
    COLUMN(ref,     document, "= p.ID_DOK_MAGAZYNOWEGO");
    COLUMN(ref,     invoice, "= d.ID_DOKUMENTU_HANDLOWEGO");
    COLUMN(ref,     ordered, "= p.ID_POZ_ZAM");
    COLUMN(ref,     chosen, "= " CHOSEN_DELIVERY("p"));
    COLUMN(bool,    issue, "= p.RODZAJ_POZYCJI = 'R'");
    COLUMN(decimal, quantity, "= case when p.RODZAJ_ARTYKULU <> 'U' and p.TRYBREJESTRACJI = Registration::ordinary then p.ILOSC else"
        " 0 end");
    COLUMN(decimal, before, "= case when t.RODZAJ_ARTYKULU <> 'U' and t.TRYBREJESTRACJI = Registration::ordinary then t.ILOSC else 0 end");
    COLUMN(decimal, taken, "= (select round(sum(l.ILOSC), 6) from TABELA_POWIAZAN_POZYCJI l where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG)");
    COLUMN(decimal, disposed, "= round(p.WYDANO + p.ZAREZERWOWANO, 6)");
    COLUMN(bool,    negative, "= p.ILOSC < 0");
    COLUMN(bool,    atPurchasePrice, "= d.WYCENA = 'Z'");
    COLUMN(bool,    unchanged, "= p.FLAGA_STANU = EditState::atRest");
    COLUMN(bool,    inChange, "= d.FLAGA_STANU = EditState::changed or d.ID_DOKUMENTU_HANDLOWEGO is not null");
    COLUMN(bool,    live, "= p.POZ_PRZYCHODU_OK");
    COLUMN(bool,    choosesDelivery, "= (select a.WYMUSZAJ_DOSTAWY = 1 from ARTYKUL a where a.ID_ARTYKULU = p.ID_ARTYKULU)");
    // The last day of a delivery that it may take from; 0 = any.
    COLUMN(date,    latest, "= iif((select c.WARTOSC from PARAMETR_KONFIGURACJI c where c.ZAKRES = 's' and c.ID_FIRMY = d.ID_FIRMY"
                            " and c.ID_UZYTKOWNIKA = 0 and c.KLUCZ = 'DataZakSprzDostawa') = 'Blokuj', d.DATA, 0)");

    // What a pending change holds of an approved quantity, so that it can be cancelled, is none.
    decimal surplus() const { return quantityOf(taken - std::max(quantity, before)); }
};
const std::string fromPositions =
    "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
    " left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG ";

// A delivery that grows in a pending change offers no more than was approved, so that the change can always be cancelled.
const std::string leftOnDelivery = "min(p.ILOSC, coalesce(t.ILOSC, p.ILOSC)) - p.WYDANO";
const std::string fromLiveDeliveries =
    " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"
    " where p.POZ_PRZYCHODU_OK and p.POZ_PRZYCHODU_OK = 1 and p.ILOSC > p.WYDANO and p.ID_ARTYKULU = ";

// "order by" over deliveries `p`.
std::string orderOfIssue(Server& db, ref article, text withdrawal)
{
    auto found = db.select<std::string, ref>(
        "select a.ZASADA_ZDEJMOWANIA_ZE_STANU, m.ID_FIRMY from ARTYKUL a join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
        " where a.ID_ARTYKULU = {}",
        article);
    auto [rule, company] = found.empty() ? std::tuple<std::string, ref>() : found[0];
    rule = UPPER(CLIP(rule));
    if (!rule.ends_with("IFO")) rule = UPPER(CLIP(withdrawal));
    if (rule.empty()) rule = UPPER(companySetting(db, company, "FIFO_LIFO"));
    // A corrected delivery keeps its turn.
    const std::string earliest = "p.DATA, coalesce(p.ID_POZ_ORYGINALNEJ, p.ID_POZ_DOK_MAG)";
    const std::string latest = "p.DATA desc, coalesce(p.ID_POZ_ORYGINALNEJ, p.ID_POZ_DOK_MAG) desc";
    if (rule == "DWFIFO") return " order by p.DATA_WAZNOSCI = 0, p.DATA_WAZNOSCI, " + earliest;
    if (rule == "DWLIFO") return " order by p.DATA_WAZNOSCI desc, " + latest;
    return " order by " + (rule == "LIFO" ? latest : earliest);
}

std::vector<Share> sharesOf(Server& db, const std::string& sql)
{
    std::vector<Share> shares;
    for (auto [delivery, quantity] : db.select<ref, decimal>(sql))
        if (quantityOf(quantity) > 0) shares.push_back({delivery, quantityOf(quantity)});
    return shares;
}

// What the delivery `p` has only because goods came back to it after the day: until then somebody else had them.
std::string broughtBackAfter(date day)
{
    return sqlText("ifnull((select max(0, sum(z.ILOSC_ZWRACANA) - (select total(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l"
                   " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO r on r.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH"
                   " where l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG and r.DATA > {}))",
                   day)
           + returnsAfter("p.ID_POZ_DOK_MAG", day) + " group by z.ID_POZ_PRZYCH), 0)";
}

// SQL for what is free on deliveries that the position may take from, in the order of issue.
std::string freeFor(Server& db, ref article, text withdrawal, date latest = 0)
{
    const std::string free = leftOnDelivery + " - p.ZAREZERWOWANO" + (latest ? " - " + broughtBackAfter(latest) : "");
    return sqlText("select p.ID_POZ_DOK_MAG, " + free + fromLiveDeliveries + "{} and " + free + " > 0", article)
           + (latest ? sqlText(" and p.DATA <= {}", latest) : "") + orderOfIssue(db, article, withdrawal);
}

date cameOn(Server& db, ref delivery)
{
    return db.value<date>("select DATA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", delivery);
}

// More of a position comes from where it came from; for goods whose delivery the user chooses, only from there.
void preferOwnDeliveries(Server& db, const Position& p, std::vector<Share>& free)
{
    const std::vector<ref> own = readIds(db, "select ID_POZ_DOK_PRZYCH from TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH = {}", p.id);
    const auto isOwn = [&](const Share& share) { return std::ranges::count(own, share.delivery) > 0; };
    if (p.choosesDelivery) std::erase_if(free, std::not_fn(isOwn));
    else std::ranges::stable_partition(free, isOwn);
}

// The other positions `q` of the pending change that the position belongs to: of its document, and of all under the same invoice.
std::string siblingsOf(const Position& p)
{
    return sqlText("q.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where +FLAGA_STANU = {}"
                   " and (ID_DOK_MAGAZYNOWEGO = {} or ID_DOKUMENTU_HANDLOWEGO = {})) and +q.ID_ARTYKULU = {} and q.ID_POZ_DOK_MAG <> {}",
                   +changed, p.document, p.invoice, p.article, p.id);
}

// A change may use what it gives back itself: its other positions hold that only to be able to be put back. Answers how much it was.
decimal takeFromSiblings(Server& db, const Position& p, decimal quantity)
{
    if (!p.inChange) return 0;
    const decimal wanted = quantity;
    std::map<ref, decimal> spare;
    for (auto [sibling, delivery, linked, unused] : db.select<ref, ref, decimal, decimal>(
             "select q.ID_POZ_DOK_MAG, l.ID_POZ_DOK_PRZYCH, l.ILOSC, round((select sum(ILOSC) from TABELA_POWIAZAN_POZYCJI"
             " where ID_POZ_DOK_ROZCH = q.ID_POZ_DOK_MAG) - q.ILOSC, 6) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO q"
             " cross join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_ROZCH = q.ID_POZ_DOK_MAG where "
             + siblingsOf(p) + " order by 1, 2")) {
        if ((p.chosen && delivery != p.chosen) || (p.latest && cameOn(db, delivery) > p.latest)) continue;
        decimal& left = spare.try_emplace(sibling, unused).first->second;
        const decimal moved = std::min({quantity, linked, left});
        if (moved <= 0) continue;
        link(db, sibling, delivery, -moved);
        link(db, p.id, delivery, moved);
        left = quantityOf(left - moved);
        quantity = quantityOf(quantity - moved);
    }
    return quantityOf(wanted - quantity);
}

std::string shown(decimal quantity) { return replaced(textOf(quantityOf(quantity)), ".", ","); }

// Where the goods are that are in the warehouse and yet not free: on documents that somebody has open, and reserved for orders.
std::string holdersOf(Server& db, const Position& p)
{
    std::string holders;
    const auto name = [&holders](const std::string& holder, decimal quantity) { holders += "|" + holder + ": " + shown(quantity); };
    for (const auto& [user, kind, quantity] : db.select<std::string, std::string, decimal>(
             "select u.NAZWA, d.RODZAJ_DOKUMENTU, sum((select sum(l.ILOSC) from TABELA_POWIAZAN_POZYCJI l"
             " where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG) - min(p.ILOSC, coalesce(t.ILOSC, 0))) as HELD from DOKUMENT_MAGAZYNOWY d"
             " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO"
             " left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG left join UZYTKOWNIK u on u.ID_UZYTKOWNIKA = d.SEMAFOR"
             " where d.SEMAFOR > 0 and +p.ID_ARTYKULU = {} and d.ID_DOK_MAGAZYNOWEGO <> {} group by d.ID_DOK_MAGAZYNOWEGO"
             " having HELD > 0 order by HELD desc limit 3",
             p.article, p.document))
        name(CLIP(user) + " ma otwarty dokument " + CLIP(kind), quantity);
    for (
        const auto& [order, quantity] : db.select<std::string, decimal>(
            "select z.NUMER, sum(r.ZAREZERWOWANO) as HELD from (select p.ID_POZ_DOK_MAG as DELIVERY" + fromLiveDeliveries
                + "{} and p.ZAREZERWOWANO > 0) cross join TABELA_POWIAZAN_ZAMOWIEN r on r.ID_POZ_DOK_MAG = DELIVERY and +r.REZ_REALIZ = {}"
                  " join ZAMOWIENIE z on z.ID_ZAMOWIENIA = r.ID_ZAMOWIENIA group by z.ID_ZAMOWIENIA having HELD > 0 order by HELD desc limit 3",
            p.article, +orders::reservation))
        name("zarezerwowano na zamówienie " + CLIP(order), quantity);
    return holders;
}

// What is missing tells what there is.
bool maySeeStock(Server& db, ref article)
{
    return may("ArtykOgladStanow", db.value<ref>("select ID_MAGAZYNU from ARTYKUL where ID_ARTYKULU = {}", article));
}

// The shares that make the quantity. An article may have thousands of small deliveries, so all are read only when the first few don't do.
std::vector<Share> chosenFor(Server& db, const Position& p, decimal quantity, text withdrawal)
{
    const std::string all = freeFor(db, p.article, withdrawal, p.latest);
    if (!p.chosen && p.taken == 0)
        if (std::vector<Share> first = sharesOf(db, all + " limit 10"); sumOf(first) >= quantity) return firstOf(first, quantity);
    std::vector<Share> free = sharesOf(db, all);
    const decimal available = sumOf(free);
    if (p.chosen) std::erase_if(free, [&](const Share& share) { return share.delivery != p.chosen; });
    else if (p.taken > 0) preferOwnDeliveries(db, p, free);
    if (const decimal missing = quantityOf(quantity - sumOf(free)); missing > 0)
        quantity = quantityOf(quantity - takeFromSiblings(db, p, missing));
    if (available >= quantity && sumOf(free) < quantity) throw Refusal("Wybrana dostawa nie zawiera wystarczającej ilości towaru!");
    if (available < quantity)
        throw Refusal(refusals::shortage,
                      "Na magazynie nie ma wystarczającej ilości towaru!|" + articleName(db, p.article)
                          + (maySeeStock(db, p.article) ? ": brakuje " + shown(quantity - available) + "." + holdersOf(db, p) : "."));
    return firstOf(free, quantity);
}

decimal take(Server& db, const Position& p, decimal quantity, text withdrawal)
{
    const decimal wanted = quantity;
    if (p.ordered) {
        for (const Share& reserved : orders::release(db, p.ordered, quantity, p.chosen)) {
            if (p.latest && cameOn(db, reserved.delivery) > p.latest) continue;
            link(db, p.id, reserved.delivery, reserved.quantity);
            quantity = quantityOf(quantity - reserved.quantity);
        }
    }
    const std::vector<Share> shares = chosenFor(db, p, quantity, withdrawal);
    for (const Share& share : shares) link(db, p.id, share.delivery, share.quantity);
    return quantityOf(wanted - quantity + sumOf(shares));
}

decimal giveBack(Server&, const Position&, decimal quantity, text withdrawal);

// What another position had of the delivery before the change returns to it, so that cancelling finds everything.
decimal letGo(Server& db, const Position& p, const Share& share)
{
    link(db, p.id, share.delivery, -share.quantity);
    if (!p.inChange) return -share.quantity;
    decimal quantity = share.quantity, more = 0;
    for (auto [sibling, lacking] : db.select<ref, decimal>(
             "select q.ID_POZ_DOK_MAG, round(t.ILOSC - coalesce(l.ILOSC, 0), 6) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO q"
             " cross join T_TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_ROZCH = q.ID_POZ_DOK_MAG and t.ID_POZ_DOK_PRZYCH = {}"
             " left join TABELA_POWIAZAN_POZYCJI l on l.ID_POZ_DOK_ROZCH = t.ID_POZ_DOK_ROZCH and l.ID_POZ_DOK_PRZYCH = t.ID_POZ_DOK_PRZYCH"
             " where "
                 + siblingsOf(p) + " and round(t.ILOSC - coalesce(l.ILOSC, 0), 6) > 0 order by 1",
             share.delivery)) {
        const decimal returned = std::min(quantity, lacking);
        if (returned <= 0) break;
        link(db, sibling, share.delivery, returned, Returned::toCopy);
        quantity = quantityOf(quantity - returned);
        const Position holder = readOne<Position>(db, fromPositions + "where p.ID_POZ_DOK_MAG = {}", sibling).value();
        if (holder.surplus() > 0) more += giveBack(db, holder, holder.surplus(), {});
    }
    return quantityOf(more - quantity);
}

// What was taken last goes back first, but of pieces with codes those that the position still names stay as long as any other. What the copy
// of a pending change took stays.
decimal giveBack(Server& db, const Position& p, decimal quantity, text withdrawal)
{
    std::vector<Share> taken = sharesOf(
        db,
        sqlText(
            "select l.ID_POZ_DOK_PRZYCH, l.ILOSC - coalesce(t.ILOSC, 0) from TABELA_POWIAZAN_POZYCJI l"
            " join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
            " left join T_TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_ROZCH = l.ID_POZ_DOK_ROZCH and t.ID_POZ_DOK_PRZYCH = l.ID_POZ_DOK_PRZYCH"
            " where l.ID_POZ_DOK_ROZCH = {}",
            p.id)
            + orderOfIssue(db, p.article, withdrawal));
    std::ranges::reverse(taken);
    if (taken.size() > 1 && anyRow(db, "from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG = {}", p.id)) taken = namedLast(db, p.id, taken);
    decimal more = 0;
    for (const Share& share : firstOf(taken, quantity)) more += letGo(db, p, share);
    return quantityOf(more);
}

// Answers what its document holds more than before.
decimal matchDeliveries(Server& db, const Position& p, text withdrawal = {})
{
    if (p.negative) throw Refusal("Ilość na pozycji nie może być ujemna!");
    if (!p.issue) {
        if (p.disposed <= p.quantity) return 0;
        throw Refusal("Nie można zmniejszyć ilości, ponieważ towar został rozdysponowany lub zarezerwowany!|" + articleName(db, p.article));
    }
    const decimal missing = quantityOf(p.quantity - p.taken);
    if (missing <= 0 && p.surplus() <= 0) return 0;
    const decimal more = missing > 0 ? take(db, p, missing, withdrawal) : giveBack(db, p, p.surplus(), withdrawal);
    if (p.atPurchasePrice) valueAtPurchasePrice(db, p.id);
    return more;
}

void addHistoryToStock(Server& db, ref document, int sign)
{
    db.execute("update ARTYKUL set STAN = round(STAN + {} * moved.QUANTITY, 6)"
               " from (select ID_ARTYKULU as ID, sum(case RODZAJ when 'P' then ILOSC2 else -ILOSC2 end) as QUANTITY from HISTORIA_MAGAZYNU"
               " where ID_DOKUMENTU = {} group by +ID_ARTYKULU) moved where ID_ARTYKULU = moved.ID",
               sign, document);
}

// The net value of an issue `p` of the document `d`. A sale by gross prices is worth what is left of its gross value after the tax, from
// which a sale on the margin frees the `untaxed` price; its rounded net price would be off by up to half a grosz for every piece.
// An issue at purchase prices is worth its exact cost, until a changed price or a discount makes it follow its gross value too.
std::string netValue(const std::string& currency, const std::string& untaxed)
{
    const std::string gross = "position_value(p.CENA_BRUTTO" + currency + ", p.RABAT, p.RABAT2, 2, p.ILOSC, p.PRZELICZNIK)";
    const std::string free = "min(" + gross + ", position_value(" + untaxed + ", 0, 0, 4, p.ILOSC, p.PRZELICZNIK))";
    const std::string atCost = "(d.WYCENA = 'Z' and p.CENA_NETTO_R = p.CENA_DOKLADNA and p.RABAT = 0 and p.RABAT2 = 0)";
    return "iif(d.BRUTTO_NETTO = 'Brutto' and not " + atCost + ", round(" + free + " + round((" + gross + " - " + free
           + ") * 100.0 / (100 + coalesce((select STAWKA from STAWKA_VAT v where v.KOD_VAT = p.KOD_VAT), 0)), 8), 2), p.WARTOSC_NETTO"
           + currency + ")";
}

// A service moves no goods and costs nothing. The cost in the document's currency is at the rate of the position's own prices.
void insertHistory(Server& db, ref document)
{
    auto byDirection = [](const std::string& received, const std::string& issued) {
        return "iif(p.RODZAJ_POZYCJI = 'P', " + received + ", " + issued + ")";
    };
    const std::string taken = "(select round(total(z.NETTO), 2) from ZAKUP_WYDANIA z where z.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG)";
    db.execute(
        "with p as materialized (select p.ID_POZ_DOK_MAG, p.ID_DOK_MAGAZYNOWEGO, p.ID_DOK_HANDLOWEGO, p.ID_ARTYKULU, p.RODZAJ_POZYCJI,"
        " p.ILOSC, p.WYDANO, p.PRZELICZNIK, p.CENA_NETTO_R, p.CENA_NETTO_WAL_R, p.ILOSC * (p.RODZAJ_ARTYKULU <> 'U') as MOVED, "
            + byDirection(receiptValue, taken) + " as COST, " + byDirection(receiptValue, netValue("", "p.CZB_MARZA")) + " as NET, "
            + byDirection("p.WARTOSC_NETTO_WAL", netValue("_WAL", "0"))
            + " as CURRENCY_NET from A1_POZYCJA p"
              " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
              " where p.ID_DOK_MAGAZYNOWEGO = {} and (p.ILOSC > 0 or p.POZ_KOREKTY) and p.TRYBREJESTRACJI = Registration::ordinary)"
              " insert into HISTORIA_MAGAZYNU (ID_ARTYKULU, ID_POZYCJI, ID_DOKUMENTU, ID_DOK_HANDLOWEGO, ID_KONTRAHENTA, ID_MAGAZYNU_DOCELOWEGO,"
              " ID_TYPU, RODZAJ, NUMER, DATA, KONTRAHENT, WYCENA, ILOSC, ILOSC2, POZOSTALO, CENA, CENA_NETTO_WALUTA, WARTOSC,"
              " WARTOSC_NETTO_WALUTA, WARTOSC_ZAKUPU, WARTOSC_ZAKUPU_WALUTA, ZYSK)"
              " select p.ID_ARTYKULU, p.ID_POZ_DOK_MAG, d.ID_DOK_MAGAZYNOWEGO, p.ID_DOK_HANDLOWEGO, d.ID_KONTRAHENTA, d.ID_MAGAZYNU_DOCELOWEGO,"
              " d.ID_TYPU, p.RODZAJ_POZYCJI, d.NUMER, d.DATA, d.KONTRAHENT, d.WYCENA, p.ILOSC, p.MOVED,"
              " case p.RODZAJ_POZYCJI when 'P' then round(p.MOVED - p.WYDANO, 6) else 0 end, round(p.CENA_NETTO_R / p.PRZELICZNIK, 2),"
              " round(p.CENA_NETTO_WAL_R / p.PRZELICZNIK, 2), p.NET, p.CURRENCY_NET, p.COST,"
              " round(p.COST * p.CURRENCY_NET / nullif(p.NET, 0), 2), round(p.NET - p.COST, 2)"
              " from p cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO order by p.ID_POZ_DOK_MAG",
        document);
}

void rewriteHistory(Server& db, ref document, bool correction)
{
    addHistoryToStock(db, document, -1);
    db.execute("delete from HISTORIA_MAGAZYNU where ID_DOKUMENTU = {}", document);
    insertHistory(db, document);
    if (correction) corrections::bookAsChange(db, document);
    for (ref delivery : readIds(db,
                                "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}"
                                " and RODZAJ_POZYCJI = 'P' and (WYDANO > 0 or POZ_KOREKTY or (ILOSC > 0 and exists"
                                " (select 1 from ZWROT_DO_DOSTAWY z where z.ID_POZ_PRZYCH = ID_POZ_DOK_MAG)))",
                                document))
        revalueIssued(db, delivery);
    if (correction) revalueReturned(db, document);
    addHistoryToStock(db, document, 1);
    db.execute("update DOKUMENT_MAGAZYNOWY set KOSZT_NETTO = null, KOSZT_BRUTTO = null where ID_DOK_MAGAZYNOWEGO = {}", document);
    db.execute("update DOKUMENT_MAGAZYNOWY set (KOSZT_NETTO, KOSZT_BRUTTO) = (select WARTOSC_ZAKUPU_NETTO, WARTOSC_ZAKUPU_BRUTTO"
               " from WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}) where ID_DOK_MAGAZYNOWEGO = {}",
               document, document);
}

// Forms change positions by plain UPDATE too; a trigger notes them. A corrected document has handed its books on.
void followNotedPositions(Server& db)
{
    if (!anyRow(db, "from POZYCJA_ZMIENIONA")) return;
    auto noted = db.select<ref, ref, bool>(
        "select p.ID_POZ_DOK_MAG, d.ID_DOK_MAGAZYNOWEGO, d.FLAGA_STANU in (EditState::added, EditState::changed) from POZYCJA_ZMIENIONA n"
        " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = n.ID_POZ_DOK_MAG"
        " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
        " where coalesce(d.ID_OST_KOREKTY, d.ID_DOK_MAGAZYNOWEGO) = d.ID_DOK_MAGAZYNOWEGO order by 2, 1");
    ref booked;
    for (auto [position, document, open] : noted) {
        if (open) followPosition(db, position);
        else if (std::exchange(booked, document) != document) {
            keepExactPrices(db, document);
            book(db, document);
        }
    }
    db.execute("delete from POZYCJA_ZMIENIONA");
}
const BeforeCommit registered{followNotedPositions};
}

std::string returnsAfter(const std::string& delivery, date day)
{
    return " from ZWROT_DO_DOSTAWY z cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO k on k.ID_POZ_DOK_MAG = z.ID_POZ_ROZCH_KOR"
           " cross join DOKUMENT_MAGAZYNOWY c on c.ID_DOK_MAGAZYNOWEGO = k.ID_DOK_MAGAZYNOWEGO where z.ID_POZ_PRZYCH = "
           + delivery + sqlText(" and z.ILOSC_ZWRACANA > 0 and k.DATA <= {} and c.DATA > {} and c.FLAGA_STANU = {}", day, day, +atRest);
}

std::vector<Share> freeDeliveries(Server& db, ref article, text withdrawal, ref only)
{
    std::vector<Share> free = sharesOf(db, freeFor(db, article, withdrawal));
    if (only) std::erase_if(free, [&](const Share& share) { return share.delivery != only; });
    return free;
}

std::vector<Share> sharesOfBatch(Server& db, ref article, text batch, decimal quantity)
{
    const std::vector<Share> free = CLIP(batch).empty() ? std::vector<Share>() : freeDeliveries(db, article);
    std::vector<Share> bearing;
    bool unnamed = free.empty();
    for (const Share& share : free) {
        const auto own =
            db.value<std::string>("select NR_SERII from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", share.delivery);
        unnamed |= CLIP(own).empty();
        if (!same(own, batch)) continue;
        if (share.quantity >= quantity) return {{share.delivery, quantity}};
        bearing.push_back(share);
    }
    if (bearing.empty() && !unnamed) throw Refusal("W magazynie nie ma towaru o nr serii " + CLIP(batch) + "!");
    if (sumOf(bearing) >= quantity) return firstOf(bearing, quantity);
    return {{bearing.empty() ? ref() : bearing[0].delivery, quantity}};
}

std::vector<Share> firstOf(const std::vector<Share>& shares, decimal quantity)
{
    std::vector<Share> first;
    for (const Share& share : shares) {
        if (quantity <= 0) break;
        first.push_back({share.delivery, std::min(share.quantity, quantity)});
        quantity = quantityOf(quantity - share.quantity);
    }
    return first;
}

decimal sumOf(const std::vector<Share>& shares)
{
    decimal sum = 0;
    for (const Share& share : shares) sum = quantityOf(sum + share.quantity);
    return sum;
}

void countHeld(Server& db, const std::string& articles)
{
    db.execute("update ARTYKUL set (ILOSC_EDYTOWANA, ZAREZERWOWANO) = (select round(ARTYKUL.STAN - total(" + leftOnDelivery
               + "), 6),"
                 " round(total(p.ZAREZERWOWANO), 6)"
               + fromLiveDeliveries + "ARTYKUL.ID_ARTYKULU) where ID_ARTYKULU in " + articles);
}

void followPosition(Server& db, ref position, text withdrawal)
{
    Position p = readOne<Position>(db, fromPositions + "where p.ID_POZ_DOK_MAG = {}", position).value();
    const decimal held = matchDeliveries(db, p, withdrawal);
    if (p.ordered) orders::followRealization(db, p.ordered);
    if (p.ordered || p.live) countHeld(db, sqlText("({})", p.article));
    else if (held != 0)
        db.execute("update ARTYKUL set ILOSC_EDYTOWANA = round(ILOSC_EDYTOWANA + {}, 6) where ID_ARTYKULU = {}", held, p.article);
    if (p.unchanged) db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set FLAGA_STANU = {} where ID_POZ_DOK_MAG = {}", +changed, position);
    db.execute("delete from POZYCJA_ZMIENIONA where ID_POZ_DOK_MAG = {}", position);
}

void finishIssues(Server& db, ref document)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set DATA = d.DAY, TRYBREJESTRACJI = d.MODE"
               " from (select DATA as DAY, TRYBREJESTRACJI as MODE from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}) d"
               " where ID_DOK_MAGAZYNOWEGO = {} and POZ_KOREKTY is not 1 and (DATA <> d.DAY or TRYBREJESTRACJI <> d.MODE)",
               document, document);
    for (const Position& p : readAll<Position>(db, fromPositions + "where p.ID_DOK_MAGAZYNOWEGO = {}", document)) matchDeliveries(db, p);
}

void book(Server& db, ref document, int prices)
{
    std::string ofDocument = sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {}", document);
    const bool correction = anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and DOK_KOREKTY = 1", document);
    finishIssues(db, document);
    rewriteHistory(db, document, correction);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set FLAGA_STANU = {}, POZ_PRZYCHODU_OK = (p.RODZAJ_POZYCJI = 'P' and "
                   + movesStock + " and p.ILOSC > 0) where ID_DOK_MAGAZYNOWEGO = {}",
               +atRest, document);
    for (ref ordered : readIds(db, "select distinct ID_POZ_ZAM" + ofDocument + " and +ID_POZ_ZAM is not null"))
        orders::followRealization(db, ordered);
    countHeld(db, "(select ID_ARTYKULU" + ofDocument + ")");
    prices::followReceipt(db, document, prices);
    prices::takeTypedSalePrices(db, document);
    db.execute("delete from POZYCJA_ZMIENIONA where ID_POZ_DOK_MAG in (select ID_POZ_DOK_MAG" + ofDocument + ")");
    if (!correction && anyRow(db, ofDocument + " and ILOSC = 0"))
        erasePositions(db, "(select ID_POZ_DOK_MAG" + ofDocument + " and ILOSC = 0)");
    storeTotals(db, document);
}

void book(Server& db, ref document) { book(db, document, asBefore); }

// What it holds already of the wanted goods stays, at its cost.
bool takeExactly(Server& db, ref position, const std::vector<Share>& wanted)
{
    std::vector<Share> lacking = wanted;
    for (const Share& taken : sharesOf(db, sqlText("select ID_POZ_DOK_PRZYCH, ILOSC from TABELA_POWIAZAN_POZYCJI"
                                                   " where ID_POZ_DOK_ROZCH = {}",
                                                   position))) {
        auto share = std::ranges::find(lacking, taken.delivery, &Share::delivery);
        const decimal kept = share == lacking.end() ? 0 : std::min(share->quantity, taken.quantity);
        if (kept > 0) share->quantity = quantityOf(share->quantity - kept);
        if (kept < taken.quantity) link(db, position, taken.delivery, quantityOf(kept - taken.quantity));
    }
    Position p = readOne<Position>(db, fromPositions + "where p.ID_POZ_DOK_MAG = {}", position).value();
    decimal missing = sumOf(lacking);
    for (const Share& free : freeDeliveries(db, p.article)) {
        auto share = std::ranges::find(lacking, free.delivery, &Share::delivery);
        if (share == lacking.end() || share->quantity == 0) continue;
        decimal quantity = std::min(share->quantity, free.quantity);
        link(db, position, free.delivery, quantity);
        missing = quantityOf(missing - quantity);
    }
    if (p.atPurchasePrice) valueAtPurchasePrice(db, position);
    return missing == 0;
}

// What was approved keeps its goods, so that the change can always be cancelled.
void takeByDay(Server& db, ref document)
{
    std::vector<Position> anew;
    for (const Position& p :
         readAll<Position>(db, fromPositions + "where p.ID_DOK_MAGAZYNOWEGO = {} and p.RODZAJ_POZYCJI = 'R'", document)) {
        if (!p.latest || p.taken <= p.before) continue;
        const auto taken = sharesOf(db, sqlText("select l.ID_POZ_DOK_PRZYCH, l.ILOSC - coalesce(t.ILOSC, 0) from TABELA_POWIAZAN_POZYCJI l"
                                                " left join T_TABELA_POWIAZAN_POZYCJI t on t.ID_POZ_DOK_ROZCH = l.ID_POZ_DOK_ROZCH"
                                                " and t.ID_POZ_DOK_PRZYCH = l.ID_POZ_DOK_PRZYCH where l.ID_POZ_DOK_ROZCH = {}",
                                                p.id));
        const bool cameLater = std::ranges::any_of(taken, [&](const Share& share) { return cameOn(db, share.delivery) > p.latest; });
        if (cameLater && p.choosesDelivery)
            throw Refusal("Towar pochodzi z dostawy o dacie późniejszej niż data dokumentu!|" + articleName(db, p.article));
        if (!cameLater && (p.choosesDelivery || p.chosen || p.ordered)) continue;
        for (const Share& share : taken) link(db, p.id, share.delivery, -share.quantity);
        anew.push_back(p);
    }
    for (const Position& p : anew) {
        followPosition(db, p.id);
        countHeld(db, sqlText("({})", p.article));
    }
}

void giveBackBeyondCopies(Server& db, ref document)
{
    constexpr decimal everything = 1e12;
    for (const Position& p : readAll<Position>(
             db,
             fromPositions
                 + "where p.ID_DOK_MAGAZYNOWEGO = {} and exists (select 1 from TABELA_POWIAZAN_POZYCJI l left join"
                   " T_TABELA_POWIAZAN_POZYCJI o on o.ID_POZ_DOK_ROZCH = l.ID_POZ_DOK_ROZCH and o.ID_POZ_DOK_PRZYCH = l.ID_POZ_DOK_PRZYCH"
                   " where l.ID_POZ_DOK_ROZCH = p.ID_POZ_DOK_MAG and l.ILOSC > coalesce(o.ILOSC, 0))",
             document))
        giveBack(db, p, everything, {});
}

void refuseRepeatedOnInvoice(Server& db, const std::string& positions)
{
    for (
        auto [number, isNew, holder] : db.select<std::string, bool, ref>(
            "select h.NUMER, h.FLAGA_STANU = EditState::added, h.SEMAFOR from POZYCJA_DOKUMENTU_MAGAZYNOWEGO c cross join DOKUMENT_HANDLOWY h"
            " on h.ID_DOKUMENTU_HANDLOWEGO = c.ID_DOK_HANDLOWEGO where c.ID_POZ_OBROTOWEJ in "
            + positions + " limit 1"))
        throw Refusal(isNew ? "Do paragonu jest właśnie wystawiana faktura" + heldBy(db, holder) + "!"
                            : "Do paragonu wystawiono fakturę " + CLIP(number) + "!|Proszę najpierw usunąć tę fakturę.");
}

void erasePositions(Server& db, const std::string& positions)
{
    refuseRepeatedOnInvoice(db, positions);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_POZ_OBROTOWEJ = null where ID_POZ_OBROTOWEJ in " + positions
               + " and ID_POZ_DOK_MAG in (select ID_POZ_OBROTOWEJ from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG in " + positions
               + ")");
    db.execute("delete from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG in " + positions);
    forgetReturned(db, positions);
    db.execute("delete from ZWROT_DO_DOSTAWY where ID_POZ_ROZCH_KOR in " + positions + " or ID_POZ_PRZYCH in " + positions);
    for (std::string table : {"INTER_KOSZT_POZ", "CENA_DOSTAWY", "CENA_SPRZED_DOSTAWY"})
        db.execute("delete from " + table + " where ID_POZ_DOK_MAG in " + positions);
    db.execute("delete from ZAZNACZONE where UZYCIE in ({}, {}) and ID in " + positions, MarkKind::warehousePositions,
               MarkKind::commercialPositions);
    db.execute("delete from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG in " + positions);
}
}
