#include "platform/procedures/warehouse/documents.hpp"
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/commercial/costbearers.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/documentnames.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/refusals.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/orders/reservations.hpp"
#include "platform/procedures/prices/prices.hpp"
#include "platform/procedures/rights/rights.hpp"
#include "platform/procedures/sessions/unsaved.hpp"
#include "platform/procedures/settlements/prepayments.hpp"
#include "platform/procedures/shipping/address.hpp"
#include "platform/procedures/shipping/excise.hpp"
#include "platform/procedures/warehouse/admission.hpp"
#include "platform/procedures/warehouse/clearance.hpp"
#include "platform/procedures/warehouse/costs.hpp"
#include "platform/procedures/warehouse/header.hpp"
#include "platform/procedures/warehouse/pieces.hpp"
#include "platform/procedures/warehouse/presets.hpp"
#include "platform/procedures/warehouse/stock.hpp"
#include "platform/procedures/warehouse/transfers.hpp"
#include "platform/tables/blokada.hpp"

namespace warehouse {
namespace {
constexpr text headers = "DOKUMENT_MAGAZYNOWY", positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

void dropCopies(Server& db, ref document)
{
    db.execute("delete from T_TABELA_POWIAZAN_POZYCJI where ID_POZ_DOK_ROZCH in " + idsOfPositions(document));
    db.execute("delete from T_POZYCJA_MAG where ID_DOK_MAGAZYNOWEGO = {}", document);
    db.execute("delete from T_DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", document);
    db.execute("delete from T_DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", document);
}

// What only another contractor of the open document would ask for.
void forgetFormerContractors(Server& db, ref document)
{
    shipping::endEdit(db, shipping::ofDocument, document);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set WPISANE = 0 where ID_DOK_MAGAZYNOWEGO = {} and WPISANE <> 0", document);
}

void endEditOfCodes(Server& db, ref document, bool approved)
{
    codes::endEdit(db, "ID_POZYCJI_DOK_MAG in " + idsOfPositions(document), approved);
}

// What other documents write meanwhile is not the edit's to take back.
void putCopiesBack(Server& db, ref document)
{
    std::string ofPosition = columnsOf(positions, {"ID_POZ_DOK_MAG", "WYDANO", "ZAREZERWOWANO", "ID_POZ_OBROTOWEJ"});
    std::string copied = sqlText("(select ID_POZ_DOK_MAG from T_POZYCJA_MAG where ID_DOK_MAGAZYNOWEGO = {})", document);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = 0 where ID_DOK_MAGAZYNOWEGO = {} and ID_POZ_DOK_MAG not in " + copied,
               document);
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set (" + ofPosition + ") = (select " + ofPosition
               + " from T_POZYCJA_MAG t where t.ID_POZ_DOK_MAG = p.ID_POZ_DOK_MAG) where ID_POZ_DOK_MAG in " + copied);
    std::string ofHeader = columnsOf(headers, {"ID_DOK_MAGAZYNOWEGO", "KONTRAHENT", "ID_MM", "ID_RO", "ID_FAKTURY_RO", "ID_ETYKIETY"});
    db.execute("update DOKUMENT_MAGAZYNOWY set (" + ofHeader + ") = (select " + ofHeader
                   + " from T_DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}) where ID_DOK_MAGAZYNOWEGO = {}",
               document, document);
    putAddressBack(db, sqlText(" where ID_DOK_MAGAZYNOWEGO = {}", document));
}

// The invoice has sold what the RO lent, and stands in for its deposit.
void refuseInvoicedPackaging(Server& db, const Document& d)
{
    if (d.RODZAJ_DOKUMENTU == "RO" && anyRow(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and ID_FAKTURY_RO", d.id()))
        throw Refusal("Nie można zmienić ani usunąć dokumentu " + CLIP(d.NUMER) + ", ponieważ jego opakowania zostały zafakturowane!");
}

bool isTakenUp(Server& db, const Document& d)
{
    return d.FLAGA_STANU == changed && d.ID_DOKUMENTU_HANDLOWEGO
           && anyRow(db, "from T_DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {} and ID_DOKUMENTU_HANDLOWEGO is not {}", d.id(),
                     d.ID_DOKUMENTU_HANDLOWEGO);
}

// The rights to its invoice and to corrections govern it too, until somebody blocks or posts it.
bool goesWithInvoice(Server& db, const Document& d)
{
    return d.ID_DOKUMENTU_HANDLOWEGO
           && (takesServices(db, d)
               || (may("KorDokHandl")
                   && anyRow(db, "from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {} and DOK_KOREKTY = 1",
                             d.ID_DOKUMENTU_HANDLOWEGO)));
}

// None for who may change all.
std::vector<Document> governedDocumentsOf(Server& db, const std::string& positions)
{
    if (mayEverywhere(rightTo(Action::change, DocumentFamily::warehouse))) return {};
    return readAll<Document>(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO in (select p.ID_DOK_MAGAZYNOWEGO"
                                 " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where "
                                     + positions + ")");
}

void refuseDisposed(Server& db, const std::string& condition, text refusal)
{
    if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where (WYDANO > 0 or ZAREZERWOWANO > 0) and " + condition)) throw Refusal(refusal);
}
}

Document readDocument(Server& db, ref id)
{
    auto found = readOne<Document>(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", id);
    if (!found) throw Refusal("Nie znaleziono dokumentu magazynowego. Mógł zostać usunięty przez innego użytkownika!");
    return *found;
}

void demand(Server& db, Action action, const Document& d)
{
    if (d.TRYBREJESTRACJI != ordinary && d.TRYBREJESTRACJI != deferred) return;
    const bool ownNew = d.FLAGA_STANU == added && d.SEMAFOR == userAtWork(), adding = action == Action::add || ownNew;
    // Who may add issues may correct them.
    const bool corrects = adding && d.DOK_KOREKTY && !d.ID_DOKUMENTU_HANDLOWEGO;
    const Governed document{.family = DocumentFamily::warehouse,
                            .id = d.id(),
                            .number = CLIP(d.NUMER),
                            .warehouse = d.ID_MAGAZYNU,
                            .type = corrects ? readDocument(db, d.ID_DOK_ORYGINALNEGO).ID_TYPU : d.ID_TYPU,
                            .author = d.ID_UZYTKOWNIKA,
                            .blocked = d.DOK_ZABLOKOWANY == 1,
                            .posted = d.DOK_ZAKSIEGOWANY == 1,
                            .beingAdded = ownNew};
    const bool open = !document.blocked && !document.posted;
    if (may(action, document) || (open && goesWithInvoice(db, d))) return;
    ::demand(action, document);
}

void demandChange(Server& db, const std::string& positions)
{
    for (const Document& d : governedDocumentsOf(db, positions)) demand(db, Action::change, d);
}

void demandPricing(Server& db, const std::string& positions)
{
    for (const Document& d : governedDocumentsOf(db, positions))
        if (!isTakenUp(db, d)) demand(db, Action::change, d);
}

Document heldDocument(Server& db, ref id, ref user)
{
    Document d = readDocument(db, id);
    if (!d.isOpen()) throw Refusal("Dokument " + documentName(db, headers, id) + " nie jest otwarty do edycji!");
    refuseForeignLock(db, d.SEMAFOR, user);
    holdHere(db, headers, id);
    return d;
}

Document openDocument(Server& db, ref id, ref user)
{
    const Document d = heldDocument(db, id, user);
    demand(db, Action::change, d);
    return d;
}

Document openDocumentOf(Server& db, ref position)
{
    ref id = db.value<ref>("select ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}", position);
    if (!id) throw Refusal("Nie znaleziono pozycji dokumentu!");
    const Document d = heldDocument(db, id);
    if (!isTakenUp(db, d)) demand(db, Action::change, d);
    return d;
}

std::vector<Document> markedDocuments(Server& db, int marks, ref user)
{
    auto all = readAll<Document>(db, "from DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO in " + marked(marks, user) + " order by 1");
    if (all.empty()) throw Refusal("Nie zaznaczono żadnego dokumentu!");
    for (const Document& d : all)
        if (d.FLAGA_STANU != atRest)
            throw Refusal(Refusal::held,
                          "Dokument " + documentName(db, headers, d.id()) + " nie jest zatwierdzony" + heldBy(db, d.SEMAFOR) + "!");
    return all;
}

void refuseForeignLock(Server& db, ref holder, ref user)
{
    if (holder && user && holder != user)
        throw Refusal(Refusal::held, "Dokument jest modyfikowany przez innego użytkownika" + heldBy(db, holder) + "!");
}

void refuseSuspended(Server& db, const Document& d)
{
    if (d.isOpen() && d.ID_DOKUMENTU_HANDLOWEGO && anyRow(db, "where " + isSuspendedReceipt("{}"), d.ID_DOKUMENTU_HANDLOWEGO))
        throw Refusal(waitsAtTheDesk);
}

std::string positionsOf(int family, ref document)
{
    if (!document) throw Refusal("Nie podano dokumentu!");
    return sqlText(family == ofWarehouse ? "p.ID_DOK_MAGAZYNOWEGO = {}" : "p.ID_DOK_HANDLOWEGO = {}", document);
}

std::string articleName(Server& db, ref article)
{
    return CLIP(db.value<std::string>("select NAZWA from ARTYKUL where ID_ARTYKULU = {}", article));
}

std::string idsOfPositions(ref document)
{
    return sqlText("(select ID_POZ_DOK_MAG from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_DOK_MAGAZYNOWEGO = {})", document);
}

bool takesServices(Server& db, ref type)
{
    return anyRow(db, "from TYP_DOKUMENTU_MAGAZYNOWEGO y where y.ID_TYPU = {} and " TAKES_SERVICES, type);
}

bool takesServices(Server& db, const Document& d)
{
    if (d.DOK_KOREKTY) return takesServices(db, readDocument(db, d.ID_DOK_ORYGINALNEGO));
    return takesServices(db, d.ID_TYPU);
}

Document headerOfType(Server& db, ref type)
{
    auto found = db.select<ref, Text<20>, Text<1>, Text<10>>(
        "select ID_FIRMY, RODZAJ, WYCENA, SUMOWANIE from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_TYPU = {}", type);
    if (found.empty()) throw Refusal("Nie znaleziono typu dokumentu magazynowego!");
    auto& [company, kind, valuation, mode] = found[0];
    Document d;
    d.ID_FIRMY = company;
    d.ID_TYPU = type;
    d.RODZAJ_DOKUMENTU = kind == "Przychód" || kind == "Zakup usług" ? "PZ"
                         : kind == "Opakowanie"                      ? "RO"
                         : kind == "MW"                              ? "MW"
                         : kind == "MP"                              ? "MP"
                                                                     : "WZ";
    d.ROZCHOD = d.RODZAJ_DOKUMENTU != "PZ" && d.RODZAJ_DOKUMENTU != "MP";
    d.PRZYCHOD = !d.ROZCHOD || d.RODZAJ_DOKUMENTU == "RO";
    d.WYCENA = valuation.blank() ? "S" : valuation;
    d.BRUTTO_NETTO = mode.blank() ? "Netto" : mode;
    return d;
}

ref typeWithSignature(Server& db, ref company, text signature)
{
    ref type = db.value<ref>("select ID_TYPU from TYP_DOKUMENTU_MAGAZYNOWEGO where ID_FIRMY = {} and SYGNATURA = {}", company, signature);
    if (!type) throw Refusal("W firmie nie zdefiniowano typu dokumentu " + std::string(signature) + "!");
    return type;
}

ref addDocument(Server& db, const Document& header)
{
    demand(db, Action::add, header);
    return addConsequence(db, header);
}

ref addConsequence(Server& db, const Document& d)
{
    ref company = db.value<ref>("select ID_FIRMY from MAGAZYN where ID_MAGAZYNU = {}", d.ID_MAGAZYNU);
    if (!company) throw Refusal("Nie znaleziono magazynu!");
    if (!d.ID_UZYTKOWNIKA) throw Refusal("Nie podano użytkownika wystawiającego dokument!");
    ref id = insertRow(db, headers,
                       {
                           {"ID_FIRMY", company},
                           {"ID_MAGAZYNU", d.ID_MAGAZYNU},
                           {"ID_MAGAZYNU_DOCELOWEGO", d.ID_MAGAZYNU_DOCELOWEGO},
                           {"ID_KONTRAHENTA", d.ID_KONTRAHENTA},
                           {"ID_TYPU", d.ID_TYPU},
                           {"RODZAJ_DOKUMENTU", CLIP(d.RODZAJ_DOKUMENTU)},
                           {"NUMER", numbering::pending},
                           {"DATA", d.DATA},
                           {"DATA_VAT", d.DATA},
                           {"DATA_DH_WYMAGANA", invoiceDayFor(db, d.ID_TYPU, d.ID_UZYTKOWNIKA, d.DATA)},
                           {"WYCENA", d.WYCENA},
                           {"BRUTTO_NETTO", CLIP(d.BRUTTO_NETTO)},
                           {"PRZYCHOD", d.PRZYCHOD},
                           {"ROZCHOD", d.ROZCHOD},
                           {"ID_PRACOWNIKA", d.ID_PRACOWNIKA},
                           {"ID_UZYTKOWNIKA", d.ID_UZYTKOWNIKA},
                           {"TRYBREJESTRACJI", d.TRYBREJESTRACJI},
                           {"FLAGA_STANU", +added},
                           {"SEMAFOR", d.ID_UZYTKOWNIKA},
                           {"MARZOWY", d.MARZOWY},
                       });
    updateRow(db, headers, id, {{"ID_DOK_ORYGINALNEGO", id}, {"ID_DOK_KORYGOWANEGO", id}, {"ID_OST_KOREKTY", id}});
    return id;
}

static ref chosenDelivery(Server& db, const NewPosition& p)
{
    if (p.delivery)
        return db.value<ref>(
            "select coalesce(ID_POZ_ORYGINALNEJ, ID_POZ_DOK_MAG) from POZYCJA_DOKUMENTU_MAGAZYNOWEGO where ID_POZ_DOK_MAG = {}",
            p.delivery);
    return p.ordered ? db.value<ref>("select ID_POZ_DOSTAWY from POZYCJA_ZAMOWIENIA where ID_POZYCJI_ZAMOWIENIA = {}", p.ordered) : ref();
}

ref addPosition(Server& db, const Document& d, NewPosition p)
{
    if (d.DOK_KOREKTY) throw Refusal("Do korekty nie można dodawać pozycji!");
    p.quantity = quantityOf(p.quantity);
    if (p.quantity <= 0) throw Refusal("Ilość na pozycji musi być większa od zera!");
    constexpr decimal milliard = 1e9;  // a damaged file may name any number
    if (p.quantity >= milliard) throw Refusal("Ilość na pozycji jest zbyt duża!");
    const Entry entry = entryOf(db, d, p.article, p.invoice);
    const bool issue = CLIP(p.direction).empty() ? d.ROZCHOD == 1 : same(p.direction, "R");
    if (!p.passesBlocks) {
        refuseNeverSaved(db, p.article);
        refuseUnfit(entry, d, p);
        refuseWithoutDelivery(entry, d, p);
    }
    if (!p.byHand) bringWithinRights(db, d, p);
    complete(db, entry, d, p);
    if (entry.kind == "O" && p.packagingIssued == 0 && p.packagingReceived == 0)
        (issue ? p.packagingIssued : p.packagingReceived) = p.quantity;
    ref id = insertRow(db, positions,
                       {
                           {"ID_DOK_MAGAZYNOWEGO", d.id()},
                           {"ID_DOK_HANDLOWEGO", p.invoice ? p.invoice : d.ID_DOKUMENTU_HANDLOWEGO},
                           {"ID_ARTYKULU", p.article},
                           {"DATA", d.DATA},
                           {"RODZAJ_POZYCJI", issue ? "R" : "P"},
                           {"RODZAJ_ARTYKULU", entry.kind},
                           {"JEDNOSTKA", CLIP(p.unit).empty() ? entry.unit : CLIP(p.unit)},
                           {"PRZELICZNIK", p.factor > 0 ? p.factor : 1},
                           {"ILOSC", p.quantity},
                           {"OPAKOWANIA_WYDANO", p.packagingIssued},
                           {"OPAKOWANIA_PRZYJETO", p.packagingReceived},
                           {"KOD_VAT", p.vatCode},
                           {"CENA_NETTO", toPlaces(p.price.net, 4)},
                           {"CENA_BRUTTO", toPlaces(p.price.gross, 4)},
                           {"CENA_NETTO_WAL", toPlaces(p.currencyPrice.net, 4)},
                           {"CENA_BRUTTO_WAL", toPlaces(p.currencyPrice.gross, 4)},
                           {"RABAT", p.discount},
                           {"RABAT2", p.documentDiscount},
                           {"CZB_MARZA", p.marginPrice},
                           {"ZNACZNIK_CENY", CLIP(p.priceSource)},
                           {"OPIS_CENY", same(p.priceSource, "m") ? "" : p.priceNote},  // a price by hand has no rate
                           {"NR_PACZKI", CLIP(p.parcel)},
                           {"NR_SERII", CLIP(p.series)},
                           {"DATA_WAZNOSCI", p.expiry},
                           {"OPIS", Text<500>(p.description)},
                           {"ID_POZ_ZAM", p.ordered},
                           {"ID_POZ_DOSTAWY", issue ? chosenDelivery(db, p) : ref()},
                           {"TRYBREJESTRACJI", d.TRYBREJESTRACJI},
                           {"FLAGA_STANU", +added},
                           {"AKCYZA", entry.excise && entry.exciseExempt},
                           {"AKT_CEN_PRZY_DOSTAWIE", entry.followsDeliveries},
                       });
    updateRow(db, positions, id, {{"ID_POZ_ORYGINALNEJ", id}, {"ID_OST_KOREKTY", id}, {"ID_POW_KOREKTY", id}});
    if (!p.byHand && !p.passesBlocks) presets::describe(db, id, entry, d, p);
    if (p.belowCost) clearance::agreeToPrice(db, id);
    if (entry.blocksBelowCost && !p.passesBlocks) clearance::refuseBelowCost(db, sqlText("p.ID_POZ_DOK_MAG = {}", id));
    if (const ref invoice = p.invoice ? p.invoice : d.ID_DOKUMENTU_HANDLOWEGO; invoice && !issue)
        invoices::bearers::standIn(db, id, p.article, invoice);
    if (issue || p.ordered) followPosition(db, id, p.withdrawal);  // other goods only count once they are approved
    return id;
}

void removePosition(Server& db, ref position, text withdrawal)
{
    std::string row = sqlText("ID_POZ_DOK_MAG = {}", position);
    refuseDisposed(db, row, "Nie można usunąć pozycji, ponieważ towar został z niej rozdysponowany lub zarezerwowany!");
    invoices::bearers::leave(db, position);
    updateRow(db, positions, position, {{"ILOSC", 0}, {"OPAKOWANIA_WYDANO", 0}, {"OPAKOWANIA_PRZYJETO", 0}});
    followPosition(db, position, withdrawal);
    if (!anyRow(db, "from T_POZYCJA_MAG where " + row)) erasePositions(db, sqlText("({})", position));
}

void numberDocument(Server& db, ref id) { numberDocument(db, id, numbering::formatOf(db, readDocument(db, id).subject())); }

void numberDocument(Server& db, ref id, const numbering::Format& format)
{
    Document d = readDocument(db, id);
    if (format.mode == numbering::automatic) {
        numbering::Number number = numbering::take(db, d.subject(), format);
        updateRow(db, headers, id, {{"NUMER", number.shown}, {"AUTONUMER", number.figure}});
    }
    numbering::Number distinguisher = numbering::take(db, d.subject(numbering::warehouseDistinguisher));
    if (distinguisher.figure) updateRow(db, headers, id, {{"WYROZNIK", Text<20>(distinguisher.shown)}});
}

void renumberByHand(Server& db, ref id, text number)
{
    if (CLIP(number).empty()) throw Refusal("Numer dokumentu nie może być pusty!");
    numbering::refuseTaken(db, readDocument(db, id).subject(), number, id);
    updateRow(db, headers, id, {{"NUMER", CLIP(number)}});
}

void putAddressBack(Server& db, const std::string& where)
{
    db.execute("delete from DOSTAWA" + where);
    copyRows(db, "T_DOSTAWA", "DOSTAWA",
             where + " and (ID_MIEJSCA_DOSTAWY is null or ID_MIEJSCA_DOSTAWY in (select ID_MIEJSCA_DOSTAWY from MIEJSCE_DOSTAWY))");
}

void makeCopies(Server& db, ref document)
{
    auto copy = [&](const std::string& into, text table, const std::string& condition) {
        std::string columns = columnsOf(table);
        db.execute("insert into " + into + " (" + columns + ") select " + columns + " from " + std::string(table) + " where " + condition);
    };
    std::string ofDocument = sqlText("ID_DOK_MAGAZYNOWEGO = {}", document);
    fixCosts(db, document);
    copy("T_DOKUMENT_MAGAZYNOWY", headers, ofDocument);
    copy("T_POZYCJA_MAG", positions, ofDocument);
    copy("T_DOSTAWA", "DOSTAWA", ofDocument);
    copy("T_TABELA_POWIAZAN_POZYCJI", "TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH in " + idsOfPositions(document));
}

void beginChange(Server& db, const Document& d, ref user)
{
    if (!d.isOpen()) demand(db, Action::change, d);
    openWithInvoice(db, d, user);
}

void openWithInvoice(Server& db, const Document& d, ref user)
{
    refuseForeignLock(db, d.SEMAFOR, user);
    refuseSuspended(db, d);
    if (d.isOpen()) return holdHere(db, headers, d.id());
    if (!user) throw Refusal("Nie podano użytkownika zmieniającego dokument!");
    if (d.isCorrected()) throw Refusal(refusals::descriptive, "Nie można zmienić dokumentu, ponieważ istnieją korekty do tego dokumentu!");
    refuseInvoicedPackaging(db, d);
    refuseHalfOfOpen(db, d);
    makeCopies(db, d.id());
    updateRow(db, headers, d.id(), {{"FLAGA_STANU", +changed}, {"SEMAFOR", user}});
}

static void logApproval(Server& db, const Document& d)
{
    db.run(call(HX_ZapiszDoLogu{.company = d.ID_FIRMY,
                                .warehouse = d.ID_MAGAZYNU,
                                .user = d.SEMAFOR,
                                .row = d.id(),
                                .table = headers,
                                .request = d.FLAGA_STANU,
                                .label = d.NUMER,
                                .description = "Zatwierdzenie"}));
}

// The other half of a transfer, what repeats another document and a template leave no firm.
static bool isTrade(const Document& d)
{
    constexpr int advance = 3;
    const bool registered = d.TRYBREJESTRACJI == ordinary || d.TRYBREJESTRACJI == deferred || d.TRYBREJESTRACJI == advance;
    return !d.DOK_KOREKTY && registered && d.RODZAJ_DOKUMENTU != "MP";
}

void approve(Server& db, ref id, const Approval& how)
{
    Document d = heldDocument(db, id);
    db.commitDurably();
    const bool holds = isTrade(d) && !how.passesBlocks, isNew = d.FLAGA_STANU == added;
    if (holds) clearance::refuseUnfitPositions(db, d);
    if (d.RODZAJ_DOKUMENTU == "MP") clearance::refuseArrivalAfterIssue(db, d);
    if (holds && isNew && (d.RODZAJ_DOKUMENTU == "WZ" || d.RODZAJ_DOKUMENTU == "PZ"))
        clearance::refuseBlockedContractor(db, d.ID_KONTRAHENTA);
    clearance::refuseSurplusCodes(db, sqlText("p.ID_DOK_MAGAZYNOWEGO = {}", id));
    const auto batches = d.FLAGA_STANU == changed ? issuedBatches(db, d) : std::vector<IssuedBatch>();
    const std::vector<RenamedPiece> renamed = renamedPieces(db, d);
    if (d.FLAGA_STANU == changed) tellOtherHalf(db, d);
    if (d.RODZAJ_DOKUMENTU == "MP" && d.TRYBREJESTRACJI == deferred && d.FLAGA_STANU == changed) returnToSender(db, d);
    keepExactPrices(db, id);
    if (d.FLAGA_STANU == changed || d.DOK_KOREKTY) dropCopies(db, id);
    forgetFormerContractors(db, id);
    moveExciseDelivery(db, id, d.DATA);
    updateRow(db, headers, id, {{"FLAGA_STANU", +atRest}, {"SEMAFOR", ref()}});
    endEditOfCodes(db, id, true);
    collector::endEdit(db, {"ID_DOK_MAGAZYNOWEGO", id}, true);
    if (d.RODZAJ_DOKUMENTU == "MW") sendTransfer(db, d, how);
    followBatches(db, batches);
    followNames(db, renamed);
    settleReturned(db, d);
    book(db, id, d.DOK_KOREKTY ? +asBefore : how.prices);
    if (holds && isNew && !how.limitLifted && !d.ID_DOKUMENTU_HANDLOWEGO) clearance::refuseBeyondCredit(db, d);
    orders::endRealizations(db, d.SEMAFOR);
    logApproval(db, d);
}

void cancelChange(Server& db, const Document& d)
{
    giveBackBeyondCopies(db, d.id());
    endEditOfCodes(db, d.id(), false);
    collector::endEdit(db, {"ID_DOK_MAGAZYNOWEGO", d.id()}, false);
    putCopiesBack(db, d.id());
    dropCopies(db, d.id());
    forgetFormerContractors(db, d.id());
    book(db, d.id());
    orders::endRealizations(db, d.SEMAFOR);
}

void deleteDocument(Server& db, const Document& given)
{
    refuseOpenHalf(db, given);
    if (given.FLAGA_STANU == changed) cancelChange(db, given);
    collector::endEdit(db, {"ID_DOK_MAGAZYNOWEGO", given.id()}, false);
    Document d = readDocument(db, given.id());
    std::string ofDocument = sqlText("ID_DOK_MAGAZYNOWEGO = {}", d.id());
    if (d.inCorrectionChain()) throw Refusal("Nie można usunąć dokumentu, ponieważ istnieją korekty do tego dokumentu!");
    refuseInvoicedPackaging(db, d);
    refuseDisposed(db, ofDocument, "Nie można usunąć dokumentu, ponieważ towar został rozdysponowany lub zarezerwowany!");
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ILOSC = 0 where " + ofDocument);
    book(db, d.id());
    eraseHeader(db, d);
}

void eraseHeader(Server& db, const Document& d)
{
    if (const ref deposit = settlements::find(db, settlements::ofWarehouseDocument, d.id())) prepayments::removeSettlement(db, deposit);
    numbering::giveBack(db, d.subject(), d.AUTONUMER);
    if (d.ID_MM) updateRow(db, headers, d.ID_MM, {{"ID_MM", ref()}});
    db.execute("update DOKUMENT_MAGAZYNOWY set ID_RO = null where ID_RO = {}", d.id());
    db.execute("delete from OPAKOWANIA_PRZYJETE where ID_RO = {} or ID_PZ = {}", d.id(), d.id());
    forgetObject(db, MarkKind::warehouseDocuments, d.id());
    for (std::string table : {"DOSTAWA", "DOSTAWA_ODLOZONA", "AKCYZA_DOSTAWA", "REM_ARTYKUL", "DOKUMENT_MAGAZYNOWY"})
        db.execute("delete from " + table + " where ID_DOK_MAGAZYNOWEGO = {}", d.id());
    orders::endRealizations(db, d.SEMAFOR);
}
}
