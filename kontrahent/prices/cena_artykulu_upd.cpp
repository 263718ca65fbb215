// One sale price of the article in ART, with its markup and margin on the purchase prices that the caller left there.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/cena_artykulu.hpp"

namespace {

class CenaArtykuluUpd final : public WINDOWMANAGER {
public:
    CenaArtykuluUpd(text procedure, bool withCurrency) : WINDOWMANAGER(procedure, "Cena sprzedaży")
    {
        help("kar_tow_ceny.htm");
        edits(CENART);
        for (const Cena& found : records<Cena>("select * from CENA where ID_CENY={}", CENART.ID_CENY)) priceColumn = found;
        pricing::offerCurrencies(Currency);
        Currency.hidden = Rate.hidden = Tied.hidden = !withCurrency;
        Cost.hidden = Markup.hidden = Margin.hidden = !may("ArtykCenOZ", ART.ID_MAGAZYNU);
        layout(column(form(Article, Column, Source, Cost, Price.Net, Price.Gross, Markup, Margin, Currency, Rate, Remarks), Tied,
                      FollowsDeliveries, Buttons));
    }
    TypedPrice edit()
    {
        Run();
        return {Price.grossTyped, byMarkup};
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        if (CENART.PRZELICZNIK_WAL == 0) CENART.PRZELICZNIK_WAL = 1;
        former = CENART;
        Source.hidden = !priceColumn.ID_CENY_ZAL;
        sourceName = one<std::string>("select NAZWA from CENA where ID_CENY={}", priceColumn.ID_CENY_ZAL);
        if (priceColumn.ID_CENY_ZAL) Price.Net.readOnly = Price.Gross.readOnly = Markup.readOnly = Margin.readOnly = true;
        else FirstField = pricing::countsOnGross(ART) ? &Price.Gross : &Price.Net;
        takeRate();
    }
    void Reset() override
    {
        Rate.disabled = CENART.SYM_WAL.blank();
        Tied.disabled = Request == viewRecord || !inPurchaseCurrency();
        Markup.disabled = Margin.disabled = cost == 0;
    }
    static bool inPurchaseCurrency() { return !CENART.SYM_WAL.blank() && CENART.SYM_WAL == ART.SYM_WAL; }
    static pricing::Profit profit() { return pricing::profitOf(ART, CENART, {CENART.CENA_NETTO, CENART.CENA_BRUTTO}); }

