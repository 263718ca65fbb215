#include "dokument/warehouse/admission.hpp"
#include "dokument/corrections.hpp"
#include "dokument/frame.hpp"
#include "dokument/warehouse.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/common/stocktaking.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

// Empty = nothing stands in the way.
std::string againstChangingInvoiced()
{
    if (!DOKMAG.ID_DOKUMENTU_HANDLOWEGO) return {};
    auto invoice = tryRows<bool, bool>("select DOK_ZAKSIEGOWANY, DOK_ZABLOKOWANY from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                       DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    if (invoice.failed) return FILEERRORMSG();
    auto [posted, blocked] = invoice.empty() ? std::tuple(false, false) : invoice[0];
    const std::string forbidden = "Twoje uprawnienia nie pozwalają na edycję ";
    if (posted && !may("EDokHandlKsieg")) return withMissingRight(forbidden + "zaksięgowanych dokumentów handlowych!", "EDokHandlKsieg");
    if (blocked && !may("EDokHandlBlok")) return withMissingRight(forbidden + "zablokowanych dokumentów handlowych!", "EDokHandlBlok");
    if (DOKMAG.DOK_ZABLOKOWANY && !may("EDokMagZafaktPoBlok"))
        return withMissingRight(forbidden + "zablokowanych i zafakturowanych dokumentów magazynowych!", "EDokMagZafaktPoBlok");
    return {};
}

}

bool mayOpenWarehouseCorrections() { return mayOrWarned("KorDokMag", "Brak uprawnień na dostęp do korekt dokumentów magazynowych!"); }

void viewWarehouseDocument()
{
    if (!mayOrWarned(Action::view, DocumentFamily::warehouse, DOKMAG.ID_DOK_MAGAZYNOWEGO)) return;
    GLOBALREQUEST = changeRecord;
    if (DOKMAG.DOK_KOREKTY) {
        if (mayOpenWarehouseCorrections()) KOREKTADOKMAG_PRE(viewRecord);
    } else if (ofKind(DOKMAG, {"PZ", "WZ", "MW", "MP", "RO"})) POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::view);
    else if (isStocktaking(DOKMAG)) ARTYKUL_REMANENTU_BRW(DOKMAG.ID_DOK_MAGAZYNOWEGO);
    GLOBALREQUEST = 0;
}

bool mayChangeWarehouseDocument()
{
    if (!KontrolaEdycjiDokMag()) return false;
    std::string objection = againstChangingInvoiced();
    if (!objection.empty()) MSG_OSTRZEZENIE(objection);
    return objection.empty();
}
