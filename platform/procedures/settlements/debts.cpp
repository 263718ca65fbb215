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

// Of the settlement `s`: the others `r` in its chain of corrections.
const std::string ofSameChain =
    " from ROZRACHUNEK s cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = s.ID_DOKUMENTU"
    " cross join DOKUMENT_HANDLOWY k on k.ID_DOK_ORYGINALNEGO = h.ID_DOK_ORYGINALNEGO"
    " cross join ROZRACHUNEK r on r.TYP_DOK = 'h' and r.ID_DOKUMENTU = k.ID_DOKUMENTU_HANDLOWEGO and r.ID_ROZRACHUNKU <> s.ID_ROZRACHUNKU"
    " where s.ID_ROZRACHUNKU = {} and s.TYP_DOK = 'h'";
}

ref restOfDebt(Server& db, ref settlement)
{
    return db.value<ref>("select max(r.ID_ROZRACHUNKU)" + ofSameChain + " and " DEBT_OF(r) " = " DEBT_OF(s), settlement);
}

// The oldest documents are covered first.
void countPaid(Server& db, ref settlement)
{
    std::string all = sqlText("{}", settlement);
    for (ref other : readIds(db, "select r.ID_ROZRACHUNKU" + ofSameChain, settlement)) all += sqlText(", {}", other);
    const std::vector<Part> parts = readAll<Part>(db, "from ROZRACHUNEK r where ID_ROZRACHUNKU in (" + all + ") order by ID_DOKUMENTU");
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

void giveBack(Server& db, ref settlement, decimal amount, const Payment& wanted, const Cashier& cashier)
{
    amount = std::min(money(amount), leftToPay(db, settlement));
    const auto ways = db.select<std::string, decimal, ref>(
        "select iif(f.UWAGI = '', 'gotówka', f.UWAGI) as way, round(-s.KIERUNEK_ZAPLATY * total(r.KIERUNEK_ZAPLATY *"
        " iif(r.SYM_WAL = '', i.KWOTA, i.KWOTA_WAL)), 2) as came, s.ID_FIRMY from ROZRACHUNEK s cross join ROZRACHUNEK r"
        " cross join INTER_FIN_ROZRACH i on i.ID_ROZRACHUNKU = r.ID_ROZRACHUNKU and i.CZY_POWSTAJE_ROZRACHUNEK <> 1"
        " cross join DOKUMENT_FINANSOWY f on f.ID_DOKUMENTU_FINANSOWEGO = i.ID_DOKUMENTU_FINANSOWEGO where s.ID_ROZRACHUNKU = {}"
        " and r.ID_ROZRACHUNKU in (select r.ID_ROZRACHUNKU"
            + ofSameChain
            + " and " DEBT_OF(r) " = " DEBT_OF(s) ")"
                                                  " group by way having came > 0 order by way <> {}, way",
        settlement, settlement, wanted.form);
    for (const auto& [way, came, company] : ways) {
        const Means means = meansOf(db, company, way);
        const decimal returned = means == Means::later ? 0 : std::min(amount, came);
        pay(db, settlement, returned, {means, way}, cashier);
        amount = money(amount - returned);
    }
    pay(db, settlement, amount, wanted, cashier);
}
}
