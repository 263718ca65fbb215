#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/tables/cena_z_dostawy.hpp"
#include <array>

namespace prices {
namespace {
#define RATE_OF_INVOICE "iif(h.DOK_WAL, iif(h.PRZELICZNIK_WAL_PZ > 0, h.PRZELICZNIK_WAL_PZ, h.PRZELICZNIK_WAL), 0)"
// Over a document `d`: an internal receipt or its correction.
#define IS_INTERNAL                                                                                                                        \
    "exists (select 1 from DOKUMENT_MAGAZYNOWY o cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = o.ID_TYPU"                         \
    " where o.ID_DOK_MAGAZYNOWEGO = coalesce(d.ID_DOK_ORYGINALNEGO, d.ID_DOK_MAGAZYNOWEGO) and t.SYGNATURA = 'PW')"
struct Delivery : Group {
    COLUMN(ref,         article, "= a.ID_ARTYKULU");
    COLUMN(ref,         id, "= coalesce(p.ID_POZ_ORYGINALNEJ, p.ID_POZ_DOK_MAG)");
    COLUMN(ref,         document, "= p.ID_DOK_MAGAZYNOWEGO");
    COLUMN(bool,        bought, "= (select not " IS_INTERNAL " from DOKUMENT_MAGAZYNOWY d where d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO)");
    COLUMN(date,        day, "= p.DATA");
    COLUMN(decimal,     net, "= round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4)");
    COLUMN(decimal,     gross, "= round(p.CENA_BRUTTO_R * 1.0 / p.PRZELICZNIK, 4)");
    COLUMN(std::string, currency, "= iif(h.DOK_WAL, h.SYM_WAL, '')");  // of the invoice
    COLUMN(decimal,     rate, "= " RATE_OF_INVOICE);
};

// Over a delivery in its own currency: goods given for nothing or for a grosz say nothing about prices.
const std::string isPriced = "iif(l.CENA_NETTO_WAL <> 0, l.CENA_NETTO_WAL_R, l.CENA_NETTO_R) > 0.01";

// To stand for the id of the latest of the deliveries `l`, on documents `d`, of the article `a`.
std::string latestOf(const std::string& which)
{
    return "(select l.ID_POZ_DOK_MAG from A1_POZYCJA l"
           " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = l.ID_DOK_MAGAZYNOWEGO where l.ID_ARTYKULU = a.ID_ARTYKULU"
           " and l.RODZAJ_POZYCJI = 'P' and l.ILOSC > 0 and l.TRYBREJESTRACJI = Registration::ordinary and l.FLAGA_STANU <> EditState::added"
           " and "
           + isPriced
           + " and coalesce(l.ID_OST_KOREKTY, l.ID_POZ_DOK_MAG) = l.ID_POZ_DOK_MAG and d.ROZCHOD = 0 and d.FLAGA_STANU <> EditState::added and "
           + which + " order by l.DATA desc, coalesce(l.ID_POZ_ORYGINALNEJ, l.ID_POZ_DOK_MAG) desc limit 1)";
}

// "from" the latest delivery `p` of each article `a`. What was paid to a supplier comes before what the firm itself says that goods are
// worth. A condition may tell which articles were never bought, so that nobody looks through all that was ever produced.
std::string fromLatest(const std::string& articles, const std::string& which, const std::string& neverBought = "false")
{
    return "from " + articles + " a left join A1_POZYCJA p on p.ID_POZ_DOK_MAG = coalesce(iif(" + neverBought + ", null, "
           + latestOf(which + " and not " IS_INTERNAL) + "), " + latestOf(which)
           + ") left join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO ";
}
const std::string followed = "l.AKT_CEN_PRZY_DOSTAWIE";

struct Purchase {
    Amount base, inCurrency;
    std::array<decimal, 4> sides() const { return {base.net, base.gross, inCurrency.net, inCurrency.gross}; }
};

struct Priced : Group {
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_KATEGORII);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(Text<3>,    VAT_SPRZEDAZY);
    COLUMN(byte,       MARZOWY);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<4>, CENA_ZAKUPU_NETTO);
    COLUMN(Decimal<4>, CENA_ZAKUPU_BRUTTO);
    COLUMN(Decimal<4>, C_ZAKUPU_NETTO_WAL);
    COLUMN(Decimal<4>, C_ZAKUPU_BRUTTO_WAL);

    Purchase purchase() const { return {{CENA_ZAKUPU_NETTO, CENA_ZAKUPU_BRUTTO}, {C_ZAKUPU_NETTO_WAL, C_ZAKUPU_BRUTTO_WAL}}; }
};

Priced readPriced(Server& db, ref article) { return readOne<Priced>(db, "from ARTYKUL where ID_ARTYKULU = {}", article).value(); }

