#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/procedures/prices/rates.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/tables/artykul.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/kurs_waluty.hpp"
#include "platform/values/workingdays.hpp"
#include <algorithm>

namespace prices {
class Quotations::Quotation {
public:
    Quotation(Server& db, const Question& q, const PricedArticle& terms, std::vector<Cena>& all) : db(db), q(q), terms(terms)
    {
        if (!q.sale && !terms.onOwnList && !terms.onGroupList) return;  // a purchase knows the columns only through a list
        if (all.empty()) all = readColumns(db);
        for (auto& [id, price, exact, currency, name, remarks] : columnsOf(db, q.article, all)) {
            columns.push_back({id == terms.defaultColumn ? defaultColumn : column, id, price, 0, currency, name, remarks});
            if (id == terms.defaultColumn) usualPrice = exact;
        }
    }
    std::vector<Offer> all()
    {
        collect();
        if (terms.promotionDiscountable) discountPromotion();
        if (!terms.discountable)
            for (Offer& offer : found) offer.discount = 0;
        putBetterOwnPriceFirst();
        return std::move(found);
    }
private:
    void collect()
    {
        if (q.sale && !returned()) addPromotion();
        if ((q.lastPriceFirst || returned()) && q.contractor) addLastPrice();
        if (!terms.noIndividualPrices) {
            if (terms.onOwnList)
                addListed(contractorList, q.contractor, savedRows("CENNIK_KONTRAHENTA") + " where ID_KONTRAHENTA", "Cena indywidualna");
            if (terms.onGroupList) addListed(group, terms.group, savedRows("CENNIK_INDYWIDUALNY") + " where ID_GRUPY", "Cena grupy");
            if (q.sale) addCategoryException();
        }
        if (!q.sale) {
            found.push_back({purchase, 0, {terms.purchaseNet, terms.purchaseGross}, 0, terms.currency, "Cena zakupu"});
            return;
        }
        std::ranges::stable_partition(columns, [](const Offer& offer) { return offer.kind == defaultColumn; });
        found.insert(found.end(), columns.begin(), columns.end());
    }
    // What was lent is settled at the price at which it went over, whoever lent it.
    bool returned() const { return q.settlesPackaging && terms.packaging; }
    static bool isEmpty(const Amount& price) { return price.net == 0 && price.gross == 0; }
    // An article may have no price in the column yet; then the next source is asked.
    void addFromColumn(Kind kind, ref record, ref id, decimal discount, const std::string& name)
    {
        auto base = std::ranges::find_if(columns, [&](const Offer& offer) { return offer.record == id; });
        if (base != columns.end() && !isEmpty(base->price))
            found.push_back({kind, record, base->price, discount, base->currency, name, base->name});
    }
    void addPromotion()
    {
        if (!terms.promoted || q.day > terms.promotionTo) return;
        const Artykul article = *readOne<Artykul>(db, "from ARTYKUL where ID_ARTYKULU = {}", q.article);
        if (!inPromotion(article, q.day)) return;
        auto listed = std::ranges::find(columns, defaultColumn, &Offer::kind);
        const Offer usual = listed == columns.end() ? Offer{} : *listed;
        Amount price = promoted(article, readOne<Cena>(db, "from CENA where ID_CENY = {}", usual.record).value_or(Cena()), usualPrice);
        if (price.net <= 0) return;
        found.push_back(
            {promotion, 0, price, 0, article.PROMOCJA_PROCENT != 0 ? usual.currency : "", "Promocja", "do " + isoDate(terms.promotionTo)});
    }
    // By what the contractor or his group gets on the usual price.
    void discountPromotion()
    {
        const auto promoted = std::ranges::find(found, promotion, &Offer::kind), own = std::ranges::find_if(found, isOwn);
        if (promoted != found.end() && own != found.end()) promoted->discount = std::min(0.0, own->discount);
    }
    static bool isOwn(const Offer& offer)  // the contractor's or his group's
    {
        return offer.kind == contractorList || offer.kind == group || offer.kind == groupByCategory;
    }
    // It goes before a dearer promotion where it would be proposed without that: a last price stays where it is.
    void putBetterOwnPriceFirst()
    {
        if (found.empty() || found[0].kind != promotion) return;
        const auto next = std::ranges::find(found.begin() + 1, found.end(), false, &Offer::onlyListed);
        if (next != found.end() && isOwn(*next) && isDearer(found[0], *next)) std::rotate(found.begin(), next, next + 1);
    }
    // On both sides, as either may be rounded. Nobody knows it in a currency without a rate.
    bool isDearer(const Offer& offer, const Offer& than) const
    {
        const auto paid = [&](const Offer& o) { return o.price * (rateBefore(db, o.currency, q.day) * (1 + o.discount / 100)); };
        const Amount more = paid(offer), less = paid(than);
        return less.net > 0 && toPlaces(more.net - less.net, 4) > 0 && toPlaces(more.gross - less.gross, 4) > 0;
    }
    // In the currency that it was agreed in, unless nobody knows what that is worth. Under another VAT code its net price stands, as
    // everywhere; what was lent goes back for what was paid.
    void addLastPrice()
    {
        const std::string& ownVat = q.sale ? terms.saleVat : terms.purchaseVat;
        for (auto [net, gross, currency, discount, number, vatCode, source] :
             db.select<decimal, decimal, std::string, decimal, std::string, std::string, std::string>(
                 "select iif(i.DOK_WAL, p.CENA_NETTO_WAL, p.CENA_NETTO) * 1.0 / p.PRZELICZNIK,"
                 " iif(i.DOK_WAL, p.CENA_BRUTTO_WAL, p.CENA_BRUTTO) * 1.0 / p.PRZELICZNIK, iif(i.DOK_WAL, i.SYM_WAL, ''), p.RABAT, d.NUMER,"
                 " p.KOD_VAT, p.ZNACZNIK_CENY"
                 " from HISTORIA_MAGAZYNU h cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = h.ID_POZYCJI"
                 " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = h.ID_DOKUMENTU"
                 " left join DOKUMENT_HANDLOWY i on i.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO"
                 " and exists (select 1"
                     + ratesKnownOn("i.SYM_WAL", q.day - 1)
                     + ") where h.ID_ARTYKULU = {} and h.ID_KONTRAHENTA = {} and h.DATA <= {} and h.DATA = d.DATA and p.ILOSC > 0"
                       " and p.CENA_NETTO <> 0 and ({} or (h.RODZAJ = {} and d.RODZAJ_DOKUMENTU = {} and d.WYCENA = {}))"
                       " and d.ID_DOK_MAGAZYNOWEGO <> {} order by h.DATA desc, h.ID_POZYCJI desc limit 1",
                 q.article, q.contractor, q.day, returned(), q.sale ? "R" : "P", q.sale ? "WZ" : "PZ", q.sale ? "S" : "Z", q.document)) {
            const bool taxedAnew = !returned() && !same(vatCode, ownVat);
            const Amount price{net, taxedAnew ? net * (1 + vatRate(db, ownVat) / 100) : gross};
            const bool special = source == "p" || source == "i" || source == "g";  // which ends by itself
            found.push_back({.kind = lastPrice,
                             .record = q.contractor,
                             .price = price,
                             .discount = discount,
                             .currency = currency,
                             .name = "Ostatnia cena",
                             .description = number,
                             .onlyListed = special && q.sale && !returned()});
        }
    }
    void addListed(Kind kind, ref owner, const std::string& list, const std::string& name)
    {
        enum { byColumn = 1, fixed = 2 };
        for (auto [mode, id, net, gross, discount, currency, remarks] : db.select<int, ref, decimal, decimal, decimal, Text<3>, Text<50>>(
                 "select TRYB, ID_CENY, CENA_NETTO, CENA_BRUTTO, UPUST, rtrim(SYM_WAL), UWAGI from " + list
                     + " = {} and ID_ARTYKULU = {} and SPRZEDAZ_ZAKUP = {}",
                 owner, q.article, !q.sale)) {
            if (mode == fixed && !isEmpty({net, gross})) found.push_back({kind, owner, {net, gross}, discount, currency, name, remarks});
            if (mode == byColumn) addFromColumn(kind, owner, id ? id : terms.defaultColumn, discount, name);
        }
    }
    void addCategoryException()
    {
        if (!terms.group || !terms.category) return;
        for (auto [id, discount] : db.select<ref, decimal>("select ID_CENY, UPUST from CENA_GRUPY where ID_KATEGORII = {}"
                                                           " and ID_GRUPY = {}",
                                                           terms.category, terms.group))
            addFromColumn(groupByCategory, terms.group, id ? id : terms.defaultColumn, discount, "Cena grupy");
    }

