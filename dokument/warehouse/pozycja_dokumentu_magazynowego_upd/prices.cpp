#include "dokument/analyses.hpp"
#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
#include "dokument/frame/pricing.hpp"
#include "dokument/warehouse/pozycja_dokumentu_magazynowego_upd/form.hpp"
#include "platform/kadris/picking.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/warehouse/costs.hpp"
#include "platform/procedures/warehouse/presets.hpp"
#include "platform/services/amounts.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/stawka_vat.hpp"

namespace position_form {
namespace {

void readPair(text sql, Decimal<2>& net, Decimal<2>& gross)
{
    for (const auto& found : rows<decimal, decimal>(sql, ART.ID_ARTYKULU, POZDMAG.PRZELICZNIK)) std::tie(net, gross) = found;
}

}

void Form::compute(Entered entered)
{
    amounts.compute(entered);
    if (PozycjaIntrastat && POZDMAG.I_PODLEGA_DEKLARACJI && ART.WAGA > 0 && !ART.JED_WAGI.blank())
        POZDMAG.I_MASA_NETTO = warehouse::presets::netMassInKilograms(ART.WAGA, ART.JED_WAGI, POZDMAG.ILOSC);
    tellMarkupWindow(std::max(0.0, ROUND(amounts.CENAZRABATEM / POZDMAG.PRZELICZNIK, grosz)));
}

void Form::prepareMargin()
{
    amounts.terms.margin = isCommercial() && isIssue() && DOKH.MARZOWY == 1;
    if (!amounts.terms.margin || !adding()) return;
    const ref delivery = call.chosen.delivery;
    const decimal purchase = delivery ? warehouse::priceOf(database(), delivery).gross : +ART.CENA_ZAKUPU_BRUTTO;
    POZDMAG.CZB_MARZA = ROUND(purchase * POZDMAG.PRZELICZNIK, grosz);
}

void Form::fetchSalePrices()
{
    if (!isReceipt()) return;
    readPair("select * from dbo.HX_Func_PobierzCeneDomSprz({},{})", POZDMAG.CN_SPRZ_PZ, POZDMAG.CB_SPRZ_PZ);
    opened.CN_SPRZ_PZ = POZDMAG.CN_SPRZ_PZ;
    opened.CB_SPRZ_PZ = POZDMAG.CB_SPRZ_PZ;
    readPair("select * from dbo.HX_Func_PobierzCeneKGO({},{})", POZDMAG.CENA_N_KGO, POZDMAG.CENA_B_KGO);
}

// --- What may be seen and typed

void Form::openPrices()
{
    const bool margin = amounts.terms.margin, packaging = call.KorektaDokumentu && POZDMAG.RODZAJ_ARTYKULU == "O";
    const PricedOn document{ART.ID_MAGAZYNU, DOKMAG.RODZAJ_DOKUMENTU, DOKMAG.WYCENA, POZDMAG.ID_DOK_HANDLOWEGO != 0, call.KorektaDokumentu};
    const bool costsLocked = documentIssues() && DOKMAG.WYCENA == "Z" && !mayHere("CenyDokMagWgCenZak");
    for (Entry* price : {&Price, &OtherPrice, &StoragePrice, &DiscountedPrice}) {
        price->picture = amounts.terms.step == grosz ? money : "@n-16_`4";
        price->disabled = packaging;
        price->forbidden = missingRight(missingForPrice(document));
    }
    missingDiscount = missingForDiscount(document);
    if (packaging || !ART.PODLEGA_RABATOWANIU || !missingDiscount.empty()) BlokujZmianeRabatuNaForm = 1;
    ChoosePrice.disabled = costsLocked || packaging || viewing();
    mayPreview = !costsLocked && mayHere("ArtykCenOZ");
    PreviewPrices.hidden = !mayHere("PodglCen");
    ChooseVat.hidden = (ofFarmer && (POZDMAG.KOD_VAT == "7" || POZDMAG.KOD_VAT.blank())) || (call.KorektaDokumentu && ART.MARZOWY == 1);
    ChooseVat.disabled = packaging || viewing();
    VatCode.readOnly = !ChooseVat.usable();

    if (amounts.terms.gross) std::swap(Price.caption, OtherPrice.caption);
    if (margin) {
        Price.caption = "Cena sprzedaży";
        GrossValue.caption = "Wartość sprzedaży";
    }
    PurchasePrice.hidden = Margin.hidden = !margin;
    PurchasePrice.disabled = call.KorektaDokumentu;
    OtherPrice.hidden = NetValue.hidden = SalePrices.hidden = Waste.hidden = margin;

    constexpr byte ordinary = 0, advance = 3, pattern = 4;
    const byte registration = DOKMAG.TRYBREJESTRACJI;
    Forecast.hidden =
        !isIssue() || call.KorektaDokumentu || (registration != ordinary && registration != advance && registration != pattern);
    ShowMarkup.hidden = !isReceipt() || !maySeePrices(DOKMAG);
    if (ShowMarkup.hidden) return;
    remember("dom_cena_sprz", DOM_CEN_SPRZ);
    switchMarkupWindow();
}

void Form::arrangePrices()
{
    PriceSource.caption = priceSourceName(POZDMAG.ZNACZNIK_CENY);
    PriceCurrency.hidden = WAL_CENY.blank();
    Currency.hidden = !amounts.terms.foreign;
    StoragePrice.skipped = POZDMAG.PRZELICZNIK == 1;
    const bool undiscounted = POZDMAG.ZNACZNIK_CENY == "p" && !ART.PROMOCJA_RABAT;
    Discount.forbidden = BlokujZmianeRabatuNaForm ? missingRight(missingDiscount) : "";  // an extension may have allowed it
    Discount.disabled = (BlokujZmianeRabatuNaForm && missingDiscount.empty()) || undiscounted;
    ConvertDiscount.disabled = !Discount.enabled() || viewing();
    GrossValue.readOnly = !Quantity.enabled() || viewing();
    PreviewPrices.disabled = compact || !mayPreview;
    // A window that has gone is not opened again with every further position.
    if (markupThread && !running(markupThread)) markupThread = DOM_CEN_SPRZ = 0;
}

// --- Typed prices

void Form::takePrice()
{
    recompute();
    POZDMAG.ZNACZNIK_CENY = "m";
}

byte Form::takeOtherPrice()
{
    const bool reached = amounts.takeOtherPrice();
    takePrice();
    if (reached) return goOn;
    display().beep(150, 16);
    return notifyLevel;
}

// The price that the form began with is still that of its source.
void Form::takeStoragePrice()
{
    amounts.takeStoragePrice();
    takePrice();
    const auto& now = POZDMAG;
    if (now.PRZELICZNIK == opened.PRZELICZNIK && now.CENA_NETTO_WAL == opened.CENA_NETTO_WAL
        && (amounts.terms.foreign || (now.CENA_NETTO == opened.CENA_NETTO && now.CENA_BRUTTO == opened.CENA_BRUTTO)))
        POZDMAG.ZNACZNIK_CENY = opened.ZNACZNIK_CENY;
}

byte Form::takeGrossValue()
{
    const bool priced = amounts.takeGrossValue(JednostkaPodzielna);
    recompute();
    return priced ? goOn : refuse("Proszę wprowadzić cenę towaru!", amounts.terms.gross ? Price : OtherPrice);
}

void Form::convertDiscount()
{
    if (acceptTyped()) return;
    decimal percent = POZDMAG.RABAT, price = amounts.CENAZRABATEM;
    PRZELICZNIKRABATU(percent, price, "cena", amounts.terms.gross ? "Brutto" : "Netto");
    POZDMAG.RABAT = percent;
    recompute();
}

// A mistyped code would count as no tax at all.
byte Form::takeVatCode()
{
    if (!one<bool>("select 1 from STAWKA_VAT where KOD_VAT={}", POZDMAG.KOD_VAT)) {
        VatCode.revert();
        return refuse("Nie ma stawki VAT o takim kodzie!", VatCode);
    }
    recompute();
    return goOn;
}

void Form::chooseVat()
{
    if (!ChooseVat.usable() || acceptTyped()) return;
    VAT.KOD_VAT = POZDMAG.KOD_VAT;
    if (!picked(WYBIERZVAT)) return;
    POZDMAG.KOD_VAT = VAT.KOD_VAT;
    recompute();
    select(OtherPrice);
}

void Form::takeSaleNet()
{
    POZDMAG.CB_SPRZ_PZ = OBLICZBRUTTO(POZDMAG.CN_SPRZ_PZ, ART.VAT_SPRZEDAZY, grosz);
    ZmianaCenySprzedazy = true;
}

void Form::takeSaleGross()
{
    POZDMAG.CN_SPRZ_PZ = OBLICZNETTO(POZDMAG.CB_SPRZ_PZ, ART.VAT_SPRZEDAZY, grosz);
    ZmianaCenySprzedazy = true;
}

void Form::takeWasteNet() { POZDMAG.CENA_B_KGO = OBLICZBRUTTO(POZDMAG.CENA_N_KGO, POZDMAG.KOD_VAT, grosz); }
void Form::takeWasteGross() { POZDMAG.CENA_N_KGO = OBLICZNETTO(POZDMAG.CENA_B_KGO, POZDMAG.KOD_VAT, grosz); }

// --- Chosen prices

void Form::showPrices(byte request)
{
    if (acceptTyped()) return;
    ChosenPrice chosen;
    if (documentReceives()) chosen = {amounts.netAfterDiscount(), amounts.grossAfterDiscount()};
    GLOBALREQUEST = selectRecord;
    WYBIERZCENEARTYKULU(request, ART.ID_ARTYKULU, KON.ID_KONTRAHENTA, chosen,
                        documentReceives() ? "P"
                        : documentIssues() ? "R"
                                           : " ",
                        POZDMAG.PRZELICZNIK, call.KursWaluty);
    if (GLOBALRESPONSE != completed || request != selectRecord) return;
    offer = offerOf(chosen);
    const auto terms = takeListPrice();
    if (!terms) return;
    call.NazwaCeny = chosen.name;
    WAL_CENY = chosen.currency;
    POZDMAG.ZNACZNIK_CENY = terms->source;
    POZDMAG.RABAT = terms->discount;
    recompute();
}

prices::Deal Form::deal() const
{
    prices::Deal deal = dealInForm();
    deal.currency = CLIP(call.SymbolWaluty);
    deal.rate = amounts.terms.rate;
    return deal;
}

prices::Given Form::articleIn(decimal factor)
{
    return {
        .article = ART.ID_ARTYKULU, .unit = {.abbreviation = CLIP(POZDMAG.JEDNOSTKA), .factor = factor}, .vatCode = CLIP(POZDMAG.KOD_VAT)};
}

bool Form::standsAtListPrice()
{
    offer = prices::offerAt(database(), deal(), articleIn(amounts.PoprzedniPrzelicznik), amounts.CENANB, POZDMAG.ZNACZNIK_CENY);
    return offer.has_value();
}

// Of the position's unit: the proposed price, or the one that somebody has chosen from the list.
std::optional<prices::Terms> Form::takeListPrice()
{
    prices::Given given = articleIn(POZDMAG.PRZELICZNIK);
    given.chosen = offer;
    auto terms = termsOf(deal(), given);
    if (terms) POZDMAG.OPIS_CENY = terms->note;
    if (terms) amounts.take(*terms);
    return terms;
}

// --- Margin and markup

void Form::forecastMargin()
{
    if (documentIs("RO")) return MSG_OSTRZEZENIE("Na dokumentach RO brak możliwości uruchomienia funkcji \"Specyfikacja marży\".");
    if (acceptTyped()) return;
    PokazPrognozeMarzyPozycji({.day = DOKMAG.DATA,
                               .registrationMode = DOKMAG.TRYBREJESTRACJI,
                               .delivery = call.chosen.delivery,
                               .position = POZDMAG.ID_POZ_DOK_MAG,
                               .warehouse = ART.ID_MAGAZYNU,
                               .document = POZDMAG.ID_DOK_MAGAZYNOWEGO,
                               .article = ART.ID_ARTYKULU,
                               .factor = POZDMAG.PRZELICZNIK,
                               .quantity = POZDMAG.ILOSC,
                               .packagingIssued = POZDMAG.OPAKOWANIA_WYDANO,
                               .net = amounts.WartoscNettoPLN,
                               .gross = amounts.WartoscBruttoPLN,
                               .transaction = documentIssues() ? "s" : "z",
                               .side = POZDMAG.RODZAJ_POZYCJI,
                               .valuation = DOKMAG.WYCENA,
                               .calculation = DOKMAG.BRUTTO_NETTO});
}

void Form::switchMarkupWindow()
{
    if (!DOM_CEN_SPRZ) {
        tellMarkupWindow(-1);
        markupThread = 0;
        return;
    }
    ParametryPrognozyNarzutu = {text(call.SymbolWaluty), call.KursWaluty, ROUND(amounts.CENAZRABATEM / POZDMAG.PRZELICZNIK, grosz)};
    markupThread = start(std::bind(DOMYSLNA_CENA_SPRZEDAZY, std::string(DOKMAG.BRUTTO_NETTO), ART.ID_ARTYKULU));
}

// -1 closes it.
void Form::tellMarkupWindow(decimal purchasePrice)
{
    if (!markupThread) return;
    ParametryPrognozyNarzutu.purchasePrice = purchasePrice;
    ::post(Event::Scanned, markupThread);
    if (purchasePrice < 0) closeWindowsOf(markupThread);  // or its end would clear the price of the next position
}

}
