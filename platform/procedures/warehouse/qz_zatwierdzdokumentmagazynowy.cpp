// Approves a new warehouse document: number, stock, and what hangs on it (the MP of a transfer, the deposit of an RO, the
// invoice). Totals are counted from the positions; those that the caller passes are not trusted.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

struct Arguments : Group {
    COLUMN(ref,        document);
    COLUMN(ref,        type);
    COLUMN(Text<3>,    kind);
    COLUMN(date,       day);
    COLUMN(ref,        contractor);  // of an MW: 1 defers its receipt
    COLUMN(ref,        target);
    COLUMN(bool,       receipt);
    COLUMN(bool,       issue);
    COLUMN(decimal,    net);
    COLUMN(decimal,    gross);
    COLUMN(ref,        invoice);
    COLUMN(Text<30>,   number);
    COLUMN(Text<50>,   format);
    COLUMN(bool,       perWarehouse);
    COLUMN(int32,      numberingMode);
    COLUMN(int32,      restart);
    COLUMN(ref,        company);
    COLUMN(ref,        warehouse);
    COLUMN(Text<6>,    mode);
    COLUMN(decimal,    invoiceNet);
    COLUMN(decimal,    invoiceGross);
    COLUMN(int32,      prices);
    COLUMN(bool,       addPriceColumns);
    COLUMN(int32,      targetPrices);
    COLUMN(ref,        till);
    COLUMN(decimal,    payment);
    COLUMN(decimal,    advances);
    COLUMN(ref,        user);
    COLUMN(ref,        employee);
    COLUMN(Text<1000>, remarks);
    COLUMN(ref,        packagingOf);
    COLUMN(Text<30>,   packagingPayment);
    COLUMN(int32,      packagingDays);
    COLUMN(date,       vatDay, "optional");
};

void giveNumber(Server& db, const Document& d, const Arguments& a)
{
    if (a.numberingMode == numbering::automatic)
        return numberDocument(db, d.id(), {CLIP(a.format), a.perWarehouse, numbering::automatic, a.restart});
    renumberByHand(db, d.id(), a.number == numbering::pending ? text() : text(a.number));
    numberDocument(db, d.id(), {});
}

Rows approveNew(Server& db, const Arguments& a)
{
    Document d = openDocument(db, a.document, a.user);
    if (d.FLAGA_STANU != added) throw Refusal("Dokument " + CLIP(d.NUMER) + " został już zatwierdzony!");
    if (!a.day) throw Refusal("Data dokumentu nie może być pusta!");
    bool transfer = d.RODZAJ_DOKUMENTU == "MW";
    updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(),
              {
                  {"DATA", a.day},
                  {"DATA_VAT", a.vatDay ? a.vatDay : a.day},
                  {"ID_KONTRAHENTA", transfer ? ref() : a.contractor},
                  {"ID_MAGAZYNU_DOCELOWEGO", a.target},
                  {"BRUTTO_NETTO", CLIP(a.mode)},
                  {"ID_PRACOWNIKA", a.employee},
                  {"UWAGI", CLIP(a.remarks)},
                  {"ID_RO", d.RODZAJ_DOKUMENTU == "RO" ? a.packagingOf : ref()},
              });
    giveNumber(db, d, a);
    approve(db, d.id(), {transfer ? a.targetPrices : a.prices, transfer && a.contractor == 1, a.addPriceColumns});

    settlements::Cashier cashier{a.till, a.user, a.employee};
    if (d.RODZAJ_DOKUMENTU == "RO") settlements::settlePackaging(db, d.id(), a.packagingPayment, a.packagingDays, cashier);
    if (!d.ID_DOKUMENTU_HANDLOWEGO) return {};
    if (ref due = invoices::approve(db, d.ID_DOKUMENTU_HANDLOWEGO))
        settlements::payInCash(db, due, std::min(a.payment, settlements::leftToPay(db, due)), cashier);
    return {};
}
const Procedure registered{"QZ_ZatwierdzDokumentMagazynowy", approveNew};
}
