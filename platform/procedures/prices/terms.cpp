#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/common/batch.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/warehouse/costs.hpp"
#include "platform/tables/cena.hpp"
#include "platform/values/pictures.hpp"
#include "platform/values/workingdays.hpp"
#include <algorithm>
#include <span>

namespace prices {
const std::string takesDiscounts =
    "(select a.PODLEGA_RABATOWANIU = 1 and a.RODZAJ not like 'O%'"
    " and (a.PROMOCJA_RABAT = 1 or p.ZNACZNIK_CENY <> 'p') from ARTYKUL a where a.ID_ARTYKULU = p.ID_ARTYKULU)";

static bool specialPricesStand(Server& db, ref company) { return same(companySetting(db, company, "DeaktywCenIndPromo"), "Tak"); }

std::string takesDocumentDiscount(Server& db, ref company)
{
    return takesDiscounts + (specialPricesStand(db, company) ? " and p.ZNACZNIK_CENY not in ('i', 'g', 'p')" : "");
}

bool takesDocumentDiscount(Server& db, ref company, ref article, text source)
{
    return db.value<bool>("select " + takesDocumentDiscount(db, company) + " from (select {} as ID_ARTYKULU, {} as ZNACZNIK_CENY) p",
                          article, CLIP(source));
}

void changeSources(Server& db, ref company, const std::string& positions, const std::function<void()>& change)
{
    const std::string takes = "(1 = 1" + invoices::takingDiscount(db, company) + ")";
    Batch all{"ID", "TAKEN"};
    for (const auto& [id, taken] : db.select<ref, bool>(
             "select p.ID_POZ_DOK_MAG, " + takes + " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.POZ_KOREKTY is null and " + positions))
        all.add(id, taken);
    change();
    if (all.empty()) return;
    const std::string ofInvoice =
        "coalesce((select h.NARZUT_RABAT from DOKUMENT_HANDLOWY h where h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO), 0)";
    db.run("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set RABAT2 = iif(" + takes + ", " + invoices::shareOfDiscount(ofInvoice)
           + ", 0) from " + all.source() + " b where p.ID_POZ_DOK_MAG = b.ID and " + takes + " <> b.TAKEN");
}

bool lastPriceFirst(Server& db, ref user, ref contractor)
{
    return contractor && same(userSetting(db, user, "OstatCenaDlaKontr"), "Tak")
           && !anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and NAZWA = 'Sprzedaż detaliczna'", contractor);
}

bool settlesPackaging(Server& db, ref document)
{
    return document
           && anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and RODZAJ_DOKUMENTU = 'RO' and ID_RO is null", document);
}

namespace {
struct Joined {
    decimal own, header;
};
Joined joined(Joining how, decimal own, decimal header)
{
    switch (how) {
    case Joining::replaces: return {header != 0 ? header : own, 0};
    case Joining::fillsZeros: return {own != 0 ? own : header, 0};
    case Joining::compounds: return {toPlaces(own + header + toPlaces(own * header / 100, 2), 4), 0};
    default: return {own, header};
    }
}
}

static Deal dealWithoutInvoice(Server& db, const warehouse::Document& d, ref user)
{
    return {.contractor = d.ID_KONTRAHENTA,
            .document = d.id(),
            .day = d.DATA,
            .sale = d.sells(),
            .lastPriceFirst = lastPriceFirst(db, user ? user : d.SEMAFOR, d.ID_KONTRAHENTA),
            .settlesPackaging = d.RODZAJ_DOKUMENTU == "RO" && settlesPackaging(db, d.id()),
            .mode = d.BRUTTO_NETTO,
            .rateDay = lastWorkingDayBefore(d.DATA),
            .invoiceDiscount = d.sells() ? invoices::usualDiscount(db, d.ID_KONTRAHENTA, user ? user : d.SEMAFOR) : 0,
            .specialPricesStand = specialPricesStand(db, d.ID_FIRMY)};
}

Deal dealOf(Server& db, const warehouse::Document& d, const InvoiceTerms& h, ref user)
{
    Deal deal = dealWithoutInvoice(db, d, user);
    deal.day = h.DATA_SPRZEDAZY ? h.DATA_SPRZEDAZY : h.DATA_WYSTAWIENIA;  // an advance that is paid later has none yet
    deal.mode = h.OBLICZANIE_WG_CEN;
    deal.rateDay = lastWorkingDayBefore(h.DATA_WYSTAWIENIA);
    deal.taxesMargin = h.MARZOWY == 1;
    deal.discount = h.NARZUT_RABAT;
    deal.invoiceDiscount = 0;
    if (!h.DOK_WAL) return deal;
    deal.currency = CLIP(h.SYM_WAL);
    deal.rate = h.PRZELICZNIK_WAL_PZ > 0 ? h.PRZELICZNIK_WAL_PZ : h.PRZELICZNIK_WAL;
    if (h.DATA_KURS_WAL) deal.rateDay = h.DATA_KURS_WAL;
    return deal;
}

Deal dealOf(Server& db, const warehouse::Document& d, ref user)
{
    const auto invoice = d.ID_DOKUMENTU_HANDLOWEGO ? readOne<InvoiceTerms>(db, "from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}",
                                                                           d.ID_DOKUMENTU_HANDLOWEGO)
                                                   : std::nullopt;
    return invoice ? dealOf(db, d, *invoice, user) : dealWithoutInvoice(db, d, user);
}

Deal::Priced Deal::priced(const Amount& exact, decimal vat) const
{
    const auto rounded = [&](const Amount& price, int to) {
        const auto cut = [to](decimal value) { return toPlaces(toPlaces(value, 8), to); };
        const decimal entered = cut(isGross(mode) ? price.gross : price.net);
        return isGross(mode) ? Amount{cut(entered / (1 + vat / 100)), entered} : Amount{entered, cut(entered * (1 + vat / 100))};
    };
    if (currency.empty()) return {rounded(exact, 2), {}};
    const Amount own = rounded(exact, places());
    return {rounded(own * rate, 2), own};
}

decimal Quotations::vatOf(const std::string& code) const
{
    const auto [known, isNew] = vatRates.try_emplace(code);
    if (isNew) known->second = vatRate(db, code);
    return known->second;
}

std::optional<Terms> Quotations::terms(const Deal& deal, const Given& given) const
{
    if (deal.rate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    const PricedArticle* article = find(given.article);
    if (!article) return std::nullopt;
    const std::optional<Offer> offer = given.chosen ? given.chosen
                                                    : bestOffer({given.article, deal.contractor, deal.day, deal.sale, deal.lastPriceFirst,
                                                                 deal.document, deal.settlesPackaging, deal.besides()});
    if (!offer) return std::nullopt;
    const std::string& own = deal.sale ? article->saleVat : article->purchaseVat;
    Terms terms{.offer = *offer,
                .unit = given.unit,
                .vatCode = CLIP(given.vatCode).empty() ? own : CLIP(given.vatCode),
                .source = std::string(offer->source()),
                .exact = offer->price};
    if (given.labelled > 0) {
        terms.source = "m";
        terms.exact = Amount{given.labelled / (1 + vatOf(own) / 100), given.labelled} * (1 / given.unit.factor);
    }
    const std::string currency = given.labelled > 0 ? "" : CLIP(offer->currency);
    if (!same(currency, deal.currency)) {
        const decimal rate = rateOn(db, currency, deal.rateDay);
        if (rate == 0) throw Refusal("Brak kursu waluty " + currency + "!");
        terms.exact = terms.exact * (rate / deal.rate);
        if (deal.currency.empty())
            terms.note = "dla " + currency + " wg kursu " + format(rate, "@n14_`4") + " z dnia " + format(toValue(deal.rateDay), "@d17");
    }
    const decimal vat = vatOf(terms.vatCode);
    // Under another VAT code the net price stands: goods sold abroad cost what they do at home without VAT. A label is paid as it is.
    if (vat != vatOf(own) && (vat == 0 || given.labelled <= 0)) terms.exact.gross = terms.exact.net * (1 + vat / 100);
    const Deal::Priced priced = deal.priced(terms.exact * given.unit.factor, vat);
    terms.price = priced.base;
    terms.currencyPrice = priced.currency;
    if (deal.taxesMargin && deal.sale) {
        const auto cost = [&] { return given.delivery ? warehouse::priceOf(db, given.delivery).gross : article->baseCost; };
        terms.marginPrice = given.marginPrice > 0 ? given.marginPrice : money(cost() * given.unit.factor);
        terms.price.net = SaleVat{vat, terms.marginPrice}.netOf(terms.price.gross);
    }
    if (!article->discountable || (terms.source == "p" && !article->promotionDiscountable)) return terms;
    const bool special = terms.source == "i" || terms.source == "g" || terms.source == "p";
    const Joined discounts = joined(deal.joining, offer->discount, special && deal.specialPricesStand ? 0 : deal.discount);
    terms.discount = discounts.own;
    terms.documentDiscount = discounts.header;
    return terms;
}

std::vector<Terms> termsToChoose(const Quotations& quotations, const Deal& deal, Given given)
{
    std::vector<Terms> all;
    for (const Offer& offer : quotations.offers(
             {given.article, deal.contractor, deal.day, deal.sale, deal.lastPriceFirst, deal.document, deal.settlesPackaging})) {
        if (offer.price.net == 0) continue;
        given.chosen = offer.proposedBeside(deal.besides());
        try {
            if (const auto terms = quotations.terms(deal, given)) all.push_back(*terms);
        } catch (const Refusal&) {
            continue;  // its currency has no rate
        }
    }
    return all;
}

decimal enteredPrice(const Deal& deal, const Terms& terms)
{
    const Amount& price = deal.currency.empty() ? terms.price : terms.currencyPrice;
    return isGross(deal.mode) ? price.gross : price.net;
}

std::optional<Offer> offerAt(Server& db, const Deal& deal, const Given& given, decimal entered, text source)
{
    for (const Terms& terms : termsToChoose(Quotations(db, deal.contractor, sqlText("({})", given.article)), deal, given))
        if (same(terms.source, source) && toPlaces(enteredPrice(deal, terms) - entered, 4) == 0) return terms.offer;
    return std::nullopt;
}

std::string pricedAnew(Server& db, const std::string& table, const std::string& positions, const Deal& before, const Deal& now)
{
    const std::string rows = " from " + table + " p where p.ZNACZNIK_CENY <> 'm' and " + positions,
                      own = table == "POZYCJA_ZAMOWIENIA" ? "ID_POZYCJI_ZAMOWIENIA, NARZUT, 0" : "ID_POZ_DOK_MAG, RABAT, CZB_MARZA",
                      side = isGross(now.mode) ? "CENA_BRUTTO" : "CENA_NETTO";
    const auto listed = db.select<ref, decimal, decimal, ref, decimal, std::string, std::string, decimal>(
        "select " + own + ", ID_ARTYKULU, PRZELICZNIK, KOD_VAT, ZNACZNIK_CENY, iif(" + side + "_WAL <> 0, " + side + "_WAL, " + side + ")"
        + rows);
    if (listed.empty()) return "";
    const Quotations quotations(db, now.contractor, "(select p.ID_ARTYKULU" + rows + ")");
    std::string anew;
    for (const auto& [id, discount, marginPrice, article, factor, vatCode, source, price] : listed) {
        const Given given{.article = article, .unit = {.factor = factor}, .vatCode = vatCode, .marginPrice = marginPrice};
        const auto termsBy = [&](const Deal& deal) -> std::optional<Terms> {
            try {
                return quotations.terms(deal, given);
            } catch (const Refusal&) {
                return std::nullopt;  // its currency has no rate then
            }
        };
        const auto was = termsBy(before), is = termsBy(now);
        if (!was || !is || !same(source, was->source) || discount != was->discount) continue;
        const decimal proposed = enteredPrice(before, *was);
        if (toPlaces(proposed - price, 4) == 0 && (proposed != enteredPrice(now, *is) || was->discount != is->discount))
            anew += (anew.empty() ? "(" : ", ") + sqlText("{}", id);
    }
    return anew.empty() ? "" : anew + ")";
}

std::optional<warehouse::NewPosition> Quotations::atListPrice(const warehouse::Document& d, ref article, const Quantity& quantity,
                                                              ref delivery) const
{
    if (!last || last->document != d.id() || last->contractor != d.ID_KONTRAHENTA) last = std::make_shared<const Deal>(dealOf(db, d));
    const Portion portion = portionOf(db, article, d.side(), quantity, d.ID_FIRMY);
    const auto vatCode = d.ID_DOKUMENTU_HANDLOWEGO ? warehouse::demandedVat(warehouse::entryOf(db, d, article)) : std::string();
    const auto terms = this->terms(*last, {.article = article, .unit = portion.unit, .vatCode = vatCode, .delivery = delivery});
    if (!terms) return std::nullopt;
    return warehouse::NewPosition{.article = article,
                                  .quantity = portion.storageUnits,
                                  .unit = terms->unit.abbreviation,
                                  .factor = terms->unit.factor,
                                  .vatCode = terms->vatCode,
                                  .price = terms->price,
                                  .currencyPrice = terms->currencyPrice,
                                  .discount = terms->discount,
                                  .documentDiscount = terms->documentDiscount,
                                  .priceSource = terms->source,
                                  .priceNote = terms->note,
                                  .marginPrice = terms->marginPrice,
                                  .delivery = delivery,
                                  .proposed = terms->proposal()};
}

std::optional<warehouse::NewPosition> atListPrice(Server& db, const warehouse::Document& d, ref article, const Quantity& quantity)
{
    return Quotations(db, d.ID_KONTRAHENTA, sqlText("({})", article)).atListPrice(d, article, quantity);
}

namespace {
struct Stored : Group {
    COLUMN(ref,         id, "= p.ID_POZ_DOK_MAG");
    COLUMN(ref,         document, "= p.ID_DOK_MAGAZYNOWEGO");
    COLUMN(ref,         article, "= p.ID_ARTYKULU");
    COLUMN(decimal,     factor, "= p.PRZELICZNIK");
    COLUMN(std::string, vatCode, "= p.KOD_VAT");
    COLUMN(decimal,     documentDiscount, "= p.RABAT2");
    COLUMN(decimal,     marginPrice, "= p.CZB_MARZA");
};

// The positions are those of one document. Only an invoice knows the discount that its documents have.
void repriceOn(Server& db, const warehouse::Document& d, std::span<const Stored> positions, ref user, Batch& priced)
{
    if (d.ROZCHOD && d.WYCENA == "Z") return;
    Deal deal = dealOf(db, d, user);
    const Quotations quotations(db, d.ID_KONTRAHENTA,
                                sqlText("(select ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {})", d.id()));
    for (const Stored& p : positions) {
        if (!d.ID_DOKUMENTU_HANDLOWEGO) deal.discount = p.documentDiscount;
        const auto terms = quotations.terms(
            deal, {.article = p.article, .unit = {.factor = p.factor}, .vatCode = p.vatCode, .marginPrice = p.marginPrice});
        if (terms && terms->offer.price.net != 0)
            priced.add(p.id, terms->price.net, terms->price.gross, terms->currencyPrice.net, terms->currencyPrice.gross, terms->discount,
                       terms->documentDiscount, terms->source, terms->note);
    }
}
}

void takePresent(Server& db, const std::string& chosen, ref contractor, ref user)
{
    const auto all = readAll<Stored>(
        db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) is null and p.ILOSC > 0 and " + chosen
                + " order by p.ID_DOK_MAGAZYNOWEGO");
    Batch priced{"ID", "NET", "GROSS", "CURRENCY_NET", "CURRENCY_GROSS", "DISCOUNT", "DOCUMENT_DISCOUNT", "SOURCE", "NOTE"};
    for (std::span<const Stored> left(all); !left.empty();) {
        const auto next = std::ranges::find_if(left, [&](const Stored& p) { return p.document != left[0].document; });
        const auto count = std::size_t(next - left.begin());
        warehouse::Document d = warehouse::readDocument(db, left[0].document);
        if (contractor) d.ID_KONTRAHENTA = contractor;
        repriceOn(db, d, left.first(count), user, priced);
        left = left.subspan(count);
    }
    if (priced.empty()) return;
    db.run(
        "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO = b.NET, CENA_BRUTTO = b.GROSS, CENA_NETTO_WAL = b.CURRENCY_NET,"
        " CENA_BRUTTO_WAL = b.CURRENCY_GROSS, RABAT = b.DISCOUNT, RABAT2 = b.DOCUMENT_DISCOUNT, ZNACZNIK_CENY = b.SOURCE, OPIS_CENY = b.NOTE from "
        + priced.source() + " b where ID_POZ_DOK_MAG = b.ID");
}
}
