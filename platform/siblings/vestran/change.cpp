#include "platform/siblings/vestran/change.hpp"
#include "platform/kadris/window.hpp"
#include "platform/siblings/vestran/largeamount.hpp"
#include "platform/values/pictures.hpp"

namespace {
class ChangeCalculator final : public WINDOWMANAGER {
public:
    ChangeCalculator(decimal toPay, decimal given) : WINDOWMANAGER("WydawanieReszty", "Wydawanie reszty"), due(toPay), paid(given)
    {
        leastWidth = 56;
        Paid.style.size = LargeAmount::points;
        PaidCaption.style.size = PaidCurrency.style.size = LargeAmount::points / 2;
        layout(column(Due, row(PaidCaption, stretch(), Paid, PaidCurrency), Change, row(stretch(), Close)));
    }
private:
    // The change follows every key.
    void Reset() override
    {
        const decimal given = Paid.touched() ? fromValue<decimal>(parse(Paid.shown, Paid.picture, Paid.variable.type())) : decimal(paid);
        const bool tooLittle = Decimal<2>(given) < due;
        change = std::abs(given - due);
        Change.Caption.caption = tooLittle ? "Brakuje" : "Reszta";
        Change.Value.style.colour = tooLittle ? LargeAmount::missingColour : LargeAmount::changeColour;
    }

    Decimal<2> due, paid, change;
    LargeAmount Due{*this, "Do zapłaty", due, GLO::WAL_BAZOWA};
    Label PaidCaption{*this, "Wpłacono"};
    Entry Paid{*this, "", paid, {.bold = true, .changed = [] {}, .picture = "@n12_`2", .tip = "Kwota otrzymana od klienta"}};
    Label PaidCurrency{*this, GLO::WAL_BAZOWA};
    LargeAmount Change{*this, "Reszta", change, GLO::WAL_BAZOWA};
    Button Close{*this, "&Zamknij", &ChangeCalculator::closes, {.icon = "zamknij", .key = Key::Esc}};
};
}

void WYDAWANIERESZTY(decimal toPay, decimal paid, decimal change) { ChangeCalculator(toPay, paid > 0 ? paid : toPay + change).Run(); }
