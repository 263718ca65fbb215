// The kept criteria of the commercial document filter, and the condition that they make.
#include "dokument/frame/filters/documentconditions.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/marks.hpp"
#include "platform/services/session.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/globals.hpp"

namespace document_filter {

CommercialCriteria GLOFH;
const OfUser commercialFilter{GLOFH};

namespace {

constexpr Documents commercialDocuments{
    CommercialCriteria::owner, "A.ID_DOKUMENTU_HANDLOWEGO", "id_dok_handlowego", "typ_dokumentu_handlowego", "typ_dokumentu", "h"};

// `term` is one of a partial key.
std::string idsWhere(text term) { return "select A.ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY A where " + std::string(term); }

// Warehouses of one synchronisation mark share their articles: the same catalogue index is the same article in all of them.
void addArticleOfSynchronisedWarehouses(DocumentConditions& all, ref article)
{
    Conditions twins;
    twins.equals("a2.id_artykulu", article)
        .when(article < 0, "a2.id_artykulu in (" + selectMarkedThen(MarkKind::articles, article) + ")")
        .equals("m.id_firmy", GLO::ID_FIRMY)
        .equals("m2.WYROZNIK_SYNCHRONIZACJI", GLO::TORVAN_WYROZNIK_SYNCHRONIZACJI)
        .add("(m.id_magazynu={} or m.WYROZNIK_SYNCHRONIZACJI=m2.WYROZNIK_SYNCHRONIZACJI)", GLO::ID_MAGAZYNU);
    all.addPositions(Conditions().among("pdm.id_artykulu",
                                        "select a.id_artykulu from artykul a inner join magazyn m on (a.id_magazynu=m.id_magazynu) "
                                        "inner join artykul a2 on (a2.indeks_katalogowy=a.indeks_katalogowy) "
                                        "inner join magazyn m2 on (m2.id_magazynu=a2.id_magazynu)",
                                        twins));
}

void addOrigin(DocumentConditions& all, const CommercialCriteria& criteria)
{
    constexpr text corrected = "A.ID_OST_KOREKTY<>A.ID_DOKUMENTU_HANDLOWEGO";
    all.addOrders(Conditions().holds(criteria.ZAM_KLIENTA ? "z.nr_zamowienia_klienta" : "z.numer", criteria.NUMER_ZAM),
                  {"pdm.id_poz_zam", "pdm.id_poz_zam_zal"});
    all.holds("A.NUMER_PARAGONU", criteria.NUMER_PARAGONU)
        .when(criteria.Z_SADU, "A.ID_DOKUMENTU_HANDLOWEGO in (select id_dokumentu_handlowego from dokument_magazynowy where id_sadu>0)")
        .oneOf(criteria.DOKSER, {"A.ID_SZABDOKSER>0", "A.ID_SZABDOKSER>0", corrected});
    if (criteria.DOKSER) all.ledBy(idsWhere(criteria.DOKSER == criteria.corrected ? corrected : "A.ID_SZABDOKSER"));
    if (criteria.DOKSER != criteria.ofTemplate || criteria.NRSZABLONU.blank()) return;
    all.among("A.ID_SZABDOKSER", "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_HANDLOWY",
              Conditions().add("TRYBREJESTRACJI={}", Registration::pattern).holds("NUMER", criteria.NRSZABLONU));
}

void addDays(DocumentConditions& all, const CommercialCriteria& criteria)
{
    all.between(limits(criteria.ZAKRESOKRES), "A.DATA_SPRZEDAZY", criteria.ZAKRESDATAOD, criteria.ZAKRESDATADO);
    all.linked(commercialDocuments.key, "select ID_DOKUMENTU_HANDLOWEGO from DOKUMENT_MAGAZYNOWY with (nolock)",
               Conditions().between(limits(criteria.WPLYWOKRES), "DATA", criteria.WPLYWDATAOD, criteria.WPLYWDATADO))
        .linked(commercialDocuments.key, "select ID_DOKUMENTU_HANDLOWEGO from INTER_DOK_VAT_V with (nolock)",
                Conditions().between(limits(criteria.DATAVATOKRES), "DATA_VAT", criteria.DATAVATOD, criteria.DATAVATDO))
        .between(limits(criteria.DATA_OTRZYMANIA_OKRES), "A.DATA_OTRZYMANIA", criteria.DATA_OTRZYMANIA_OD, criteria.DATA_OTRZYMANIA_DO);
}

void addFlags(DocumentConditions& all, const CommercialCriteria& criteria)
{
    constexpr byte set = 1;
    const std::pair<byte, std::string> rareFlags[] = {
        {criteria.ZALICZKA_ODROCZONA, "A.ZALICZKA_ODROCZONA"},
        {criteria.TROJSTRONNYUE, "A.TROJSTRONNY_UE"},
        {criteria.POTWIERDZONYUE, "A.POTWIERDZONY_UE"},
        {criteria.UPROSZCZONY, "A.UPROSZCZONY"},
        {criteria.ODWROTNY, "A.ODWROTNY"},
        {criteria.DOK_ZABLOKOWANE, "A.DOK_ZABLOKOWANY"},
    };
    for (const auto& [wanted, column] : rareFlags) {
        all.oneOf(wanted, {column + "=1", column + "=0"});
        if (wanted == set) all.ledBy(idsWhere(column));
    }
    if (criteria.MARZOWY == set) all.ledBy(idsWhere("A.MARZOWY"));
    all.oneOf(criteria.FISKALNY, {"A.FISKALNY_OK=1", "A.FISKALNY_OK=0"});
}

// Only an unusual document, or one that is being added, may have no settlement.
void addSettlement(DocumentConditions& all, byte state)
{
    enum { settled = 1, partly, unsettled };
    const std::string open = "select ID_DOKUMENTU from ROZRACHUNEK where ROZLICZONY<Rozrachunek::wholly and +TYP_DOK='h'";
    all.oneOf(state, {"A.ROZLICZONY=Rozrachunek::wholly", "A.ROZLICZONY=Rozrachunek::partly", "A.ROZLICZONY=Rozrachunek::open"});
    if (state == partly) all.ledBy(open + " and +ROZLICZONY=Rozrachunek::partly");
    if (state == unsettled)
        all.ledBy(open + " union all " + idsWhere("A.FLAGA_STANU") + " union all " + idsWhere(DokumentHandlowy::unusual));
}

// The corrections of an advance invoice are registered as it is. ID_FZAL_OST names the last document of its chain: the final
// invoice, once there is one.
void addAdvances(Conditions& all, byte kind)
{
    enum { noAdvances = 1, noneButFinal = 10 };
    const std::string isAdvance = sqlText("TRYBREJESTRACJI={}", Registration::advance),
                      isOrdinary = sqlText("TRYBREJESTRACJI={}", Registration::ordinary);
    const std::string advance = "A." + isAdvance + " and A.DOK_KOREKTY is null";
    const std::string chainEndsIn =
        advance + " and exists (select 1 from DOKUMENT_HANDLOWY z where z.ID_DOKUMENTU_HANDLOWEGO=A.ID_FZAL_OST and ";
    const std::string closed = chainEndsIn + "z." + isOrdinary + ")";
    const std::string unclosed =
        chainEndsIn + "((z." + isAdvance + " and isnull(z.DOK_KOREKTY,0)=0) OR (z." + isOrdinary + " and z.DOK_KOREKTY=1)))";
    const std::string finalInvoice = "A." + isOrdinary + " and A.ID_FZAL_OST=A.ID_DOKUMENTU_HANDLOWEGO";
    const std::string paidInFull =
        advance + " and A.ID_FZAL_OST=A.ID_DOKUMENTU_HANDLOWEGO and A.POZOSTALO=0 and dbo.WU_Func_CzyFzal100procent(A.ID_FZAL_ORG,{})=1";
    constexpr int anyIssues = 0, withoutIssues = 1, withIssues = 2;
    all.oneOf(kind, {"A." + isOrdinary + " and A.ID_FZAL_OST<>A.ID_DOKUMENTU_HANDLOWEGO", advance, finalInvoice, closed,
                     "((" + closed + ") or (" + finalInvoice + "))", "A.ID_FZAL_ORG>0 and A.ID_FZAL_OST>0 and A.DOK_KOREKTY=1",
                     sqlText(paidInFull, withoutIssues), sqlText(paidInFull, withIssues), sqlText(paidInFull, anyIssues), "A." + isOrdinary,
                     unclosed});
    all.when(kind && kind != noAdvances && kind != noneButFinal, DokumentHandlowy::unusual);
}

}

std::string BudujFiltrDokHandl(const CommercialCriteria& criteria)
{
    DocumentConditions all(commercialDocuments, criteria);
    all.equals("A.ID_MAGAZYNU", criteria.ID_MAGAZYNU)
        .when(criteria.ID_MAGAZYNU < 0, "A.ID_MAGAZYNU in (" + selectMarkedThen(MarkKind::warehouses, criteria.ID_MAGAZYNU) + ")")
        .oneOf(criteria.TRYB_SUMOWANIA, {"A.OBLICZANIE_WG_CEN='Netto'", "A.OBLICZANIE_WG_CEN='Brutto'"})
        .equals("A.FORMA_PLATNOSCI", criteria.FORMA_PLAT)
        .when(criteria.KOSZTYDODATKOWE, "A.ID_DOKUMENTU_HANDLOWEGO in (select k.id_dokumentu_handlowego from KOSZT_DOK_HANDL k)");
    if (criteria.WG_TYPU_SYGN != criteria.anyType) all.addType();
    if (criteria.ASORTYMENT == 0 || CLIP(GLO::TORVAN_WYROZNIK_SYNCHRONIZACJI).empty()) all.addArticle();
    else addArticleOfSynchronisedWarehouses(all, criteria.ASORTYMENT);
    addSettlement(all, criteria.STAN_TRANSAKCJI);
    addOrigin(all, criteria);
    addDays(all, criteria);
    addFlags(all, criteria);
    addAdvances(all, criteria.ZALICZKOWY);
    all.addRest();
    all.when(criteria.FLAGAKWOTA, invoicePricesVisible());  // else a range of values would give the hidden ones away
    return all.sql();
}

}
