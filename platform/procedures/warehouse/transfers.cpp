#include "platform/procedures/warehouse/transfers.hpp"
#include "platform/procedures/articles/articles.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/deliveries.hpp"
#include "platform/procedures/prices/saleprices.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/procedures/warehouse/admission.hpp"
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
                                  " and h.ID_POZYCJI = p.ID_POZ_DOK_MAG and h.KOREKTA = HistoriaMagazynu::movement)");
};
std::vector<Touched> touchedPositions(Server& db, ref document)
{
    return readAll<Touched>(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_DOK_MAGAZYNOWEGO = {} and FLAGA_STANU <> {} order by 1",
                            document, +atRest);
}

// A receipt that has been approved is the receiver's own.
bool isReceiversOwn(const Document& d) { return d.RODZAJ_DOKUMENTU == "MP" && d.TRYBREJESTRACJI != deferred; }

void refuseOpen(Server& db, const Document& half)
{
    if (half.isOpen())
        throw Refusal(Refusal::held, "Powiązany dokument " + documentName(db, headers, half.id()) + " jest właśnie modyfikowany"
                                         + heldBy(db, half.SEMAFOR) + "!");
}

Document otherHalf(Server& db, const Document& d)
{
    Document other = readDocument(db, d.ID_MM);
    refuseOpen(db, other);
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

// True when there were any.
bool copyMissingPrices(Server& db, ref source, ref twin)
{
    std::string columns = columnsOf("CENA_ARTYKULU", {"ID_ARTYKULU"});
    return db.execute("insert or ignore into CENA_ARTYKULU (ID_ARTYKULU, " + columns + ") select {}, " + columns + " from "
                          + savedRows("CENA_ARTYKULU") + " where ID_ARTYKULU = {}",
                      twin, source)
           > 0;
}

ref copyArticle(Server& db, ref source, ref warehouse)
{
    ref category = categoryIn(db, warehouse, db.value<ref>("select ID_KATEGORII from ARTYKUL where ID_ARTYKULU = {}", source));
    const auto code =
        db.value<std::string>("select " + savedColumn("ARTYKUL", "KOD_KRESKOWY") + " from ARTYKUL where ID_ARTYKULU = {}", source);
    ref twin = copyRow(db, "ARTYKUL", source,
                       {
                           {"KOD_KRESKOWY", code},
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
    copyMissingPrices(db, source, twin);
    // What was agreed with a customer or a group holds wherever they buy.
    for (const std::string list : {"CENNIK_KONTRAHENTA", "CENNIK_INDYWIDUALNY"}) {
        const std::string terms = columnsOf(list, {"ID_CENNIKA", "ID_ARTYKULU"});
        db.execute("insert into " + list + " (ID_ARTYKULU, " + terms + ") select {}, " + terms + " from " + savedRows(list)
                       + " where ID_ARTYKULU = {}",
                   twin, source);
    }
    std::string columns = columnsOf("KOD_KRESKOWY", {"ID_MAGAZYNU", "ID_ARTYKULU"});
    db.execute("insert or ignore into KOD_KRESKOWY (ID_MAGAZYNU, ID_ARTYKULU, " + columns + ") select {}, {}, " + columns + " from "
                   + savedRows("KOD_KRESKOWY") + " where ID_ARTYKULU = {}",
               warehouse, twin, source);
    articles::dropTakenCodes(db, twin);
    articles::copyUnits(db, source, twin);
    return twin;
}

// Articles without a catalogue index are told apart by their names.
ref articleIn(Server& db, ref warehouse, ref source)
{
    ref twin = db.value<ref>(
        "select t.ID_ARTYKULU from ARTYKUL s cross join ARTYKUL t on t.ID_MAGAZYNU = {} and t.INDEKS_KATALOGOWY = s.INDEKS_KATALOGOWY"
        " and (s.INDEKS_KATALOGOWY <> '' or t.NAZWA_CALA = s.NAZWA_CALA) where s.ID_ARTYKULU = {}",
        warehouse, source);
    if (!twin) return copyArticle(db, source, warehouse);
    if (anyRow(db, "from ARTYKUL where ID_ARTYKULU = {} and RODZAJ like 'U%'", twin))
        throw Refusal("W magazynie docelowym artykuł " + articleName(db, source) + " jest usługą, więc towar nie może do niego trafić!");
    refuseOtherStorageUnit(db, source, twin);
    return twin;
}

// A receipt that waits is not yet in the other warehouse's stock, and has a right of its own.
void demandReceipt(const Document& mp)
{
    constexpr text receiving = "DDokMag";
    if (mp.TRYBREJESTRACJI != deferred)
        demandRight(receiving, "Brak uprawnień na dodawanie dokumentów MP w magazynie docelowym!", mp.ID_MAGAZYNU, mp.ID_TYPU);
    else if (!may(receiving, mp.ID_MAGAZYNU, mp.ID_TYPU))
        demandRight("DokMagMMOdlozony", "Brak uprawnień na dodawanie dokumentów MP odłożonych w czasie w magazynie docelowym!",
                    mp.ID_MAGAZYNU);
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
    demandReceipt(mp);
    ref id = addConsequence(db, mp);
    copyDetails(db, headers, mw.id(), headers, id);
    numberDocument(db, id);
    updateRow(db, headers, id, {{"ID_MM", mw.id()}, {"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}});
    updateRow(db, headers, mw.id(), {{"ID_MM", id}});
    return readDocument(db, id);
}

// The positions of the receipt that a transfer has opened. A quantity that the receiver has changed stands until the sender changes his own;
// `mw` is the transfer as it was before, so one without a receipt sends everything.
void addTwins(Server& db, const Document& mw, const Document& mp)
{
    for (const Touched& sent : touchedPositions(db, mw.id())) {
        if (sent.ID_POZ_OBROTOWEJ && !sent.sameQuantity) {
            db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = {}, OPAKOWANIA_PRZYJETO = {} * (RODZAJ_ARTYKULU = 'O')"
                       " where ID_POZ_DOK_MAG = {}",
                       sent.ILOSC, sent.ILOSC, sent.ID_POZ_OBROTOWEJ);
            clearance::refuseSurplusCodes(db, sqlText("p.ID_POZ_DOK_MAG = {}", sent.ID_POZ_OBROTOWEJ));
        }
        if (sent.ID_POZ_OBROTOWEJ || sent.ILOSC == 0 || (sent.sameQuantity && mw.ID_MM)) continue;
        const ref article = articleIn(db, mp.ID_MAGAZYNU, sent.ID_ARTYKULU);
        const ref twin = addPosition(db, mp, {.article = article, .quantity = sent.ILOSC, .passesBlocks = true});
        updateRow(db, positions, sent.ID_POZ_DOK_MAG, {{"ID_POZ_OBROTOWEJ", twin}});
    }
}

// What both halves say of their goods, but for the batch and the expiry, which an issue may leave to its deliveries.
std::string ofGoods()
{
    return "JEDNOSTKA, PRZELICZNIK, KOD_VAT, NR_PACZKI, "
           + detailsOf(positions, positions, "NR_SERII, DATA_WAZNOSCI, " + std::string(receiptPrices));
}

// SQL over an issue `s`: the one batch and the earliest expiry of its deliveries. `links` is the table of them or of their copies.
struct DeliveredBatch {
    std::string number, expiry;
    explicit DeliveredBatch(const std::string& links)
    {
        const auto ofDeliveries = [&](const std::string& figure) {
            return "coalesce((select " + figure + " from " + links
                   + " l join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
                     " where l.ID_POZ_DOK_ROZCH = s.ID_POZ_DOK_MAG), ";
        };
        number = ofDeliveries("case when min(p.NR_SERII) = max(p.NR_SERII) then min(p.NR_SERII) end") + "'')";
        expiry = ofDeliveries("min(nullif(p.DATA_WAZNOSCI, 0))") + "0)";
    }
};

std::string pairsOf(const Document& half, const std::string& columns)
{
    return "(select s.ID_POZ_OBROTOWEJ as TOLD, " + columns
           + sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = s.ID_POZ_DOK_MAG"
                     " where s.ID_DOK_MAGAZYNOWEGO = {} and s.ID_POZ_OBROTOWEJ is not null and s.ILOSC > 0)",
                     half.id());
}

std::string toldBy(const std::string& links)
{
    const DeliveredBatch delivered(links);
    return "iif(s.NR_SERII = '', " + delivered.number + ", null) as BATCH, iif(s.DATA_WAZNOSCI = 0, " + delivered.expiry
           + ", null) as EXPIRY";
}

// What only the deliveries have told, so that `describeTwins` asks the present ones.
void forgetDelivered(Server& db, const std::string& pairs)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII = iif(NR_SERII = pair.BATCH, '', NR_SERII),"
               " DATA_WAZNOSCI = iif(DATA_WAZNOSCI = pair.EXPIRY, 0, DATA_WAZNOSCI) from "
               + pairs + " pair where ID_POZ_DOK_MAG = pair.TOLD");
}

// New positions of the receipt take over all that is said of the goods; the others lack a batch only where the deliveries name it.
void describeTwins(Server& db, const Document& mw)
{
    const std::string columns = "NR_SERII, DATA_WAZNOSCI, " + ofGoods();
    const std::string sent =
        sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s where s.ID_DOK_MAGAZYNOWEGO = {} and s.ID_POZ_OBROTOWEJ is not null", mw.id());
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set (ID_POZ_OBROTOWEJ, " + columns + ") = (sent.ID, sent."
               + replaced(columns, ", ", ", sent.") + ") from (select s.ID_POZ_DOK_MAG as ID, s.ID_POZ_OBROTOWEJ as TWIN, s."
               + replaced(columns, ", ", ", s.") + sent + ") sent where ID_POZ_DOK_MAG = sent.TWIN and +ID_POZ_OBROTOWEJ is null");
    const DeliveredBatch ofDeliveries("TABELA_POWIAZAN_POZYCJI");
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set NR_SERII = iif(NR_SERII = '', sent.BATCH, NR_SERII),"
               " DATA_WAZNOSCI = iif(DATA_WAZNOSCI = 0, sent.EXPIRY, DATA_WAZNOSCI) from (select s.ID_POZ_OBROTOWEJ as TWIN, "
               + ofDeliveries.number + " as BATCH, " + ofDeliveries.expiry + " as EXPIRY" + sent
               + ") sent where ID_POZ_DOK_MAG = sent.TWIN and (NR_SERII = '' or DATA_WAZNOSCI = 0)");
}

void copyCodesOfNew(Server& db, const Document& mw)
{
    db.execute("insert into KOD_EGZEMPLARZA (ID_POZYCJI_DOK_MAG, KOD_EGZEMPLARZA) select s.ID_POZ_OBROTOWEJ, k.KOD_EGZEMPLARZA"
               " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO a on a.ID_POZ_DOK_MAG = s.ID_POZ_OBROTOWEJ"
               " cross join KOD_EGZEMPLARZA k on k.ID_POZYCJI_DOK_MAG = s.ID_POZ_DOK_MAG where s.ID_DOK_MAGAZYNOWEGO = {}"
               " and a.ID_POZ_OBROTOWEJ is null",
               mw.id());
}

void mirror(Server& db, const Document& mw, const Document& mp)
{
    addTwins(db, mw, mp);
    copyCodesOfNew(db, mw);
    describeTwins(db, mw);
    const std::string sent = sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s where s.ID_DOK_MAGAZYNOWEGO = {} and s.FLAGA_STANU <> {}"
                                     " and s.ID_POZ_OBROTOWEJ is not null",
                                     mw.id(), +atRest);
    valueAt(db, "select s.ID_POZ_OBROTOWEJ as ID, coalesce(" + priceTakenBy("s.ID_POZ_DOK_MAG") + ", s.CENA_NETTO / s.PRZELICZNIK) as PRICE"
                    + sent);
}
}

