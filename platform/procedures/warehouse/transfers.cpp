#include "platform/procedures/warehouse/transfers.hpp"
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/clearance.hpp"
#include "platform/procedures/warehouse/copies.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include <fmt/ranges.h>

namespace warehouse {
namespace {
constexpr text headers = "DOKUMENT_MAGAZYNOWY", positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

struct Touched : Group {
    COLUMN(ref,     ID_POZ_DOK_MAG);
    COLUMN(ref,     ID_ARTYKULU);
    COLUMN(ref,     ID_POZ_OBROTOWEJ);
    COLUMN(decimal, ILOSC);
    COLUMN(bool,    sameQuantity, "= ILOSC = (select h.ILOSC from HISTORIA_MAGAZYNU h where h.ID_DOKUMENTU = p.ID_DOK_MAGAZYNOWEGO"
                                  " and h.ID_POZYCJI = p.ID_POZ_DOK_MAG and h.KOREKTA = 0)");
};
std::vector<Touched> touchedPositions(Server& db, ref document)
{
    return readAll<Touched>(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_DOK_MAGAZYNOWEGO = {} and FLAGA_STANU <> {} order by 1",
                            document, +atRest);
}

Document otherHalf(Server& db, const Document& d)
{
    Document other = readDocument(db, d.ID_MM);
    if (other.isOpen()) throw Refusal("Powiązany dokument " + CLIP(other.NUMER) + " jest właśnie modyfikowany!");
    if (other.inCorrectionChain()) throw Refusal("Do powiązanego dokumentu " + CLIP(other.NUMER) + " wystawiono korektę!");
    return other;
}

ref categoryIn(Server& db, ref warehouse, ref category)
{
    if (!category) return 0;
    ref twin = db.value<ref>("select t.ID_KATEGORII from KATEGORIA_ARTYKULU s join KATEGORIA_ARTYKULU t on t.NAZWA = s.NAZWA"
                             " and t.ID_MAGAZYNU = {} where s.ID_KATEGORII = {}",
                             warehouse, category);
    if (twin) return twin;
    bool first = !anyRow(db, "from KATEGORIA_ARTYKULU where ID_MAGAZYNU = {}", warehouse);
    twin = copyRow(db, "KATEGORIA_ARTYKULU", category, {{"ID_MAGAZYNU", warehouse}, {"DOMYSLNA", first}});
    db.execute("insert into CENA_KATEGORII (ID_KATEGORII, ID_CENY, NARZUT) select {}, ID_CENY, NARZUT from CENA_KATEGORII"
               " where ID_KATEGORII = {}",
               twin, category);
    db.execute("insert into CENA_GRUPY (ID_KATEGORII, ID_GRUPY, ID_CENY, UPUST) select {}, ID_GRUPY, ID_CENY, UPUST from CENA_GRUPY"
               " where ID_KATEGORII = {}",
               twin, category);
    return twin;
}

void addMissingPrices(Server& db, ref source, ref twin)
{
    std::string columns = columnsOf("CENA_ARTYKULU", {"ID_ARTYKULU"});
    db.execute("insert or ignore into CENA_ARTYKULU (ID_ARTYKULU, " + columns + ") select {}, " + columns
                   + " from CENA_ARTYKULU where ID_ARTYKULU = {}",
               twin, source);
}

ref copyArticle(Server& db, ref source, ref warehouse)
{
    ref category = categoryIn(db, warehouse, db.value<ref>("select ID_KATEGORII from ARTYKUL where ID_ARTYKULU = {}", source));
    ref twin = copyRow(db, "ARTYKUL", source,
                       {
                           {"ID_MAGAZYNU", warehouse},
                           {"ID_KATEGORII", category},
                           {"ID_KATEGORII_TREE", ref()},
                           {"ID_OPAKOWANIA_REF", ref()},
                           {"LOKALIZACJA", ""},
                           {"STAN", 0},
                           {"ILOSC_EDYTOWANA", 0},
                           {"ZAREZERWOWANO", 0},
                           {"OD_DOSTAWCOW", 0},
                           {"DO_ODBIORCOW", 0},
                           {"STAN_MINIMALNY", 0},
                           {"STAN_MAKSYMALNY", 0},
                           {"SEMAFOR", ref()},
                           {"FLAGA_STANU", +atRest},
                       });
    db.execute("update ARTYKUL set ID_ARTYKULU_PROD = ID_ARTYKULU where ID_ARTYKULU = {} and ID_ARTYKULU_PROD = {}", twin, source);
    addMissingPrices(db, source, twin);
    // What was agreed with a customer or a group holds wherever they buy.
    for (const std::string list : {"CENNIK_KONTRAHENTA", "CENNIK_INDYWIDUALNY"}) {
        const std::string terms = columnsOf(list, {"ID_CENNIKA", "ID_ARTYKULU"});
        db.execute("insert into " + list + " (ID_ARTYKULU, " + terms + ") select {}, " + terms + " from " + list
                       + " where ID_ARTYKULU = {}",
                   twin, source);
    }
    std::string columns = columnsOf("KOD_KRESKOWY", {"ID_MAGAZYNU", "ID_ARTYKULU"});
    db.execute("insert or ignore into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, " + columns + ") select {}, {}, " + columns
                   + " from KOD_KRESKOWY where ID_ARTYKULU = {}",
               warehouse, twin, source);
    articles::dropTakenCodes(db, twin);
    for (ref unit : readIds(db, "select ID_JEDNOSTKI from JEDNOSTKA where ID_ARTYKULU = {}", source)) {
        ref own = copyRow(db, "JEDNOSTKA", unit, {{"ID_ARTYKULU", twin}});
        db.execute("update KOD_KRESKOWY set ID_JEDNOSTKI = {} where ID_ARTYKULU = {} and ID_JEDNOSTKI = {}", own, twin, unit);
        for (std::string column : {"ID_JEDNOSTKI", "ID_JEDNOSTKI_ZAK", "ID_JEDNOSTKI_SPRZ", "ID_JEDNOSTKI_REF"})
            db.execute("update ARTYKUL set " + column + " = {} where ID_ARTYKULU = {} and " + column + " = {}", own, twin, unit);
    }
    return twin;
}

// Articles without a catalogue index are told apart by their names.
ref articleIn(Server& db, ref warehouse, ref source, bool addPriceColumns)
{
    ref twin = db.value<ref>(
        "select t.ID_ARTYKULU from ARTYKUL s cross join ARTYKUL t on t.ID_MAGAZYNU = {} and t.INDEKS_KATALOGOWY = s.INDEKS_KATALOGOWY"
        " and (s.INDEKS_KATALOGOWY <> '' or t.NAZWA_CALA = s.NAZWA_CALA) where s.ID_ARTYKULU = {}",
        warehouse, source);
    if (!twin) return copyArticle(db, source, warehouse);
    if (addPriceColumns) addMissingPrices(db, source, twin);
    return twin;
}

Document addReceipt(Server& db, const Document& mw, bool defer)
{
    if (!mw.ID_MAGAZYNU_DOCELOWEGO || mw.ID_MAGAZYNU_DOCELOWEGO == mw.ID_MAGAZYNU)
        throw Refusal("Proszę wybrać magazyn docelowy inny niż magazyn dokumentu!");
    ref company = db.value<ref>("select ID_FIRMY from MAGAZYN where ID_MAGAZYNU = {}", mw.ID_MAGAZYNU_DOCELOWEGO);
    Document mp = headerOfType(db, typeWithSignature(db, company, "MP"));
    mp.ID_MAGAZYNU = mw.ID_MAGAZYNU_DOCELOWEGO;
    mp.ID_MAGAZYNU_DOCELOWEGO = mw.ID_MAGAZYNU;
    mp.DATA = mw.DATA;
    mp.ID_UZYTKOWNIKA = mw.SEMAFOR;
    mp.ID_PRACOWNIKA = mw.ID_PRACOWNIKA;
    mp.TRYBREJESTRACJI = defer ? deferred : ordinary;
    ref id = addDocument(db, mp);
    copyDetails(db, headers, mw.id(), headers, id);
    numberDocument(db, id);
    updateRow(db, headers, id, {{"ID_MM", mw.id()}, {"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}});
    updateRow(db, headers, mw.id(), {{"ID_MM", id}});
    return readDocument(db, id);
}

// The positions of the receipt that a transfer has opened. A quantity that the receiver has changed stands until the sender changes his own.
void addTwins(Server& db, const Document& mw, const Document& mp, bool addPriceColumns)
{
    for (const Touched& sent : touchedPositions(db, mw.id())) {
        if (sent.ID_POZ_OBROTOWEJ && !sent.sameQuantity)
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {}, OPAKOWANIA_PRZYJETO = {} * (RODZAJ_ARTYKULU = 'O')"
                       " where ID_POZ_DOK_MAG = {}",
                       sent.ILOSC, sent.ILOSC, sent.ID_POZ_OBROTOWEJ);
        if (sent.ID_POZ_OBROTOWEJ || sent.ILOSC == 0 || sent.sameQuantity) continue;
        const ref article = articleIn(db, mp.ID_MAGAZYNU, sent.ID_ARTYKULU, addPriceColumns);
        const ref twin = addPosition(db, mp, {.article = article, .quantity = sent.ILOSC, .passesBlocks = true});
        updateRow(db, positions, sent.ID_POZ_DOK_MAG, {{"ID_POZ_OBROTOWEJ", twin}});
    }
}

// All that the receipt takes over of the goods, in one statement for all positions. They keep the batch and the earliest expiry of the
// deliveries that they came from.
void describeTwins(Server& db, const std::string& sent)
{
    const std::string alike = "JEDNOSTKA, PRZELICZNIK, KOD_VAT, NR_PACZKI, "
                              + detailsOf(positions, positions, "NR_SERII, DATA_WAZNOSCI, " + std::string(receiptPrices));
    const auto ofDeliveries = [](const std::string& figure) {
        return "(select " + figure
               + " from TABELA_POWIAZAN_POZYCJI l join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                 " on p.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH where l.ID_POZ_DOK_ROZCH = s.ID_POZ_DOK_MAG)";
    };
    const std::string batch = ofDeliveries("case when min(p.NR_SERII) = max(p.NR_SERII) then min(p.NR_SERII) end");
    const std::string expiry = ofDeliveries("min(nullif(p.DATA_WAZNOSCI, 0))");
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set (ID_POZ_OBROTOWEJ, NR_SERII, DATA_WAZNOSCI, " + alike
               + ") = (sent.ID, sent.BATCH, sent.EXPIRY, sent." + replaced(alike, ", ", ", sent.")
               + ") from (select s.ID_POZ_DOK_MAG as ID, s.ID_POZ_OBROTOWEJ as TWIN, iif(s.NR_SERII <> '', s.NR_SERII, " + batch
               + ") as BATCH, iif(s.DATA_WAZNOSCI <> 0, s.DATA_WAZNOSCI, " + expiry + ") as EXPIRY, s." + replaced(alike, ", ", ", s.")
               + sent + ") sent where ID_POZ_DOK_MAG = sent.TWIN");
}

void copyCodes(Server& db, const std::string& sent)
{
    const std::string codes = sent + " and exists (select 1 from KOD_EGZEMPLARZA k where k.ID_POZYCJI_DOK_MAG = s.ID_POZ_DOK_MAG)";
    db.execute("delete from KOD_EGZEMPLARZA where ID_POZYCJI_DOK_MAG in (select s.ID_POZ_OBROTOWEJ" + codes + ")");
    db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) select coded.TWIN, k.KOD_EGZEMPLARZA from"
               " (select s.ID_POZ_DOK_MAG as ID, s.ID_POZ_OBROTOWEJ as TWIN"
               + codes + ") coded cross join KOD_EGZEMPLARZA k on k.ID_POZYCJI_DOK_MAG = coded.ID");
}

void mirror(Server& db, const Document& mw, const Document& mp, bool addPriceColumns)
{
    addTwins(db, mw, mp, addPriceColumns);
    const std::string sent = sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s where s.ID_DOK_MAGAZYNOWEGO = {} and s.FLAGA_STANU <> {}"
                                     " and s.ID_POZ_OBROTOWEJ is not null",
                                     mw.id(), +atRest);
    describeTwins(db, sent);
    valueAt(db, "select s.ID_POZ_OBROTOWEJ as ID, coalesce(" + priceTakenBy("s.ID_POZ_DOK_MAG") + ", s.CENA_NETTO / s.PRZELICZNIK) as PRICE"
                    + sent);
    copyCodes(db, sent);
}
}

