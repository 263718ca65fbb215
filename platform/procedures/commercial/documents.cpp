#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/demands.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/terms.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/warehouse/header.hpp"
#include "platform/procedures/warehouse/presets.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace invoices {
namespace {
using warehouse::added, warehouse::atRest, warehouse::changed, warehouse::Copied, warehouse::Document, warehouse::readDocument;

constexpr text headers = "DOKUMENT_MAGAZYNOWY", positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

struct Place : Group {
    COLUMN(ref,  document, "= p.ID_DOK_MAGAZYNOWEGO");
    COLUMN(ref,  warehouse, "= a.ID_MAGAZYNU");
    COLUMN(bool, service, "= p.RODZAJ_ARTYKULU = 'U'");
};
struct Sold : Place {
    COLUMN(ref, id, "= p.ID_POZ_DOK_MAG");
    COLUMN(ref, ordered, "= o.ID_POZ_ZAM_ZAL");
};

void tiePositions(Server& db, ref document, ref invoice, int state)
{
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO = {}, FLAGA_STANU = {} where ID_DOK_MAGAZYNOWEGO = {}"
               " and ID_DOK_HANDLOWEGO is not {}",
               invoice, state, document, invoice);
}

// What a threshold has given was for the value of that invoice: the next one reckons it anew.
void takeThresholdBack(Server& db, const Document& d)
{
    const auto own = db.value<decimal>("select coalesce((select t.NARZUT_RABAT from T_DOKUMENT_HANDLOWY t where t.ID_DOKUMENTU_HANDLOWEGO"
                                       " = h.ID_DOKUMENTU_HANDLOWEGO), h.NARZUT_RABAT) from DOKUMENT_HANDLOWY h"
                                       " where h.ID_DOKUMENTU_HANDLOWEGO = {}",
                                       d.ID_DOKUMENTU_HANDLOWEGO);
    giveDiscount(db, d.ID_FIRMY, sqlText("p.ID_DOK_MAGAZYNOWEGO = {} and p.RABAT2 not in (0, {})", d.id(), own), own);
}