// The deliveries before them stay in force. Packaging bears the deposit that it came back for, and goods that only come back say nothing about
// prices where the company wants it so.
void leaveUnwantedPrices(Server& db, const Document& mp, int update)
{
    const std::string arriving = sqlText("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set AKT_CEN_PRZY_DOSTAWIE = 0"
                                         " where ID_DOK_MAGAZYNOWEGO = {} and AKT_CEN_PRZY_DOSTAWIE = 1"
                                         " and (p.FLAGA_STANU = EditState::added or p.TRYBREJESTRACJI = Registration::deferred)",
                                         mp.id());
    if ((update == unasked ? prices::wantedUpdate(db, mp) : update) == noPrices) return void(db.execute(arriving));
    db.execute(arriving + " and p.RODZAJ_ARTYKULU = 'O'");
    if (companySetting(db, mp.ID_FIRMY, "PowrMPDoDostPierw") != "Tak" || companySetting(db, mp.ID_FIRMY, "ModCenDlaMMPowrot") == "Tak")
        return;
    db.execute(arriving
                   + " and not exists (select 1 from TABELA_POWIAZAN_POZYCJI l"
                     " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_PRZYCH"
                     " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w on w.ID_POZ_DOK_MAG = s.ID_POZ_OBROTOWEJ"
                     " left join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = w.ID_DOK_MAGAZYNOWEGO"
                     " where l.ID_POZ_DOK_ROZCH = p.ID_POZ_OBROTOWEJ and d.ID_MAGAZYNU is not {})",
               mp.ID_MAGAZYNU);
}

