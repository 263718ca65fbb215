#include "platform/procedures/warehouse/copies.hpp"
#include "platform/procedures/commercial/header.hpp"
#include "platform/procedures/common/copying.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/prices/terms.hpp"

namespace warehouse {
namespace {
constexpr text positions = "POZYCJA_DOKUMENTU_MAGAZYNOWEGO";

struct Terms : Group {
    COLUMN(ref,         ID_ARTYKULU);
    COLUMN(decimal,     ILOSC);
    COLUMN(std::string, RODZAJ_POZYCJI);
    COLUMN(std::string, JEDNOSTKA);
    COLUMN(decimal,     PRZELICZNIK);
    COLUMN(std::string, KOD_VAT);
    COLUMN(decimal,     CENA_NETTO);
    COLUMN(decimal,     CENA_BRUTTO);
    COLUMN(decimal,     CENA_NETTO_WAL);
    COLUMN(decimal,     CENA_BRUTTO_WAL);
    COLUMN(decimal,     RABAT);
    COLUMN(decimal,     RABAT2);
    COLUMN(decimal,     OPAKOWANIA_WYDANO);
    COLUMN(decimal,     OPAKOWANIA_PRZYJETO);
    COLUMN(std::string, NR_PACZKI);
    COLUMN(std::string, ZNACZNIK_CENY);
    COLUMN(decimal,     CZB_MARZA);
    COLUMN(decimal,     askedNet, "= coalesce(" AGREED_IN_CURRENCY("CENA_NETTO") ", 0)");
    COLUMN(decimal,     askedGross, "= coalesce(" AGREED_IN_CURRENCY("CENA_BRUTTO") ", 0)");
    COLUMN(bool,        costKnown, "= (select a.CENA_ZAKUPU_BRUTTO > 0 from ARTYKUL a where a.ID_ARTYKULU = p.ID_ARTYKULU)");
    COLUMN(bool,        ordered, "= (select coalesce(f.ID_POZ_ZAM, f.ID_POZ_ZAM_ZAL) is not null from POZYCJA_DOKUMENTU_MAGAZYNOWEGO f"
                                 " where f.ID_POZ_DOK_MAG = p.ID_POZ_ORYGINALNEJ)");  // a correction names no order
    COLUMN(ref,         buyer, "= (select d.ID_KONTRAHENTA from DOKUMENT_MAGAZYNOWY d where d.ID_DOK_MAGAZYNOWEGO = p.ID_DOK_MAGAZYNOWEGO)");
};

// The discount of an order stands for the customer's usual one. What is sold without an order gets that from its invoice. The copy of an
// invoice costs what that did.
void leaveUsualToInvoice(Server& db, const Document& d, NewPosition& p)
{
    const ref invoice = d.ID_DOKUMENTU_HANDLOWEGO;
    const auto given = invoice ? db.value<decimal>("select NARZUT_RABAT from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO = {}", invoice)
                               : invoices::usualDiscount(db, d.ID_KONTRAHENTA, d.SEMAFOR);
    if (given == 0 || (invoice && p.discount != given) || !prices::takesDocumentDiscount(db, d.ID_FIRMY, p.article, p.priceSource)) return;
    p.discount = 0;
    p.documentDiscount = given;
}
}

ref copyPosition(Server& db, const Document& d, ref original, Copied as, const std::function<void(NewPosition&)>& change)
{
    const auto terms = readOne<Terms>(db, "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO p where ID_POZ_DOK_MAG = {}", original);
    if (!terms) throw Refusal("Nie znaleziono pozycji dokumentu!");
    const bool anew = as != Copied::sameSale;
    NewPosition p{.article = terms->ID_ARTYKULU,
                  .quantity = terms->ILOSC,
                  .direction = terms->RODZAJ_POZYCJI,
                  .unit = terms->JEDNOSTKA,
                  .factor = terms->PRZELICZNIK,
                  .vatCode = terms->KOD_VAT,
                  .price = {terms->CENA_NETTO, terms->CENA_BRUTTO},
                  .currencyPrice = {terms->CENA_NETTO_WAL, terms->CENA_BRUTTO_WAL},
                  .discount = terms->RABAT,
                  .documentDiscount = terms->RABAT2,
                  .packagingIssued = terms->OPAKOWANIA_WYDANO,
                  .packagingReceived = terms->OPAKOWANIA_PRZYJETO,
                  .parcel = anew ? "" : terms->NR_PACZKI,
                  .priceSource = terms->ZNACZNIK_CENY,
                  .marginPrice = anew && terms->costKnown ? 0 : terms->CZB_MARZA,
                  .agreed = as == Copied::ofTemplate,
                  .byHand = !anew,
                  .passesBlocks = !anew};
    if (anew && terms->askedNet != 0 && terms->RODZAJ_POZYCJI == "P")
        p.price = bothSides({money(terms->askedNet), money(terms->askedGross)}, d.BRUTTO_NETTO, vatRate(db, p.vatCode));
    if (as == Copied::anew && terms->ordered && p.discount != 0 && d.sells()) leaveUsualToInvoice(db, d, p);
    if (change) change(p);
    const ref copy = addPosition(db, d, p);
    const std::string batch = anew ? "NR_SERII, DATA_WAZNOSCI" : "", ofBuyer = "AKCYZA, I_KOD_KRAJU_PRZEZ_WYS";
    copyDetails(db, positions, original, positions, copy, terms->buyer == d.ID_KONTRAHENTA ? batch : batch + ", " + ofBuyer);
    return copy;
}

void makeWayForAddress(Server& db, const Document& d)
{
    db.execute("delete from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {} and not exists (select 1 from POZYCJA_DOKUMENTU_MAGAZYNOWEGO"
               " where ID_DOK_MAGAZYNOWEGO = {}) and ID_MIEJSCA_DOSTAWY = (select ID_MIEJSCA_DOSTAWY_DOM from KONTRAHENT"
               " where ID_KONTRAHENTA = {})",
               d.id(), d.id(), d.ID_KONTRAHENTA);
}

void copyAddress(Server& db, ref original, const Document& copy)
{
    const bool ofSameContractor = readDocument(db, original).ID_KONTRAHENTA == copy.ID_KONTRAHENTA;
    if (ofSameContractor && !anyRow(db, "from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}", original)) return;
    if (ofSameContractor) {
        makeWayForAddress(db, copy);
        db.execute("insert into DOSTAWA (ID_DOK_MAGAZYNOWEGO, ID_MIEJSCA_DOSTAWY, ID_FORMY_DOSTAWY) select {}, ID_MIEJSCA_DOSTAWY,"
                   " ID_FORMY_DOSTAWY from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {}"
                   " and not exists (select 1 from DOSTAWA where ID_DOK_MAGAZYNOWEGO = {})",
                   copy.id(), original, copy.id());
    } else if (copy.RODZAJ_DOKUMENTU == "WZ") db.call("HX_DodajDomDostaweDlaDok", copy.id(), +ofWarehouse, copy.ID_KONTRAHENTA);
}
}
