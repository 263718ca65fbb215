#include "dokument/commercial_form/sources.hpp"
#include "dokument/commercial_form/rows.hpp"
#include "dokument/invoicelinks.hpp"
#include "dokument/order_list/realization/steps.hpp"
#include "platform/procedures/commercial/calls.hpp"
#include "platform/services/marks.hpp"

namespace commercial_form {
namespace {

void takeRemarksOfDocuments()
{
    if (!settingIs("s", "UwagiDokMagNaDokHan")) return;
    const auto first = CLIP(one<std::string>(
        "select UWAGI from DOKUMENT_MAGAZYNOWY where ID_DOKUMENTU_HANDLOWEGO={} and UWAGI <> '' order by ID_DOK_MAGAZYNOWEGO limit 1",
        documentId()));
    if (!contains(DOKH.UWAGI, first)) DOKH.UWAGI = DOKH.UWAGI.blank() ? first : CLIP(DOKH.UWAGI) + "\r\n" + first;
}

void reloadDocumentMap()
{
    CZYSCDMFAKTURY(documentId());
    LADUJDMFAKTURY(documentId());
}

}

bool Sources::takesOrders() const
{
    return list.access().add && !continuesChain()
           && (inState(Registration::ordinary, Registration::deferred) || (edit.adding() && inState(Registration::advance)));
}

bool Sources::takesDocuments() const
{
    return documentId() > 0 && (inState(Registration::ordinary) || (edit.viewing() && inState(Registration::deferred)));
}

void Sources::prepare()
{
    Orders.hidden = Documents.hidden = edit.overDocument();
    Orders.disabled = !takesOrders();
    Documents.disabled = !takesDocuments();
}

void Sources::offerContractors()
{
    if (!edit.stored() || edit.frozen()) return;
    if (settingIs("u", "SprNFDokMagKon", "1") && takesDocuments() && DOKH.ID_FZAL_ORG == 0
        && one<bool>("select dbo.WU_Func_CzyJestDokMagdlaKontrahenta({},{},{},{})", DOKH.ID_KONTRAHENTA, GLO::ID_FIRMY, isSale(),
                     DOKH.DOK_WAL)
        && confirmed(
            "Dla wybranego kontrahenta istnieją dokumenty magazynowe nie związane z dokumentem handlowym.|Czy chcesz je zobaczyć ?"))
        owner.post({this, &Sources::chooseDocuments});
    if (settingIs("u", "SprNFZamKon", "1") && takesOrders()
        && one<bool>("select dbo.WU_Func_CzyJestZamowieniedlaKontrahenta({},{},{},{})", DOKH.ID_KONTRAHENTA, GLO::ID_FIRMY, isSale(),
                     DOKH.DOK_WAL)
        && confirmed("Dla wybranego kontrahenta istnieją niezrealizowane zamówienia.|Czy chcesz je zobaczyć ?"))
        owner.post({this, &Sources::realizeOrders});
}

void Sources::realizeOrders()
{
    if (!mayOrWarned("DokHandlRealZam", "Brak uprawnień na realizację zamówień!", DOKH.ID_MAGAZYNU) || owner.acceptTyped()
        || !currency.named())
        return;
    const OrderToRealize listed = std::exchange(edit.order, {});
    if (!payment.SprawdzLimitKupiecki()) return realization::releaseOrder(listed.id);
    edit.store();
    RealizedOrder realized = REALIZACJAZAMOWIEN(documentId(), DOKH.DATA_WYSTAWIENIA, WarehouseOrCommercial::commercial, DOKH.ID_KONTRAHENTA,
                                                isSale() ? RealizedAs::issue : RealizedAs::receipt,
                                                isAdvance() ? RealizationMode::allOpen : RealizationMode::chosen, listed);
    if (realized) addRealized(realized);
    slots.tell("RLZ2", realized.order, slotFlag("$CzyZrealizowano", realized.order > 0));
}

void Sources::addRealized(RealizedOrder& realized)
{
    if (!addRealizedPositions(realized)) return;
    addRemark(realized.remarks);
    edit.taxPointsSettled = false;
    reloadDocumentMap();
    list.wereAdded();
    list.Rows.first();
    owner.show();  // behind the questions that follow
    if (isSale() && !isAdvance()) offerOrderingPerson("PrzenosOsobeZamNaHan", documentId(), DocumentFamily::commercial, DOKH.ODEBRAL);
    payment.takeAdvances();
    KontynuujRealizacjeZamowienia(realized);
    payment.SprawdzLimitKupiecki();
    if (settingIs("s", "WerFormPlatZam", "Po realizacji zamówienia")) payment.SprawdzFormePlatnosciZamowien();
}

void Sources::chooseDocuments()
{
    if (owner.acceptTyped() || !slots.allow("WDM1")) return;
    edit.store();
    bool attached = false;
    const bool altered = list.alters([&] { attached = DOKUMENTYMAGDOKHANDL(edit.frozen() ? viewRecord : edit.request()) > 0; });
    slots.tell("WDM2", slotFlag("$CzyDodanoDokMagazynowe", attached));
    if (edit.frozen()) return;
    if (attached) return documentsAttached();
    if (!altered) return;
    edit.taxPointsSettled = false;  // some may have been let go
    reloadDocumentMap();
    list.wereChanged();
}

void Sources::documentsAttached()
{
    edit.taxPointsSettled = false;
    reloadDocumentMap();
    discount.takeOverAttached();
    list.wereAdded();
    discount.warnOfAttached();
    payment.takeAdvances();
    takeRemarksOfDocuments();
}

void Sources::attachMarked()
{
    const int32 marks = MarkKind::warehouseDocuments;
    const bool presentRates =
        !runSql(sqlText("call WU_KontrolaStawekVATnaDokMagazynowych({},{})", GLO::ID_UZYTKOWNIKA, marks)) && confirmed(FILEERRORMSG());
    if (runOrWarn("call QZ_DolaczWieleWZdoDokumentuHandlowego({},{},{},{})", documentId(), marks, GLO::ID_UZYTKOWNIKA, presentRates))
        documentsAttached();
}

void Sources::repeatReceipts()
{
    if (runOrWarn(call(WU_FakturaNieobrotowaDoWieluParagonow{.invoice = documentId(),
                                                             .kind = DOKH.TYP_DOKUMENTU,
                                                             .contractor = DOKH.ID_KONTRAHENTA,
                                                             .day = DOKH.DATA_WYSTAWIENIA,
                                                             .mode = DOKH.OBLICZANIE_WG_CEN,
                                                             .company = GLO::ID_FIRMY,
                                                             .warehouse = GLO::ID_MAGAZYNU,
                                                             .user = GLO::ID_UZYTKOWNIKA})))
        DOKH.UWAGI = one<std::string>("select UWAGI from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}", documentId());
    reloadDocumentMap();
    list.wereChanged();
}

}
