#include "platform/siblings/vestran/change.hpp"
#include "platform/kadris/window.hpp"
#include "platform/siblings/vestran/largeamount.hpp"

namespace {
class ChangeCalculator final : public WINDOWMANAGER {
public:
    ChangeCalculator(decimal toPay, decimal given) : WINDOWMANAGER("WydawanieReszty", "Wydawanie reszty"), due(toPay), paid(given)
    {
        leastWidth = 56;
        layout(column(Due, Paid, Change, row(stretch(), Close)));
    }
private:
    void Reset() override
    {
        const bool tooLittle = Paid.typed() < due;
        change = std::abs(Paid.typed() - due);
        Change.name = Change.Value.tip = tooLittle ? "Brakuje" : "Reszta";
        Change.Value.style.colour = tooLittle ? LargeAmount::missingColour : LargeAmount::changeColour;
    }

    Decimal<2> due, paid, change;
    LargeAmount Due{*this, "Do zapłaty", due, GLO::WAL_BAZOWA};
    LargeAmountEntry Paid{*this, "Wpłacono", paid, GLO::WAL_BAZOWA};
    LargeAmount Change{*this, "Reszta", change, GLO::WAL_BAZOWA};
    Button Close{*this, command::close, &ChangeCalculator::closes};
};
}

void WYDAWANIERESZTY(decimal toPay, decimal paid, decimal change) { ChangeCalculator(toPay, paid > 0 ? paid : toPay + change).Run(); }
