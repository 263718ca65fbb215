#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/columns.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/tables/cena.hpp"
#include "platform/tables/cena_artykulu.hpp"
#include <algorithm>

namespace prices {
namespace {

std::vector<CenaArtykulu> storedPrices(Server& db, ref article)
{
    return readAll<CenaArtykulu>(db, "from CENA_ARTYKULU where ID_ARTYKULU = {}", article);
}

void store(Server& db, const CenaArtykulu& row, const Amount& price, Decimal<8> times)
{
    if (price.net == row.CENA_NETTO && price.gross == row.CENA_BRUTTO && times == row.KROTNOSC_ZAKUPU) return;
    const std::string ofRow = sqlText(" where ID_CENY = {} and ID_ARTYKULU = {}", row.ID_CENY, row.ID_ARTYKULU);
    db.execute("update CENA_ARTYKULU set CENA_NETTO = {}, CENA_BRUTTO = {}" + ofRow, price.net, price.gross);
    db.execute("update CENA_ARTYKULU set KROTNOSC_ZAKUPU = {}" + ofRow, times);
}

void store(Server& db, const CenaArtykulu& row, const Amount& price) { store(db, row, price, row.KROTNOSC_ZAKUPU); }

SaleVat vatOfRow(const SaleVat& vat, const CenaArtykulu& row) { return row.SYM_WAL.blank() ? vat : vat.inCurrency(row.PRZELICZNIK_WAL); }

Amount fromSide(const SaleVat& vat, decimal price, bool gross)
{
    return gross ? Amount{vat.netOf(price), price} : Amount{price, vat.grossOf(price)};
}

// Prices that are tied to the purchase currency go over to a new one, and come loose when there is none any more.
void followCurrency(Server& db, const HX_PrzeliczCenyDlaArt& a)
{
    constexpr text tied = " where ID_ARTYKULU = {} and OBL_WG_CEN_ZAK = 1 and SYM_WAL <> ''";
    if (a.currency.blank() && a.currencyNet == 0 && a.formerCurrencyNet != 0)
        db.execute("update CENA_ARTYKULU set OBL_WG_CEN_ZAK = 0" + std::string(tied), a.article);
    if (a.currency.blank() || a.formerCurrency.blank() || a.currency == a.formerCurrency) return;
    db.execute("update CENA_ARTYKULU set SYM_WAL = {}, PRZELICZNIK_WAL = coalesce(nullif({}, 0), PRZELICZNIK_WAL)" + std::string(tied),
               a.currency, rateOn(db, a.currency, a.day), a.article);
}

decimal markupOf(Server& db, ref category, ref column)
{
    return db.value<decimal>("select NARZUT from CENA_KATEGORII where ID_KATEGORII = {} and ID_CENY = {}", category, column);
}

// The price on the side that markups are counted on, and how many times the purchase price it is: as it was set, and today.
struct Followed {
    decimal price, times, today;
};

// Today's markup. The one that somebody has set is more exact where the price agrees with it: reckoned back from rounded prices it would
// drift.
decimal timesPurchase(const CenaArtykulu& row, decimal markup, decimal sale, decimal purchase)
{
    for (decimal times : {decimal(row.KROTNOSC_ZAKUPU), markup > 0 ? 1 + markup / 100 : 0})
        if (times > 0 && money(purchase * times) == sale) return times;
    return sale / purchase;
}

// A sale price and the purchase prices that it is compared with, on the side that markups are counted on and in its own currency.
struct Compared {
    decimal sale, purchase, former;
};
Compared compare(const HX_PrzeliczCenyDlaArt& a, const CenaArtykulu& row, bool gross)
{
    const decimal sale = gross ? row.CENA_BRUTTO : row.CENA_NETTO;
    if (row.SYM_WAL.blank()) return {sale, gross ? a.gross : a.net, gross ? a.formerGross : a.formerNet};
    if (!row.OBL_WG_CEN_ZAK) return {sale, 0, 0};
    return {sale, gross ? a.currencyGross : a.currencyNet, gross ? a.formerCurrencyGross : a.formerCurrencyNet};
}

// Nothing when the purchase price does not move it: so a price that was set before there was a purchase price stays. Others move only as far
// as both their markups ask for. After a purchase whose price they have not followed, today's alone would raise them without end.
std::optional<Followed> followed(Server& db, const HX_PrzeliczCenyDlaArt& a, const CenaArtykulu& row, bool gross)
{
    const auto [sale, purchase, former] = compare(a, row, gross);
    if (purchase <= 0) return std::nullopt;
    if (sale != 0 && (a.keepSalePrices || purchase == former || former <= 0)) return std::nullopt;
    const decimal markup = markupOf(db, a.category, row.ID_CENY);
    if (sale == 0) return Followed{money(purchase * (1 + markup / 100)), 1 + markup / 100, 1 + markup / 100};
    const decimal today = timesPurchase(row, markup, sale, former), set = row.KROTNOSC_ZAKUPU > 0 ? decimal(row.KROTNOSC_ZAKUPU) : today;
    const auto [least, most] = std::minmax({money(purchase * set), money(purchase * today)});
    return Followed{std::clamp(sale, least, most), set, today};
}

// One that stays keeps both its sides.
Amount sidesOf(const Followed& by, const CenaArtykulu& row, const SaleVat& vat, bool gross)
{
    const Amount present{row.CENA_NETTO, row.CENA_BRUTTO};
    return by.price == (gross ? present.gross : present.net) && vat.agrees(present) ? present : fromSide(vat, by.price, gross);
}

Rows followPurchase(Server& db, const HX_PrzeliczCenyDlaArt& a)
{
    followCurrency(db, a);
    bool markupOnGross = isGross(a.mode) || a.onMargin;
    for (const CenaArtykulu& row : storedPrices(db, a.article)) {
        if (a.column && a.column != row.ID_CENY) continue;
        SaleVat vat = vatOfRow({a.vatRate, a.onMargin ? a.gross : 0}, row);
        if (auto by = followed(db, a, row, markupOnGross)) store(db, row, sidesOf(*by, row, vat, markupOnGross), by->times);
        else if (!vat.agrees({row.CENA_NETTO, row.CENA_BRUTTO}))
            store(db, row, fromSide(vat, isGross(a.mode) ? row.CENA_BRUTTO : row.CENA_NETTO, isGross(a.mode)));
    }
    storeDependentPrices(db, a.article, a.vatRate);
    return {};
}

struct NewVat : Group {
    COLUMN(ref,     article);
    COLUMN(decimal, rate);
    COLUMN(decimal, untaxed);
    COLUMN(ref,     grossOf, "optional");  // the price column that alone follows, and whose gross price stands
};

// The net prices stay.
Rows followVat(Server& db, const NewVat& a)
{
    for (const CenaArtykulu& row : storedPrices(db, a.article)) {
        if (a.grossOf && a.grossOf != row.ID_CENY) continue;
        const SaleVat vat = vatOfRow({a.rate, a.untaxed}, row);
        if (!vat.agrees({row.CENA_NETTO, row.CENA_BRUTTO}))
            store(db, row, fromSide(vat, a.grossOf ? row.CENA_BRUTTO : row.CENA_NETTO, bool(a.grossOf)));
    }
    storeDependentPrices(db, a.article, a.rate);
    return {};
}

Rows followColumns(Server& db, const NewVat& a)
{
    storeDependentPrices(db, a.article, a.rate);
    return {};
}

Rows convertPurchase(Server& db, const HX_PrzeliczCenyZakupuArtykulow& a)
{
    decimal rate = rateOn(db, a.currency, a.day);
    if (rate <= 0) throw Refusal("Brak kursu waluty " + CLIP(a.currency) + "!");
    Amount price = fromSide({vatRate(db, a.vatCode)}, money(a.price * rate), isGross(a.mode));
    return Rows::of(price.net, price.gross);
}

const Procedure registered[] = {
    {followPurchase},
    {convertPurchase},
    {"HX_PrzeliczCenyBrutto", followVat},
    {"HX_PrzeliczCenyZalezne", followColumns},
};

}

std::string followingSide(const std::string& entered, bool isGross, const std::string& rate, const std::string& untaxed, int places)
{
    const std::string share = isGross ? "-" + rate + " / (100.0 + " + rate + ")" : rate + " / 100.0";
    return "round(" + entered + " + max(" + entered + " - " + untaxed + ", 0) * " + share + sqlText(", {})", places);
}

std::string otherSideOfPrice(text mode)
{
    const std::string entered = isGross(mode) ? "CENA_BRUTTO" : "CENA_NETTO", other = isGross(mode) ? "CENA_NETTO" : "CENA_BRUTTO";
    const std::string untaxed = "a.MARZOWY * a.CENA_ZAKUPU_BRUTTO / case when CENA_ARTYKULU.SYM_WAL <> '' and PRZELICZNIK_WAL > 0"
                                " then PRZELICZNIK_WAL * 1.0 else 1.0 end";
    return other + " = (select " + followingSide(entered, isGross(mode), "coalesce(v.STAWKA, 0)", untaxed)
           + " from ARTYKUL a left join STAWKA_VAT v on v.KOD_VAT = a.VAT_SPRZEDAZY where a.ID_ARTYKULU = CENA_ARTYKULU.ID_ARTYKULU)";
}

bool entersGross(Server& db, ref warehouse)
{
    const auto company = db.value<ref>("select ID_FIRMY from MAGAZYN where ID_MAGAZYNU = {}", warehouse);
    return isGross(companySetting(db, company, "AlgOblCenSprz"));
}

std::string sidesByMarkup(const std::string& percent, bool companyEntersGross)
{
    const std::string onGross = companyEntersGross ? "1" : "a.MARZOWY", factor = " * (1 + " + percent + " / 100.0), 2)";
    return "iif(" + onGross + ", 0, round(a.CENA_ZAKUPU_NETTO" + factor + "), iif(" + onGross + ", round(a.CENA_ZAKUPU_BRUTTO" + factor
           + ", 0)";
}

void completeSides(Server& db, const std::string& rows)
{
    db.run("update CENA_ARTYKULU set " + otherSideOfPrice("Netto") + " where CENA_NETTO <> 0 and CENA_BRUTTO = 0 and " + rows);
    db.run("update CENA_ARTYKULU set " + otherSideOfPrice("Brutto") + " where CENA_BRUTTO <> 0 and CENA_NETTO = 0 and " + rows);
}

void agreeWithVat(Server& db, ref article)
{
    for (auto [rate, untaxed] : db.select<decimal, decimal>("select v.STAWKA, a.MARZOWY * a.CENA_ZAKUPU_BRUTTO from ARTYKUL a"
                                                            " join STAWKA_VAT v on v.KOD_VAT = a.VAT_SPRZEDAZY where a.ID_ARTYKULU = {}",
                                                            article))
        changeSavedPrices(db, article, [&] { db.call("HX_PrzeliczCenyBrutto", article, rate, untaxed); });
}

CenaArtykulu afterDelivery(Server& db, const HX_PrzeliczCenyDlaArt& a, const CenaArtykulu& row, bool alsoAtLoss)
{
    const bool markupOnGross = isGross(a.mode) || a.onMargin, priced = row.CENA_NETTO != 0 || row.CENA_BRUTTO != 0;
    // Without a markup nobody has said what a sale would cost.
    if (!priced && markupOf(db, a.category, row.ID_CENY) <= 0) return row;
    const auto by = followed(db, a, row, markupOnGross);
    if (!by || (by->today < 1 && !alsoAtLoss)) return row;
    const Amount price = sidesOf(*by, row, vatOfRow({a.vatRate, a.onMargin ? a.gross : 0}, row), markupOnGross);
    CenaArtykulu moved = row;
    moved.CENA_NETTO = price.net;
    moved.CENA_BRUTTO = price.gross;
    moved.KROTNOSC_ZAKUPU = by->times;
    return moved;
}

CenaArtykulu leftByDelivery(Server& db, const HX_PrzeliczCenyDlaArt& a, CenaArtykulu row, bool alsoAtLoss)
{
    const Compared prices = compare(a, row, isGross(a.mode) || a.onMargin);
    if (row.KROTNOSC_ZAKUPU == 0 && prices.former > 0 && (alsoAtLoss || prices.sale >= prices.former))
        row.KROTNOSC_ZAKUPU = timesPurchase(row, markupOf(db, a.category, row.ID_CENY), prices.sale, prices.former);
    return row;
}

void storeDependentPrices(Server& db, ref article, decimal vatRate)
{
    const std::vector<CenaArtykulu> stored = storedPrices(db, article);
    for (const Cena& column : readAll<Cena>(db, "from CENA where ID_CENY_ZAL > 0")) {
        auto own = std::ranges::find(stored, column.ID_CENY, &CenaArtykulu::ID_CENY);
        auto base = std::ranges::find(stored, column.ID_CENY_ZAL, &CenaArtykulu::ID_CENY);
        if (own != stored.end()) store(db, *own, inColumn(column, *own, base == stored.end() ? CenaArtykulu() : *base, vatRate));
    }
}

}
