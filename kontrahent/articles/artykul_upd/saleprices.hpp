// The sale prices of ART, which change in the database while the form is open.
#pragma once
#include "kontrahent/articles/artykul_upd/pricerows.hpp"
#include "platform/procedures/common/amounts.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include <functional>
#include <optional>

namespace article_form {

class SalePrices {
public:
    void begin();

    enum class Money { base, currency };
    enum class Side { net, gross };
    void purchaseEntered(Money, Side);  // the other side follows, then the sale prices
    void purchaseVatChanged();
    void currencyChanged();
    void saleVatChanged();
    void kindChanged();  // and both VAT codes with it: what was typed stands, net or gross
    void marginSchemeChanged();
    void categoryChanged();
    void edit(ref column);

    // The VAT codes and purchase prices of ART. A kind or a mark that has replaced them gives them back; the sale prices follow.
    struct Purchase {
        Amount base, inCurrency;
        std::string currency;
        bool operator==(const Purchase& p) const
        {
            const auto same = [](const Amount& a, const Amount& b) { return a.net == b.net && a.gross == b.gross; };
            return same(base, p.base) && same(inCurrency, p.inCurrency) && currency == p.currency;
        }
    };
    struct Terms {
        std::string saleVat, purchaseVat;
        Purchase purchase;
        bool operator==(const Terms&) const = default;
    };
    static Terms terms();
    void giveBack(const Terms&);

    // Asked before the save, when a delivery or a colleague has changed the same prices.
    bool mayReplaceOthers() const;

    Side leadingSide() const { return grossMode ? Side::gross : Side::net; }
    byte keepSalePrices = 0;  // else the markups stay
    int version = 0;          // grows with every change of the stored prices
private:
    static Purchase present();
    void completePurchase(Money, Side, bool always);
    void follow(Money, bool keepPrices, bool typedOver = false);
    bool countFromStarts(Money);
    bool recalculate(const Purchase& former, Money, bool keepPrices, ref column = 0) const;
    bool changeStored(const std::function<bool()>& work);
    bool changeStored(text call);
    void noteOthers();
    void taxTypedAnew();
    PriceRows stored;
    // What stood before the first purchase price was typed. Whatever is typed over that counts from here, so that a slip leaves nothing behind.
    struct Start {
        CenaArtykulu sale;
        Purchase purchase;  // none = the sale price stays
        // The sale price was typed since, beside this one, which may be a slip: it moves only as far as it would from either.
        std::optional<Purchase> beside = {};
    };
    std::map<ref, Start> starts;  // by column
    PriceRows::NetPrices atOpening;
    Purchase followed;     // what the stored sale prices were last computed from
    Decimal<4> storedNet;  // the purchase price in the table, which a delivery may change meanwhile
    bool grossMode = false;
    std::map<Money, Side> purchaseTyped;
    std::map<ref, bool> grossTyped;  // of the sale prices, by column
};

}