// The price in the article's own currency goes by the rate of the invoice when that is in it, else by the day's.
Purchase priceOf(Server& db, const Delivery& delivery, const Priced& article)
{
    Purchase price{{delivery.net, delivery.gross}, article.purchase().inCurrency};
    if (article.SYM_WAL.blank()) return price;
    const decimal rate = article.SYM_WAL == delivery.currency ? delivery.rate : rateBefore(db, article.SYM_WAL, delivery.day);
    if (rate > 0) price.inCurrency = {toPlaces(delivery.net / rate, 4), toPlaces(delivery.gross / rate, 4)};
    return price;
}

constexpr decimal grosz = 0.01;
enum class SalePrices { stay, follow, goBack };

// `before` is where the sale prices follow from.
void setPurchase(Server& db, const Priced& article, const Purchase& now, date day, SalePrices sale, const Purchase& before)
{
    if (now.sides() != article.purchase().sides())
        updateRow(db, "ARTYKUL", article.ID_ARTYKULU,
                  {{"CENA_ZAKUPU_NETTO", now.base.net},
                   {"CENA_ZAKUPU_BRUTTO", now.base.gross},
                   {"C_ZAKUPU_NETTO_WAL", now.inCurrency.net},
                   {"C_ZAKUPU_BRUTTO_WAL", now.inCurrency.gross},
                   {"DATA_ZM_CZ", day}});
    if (sale == SalePrices::stay || now.sides() == before.sides()) return;
    // Markups on gross prices compare prices that bear the same VAT.
    decimal formerGross = before.base.gross;
    if (now.base.net > 0) {
        const decimal times = before.base.net / now.base.net, alike = now.base.gross * times;
        if (std::fabs(alike - formerGross) > grosz * (1 + times)) formerGross = alike;
    }
    const HX_PrzeliczCenyDlaArt change{.article = article.ID_ARTYKULU,
                                       .category = article.ID_KATEGORII,
                                       .net = now.base.net,
                                       .formerNet = before.base.net,
                                       .gross = now.base.gross,
                                       .formerGross = formerGross,
                                       .currencyNet = now.inCurrency.net,
                                       .formerCurrencyNet = before.inCurrency.net,
                                       .currencyGross = now.inCurrency.gross,
                                       .formerCurrencyGross = before.inCurrency.gross,
                                       .mode = entersGross(db, article.ID_MAGAZYNU) ? "Brutto" : "Netto",
                                       .vatRate = vatRate(db, article.VAT_SPRZEDAZY),
                                       .onMargin = article.MARZOWY != 0};
    changeSavedPrices(db, article.ID_ARTYKULU,
                      [&] { followDelivery(db, change, sale == SalePrices::follow ? Moved::all : Moved::byDeliveries); });
}

// An open edit of another document may still change or lose the delivery that the article follows. Its end decides then, unless the latest
// one is later still.
bool awaitsEdit(Server& db, const CenaZDostawy& known, const Delivery& latest, ref document)
{
    return anyRow(
        db,
        "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO f cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO l"
        " on l.ID_POZ_DOK_MAG = coalesce(f.ID_OST_KOREKTY, f.ID_POZ_DOK_MAG)"
        " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = l.ID_DOK_MAGAZYNOWEGO"
        " where f.ID_POZ_DOK_MAG = {} and d.FLAGA_STANU in (EditState::added, EditState::changed) and d.ID_DOK_MAGAZYNOWEGO <> {} and"
        " (not " IS_INTERNAL ", f.DATA, f.ID_POZ_DOK_MAG) >= ({}, {}, {})",
        known.ID_POZ_DOK_MAG, document, latest.bought, latest.day, latest.id);
}

void note(Server& db, const CenaZDostawy& n)
{
    db.execute(
        "insert or replace into CENA_Z_DOSTAWY (ID_ARTYKULU, ID_POZ_DOK_MAG, CENA_NETTO, CENA_BRUTTO, KURS, PRZEJETA, ID_POZ_WLASNEJ,"
        " DATA_WLASNEJ, WLASNA_NETTO, WLASNA_BRUTTO, WLASNA_NETTO_WAL, WLASNA_BRUTTO_WAL, SPRZEDAZ_NETTO, SPRZEDAZ_BRUTTO,"
        " SPRZEDAZ_NETTO_WAL, SPRZEDAZ_BRUTTO_WAL) values ({}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {}, {})",
        n.ID_ARTYKULU, n.ID_POZ_DOK_MAG, n.CENA_NETTO, n.CENA_BRUTTO, n.KURS, n.PRZEJETA, n.ID_POZ_WLASNEJ, n.DATA_WLASNEJ, n.WLASNA_NETTO,
        n.WLASNA_BRUTTO, n.WLASNA_NETTO_WAL, n.WLASNA_BRUTTO_WAL, n.SPRZEDAZ_NETTO, n.SPRZEDAZ_BRUTTO, n.SPRZEDAZ_NETTO_WAL,
        n.SPRZEDAZ_BRUTTO_WAL);
}

