#include "kontrahent/articles/artykul_upd/basicspage.hpp"
#include "kontrahent/articles/choices.hpp"
#include "kontrahent/articles/satellites/satellites.hpp"
#include "kontrahent/dictionaries.hpp"
#include "platform/common/printouts/contents.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/lokalizacja.hpp"
#include <utility>

namespace article_form {
namespace {

// The active rates, and a retired one that the article still has or got from its category.
std::vector<Choice> vatChoices(const Text<3>& present)
{
    std::vector<Choice> choices;
    for (const VatRate& rate : VATQ) choices.push_back({vatText(CLIP(rate.KOD)), rate.KOD});
    if (!present.blank() && !VATQ.find(&VatRate::KOD, present)) choices.push_back({vatText(CLIP(present)), present});
    return choices;
}

// Where warehouses share their articles, a use of a twin counts too.
bool isUsed()
{
    std::string articles = sqlText("({})", ART.ID_ARTYKULU);
    if (!settingIs("s", "SynchroArt", "Rozłączne"))
        articles = sqlText("(select ID_ARTYKULU from ARTYKUL where INDEKS_KATALOGOWY={}"
                           " and ID_MAGAZYNU in (select ID_MAGAZYNU from MAGAZYN where ID_FIRMY={}))",
                           ART.INDEKS_KATALOGOWY, GLO::ID_FIRMY);
    return tryOne<int>("select top 1 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_ARTYKULU in " + articles) != 0
           || tryOne<int>("select top 1 1 from POZYCJA_ZAMOWIENIA where ID_ARTYKULU in " + articles) != 0;
}

}

Node BasicsPage::place()
{
    Node left = form(Name, Name2, Kind, Category.Flat, CatalogueIndex, TradeIndex, Category.Branch, Location, Distinguisher, From.Producer,
                     From.Country, OriginalName, row(From.Supplier, From.ClearSupplier));
    Node intrastat = group("Dane do deklaracji Intrastat", form(From.Description, row(From.Cn, From.ClearCn)));
    Node codes = group("Stawki VAT, inne kody identyfikacyjne", formOf(2, PurchaseVat, SaleVat), DomesticRate,
                       row(ReverseCharge, stretch()), formOf(2, Sww, Pkwiu), form(row(Plu, NextPlu), Barcode));
    Node levels = group("Stany minimalne i maksymalne w jednostce magazynowania", formOf(2, Least, Most));
    return tab(Own, row(column(left, intrastat, stretch()),
                        column(row(Blocked, OnMargin, stretch()), codes, levels, Certified, form(Certificate, ValidUntil), stretch())));
}

void BasicsPage::open()
{
    ReverseCharge.setChoices(article_choices::reverseCharges);
    Barcode.Pick.accepted = [this] { editing.opens(KODY_KRESKOWE_BRW); };
    Barcode.Pick.tip = "Kody kreskowe";
    Barcode.Pick.abandons = false;
    Barcode.Value.skipped = true;
    NextPlu.disabled = editing.views();
    isPacked = isPackaging();
    CatalogueIndex.disabled = editing.restricted();
    if (editing.views()) return;
    if (editing.isNew()) givenName = ART.NAZWA;  // a copy bears the other names of its original
    if (!ART.CERTYFIKAT) takeCertificate();
    if (kindIs("Usługa")) ART.STAN_MINIMALNY = ART.STAN_MAKSYMALNY = 0;
}

void BasicsPage::reset()
{
    if (!PurchaseVat.choice()) PurchaseVat.setChoices(vatChoices(ART.VAT_ZAKUPU));
    if (!SaleVat.choice()) SaleVat.setChoices(vatChoices(ART.VAT_SPRZEDAZY));
    Least.disabled = Most.disabled = kindIs("Usługa");
    Certificate.disabled = ValidUntil.Value.disabled = !ART.CERTYFIKAT;
}

void BasicsPage::offerKinds()
{
    if (editing.isNew() || editing.views() || !isUsed()) return;
    Kind.disabled = kindIs("Usługa") || isPackaging();
    Kind.setChoices(Kind.disabled ? text(ART.RODZAJ) : "Towar|Produkt|Materiał");
}

void BasicsPage::changeKind(text to)
{
    auto offered = std::ranges::find_if(Kind.choices, [&](const std::string& kind) { return same(kind, to); });
    if (offered == Kind.choices.end()) return MSG_OSTRZEZENIE("Nieprawidłowy rodzaj artykułu \"" + CLIP(to) + "\" !");
    ART.RODZAJ = *offered;
    takeKind();
}

void BasicsPage::takeKind()
{
    if (kindIs("Usługa")) ART.STAN_MINIMALNY = ART.STAN_MAKSYMALNY = 0;
    if (!isPackaging()) ART.ID_OPAKOWANIA_REF = 0;
    if (std::exchange(isPacked, isPackaging()) == isPackaging()) return;
    if (isPacked) pack();
    else unpack();
}

void BasicsPage::pack()
{
    packed = {.before = SalePrices::terms()};
    ART.VAT_SPRZEDAZY = ART.VAT_ZAKUPU = "ZW";
    prices.kindChanged();
    wasteCostFollows();
    packed->put = SalePrices::terms();
}

void BasicsPage::unpack()
{
    if (takenBack(packed)) return;
    for (auto* vat : {&ART.VAT_SPRZEDAZY, &ART.VAT_ZAKUPU})
        if (*vat == "ZW") *vat = usualVat;
    prices.kindChanged();
    wasteCostFollows();
}

bool BasicsPage::takenBack(std::optional<Exemption>& exemption)
{
    const auto former = std::exchange(exemption, std::nullopt);
    if (!former || former->put != SalePrices::terms()) return false;
    prices.giveBack(former->before);
    wasteCostFollows();
    return true;
}

// The other names are the same until somebody types them: what was a typing error is mended in them too.
void BasicsPage::takeName()
{
    bool given = false;
    for (std::string* other : {static_cast<std::string*>(&ART.NAZWA_INTRASTAT), static_cast<std::string*>(&ART.NAZWA_ORYG)}) {
        if (!CLIP(*other).empty() && *other != givenName) continue;
        *other = ART.NAZWA;
        given = true;
    }
    if (given) givenName = ART.NAZWA;
}

void BasicsPage::takeMarginScheme()
{
    if (ART.MARZOWY) {
        onMargin = {.before = SalePrices::terms()};
        ART.VAT_ZAKUPU = "NP";
    } else if (!takenBack(onMargin) && ART.VAT_ZAKUPU == "NP") {
        ART.VAT_ZAKUPU = text(ART.VAT_SPRZEDAZY);
        takePurchaseVat();
    }
    if (confirmed(ART.MARZOWY ? "Czy przeliczyć ceny sprzedaży zgodnie z zasadami VAT-marża?"
                              : "Czy przeliczyć ceny sprzedaży zgodnie z ogólnymi zasadami VAT?")) {
        prices.marginSchemeChanged();
        pricesToShow(window);
    }
    if (onMargin) onMargin->put = SalePrices::terms();
}

void BasicsPage::takePurchaseVat()
{
    prices.purchaseVatChanged();
    wasteCostFollows();
}

void BasicsPage::wasteCostFollows()
{
    if (prices.leadingSide() == SalePrices::Side::net) ART.CENA_B_KGO = OBLICZBRUTTO(ART.CENA_N_KGO, ART.VAT_ZAKUPU);
    else ART.CENA_N_KGO = OBLICZNETTO(ART.CENA_B_KGO, ART.VAT_ZAKUPU);
}

void BasicsPage::takeCertificate()
{
    ART.DATA_CERTYFIKATU = ART.CERTYFIKAT ? TODAY() : date();
    if (!ART.CERTYFIKAT) ART.NAZWA_CERTYFIKATU.clear();
}

void BasicsPage::chooseLocation()
{
    if (editing.picks(Location, [] { LOKALIZACJA_BRW(ART.ID_MAGAZYNU); })) ART.LOKALIZACJA = LOK.LOKALIZACJA;
}

void BasicsPage::nextPlu()
{
    if (ART.PLU == 0)
        ART.PLU = one<int32>("select top 1 PLU from ARTYKUL where ID_MAGAZYNU={} and PLU>0 order by PLU desc", ART.ID_MAGAZYNU) + 1;
}

byte BasicsPage::checkLevels()
{
    return ART.STAN_MAKSYMALNY >= ART.STAN_MINIMALNY ? goOn
                                                     : window.refuse("Stan maksymalny nie może być mniejszy niż stan minimalny!", Most);
}

}