void addMissingPrices(Server& db, const Document& mp)
{
    for (const auto& [source, twin] :
         db.select<ref, ref>("select distinct s.ID_ARTYKULU, p.ID_ARTYKULU from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                             " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s"
                             " on s.ID_POZ_DOK_MAG = p.ID_POZ_OBROTOWEJ where p.ID_DOK_MAGAZYNOWEGO = {}",
                             mp.id()))
        if (copyMissingPrices(db, source, twin)) prices::agreeWithVat(db, twin);
}

void refuseOpenHalf(Server& db, const Document& d)
{
    if (d.ID_MM) refuseOpen(db, readDocument(db, d.ID_MM));
}

void refuseHalfOfOpen(Server& db, const Document& d)
{
    if (!d.ID_MM || d.inCorrectionChain()) return;
    if (isReceiversOwn(d)) refuseOpenHalf(db, d);
    else otherHalf(db, d);
}

void demandOtherHalf(Server& db, const Document& d)
{
    if (!d.ID_MM || isReceiversOwn(d)) return;
    Document other = readDocument(db, d.ID_MM);
    if (d.RODZAJ_DOKUMENTU == "MP")
        demandRight("EDokMagMPOdlozony", "Brak uprawnień na edycję dokumentów MP odłożonych w czasie!", d.ID_MAGAZYNU);
    else if (other.TRYBREJESTRACJI != deferred)
        demandRight("EDokMagMWZatwMP", "Twoje uprawnienia nie zezwalają na edycję dok. MW gdy MP jest już zatwierdzony!", d.ID_MAGAZYNU);
    other.ID_UZYTKOWNIKA = userAtWork();  // whoever made it, but not where it is blocked or posted
    demand(db, Action::handle, other);
}

