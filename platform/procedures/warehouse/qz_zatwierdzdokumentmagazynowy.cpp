// Approves a new warehouse document: number, stock, and what hangs on it (the MP of a transfer, the deposit of an RO, the
// invoice). Totals are counted from the positions; those that the caller passes are not trusted.
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/header.hpp"

namespace {
using namespace warehouse;

void giveNumber(Server& db, const Document& d, const QZ_ZatwierdzDokumentMagazynowy& a)
{
    if (a.numberingMode == numbering::automatic)
        return numberDocument(db, d.id(), {CLIP(a.format), a.perWarehouse, numbering::automatic, a.restart});
    renumberByHand(db, d.id(), a.number == numbering::pending ? text() : text(a.number));
    numberDocument(db, d.id(), {});
}

Rows approveNew(Server& db, const QZ_ZatwierdzDokumentMagazynowy& a)
{
    Document d = openDocument(db, a.document, a.user);
    if (d.FLAGA_STANU != added) throw Refusal("Dokument " + CLIP(d.NUMER) + " został już zatwierdzony!");
    if (!a.day) throw Refusal("Data dokumentu nie może być pusta!");
    bool transfer = d.RODZAJ_DOKUMENTU == "MW";
    changeContractor(db, d, transfer ? ref() : a.contractor);
    changeDay(db, readDocument(db, d.id()), a.day, Prices::stand);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(),
              {
                  {"DATA_VAT", a.vatDay ? a.vatDay : a.day},
                  {"ID_MAGAZYNU_DOCELOWEGO", a.target},
                  {"BRUTTO_NETTO", CLIP(a.mode)},
                  {"ID_PRACOWNIKA", a.employee},
                  {"UWAGI", CLIP(a.remarks)},
                  {"ID_RO", d.RODZAJ_DOKUMENTU == "RO" ? a.packagingOf : ref()},
              });
    giveNumber(db, d, a);
    approve(db, d.id(), {transfer ? a.targetPrices : a.prices, transfer && a.contractor == 1, a.addPriceColumns, a.limitLifted});

    settlements::Cashier cashier{a.till, a.user, a.employee};
    if (d.RODZAJ_DOKUMENTU == "RO") settlements::settlePackaging(db, d.id(), a.packagingPayment, a.packagingDays, cashier);
    if (!d.ID_DOKUMENTU_HANDLOWEGO) return {};
    invoices::approveWithDocument(db, d.ID_DOKUMENTU_HANDLOWEGO, a.limitLifted);
    invoices::Invoice invoice = invoices::readInvoice(db, d.ID_DOKUMENTU_HANDLOWEGO);
    invoice.paidAtOnce = a.payment;
    invoices::payments::payAtOnce(db, invoice, a.payment, cashier);
    return {};
}
const Procedure registered{approveNew};
}