Purchase ownOf(const CenaZDostawy& n) { return {{n.WLASNA_NETTO, n.WLASNA_BRUTTO}, {n.WLASNA_NETTO_WAL, n.WLASNA_BRUTTO_WAL}}; }
Purchase salesFollowed(const CenaZDostawy& n)
{
    return {{n.SPRZEDAZ_NETTO, n.SPRZEDAZ_BRUTTO}, {n.SPRZEDAZ_NETTO_WAL, n.SPRZEDAZ_BRUTTO_WAL}};
}
void leaveSalesAt(CenaZDostawy& n, const Purchase& price)
{
    std::tie(n.SPRZEDAZ_NETTO, n.SPRZEDAZ_BRUTTO) = std::pair(price.base.net, price.base.gross);
    std::tie(n.SPRZEDAZ_NETTO_WAL, n.SPRZEDAZ_BRUTTO_WAL) = std::pair(price.inCurrency.net, price.inCurrency.gross);
}

// It came before the article had a price of its own.
bool isBeforeOwn(const Delivery& latest, const CenaZDostawy& known)
{
    return !latest.id || latest.id == known.ID_POZ_WLASNEJ
           || std::pair(latest.day, latest.id) < std::pair(date(known.DATA_WLASNEJ), ref(known.ID_POZ_WLASNEJ));
}

// Does the purchase price that the sale prices last followed still stand: that of before all deliveries, or of one that is there?
bool isStillPaid(Server& db, const CenaZDostawy& known)
{
    return known.SPRZEDAZ_NETTO == known.WLASNA_NETTO
           || anyRow(db,
                     "from A1_POZYCJA p where p.ID_ARTYKULU = {} and p.RODZAJ_POZYCJI = 'P' and p.ILOSC > 0 and p.FLAGA_STANU <> {}"
                     " and p.AKT_CEN_PRZY_DOSTAWIE and coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG) = p.ID_POZ_DOK_MAG"
                     " and round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4) = {}",
                     known.ID_ARTYKULU, EditState::added, known.SPRZEDAZ_NETTO);
}

void follow(Server& db, const Delivery& latest, ref document, int update)
{
    CenaZDostawy known = readOne<CenaZDostawy>(db, "from CENA_Z_DOSTAWY where ID_ARTYKULU = {}", latest.article).value_or(CenaZDostawy());
    if (awaitsEdit(db, known, latest, document)) return;
    const Priced article = readPriced(db, latest.article);
    const bool ofDocument = latest.id && latest.document == document, another = latest.id != known.ID_POZ_DOK_MAG;
    const bool isNew = ofDocument && another && update != warehouse::asBefore;
    if (update == warehouse::unasked) update = isNew ? wantedUpdate(db, warehouse::readDocument(db, document)) : +warehouse::noPrices;
    const bool ownStands = known.PRZEJETA == CenaZDostawy::ownAgain && article.CENA_ZAKUPU_NETTO == known.WLASNA_NETTO;
    const bool stands = ownStands || (known.PRZEJETA == CenaZDostawy::fromDelivery && article.CENA_ZAKUPU_NETTO == known.CENA_NETTO);
    const bool chosen = ofDocument && update > warehouse::noPrices, taken = chosen || (stands && !isNew);

    CenaZDostawy now = known;
    now.ID_ARTYKULU = latest.article;
    now.ID_POZ_DOK_MAG = latest.id;
    now.CENA_NETTO = latest.net;
    now.CENA_BRUTTO = latest.gross;
    now.KURS = latest.rate;
    if (taken && !stands) {
        now.ID_POZ_WLASNEJ = known.ID_POZ_DOK_MAG;
        now.DATA_WLASNEJ =
            db.value<date>("select DATA from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", known.ID_POZ_DOK_MAG);
        std::tie(now.WLASNA_NETTO, now.WLASNA_BRUTTO) = std::pair(article.CENA_ZAKUPU_NETTO, article.CENA_ZAKUPU_BRUTTO);
        std::tie(now.WLASNA_NETTO_WAL, now.WLASNA_BRUTTO_WAL) = std::pair(article.C_ZAKUPU_NETTO_WAL, article.C_ZAKUPU_BRUTTO_WAL);
    }
    const SalePrices sale = !chosen ? SalePrices::goBack : update == warehouse::allPrices ? SalePrices::follow : SalePrices::stay;
    const bool goesBack = taken && !chosen && (another || ownStands) && isBeforeOwn(latest, known);
    now.PRZEJETA = goesBack ? CenaZDostawy::ownAgain : taken ? CenaZDostawy::fromDelivery : CenaZDostawy::untouched;
    const bool behind = stands && known.SPRZEDAZ_NETTO > 0;
    const Purchase ofSales = behind ? salesFollowed(known) : article.purchase();
    const bool remain =
        sale == SalePrices::stay || (behind && !goesBack && sale == SalePrices::goBack && (!another || isStillPaid(db, known)));
    if (taken) leaveSalesAt(now, remain ? ofSales : Purchase());
    note(db, now);
    if (goesBack) setPurchase(db, article, ownOf(now), TODAY(), sale, ofSales);
    else if (taken)
        // A further delivery meets the margin of now, a changed one that of before it.
        setPurchase(db, article, priceOf(db, latest, article), latest.day, remain ? SalePrices::stay : sale,
                    sale == SalePrices::goBack || !another ? ofSales : article.purchase());
}
}