void release(Server& db, const Document& d)
{
    if (!movesGoods(d.TRYBREJESTRACJI)) return warehouse::deleteDocument(db, d);
    if (d.sells()) takeThresholdBack(db, d);
    giveDemandedVatBack(db, readInvoice(db, d.ID_DOKUMENTU_HANDLOWEGO), d);
    warehouse::presets::declareNoLonger(db, d.id());
    tiePositions(db, d.id(), 0, atRest);
    warehouse::setInvoiceDay(db, d);
    db.execute("update HISTORIA_MAGAZYNU set ID_DOK_HANDLOWEGO = null where ID_DOKUMENTU = {}", d.id());
    updateRow(
        db, headers, d.id(),
        {{"ID_DOKUMENTU_HANDLOWEGO", ref()}, {"ID_FZAL_ORG", ref()}, {"SYM_WAL_VAT", ""}, {"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}});
}

void takeBack(Server& db, const Document& d)
{
    tiePositions(db, d.id(), d.ID_DOKUMENTU_HANDLOWEGO, atRest);
    updateRow(db, headers, d.id(), {{"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}});
}

void undoChange(Server& db, const Document& d)
{
    warehouse::cancelChange(db, d);
    followLastOfChain(db, readDocument(db, d.id()), d.ID_DOKUMENTU_HANDLOWEGO);
}

void refuseUnfit(Server& db, const Invoice& h, const Document& d)
{
    auto refuse = [&](const std::string& why) { throw Refusal("Dokument " + documentName(db, headers, d.id()) + " " + why + "!"); };
    warehouse::refuseForeignLock(db, d.SEMAFOR, h.SEMAFOR);
    if (d.ID_DOKUMENTU_HANDLOWEGO) refuse("ma już dokument handlowy");
    if (d.FLAGA_STANU != atRest) refuse("nie jest zatwierdzony" + heldBy(db, d.SEMAFOR));
    if (anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and ID_FZAL_ORG is not null", d.id()))
        refuse("jest powiązany z fakturą zaliczkową");
    if (d.ID_FIRMY != h.ID_FIRMY || d.RODZAJ_DOKUMENTU != (h.sells() ? "WZ" : "PZ")
        || !anyRow(db,
                   "from DOKUMENT_MAGAZYNOWY d join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = d.ID_TYPU"
                   " where d.ID_DOK_MAGAZYNOWEGO = {} and t.FAKTURA = 1",
                   d.DOK_KOREKTY ? d.ID_DOK_ORYGINALNEGO : d.id()))
        refuse("nie może być dołączony do tego dokumentu handlowego");
    // A purchase waits for as long as one of its receipts does.
    const bool waitsForOthers = h.TRYBREJESTRACJI == deferred && d.TRYBREJESTRACJI == ordinary;
    if (d.TRYBREJESTRACJI != h.TRYBREJESTRACJI && !waitsForOthers) refuse("ma inny tryb rejestracji niż dokument handlowy");
    if (d.MARZOWY != h.MARZOWY) refuse("jest rozliczany w innej procedurze VAT niż dokument handlowy");
}

void approveAdded(Server& db, const Invoice& h, const Document& d, const warehouse::Approval& how)
{
    warehouse::changeContractor(db, d, h.ID_KONTRAHENTA);
    const auto taxPoint = db.value<date>("select DATA_VAT from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", d.id());
    warehouse::changeDay(db, readDocument(db, d.id()), dayOfGoods(h, taxPoint), warehouse::Prices::stand);
    updateRow(db, headers, d.id(),
              {{"BRUTTO_NETTO", CLIP(h.OBLICZANIE_WG_CEN)},
               {"TRYBREJESTRACJI", h.TRYBREJESTRACJI},
               {"ID_PRACOWNIKA", h.ID_PRACOWNIKA},
               {"SYM_WAL_DM", h.currency()},
               {"PRZELICZNIK_WAL_DM", h.DOK_WAL ? h.PRZELICZNIK_WAL : 0}});
    if (movesGoods(h.TRYBREJESTRACJI)) warehouse::numberDocument(db, d.id());
    else nameAfterInvoice(db, d.id(), h);
    warehouse::approve(db, d.id(), how);
}
}

void nameAfterInvoice(Server& db, ref document, const Invoice& h)
{
    constexpr std::size_t roomForSuffix = 26;
    const Document d = readDocument(db, document);
    std::string number = CLIP(h.NUMER);
    for (int repeat = 2; numbering::isTaken(db, d.subject(), number, document); ++repeat)
        number = CLIP(cut(h.NUMER, roomForSuffix)) + "/" + std::to_string(repeat);
    updateRow(db, headers, document, {{"NUMER", number}});
}

std::vector<Document> documentsOf(Server& db, ref invoice)
{
    return readAll<Document>(db, "from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO = {} order by 1", invoice);
}

Invoice openWithDocuments(Server& db, ref invoice, ref user)
{
    const Invoice h = openInvoice(db, invoice, user);
    for (const Document& d : documentsOf(db, invoice))
        if (d.FLAGA_STANU == atRest && !d.isCorrected()) warehouse::openWithInvoice(db, d, h.SEMAFOR);
    return h;
}

Invoice openForPricing(Server& db, ref invoice, ref user, Corrections corrections, const std::string& only)
{
    const Invoice h = openWithDocuments(db, invoice, user);
    if (h.FISKALNY_OK || h.isCorrected() || (h.DOK_KOREKTY && corrections == Corrections::refused)) throw Refusal(positionsStand);
    warehouse::demandPricing(db, sqlText("p.ID_DOK_HANDLOWEGO = {}", invoice) + only);
    return h;
}

ref addDocumentLike(Server& db, const Invoice& h, ref place, bool services)
{
    text signature = h.sells() ? (services ? "SU" : "WZ") : (services ? "ZU" : "PZ");
    Document d = warehouse::headerOfType(db, warehouse::typeWithSignature(db, h.ID_FIRMY, signature));
    d.ID_MAGAZYNU = place;
    d.ID_KONTRAHENTA = h.ID_KONTRAHENTA;
    d.DATA = dayOfGoods(h, h.DATA_SPRZEDAZY);
    d.BRUTTO_NETTO = h.OBLICZANIE_WG_CEN;
    d.ID_UZYTKOWNIKA = h.SEMAFOR;
    d.TRYBREJESTRACJI = h.TRYBREJESTRACJI;
    d.MARZOWY = h.MARZOWY;
    d.ID_DOKUMENTU_HANDLOWEGO = h.id();
    const ref id = warehouse::addDocument(db, d);
    giveUsualAddress(db, h, id);
    return id;
}

void giveUsualAddress(Server& db, const Invoice& h, ref document)
{
    const bool atCounter = h.firstSignature == "PR" || h.firstSignature == "PM";
    if (h.sells() && movesGoods(h.TRYBREJESTRACJI) && !atCounter && !warehouse::takesServices(db, readDocument(db, document)))
        db.call("HX_DodajDomDostaweDlaDok", document, +warehouse::ofWarehouse, h.ID_KONTRAHENTA);
}

Document documentFor(Server& db, const Invoice& h, ref place, bool services)
{
    if (h.DOK_KOREKTY) throw Refusal("Do korekty nie można dodawać pozycji!");
    for (const Document& d : documentsOf(db, h.id()))
        if (d.FLAGA_STANU == added && d.ID_MAGAZYNU == place && warehouse::takesServices(db, d) == services) return d;
    ref id = addDocumentLike(db, h, place, services);
    updateRow(db, headers, id, {{"ID_DOKUMENTU_HANDLOWEGO", h.id()}});
    return readDocument(db, id);
}

// What an advance invoice took from an order is realized when the goods are issued.
void copyPositions(Server& db, ref source, const DocumentChoice& into)
{
    for (const Sold& p : readAll<Sold>(db,
                                       "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO o cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p"
                                       " on p.ID_POZ_DOK_MAG = coalesce(o.ID_OST_KOREKTY, o.ID_POZ_DOK_MAG)"
                                       " cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU"
                                       " where o.ID_DOK_HANDLOWEGO = {} and p.ILOSC > 0 order by o.ID_POZ_DOK_MAG",
                                       source)) {
        const Document d = into(p.warehouse, p.service);
        warehouse::copyAddress(db, p.document, d);
        const ref ordered = anyRow(db, "from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}", p.ordered) ? p.ordered : ref();
        const ref id = warehouse::copyPosition(db, d, p.id, Copied::sameSale, [&](warehouse::NewPosition& terms) {
            if (d.TRYBREJESTRACJI == ordinary) terms.ordered = ordered;
        });
        if (ordered && d.TRYBREJESTRACJI == advance) updateRow(db, positions, id, {{"ID_POZ_ZAM_ZAL", ordered}});
    }
}

ref copyPosition(Server& db, const Invoice& h, ref position, Copied as)
{
    const auto place = readOne<Place>(db,
                                      "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join ARTYKUL a on a.ID_ARTYKULU = p.ID_ARTYKULU"
                                      " where p.ID_POZ_DOK_MAG = {}",
                                      position);
    if (!place) throw Refusal("Nie znaleziono pozycji dokumentu!");
    const Document d = documentFor(db, h, place->warehouse, place->service);
    warehouse::copyAddress(db, place->document, d);
    return warehouse::copyPosition(db, d, position, as);
}

std::string takingDiscount(Server& db, ref company)
{
    std::string rows = " and coalesce(p.ID_OST_KOREKTY, p.ID_POZ_DOK_MAG) = p.ID_POZ_DOK_MAG"
                       " and (p.POZ_KOREKTY is null or p.RODZAJ_POZYCJI = 'P') and "
                       + prices::takesDocumentDiscount(db, company);
    const std::string fromOrders = companySetting(db, company, "RabatDokHZam");
    if (!same(fromOrders, "Tak"))
        rows += sqlText(" and (coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) is null or ({} and p.RABAT = 0))", same(fromOrders, "Nie"));
    return rows;
}

std::string shareOfDiscount(const std::string& percent, decimal threshold)
{
    const std::string share = "iif(p.RODZAJ_POZYCJI = 'R' and coalesce(p.ID_POZ_ZAM, p.ID_POZ_ZAM_ZAL) is not null and " + percent
                              + " in (p.RABAT, (select k.DOMYSLNY_RABAT from DOKUMENT_MAGAZYNOWY d left join DOKUMENT_HANDLOWY h"
                                " on h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO cross join KONTRAHENT k"
                                " on k.ID_KONTRAHENTA = coalesce(h.ID_KONTRAHENTA, d.ID_KONTRAHENTA)"
                                " where d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO)), 0, "
                              + percent + ")";
    return threshold == 0 ? share : sqlText("round({} + (1 + {} / 100.0) * ", threshold, threshold) + share + ", 2)";
}

std::int64_t giveDiscount(Server& db, ref company, const std::string& chosen, decimal percent, decimal threshold)
{
    if (percent < -100) throw Refusal("Rabat nie może przekraczać 100%!");
    return db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set RABAT2 = " + shareOfDiscount(sqlText("{}", percent), threshold)
                      + " where " + chosen + takingDiscount(db, company));
}

static void refuseCorrection(const Invoice& h)
{
    if (h.DOK_KOREKTY) throw Refusal("Korekta obejmuje tylko dokumenty magazynowe korygowanego dokumentu!");
}

// What was agreed at the issue stays: an invoice without a discount takes over that of its first document. Beside positions that have
// another it becomes part of each position's own.
static void takeOverDiscount(Server& db, const Invoice& h, const Document& d)
{
    const std::string discounted = " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and RABAT2 <> 0";
    if (d.DOK_KOREKTY || !anyRow(db, discounted, d.id()) || !anyRow(db, "from DOKUMENT_HANDLOWY" + h.where() + " and NARZUT_RABAT = 0"))
        return;
    const std::string taking = sqlText("from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_DOK_HANDLOWEGO = {} and ", h.id())
                               + prices::takesDocumentDiscount(db, h.ID_FIRMY);
    const auto given = db.select<decimal>("select distinct p.RABAT2 " + taking + " and p.RABAT2 <> 0");
    if (given.size() == 1) {
        const decimal shared = std::get<0>(given[0]);
        if (!anyRow(db, taking + " and p.RABAT2 <> " + shareOfDiscount(sqlText("{}", shared))))
            return updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"NARZUT_RABAT", shared}});
    }
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set RABAT = round(RABAT + RABAT2 + RABAT * RABAT2 / 100.0, 2), RABAT2 = 0"
               " where ID_DOK_MAGAZYNOWEGO = {} and RABAT2 <> 0",
               d.id());
}

// A price that was agreed in the invoice's currency stands, and the base price follows it. What an earlier invoice has left in another
// currency, or at its rate, was not agreed.
static void convertPrices(Server& db, const Invoice& h, const Document& d)
{
    if (h.costRate <= 0) throw Refusal("Kurs waluty musi być większy od zera!");
    const std::string agreed = sqlText(
        "p.CENA_NETTO_WAL <> 0 and {} is (select coalesce(nullif(d.SYM_WAL_DM, ''), z.SYM_WAL) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO f"
        " cross join DOKUMENT_MAGAZYNOWY d on d.ID_DOK_MAGAZYNOWEGO = f.ID_DOK_MAGAZYNOWEGO"
        " left join POZYCJA_ZAMOWIENIA o on o.ID_POZYCJI_ZAMOWIENIA = f.ID_POZ_ZAM"
        " left join ZAMOWIENIE z on z.ID_ZAMOWIENIA = o.ID_ZAMOWIENIA where f.ID_POZ_DOK_MAG = p.ID_POZ_ORYGINALNEJ)",
        h.currency());
    const std::string update = "update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set ",
                      ofDocument = sqlText(" where ID_DOK_MAGAZYNOWEGO = {} and ", d.id());
    db.execute(update + "CENA_NETTO = round(CENA_NETTO_WAL * {}, 2), CENA_BRUTTO = round(CENA_BRUTTO_WAL * {}, 2)" + ofDocument + agreed,
               h.costRate, h.costRate);
    const int places = h.sells() ? 2 : 4;
    db.execute(update + "CENA_NETTO_WAL = round(CENA_NETTO * {}, {}), CENA_BRUTTO_WAL = round(CENA_BRUTTO * {}, {})" + ofDocument + "not ("
                   + agreed + ")",
               1 / h.costRate, places, 1 / h.costRate, places);
}

void attach(Server& db, const Invoice& h, ref document)
{
    refuseCorrection(h);
    const Document given = readDocument(db, document);
    const Document d = given.isCorrected() ? readDocument(db, given.ID_OST_KOREKTY) : given;
    if (d.FLAGA_STANU == detached && d.ID_DOKUMENTU_HANDLOWEGO == h.id()) {
        takeBack(db, d);
        return warehouse::openWithInvoice(db, readDocument(db, d.id()), h.SEMAFOR);
    }
    refuseUnfit(db, h, d);
    warehouse::openWithInvoice(db, d, h.SEMAFOR);
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_DOKUMENTU_HANDLOWEGO = {} where ID_DOK_MAGAZYNOWEGO = {} or ID_DOK_ORYGINALNEGO = {}",
               h.id(), d.id(), d.ID_DOK_ORYGINALNEGO);
    tiePositions(db, d.id(), h.id(), attached);
    takeOverDiscount(db, h, d);
    takeDemandedVat(db, h, d);
    if (h.DOK_WAL) convertPrices(db, h, d);
    warehouse::presets::declareUnderInvoice(db, d.id());
}