    void showProfit()
    {
        const pricing::Profit now = profit();
        cost = now.purchase;
        markup = now.markup();
        margin = now.margin();
    }
    // A price that was typed has a markup of its own, unless it is below a purchase price, which may be a slip. One that was only accepted again
    // keeps the one by which it was set.
    void takePrice()
    {
        showProfit();
        const pricing::Profit now = profit();
        if (money(now.purchase * CENART.KROTNOSC_ZAKUPU) == now.sale) return;
        byMarkup = false;
        const bool typed =
            CENART.CENA_NETTO != former.CENA_NETTO || CENART.CENA_BRUTTO != former.CENA_BRUTTO || CENART.SYM_WAL != former.SYM_WAL;
        const bool earns = now.purchase > 0 && now.sale >= now.purchase;
        CENART.KROTNOSC_ZAKUPU = !typed ? decimal(former.KROTNOSC_ZAKUPU) : earns ? now.sale / now.purchase : 0;
    }
    void setPrice(decimal price) { pricing::countsOnGross(ART) ? Price.setGross(money(price)) : Price.setNet(money(price)); }
    void setMultiple(decimal times)
    {
        setPrice(profit().purchase * times);
        CENART.KROTNOSC_ZAKUPU = times;
        byMarkup = true;
    }
    // Both show rounded values, so one that was only accepted again must not move the price.
    void takeMarkup()
    {
        if (markup != profit().markup()) setMultiple(1 + markup / 100);
    }
    byte takeMargin()
    {
        if (margin == profit().margin()) return goOn;
        if (margin >= 100) return refuse("Marża musi być mniejsza niż 100%!", Margin);
        setMultiple(1 / (1 - margin / 100));
        return goOn;
    }
    void takeCurrency()
    {
        CENART.PRZELICZNIK_WAL = CENART.SYM_WAL.blank() ? 1 : WAL_POBIERZPRZELICZNIK("", CENART.SYM_WAL);
        if (!inPurchaseCurrency()) CENART.OBL_WG_CEN_ZAK = 0;
        takeRate();
        if (!priceColumn.ID_CENY_ZAL) Price.setNet(CENART.CENA_NETTO);
    }
    void takeRate()
    {
        Price.vat = pricing::saleVatOf(ART).inCurrency(CENART.SYM_WAL.blank() ? 1.0 : decimal(CENART.PRZELICZNIK_WAL));
        if (priceColumn.ID_CENY_ZAL) derivePrice();
        showProfit();
    }
    void derivePrice()
    {
        auto source = records<CenaArtykulu>("select * from CENA_ARTYKULU where ID_CENY={} and ID_ARTYKULU={}", priceColumn.ID_CENY_ZAL,
                                            CENART.ID_ARTYKULU);
        const Amount price = prices::inColumn(priceColumn, CENART, source.empty() ? CenaArtykulu() : source[0], Price.vat.rate);
        CENART.CENA_NETTO = price.net;
        CENART.CENA_BRUTTO = price.gross;
    }
    byte check()
    {
        if (CENART.CENA_NETTO < 0) return refuse("Cena nie może być ujemna!", Price.Net);
        return CENART.PRZELICZNIK_WAL > 0 ? goOn : refuse("Proszę podać kurs waluty!", Rate);
    }
    byte TakeCompleted() override
    {
        runOrWarn("call HX_PrzeliczCenyZalezne({}, {}, 0)", CENART.ID_ARTYKULU, Price.vat.rate);
        return WINDOWMANAGER::TakeCompleted();
    }

    CenaArtykulu former;
    Cena priceColumn;
    bool byMarkup = false;
    std::string sourceName;
    Decimal<4> cost;
    Decimal<2> markup, margin;
    Label Article{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    Label Column{*this, "Nazwa ceny", priceColumn.NAZWA};
    Label Source{*this, "Wyliczana z ceny", sourceName};
    Label Cost{*this, pricing::countsOnGross(ART) ? "Cena zakupu brutto" : "Cena zakupu netto", cost, {.picture = "@n14_`2"}};
    pricing::NetAndGross Price{*this, CENART.CENA_NETTO, CENART.CENA_BRUTTO, &CenaArtykuluUpd::takePrice};
    Entry Markup{*this, "Na&rzut [%]", markup, {.accepted = &CenaArtykuluUpd::takeMarkup, .picture = "@n-14_`2"}};
    Entry Margin{*this, "&Marża [%]", margin, {.accepted = &CenaArtykuluUpd::takeMargin, .picture = "@n-14_`2"}};
    DropList Currency{*this, "&Waluta", CENART.SYM_WAL, "", {.accepted = &CenaArtykuluUpd::takeCurrency}};
    Entry Rate{*this, "&Kurs", CENART.PRZELICZNIK_WAL, {.accepted = &CenaArtykuluUpd::takeRate, .picture = "@n10_`4"}};
    Entry Remarks{*this, "&Uwagi", CENART.UWAGI, {.width = 32}};
    Check Tied{*this, "&Obliczaj od ceny zakupu w walucie", CENART.OBL_WG_CEN_ZAK, {.accepted = &CenaArtykuluUpd::showProfit}};
    Check FollowsDeliveries{*this, "Aktualizuj przy &dostawie", CENART.AKT_CEN_PRZY_DOSTAWIE};
    FormButtons Buttons{*this, &CenaArtykuluUpd::check};
};

}

TypedPrice CENAWAL_ARTYKULU_UPD() { return CenaArtykuluUpd{"CenaWal_Artykulu_Upd", true}.edit(); }
void CENA_ARTYKULU_UPD() { CenaArtykuluUpd{"Cena_Artykulu_Upd", false}.Run(); }
