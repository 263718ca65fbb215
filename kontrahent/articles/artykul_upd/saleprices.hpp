// The sale prices of ART, which change in the database while the form is open.
#pragma once
#include "kontrahent/articles/artykul_upd/pricerows.hpp"
#include "kontrahent/articles/artykul_upd/typedpurchases.hpp"
#include <functional>

namespace article_form {

class SalePrices {
public:
    void begin();

    using Money = article_form::Money;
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
    void completePurchase(Money, Side, bool always);
    void follow(Money, bool keepPrices, const std::vector<TypedPurchases::Start>& again = {});
    bool startOver(const TypedPurchases::Start&, Money) const;
    bool recalculate(const Purchase& former, Money, bool keepPrices, ref column = 0) const;
    bool changeStored(const std::function<bool()>& work);
    bool changeStored(text call);
    void noteOthers();
    void taxTypedAnew();
    PriceRows stored;
    TypedPurchases purchases;
    Side taxedBy = Side::net;  // that stood when the VAT on sale prices changed last
    PriceRows::NetPrices atOpening;
    Purchase followed;     // what the stored sale prices were last computed from
    Decimal<4> storedNet;  // the purchase price in the table, which a delivery may change meanwhile
    bool grossMode = false;
    std::map<Money, Side> purchaseTyped;
    std::map<ref, bool> grossTyped;  // of the sale prices, by column
};

}
