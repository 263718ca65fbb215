#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/demands.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/vat.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/rights/fields.hpp"
#include "platform/procedures/warehouse/header.hpp"

namespace invoices {
namespace {
using warehouse::added, warehouse::atRest, warehouse::Document;

// Over documents `d` of an open invoice.
std::string attachedNow(ref invoice)
{
    return sqlText("exists (select 1 from T_DOKUMENT_MAGAZYNOWY t where t.ID_DOK_MAGAZYNOWEGO = d.ID_DOK_MAGAZYNOWEGO"
                   " and t.ID_DOKUMENTU_HANDLOWEGO is not {})",
                   invoice);
}

// An invoice that was begun over a warehouse document has its number already, and that one's form owns its contractor and day.
bool isOverDocument(const Invoice& h) { return h.FLAGA_STANU == added && !h.NUMER.blank(); }

void followContractor(Server& db, const Invoice& h, ref former)
{
    if (h.sells())  // who belongs to the firm owes it nothing
        db.execute("update DOKUMENT_HANDLOWY set WEWNETRZNY = (select WEWNETRZNY from KONTRAHENT where ID_KONTRAHENTA = {})" + h.where(),
                   h.ID_KONTRAHENTA);
    if (h.sells() && h.ODWROTNY && !anyRow(db, "from KONTRAHENT where ID_KONTRAHENTA = {} and VAT_CZYNNY = 1", h.ID_KONTRAHENTA))
        updateRow(db, "DOKUMENT_HANDLOWY", h.id(), {{"ODWROTNY", 0}});
    if (isOverDocument(h)) return;
    for (const Document& d : readAll<Document>(db,
                                               "from DOKUMENT_MAGAZYNOWY d where ID_DOKUMENTU_HANDLOWEGO = {} and +ID_KONTRAHENTA is {}"
                                               " and +FLAGA_STANU <> {} and not "
                                                   + attachedNow(h.id()),
                                               h.id(), former, +detached)) {
        if (d.isCorrected()) continue;
        if (d.FLAGA_STANU != added) demand(db, Action::change, d);
        if (!d.isOpen()) warehouse::openWithInvoice(db, d, h.SEMAFOR);
        warehouse::changeContractor(db, warehouse::readDocument(db, d.id()), h.ID_KONTRAHENTA);
        if (d.FLAGA_STANU == added) giveUsualAddress(db, h, d.id());
    }
}

// Those that this edit makes; the others keep their day.
void followDays(Server& db, const Invoice& h, const Invoice& before)
{
    if (isOverDocument(h)) return;
    for (const Document& d : documentsOf(db, h.id())) {
        if (d.FLAGA_STANU != added || d.DOK_KOREKTY) continue;
        if (h.DATA_SPRZEDAZY && h.DATA_SPRZEDAZY != before.DATA_SPRZEDAZY)
            updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(), {{"DATA_VAT", h.DATA_SPRZEDAZY}});
        if (const date day = dayOfGoods(h, h.DATA_SPRZEDAZY)) warehouse::changeDay(db, d, day, warehouse::Prices::stand);
        warehouse::followPriceDay(
            db, warehouse::readDocument(db, d.id()),
            {.day = before.DATA_SPRZEDAZY, .issued = before.DATA_WYSTAWIENIA, .rate = before.costRate, .rateDay = before.DATA_KURS_WAL});
    }
}

Rows store(Server& db, const HX_ZmienNaglowekDokHandl& a)
{
    const Invoice h = openInvoice(db, a.ID_DOKUMENTU_HANDLOWEGO);
    changeHeader(db, h.id(), [&] {
        const Record typed(a);
        std::string assignments;
        for (const ColumnInfo& column : typed.layout().columns) {
            const bool ofChain = startsWith(column.name, "ID_FZAL");  // another document may have continued it meanwhile
            if (column.name == "ID_DOKUMENTU_HANDLOWEGO" || (ofChain && h.FLAGA_STANU != added)) continue;
            assignments +=
                (assignments.empty() ? "" : ", ") + std::string(column.name) + sqlText(" = {}", typed.field(column.name).value());
        }
        db.run("update DOKUMENT_HANDLOWY set " + assignments + h.where());
    });
    return db.query("select ODWROTNY, WEWNETRZNY from DOKUMENT_HANDLOWY" + h.where());
}

struct OfInvoice : Group {
    COLUMN(ref, invoice);
};
// What was derived from a day or a currency that has changed. Those of an approved document stay until the user sets them.
Rows unsettleTaxPoints(Server& db, const OfInvoice& a)
{
    const Invoice h = openInvoice(db, a.invoice);
    db.execute("update DOKUMENT_MAGAZYNOWY set SYM_WAL_VAT = ''" + h.where() + " and SYM_WAL_VAT <> '' and (+NUMER = {} or {})",
               numbering::pending, h.FLAGA_STANU == added);
    return {};
}

const Procedure registered[] = {{store}, {"HX_UniewaznijMomentyVAT", unsettleTaxPoints}};

// What the open document has of its present contractor, for the question before it gets another. Nothing = none is needed.
std::string ties(Server& db, int family, ref document)
{
    std::string positions, documents, attached;
    ref contractor;
    if (family == warehouse::ofWarehouse) {
        contractor = warehouse::readDocument(db, document).ID_KONTRAHENTA;
        positions = sqlText("p.ID_DOK_MAGAZYNOWEGO = {}", document);
        documents = sqlText("{}", document);
    } else {
        contractor = readInvoice(db, document).ID_KONTRAHENTA;
        const std::string ofInvoice = sqlText("from DOKUMENT_MAGAZYNOWY d where d.ID_DOKUMENTU_HANDLOWEGO = {} and ", document);
        documents = "select d.ID_DOK_MAGAZYNOWEGO " + ofInvoice + "not " + attachedNow(document);
        positions = "p.ID_DOK_MAGAZYNOWEGO in (" + documents + ")";
        for (auto [number] : db.select<std::string>("select d.NUMER " + ofInvoice + attachedNow(document)
                                                    + sqlText(" and d.ID_KONTRAHENTA = {}", contractor)))
            attached += (attached.empty() ? "|Dołączone dokumenty pozostaną wystawione na niego: " : ", ") + CLIP(number);
    }
    if (!contractor) return "";
    const std::string found = (attached.empty() ? "" : attached + ".") + warehouse::tiesToContractor(db, contractor, positions, documents);
    if (found.empty()) return "";
    return "Dokument jest związany z kontrahentem "
           + CLIP(db.value<std::string>("select NAZWA from KONTRAHENT where ID_KONTRAHENTA = {}", contractor)) + "." + found;
}
const ScalarFunction registeredTies{"HX_Func_PowiazaniaKontrahenta", ties};
}

