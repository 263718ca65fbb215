// What is left of a debt: of a document with all its corrections.
#include "platform/procedures/common/amounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include <map>

namespace settlements {
namespace {
// Payers and currencies each have a debt of their own, and so has every cost of a purchase.
#define DEBT_OF(r) #r ".ID_PLATNIKA || rtrim(" #r ".SYM_WAL) || iif(" #r ".ID_POZYCJI = 0, '', '/' || " #r ".NUMER)"
#define PAID(amount)                                                                                                                       \
    "(select total(i." amount ") from INTER_FIN_ROZRACH i where i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and i.CZY_POWSTAJE_ROZRACHUNEK <> 1)"

struct Part : Group {
    COLUMN(ref,         ID_ROZRACHUNKU);
    COLUMN(std::string, debt, "= " DEBT_OF(r));
    COLUMN(int32,       KIERUNEK_ZAPLATY);
    COLUMN(bool,        inCurrency, "= SYM_WAL <> ''");
    COLUMN(decimal,     DO_ZAPLATY);
    COLUMN(decimal,     base, "= round(DO_ZAPLATY - " PAID("KWOTA") ", 2)");
    COLUMN(decimal,     currency, "= round(DO_ZAPLATY_WAL - " PAID("KWOTA_WAL") ", 2)");

    decimal own() const { return inCurrency ? currency : base; }
    bool isOwedToUs() const { return KIERUNEK_ZAPLATY * own() > 0; }
    void store(Server& db, decimal setOff) const
    {
        const decimal left = money(own() - (own() > 0 ? setOff : -setOff));
        const decimal leftInBase = !inCurrency ? left : setOff == 0 ? +base : money(base * left / own());
        updateRow(db, "ROZRACHUNEK", ID_ROZRACHUNKU,
                  {{"POZOSTALO", leftInBase},
                   {"POZOSTALO_WAL", inCurrency ? left : 0},
                   {"ROZLICZONY", left == 0 ? 2 : int(leftInBase != DO_ZAPLATY)}});
    }
};

// Of a settlement `s`: the others `r` in its chain of corrections, and those of the same debt.
const std::string ofSameChain =
    " from ROZRACHUNEK s cross join DOKUMENT_HANDLOWY h on s.TYP_DOK = 'h' and h.ID_DOKUMENTU_HANDLOWEGO = s.ID_DOKUMENTU"
    " cross join DOKUMENT_HANDLOWY k on k.ID_DOK_ORYGINALNEGO = h.ID_DOK_ORYGINALNEGO"
    " cross join ROZRACHUNEK r on r.TYP_DOK = 'h' and r.ID_DOKUMENTU = k.ID_DOKUMENTU_HANDLOWEGO and r.ID_ROZRACHUNKU <> s.ID_ROZRACHUNKU";
const std::string ofSameDebt = ofSameChain + " and " DEBT_OF(r) " = " DEBT_OF(s);
const std::string settlementIs = " where s.ID_ROZRACHUNKU = {}";

// To stand after "in".
std::string withOthers(Server& db, ref settlement, const std::string& others)
{
    std::string all = sqlText("{}", settlement);
    for (ref other : readIds(db, "select r.ID_ROZRACHUNKU" + others + settlementIs, settlement)) all += sqlText(", {}", other);
    return "(" + all + ")";
}
}

ref restOfDebt(Server& db, ref settlement) { return db.value<ref>("select max(r.ID_ROZRACHUNKU)" + ofSameDebt + settlementIs, settlement); }

decimal paidTowards(Server& db, ref settlement)
{
    const std::string debt = " from ROZRACHUNEK r where r.ID_ROZRACHUNKU in " + withOthers(db, settlement, ofSameDebt);
    return db.value<decimal>("select round(total(KIERUNEK_ZAPLATY * (select total(iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL))"
                             " from INTER_FIN_ROZRACH i where i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and i.CZY_POWSTAJE_ROZRACHUNEK <> 1)), 2)"
                             " * (select KIERUNEK_ZAPLATY"
                             + debt + " order by ID_DOKUMENTU limit 1)" + debt);
}

// The oldest documents are covered first.
void countPaid(Server& db, ref settlement)
{
    const std::vector<Part> parts = readAll<Part>(db, "from ROZRACHUNEK r where ID_ROZRACHUNKU in "
                                                          + withOthers(db, settlement, ofSameChain) + " order by ID_DOKUMENTU");
    struct Sides {
        decimal toUs = 0, byUs = 0;
    };
    std::map<std::string, Sides> debts;
    const auto sideOf = [&](const Part& part) -> decimal& {
        Sides& sides = debts[part.debt];
        return part.isOwedToUs() ? sides.toUs : sides.byUs;
    };
    for (const Part& part : parts) sideOf(part) += std::fabs(part.own());
    for (auto& [debt, sides] : debts) sides.toUs = sides.byUs = money(std::min(sides.toUs, sides.byUs));
    for (const Part& part : parts) {
        decimal& toSetOff = sideOf(part);
        const decimal covered = std::min(toSetOff, std::fabs(part.own()));
        toSetOff = money(toSetOff - covered);
        part.store(db, covered);
    }
}

// What came by bank is returned by the wanted form too: only cash and cards have a way back of their own.
void giveBack(Server& db, ref settlement, decimal amount, const Payment& wanted, const Cashier& cashier)
{
    const ref company = db.value<ref>("select ID_FIRMY from ROZRACHUNEK where ID_ROZRACHUNKU = {}", settlement);
    amount = std::min(money(amount), leftToPay(db, settlement));
    for (const auto& [form, came] : db.select<std::string, decimal>(
             "select iif(f.UWAGI = '', 'gotówka', f.UWAGI) as form, round(-s.KIERUNEK_ZAPLATY * total(r.KIERUNEK_ZAPLATY *"
             " iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL)), 2) as came"
                 + ofSameDebt
                 + " cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU cross join DOKUMENT_FINANSOWY f"
                   " on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where s.ID_ROZRACHUNKU = {}"
                   " group by form having came > 0 order by form <> {}, form",
             settlement, wanted.form)) {
        const Means means = meansOf(db, company, form);
        if (means == Means::later) continue;
        const decimal returned = std::min(amount, came);
        pay(db, settlement, returned, {means, form}, cashier);
        amount = money(amount - returned);  // also what a refused card has left open
    }
    pay(db, settlement, amount, wanted, cashier);
}
}
