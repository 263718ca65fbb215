#include "kontrahent/articles/artykul_upd/typedpurchases.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include <algorithm>

namespace article_form {

Purchase Purchase::present()
{
    return {{ART.CENA_ZAKUPU_NETTO, ART.CENA_ZAKUPU_BRUTTO}, {ART.C_ZAKUPU_NETTO_WAL, ART.C_ZAKUPU_BRUTTO_WAL}, CLIP(ART.SYM_WAL)};
}

// A sale price that was typed since stays while the purchase price lies between the two, and beyond them follows from the nearer one. What was
// set without a purchase price stays.
TypedPurchases::Start TypedPurchases::First::towards(const Purchase& now) const
{
    const auto nearest = [](decimal before, decimal typedBeside, decimal present) {
        const auto [least, most] = std::minmax({before, typedBeside});
        return least > 0 ? std::clamp(present, least, most) : 0;
    };
    const auto sides = [&](const Amount& before, const Amount& typedBeside, const Amount& present) {
        return Amount{nearest(before.net, typedBeside.net, present.net), nearest(before.gross, typedBeside.gross, present.gross)};
    };
    Start start{sale, {sides(purchase.base, beside.base, now.base), sides(purchase.inCurrency, beside.inCurrency, now.inCurrency), ""}};
    // Its markup is one on a purchase price that may have been the slip.
    if (purchase != beside && beside != now) start.sale.KROTNOSC_ZAKUPU = 0;
    return start;
}

std::vector<TypedPurchases::Start> TypedPurchases::follow(Money money, const Purchase& former, bool keepPrices)
{
    const Purchase now = Purchase::present();
    std::vector<Start> again;
    for (const auto& sale : records<CenaArtykulu>("select * from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU)) {
        if (sale.SYM_WAL.blank() != (money == Money::base)) continue;
        const bool stays = atLoss.contains(sale.ID_CENY);
        const Purchase before = stays ? Purchase() : former;
        const auto [start, first] = starts.try_emplace(sale.ID_CENY, First{{sale, before}, before});
        if (!keepPrices && (!first || stays)) again.push_back(start->second.towards(now));
        // One that has moved and is to stay so is a new start.
        if (keepPrices && start->second.sale.CENA_NETTO != sale.CENA_NETTO) starts.erase(start);
    }
    return (money == Money::base ? now.base : now.inCurrency).net > 0 ? again : std::vector<Start>();
}

void TypedPurchases::saleTyped(const CenaArtykulu& before, const CenaArtykulu& now, const TypedPrice& typed)
{
    const bool sameCurrency = before.SYM_WAL == now.SYM_WAL;
    if (sameCurrency && before.CENA_NETTO == now.CENA_NETTO && before.CENA_BRUTTO == now.CENA_BRUTTO) return;
    if (now.KROTNOSC_ZAKUPU == 0) atLoss.insert(now.ID_CENY);
    else atLoss.erase(now.ID_CENY);
    const auto start = starts.find(now.ID_CENY);
    if (start == starts.end()) return;
    if (typed.byMarkup || !sameCurrency) {
        starts.erase(start);
        return;
    }
    start->second.sale = now;
    start->second.beside = Purchase::present();
}

}
