// What is left of a debt: of a document with all its corrections and the deposits that it has replaced.
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/tables/states.hpp"
#include <algorithm>
#include <map>
#include <utility>

namespace settlements {
namespace {
// Payers and currencies each have a debt of their own, and so has every cost of a purchase.
#define DEBT_OF(r) #r ".ID_PLATNIKA || rtrim(" #r ".SYM_WAL) || iif(" #r ".ID_POZYCJI = 0, '', '/' || " #r ".NUMER)"
#define PAID(amount)                                                                                                                       \
    "(select total(i." amount ") from INTER_FIN_ROZRACH i where i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and"                                   \
    " i.CZY_POWSTAJE_ROZRACHUNEK <> InterFinRozrach::makesSettlement)"

struct Part : Group {
    COLUMN(ref,         ID_ROZRACHUNKU);
    COLUMN(std::string, debt, "= " DEBT_OF(r));
    COLUMN(int32,       KIERUNEK_ZAPLATY);
    COLUMN(bool,        isDeposit, "= TYP_DOK = 'm'");
    COLUMN(bool,        inCurrency, "= SYM_WAL <> ''");
    COLUMN(decimal,     DO_ZAPLATY);
    COLUMN(decimal,     DO_ZAPLATY_WAL);
    COLUMN(decimal,     base, "= round(DO_ZAPLATY - " PAID("KWOTA") ", 2)");
    COLUMN(decimal,     currency, "= round(DO_ZAPLATY_WAL - " PAID("KWOTA_WAL") ", 2)");