void tellOtherHalf(Server& db, const Document& d)
{
    if (!d.ID_MM || isReceiversOwn(d)) return;
    otherHalf(db, d);
    const std::string columns = "NR_SERII, DATA_WAZNOSCI, " + ofGoods();
    std::string changes, said;
    for (const std::string& column : split(replaced(columns, " ", ""), ',')) {
        changes += (changes.empty() ? "" : ", ") + column + " = iif(pair.NEW_" + column + ", pair." + column
                   + ", POZYCJA_DOKUMENTU_MAGAZYNOWEGO." + column + ")";
        said += ", s." + column + ", s." + column + " is not t." + column + " as NEW_" + column;
    }
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set " + changes + " from " + pairsOf(d, "s.ID_POZ_DOK_MAG as TELLER" + said)
               + " pair where ID_POZ_DOK_MAG = pair.TOLD");
    codes::tell(db, pairsOf(d, "s.ID_POZ_DOK_MAG as TELLER"));
    if (d.RODZAJ_DOKUMENTU == "MW") forgetDelivered(db, pairsOf(d, toldBy("T_TABELA_POWIAZAN_POZYCJI")));
}

std::vector<IssuedBatch> issuedBatches(Server& db, const Document& d)
{
    return readAll<IssuedBatch>(
        db,
        "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"
        " where p.ID_DOK_MAGAZYNOWEGO in ({}, {}) and p.RODZAJ_POZYCJI = 'P' and p.WYDANO > 0 and exists (select 1"
        " from TABELA_POWIAZAN_POZYCJI l cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = l.ID_POZ_DOK_ROZCH"
        " where l.ID_POZ_DOK_PRZYCH = p.ID_POZ_DOK_MAG and s.ID_POZ_OBROTOWEJ is not null)",
        d.id(), d.ID_MM);
}