void changeHeader(Server& db, ref invoice, const std::function<void()>& write)
{
    const Invoice before = readInvoice(db, invoice);
    const Demands demanded = demandsOf(db, invoice);
    write();
    const Invoice now = readInvoice(db, invoice);
    if (now.inCorrectionChain()) return;
    if (now.ID_KONTRAHENTA != before.ID_KONTRAHENTA) followContractor(db, now, before.ID_KONTRAHENTA);
    if (before.DOK_WAL && !now.DOK_WAL)
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set CENA_NETTO_WAL = 0, CENA_BRUTTO_WAL = 0 where ID_DOK_HANDLOWEGO = {}",
                   invoice);
    if (now.DATA_WYSTAWIENIA != before.DATA_WYSTAWIENIA || now.DATA_OTRZYMANIA != before.DATA_OTRZYMANIA)
        vat::moveTaxPoints(db, before, now);
    if (now.DATA_WYSTAWIENIA != before.DATA_WYSTAWIENIA || now.DATA_SPRZEDAZY != before.DATA_SPRZEDAZY
        || now.DATA_WPLYWU != before.DATA_WPLYWU)
        followDays(db, now, before);
    followDemands(db, invoice, demanded);
}

bool thresholdsReplaceDiscounts(Server& db, ref company, ref user)
{
    const auto wants = [&](text key) { return same(userSetting(db, user, key), "Tak"); };
    return wants("ProgiRabat") && wants("ProgiRabatDeaktKontr") && anyRow(db, "from PROGI_RABATOWE where ID_FIRMY = {}", company);
}

decimal usualDiscount(Server& db, ref customer, ref user)
{
    for (const auto& [discount, company] :
         db.select<decimal, ref>("select DOMYSLNY_RABAT, ID_FIRMY from KONTRAHENT where ID_KONTRAHENTA = {}", customer))
        if (discount != 0 && !thresholdsReplaceDiscounts(db, company, user)) return discount;
    return 0;
}

static void takeContractorsTerms(Server& db, const Invoice& h)
{
    const bool atOnce =
        h.TERMIN_PLAT <= h.DATA_WYSTAWIENIA
        && anyRow(db, "from FORMA_PLATNOSCI where ID_FIRMY in (0, {}) and NAZWA = {} and KOD in ('g', 'k')", h.ID_FIRMY, h.FORMA_PLATNOSCI);
    if (atOnce) return;
    for (const auto& [form, days] :
         db.select<std::string, int32>("select FORMA_PLATNOSCI, iif({}, TERMIN_NALEZNOSCI, TERMIN_ZOBOWIAZAN) from KONTRAHENT"
                                       " where ID_KONTRAHENTA = {}",
                                       h.sells(), h.ID_KONTRAHENTA))
        updateRow(
            db, "DOKUMENT_HANDLOWY", h.id(),
            {{"FORMA_PLATNOSCI", CLIP(form).empty() ? "gotówka" : CLIP(form)}, {"TERMIN_PLAT", h.DATA_WYSTAWIENIA + std::max(0, days)}});
}

void bringWithinRights(Server& db, ref invoice)
{
    const Invoice h = readInvoice(db, invoice);
    const auto mayType = [&](text column) { return mayWrite("DOKUMENT_HANDLOWY", column, h.ID_MAGAZYNU, h.ID_TYPU); };
    if (!mayType("FORMA_PLATNOSCI")) takeContractorsTerms(db, h);
    if (!mayType("NARZUT_RABAT")) {
        const decimal usual = h.sells() ? usualDiscount(db, h.ID_KONTRAHENTA, h.ID_UZYTKOWNIKA) : 0;
        updateRow(db, "DOKUMENT_HANDLOWY", invoice, {{"NARZUT_RABAT", usual}});
    }
}

date dayOfGoods(const Invoice& h, date taxPoint)
{
    if (h.signature == "FUE") return h.DATA_SPRZEDAZY ? std::min(h.DATA_SPRZEDAZY, h.DATA_WYSTAWIENIA) : h.DATA_WYSTAWIENIA;
    if (!h.sells()) return h.DATA_WPLYWU ? h.DATA_WPLYWU : h.DATA_WYSTAWIENIA;
    return taxPoint ? std::min(taxPoint, h.DATA_WYSTAWIENIA) : h.DATA_WYSTAWIENIA;
}
}