    Server& db;
    const Question& q;
    const PricedArticle& terms;
    std::vector<Offer> columns, found;
    Amount usualPrice;  // of which a promotion is a part
};

text Offer::source() const
{
    switch (kind) {
    case promotion: return "p";
    case lastPrice: return "o";
    case contractorList: return "i";
    case group:
    case groupByCategory: return "g";
    default: return "k";
    }
}

Offer Offer::proposedBeside(decimal documentDiscount) const
{
    Offer proposed = *this;
    if (kind == lastPrice && (discount == documentDiscount || discount == -100)) proposed.discount = 0;
    return proposed;
}

Quotations::Quotations(Server& db, ref contractor, const std::string& articles)
    : db(db), articles(readAll<PricedArticle>(
                  db, sqlText("from ARTYKUL a left join KONTRAHENT k on k.ID_KONTRAHENTA = {}", std::int64_t(contractor))
                          + " where a.ID_ARTYKULU in " + articles + " order by a.ID_ARTYKULU"))
{}
Quotations::~Quotations() = default;

const PricedArticle* Quotations::find(ref article) const
{
    const auto found = std::ranges::lower_bound(articles, article, std::less(), &PricedArticle::article);
    return found != articles.end() && found->article == article ? &*found : nullptr;
}

std::vector<Offer> Quotations::offers(const Question& q) const
{
    const PricedArticle* own = find(q.article);
    return own ? Quotation(db, q, *own, columns).all() : std::vector<Offer>();
}

std::optional<Offer> Quotations::bestOffer(const Question& q) const
{
    std::vector<Offer> all = offers(q);
    std::erase_if(all, &Offer::onlyListed);
    return all.empty() || all[0].kind == column ? std::nullopt : std::optional(all[0].proposedBeside(q.documentDiscount));
}

std::vector<Offer> offers(Server& db, const Question& q) { return Quotations(db, q.contractor, sqlText("({})", q.article)).offers(q); }
std::optional<Offer> bestOffer(Server& db, const Question& q)
{
    return Quotations(db, q.contractor, sqlText("({})", q.article)).bestOffer(q);
}

std::string ratesKnownOn(const std::string& currency, date day)
{
    return " from KURS_WALUTY r where r.SYM_WALUTY = " + currency
           + sqlText(" and r.DATA <= {} and r.KURS > 0 and (r.ID_BANKU <> {} or r.DATA >= {})", day, KursWaluty::ofDocument,
                     lastWorkingDayBefore(day + 1));
}

// Of several tables of one day the same counts as in the windows.
decimal rateOn(Server& db, text currency, date day)
{
    if (CLIP(currency).empty()) return 1;
    return db.value<decimal>("select KURS" + ratesKnownOn(sqlText("{}", currency), day)
                             + " order by DATA desc, ID_BANKU = 0 desc, ID_BANKU desc limit 1");
}
decimal rateBefore(Server& db, text currency, date day) { return rateOn(db, currency, day - 1); }

DayRate workingDayRateBefore(Server& db, text currency, date day)
{
    const date rateDay = lastWorkingDayBefore(day);
    return {rateDay, rateOn(db, currency, rateDay)};
}

void keepTypedRate(Server& db, text currency, date day, decimal rate)
{
    if (!day || rate <= 0 || Decimal<6>(rate) == Decimal<6>(rateOn(db, currency, day))) return;
    db.execute("insert into KURS_WALUTY (SYM_WALUTY, DATA, ID_BANKU, KURS) select {}, {}, {}, {}"
               " where not exists (select 1 from KURS_WALUTY where SYM_WALUTY = {} and DATA = {})",
               currency, day, KursWaluty::ofDocument, Decimal<8>(rate), currency, day);
}

void forgetTypedRate(Server& db, text currency, date day, decimal rate)
{
    db.execute("delete from KURS_WALUTY where SYM_WALUTY = {} and DATA = {} and ID_BANKU = {} and round(KURS, 6) = {}", currency, day,
               KursWaluty::ofDocument, Decimal<6>(rate));
}

std::optional<Unit> findUnit(Server& db, ref article, ref unit, text abbreviation, ref company)
{
    static const std::string units = savedRows("JEDNOSTKA");
    const auto where = [&](const std::string& condition) -> std::optional<Unit> {
        for (auto [id, shown, factor, divisible] : db.select<ref, std::string, decimal, bool>(
                 "select ID_JEDNOSTKI, SKROT, PRZELICZNIK, PODZIELNA from " + units + " where " + condition))
            return Unit{id, CLIP(shown), factor > 0 ? factor : 1, divisible};
        return std::nullopt;
    };
    const auto named = [&](text name) {
        return where(sqlText("SKROT = {} and (ID_ARTYKULU = {} or (ID_ARTYKULU is null and {} in (0, ID_FIRMY)))"
                             " order by ID_ARTYKULU is null",
                             name, article, std::int64_t(company)));
    };
    const std::string name = CLIP(abbreviation);
    if (unit) return where(sqlText("ID_JEDNOSTKI = {}", unit));
    if (name.empty()) return where(sqlText("ID_JEDNOSTKI = (select ID_JEDNOSTKI from ARTYKUL where ID_ARTYKULU = {})", article));
    if (auto found = named(name)) return found;
    return named(name.ends_with('.') ? name.substr(0, name.size() - 1) : name + ".");  // "szt." and "szt" are the same
}

Unit presentUnit(Server& db, ref article, ref unit, text abbreviation, ref company)
{
    const auto named = findUnit(db, article, unit, abbreviation, company);
    return named ? *named : findUnit(db, article).value_or(Unit{});
}
}
