// The procedures that open a commercial document and end its edit.
#include "platform/procedures/collector/transmissions.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/procedures/commercial/demands.hpp"
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/presets.hpp"

namespace invoices {
namespace {
using warehouse::added, warehouse::changed, warehouse::Document;

constexpr text headers = "DOKUMENT_HANDLOWY";

Invoice openNew(Server& db, ref invoice, ref user)
{
    Invoice h = openInvoice(db, invoice, user);
    if (h.FLAGA_STANU != added) throw Refusal("Dokument handlowy został już zatwierdzony!");
    return h;
}

// What all three roads pass alike.
template <class Call> void storeHeader(Server& db, ref invoice, const Call& a)
{
    if (!a.issueDay) throw Refusal("Proszę wprowadzić datę wystawienia dokumentu!");
    if (!a.contractor) throw Refusal("Proszę wybrać kontrahenta!");
    updateRow(db, headers, invoice,
              {
                  {"FORMA_PLATNOSCI", CLIP(a.paymentForm)},
                  {"MIEJSCE", CLIP(a.place)},
                  {"DATA_WPLYWU", a.receiptDay ? a.receiptDay : a.issueDay},
                  {"DATA_WYSTAWIENIA", a.issueDay},
                  {"DATA_SPRZEDAZY", a.saleDay},
                  {"DATA_OTRZYMANIA", a.receivedDay ? a.receivedDay : a.issueDay},
                  {"TERMIN_PLAT", a.dueDay ? a.dueDay : a.issueDay},
                  {"ID_KONTRAHENTA", a.contractor},
                  {"ID_PLATNIKA", a.payer ? a.payer : a.contractor},
                  {"ODEBRAL", CLIP(a.receivedBy)},
                  {"UWAGI", CLIP(a.remarks)},
                  {"NARZUT_RABAT", signedDiscount(a.discount, a.discountSign)},
                  {"OBLICZANIE_WG_CEN", isGross(a.mode) ? "Brutto" : "Netto"},
                  {"ID_PRACOWNIKA", a.employee},
              });
}

template <class Call> void storeTerms(Server& db, const Call& a)
{
    updateRow(db, headers, a.invoice,
              {
                  {"DOK_WAL", a.inCurrency},
                  {"SYM_WAL", a.inCurrency ? CLIP(a.currency) : ""},
                  {"PRZELICZNIK_WAL", a.rate},
                  {"DATA_KURS_WAL", a.rateDay},
                  {"ID_RACHUNKU", a.account},
                  {"POTWIERDZONY_UE", a.confirmedInEu},
                  {"TROJSTRONNY_UE", a.triangular},
                  {"UPROSZCZONY", a.simplified},
              });
}

template <class Call> numbering::Format formatIn(const Call& a) { return {CLIP(a.format), a.perWarehouse, a.numberingMode, a.restart}; }

struct Opening : Group {
    COLUMN(ref,      user);
    COLUMN(ref,      warehouse);
    COLUMN(ref,      company);
    COLUMN(date,     day);
    COLUMN(ref,      contractor);
    COLUMN(ref,      type);
    COLUMN(Text<50>, place);
};
Rows open(Server& db, const Opening& a) { return Rows::of(add(db, {a.type, a.warehouse, a.contractor, a.user, a.day, a.place})); }

// The retail desk chooses between receipt and invoice only now.
void changeType(Server& db, const Invoice& h, ref type)
{
    if (!type || type == h.ID_TYPU) return;
    if (!anyRow(db, "from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU = {} and ID_FIRMY = {} and TYP_DOKUMENTU = {}", type, h.ID_FIRMY,
                h.TYP_DOKUMENTU))
        throw Refusal("Nie można zmienić typu dokumentu na wybrany!");
    updateRow(db, headers, h.id(), {{"ID_TYPU", type}});
}

Rows approveNew(Server& db, const QZ_ZatwierdzDokumentHandlowy& a)
{
    changeType(db, openNew(db, a.invoice, a.user), a.type);
    changeHeader(db, a.invoice, [&] {
        storeHeader(db, a.invoice, a);
        storeTerms(db, a);
        updateRow(db, headers, a.invoice,
                  {{"TRYBREJESTRACJI", a.registration}, {"ZALICZKA_ODROCZONA", a.advanceDeferred && a.registration == advance}});
    });
    if (a.firstAdvance) updateRow(db, headers, a.invoice, {{"ID_FZAL_ORG", a.firstAdvance}});
    payments::recordPaidAtOnce(db, readInvoice(db, a.invoice), std::fabs(a.inCurrency ? a.currencyPayment : a.payment));
    giveNumber(db, a.invoice, formatIn(a), a.number);
    approve(db, a.invoice, {.prices = a.prices, .limitLifted = a.limitLifted});
    return {};
}

void followHeader(Server& db, ref invoice, decimal discount, decimal threshold)
{
    const Invoice h = readInvoice(db, invoice);
    for (const Document& d : documentsOf(db, invoice))
        if (d.isOpen()) giveDiscount(db, h.ID_FIRMY, warehouse::positionsOf(warehouse::ofWarehouse, d.id()), discount, threshold);
    vat::store(db, h, vat::entriesOf(db, h));
}

Rows addOverDocument(Server& db, const QZ_DodajDokumentHandlowy& a)
{
    const Document d = warehouse::openDocument(db, a.document, a.user);
    if (d.FLAGA_STANU != added || d.ID_DOKUMENTU_HANDLOWEGO)
        throw Refusal("Dla tego dokumentu nie można już zarejestrować dokumentu handlowego!");
    const ref invoice = add(db, {a.type, d.ID_MAGAZYNU, a.contractor, a.user, a.issueDay});
    if (readInvoice(db, invoice).sells() != (d.ROZCHOD == 1))
        throw Refusal("Typ dokumentu handlowego nie odpowiada dokumentowi magazynowemu!");
    storeHeader(db, invoice, a);
    updateRow(db, headers, invoice, {{"TRYBREJESTRACJI", a.registration}});
    payments::recordPaidAtOnce(db, readInvoice(db, invoice), a.payment);
    giveNumber(db, invoice, formatIn(a), a.number);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(), {{"ID_DOKUMENTU_HANDLOWEGO", invoice}});
    db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO set ID_DOK_HANDLOWEGO = {} where ID_DOK_MAGAZYNOWEGO = {}", invoice, d.id());
    takeDemandedVat(db, readInvoice(db, invoice), d);
    warehouse::presets::declareUnderInvoice(db, d.id());
    followHeader(db, invoice, signedDiscount(a.discount, a.discountSign), a.threshold);
    payments::takeAdvancesOfOrders(db, invoice);
    return Rows::of(invoice);
}

Rows approveChange(Server& db, const QZ_ZatwierdzZmianyDokumentuHandlowego& a)
{
    const Invoice h = openInvoice(db, a.invoice, a.user);
    if (!a.overDocument && h.FLAGA_STANU != changed) throw Refusal("Dokument nie został jeszcze zatwierdzony!");
    if (a.inCurrency != (h.DOK_WAL == 1) || (h.DOK_WAL && a.currency != h.SYM_WAL && h.paidAtOnce + h.ZALICZKA != 0))
        throw Refusal("Nie można zmienić waluty tego dokumentu!");
    changeHeader(db, a.invoice, [&] {
        storeHeader(db, a.invoice, a);
        storeTerms(db, a);
    });
    const text number = a.number == numbering::pending ? h.NUMER : a.number;
    const auto approved = db.select<ref, date>("select ID_KONTRAHENTA, DATA_WYSTAWIENIA from T_DOKUMENT_HANDLOWY" + h.where());
    const auto [contractor, day] = approved.empty() ? std::tuple(h.ID_KONTRAHENTA, h.DATA_WYSTAWIENIA) : approved[0];
    if (h.NUMER != number || calendarOf(a.issueDay).year != calendarOf(day).year || a.contractor != contractor)
        renumberByHand(db, a.invoice, number);
    if (!a.overDocument) {
        if (a.issueDay >= TODAY()) db.execute("delete from DAWNY_NABYWCA where ID_DOKUMENTU_HANDLOWEGO={}", a.invoice);  // issued anew
        approve(db, a.invoice, {a.prices});
        return {};
    }
    if (h.FLAGA_STANU == added) payments::recordPaidAtOnce(db, h, a.payment);
    followHeader(db, a.invoice, signedDiscount(a.discount, a.discountSign), a.threshold);
    payments::takeAdvancesOfOrders(db, a.invoice);
    return {};
}

Rows storeFlags(Server& db, const WU_AktualizujDokumentHandlowy& a)
{
    const Invoice before = readInvoice(db, a.invoice);
    updateRow(db, headers, a.invoice,
              {
                  {"MP", a.smallTaxpayer},
                  {"GRUPUJ_POZYCJE", a.groupPositions},
                  {"POZ_KOSZTOWE_BAZOWE", a.costsInBaseCurrency},
                  {"NUMER_PARAGONU", CLIP(a.receiptNumber)},
                  {"DATA_KURS_WAL_PZ", a.costRateDay},
                  {"WEWNETRZNY", a.internal},
                  {"UPROSZCZONY", a.simplified},
                  {"METODA_KASOWA", a.cashMethod},
                  {"ODWROTNY", a.reverseCharge},
                  {"MARZOWY_OPIS", CLIP(a.marginText)},
              });
    const Invoice h = readInvoice(db, a.invoice);
    if (h.isOpen()
        || (h.WEWNETRZNY == before.WEWNETRZNY && h.ODWROTNY == before.ODWROTNY && h.POZ_KOSZTOWE_BAZOWE == before.POZ_KOSZTOWE_BAZOWE))
        return {};
    vat::store(db, h, vat::entriesOf(db, h));
    payments::settle(db, h);
    return {};
}

struct Parking : Group {
    COLUMN(ref,     invoice);
    COLUMN(ref,     contractor);
    COLUMN(Text<6>, mode);
    COLUMN(ref,     user);
};
Rows park(Server& db, const Parking& a)
{
    openNew(db, a.invoice, a.user);
    changeHeader(db, a.invoice, [&] {
        updateRow(db, headers, a.invoice, {{"ID_KONTRAHENTA", a.contractor}, {"OBLICZANIE_WG_CEN", isGross(a.mode) ? "Brutto" : "Netto"}});
    });
    const Invoice h = readInvoice(db, a.invoice);
    const Amount sum = vat::sumOf(vat::valueOfPositions(db, h));
    updateRow(db, headers, a.invoice, {{"WARTOSC_NETTO", sum.net}, {"WARTOSC_BRUTTO", sum.gross}});
    for (const Document& d : documentsOf(db, a.invoice)) letGo(db, "DOKUMENT_MAGAZYNOWY", d.id());
    letGo(db, headers, a.invoice);
    return {};
}

struct Resuming : Group {
    COLUMN(ref, invoice);
    COLUMN(ref, user);
};
Rows resume(Server& db, const Resuming& a)
{
    if (anyRow(db, "where " + heldAnywhere(headers, "{}"), a.invoice)) throw Refusal("Ten dokument jest już otwarty w innym oknie!");
    openNew(db, a.invoice, a.user);
    for (const Document& d : documentsOf(db, a.invoice))
        if (d.isOpen()) holdHere(db, "DOKUMENT_MAGAZYNOWY", d.id());
    return {};
}

Rows approveIssuesOnly(Server& db, const HX_ZatwierdzDetalTylkoWZ& a)
{
    Invoice h = openNew(db, a.invoice, a.user);
    if (!a.issueDay) throw Refusal("Proszę wprowadzić datę wystawienia dokumentu!");
    h.DATA_WYSTAWIENIA = a.issueDay;
    h.DATA_SPRZEDAZY = a.saleDay;
    h.ID_KONTRAHENTA = a.contractor;
    h.ID_PRACOWNIKA = a.employee;
    h.OBLICZANIE_WG_CEN = isGross(a.mode) ? "Brutto" : "Netto";
    if (!a.remarks.blank())
        db.execute("update DOKUMENT_MAGAZYNOWY set UWAGI = {}" + h.where() + " and FLAGA_STANU = EditState::added", CLIP(a.remarks));
    vat::fixTaxPoints(db, h);
    approveDocuments(db, h, {});
    Rows made;
    for (Document d : documentsOf(db, a.invoice)) {
        d.ID_DOKUMENTU_HANDLOWEGO = ref();  // from now on: so its services need the right too
        demand(db, Action::add, d);
        made.add(d.id(), d.NUMER, d.DATA);
    }
    if (made.empty()) throw Refusal("Dokument handlowy nie zawiera żadnej pozycji!");
    collector::endEdit(db, {"ID_DOKUMENTU_HANDLOWEGO", a.invoice}, true);
    remove(db, a.invoice, a.user);
    return made;
}

const Procedure registered[] = {
    {"QZ_DodajParagon_Pre", open},
    {approveNew},
    {addOverDocument},
    {approveChange},
    {storeFlags},
    {"HX_ZawiesDokumentHandlowy", park},
    {approveIssuesOnly},
    {"HX_WznowDokumentHandlowy", resume},
};
}
}
