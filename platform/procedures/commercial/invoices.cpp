#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/commercial/advances.hpp"
#include "platform/procedures/commercial/costbearers.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/loyalty.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/commercial/receipts.hpp"
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/prices/rates.hpp"
#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/stock.hpp"

namespace invoices {
namespace {
using warehouse::added, warehouse::atRest, warehouse::changed;

constexpr text headers = "DOKUMENT_HANDLOWY";
constexpr int distinguishers = 24;  // class of numbers

// The costs of a purchase with their ties: `prefix` is "" for them, "T_" for their copies.
std::string ofCosts(const std::string& prefix, const Invoice& h)
{
    return " where ID_KOSZTU in (select ID_KOSZTU from " + prefix + "KOSZT_DOK_HANDL" + h.where() + ")";
}

void dropCosts(Server& db, const std::string& prefix, const Invoice& h)
{
    bearers::forgetLeft(db, ofCosts(prefix, h));
    db.execute("delete from " + prefix + "INTER_KOSZT_POZ" + ofCosts(prefix, h));
    db.execute("delete from " + prefix + "KOSZT_DOK_HANDL" + h.where());
}

void copyCosts(Server& db, const std::string& from, const std::string& into, const Invoice& h)
{
    dropCosts(db, into, h);
    copyRows(db, from + "KOSZT_DOK_HANDL", into + "KOSZT_DOK_HANDL", h.where());
    copyRows(db, from + "INTER_KOSZT_POZ", into + "INTER_KOSZT_POZ", ofCosts(from, h));
}

void dropCopies(Server& db, const Invoice& h)
{
    dropCosts(db, "T_", h);
    vat::dropCopies(db, h);
    db.execute("delete from T_DOKUMENT_HANDLOWY" + h.where());
}

// Its corrections count from what it was. Its own warehouse documents stay shut, so an open one is new.
void refuseChangedAmounts(Server& db, const Invoice& h)
{
    const auto differ = [&](const std::string& columns, const std::string& table) {
        const std::string rows = table + h.where() + " order by 1";
        return db.run("select " + columns + " from " + rows).rows != db.run("select " + columns + " from T_" + rows).rows;
    };
    const warehouse::Totals now = vat::sumOf(vat::entriesOf(db, h));
    if (anyRow(db, "from DOKUMENT_MAGAZYNOWY" + h.where() + " and +FLAGA_STANU <> EditState::atRest")
        || !anyRow(db, "from T_DOKUMENT_HANDLOWY" + h.where() + " and WARTOSC_NETTO = {} and WARTOSC_BRUTTO = {}", now.base.net,
                   now.base.gross)
        || differ("OBLICZANIE_WG_CEN, DOK_WAL, PRZELICZNIK_WAL, ID_KONTRAHENTA", "DOKUMENT_HANDLOWY")
        || differ("ID_KOSZTU, ILOSC, KOD_VAT, WARTOSC_NETTO, WARTOSC_BRUTTO, BEZ_WPLYWU_NA_VAT, ID_PLATNIKA", "KOSZT_DOK_HANDL"))
        throw Refusal(onlyDescription);
}

bool issuesCount(Server& db, ref company) { return same(companySetting(db, company, "WliczajWZDoLimitu"), "Tak"); }

// Without a day nobody counts as overdue.
void refuseBeyondCredit(Server& db, const Invoice& h, date day)
{
    const auto gross = db.value<decimal>("select WARTOSC_BRUTTO from DOKUMENT_HANDLOWY" + h.where());
    if (db.value<decimal>("select dbo.HX_Func_PodajLimitKontrDoWykorz({}, {}, 2, {}, {}, {})", h.payer, h.id(), gross, day,
                          issuesCount(db, h.ID_FIRMY))
        <= 0)
        throw Refusal("Przekroczono limit kupiecki!|Sprzedaż zablokowana!");
}

// Of its goods and of their tax.
std::vector<std::tuple<date, decimal>> ratesOf(Server& db, const Invoice& h, const std::string& header, const std::string& vatRegister)
{
    return db.select<date, decimal>("select DATA_KURS_WAL_PZ, PRZELICZNIK_WAL_PZ from " + header + h.where()
                                    + " union select DATA_KURS_WAL, PRZELICZNIK_WAL from " + vatRegister + h.where());
}

void forgetTypedRates(Server& db, const Invoice& h, const std::string& header, const std::string& vatRegister)
{
    for (auto [day, rate] : ratesOf(db, h, header, vatRegister)) prices::forgetTypedRate(db, h.currency(), day, rate);
}

// A rate typed for a day that has none serves the next documents too, and goes again when this one turns out to have been mistyped.
void keepTypedRates(Server& db, const Invoice& h)
{
    if (!h.DOK_WAL || h.DOK_KOREKTY || !h.isRegistered()) return;
    forgetTypedRates(db, h, "T_DOKUMENT_HANDLOWY", "VAT_PRZED_ZMIANA");
    for (auto [day, rate] : ratesOf(db, h, "DOKUMENT_HANDLOWY", "INTER_DOK_VAT")) prices::keepTypedRate(db, h.currency(), day, rate);
}

void finish(Server& db, Invoice h, ref user)
{
    if (h.DOK_WAL && (h.SYM_WAL.blank() || h.PRZELICZNIK_WAL <= 0)) throw Refusal("Dokument walutowy musi mieć walutę i kurs!");
    advances::joinChain(db, h);
    const decimal amount = h.ownGross;
    payments::recordLinked(db, h);
    if (h.inCorrectionChain() && h.ownGross != amount) throw Refusal(onlyDescription);
    bearers::forgetLeft(db, ofCosts("", h));
    if (!h.DOK_KOREKTY) db.execute("delete from KOSZT_DOK_HANDL" + h.where() + " and ILOSC = 0");
    updateRow(db, headers, h.id(), {{"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}, {"DOK_HANDLOWY", h.isRegistered()}});
    h.FLAGA_STANU = atRest;
    vat::store(db, h, vat::entriesOf(db, h));
    keepTypedRates(db, h);
    payments::settle(db, h);
    settlements::lapseDeposits(db, h.id());
    loyalty::follow(db, h);
    dropCopies(db, h);
    orders::endRealizations(db, user);
}

// An ordinary sale took place on the day of its latest tax point, whoever has moved that.
void followTaxPoints(Server& db, const Invoice& h)
{
    if (!h.sells() || h.TRYBREJESTRACJI != ordinary || h.signature == "FUE" || h.inCorrectionChain() || h.FISKALNY_OK) return;
    const std::vector<vat::TaxPoint> points = vat::taxPointsOf(db, h);
    if (!points.empty() && points.back().day != h.DATA_SPRZEDAZY)
        updateRow(db, headers, h.id(), {{"DATA_SPRZEDAZY", points.back().day}, {"DATA_WPLYWU", points.back().day}});
}
}

bool needsCredit(Server& db, const Invoice& h)
{
    constexpr text card = "karta kredytowa";
    if (!h.sells() || !h.hasSettlement() || h.DOK_KOREKTY || h.TRYBREJESTRACJI != ordinary) return false;
    const bool atOnce = h.TERMIN_PLAT <= std::max(h.DATA_WYSTAWIENIA, h.DATA_SPRZEDAZY)
                        && settlements::meansOf(db, h.ID_FIRMY, h.FORMA_PLATNOSCI) != settlements::Means::later;
    return same(companySetting(db, h.ID_FIRMY, "LimitGotowka0Dni"), "Tak") || (!atOnce && h.FORMA_PLATNOSCI != card);
}

Invoice readInvoice(Server& db, ref id)
{
    auto found = readOne<Invoice>(db, "from DOKUMENT_HANDLOWY h where ID_DOKUMENTU_HANDLOWEGO = {}", id);
    if (!found) throw Refusal("Nie znaleziono dokumentu handlowego!");
    return *found;
}

Invoice openInvoice(Server& db, ref id, ref user)
{
    Invoice h = readInvoice(db, id);
    if (!h.isOpen()) throw Refusal("Dokument handlowy " + documentName(db, headers, id) + " nie jest otwarty do edycji!");
    warehouse::refuseForeignLock(db, h.SEMAFOR, user);
    holdHere(db, headers, id);
    return h;
}

ref add(Server& db, const NewInvoice& n)
{
    auto type = db.select<ref, Text<2>, Text<6>, Text<5>>(
        "select t.ID_FIRMY, t.TYP_DOKUMENTU, t.SUMOWANIE, t.SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO t"
        " join MAGAZYN m on m.ID_FIRMY = t.ID_FIRMY where t.ID_TYPU = {} and m.ID_MAGAZYNU = {}",
        n.type, n.warehouse);
    if (type.empty()) throw Refusal("Nie znaleziono typu dokumentu handlowego w firmie tego magazynu!");
    if (!n.user) throw Refusal("Nie podano użytkownika wystawiającego dokument!");
    auto& [company, kind, mode, signature] = type[0];
    ref payer = db.value<ref>("select coalesce(ID_PLATNIKA, ID_KONTRAHENTA) from KONTRAHENT where ID_KONTRAHENTA = {}", n.contractor);
    ref id = insertRow(db, headers,
                       {
                           {"ID_FIRMY", company},
                           {"ID_MAGAZYNU", n.warehouse},
                           {"ID_TYPU", n.type},
                           {"TYP_DOKUMENTU", CLIP(kind).ends_with('z') ? "z" : "s"},
                           {"OBLICZANIE_WG_CEN", isGross(mode) ? "Brutto" : "Netto"},
                           {"MARZOWY", signature == "FM" || signature == "PM"},
                           {"DATA_WYSTAWIENIA", n.day},
                           {"DATA_SPRZEDAZY", n.day},
                           {"DATA_WPLYWU", n.day},
                           {"DATA_OTRZYMANIA", n.day},
                           {"TERMIN_PLAT", n.day},
                           {"ID_KONTRAHENTA", n.contractor},
                           {"ID_PLATNIKA", payer},
                           {"MIEJSCE", CLIP(n.place)},
                           {"ID_UZYTKOWNIKA", n.user},
                           {"FLAGA_STANU", +added},
                           {"SEMAFOR", n.user},
                       });
    updateRow(db, headers, id, {{"ID_DOK_ORYGINALNEGO", id}, {"ID_OST_KOREKTY", id}});
    if (readInvoice(db, id).sells())  // as the firm is taxed, and as the buyer belongs to it
        db.execute("update DOKUMENT_HANDLOWY set (MP, METODA_KASOWA) = (select MP, METODA_KASOWA from FIRMA where ID_FIRMY = {}),"
                   " WEWNETRZNY = (select WEWNETRZNY from KONTRAHENT where ID_KONTRAHENTA = {}) where ID_DOKUMENTU_HANDLOWEGO = {}",
                   company, n.contractor, id);
    return id;
}

void giveNumber(Server& db, ref invoice, const numbering::Format& format, text typed)
{
    const Invoice h = readInvoice(db, invoice);
    if (format.mode == numbering::automatic) {
        numbering::Number number = numbering::take(db, h.subject(), format);
        updateRow(db, headers, invoice, {{"NUMER", number.shown}, {"AUTONUMER", number.figure}});
    } else renumberByHand(db, invoice, typed);
    if (h.sells() || !anyRow(db, "from DOKUMENT_HANDLOWY" + h.where() + " and WYROZNIK in ('', {})", numbering::pending)) return;
    numbering::Number distinguisher = numbering::take(db, h.subject(distinguishers));
    updateRow(db, headers, invoice, {{"WYROZNIK", Text<20>(distinguisher.figure ? distinguisher.shown : "")}});
}

void renumberByHand(Server& db, ref invoice, text number)
{
    const Invoice h = readInvoice(db, invoice);
    if (CLIP(number).empty() || same(number, numbering::pending)) throw Refusal("Numer dokumentu nie może być pusty!");
    numbering::refuseTaken(db, h.subject(), number, invoice, h.sells() ? ref() : h.ID_KONTRAHENTA);
    updateRow(db, headers, invoice, {{"NUMER", CLIP(number)}});
}

void beginChange(Server& db, ref invoice, ref user)
{
    Invoice h = readInvoice(db, invoice);
    warehouse::refuseForeignLock(db, h.SEMAFOR, user);
    if (h.FISKALNY_OK)
        throw Refusal(refusals::descriptive, "Nie można zmienić dokumentu powiązanego z zafiskalizowanym dokumentem handlowym!");
    if (h.DOK_WAL) throw Refusal(refusals::descriptive, "Nie można zmienić dokumentu powiązanego z walutowym dokumentem handlowym!");
    if (h.inCorrectionChain())
        throw Refusal(refusals::descriptive, "Nie można zmienić dokumentu, ponieważ istnieją korekty do jego dokumentu handlowego!");
    lock(db, invoice, user);
}

void lock(Server& db, ref invoice, ref user)
{
    Invoice h = readInvoice(db, invoice);
    warehouse::refuseForeignLock(db, h.SEMAFOR, user);
    if (!user) throw Refusal("Nie podano użytkownika zmieniającego dokument!");
    if (h.SEMAFOR || h.isOpen())
        throw Refusal(Refusal::held, "Dokument handlowy " + documentName(db, headers, invoice) + " jest już otwarty do edycji"
                                         + heldBy(db, h.SEMAFOR) + "!");
    // A correction counts from what its chain has booked, which an edit rewrites as it goes.
    if (h.inCorrectionChain())
        for (const ref holder :
             readIds(db, "select SEMAFOR from DOKUMENT_HANDLOWY where ID_DOK_ORYGINALNEGO = {} and +FLAGA_STANU <> EditState::atRest",
                     h.ID_DOK_ORYGINALNEGO))
            throw Refusal(Refusal::held, (h.DOK_KOREKTY ? "Korygowany dokument jest właśnie modyfikowany"
                                                        : "Korekta tego dokumentu jest właśnie modyfikowana")
                                             + heldBy(db, holder) + "!");
    if (!advances::isLast(h)) throw Refusal(refusals::descriptive, "Zmienić można tylko ostatnią fakturę zaliczkową!");
    copyRows(db, "DOKUMENT_HANDLOWY", "T_DOKUMENT_HANDLOWY", h.where());
    loyalty::noteTerms(db, h);
    copyCosts(db, "", "T_", h);
    vat::makeCopy(db, h);
    prepayments::beginEdit(db, invoice);
    updateRow(db, headers, invoice, {{"FLAGA_STANU", +changed}, {"SEMAFOR", user}});
}

void cancelChange(Server& db, ref invoice)
{
    const Invoice h = readInvoice(db, invoice);
    if (h.FLAGA_STANU != changed) return;
    undoEditOfDocuments(db, invoice);
    collector::endEdit(db, {"ID_DOKUMENTU_HANDLOWEGO", invoice}, false);
    // What is written meanwhile from outside the edit stays.
    std::string columns = columnsOf(headers, {"ID_DOKUMENTU_HANDLOWEGO", "ID_ETYKIETY", "KONTRAHENT", "PLATNIK", "PRACOWNIK", "ID_FZAL_OST",
                                              "ID_OST_KOREKTY", "FISKALNY_OK"});
    db.execute("update DOKUMENT_HANDLOWY set (" + columns + ") = (select " + columns + " from T_DOKUMENT_HANDLOWY" + h.where() + ")"
               + h.where());
    copyCosts(db, "T_", "", h);
    vat::putCopyBack(db, readInvoice(db, invoice));
    prepayments::cancelEdit(db, invoice);
    dropCopies(db, h);
    orders::endRealizations(db, h.SEMAFOR);
}

void approve(Server& db, ref invoice, const warehouse::Approval& how)
{
    const Invoice h = readInvoice(db, invoice);
    db.commitDurably();
    if (h.inCorrectionChain() && !h.DOK_KOREKTY) refuseChangedAmounts(db, h);
    vat::fixTaxPoints(db, h);
    warehouse::Approval ofDocuments = how;
    ofDocuments.passesBlocks |= h.isFinal();  // its advances have sold the goods
    const bool onCredit = !how.limitLifted && !ofDocuments.passesBlocks && h.FLAGA_STANU == added && needsCredit(db, h);
    const CreditCheck credit = onCredit ? creditCheck(db, invoice, h.payer) : CreditCheck::none;  // later all goods look new
    approveDocuments(db, h, ofDocuments);
    followTaxPoints(db, h);
    receipts::refuseDisagreement(db, h);
    finish(db, h, h.SEMAFOR);
    collector::endEdit(db, {"ID_DOKUMENTU_HANDLOWEGO", invoice}, true);
    if (credit != CreditCheck::none) refuseBeyondCredit(db, h, credit == CreditCheck::whole ? h.DATA_SPRZEDAZY : date());
    db.run(call(HX_ZapiszDoLogu{.company = h.ID_FIRMY,
                                .warehouse = h.ID_MAGAZYNU,
                                .user = h.SEMAFOR,
                                .row = invoice,
                                .table = headers,
                                .request = h.FLAGA_STANU,
                                .label = h.NUMER,
                                .description = "Zatwierdzenie"}));
}

CreditCheck creditCheck(Server& db, ref invoice, ref payer)
{
    const auto anyGoods = [&](const std::string& which) {
        return anyRow(db,
                      "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p left join T_POZYCJA_MAG t on t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG"
                      " where p.ID_DOK_HANDLOWEGO = {}"
                          + which,
                      invoice);
    };
    const auto company =
        db.value<ref>("select ID_FIRMY from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {} and FLAGA_STANU = {}", invoice, +added);
    if (!company || !anyGoods("") || anyGoods(" and p.ILOSC > coalesce(t.ILOSC, 0)")) return CreditCheck::whole;
    const bool asks =
        !issuesCount(db, company) && !anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and BLOKOWANIE = Kontrahent::blocked", payer);
    return asks ? CreditCheck::limit : CreditCheck::none;
}

void approveWithDocument(Server& db, ref invoice, bool limitLifted)
{
    const Invoice h = readInvoice(db, invoice);
    if (h.NUMER.blank() || anyRow(db, "from DOKUMENT_MAGAZYNOWY" + h.where() + " and +SEMAFOR is not null"))
        throw Refusal("Dokument należy do otwartego dokumentu handlowego. Proszę zatwierdzić go z listy dokumentów handlowych!");
    if (!anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {}", invoice))
        throw Refusal("Dokument handlowy " + CLIP(h.NUMER) + " nie zawiera żadnej pozycji!");  // only its own form knows who may do that
    approve(db, invoice, {.limitLifted = limitLifted});
}

void remove(Server& db, ref invoice, ref user)
{
    const Invoice h = readInvoice(db, invoice);
    warehouse::refuseForeignLock(db, h.SEMAFOR, user);
    if (h.FISKALNY_OK) throw Refusal("Usunięcie dokumentu FISKALNEGO nie jest możliwe!");
    if (h.inCorrectionChain()) throw Refusal("Nie można usunąć dokumentu handlowego, ponieważ istnieją korekty do tego dokumentu!");
    if (h.FLAGA_STANU == changed)
        throw Refusal(Refusal::held,
                      "Nie można usunąć dokumentu handlowego, ponieważ jest właśnie modyfikowany" + heldBy(db, h.SEMAFOR) + "!");
    if (h.FLAGA_STANU == added) undoEditOfDocuments(db, invoice);
    else {
        warehouse::refuseRepeatedOnInvoice(
            db, sqlText("(select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_HANDLOWEGO = {})", invoice));
        advances::leaveChain(db, h);
    }
    collector::endEdit(db, {"ID_DOKUMENTU_HANDLOWEGO", invoice}, false);
    releaseDocuments(db, invoice);
    forgetObject(db, MarkKind::commercialDocuments, invoice);
    if (h.TRYBREJESTRACJI == pattern) {  // the next document may get its id
        db.execute("delete from TORVAN_LISTY_SZABLONOW_DOKSER where ID_SZABLONU = {}", invoice);
        db.execute("update DOKUMENT_HANDLOWY set ID_SZABDOKSER = null where ID_SZABDOKSER = {}", invoice);
    }
    prepayments::releaseAll(db, invoice);
    prepayments::removeSettlements(db, invoice);
    settlements::restoreDeposits(db, invoice);
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_FAKTURY_RO = 0 where ID_FAKTURY_RO and ID_FAKTURY_RO = {}", invoice);
    loyalty::remove(db, invoice);
    if (h.DOK_WAL && h.FLAGA_STANU == atRest) forgetTypedRates(db, h, "DOKUMENT_HANDLOWY", "INTER_DOK_VAT");
    vat::remove(db, h);
    dropCosts(db, "", h);
    db.execute("delete from ZAPLATA_WIELO_WAL" + h.where());
    db.execute("delete from DOKUMENT_HANDLOWY" + h.where());
    numbering::giveBack(db, h.subject(), h.AUTONUMER);
    orders::endRealizations(db, h.SEMAFOR);
}
}
