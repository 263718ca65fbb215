// The procedures that price an order.
#include "platform/procedures/orders/pricing.hpp"
#include "platform/procedures/common/arrivals.hpp"
#include "platform/procedures/common/batch.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/othervat.hpp"
#include "platform/procedures/warehouse/totals.hpp"
#include <algorithm>
#include <map>

namespace orders {
namespace {
const std::string variantColumn = "= " + usualVariant;
struct Article : Group {
    COLUMN(std::string, saleVat, "= VAT_SPRZEDAZY");
    COLUMN(std::string, purchaseVat, "= VAT_ZAKUPU");
    COLUMN(ref,         variant, variantColumn.c_str());
};

Article readArticle(Server& db, ref id)
{
    auto found = readOne<Article>(db, "from ARTYKUL a where ID_ARTYKULU = {}", id);
    if (!found) throw Refusal("Nie znaleziono artykułu!");
    return *found;
}

// Orders in a currency are free of VAT for customers in the Union and, when the company says so, for others abroad.
bool isFreeOfVat(Server& db, const Zamowienie& z)
{
    if (!isInCurrency(z)) return false;
    if (db.value<bool>("select KONTRAHENTUE from KONTRAHENT where ID_KONTRAHENTA = {}", z.ID_KONTRAHENTA)) return z.TYP == fromCustomer;
    return companySetting(db, z.ID_FIRMY, "ZamZeroVat") == "Tak"
           && anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and SYM_KRAJU not in ('', 'PL')", z.ID_KONTRAHENTA);
}

int currencyPlaces(const Zamowienie& z) { return PositionValue::placesFor(z.TYP == toSupplier); }

// False when the article has no price.
bool price(const prices::Quotations& quotations, const prices::Deal& deal, Position& p)
{
    const auto terms = quotations.terms(deal, {.article = p.article, .unit = {.factor = p.factor}, .vatCode = p.vatCode});
    if (!terms || terms->offer.price.net == 0) return false;
    p.price = terms->price;
    p.currencyPrice = terms->currencyPrice;
    p.discount = terms->discount;
    p.priceSource = terms->source;
    return true;
}
}

prices::Joining& discountWayOf(ref user)
{
    static std::map<ref, prices::Joining> chosen;
    return chosen[user];
}

prices::Deal dealOf(Server& db, const Zamowienie& z, ref user)
{
    if (!user) user = z.SEMAFOR;
    return {.contractor = z.ID_KONTRAHENTA,
            .day = z.DATA,
            .sale = z.TYP == fromCustomer,
            .lastPriceFirst = prices::lastPriceFirst(db, user, z.ID_KONTRAHENTA),
            .mode = z.OBLICZANIE_WG_CEN,
            .currency = isInCurrency(z) ? CLIP(z.SYM_WAL) : "",
            .rate = isInCurrency(z) ? +z.PRZELICZNIK_WAL : 1,
            .rateDay = isInCurrency(z) && z.DATA_KURS_WAL ? z.DATA_KURS_WAL : TODAY(),
            .discount = z.RABAT_NARZUT,
            .joining = discountWayOf(user),
            .specialPricesStand = same(companySetting(db, z.ID_FIRMY, "DeaktywCenIndPromo"), "Tak")};
}

static std::string vatCodeOf(Server& db, const Zamowienie& z, const Article& article)
{
    return isFreeOfVat(db, z) ? "0" : z.TYP == fromCustomer ? article.saleVat : article.purchaseVat;
}

std::string vatCodeFor(Server& db, const Zamowienie& z, ref article) { return vatCodeOf(db, z, readArticle(db, article)); }
ref variantFor(Server& db, ref article) { return readArticle(db, article).variant; }

void setVat(Server& db, const Zamowienie& z, Position& p)
{
    const decimal vat = vatRate(db, p.vatCode);
    for (Amount* price : {&p.price, &p.currencyPrice}) *price = bothSides(*price, z.OBLICZANIE_WG_CEN, vat);
}

void setPrice(Server& db, const Zamowienie& z, Position& p, Amount base)
{
    const prices::Deal deal = dealOf(db, z);
    const decimal vat = vatRate(db, p.vatCode);
    if (vat == 0) base.gross = base.net;
    const auto priced = deal.priced(base * (1 / deal.rate), vat);
    p.price = priced.base;
    p.currencyPrice = priced.currency;
}

Position proposed(Server& db, const Zamowienie& z, ref id, const Quantity& quantity)
{
    const Article article = readArticle(db, id);
    const TradeSide side = z.TYP == fromCustomer ? TradeSide::sale : TradeSide::purchase;
    const auto [unit, storageUnits] = prices::portionOf(db, id, side, quantity, z.ID_FIRMY);
    Position p{.article = id,
               .quantity = storageUnits,
               .toReserve = z.AUTO_REZERWACJA == automatic ? storageUnits : 0,
               .unit = unit.abbreviation,
               .factor = unit.factor,
               .vatCode = vatCodeOf(db, z, article),
               .variant = article.variant};
    price(prices::Quotations(db, z.ID_KONTRAHENTA, sqlText("({})", id)), dealOf(db, z), p);
    return p;
}

namespace {
struct Stored : Group {
    COLUMN(ref,         id, "= ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,         article, "= ID_ARTYKULU");
    COLUMN(decimal,     factor, "= PRZELICZNIK");
    COLUMN(std::string, vatCode, "= KOD_VAT");
};
}

void takePresent(Server& db, const prices::Deal& deal, const std::string& positions)
{
    const std::string rows = " from POZYCJA_ZAMOWIENIA where " + positions;
    const prices::Quotations quotations(db, deal.contractor, "(select ID_ARTYKULU" + rows + ")");
    Batch priced{"ID", "NET", "GROSS", "CURRENCY_NET", "CURRENCY_GROSS", "DISCOUNT", "SOURCE"};
    for (const Stored& stored : readAll<Stored>(db, rows))
        if (Position p{.article = stored.article, .factor = stored.factor, .vatCode = stored.vatCode}; price(quotations, deal, p))
            priced.add(stored.id, p.price.net, p.price.gross, p.currencyPrice.net, p.currencyPrice.gross, p.discount, p.priceSource);
    db.run("update POZYCJA_ZAMOWIENIA set CENA_NETTO = b.NET, CENA_BRUTTO = b.GROSS, CENA_NETTO_WAL = b.CURRENCY_NET,"
           " CENA_BRUTTO_WAL = b.CURRENCY_GROSS, NARZUT = b.DISCOUNT, ZNACZNIK_CENY = b.SOURCE from "
           + priced.source() + " b where ID_POZYCJI_ZAMOWIENIA = b.ID");
}

namespace {
struct OfOrder : Group {
    COLUMN(ref, order);
};

struct Adding : OfOrder {
    COLUMN(ref,     user);
    COLUMN(ref,     article);
    COLUMN(int32,   reserving);
    COLUMN(date,    day);
    COLUMN(decimal, quantity);  // storage units; 0 = one of the unit that the order takes by itself
};

Rows addArticle(Server& db, const Adding& a)
{
    Zamowienie z = openOrder(db, a.order, a.user);
    z.AUTO_REZERWACJA = a.reserving;
    z.DATA = a.day;
    const Quantity quantity = a.quantity == 0 ? Quantity::inUsualUnits(1) : Quantity::inStorageUnits(a.quantity);
    addPosition(db, z, proposed(db, z, a.article, quantity));
    return {};
}

struct Repricing : OfOrder {
    COLUMN(ref,   user);
    COLUMN(int32, context);
    COLUMN(ref,   contractor, "optional");
    COLUMN(bool,  typedStay, "optional");  // prices that a person has typed
};

Rows takePresentPrices(Server& db, const Repricing& a)
{
    Zamowienie z = ownOrder(db, a.order, a.user);
    if (a.contractor) z.ID_KONTRAHENTA = a.contractor;
    takePresent(db, dealOf(db, z, a.user),
                sqlText("ID_ZAMOWIENIA = {} and not ({} and ZNACZNIK_CENY = 'm')", a.order, a.typedStay) + changeablePositions(db, z));
    if (!isInForm(z)) storeTotals(db, a.order);
    return {};
}

Rows completePrices(Server& db, const OfOrder& a)
{
    if (a.order) recompute(db, a.order);  // the form asks also before it has a header
    return {};
}

struct Conversion : OfOrder {
    COLUMN(Text<3>, currency);
    COLUMN(bool,    inCurrency);
    COLUMN(date,    rateDay);
    COLUMN(decimal, rate);
    COLUMN(decimal, formerRate);
};

// A new rate keeps the base prices. With the former one the prices in the currency stand, and the base ones follow them.
Rows convert(Server& db, const Conversion& a)
{
    const Zamowienie z = openOrder(db, a.order);
    const bool inCurrency = a.inCurrency && !a.currency.blank();
    if (inCurrency && a.rate <= 0) throw Refusal("Proszę wprowadzić przelicznik waluty zamówienia!");
    const std::string base = isGross(z.OBLICZANIE_WG_CEN) ? "CENA_BRUTTO" : "CENA_NETTO", foreign = base + "_WAL";
    const std::string update = "update POZYCJA_ZAMOWIENIA set ", ofOrder = sqlText(" where ID_ZAMOWIENIA = {}", a.order);
    const bool sameRate = toPlaces(a.rate, 6) == toPlaces(a.formerRate, 6);
    if (!inCurrency || !sameRate) db.execute(update + foreign + " = 0" + ofOrder);
    if (inCurrency) {
        db.execute(update + base + " = round(" + foreign + " * {}, 2)" + ofOrder + " and " + foreign + " <> 0", a.rate);
        db.execute(update + foreign + " = round(" + base + " * 1.0 / {}, {})" + ofOrder + " and " + foreign + " = 0", a.rate,
                   currencyPlaces(z));
    }
    updateRow(db, "ZAMOWIENIE", a.order,
              {{"DOK_WAL", inCurrency},
               {"SYM_WAL", inCurrency ? CLIP(a.currency) : ""},
               {"PRZELICZNIK_WAL", inCurrency ? a.rate : 1},
               {"DATA_KURS_WAL", inCurrency ? a.rateDay : date()}});
    followVat(db, z, readOrder(db, a.order));
    recompute(db, a.order);
    return {};
}

struct Basis : OfOrder {
    COLUMN(ref,   user);
    COLUMN(int32, basis);  // 1 net, 2 gross
};

Rows changeBasis(Server& db, const Basis& a)
{
    ownOrder(db, a.order, a.user);
    updateRow(db, "ZAMOWIENIE", a.order, {{"OBLICZANIE_WG_CEN", a.basis == 1 ? "Netto" : "Brutto"}});
    recompute(db, a.order);
    return {};
}

const std::string presentVatCode =
    "(select case p.TYP when Zamowienie::fromCustomer then x.VAT_SPRZEDAZY else x.VAT_ZAKUPU end from ARTYKUL x where x.ID_ARTYKULU ="
    " p.ID_ARTYKULU)";

// Open positions `p` whose article has another VAT code now. An order in a currency may be free of VAT on purpose.
std::string outdatedVat(ref order)
{
    return sqlText(" where ID_ZAMOWIENIA = {} and ZAMOWIONO > ZREALIZOWANO and not (KOD_VAT = '0' and CENA_NETTO_WAL <> 0) and KOD_VAT <> ",
                   order)
           + presentVatCode;
}

// Refuses with a question.
Rows checkVat(Server& db, const OfOrder& a)
{
    if (anyRow(db, "from POZYCJA_ZAMOWIENIA p" + outdatedVat(a.order)))
        throw Refusal("Stawki VAT na zamówieniu różnią się od stawek w kartotece asortymentowej.|"
                      "Czy przeliczyć zamówienie według nowych stawek?");
    return {};
}

Rows takePresentVat(Server& db, const OfOrder& a)
{
    db.execute("update POZYCJA_ZAMOWIENIA as p set KOD_VAT = " + presentVatCode + outdatedVat(a.order));
    recompute(db, a.order);
    return {};
}

const Procedure registered[] = {
    {"WU_DodajAsortymentNaZam", addArticle},
    {"WU_UstawCenyAktualne", takePresentPrices},
    {"WU_PrzeliczPozZamAlgorytmem", completePrices},
    {"WU_PrzeliczWalutyPozycjiZamowienia", convert},
    {"WU_ZmienNettoBruttoZamowienia", changeBasis},
    {"WU_KontrolaStawekVATnaZamowieniu", checkVat},
    {"WU_PrzeliczZmianeVATnaZamowieniu", takePresentVat},
};
}

void followVat(Server& db, const Zamowienie& before, const Zamowienie& now)
{
    const bool free = isFreeOfVat(db, now);
    if (free == isFreeOfVat(db, before)) return;
    const std::string present = free ? "'0'" : presentVatCode, former = free ? presentVatCode : "'0'";
    for (const auto& [id, code] : db.select<ref, std::string>("select ID_POZYCJI_ZAMOWIENIA, " + present
                                                                  + " from POZYCJA_ZAMOWIENIA p where p.ID_ZAMOWIENIA = {} and p.KOD_VAT = "
                                                                  + former + " and p.KOD_VAT <> " + present,
                                                              now.ID_ZAMOWIENIA))
        prices::changeVat(db, "POZYCJA_ZAMOWIENIA", id, code, currencyPlaces(now));
}
}
