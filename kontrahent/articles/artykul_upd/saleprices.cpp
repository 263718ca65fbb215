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
#include <algorithm>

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

bool SalePrices::changeStored(const std::function<bool()>& work)
{
    noteOthers();
    ++version;
    if (!inTransaction(work)) {
        MSG_OSTRZEZENIE(FILEERRORMSG());
        return false;
    }
    stored.note();
    return true;
}

bool SalePrices::changeStored(text call)
{
    return changeStored([&] { return runSql(call).has_value(); });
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

// A colleague may have moved sale prices while the form is open; a delivery has taken them along with the stored purchase price.
void SalePrices::noteOthers()
{
    const std::vector<ref> moved = stored.movedByOthers();
    for (ref column : moved) starts.erase(column);
    const auto now = tryOne<Decimal<4>>("select CENA_ZAKUPU_NETTO from ARTYKUL where ID_ARTYKULU={}", ART.ID_ARTYKULU);
    if (!now || *now == storedNet) return;
    if (storedNet > 0 && !moved.empty()) followed.base = followed.base * (*now / storedNet);
    storedNet = *now;
}

void SalePrices::follow(Money money, bool keepPrices, bool typedOver)
{
    if (!isPackaging()) {
        if (!VATQ.find(&VatRate::KOD, ART.VAT_SPRZEDAZY)) return MSG_OSTRZEZENIE("Nie znaleziono stawki vat sprzedaży!");
        if (!changeStored([&] { return typedOver ? countFromStarts(money) : recalculate(followed, money, keepPrices); })) return;
    }
    followed = present();
}

bool SalePrices::countFromStarts(Money money)
{
    if (keepSalePrices) {
        starts.clear();  // the sale prices hold beside this purchase price
        return recalculate(followed, money, true);
    }
    for (const auto& sale : records<CenaArtykulu>("select * from CENA_ARTYKULU where ID_ARTYKULU={}", ART.ID_ARTYKULU))
        starts.try_emplace(sale.ID_CENY, Start{sale, followed});
    return std::ranges::all_of(starts, [&](const auto& start) {
        const auto& [sale, purchase, beside] = start.second;
        const std::string row = sqlText(" where ID_CENY={} and ID_ARTYKULU={}", sale.ID_CENY, sale.ID_ARTYKULU);
        // The markup afterwards: a trigger ends it with the price.
        return runSql(sqlText("update CENA_ARTYKULU set CENA_NETTO={}, CENA_BRUTTO={}", sale.CENA_NETTO, sale.CENA_BRUTTO) + row)
               && runSql(sqlText("update CENA_ARTYKULU set KROTNOSC_ZAKUPU={}", sale.KROTNOSC_ZAKUPU) + row)
               && recalculate(purchase, money, false, sale.ID_CENY)
               && (!beside || beside == present() || runSql("update CENA_ARTYKULU set KROTNOSC_ZAKUPU=0" + row));
    });
}

// From the purchase prices `former` to those of ART; in all columns or in one.
bool SalePrices::recalculate(const Purchase& former, Money money, bool keepPrices, ref column) const
{
    const Purchase now = present();
    return runSql(call(prices::HX_PrzeliczCenyDlaArt{.article = ART.ID_ARTYKULU,
                                                     .category = ART.ID_KATEGORII,
                                                     .keepSalePrices = keepPrices,
                                                     .net = now.base.net,
                                                     .formerNet = former.base.net,
                                                     .gross = now.base.gross,
                                                     .formerGross = former.base.gross,
                                                     .currencyNet = now.inCurrency.net,
                                                     .formerCurrencyNet = former.inCurrency.net,
                                                     .currencyGross = now.inCurrency.gross,
                                                     .formerCurrencyGross = former.inCurrency.gross,
                                                     .currency = money == Money::currency ? now.currency : "",
                                                     .formerCurrency = now.currency == followed.currency ? "" : followed.currency,
                                                     .day = TODAY(),
                                                     .mode = grossMode ? "Brutto" : "Netto",
                                                     .vatRate = POBIERZSTAWKEVAT(ART.VAT_SPRZEDAZY),
                                                     .onMargin = ART.MARZOWY != 0,
                                                     .column = column}))
        .has_value();
}

void SalePrices::purchaseEntered(Money money, Side side)
{
    purchaseTyped[money] = side;
    completePurchase(money, side, true);
    follow(money, keepSalePrices, true);
}

void SalePrices::purchaseVatChanged()
{
    for (Money money : {Money::base, Money::currency}) completePurchase(money, leadingSide(), false);
    follow(Money::currency, keepSalePrices);
}

void SalePrices::currencyChanged()
{
    starts.clear();
    follow(Money::currency, keepSalePrices);
}

void SalePrices::saleVatChanged()
{
    const prices::SaleVat vat = pricing::saleVatOf(ART);
    if (!vat.agrees({ART.CENA_PROMOCJI_N, ART.CENA_PROMOCJI_B})) ART.CENA_PROMOCJI_B = vat.grossOf(ART.CENA_PROMOCJI_N);
    for (auto& [column, start] : starts)
        if (CenaArtykulu& sale = start.sale; !vat.agrees({sale.CENA_NETTO, sale.CENA_BRUTTO}))
            sale.CENA_BRUTTO = vat.grossOf(sale.CENA_NETTO);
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
    starts.clear();
    follow(Money::currency, keepSalePrices);  // for those that are not priced yet
    taxTypedAnew();
}

void SalePrices::marginSchemeChanged()
{
    for (Money money : {Money::base, Money::currency}) completePurchase(money, Side::gross, false);
    starts.clear();
    follow(Money::currency, true);
}

void SalePrices::categoryChanged()
{
    if (!changeStored(sqlText("call HX_WprowadzCenyDlaArt({}, {}, 0)", ART.ID_ARTYKULU, ART.ID_KATEGORII))) return;
    std::erase_if(starts, [left = PriceRows::stored()](const auto& start) { return !left.contains(start.first); });
    purchaseVatChanged();
}

void SalePrices::edit(ref column)
{
    noteOthers();
    CENART.clear();
    CENART.ID_CENY = column;
    CENART.ID_ARTYKULU = ART.ID_ARTYKULU;
    GLOBALREQUEST = CENART.fetch(CENART.ID_CENY, CENART.ID_ARTYKULU) == 0 ? changeRecord : insertRecord;
    const TypedPrice price = CENAWAL_ARTYKULU_UPD();
    if (GLOBALRESPONSE != completed) return;
    if (price.gross) grossTyped[column] = *price.gross;
    if (price.byMarkup) starts.erase(column);
    else if (price.gross && CENART.KROTNOSC_ZAKUPU == 0) starts[column] = {CENART, {}};
    else if (const auto start = starts.find(column); price.gross && start != starts.end())
        start->second = {CENART, start->second.purchase, present()};
    ++version;
    stored.note();
}

}