void detach(Server& db, const Invoice& h, ref document)
{
    refuseCorrection(h);
    const Document given = readDocument(db, document);
    const Document d = given.isCorrected() ? readDocument(db, given.ID_OST_KOREKTY) : given;
    if (d.ID_DOKUMENTU_HANDLOWEGO != h.id() || d.FLAGA_STANU != changed || !movesGoods(d.TRYBREJESTRACJI))
        throw Refusal("Dokumentu " + CLIP(d.NUMER) + " nie można odłączyć od tego dokumentu handlowego!");
    warehouse::refuseRepeatedOnInvoice(db, warehouse::idsOfPositions(d.id()));
    undoChange(db, d);
    if (!readDocument(db, d.id()).ID_DOKUMENTU_HANDLOWEGO) return;
    tiePositions(db, d.id(), 0, atRest);
    updateRow(db, headers, d.id(), {{"FLAGA_STANU", detached}, {"SEMAFOR", h.SEMAFOR}});
}

void followLastOfChain(Server& db, const Document& last, ref formerInvoice)
{
    if (last.ID_DOKUMENTU_HANDLOWEGO || !last.DOK_KOREKTY) return;
    for (const Document& d :
         readAll<Document>(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_ORYGINALNEGO = {} and +ID_DOKUMENTU_HANDLOWEGO = {}",
                           last.ID_DOK_ORYGINALNEGO, formerInvoice))
        release(db, d);
}

