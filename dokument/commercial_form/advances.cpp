#include "dokument/commercial_form/sources.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/vat.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/subjects.hpp"
#include "platform/tables/pozycja_dokumentu_magazynowego_v.hpp"

namespace commercial_form {
namespace {

bool hasSuccessor() { return DOKH.ID_FZAL_ORG > 0 && DOKH.ID_FZAL_OST != documentId(); }

// False = the gross ones do.
bool netPricesStay()
{
    constexpr int32 netButton = 2;
    return !runSql(sqlText("call WU_KontrolaZmianyVatFakturyZaliczkowej({})", documentId()))
           && MESSAGE(FILEERRORMSG(), "TORVAN: Pytanie", ICON::QUESTION, "&Brutto|&Netto") == netButton;
}

// The issues that wait for this invoice, as they have realized the order for which the advance was paid.
std::string issuedFromOrder(ref firstAdvance)
{
    return subjectsOf(
        "DOKUMENT_MAGAZYNOWY d",
        sqlText("d.ID_DOKUMENTU_HANDLOWEGO is null and d.TRYBREJESTRACJI=Registration::ordinary and d.ID_DOK_MAGAZYNOWEGO in"
                " (select w.ID_DOK_MAGAZYNOWEGO from POZYCJA_DOKUMENTU_MAGAZYNOWEGO z cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO w"
                " on w.ID_POZ_ZAM=z.ID_POZ_ZAM_ZAL where z.ID_DOK_HANDLOWEGO={} and z.ID_POZ_ZAM_ZAL is not null and w.ILOSC>0)",
                firstAdvance),
        "NUMER");
}

}

void Advances::continueChain(ref first)
{
    DOKH.ID_FZAL_ORG = first;
    for (const auto& terms : rows<ref, ref, ref, ref, byte, byte, std::string, decimal, byte>(
             "select ID_TYPU, ID_KONTRAHENTA, ID_PLATNIKA, ID_RACHUNKU, DOK_WAL, DOK_WAL_KRAJOWY, SYM_WAL, NARZUT_RABAT, TROJSTRONNY_UE"
             " from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
             first))
        std::tie(DOKH.ID_TYPU, DOKH.ID_KONTRAHENTA, DOKH.ID_PLATNIKA, DOKH.ID_RACHUNKU, DOKH.DOK_WAL, DOKH.DOK_WAL_KRAJOWY, DOKH.SYM_WAL,
                 DOKH.NARZUT_RABAT, DOKH.TROJSTRONNY_UE) = terms;
}

void Advances::open()
{
    if (DOKH.ID_FZAL_ORG == 0 || edit.viewing()) return;
    const BoundVariable bound{"RC", goodsIssued};
    runOrWarn("&RC = call WU_SprawdzWZdoFzal({},3)", DOKH.ID_FZAL_ORG);
}

void Advances::prepare() { Proportions.hidden = !isAdvance() || edit.adding() || !hasSeveralRates(); }

bool Advances::hasSeveralRates() const { return one<bool>("select dbo.WU_Func_CzyProporcjaZaliczkiVAT({})", documentId()); }
bool Advances::positionsFixed() const { return goodsIssued || (isAdvance() && (continuesChain() || hasSuccessor())); }

bool Advances::allowsChangeOfRow(bool byDoubleClick) const
{
    if (byDoubleClick && isFinal()) return refused("Nie można modyfikować pozycji faktury zaliczkowej końcowej");
    if (isAdvance() && positionsFixed()) return refused("Nie można modyfikować pozycji faktury zaliczkowej ");
    return !isAdvance() || POZDOKMAGV.ID_POZ_ZAM_ZAL == 0
           || refused(
               "Nie można modyfikować pozycji faktury zaliczkowej przeniesionej z zamówienia!|"
               "Proszę anulować fakturę, zmodyfikować zamówienie a następnie ponownie przenieść zmodyfikowane pozycje z zamówienia.");
}

void Advances::headerCreated()
{
    if (!continuesChain()) return;
    constexpr text question =
        "Czy utworzyć automatycznie dokumenty magazynowe dla pozycji faktury zaliczkowej?| UWAGA! W przypadku wybrania "
        "\"NIE\" faktura pozostanie bez pozycji w celu ręcznego dowiązania do niej już istniejących dokumentów WZ!";
    const std::string issued = isAdvance() ? "" : issuedFromOrder(DOKH.ID_FZAL_ORG);
    const std::string warned =
        issued.empty() ? std::string(question) : std::string(question) + "|Towar z zamówienia wydano już na: " + issued;
    if (isAdvance()
        || MESSAGE(warned, "TORVAN: Pytanie", ICON::QUESTION, BUTTON::YES + BUTTON::NO, issued.empty() ? BUTTON::YES : BUTTON::NO)
               == BUTTON::YES)
        copyPositions();
    LADUJDMFAKTURY(documentId());
}

void Advances::copyPositions()
{
    const bool kept = netPricesStay();
    const bool copied = runOrWarn(call(WU_PowielDokHandlowy{.company = GLO::ID_FIRMY,
                                                            .contractor = DOKH.ID_KONTRAHENTA,
                                                            .invoice = documentId(),
                                                            .first = DOKH.ID_FZAL_ORG,
                                                            .day = DOKH.DATA_WYSTAWIENIA,
                                                            .user = GLO::ID_UZYTKOWNIKA,
                                                            .registration = DOKH.TRYBREJESTRACJI,
                                                            .netPricesStay = kept}));
    broken = !copied && isAdvance();
    if (broken) MSG_OSTRZEZENIE("Faktura zaliczkowa nie może zostać zatwierdzona!");
}

bool Advances::ratesValid() const { return !isFinal() || runOrWarn("call WU_KontrolaVatFakturyZaliczkowej({})", documentId()); }

void Advances::afterApproval()
{
    if (isAdvance() && (edit.adding() || list.goodsChanged || totals.vatMoved()) && hasSeveralRates()) UstawProporcjeZaliczki();
}

void Advances::UstawProporcjeZaliczki()
{
    if (totals.DO_ZAPLATY <= 0)
        return MSG_OSTRZEZENIE("Proporcje opodatkowania zaliczki w stawkach VAT można ustawić dla wartości większej niż 0 !");
    const bool shows = hasSuccessor() || edit.frozen();
    ProporcjeZaliczki(shows ? viewRecord : edit.request(), !shows, documentId());
}

}