int wantedUpdate(Server& db, const warehouse::Document& d)
{
    const std::string setting = companySetting(db, d.ID_FIRMY, d.RODZAJ_DOKUMENTU == "MP" ? "AktualizujCenyMM" : "PrzeliczajCeny");
    return setting.empty() || same(setting, "Nie") ? +warehouse::noPrices : +warehouse::purchasePrices;
}

void followReceipt(Server& db, ref document, int update)
{
    const std::string received =
        sqlText("(select distinct ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and RODZAJ_POZYCJI = 'P')",
                document);
    const std::string neverBought =
        sqlText("exists (select 1 from DOKUMENT_MAGAZYNOWY d where d.ID_DOK_MAGAZYNOWEGO = {} and " IS_INTERNAL ")", document)
        + " and exists (select 1 from CENA_Z_DOSTAWY c cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO f on f.ID_POZ_DOK_MAG = c.ID_POZ_DOK_MAG"
          " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = f.ID_DOK_MAGAZYNOWEGO where c.ID_ARTYKULU = a.ID_ARTYKULU"
          " and " IS_INTERNAL ")";
    for (const Delivery& latest : readAll<Delivery>(
             db, fromLatest(received, followed, neverBought)
                     + "left join CENA_Z_DOSTAWY n on n.ID_ARTYKULU = a.ID_ARTYKULU"
                       " where coalesce(p.ID_POZ_ORYGINALNEJ, p.ID_POZ_DOK_MAG) is not n.ID_POZ_DOK_MAG"
                       " or round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4) <> n.CENA_NETTO"
                       " or round(p.CENA_BRUTTO_R * 1.0 / p.PRZELICZNIK, 4) <> n.CENA_BRUTTO or " RATE_OF_INVOICE " <> n.KURS"))
        follow(db, latest, document, update);
}

void followLastDelivery(Server& db, ref article)
{
    for (const Delivery& latest :
         readAll<Delivery>(db, fromLatest("(select {} as ID_ARTYKULU)", "true") + "where p.ID_POZ_DOK_MAG is not null", article)) {
        const Priced priced = readPriced(db, article);
        setPurchase(db, priced, priceOf(db, latest, priced), latest.day, SalePrices::stay, priced.purchase());
        db.execute("update CENA_Z_DOSTAWY set PRZEJETA = CenaZDostawy::fromDelivery where ID_ARTYKULU = {} and ID_POZ_DOK_MAG = {}",
                   article, latest.id);
    }
}

void noteDeliveries(Server& db)
{
    db.execute("insert into CENA_Z_DOSTAWY (ID_ARTYKULU, ID_POZ_DOK_MAG, CENA_NETTO, CENA_BRUTTO, KURS, PRZEJETA, WLASNA_NETTO,"
               " WLASNA_BRUTTO, WLASNA_NETTO_WAL, WLASNA_BRUTTO_WAL) select a.ID_ARTYKULU,"
               " coalesce(p.ID_POZ_ORYGINALNEJ, p.ID_POZ_DOK_MAG), round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4),"
               " round(p.CENA_BRUTTO_R * 1.0 / p.PRZELICZNIK, 4), " RATE_OF_INVOICE
               ", a.CENA_ZAKUPU_NETTO = round(p.CENA_NETTO_R * 1.0 / p.PRZELICZNIK, 4),"
               " a.CENA_ZAKUPU_NETTO, a.CENA_ZAKUPU_BRUTTO, a.C_ZAKUPU_NETTO_WAL, a.C_ZAKUPU_BRUTTO_WAL "
               + fromLatest("ARTYKUL", followed) + "where p.ID_POZ_DOK_MAG is not null");
}
}