void keepPositionsOf(Server& db, const Document& d)
{
    const Invoice h = readInvoice(db, d.ID_DOKUMENTU_HANDLOWEGO);
    if (h.isOpen())
        throw Refusal(Refusal::held, "Nie można usunąć dokumentu, ponieważ jego dokument handlowy jest właśnie modyfikowany"
                                         + heldBy(db, h.SEMAFOR) + "!");
    if (!movesGoods(d.TRYBREJESTRACJI))
        throw Refusal("Ten dokument przechowuje tylko pozycje dokumentu handlowego " + CLIP(h.NUMER)
                      + ". Można go usunąć jedynie razem z nim!");
    ref kept = copyRow(db, headers, d.id(),
                       {{"TRYBREJESTRACJI", +nonTurnover},
                        {"AUTONUMER", 0},
                        {"WYROZNIK", ""},
                        {"KOD_KRESKOWY", ""},
                        {"KOSZT_NETTO", 0},
                        {"KOSZT_BRUTTO", 0}});
    updateRow(db, headers, kept, {{"ID_DOK_ORYGINALNEGO", kept}, {"ID_DOK_KORYGOWANEGO", kept}, {"ID_OST_KOREKTY", kept}});
    nameAfterInvoice(db, kept, h);
    for (ref position :
         readIds(db, "select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} order by 1", d.id())) {
        ref id =
            copyRow(db, positions, position,
                    {{"ID_DOK_MAGAZYNOWEGO", kept}, {"TRYBREJESTRACJI", +nonTurnover}, {"POZ_PRZYCHODU_OK", 0}, {"ID_POZ_ZAM", ref()}});
        updateRow(db, positions, id, {{"ID_POZ_ORYGINALNEJ", id}, {"ID_OST_KOREKTY", id}, {"ID_POW_KOREKTY", id}});
        db.execute("update INTER_KOSZT_POZ set ID_POZ_DOK_MAG = {} where ID_POZ_DOK_MAG = {}", id, position);
    }
    db.execute("update INTER_DOK_VAT set ID_DOK_MAGAZYNOWEGO = {}" + h.where() + " and ID_DOK_MAGAZYNOWEGO = {}", kept, d.id());
}

