#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/prices/standing.hpp"
#include "platform/tables/a1_pozycja.hpp"
#include <algorithm>

namespace prices {
namespace {
// Over a document `d`: an internal receipt or its correction.
#define IS_INTERNAL                                                                                                                        \
    "exists (select 1 from DOKUMENT_MAGAZYNOWY o cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = o.ID_TYPU"                         \
    " where o.ID_DOK_MAGAZYNOWEGO = coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO) and t.SYGNATURA = 'PW')"
#define IS_PRICED "p.ILOSC > 0 and p.TRYBREJESTRACJI = Registration::ordinary and " A1_IS_PRICED("p")

// What a delivery says now, by its last correction; as CENA_DOSTAWY begins.
struct Delivery : Group {
    COLUMN(ref,        id, "= f.ID_POZ_DOK_MAG");
    COLUMN(ref,        article, "= f.ID_ARTYKULU");
    COLUMN(bool,       bought, "= not " IS_INTERNAL);
    COLUMN(date,       day, "= iif(p.AKT_CEN_PRZY_DOSTAWIE and " IS_PRICED ", p.DATA, 0)");
    COLUMN(Decimal<4>, net, "= round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4)");
    COLUMN(Decimal<4>, gross, "= round(p.CENA_BRUTTO_R * 1.0 / p.PRZELICZNIK, 4)");
    COLUMN(Decimal<8>, rate, "= iif(h.DOK_WAL and h.SYM_WAL = a.SYM_WAL,"
                             " iif(h.PRZELICZNIK_WAL_PZ > 0, h.PRZELICZNIK_WAL_PZ, h.PRZELICZNIK_WAL), 0)");
};
// The condition follows.
const std::string fromDeliveries =
    "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO f cross join A1_POZYCJA p on p.ID_POZ_DOK_MAG = coalesce(f.ID_OST_KOREKTY, f.ID_POZ_DOK_MAG)"
    " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO"
    " cross join ARTYKUL a on a.ID_ARTYKULU = f.ID_ARTYKULU"
    " left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO where f.RODZAJ_POZYCJI = 'P'"
    " and coalesce(f.ID_POZ_ORYGINALNEJ, f.ID_POZ_DOK_MAG) = f.ID_POZ_DOK_MAG and d.ROZCHOD = 0 and d.FLAGA_STANU <> EditState::added and ";

// The price in the article's own currency goes by the rate of the invoice when that is in it, else by the day's.
Purchase priceOf(Server& db, const Delivery& delivery, const Standing& before)
{
    Purchase price{{delivery.net, delivery.gross}, before.purchase.inCurrency};
    const Text<3>& currency = before.article.SYM_WAL;
    if (currency.blank()) return price;
    const decimal rate = delivery.rate > 0 ? decimal(delivery.rate) : rateBefore(db, currency, delivery.day);
    if (rate > 0) price.inCurrency = {toPlaces(delivery.net / rate, 4), toPlaces(delivery.gross / rate, 4)};
    return price;
}

constexpr decimal grosz = 0.01;

HX_PrzeliczCenyDlaArt moveOf(Server& db, const Standing& now, const Purchase& before)
{
    // Markups on gross prices compare prices that bear the same VAT.
    decimal formerGross = before.base.gross;
    if (now.purchase.base.net > 0) {
        const decimal times = before.base.net / now.purchase.base.net, alike = now.purchase.base.gross * times;
        if (std::fabs(alike - formerGross) > grosz * (1 + times)) formerGross = alike;
    }
    return {.article = now.article.ID_ARTYKULU,
            .category = now.article.ID_KATEGORII,
            .net = now.purchase.base.net,
            .formerNet = before.base.net,
            .gross = now.purchase.base.gross,
            .formerGross = formerGross,
            .currencyNet = now.purchase.inCurrency.net,
            .formerCurrencyNet = before.inCurrency.net,
            .currencyGross = now.purchase.inCurrency.gross,
            .formerCurrencyGross = before.inCurrency.gross,
            .mode = entersGross(db, now.article.ID_MAGAZYNU) ? "Brutto" : "Netto",
            .vatRate = vatRate(db, now.article.VAT_SPRZEDAZY),
            .onMargin = now.article.MARZOWY != 0};
}

// Today's sale prices follow from the purchase price of `before`, as far as their markups ask for. Whoever mends a purchase leaves those that
// are at a loss. Where nobody was asked, as for a correction, only those follow that deliveries have moved before and that nobody has typed
// since.
void keepMargins(Server& db, const CenaDostawy& delivery, Standing& now, const Purchase& before, bool asked, bool isNew)
{
    const HX_PrzeliczCenyDlaArt move = moveOf(db, now, before);
    const std::vector<MovedPrice> moved = movedBy(db, delivery);
    std::vector<CenaArtykulu> made;
    for (const CenaArtykulu& price : now.sales) {
        const auto own = std::ranges::find(moved, price.ID_CENY, &MovedPrice::ID_CENY);
        const bool stands = own != moved.end() && own->stands(price);
        if (!asked && !stands) continue;
        const CenaArtykulu follows = afterDelivery(db, move, price, isNew || !asked);
        // What somebody has typed stays his until a delivery moves it.
        if (!stands && follows.CENA_BRUTTO == price.CENA_BRUTTO && !isOfDelivery(db, price)) continue;
        remember(db, delivery, stands ? own->asFound(price) : price, follows);
        made.push_back(follows);
    }
    now.set(made);
}

// Sale prices stay, and the markups by which they were set stay known. Not a loss on a purchase that is mended: its price was mistyped.
void noteMargins(Server& db, Standing& now, const Purchase& before, bool isNew)
{
    const HX_PrzeliczCenyDlaArt move = moveOf(db, now, before);
    std::vector<CenaArtykulu> noted;
    for (const CenaArtykulu& price : now.sales)
        if (const CenaArtykulu left = leftByDelivery(db, move, price, isNew); left.KROTNOSC_ZAKUPU != price.KROTNOSC_ZAKUPU)
            noted.push_back(left);
    now.set(noted);
}

// Sale prices become again what the delivery has found, or, when its goods `comeBack`, what it has made of them. One that somebody has typed
// since stays.
void turn(Server& db, const CenaDostawy& delivery, Standing& now, bool comeBack)
{
    std::vector<CenaArtykulu> turned;
    for (MovedPrice moved : movedBy(db, delivery)) {
        if (comeBack) moved.swapSides();
        const auto price = std::ranges::find(now.sales, moved.ID_CENY, &CenaArtykulu::ID_CENY);
        if (price != now.sales.end() && moved.stands(*price)) turned.push_back(moved.asFound(*price));
    }
    now.set(turned);
}

// The purchase price becomes the delivery's own; sale prices keep their margin or stay, as the answer is or, where nobody was asked, was.
void take(Server& db, const Delivery& d, CenaDostawy& known, int answer, bool isNew)
{
    Standing now(db, known);
    const Purchase before = now.purchase;
    const bool asked = answer > warehouse::noPrices, typedSince = !isNew && before.base.net != known.CENA_NETTO;
    if (asked) known.PRZELICZA = answer;
    if (isNew || (asked && typedSince)) setFound(known, before);
    // What it has made of sale prices on another day has ended with that.
    if (isNew && asked) db.execute("delete from CENA_SPRZED_DOSTAWY where ID_POZ_DOK_MAG = {}", known.ID_POZ_DOK_MAG);
    std::tie(known.CENA_NETTO, known.CENA_BRUTTO, known.KURS) = std::tie(d.net, d.gross, d.rate);
    if (known.PRZELICZA == warehouse::noPrices || (typedSince && !asked)) return;
    now.set(priceOf(db, d, now), d.day);
    if (isNew && !asked) turn(db, known, now, true);
    else if (known.PRZELICZA == warehouse::allPrices) keepMargins(db, known, now, before, asked, isNew);
    else noteMargins(db, now, before, isNew);
}

// All prices become what the delivery has found, but for those that somebody has typed since.
void putBack(Server& db, const CenaDostawy& gone)
{
    Standing now(db, gone);
    if (gone.PRZELICZA != warehouse::noPrices && now.purchase.base.net == gone.CENA_NETTO) now.set(foundBy(gone), TODAY());
    turn(db, gone, now, false);
    now.takeOver(gone);
}

bool passesAnother(Server& db, const CenaDostawy& known, date day)
{
    return anyRow(db,
                  "from CENA_DOSTAWY where ID_ARTYKULU = {} and ZAKUPIONA = {} and DATA > 0 and ID_POZ_DOK_MAG <> {}"
                  " and ((DATA, ID_POZ_DOK_MAG) > ({}, {})) <> ((DATA, ID_POZ_DOK_MAG) > ({}, {}))",
                  known.ID_ARTYKULU, known.ZAKUPIONA, known.ID_POZ_DOK_MAG, known.DATA, known.ID_POZ_DOK_MAG, day, known.ID_POZ_DOK_MAG);
}

// A row that was deleted and entered again at its price is the same delivery, unless another has come between the two.
void recognize(Server& db, const Delivery& deleted, const std::vector<Delivery>& received)
{
    if (deleted.day) return;
    for (const Delivery& entered : received) {
        if (!entered.day || entered.article != deleted.article) continue;
        if (!anyRow(
                db,
                "from CENA_DOSTAWY n where ID_POZ_DOK_MAG = {} and DATA > 0 and CENA_NETTO = {} and not exists (select 1 from CENA_DOSTAWY o"
                " where o.ID_POZ_DOK_MAG = {} or (o.ID_ARTYKULU = n.ID_ARTYKULU and o.ZAKUPIONA = n.ZAKUPIONA and o.DATA = n.DATA"
                " and o.ID_POZ_DOK_MAG > n.ID_POZ_DOK_MAG and o.ID_POZ_DOK_MAG < {}))",
                deleted.id, entered.net, entered.id, entered.id))
            continue;
        for (const std::string table : {"CENA_DOSTAWY", "CENA_SPRZED_DOSTAWY"})
            db.execute("update " + table + " set ID_POZ_DOK_MAG = {} where ID_POZ_DOK_MAG = {}", entered.id, deleted.id);
        return;
    }
}

void follow(Server& db, const Delivery& d, ref document, int update)
{
    CenaDostawy known = readOne<CenaDostawy>(db, "from CENA_DOSTAWY where ID_POZ_DOK_MAG = {}", d.id).value_or(CenaDostawy());
    const bool saysTheSame = known.CENA_NETTO == d.net && known.CENA_BRUTTO == d.gross && known.KURS == d.rate;
    if (known.DATA == d.day && (saysTheSame || !d.day)) return;
    if (update == warehouse::unasked)
        update = known.ID_POZ_DOK_MAG ? +warehouse::noPrices : wantedUpdate(db, warehouse::readDocument(db, document));
    const bool leaves = known.DATA && (!d.day || passesAnother(db, known, d.day)), isNew = leaves || !known.DATA;
    if (leaves) putBack(db, known);
    std::tie(known.ID_POZ_DOK_MAG, known.ID_ARTYKULU, known.ZAKUPIONA, known.DATA) = std::tuple(d.id, d.article, d.bought, d.day);
    if (d.day && (isNew || !saysTheSame)) take(db, d, known, update, isNew);
    store(db, known);
}
}

int wantedUpdate(Server& db, const warehouse::Document& d)
{
    const std::string setting = companySetting(db, d.ID_FIRMY, d.RODZAJ_DOKUMENTU == "MP" ? "AktualizujCenyMM" : "PrzeliczajCeny");
    return setting.empty() || same(setting, "Nie") ? +warehouse::noPrices : +warehouse::purchasePrices;
}

void followReceipt(Server& db, ref document, int update)
{
    auto received = readAll<Delivery>(db,
                                      fromDeliveries
                                          + "f.ID_POZ_DOK_MAG in (select coalesce(ID_POZ_ORYGINALNEJ, ID_POZ_DOK_MAG) from"
                                            " POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and RODZAJ_POZYCJI = 'P')",
                                      document);
    // Where an article stands on several positions, the last to come is the first to go.
    std::ranges::sort(received, {}, [](const Delivery& d) { return d.day ? +d.id : -+d.id; });
    for (const Delivery& delivery : received) recognize(db, delivery, received);
    for (const Delivery& delivery : received) follow(db, delivery, document, update);
}

// Packaging that a transfer has brought bears the deposit that it came back for.
void followLastDelivery(Server& db, ref article)
{
    Standing now(db, article);
    for (const Delivery& latest :
         readAll<Delivery>(db,
                           fromDeliveries
                               + "f.ID_ARTYKULU = {} and " IS_PRICED " and not (d.RODZAJ_DOKUMENTU = 'MP' and f.RODZAJ_ARTYKULU = 'O')"
                                 " order by 3 desc, p.DATA desc, 1 desc limit 1",
                           article))
        now.set(priceOf(db, latest, now), latest.day ? latest.day : TODAY());
}

void noteDeliveries(Server& db)
{
    db.execute("insert into CENA_DOSTAWY (ID_POZ_DOK_MAG, ID_ARTYKULU, ZAKUPIONA, DATA, CENA_NETTO, CENA_BRUTTO, KURS, PRZELICZA) select "
               + selectListOf(layoutOf<Delivery>()) + sqlText(", {} ", +warehouse::purchasePrices) + fromDeliveries
               + "p.AKT_CEN_PRZY_DOSTAWIE and " IS_PRICED);
    db.execute("update CENA_DOSTAWY set (ZASTANA_NETTO, ZASTANA_BRUTTO, ZASTANA_NETTO_WAL, ZASTANA_BRUTTO_WAL) ="
               " (b.NET, b.GROSS, a.C_ZAKUPU_NETTO_WAL, a.C_ZAKUPU_BRUTTO_WAL) from (select ID_POZ_DOK_MAG as ID,"
               " lag(CENA_NETTO, 1, CENA_NETTO) over turn as NET, lag(CENA_BRUTTO, 1, CENA_BRUTTO) over turn as GROSS from CENA_DOSTAWY"
               " window turn as (partition by ID_ARTYKULU order by ZAKUPIONA, DATA, ID_POZ_DOK_MAG)) b, ARTYKUL a"
               " where ID_POZ_DOK_MAG = b.ID and a.ID_ARTYKULU = CENA_DOSTAWY.ID_ARTYKULU");
}
}