void leavePricesOfReturns(Server& db, const Document& mp)
{
    if (companySetting(db, mp.ID_FIRMY, "PowrMPDoDostPierw") != "Tak" || companySetting(db, mp.ID_FIRMY, "ModCenDlaMMPowrot") == "Tak")
        return;
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set AKT_CEN_PRZY_DOSTAWIE = 0 where ID_DOK_MAGAZYNOWEGO = {}"
               " and AKT_CEN_PRZY_DOSTAWIE = 1 and not exists (select 1 from TABELA_POWIAZAN_POZYCJI l"
               " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
               " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w on w.ID_POZ_DOK_MAG = s.ID_POZ_OBROTOWEJ"
               " left join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = w.ID_DOK_MAGAZYNOWEGO"
               " where l.ID_POZ_DOK_ROZCH = p.ID_POZ_OBROTOWEJ and d.ID_MAGAZYNU is not {})",
               mp.id(), mp.ID_MAGAZYNU);
}

void sendTransfer(Server& db, const Document& mw, const Approval& how)
{
    if (mw.FLAGA_STANU == changed && !mw.ID_MM) return;  // its MP was deleted on purpose
    Document mp = mw.ID_MM ? otherHalf(db, mw) : addReceipt(db, mw, how.deferReceipt);
    // Goods do not arrive before they leave.
    if (mp.DATA < mw.DATA) {
        updateRow(db, headers, mp.id(), {{"DATA", mw.DATA}, {"DATA_VAT", mw.DATA}});
        clearance::refuseArrivalAfterIssue(db, mp);
    }
    finishIssues(db, mw.id());
    mirror(db, mw, mp, how.addPriceColumns);
    if (how.prices != noPrices) leavePricesOfReturns(db, mp);
    else if (mw.FLAGA_STANU == added && !how.deferReceipt)
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set AKT_CEN_PRZY_DOSTAWIE = 0 where ID_DOK_MAGAZYNOWEGO = {}", mp.id());
    book(db, mp.id(), how.prices);
}