// A transfer that is being changed at its other end gets the same in its copies.
void followBatches(Server& db, const std::vector<IssuedBatch>& before)
{
    const DeliveredBatch ofDeliveries("TABELA_POWIAZAN_POZYCJI");
    for (const IssuedBatch& was : before) {
        if (!anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {} and (NR_SERII <> {} or DATA_WAZNOSCI <> {})",
                    was.position, was.batch, was.expiry))
            continue;
        const std::string sentOn =
            sqlText(" from TABELA_POWIAZAN_POZYCJI f cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO s on s.ID_POZ_DOK_MAG = f.ID_POZ_DOK_ROZCH"
                    " cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_DOK_MAG = s.ID_POZ_OBROTOWEJ"
                    " and p.ID_POZ_OBROTOWEJ = s.ID_POZ_DOK_MAG left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"
                    " where f.ID_POZ_DOK_PRZYCH = {}",
                    was.position);
        const auto arrived = readAll<IssuedBatch>(db, sentOn);
        for (const std::string table : {"POZYCJA_DOKUMENTU_MAGAZYNOWEGO", "T_POZYCJA_MAG"})
            db.execute("update " + table
                           + " set NR_SERII = iif(sent.BATCH is not null and NR_SERII = {}, sent.BATCH, NR_SERII),"
                             " DATA_WAZNOSCI = iif(sent.EXPIRY is not null and DATA_WAZNOSCI = {}, sent.EXPIRY, DATA_WAZNOSCI)"
                             " from (select p.ID_POZ_DOK_MAG as TWIN, iif(s.NR_SERII = '', "
                           + ofDeliveries.number + ", null) as BATCH, iif(s.DATA_WAZNOSCI = 0, " + ofDeliveries.expiry + ", null) as EXPIRY"
                           + sentOn + ") sent where ID_POZ_DOK_MAG = sent.TWIN",
                       was.batch, was.expiry);
        followBatches(db, arrived);
    }
}

void sendTransfer(Server& db, const Document& mw, const Approval& how)
{
    if (how.onlyRevalues && !mw.ID_MM) return;
    const bool isNew = !mw.ID_MM;  // also when the receiver has deleted his: the goods that left must be somewhere
    Document mp = isNew ? addReceipt(db, mw, how.deferReceipt) : otherHalf(db, mw);
    if (isNew)
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set FLAGA_STANU = {} where ID_DOK_MAGAZYNOWEGO = {} and FLAGA_STANU = {}",
                   +changed, mw.id(), +atRest);
    // Goods do not arrive before they leave.
    if (mp.DATA < mw.DATA) {
        updateRow(db, headers, mp.id(), {{"DATA", mw.DATA}, {"DATA_VAT", mw.DATA}});
        clearance::refuseArrivalAfterIssue(db, mp);
    }
    finishIssues(db, mw.id());
    mirror(db, mw, mp);
    if (mp.TRYBREJESTRACJI != deferred) leaveUnwantedPrices(db, mp, how.prices);
    book(db, mp.id(), how.prices);
    if (how.addPriceColumns && mp.TRYBREJESTRACJI != deferred) addMissingPrices(db, mp);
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
    if (!changed.empty()) {
        forgetDelivered(db, "(select s.ID_POZ_OBROTOWEJ as TOLD, " + toldBy("TABELA_POWIAZAN_POZYCJI")
                                + sqlText(" from POZYCJA_DOKUMENTU_MAGAZYNOWEGO s where s.ID_DOK_MAGAZYNOWEGO = {})", mw.id()));
        finishIssues(db, mw.id());
        describeTwins(db, mw);
    }
    // The dearer or the cheaper part may be the one that stayed behind.
    valueAt(db, "select a.ID_POZ_DOK_MAG as ID, " + priceTakenBy("a.ID_POZ_OBROTOWEJ")
                    + " as PRICE from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a where a.ID_POZ_DOK_MAG in "
                    + sqlText("(select value from json_each({}))", fmt::format("[{}]", fmt::join(changed, ","))));
    book(db, mw.id());
}
}
