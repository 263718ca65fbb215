// One sale price of the article in ART, with its markup on the purchase price that the caller left there.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/vestran/amounts.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena_artykulu.hpp"

namespace {

class CenaArtykuluUpd final : public WINDOWMANAGER {
public:
    CenaArtykuluUpd(text procedure, bool withCurrency) : WINDOWMANAGER(procedure, "Cena sprzedaży")
    {
        help("kar_tow_ceny.htm");
        edits(CENART);
        Price.vatCode = ART.VAT_SPRZEDAZY;
        pricing::offerCurrencies(Currency);
        Currency.hidden = Rate.hidden = !withCurrency;
        Cost.hidden = Markup.hidden = !POBIERZUPRAWNIENIE("ArtykCenOZ", ART.ID_MAGAZYNU);
        layout(column(form(Article, Column, Cost, Markup, Price.Net, Price.Gross, Currency, Rate, Remarks), FollowsDeliveries, Buttons));
        FirstField = &Price.Net;
    }
private:
    void Open() override
    {
        WINDOWMANAGER::Open();
        columnName = FUNCSQL("select NAZWA from CENA where ID_CENY={}", CENART.ID_CENY);
        if (CENART.PRZELICZNIK_WAL == 0) CENART.PRZELICZNIK_WAL = 1;
        computeMarkup();
    }
    void Reset() override
    {
        Rate.disabled = CENART.SYM_WAL.blank();
        Markup.disabled = ART.CENA_ZAKUPU_NETTO == 0;
    }
    void computeMarkup()
    {
        markup = ART.CENA_ZAKUPU_NETTO != 0 ? (CENART.CENA_NETTO * CENART.PRZELICZNIK_WAL / ART.CENA_ZAKUPU_NETTO - 1) * 100 : 0;
    }
    void takeMarkup()
    {
        if (acceptingAll || CENART.PRZELICZNIK_WAL == 0) return;
        Price.setNet(ROUND(ART.CENA_ZAKUPU_NETTO * (1 + markup / 100) / CENART.PRZELICZNIK_WAL, 0.01));
    }
    void takeCurrency()
    {
        if (acceptingAll) return;
        CENART.PRZELICZNIK_WAL = CENART.SYM_WAL.blank() ? 1 : WAL_POBIERZPRZELICZNIK("", CENART.SYM_WAL);
        computeMarkup();
    }
    byte check()
    {
        if (CENART.CENA_NETTO < 0) return refuse("Cena nie może być ujemna!", Price.Net);
        return CENART.PRZELICZNIK_WAL > 0 ? goOn : refuse("Proszę podać kurs waluty!", Rate);
    }

    std::string columnName;
    Decimal<2> markup;
    Label Article{*this, "Artykuł", ART.NAZWA, {.bold = true}};
    Label Column{*this, "Nazwa ceny", columnName};
    Label Cost{*this, "Cena zakupu netto", ART.CENA_ZAKUPU_NETTO, {.picture = "@n14_`2"}};
    Entry Markup{*this, "Na&rzut [%]", markup, {.accepted = &CenaArtykuluUpd::takeMarkup, .picture = "@n-10_`2"}};
    pricing::NetAndGross Price{*this, CENART.CENA_NETTO, CENART.CENA_BRUTTO, &CenaArtykuluUpd::computeMarkup};
    DropList Currency{*this, "&Waluta", CENART.SYM_WAL, "", {.accepted = &CenaArtykuluUpd::takeCurrency}};
    Entry Rate{*this, "&Kurs", CENART.PRZELICZNIK_WAL, {.accepted = &CenaArtykuluUpd::computeMarkup, .picture = "@n10_`4"}};
    Entry Remarks{*this, "&Uwagi", CENART.UWAGI};
    Check FollowsDeliveries{*this, "Aktualizuj przy &dostawie", CENART.AKT_CEN_PRZY_DOSTAWIE};
    FormButtons Buttons{*this, &CenaArtykuluUpd::check};
};

}

void CENAWAL_ARTYKULU_UPD() { CenaArtykuluUpd{"CenaWal_Artykulu_Upd", true}.Run(); }
void CENA_ARTYKULU_UPD() { CenaArtykuluUpd{"Cena_Artykulu_Upd", false}.Run(); }
