#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/values/wholeunits.hpp"

namespace warehouse {
namespace {

// A code agreed before its rate was withdrawn gives way to the article's present one; the side that the document counts by stands.
void renewVat(Server& db, const std::string& own, const Document& d, NewPosition& p)
{
    if (CLIP(p.vatCode).empty() || same(p.vatCode, own)
        || !anyRow(db, "from STAWKA_VAT where KOD_VAT = {} and AKTYWNY = 0", CLIP(p.vatCode)))
        return;
    p.vatCode = own;
    const decimal rate = vatRate(db, own);
    for (Amount* price : {&p.price, &p.currencyPrice}) *price = bothSides(*price, d.BRUTTO_NETTO, rate);
}

// What another buyer accounts for himself is taxed at home when this one does not.
void endReverseCharge(Server& db, const std::string& own, NewPosition& p)
{
    p.vatCode = own;
    const decimal rate = vatRate(db, own);
    for (Amount* price : {&p.price, &p.currencyPrice}) *price = fromNet(price->net, rate);
}

// Lent packaging comes back whatever has become of its article.
bool isReturn(const Entry& e, const Document& d, const NewPosition& p) { return e.kind == "O" && d.ROZCHOD && same(p.direction, "P"); }

// What the firm uses itself bears no VAT of its own, so nothing tells the two procedures apart.
bool isOwnUse(const Entry& e, const Document& d) { return d.RODZAJ_DOKUMENTU == "WZ" && !d.sells() && !e.ordinaryIssue; }

// A currency price that the position brings stands.
void exchange(const Entry& e, NewPosition& p, decimal vat)
{
    if (e.rate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    const int places = e.sale ? 2 : 4;
    const auto rounded = [&](const Amount& a) { return Amount{toPlaces(a.net, places), toPlaces(a.gross, places)}; };
    const auto [net, gross] = p.currencyPrice.net != 0 ? p.currencyPrice : rounded(p.price * (1 / e.rate));
    p.currencyPrice =
        isGross(e.mode) ? Amount{toPlaces(gross / (1 + vat / 100), places), gross} : Amount{net, toPlaces(net * (1 + vat / 100), places)};
    p.price = bothSides({money(p.currencyPrice.net * e.rate), money(p.currencyPrice.gross * e.rate)}, e.mode, vat);
}

void taxMargin(const Entry& e, NewPosition& p, decimal vat)
{
    if (p.marginPrice == 0) p.marginPrice = money(e.purchaseGross * p.factor);
    p.price.net = money(p.price.gross - std::max(0.0, p.price.gross - p.marginPrice) * vat / (100 + vat));
}
}

ref articleIn(Server& db, ref target, ref article)
{
    auto [home, index] =
        db.select<ref, std::string>("select ID_MAGAZYNU, INDEKS_KATALOGOWY from ARTYKUL where ID_ARTYKULU = {}", article).at(0);
    if (home == target) return article;
    ref twin = db.value<ref>("select ID_ARTYKULU from ARTYKUL where ID_MAGAZYNU = {} and INDEKS_KATALOGOWY = {}", target, index);
    if (!twin) throw Refusal("W magazynie docelowym nie ma artykułu " + articleName(db, article) + " (" + CLIP(index) + ")!");
    refuseOtherStorageUnit(db, article, twin);
    return twin;
}

// Two names may mean the same unit, so only one that either article knows as so many of the other's counts.
void refuseOtherStorageUnit(Server& db, ref article, ref twin)
{
    const auto unit = db.value<std::string>(
        "select there.SKROT from ARTYKUL a join JEDNOSTKA here on here.ID_JEDNOSTKI = a.ID_JEDNOSTKI cross join ARTYKUL t"
        " join JEDNOSTKA there on there.ID_JEDNOSTKI = t.ID_JEDNOSTKI where a.ID_ARTYKULU = {} and t.ID_ARTYKULU = {}"
        " and here.SKROT <> there.SKROT and exists (select 1 from JEDNOSTKA u where u.PRZELICZNIK <> 1 and"
        " (u.ID_ARTYKULU = a.ID_ARTYKULU and u.SKROT = there.SKROT or u.ID_ARTYKULU = t.ID_ARTYKULU and u.SKROT = here.SKROT))",
        article, twin);
    if (!CLIP(unit).empty())
        throw Refusal("W magazynie docelowym stan artykułu " + articleName(db, article) + " jest liczony w innej jednostce (" + CLIP(unit)
                      + ")!");
}

Entry entryOf(Server& db, const Document& d, ref article, ref invoice)
{
    auto found = readOne<Entry>(db,
                                "from ARTYKUL a left join JEDNOSTKA j on j.ID_JEDNOSTKI = a.ID_JEDNOSTKI"
                                " left join TYP_DOKUMENTU_MAGAZYNOWEGO y on y.ID_TYPU = {}"
                                " left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = {}"
                                " left join TYP_DOKUMENTU_HANDLOWEGO t on t.ID_TYPU = h.ID_TYPU"
                                " left join KONTRAHENT k on k.ID_KONTRAHENTA = coalesce(h.ID_KONTRAHENTA, {}) where a.ID_ARTYKULU = {}",
                                d.ID_TYPU, invoice ? invoice : d.ID_DOKUMENTU_HANDLOWEGO, d.ID_KONTRAHENTA, article);
    if (!found || found->warehouse != d.ID_MAGAZYNU) throw Refusal("Nie znaleziono artykułu w magazynie dokumentu!");
    return *found;
}

// An issue for the firm's own use is taxed like the purchase, whose prices it bears.
const std::string& ordinaryVat(const Entry& e, const Document& d)
{
    const bool sale = d.RODZAJ_DOKUMENTU == "RO" || (d.RODZAJ_DOKUMENTU == "WZ" && (e.ordinaryIssue || d.WYCENA == "S"));
    return sale ? e.saleVat : e.purchaseVat;
}

std::string demandedVat(const Entry& e)
{
    if (!e.invoiced) return {};
    return demandedVat(e, {.sale = e.sale,
                           .inCurrency = e.inCurrency,
                           .domesticCurrency = e.domesticCurrency,
                           .triangular = e.triangular,
                           .reverseCharge = e.reversedInvoice,
                           .signature = e.signature,
                           .issued = e.issued});
}

std::string demandedVat(const Entry& e, const invoices::VatTerms& terms)
{
    return invoices::demandedVatCode(terms, {e.saleVat, e.purchaseVat, e.kind == "O", e.taxedAbroad, e.reverseCharge});
}

void refuseUnfit(const Entry& e, const Document& d, const NewPosition& p)
{
    if (e.blocked && !isReturn(e, d, p)) throw Refusal("Obrót artykułem został zablokowany!");
    if (e.takesServices != (e.kind == "U"))
        throw Refusal(e.takesServices ? "Na dokumencie specyfikacji usług można wprowadzać jedynie usługi!"
                                      : "Usługi można wprowadzać tylko na dokument specyfikacji usług!");
    if (d.RODZAJ_DOKUMENTU == "RO" && e.kind != "O") throw Refusal("Na dokument RO można wprowadzać jedynie opakowania!");
    if (e.marginGoods != (e.invoiced ? e.marginInvoice : d.MARZOWY == 1) && !isOwnUse(e, d))
        throw Refusal("Artykuł jest rozliczany w innej procedurze VAT niż dokument!");
    if (!e.divisible && !isWhole(p.quantity)) throw Refusal("Jednostka " + CLIP(e.unit) + " jest niepodzielna!");
}

void refuseWithoutDelivery(const Entry& e, const Document& d, const NewPosition& p)
{
    const bool issue = CLIP(p.direction).empty() ? d.ROZCHOD == 1 : same(p.direction, "R");
    if (issue && e.demandsDelivery && !p.delivery && !p.ordered && d.TRYBREJESTRACJI == ordinary)
        throw Refusal("Dla tego artykułu trzeba wybrać dostawę, z której ma być wydany!");
}

static bool samePrice(const Amount& price, const Amount& currencyPrice, const NewPosition& p)
{
    return p.currencyPrice.net != 0 && currencyPrice.net != 0 ? currencyPrice.net == p.currencyPrice.net : price.net == p.price.net;
}

// At the price that it has, if anybody may choose that from the list; else at the best one. What has no price costs nothing.
static ProposedPrice proposedFor(Server& db, const Document& d, const NewPosition& p)
{
    const prices::Quotations quotations(db, d.ID_KONTRAHENTA, sqlText("({})", p.article));
    const prices::Deal deal = prices::dealOf(db, d);
    const prices::Given given{.article = p.article, .unit = {.factor = p.factor}, .vatCode = p.vatCode, .marginPrice = p.marginPrice};
    for (const prices::Terms& terms : prices::termsToChoose(quotations, deal, given))
        if (samePrice(terms.price, terms.currencyPrice, p)) return terms.proposal();
    const auto best = quotations.terms(deal, given);
    return best ? best->proposal() : ProposedPrice{};
}

// What a supplier asks for his goods is a fact, and whoever may type prices would have typed the one after the discount.
static void foldDiscount(NewPosition& p)
{
    for (Amount* price : {&p.price, &p.currencyPrice}) *price = *price * (1 + p.discount / 100);
    p.discount = 0;
}

void bringWithinRights(Server& db, const Document& d, NewPosition& p)
{
    if (p.agreed || p.passesBlocks || (d.ROZCHOD && !d.sells())) return;  // what is issued at cost bears that of its deliveries
    const PricedOn here{d.ID_MAGAZYNU, d.RODZAJ_DOKUMENTU, d.WYCENA, p.invoice || d.ID_DOKUMENTU_HANDLOWEGO};
    const text ofPrice = missingForPrice(here), ofDiscount = missingForDiscount(here);
    if (ofPrice.empty() && ofDiscount.empty()) return;
    if (ofPrice.empty() && !d.ROZCHOD) return foldDiscount(p);
    if (!p.proposed) p.proposed = proposedFor(db, d, p);
    if (!ofPrice.empty() && !samePrice(p.proposed->price, p.proposed->currencyPrice, p)) {
        // Goods that somebody has priced are not given away for want of a list price.
        const bool priced = p.price.net != 0 || p.currencyPrice.net != 0;
        if (priced && p.proposed->price.net == 0) throw Refusal(withMissingRight("Artykuł nie ma ceny!", ofPrice));
        p.price = p.proposed->price;
        p.currencyPrice = p.proposed->currencyPrice;
        p.priceSource = p.proposed->source;
        if (p.discount == 0) p.discount = p.proposed->discount;  // unless another one is meant
    }
    if (!ofDiscount.empty()) p.discount = p.proposed->discount;
}

static std::string objectionTo(Server& db, const std::string& positions, text refusal, text (*missing)(const PricedOn&))
{
    for (const auto& [warehouse, name, kind, valuation, invoiced, corrected] :
         db.select<ref, std::string, std::string, std::string, bool, bool>(
             "select distinct d.ID_MAGAZYNU, m.NAZWA, d.RODZAJ_DOKUMENTU, d.WYCENA, p.ID_DOK_HANDLOWEGO is not null, d.DOK_KOREKTY"
             " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
             " cross join MAGAZYN m on m.ID_MAGAZYNU = d.ID_MAGAZYNU where "
             + positions))
        if (const text right = missing({warehouse, CLIP(kind), CLIP(valuation), invoiced, corrected}); !right.empty())
            return withMissingRight(std::string(refusal) + "|Pozycje magazynu: " + CLIP(name), right);
    return "";
}

std::string objectionToPrices(Server& db, const std::string& positions)
{
    return objectionTo(db, positions, "Brak uprawnień na zmianę cen!", missingForPrice);
}

std::string objectionToDiscounts(Server& db, const std::string& positions)
{
    return objectionTo(db, positions, "Brak uprawnień na zmianę rabatów!", missingForDiscount);
}

void complete(Server& db, const Entry& e, const Document& d, NewPosition& p)
{
    if (!e.discountable && !p.passesBlocks) p.discount = p.documentDiscount = 0;
    if (p.documentDiscount != 0 && !p.passesBlocks && !prices::takesDocumentDiscount(db, d.ID_FIRMY, p.article, p.priceSource))
        p.documentDiscount = 0;
    const std::string own = ordinaryVat(e, d);
    const std::string demanded = p.byHand ? "" : demandedVat(e);
    if (!p.byHand && !same(p.vatCode, demanded)) renewVat(db, own, d, p);
    if (!p.byHand && e.reverseCharge && d.ROZCHOD && same(p.vatCode, "--") && demanded.empty()) endReverseCharge(db, own, p);
    const std::string priced = CLIP(p.vatCode).empty() ? own : CLIP(p.vatCode);
    p.vatCode = demanded.empty() ? priced : demanded;
    const bool margin = e.sale && e.marginInvoice, otherCode = !same(p.vatCode, priced);
    if (p.byHand || (!otherCode && !e.inCurrency && !margin)) return;
    const decimal vat = vatRate(db, p.vatCode);
    if (otherCode) {
        const int places = d.ROZCHOD ? 2 : 4;
        for (Amount* price : {&p.price, &p.currencyPrice}) price->gross = toPlaces(toPlaces(price->net * (1 + vat / 100), 8), places);
    }
    if (e.inCurrency) exchange(e, p, vat);
    if (margin) taxMargin(e, p, vat);
}
}
