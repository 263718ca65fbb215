// Opens the warehouse document that carries positions of an open commercial document, and answers its id. It is numbered when that one is
// approved, by the format in force then.
#include "platform/procedures/commercial/documents.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/calls.hpp"

namespace {
using namespace warehouse;

Rows add(Server& db, const QZ_DodajWTleDokumentMagazynowy& a)
{
    const auto found = db.select<int16, ref, ref>(
        "select FLAGA_STANU, SEMAFOR, ID_PRACOWNIKA from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", a.invoice);
    if (found.empty()) throw Refusal("Nie znaleziono dokumentu handlowego!");
    const auto [state, holder, employee] = found[0];
    refuseForeignLock(db, holder, a.user);
    holdHere(db, "DOKUMENT_HANDLOWY", a.invoice);
    if (state != added && state != changed) throw Refusal("Dokument handlowy nie jest otwarty do edycji!");

    Document d = headerOfType(db, a.type);
    d.ID_MAGAZYNU = a.warehouse;
    d.DATA = a.day;
    d.ID_KONTRAHENTA = a.contractor;
    d.PRZYCHOD = a.receipt;
    d.ROZCHOD = a.issue;
    d.RODZAJ_DOKUMENTU = a.kind;
    if (!a.valuation.blank()) d.WYCENA = a.valuation;
    d.BRUTTO_NETTO = a.mode;
    d.ID_UZYTKOWNIKA = a.user;
    d.ID_PRACOWNIKA = employee;
    d.TRYBREJESTRACJI = byte(a.registration);
    d.MARZOWY = a.marginVat;
    d.ID_DOKUMENTU_HANDLOWEGO = a.invoice;
    const ref id = addDocument(db, d);
    updateRow(db, "DOKUMENT_MAGAZYNOWY", id, {{"ID_DOKUMENTU_HANDLOWEGO", a.invoice}, {"UWAGI", CLIP(a.remarks)}});
    invoices::giveUsualAddress(db, invoices::readInvoice(db, a.invoice), id);
    return Rows::of(id);
}
const Procedure registered{add};
}