    decimal own() const { return inCurrency ? currency : base; }
    bool isOwedToUs() const { return KIERUNEK_ZAPLATY * own() > 0; }
    // At the rate of the document, whatever it was when a part was paid.
    decimal inBase(decimal left) const
    {
        if (!inCurrency || left == 0) return left;
        return money(left * (DO_ZAPLATY_WAL != 0 ? DO_ZAPLATY / DO_ZAPLATY_WAL : own() != 0 ? base / own() : 0));
    }
    void store(Server& db, decimal left) const
    {
        const decimal leftInBase = inBase(left);
        updateRow(db, "ROZRACHUNEK", ID_ROZRACHUNKU,
                  {{"POZOSTALO", leftInBase},
                   {"POZOSTALO_WAL", inCurrency ? left : 0},
                   {"ROZLICZONY", left == 0 ? 2 : int(leftInBase != DO_ZAPLATY)}});
    }
};

// Of a settlement `s` that belongs to a document `h`: the others `r`, of documents `k`. A deposit that has lapsed belongs to its invoice.
std::string othersOf(const std::string& documents)
{
    return " from ROZRACHUNEK s cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = case when s.TYP_DOK = 'h' then s.ID_DOKUMENTU"
           " when s.TYP_DOK = 'm' and s.DO_ZAPLATY = 0"
           " then (select ID_FAKTURY_RO from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = s.ID_DOKUMENTU) end"
           " cross join DOKUMENT_HANDLOWY k on "
           + documents
           + " cross join ROZRACHUNEK r on (r.TYP_DOK = 'h' and r.ID_DOKUMENTU = k.ID_DOKUMENTU_HANDLOWEGO or r.TYP_DOK = 'm'"
             " and r.ID_DOKUMENTU in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY where ID_FAKTURY_RO"
             " and ID_FAKTURY_RO = k.ID_DOKUMENTU_HANDLOWEGO) and r.DO_ZAPLATY = 0) and r.ID_ROZRACHUNKU <> s.ID_ROZRACHUNKU";
}
const std::string sameDebt = " and " DEBT_OF(r) " = " DEBT_OF(s);
const std::string ofSameChain = othersOf("k.ID_DOK_ORYGINALNEGO = h.ID_DOK_ORYGINALNEGO"), ofSameDebt = ofSameChain + sameDebt;
// The correction of a final invoice gives back what was paid for its advances too.
const std::string ofSameDeal =
    othersOf("k.ID_DOKUMENTU_HANDLOWEGO in (select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY"
             " where ID_DOK_ORYGINALNEGO = h.ID_DOK_ORYGINALNEGO union select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY"
             " where h.TRYBREJESTRACJI <> "
             + literalOf(toValue(Registration::advance)) + " and h.ID_FZAL_ORG > 0 and ID_FZAL_ORG = h.ID_FZAL_ORG)")
    + sameDebt;
const std::string settlementIs = " where s.ID_ROZRACHUNKU = {}";

// To stand after "in".
std::string withOthers(Server& db, ref settlement, const std::string& others)
{
    std::string all = sqlText("{}", settlement);
    for (ref other : readIds(db, "select r.ID_ROZRACHUNKU" + others + settlementIs, settlement)) all += sqlText(", {}", other);
    return "(" + all + ")";
}
}

std::string wholeDebtOf(Server& db, ref settlement) { return withOthers(db, settlement, ofSameDebt); }

// Where more went back than came, it was the money of the deposits or the advances.
ref restOfDebt(Server& db, ref settlement)
{
    const auto latest = [&](const std::string& others, text condition = "") {
        return db.value<ref>("select r.ID_ROZRACHUNKU" + others + settlementIs + std::string(condition)
                                 + " order by r.TYP_DOK, r.ID_ROZRACHUNKU desc limit 1",
                             settlement);
    };
    const ref rest = latest(ofSameDebt, " and r.TYP_DOK = 'h'");
    return rest || paidDirectly(db, settlement) >= 0 ? rest : latest(ofSameDeal);
}

decimal paidTowards(Server& db, ref settlement)
{
    const std::string debt = " from ROZRACHUNEK r where r.ID_ROZRACHUNKU in " + withOthers(db, settlement, ofSameDebt);
    return db.value<decimal>("select round(total(KIERUNEK_ZAPLATY * (select total(iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL))"
                             " from INTER_FIN_ROZRACH i where i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and"
                             " i.CZY_POWSTAJE_ROZRACHUNEK <> InterFinRozrach::makesSettlement)), 2) * (select KIERUNEK_ZAPLATY"
                             + debt + " order by TYP_DOK, ID_DOKUMENTU limit 1)" + debt);
}

// The oldest documents are covered first. What is still owed the way of the first stands on one that asks for it: what a correction has
// paid out beyond its amount is due on the document, where limits, lists and orders to a bank look for it.
void countPaid(Server& db, ref settlement)
{
    const std::vector<Part> parts = readAll<Part>(db, "from ROZRACHUNEK r where ID_ROZRACHUNKU in "
                                                          + withOthers(db, settlement, ofSameChain) + " order by TYP_DOK, ID_DOKUMENTU");
    struct Debt {
        std::size_t first;
        decimal toUs = 0, byUs = 0;
    };
    std::map<std::string, Debt> debts;
    const auto sideOf = [&](const Part& part) -> decimal& {
        Debt& debt = debts.at(part.debt);
        return part.isOwedToUs() ? debt.toUs : debt.byUs;
    };
    for (std::size_t i = 0; i < parts.size(); ++i) {
        debts.try_emplace(parts[i].debt, Debt{i});
        sideOf(parts[i]) += std::fabs(parts[i].own());
    }
    for (auto& [key, debt] : debts) debt.toUs = debt.byUs = money(std::min(debt.toUs, debt.byUs));
    std::vector<decimal> left;
    for (const Part& part : parts) {
        decimal& toSetOff = sideOf(part);
        const decimal covered = std::min(toSetOff, std::fabs(part.own()));
        toSetOff = money(toSetOff - covered);
        left.push_back(money(part.own() - (part.own() > 0 ? covered : -covered)));
        const std::size_t first = debts.at(part.debt).first;
        if (left.back() < 0 && part.KIERUNEK_ZAPLATY != parts[first].KIERUNEK_ZAPLATY)
            left[first] = money(left[first] - std::exchange(left.back(), 0));
        else if (left.back() < 0 && part.isDeposit && !parts[first].isDeposit)  // its invoice was paid with it
            left[first] = money(left[first] + std::exchange(left.back(), 0));
    }
    for (std::size_t i = 0; i < parts.size(); ++i) parts[i].store(db, left[i]);
}

std::vector<Way> waysOfMoney(Server& db, ref settlement, int direction)
{
    std::vector<Way> ways;
    for (const auto& [form, came] : db.select<std::string, decimal>(
             "select iif(f.UWAGI = '', 'gotówka', f.UWAGI) as form, round({} * total(r.KIERUNEK_ZAPLATY *"
             " iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL)), 2) as came from ROZRACHUNEK r cross join INTER_FIN_ROZRACH i"
             " on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU cross join DOKUMENT_FINANSOWY f"
             " on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where r.ID_ROZRACHUNKU in "
                 + withOthers(db, settlement, ofSameDeal) + " group by form having came > 0 order by came desc, form",
             direction))
        ways.push_back({form, came});
    return ways;
}

// The nameless customers of a till pay by the card's agent, when it has one.
static std::string payersLike(Server& db, ref payer)
{
    const auto retail = db.select<ref, ref>("select ID_FIRMY, ID_KONTRAHENTA from KONTRAHENT where NAZWA = 'Sprzedaż detaliczna'");
    std::string all = sqlText("({}", payer);
    for (auto [company, nameless] : retail)
        if (agentOf(db, company, "karta kredytowa") == payer) all += sqlText(", {}", nameless);
    return all + ")";
}

static decimal paidForPackaging(Server& db, ref payer, text form)
{
    const std::string paid = "select total(r.KIERUNEK_ZAPLATY * i.KWOTA) from ",
                      by = " cross join INTER_FIN_ROZRACH i"
                           " on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU cross join DOKUMENT_FINANSOWY f"
                           " on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where f.UWAGI = {} and r.ID_PLATNIKA in "
                           + payersLike(db, payer);
    const auto onDeposits = db.value<decimal>(paid + "ROZRACHUNEK r" + by + " and r.TYP_DOK = 'm'", form);
    // An invoice was paid as one sum, of which its packaging is a part.
    const auto onInvoices = db.value<decimal>(
        "select total(max(0, min(WORTH, PAID))) from (select total(iif(p.RODZAJ_POZYCJI = 'R', 1, -1) * p.CENA_BRUTTO_R * p.ILOSC / p.PRZELICZNIK) as WORTH, ("
            + paid + "DOKUMENT_HANDLOWY h cross join ROZRACHUNEK r on r.TYP_DOK = 'h' and r.ID_DOKUMENTU = h.ID_DOKUMENTU_HANDLOWEGO" + by
            + " and h.ID_DOK_ORYGINALNEGO = p.ID_DOK_HANDLOWEGO) as PAID from ARTYKUL a cross join A1_POZYCJA p"
              " on p.ID_ARTYKULU = a.ID_ARTYKULU where a.RODZAJ like 'O%' and p.ID_DOK_HANDLOWEGO > 0 and p.POZ_KOREKTY is null"
              " group by p.ID_DOK_HANDLOWEGO)",
        form);
    return money(onDeposits + onInvoices);
}

decimal paidByCard(Server& db, ref settlement, text form)
{
    for (auto [payer] : db.select<ref>("select s.ID_PLATNIKA from ROZRACHUNEK s" + settlementIs
                                           + " and s.TYP_DOK = 'm' and s.KIERUNEK_ZAPLATY < 0 and s.DO_ZAPLATY > 0",
                                       settlement))
        return paidForPackaging(db, payer, form);
    for (auto [free] : db.select<decimal>("select iif(s.SYM_WAL = '', s.POZOSTALO, s.POZOSTALO_WAL) from ROZRACHUNEK s cross join"
                                          " DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = s.ID_DOKUMENTU"
                                              + settlementIs + " and s.TYP_DOK = 'f' and f.UWAGI = {}",
                                          settlement, form))
        return free;
    for (const Way& way : waysOfMoney(db, settlement, 1))
        if (same(way.form, form)) return way.came;
    return 0;
}

decimal owedOf(Server& db, ref settlement, date by)
{
    return db.value<decimal>("select s.KIERUNEK_ZAPLATY * (select round(total(r.KIERUNEK_ZAPLATY * iif(r.SYM_WAL = '', r.POZOSTALO,"
                             " r.POZOSTALO_WAL)), 2) from ROZRACHUNEK r where not (r.ID_ROZRACHUNKU <> s.ID_ROZRACHUNKU and r.POZOSTALO > 0"
                             " and r.KIERUNEK_ZAPLATY = s.KIERUNEK_ZAPLATY and r.TERMIN_PLATNOSCI > {}) and r.ID_ROZRACHUNKU in "
                                 + withOthers(db, settlement, ofSameDebt) + ") from ROZRACHUNEK s" + settlementIs,
                             by, settlement);
}

// What came by bank is returned by the wanted form too: only cash and cards have a way back of their own.
void giveBack(Server& db, ref settlement, const Payment& wanted, const Cashier& cashier)
{
    const auto [company, side, day] =
        db.select<ref, int, date>("select s.ID_FIRMY, s.KIERUNEK_ZAPLATY, s.DATA from ROZRACHUNEK s" + settlementIs, settlement).at(0);
    const decimal owed = owedOf(db, settlement, cashier.day ? cashier.day : day);
    const bool itself = leftToPay(db, settlement) < 0;  // a deposit that was lowered; a correction stands for its whole debt
    const bool outgoing = itself == (side > 0);
    decimal amount = std::max(0.0, itself ? -owed : +owed);
    const auto returnBy = [&](const Payment& how, decimal part) {
        if (itself && part > 0) returnOverpaid(db, settlement, part, 0, how, cashier);
        else book(db, settlement, part, how, cashier);
        amount = money(amount - part);  // also what a refused card has left open
    };
    std::vector<Way> ways = waysOfMoney(db, settlement, itself ? side : -side);
    std::ranges::stable_partition(ways, [&](const Way& way) { return same(way.form, wanted.form); });
    for (const auto& [form, came] : ways)
        if (const Means means = meansOf(db, company, form); means != Means::later) returnBy({means, form}, std::min(amount, came));
    if (!outgoing || !goesByCard(db, company, wanted.form)) returnBy(wanted, amount);
}
}
