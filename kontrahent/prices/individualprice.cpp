// The form of an article's price for one contractor or one price group; the two tables have the same shape.
#include "kontrahent/prices.hpp"
#include "kontrahent/prices/pricefields.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cennik_indywidualny.hpp"
#include "platform/tables/cennik_kontrahenta.hpp"
#include "platform/tables/kontrahent.hpp"

namespace {

// The article's own form may not have stored its name and its VAT yet.
Artykul articleWithId(ref id)
{
    if (ART.ID_ARTYKULU == id && GLO::FORMARTOPENED) return ART;
    auto found = records<Artykul>("select * from ARTYKUL where ID_ARTYKULU={}", id);
    return found.empty() ? Artykul() : found[0];
}

// Nor has the form of a new contractor stored its name.
std::string contractorsName(ref id)
{
    const std::string stored = one<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA={}", id);
    return stored.empty() && KON.ID_KONTRAHENTA == id ? CLIP(KON.NAZWA) : stored;
}

template <class Table> class IndividualPrice final : public WINDOWMANAGER {
public:
    IndividualPrice(text procedure, text title, Buffer<Table>& price, text ownerCaption, std::string ownerName, std::vector<ref> alike)
        : WINDOWMANAGER(procedure, title), price(price), alike(std::move(alike)),
          ownerName(std::move(ownerName)), Owner{*this, ownerCaption, this->ownerName}
    {
        help("kar_tow_ceny.htm");
        edits(price);
        const Artykul article = articleWithId(price.ID_ARTYKULU);
        articleName = CLIP(article.NAZWA);
        if (!this->alike.empty()) articleName += " i inne zaznaczone (razem " + std::to_string(this->alike.size() + 1) + ")";
        Name.hidden = Index.hidden = !this->alike.empty();
        Price.vat = vatOf(article);
        Column.setChoices(choicesOf(pricing::columnsQuery()));
        pricing::offerCurrencies(Currency);
        layout(column(form(Article, Owner, Mode, Column, Price.Net, Price.Gross, Currency, Discount, Name, Index, Remarks), Buttons));
    }
private:
    void PrimeFields() override { price.TRYB = pricing::fixed; }
    void Reset() override
    {
        if (Request == viewRecord) return;
        Column.disabled = price.TRYB != pricing::fromColumn;
        Price.Net.disabled = Price.Gross.disabled = Currency.disabled = price.TRYB != pricing::fixed;
        Discount.disabled = price.TRYB == 0;
    }
    byte check()
    {
        if (price.TRYB == pricing::fromColumn && price.ID_CENY == 0)
            return refuse("Proszę wybrać cenę, od której liczony jest rabat!", Column);
        if (price.TRYB == pricing::fixed && price.CENA_NETTO <= 0) return refuse("Cena musi być większa od zera!", Price.Net);
        return price.UPUST >= -100 ? goOn : refuse("Rabat nie może przekraczać 100%!", Discount);
    }
    prices::SaleVat vatOf(const Artykul& article) const
    {
        return price.SPRZEDAZ_ZAKUP ? prices::SaleVat{POBIERZSTAWKEVAT(article.VAT_ZAKUPU)} : pricing::saleVatOf(article);
    }
    byte TakeCompleted() override
    {
        const Table entered = price;
        const auto store = [&](ref article) { return storeFor(article, entered); };
        if (!alike.empty() && !inTransaction([&] { return std::ranges::all_of(alike, store); }))
            MSG_OSTRZEZENIE("Cenę zapisano tylko dla pierwszego z zaznaczonych artykułów!|" + FILEERRORMSG());
        price = entered;
        return WINDOWMANAGER::TakeCompleted();
    }
    // The side that the company enters stays; the other follows each article's own VAT.
    bool storeFor(ref article, const Table& entered)
    {
        price = entered;
        price.ID_CENNIKA = 0;
        price.ID_ARTYKULU = article;
        if (const prices::SaleVat vat = vatOf(articleWithId(article)); !vat.agrees({price.CENA_NETTO, price.CENA_BRUTTO})) {
            if (settingIs("s", "AlgOblCenSprz", "Brutto")) price.CENA_NETTO = vat.netOf(price.CENA_BRUTTO);
            else price.CENA_BRUTTO = vat.grossOf(price.CENA_NETTO);
        }
        return price.insert() == 0;
    }

    Buffer<Table>& price;
    const std::vector<ref> alike;  // further articles that get the same price
    std::string articleName, ownerName;
    Label Article{*this, "Artykuł", articleName, {.bold = true}};
    Label Owner;
    DropList Mode{*this, price.SPRZEDAZ_ZAKUP ? "&Sposób ustalania ceny zakupu" : "&Sposób ustalania ceny", price.TRYB,
                  "cena stała|#2|wg wybranej ceny sprzedaży|#1|bez ceny indywidualnej|#0"};
    DropList Column{*this, "&Cena", price.ID_CENY};
    pricing::NetAndGross Price{*this, price.CENA_NETTO, price.CENA_BRUTTO};
    DropList Currency{*this, "&Waluta", price.SYM_WAL};
    Entry Discount{*this, "&Rabat (-) lub narzut [%]", price.UPUST, {.picture = pricing::percentPicture}};
    Entry Name{*this, "Nazwa in&dywidualna", price.NAZWA_ARTYKULU};
    Entry Index{*this, "&Indeks indywidualny", price.INDEKS};
    Entry Remarks{*this, "&Uwagi", price.UWAGI, {.width = 40}};
    FormButtons Buttons{*this, &IndividualPrice::check};
};

}

void pricing::editContractorsPrice(std::vector<ref> alike)
{
    IndividualPrice{
        "Cennik_Kontrahenta_Upd", "Indywidualna cena dla kontrahenta", CENKON, "Kontrahent", contractorsName(CENKON.ID_KONTRAHENTA),
        std::move(alike)}
        .Run();
}

void pricing::editGroupsPrice(std::vector<ref> alike)
{
    IndividualPrice{"Indeksy_Artykulu_Upd",
                    "Indywidualna cena dla grupy kontrahentów",
                    CENIND,
                    "Grupa cenowa",
                    one<std::string>("select NAZWA from GRUPA_KONTRAHENTA where ID_GRUPY={}", CENIND.ID_GRUPY),
                    std::move(alike)}
        .Run();
}

void CENNIK_KONTRAHENTA_UPD() { pricing::editContractorsPrice({}); }
void INDEKSY_ARTYKULU_UPD() { pricing::editGroupsPrice({}); }
