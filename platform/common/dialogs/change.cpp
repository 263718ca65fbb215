#include "platform/common/dialogs/change.hpp"
#include "platform/common/dialogs/largeamount.hpp"
#include "platform/kadris/window.hpp"

namespace {
class ChangeCalculator final : public WINDOWMANAGER {
public:
    ChangeCalculator(decimal toPay, std::string currency)
        : WINDOWMANAGER("WydawanieReszty", "Wydawanie reszty"), due(toPay), paid(toPay), currency(std::move(currency))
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
    const std::string currency;
    LargeAmount Due{*this, "Do zapłaty", due, currency};
    LargeAmountEntry Paid{*this, "Wpłacono", paid, currency};
    LargeAmount Change{*this, "Reszta", change, currency};
    Button Close{*this, command::close, &ChangeCalculator::closes};
};
}

void WYDAWANIERESZTY(decimal toPay, text currency)
{
    ChangeCalculator(toPay, CLIP(CLIP(currency).empty() ? text(GLO::WAL_BAZOWA) : currency)).Run();
}
