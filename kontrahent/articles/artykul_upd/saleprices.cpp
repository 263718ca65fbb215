#include "kontrahent/articles/artykul_upd/saleprices.hpp"
#include "kontrahent/articles/artykul_upd/editing.hpp"
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/engine/programs.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include <utility>

namespace article_form {

SalePrices::Purchase SalePrices::present()
{
    return {{ART.CENA_ZAKUPU_NETTO, ART.CENA_ZAKUPU_BRUTTO}, {ART.C_ZAKUPU_NETTO_WAL, ART.C_ZAKUPU_BRUTTO_WAL}, CLIP(ART.SYM_WAL)};
}

SalePrices::Terms SalePrices::terms() { return {CLIP(ART.VAT_SPRZEDAZY), CLIP(ART.VAT_ZAKUPU), present()}; }

void SalePrices::giveBack(const Terms& former)
{
    const bool taxedOtherwise = former.saleVat != CLIP(ART.VAT_SPRZEDAZY);
    ART.VAT_SPRZEDAZY = former.saleVat;
    ART.VAT_ZAKUPU = former.purchaseVat;
    ART.CENA_ZAKUPU_NETTO = former.purchase.base.net;
    ART.CENA_ZAKUPU_BRUTTO = former.purchase.base.gross;
    ART.C_ZAKUPU_NETTO_WAL = former.purchase.inCurrency.net;
    ART.C_ZAKUPU_BRUTTO_WAL = former.purchase.inCurrency.gross;
    followed = present();
    if (taxedOtherwise) taxTypedAnew();
}

void SalePrices::begin()
{
    stored.note();
    atOpening = PriceRows::stored();
    followed = present();
    storedNet = ART.CENA_ZAKUPU_NETTO;
    grossMode = settingIs("s", "AlgOblCenSprz", "Brutto");
    keepSalePrices = settingIs("s", "PrzelCenZak", "ceny sprzedaży");
}

bool SalePrices::changeStored(text call)
{
    ++version;
    if (!succeededOrWarned(call)) return false;
    stored.note();
    return true;
}

bool SalePrices::mayReplaceOthers() const
{
    std::string names;
    for (auto& [column, name, saved, typed] : rows<ref, std::string, Decimal<4>, Decimal<4>>(
             "select k.ID_CENY, k.NAZWA, json_extract(t.BYLO, '$.CENA_NETTO'), c.CENA_NETTO from T_KARTOTEKA t"
             " join CENA_ARTYKULU c on c.rowid=t.WIERSZ join CENA k on k.ID_CENY=c.ID_CENY"
             " where t.FORMULARZ={} and t.TABELA='CENA_ARTYKULU' and t.BYLO<>'' order by k.KOLEJNOSC",
             UnsavedForm::nameOf("ARTYKUL", ART.ID_ARTYKULU)))
        if (const auto before = atOpening.find(column); before != atOpening.end() && before->second != saved && saved != typed)
            names += "|" + CLIP(name);
    return names.empty() || confirmed("Ktoś inny zmienił w międzyczasie:" + names + "||Czy zastąpić to tym, co jest w tym oknie?");
}

// Unless `always`, a pair that agrees from either side stays as it is.
void SalePrices::completePurchase(Money money, Side entered, bool always)
{
    const bool inBase = money == Money::base;
    Decimal<4>&net = inBase ? ART.CENA_ZAKUPU_NETTO : ART.C_ZAKUPU_NETTO_WAL,
    &gross = inBase ? ART.CENA_ZAKUPU_BRUTTO : ART.C_ZAKUPU_BRUTTO_WAL;
    const decimal step = inBase ? 0.01 : 0.0001;
    const decimal grossOfNet = OBLICZBRUTTO(net, ART.VAT_ZAKUPU, step), netOfGross = OBLICZNETTO(gross, ART.VAT_ZAKUPU, step);
    if (!always && (grossOfNet == ROUND(gross, step) || netOfGross == ROUND(net, step))) return;
    if (entered == Side::net) gross = grossOfNet;
    else net = netOfGross;
}

// A delivery that came while the form is open has taken the sale prices along with the stored purchase price.
void SalePrices::noteDelivery()
{
    const auto now = tryOne<Decimal<4>>("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU={}", ART.ID_ARTYKULU);
    if (!now || *now == storedNet) return;
    if (storedNet > 0 && stored.movedByOthers()) followed.base = followed.base * (*now / storedNet);
    storedNet = *now;
}

void SalePrices::follow(Money money, bool keepPrices)
{
    noteDelivery();
    const Purchase now = present();
    if (isPackaging()) {
        followed = now;
        return;
    }
    const VatRate* vat = VATQ.find(&VatRate::KOD, ART.VAT_SPRZEDAZY);
    if (!vat) return MSG_OSTRZEZENIE("Nie znaleziono stawki vat sprzedaży!");
    if (changeStored(call(prices::HX_PrzeliczCenyDlaArt{.article = ART.ID_ARTYKULU,
                                                        .category = ART.ID_KATEGORII,
                                                        .keepSalePrices = keepPrices,
                                                        .net = now.base.net,
                                                        .formerNet = followed.base.net,
                                                        .gross = now.base.gross,
                                                        .formerGross = followed.base.gross,
                                                        .currencyNet = now.inCurrency.net,
                                                        .formerCurrencyNet = followed.inCurrency.net,
                                                        .currencyGross = now.inCurrency.gross,
                                                        .formerCurrencyGross = followed.inCurrency.gross,
                                                        .currency = money == Money::currency ? now.currency : "",
                                                        .formerCurrency = now.currency == followed.currency ? "" : followed.currency,
                                                        .day = TODAY(),
                                                        .mode = grossMode ? "Brutto" : "Netto",
                                                        .vatRate = vat->STAWKA,
                                                        .onMargin = ART.MARZOWY != 0}))) {
        const Purchase before = std::exchange(followed, now);
        if (now.base.net <= 0) followed.base = before.base;  // it is being typed anew
    }
}

void SalePrices::purchaseEntered(Money money, Side side)
{
    purchaseTyped[money] = side;
    completePurchase(money, side, true);
    follow(money, keepSalePrices);
}

void SalePrices::purchaseVatChanged()
{
    for (Money money : {Money::base, Money::currency}) completePurchase(money, leadingSide(), false);
    follow(Money::currency, keepSalePrices);
}

void SalePrices::currencyChanged() { follow(Money::currency, keepSalePrices); }

void SalePrices::saleVatChanged()
{
    const prices::SaleVat vat = pricing::saleVatOf(ART);
    if (!vat.agrees({ART.CENA_PROMOCJI_N, ART.CENA_PROMOCJI_B})) ART.CENA_PROMOCJI_B = vat.grossOf(ART.CENA_PROMOCJI_N);
    changeStored(sqlText("call HX_PrzeliczCenyBrutto({}, {}, {})", ART.ID_ARTYKULU, vat.rate, vat.untaxed));
}

void SalePrices::taxTypedAnew()
{
    const prices::SaleVat vat = pricing::saleVatOf(ART);
    for (const auto& [column, gross] : grossTyped)
        if (gross) changeStored(sqlText("call HX_PrzeliczCenyBrutto({}, {}, {}, {})", ART.ID_ARTYKULU, vat.rate, vat.untaxed, column));
    saleVatChanged();
}

void SalePrices::kindChanged()
{
    for (Money money : {Money::base, Money::currency}) {
        const auto typed = purchaseTyped.find(money);
        completePurchase(money, typed == purchaseTyped.end() ? leadingSide() : typed->second, false);
    }
    followed = present();
    follow(Money::currency, keepSalePrices);  // for those that are not priced yet
    taxTypedAnew();
}

void SalePrices::marginSchemeChanged()
{
    for (Money money : {Money::base, Money::currency}) completePurchase(money, Side::gross, false);
    follow(Money::currency, true);
}

void SalePrices::categoryChanged()
{
    if (changeStored(sqlText("call HX_WprowadzCenyDlaArt({}, {}, 0)", ART.ID_ARTYKULU, ART.ID_KATEGORII))) purchaseVatChanged();
}

void SalePrices::edit(ref column)
{
    noteDelivery();
    CENART.clear();
    CENART.ID_CENY = column;
    CENART.ID_ARTYKULU = ART.ID_ARTYKULU;
    GLOBALREQUEST = CENART.fetch(CENART.ID_CENY, CENART.ID_ARTYKULU) == 0 ? changeRecord : insertRecord;
    const std::optional<bool> gross = CENAWAL_ARTYKULU_UPD();
    if (GLOBALRESPONSE != completed) return;
    if (gross) grossTyped[column] = *gross;
    if (ART.CENA_ZAKUPU_NETTO <= 0) followed = present();  // a price that was set without a purchase price stays
    ++version;
    stored.note();
}

}
