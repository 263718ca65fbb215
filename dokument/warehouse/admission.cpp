#include "dokument/warehouse/admission.hpp"
#include "dokument/frame.hpp"
#include "platform/services/vestran/documentrights.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/rights.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

// Empty = nothing stands in the way.
std::string againstChangingInvoiced()
{
    if (!DOKMAG.ID_DOKUMENTU_HANDLOWEGO) return {};
    auto invoice = rows<bool, bool>("select DOK_ZAKSIEGOWANY, DOK_ZABLOKOWANY from DOKUMENT_HANDLOWY where ID_DOKUMENTU_HANDLOWEGO={}",
                                    DOKMAG.ID_DOKUMENTU_HANDLOWEGO);
    if (invoice.failed) return FILEERRORMSG();
    auto [posted, blocked] = invoice.empty() ? std::tuple(false, false) : invoice[0];
    const std::string forbidden = "Twoje uprawnienia nie pozwalają na edycję ";
    if (posted && !POBIERZUPRAWNIENIE("EDokHandlKsieg")) return forbidden + "zaksięgowanych dokumentów handlowych!";
    if (blocked && !POBIERZUPRAWNIENIE("EDokHandlBlok")) return forbidden + "zablokowanych dokumentów handlowych!";
    if (DOKMAG.DOK_ZABLOKOWANY && !POBIERZUPRAWNIENIE("EDokMagZafaktPoBlok"))
        return forbidden + "zablokowanych i zafakturowanych dokumentów magazynowych!";
    return {};
}

}

bool mayViewWarehouseDocument()
{
    if (POBIERZUPRAWNIENIE("ODokMag") && maySee(DOKMAG)) return true;
    MSG_OSTRZEZENIE("Brak uprawnień na oglądanie dokumentów magazynowych!");
    return false;
}

bool mayChangeWarehouseDocument()
{
    if (KontrolaEdycjiDokMag() != Verdict::allowed) return false;
    std::string objection = againstChangingInvoiced();
    if (!objection.empty()) MSG_OSTRZEZENIE(objection);
    return objection.empty();
}
