// Opens a new warehouse document for the user and answers its id.
#include "platform/procedures/warehouse/calls.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace {
using namespace warehouse;

Rows add(Server& db, const QZ_DodajDokumentMagazynowy& a)
{
    Document d = headerOfType(db, a.type);
    d.ID_MAGAZYNU = a.warehouse;
    d.DATA = a.day;
    d.ID_KONTRAHENTA = a.contractor;
    d.ID_MAGAZYNU_DOCELOWEGO = a.target;
    d.PRZYCHOD = a.receipt;
    d.ROZCHOD = a.issue;
    d.RODZAJ_DOKUMENTU = a.kind;
    d.WYCENA = a.valuation;
    d.BRUTTO_NETTO = a.mode;
    d.ID_UZYTKOWNIKA = a.user;
    d.TRYBREJESTRACJI = byte(a.registration);
    d.MARZOWY = a.marginVat;
    return Rows::of(addDocument(db, d));
}
const Procedure registered{add};
}
