// Makes the pending change of a warehouse document final, with all that hangs on the document.
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/settlements/settlements.hpp"
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/header.hpp"

namespace {
using namespace warehouse;

Rows approveChange(Server& db, const QZ_ZatwierdzZmianyDokumentuMagazynowego& a)
{
    Document d = openDocument(db, a.document, a.user);
    if (d.FLAGA_STANU != changed) throw Refusal("Dokument nie został jeszcze zatwierdzony!");
    if (!a.day) throw Refusal("Data dokumentu nie może być pusta!");
    bool transfer = d.RODZAJ_DOKUMENTU == "MW" || d.RODZAJ_DOKUMENTU == "MP";
    changeContractor(db, d, transfer ? ref() : a.contractor);
    changeDay(db, readDocument(db, d.id()), a.day, Prices::stand);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", d.id(),
              {
                  {"DATA_VAT", a.vatDay ? a.vatDay : a.day},
                  {"BRUTTO_NETTO", CLIP(a.mode)},
                  {"ID_PRACOWNIKA", a.employee},
                  {"UWAGI", CLIP(a.remarks)},
                  {"ID_RO", d.RODZAJ_DOKUMENTU == "RO" ? a.packagingOf : ref()},
              });
    const auto approved = db.value<date>("select DATA from T_DOKUMENT_MAGAZYNOWY where ID_DOK_MAGAZYNOWEGO = {}", d.id());
    const bool otherYear = calendarOf(a.day).year != calendarOf(approved).year;
    if (a.number != d.NUMER || otherYear) renumberByHand(db, d.id(), a.number);
    approve(db, d.id(), {.prices = transfer ? +unasked : a.prices, .deferReceipt = transfer && a.contractor == 1});
    if (d.RODZAJ_DOKUMENTU == "RO") settlements::settlePackaging(db, d.id(), a.packagingPayment, a.packagingDays, {0, a.user, a.employee});
    if (d.ID_DOKUMENTU_HANDLOWEGO) invoices::approveWithDocument(db, d.ID_DOKUMENTU_HANDLOWEGO);
    return {};
}
const Procedure registered{approveChange};
}
