// The purchase prices that are typed while the form is open all count from the sale prices that stood before the first of them. So a slip that is
// mended leaves nothing behind.
#pragma once
#include "kontrahent/prices.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include <map>
#include <set>
#include <vector>

namespace article_form {

enum class Money { base, currency };

struct Purchase {
    Amount base, inCurrency;
    std::string currency;
    static Purchase present();  // of ART
    bool operator==(const Purchase& p) const
    {
        const auto same = [](const Amount& a, const Amount& b) { return a.net == b.net && a.gross == b.gross; };
        return same(base, p.base) && same(inCurrency, p.inCurrency) && currency == p.currency;
    }
};

class TypedPurchases {
public:
    struct Start {  // of one price column
        CenaArtykulu sale;
        Purchase purchase;
    };
    // A purchase price is typed in that money, whose sale prices stand to `former`. Answers those that have a start already, unless they stay.
    std::vector<Start> follow(Money, const Purchase& former, bool keepPrices);
    void saleTyped(const CenaArtykulu& before, const CenaArtykulu& now, const TypedPrice&);
    void forget(ref column) { starts.erase(column); }
private:
    struct First : Start {  // or the sale price as it was typed since
        Purchase beside;    // what it was typed beside, else the same
        Start towards(const Purchase& now) const;
    };
    std::map<ref, First> starts;
    std::set<ref> atLoss;  // sale prices that were typed below the purchase price, which may be the slip, or without one
};

}
