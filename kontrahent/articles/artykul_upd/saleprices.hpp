// The sale prices of ART, which change in the database while the form is open.
#pragma once
#include "kontrahent/articles/artykul_upd/pricerows.hpp"
#include "platform/procedures/common/amounts.hpp"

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
    void marginSchemeChanged();
    void categoryChanged();
    void edit(ref column);

    Side leadingSide() const { return grossMode ? Side::gross : Side::net; }
    byte keepSalePrices = 0;  // else the markups stay
    int version = 0;          // grows with every change of the stored prices
private:
    struct Purchase {
        Amount base, inCurrency;
        std::string currency;
    };
    static Purchase present();
    void completePurchase(Money, Side, bool always);
    void follow(Money, bool keepPrices);
    bool changeStored(text call);
    void noteDelivery();
    PriceRows stored;
    Purchase followed;     // what the stored sale prices were last computed from
    Decimal<4> storedNet;  // the purchase price in the table, which a delivery may change meanwhile
    bool grossMode = false;
};

}