void returnToSender(Server& db, const Document& mp)
{
    if (!mp.ID_MM) return;
    Document mw = otherHalf(db, mp);
    std::vector<std::int64_t> changed;
    for (const Touched& arrived : touchedPositions(db, mp.id())) {
        auto sent =
            db.value<decimal>("select ILOSC from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", arrived.ID_POZ_OBROTOWEJ);
        if (arrived.ILOSC > sent) throw Refusal("Ilość na pozycji dokumentu MP odłożonego w czasie może być tylko zmniejszana!");
        if (arrived.ILOSC == sent) continue;
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {}, OPAKOWANIA_WYDANO = {} * (RODZAJ_ARTYKULU = 'O')"
                   " where ID_POZ_DOK_MAG = {}",
                   arrived.ILOSC, arrived.ILOSC, arrived.ID_POZ_OBROTOWEJ);
        changed.push_back(arrived.ID_POZ_DOK_MAG);
    }
    if (!changed.empty()) finishIssues(db, mw.id());
    // The dearer or the cheaper part may be the one that stayed behind.
    valueAt(db, "select a.ID_POZ_DOK_MAG as ID, " + priceTakenBy("a.ID_POZ_OBROTOWEJ")
                    + " as PRICE from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a where a.ID_POZ_DOK_MAG in "
                    + sqlText("(select value from json_each({}))", fmt::format("[{}]", fmt::join(changed, ","))));
    book(db, mw.id());
}
}
