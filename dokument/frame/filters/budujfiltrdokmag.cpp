// The kept criteria of the warehouse document filter, and the condition that they make.
#include "dokument/frame/filters/documentconditions.hpp"
#include "kontrahent/articlecriterion.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/globals.hpp"

namespace document_filter {

WarehouseCriteria GLOFM;
const OfUser warehouseFilter{GLOFM};

namespace {

constexpr Documents warehouseDocuments{
    WarehouseCriteria::owner, "A.ID_DOK_MAGAZYNOWEGO", "id_dok_magazynowego", "typ_dokumentu_magazynowego", "rodzaj", "m"};
constexpr text invoices = "select h.ID_DOKUMENTU_HANDLOWEGO from dokument_handlowy h with (nolock)";

void addInvoicing(DocumentConditions& all, const WarehouseCriteria& criteria)
{
    all.oneOf(criteria.FAKTUROWANE,
              {"(A.ID_DOKUMENTU_HANDLOWEGO is not null or A.ID_FZAL_ORG is not null)",
               "A.ID_DOKUMENTU_HANDLOWEGO is null and A.ID_FZAL_ORG is null and 0=(select count(*) from dokument_magazynowy with (nolock) "
               "where id_dok_oryginalnego=A.ID_DOK_MAGAZYNOWEGO and ID_DOKUMENTU_HANDLOWEGO is not null)"});

    const std::string correctionInvoiced =
        "exists (select 1 from DOKUMENT_MAGAZYNOWY with (nolock) where ID_DOK_ORYGINALNEGO=A.ID_DOK_ORYGINALNEGO "
        "AND ID_DOKUMENTU_HANDLOWEGO is not null AND ID_DOK_MAGAZYNOWEGO>A.ID_DOK_MAGAZYNOWEGO)";
    // What an advance invoice has paid in full awaits no other.
    const std::string due = "A.ID_DOKUMENTU_HANDLOWEGO is null and +A.ID_FZAL_ORG is null and A.DATA_DH_WYMAGANA and A.DATA_DH_WYMAGANA>0"
                            " and not "
                            + correctionInvoiced;
    all.oneOf(criteria.DO_ZAFAKTUROWANIA, {"(A.ID_DOKUMENTU_HANDLOWEGO is not null or " + correctionInvoiced + ")", due,
                                           due + sqlText(" and A.DATA_DH_WYMAGANA<{}", TODAY())})
        .when(criteria.DM_FZAL, "A.ID_DOK_MAGAZYNOWEGO in (select ID_DOK_MAGAZYNOWEGO from dokument_magazynowy"
                                " where ID_FZAL_ORG>0 and +ID_DOKUMENTU_HANDLOWEGO is null)");  // else a final invoice has them

    if (!limits(criteria.DHZAKRESOKRES)) return;
    text day = criteria.DHTYP_DATY == 0 ? "h.DATA_SPRZEDAZY" : "h.DATA_WYSTAWIENIA";
    all.linked("A.ID_DOKUMENTU_HANDLOWEGO", invoices,
               Conditions().equals("+h.id_firmy", GLO::ID_FIRMY).between(true, day, criteria.DHZAKRESDATAOD, criteria.DHZAKRESDATADO));
}

void addLinkedNumbers(DocumentConditions& all, const WarehouseCriteria& criteria)
{
    Conditions invoice, eitherInvoice, packaging;
    invoice.holds("h.numer", criteria.NUMER_DOK_HAN);
    eitherInvoice.joinedBy("or").linked("A.ID_DOKUMENTU_HANDLOWEGO", invoices, invoice).linked("A.ID_FZAL_ORG", invoices, invoice);
    all.when(!invoice.empty(), "(" + eitherInvoice.sql() + ")");

    packaging.holds("m.numer", criteria.NUMER_WZ_RO);
    if (criteria.RO_DM == 0) all.among(warehouseDocuments.key, "select m.ID_RO from dokument_magazynowy m with (nolock)", packaging);
    else all.among("A.ID_RO", "select m.ID_DOK_MAGAZYNOWEGO from dokument_magazynowy m with (nolock)", packaging);

    all.addOrders(Conditions().holds("z.numer", criteria.NUMER_ZAM), {"pdm.id_poz_zam"});
    all.among("A.ID_ZLECENIA", "select z.ID_ZLECENIA from zlecenie_produkcyjne z with (nolock)",
              Conditions().holds("z.numer", criteria.NUMER_ZLE))
        .among(warehouseDocuments.key, "select s.id_dok_mag from sad s with (nolock)", Conditions().holds("s.numer", criteria.NUMER_SAD));
}

// A row without a warehouse document must stay out of the set: one NULL would make "not in" find nothing.
void addExcise(DocumentConditions& all, byte excise)
{
    const std::string id(warehouseDocuments.key), subject = "pdm.akcyza and pdm.akcyza=1";
    const std::string delivered = sqlText("(select d.id_dok_magazynowego from AKCYZA_DOSTAWA d "
                                          "where d.id_firmy={} and d.id_dok_magazynowego is not null)",
                                          GLO::ID_FIRMY);
    if (excise > 1) all.addPositions(Conditions().add(subject));
    all.oneOf(excise,
              {"not exists (select 1 from pozycja_dokumentu_magazynowego pdm where pdm.id_dok_magazynowego=" + id + " and " + subject + ")",
               id + " in " + delivered, id + " not in " + delivered});
}

}

std::string BudujFiltrDokMag(const WarehouseCriteria& chosen)
{
    const WarehouseCriteria criteria = meantThere(chosen, GLO::ID_MAGAZYNU);
    DocumentConditions all(warehouseDocuments, criteria);
    all.oneOf(criteria.WYCENA, {"A.WYCENA='Z'", "A.WYCENA='S'"});
    all.addType();
    all.addArticle();
    all.addPositions(Conditions().when(criteria.DATA_WAZNOSCI > 0, "pdm.data_waznosci and pdm.data_waznosci={}", criteria.DATA_WAZNOSCI));
    addInvoicing(all, criteria);
    addLinkedNumbers(all, criteria);
    addExcise(all, criteria.AKCYZA);
    all.equals("A.ID_MAGAZYNU_DOCELOWEGO", criteria.ID_MAGAZYNU_DOC)
        .when(criteria.WZ_WZK, "A.ID_OST_KOREKTY=A.ID_DOK_MAGAZYNOWEGO")
        .holds("A.odebral", criteria.ODEBRAL)
        .between(criteria.DATA_VAT_OD > 0 && criteria.DATA_VAT_DO > 0, "A.DATA_VAT", criteria.DATA_VAT_OD, criteria.DATA_VAT_DO)
        .among(warehouseDocuments.key, "select ID_DOK_MAGAZYNOWEGO from dostawa_v with (nolock)",
               Conditions().equals("nazwa_formy", criteria.FORMA_DOSTAWY));
    all.addRest();
    all.when(criteria.FLAGAKWOTA, pricesVisible());  // else a range of values would give the hidden ones away
    return all.sql();
}

}
