#include "platform/kadris/window.hpp"
#include "platform/services/amounts.hpp"
#include <fmt/format.h>

namespace {

class PrzelicznikRabatu final : public WINDOWMANAGER {
public:
    PrzelicznikRabatu(decimal percentNow, decimal amountNow, text what, text prices)
        : WINDOWMANAGER("PrzelicznikRabatu", fmt::format("Przelicznik rabatu: {} {}", what, LOWER(prices))), percent(percentNow),
          after(amountNow), before(percentNow > -100 ? amountNow * 100 / (100 + percentNow) : 0), discount(before - after)
    {
        layout(column(form(Before, Discount, After, Percent), Buttons));
    }
    Decimal<2> percent, after;
private:
    byte Init() override { return before > 0 ? WINDOWMANAGER::Init() : refuse("Nie można przeliczyć rabatu od kwoty równej zero!"); }

    // Only the percentage is kept, so the amounts show what it really gives.
    void takePercent()
    {
        after = before * (100 + percent) / 100;
        discount = before - after;
    }

    void takeAmount(decimal wanted)
    {
        if (Decimal<2>(before - after) == discount) return;  // neither was changed
        percent = (wanted - before) * 100 / before;
        takePercent();
    }

    void takeDiscount() { takeAmount(before - discount); }
    void takeAfter() { takeAmount(after); }
    byte check() { return percent >= -100 ? goOn : refuse("Rabat nie może być większy niż cała kwota!", Discount); }

    Decimal<2> before, discount;
    Entry Before{*this, "Przed rabatem", before, {.picture = "@n-14_`2", .readOnly = true, .skipped = true}};
    Entry Discount{*this, "&Kwota rabatu", discount, {.accepted = &PrzelicznikRabatu::takeDiscount, .picture = "@n-14_`2"}};
    Entry After{*this, "&Po rabacie", after, {.accepted = &PrzelicznikRabatu::takeAfter, .picture = "@n-14_`2"}};
    Entry Percent{*this, "&Rabat/Narzut [-/+] %", percent, {.accepted = &PrzelicznikRabatu::takePercent, .picture = "@n-14_`2"}};
    FormButtons Buttons{*this, &PrzelicznikRabatu::check, "&Zastosuj"};
};

}

void PRZELICZNIKRABATU(decimal& percent, decimal& amount, text what, text prices)
{
    GLOBALREQUEST = 0;
    PrzelicznikRabatu window{percent, amount, what, prices};
    if (window.Run() != completed) return;
    percent = window.percent;
    amount = window.after;
}
