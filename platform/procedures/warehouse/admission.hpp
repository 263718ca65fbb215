// What may come onto a document, and what a new position takes from its article, contractor, delivery and document.
// A rule about new positions goes here, and then holds on every road to `addPosition`; what a document may not leave with is clearance.hpp.
#pragma once
#include "platform/procedures/commercial/vatcode.hpp"
#include "platform/procedures/warehouse/documents.hpp"

namespace warehouse {
ref articleIn(Server&, ref warehouse, ref article);  // itself, or the one of its catalogue index there; refuses when there is none
// 300 pieces must not arrive as 300 boxes where the stock is counted in those.
void refuseOtherStorageUnit(Server&, ref article, ref twin);

// All that decides about a position, in one statement: article a with unit j, the document's type y, its invoice h of type t, contractor k.
struct Entry : Group {
    COLUMN(ref,         warehouse, "= a.ID_MAGAZYNU");
    COLUMN(Text<1>,     kind, "= a.RODZAJ");
    COLUMN(std::string, unit, "= j.SKROT");
    COLUMN(bool,        divisible, "= coalesce(j.PODZIELNA, 1)");
    COLUMN(bool,        blocked, "= a.ZABLOKOWANY");
    COLUMN(bool,        marginGoods, "= a.MARZOWY");
    COLUMN(bool,        discountable, "= a.PODLEGA_RABATOWANIU = 1 and a.RODZAJ not like 'O%'");
    COLUMN(bool,        demandsDelivery, "= a.WYMUSZAJ_DOSTAWY = 1 and a.STAN > a.ZAREZERWOWANO");
    COLUMN(bool,        followsDeliveries, "= a.AKT_CEN_PRZY_DOSTAWIE");
    COLUMN(std::string, saleVat, "= a.VAT_SPRZEDAZY");
    COLUMN(std::string, purchaseVat, "= a.VAT_ZAKUPU");
    COLUMN(bool,        reverseCharge, "= a.ODWROTNY = 1");
    COLUMN(bool,        taxedAbroad, "= a.DOMYSLNY_VAT_ZA_GRANICA");
    COLUMN(decimal,     purchaseGross, "= a.CENA_ZAKUPU_BRUTTO");
    COLUMN(bool,        excise, "= a.AKCYZA = 1");
    COLUMN(bool,        exciseExempt, "= k.AKCYZA_ZWOLNIONY = 1");
    COLUMN(bool,        takesServices, "= " TAKES_SERVICES);
    COLUMN(bool,        ordinaryIssue, "= y.SYGNATURA = 'WZ'");
    COLUMN(bool,        invoiced, "= h.ID_DOKUMENTU_HANDLOWEGO is not null");
    COLUMN(bool,        sale, "= h.TYP_DOKUMENTU = 's'");
    COLUMN(std::string, signature, "= t.SYGNATURA");
    COLUMN(bool,        declared, "= t.SYGNATURA in ('FUE', 'FZUE')");  // for Intrastat
    COLUMN(date,        issued, "= h.DATA_WYSTAWIENIA");
    COLUMN(std::string, mode, "= h.OBLICZANIE_WG_CEN");
    COLUMN(bool,        inCurrency, "= h.DOK_WAL = 1");
    COLUMN(bool,        domesticCurrency, "= h.DOK_WAL_KRAJOWY = 1");
    COLUMN(decimal,     rate, "= case when h.PRZELICZNIK_WAL_PZ > 0 then h.PRZELICZNIK_WAL_PZ else h.PRZELICZNIK_WAL end");
    COLUMN(bool,        triangular, "= h.TROJSTRONNY_UE = 1");
    COLUMN(bool,        reversedInvoice, "= h.ODWROTNY = 1 and k.VAT_CZYNNY = 1");
    COLUMN(bool,        marginInvoice, "= h.MARZOWY = 1");
    COLUMN(bool,        blocksBelowCost, "= exists (select 1 from PARAMETR_KONFIGURACJI c where c.ZAKRES = 's' and c.ID_FIRMY = y.ID_FIRMY"
                                         " and c.ID_UZYTKOWNIKA = 0 and c.KLUCZ = 'CenaZakSprz' and c.WARTOSC = 'Blokuj')");
};
Entry entryOf(Server&, const Document&, ref article, ref invoice = 0);  // of an invoice other than the document's
void refuseUnfit(const Entry&, const Document&, const NewPosition&);
void refuseWithoutDelivery(const Entry&, const Document&, const NewPosition&);  // an issue of goods whose delivery the user chooses
const std::string& ordinaryVat(const Entry&, const Document&);                  // the article's own code there
std::string demandedVat(const Entry&);  // by its invoice; empty = the article's own code or the agreed one stands
std::string demandedVat(const Entry&, const invoices::VatTerms&);
// A price or a discount that the user could not have typed on this document gives way to what the program proposes.
void bringWithinRights(Server&, const Document&, NewPosition&);
// What to tell a user who could not type the prices, or the discounts, of all these positions `p` of open documents; empty = he could.
std::string objectionToPrices(Server&, const std::string& positions);
std::string objectionToDiscounts(Server&, const std::string& positions);
// The terms that the position does not bring itself: VAT code, prices in the invoice's currency, discounts, purchase price of a margin sale.
void complete(Server&, const Entry&, const Document&, NewPosition&);
}
