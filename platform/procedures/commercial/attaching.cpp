// The procedures that put existing warehouse documents under an open commercial one, and the questions asked before.
#include "platform/procedures/commercial/demands.hpp"
#include "platform/procedures/commercial/payments.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/warehouse/totals.hpp"

namespace invoices {
namespace {
const std::string presentCode = "(select case p.RODZAJ_POZYCJI when 'R' then a.VAT_SPRZEDAZY else a.VAT_ZAKUPU end from ARTYKUL a"
                                " where a.ID_ARTYKULU = p.ID_ARTYKULU)";
const std::string outdated = "p.KOD_VAT <> " + presentCode + " and " + std::string(agreedCode) + " is null";

struct One : Group {
    COLUMN(ref, invoice);
    COLUMN(ref, document);
    COLUMN(ref, user);  // when detaching: the form's mode
};
Rows attachOne(Server& db, const One& a)
{
    attach(db, openInvoice(db, a.invoice, a.user), a.document);
    payments::takeAdvancesOfOrders(db, a.invoice);
    return {};
}
Rows detachOne(Server& db, const One& a)
{
    detach(db, openInvoice(db, a.invoice), a.document);
    return {};
}

struct Many : Group {
    COLUMN(ref,   invoice);
    COLUMN(int32, marks);
    COLUMN(ref,   user);
    COLUMN(bool,  presentCodes);
};
Rows attachMarked(Server& db, const Many& a)
{
    const Invoice h = openInvoice(db, a.invoice, a.user);
    for (const warehouse::Document& d : warehouse::markedDocuments(db, a.marks, a.user))
        if (d.ID_DOKUMENTU_HANDLOWEGO || warehouse::readDocument(db, d.id()).ID_DOKUMENTU_HANDLOWEGO != h.id()) attach(db, h, d.id());
    if (a.presentCodes) {
        const std::string taken = sqlText("p.ID_DOK_HANDLOWEGO = {} and p.FLAGA_STANU = {}", h.id(), attached);
        db.execute("update POZYCJA_DOKUMENTU_MAGAZYNOWEGO as p set KOD_VAT = " + presentCode + " where " + outdated + " and " + taken);
        warehouse::completePrices(db, "POZYCJA_DOKUMENTU_MAGAZYNOWEGO", taken, h.OBLICZANIE_WG_CEN);
    }
    payments::takeAdvancesOfOrders(db, h.id());
    return {};
}

struct Marked : Group {
    COLUMN(ref,   user);
    COLUMN(int32, marks);
};
Rows askAboutCodes(Server& db, const Marked& a)
{
    if (anyRow(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where p.ID_DOK_MAGAZYNOWEGO in " + marked(a.marks, a.user)
                       + " and p.ILOSC > 0 and " + outdated))
        throw Refusal("Na dokumentach magazynowych są pozycje ze stawką VAT inną niż obecna stawka artykułu.|"
                      "Czy zmienić stawki VAT pozycji na obecne?");
    return {};
}

const Procedure registered[] = {
    {"QZ_DolaczWZdoDokumentuHandlowego", attachOne},
    {"QZ_OdlaczWZdoDokumentuHandlowego", detachOne},
    {"QZ_DolaczWieleWZdoDokumentuHandlowego", attachMarked},
    {"WU_KontrolaStawekVATnaDokMagazynowych", askAboutCodes},
};

// A sale in a currency takes no corrected documents.
bool anyUninvoiced(Server& db, ref contractor, ref company, bool sale, bool inCurrency)
{
    return anyRow(db,
                  "from DOKUMENT_MAGAZYNOWY d cross join TYP_DOKUMENTU_MAGAZYNOWEGO t on t.ID_TYPU = d.ID_TYPU where d.ID_KONTRAHENTA = {}"
                  " and d.ID_DOKUMENTU_HANDLOWEGO is null and d.ID_FZAL_ORG is null and d.ID_FIRMY = {} and d.RODZAJ_DOKUMENTU = {}"
                  " and t.FAKTURA = 1 and d.FLAGA_STANU = EditState::atRest and d."
                      + std::string(Registration::movesGoods) + " and (not {} or d.ID_OST_KOREKTY = d.ID_DOK_MAGAZYNOWEGO)",
                  contractor, company, sale ? "WZ" : "PZ", sale && inCurrency);
}
const ScalarFunction registeredUninvoiced{"WU_Func_CzyJestDokMagdlaKontrahenta", anyUninvoiced};

bool realizesShopOrder(Server& db, ref invoice)
{
    return anyRow(
        db,
        "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p cross join POZYCJA_ZAMOWIENIA o on o.ID_POZYCJI_ZAMOWIENIA = coalesce(p.ID_POZ_ZAM,"
        " p.ID_POZ_ZAM_ZAL) cross join ZAMOWIENIE z on z.ID_ZAMOWIENIA = o.ID_ZAMOWIENIA where p.ID_DOK_HANDLOWEGO = {}"
        " and z.ZAMOWIENIE_INTERNETOWE = 1",
        invoice);
}
const ScalarFunction registeredShop{"WU_Func_CzyDHzZamInternetowego", realizesShopOrder};
}
}