void approveDocuments(Server& db, const Invoice& h, const warehouse::Approval& how)
{
    for (const Document& d : documentsOf(db, h.id())) {
        if (d.FLAGA_STANU == detached) {
            release(db, d);
            followLastOfChain(db, readDocument(db, d.id()), h.id());
        } else if (!d.isOpen()) continue;
        else if (!d.DOK_KOREKTY && !anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {} and ILOSC > 0", d.id()))
            warehouse::deleteDocument(db, d);
        else if (d.FLAGA_STANU == added) approveAdded(db, h, d, how);
        else warehouse::approve(db, d.id(), how);
    }
    if (h.DOK_WAL)
        db.execute("update DOKUMENT_MAGAZYNOWY set SYM_WAL_DM = {}, PRZELICZNIK_WAL_DM = {}" + h.where()
                       + " and SYM_WAL_DM not in ('', {})",
                   h.currency(), h.PRZELICZNIK_WAL, h.currency());
    if (h.ID_FZAL_ORG && h.TRYBREJESTRACJI == ordinary)
        db.execute("update DOKUMENT_MAGAZYNOWY set ID_FZAL_ORG = {}" + h.where(), h.ID_FZAL_ORG);
    db.execute(
        "update HISTORIA_MAGAZYNU set ID_DOK_HANDLOWEGO = {} where ID_DOKUMENTU in (select ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY"
            + h.where() + " and ID_OST_KOREKTY <> ID_DOK_MAGAZYNOWEGO)",
        h.id());
}

void undoEditOfDocuments(Server& db, ref invoice)
{
    // One may use what another has given back.
    for (const Document& d : documentsOf(db, invoice))
        if (d.isOpen()) warehouse::giveBackBeyondCopies(db, d.id());
    for (const Document& d : documentsOf(db, invoice)) {
        if (d.FLAGA_STANU == added) warehouse::deleteDocument(db, d);
        else if (d.FLAGA_STANU == changed) undoChange(db, d);
        else if (d.FLAGA_STANU == detached) takeBack(db, d);
    }
}

void releaseDocuments(Server& db, ref invoice)
{
    for (const Document& d : documentsOf(db, invoice)) {
        if (d.isOpen())
            throw Refusal(Refusal::held,
                          "Nie można usunąć dokumentu handlowego, ponieważ jego dokument magazynowy jest właśnie modyfikowany"
                              + heldBy(db, d.SEMAFOR) + "!");
        release(db, d);
    }
}
}
