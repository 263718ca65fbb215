#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/corrections/windows.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {

bool correctCommercial(byte request)
{
    if (!DOKH.ID_DOKUMENTU_HANDLOWEGO) return KOREKTA_BRW();
    if (DOKH.TRYBREJESTRACJI == invoices::pattern) return refused("Nie można korygować szablonu dokumentu seryjnego!");
    const Text<5> correcting =
        one<std::string>("select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU=dbo.HX_Func_PodajTypKorekty({})", DOKH.ID_TYPU);
    if (correcting.blank())
        return refused("Dla dokumentów typu "
                       + one<std::string>("select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", DOKH.ID_TYPU)
                       + " nie zdefiniowano typu korekty!");
    if (DOKH.DOK_KOREKTY && (request == changeRecord || request == viewRecord)) return KOREKTA_UPD(request), false;
    if (DOKH.DOK_KOREKTY && DOKH.read(DOKH.ID_DOK_ORYGINALNEGO)) return refused("Błąd odczytu dokumentu oryginalnego!");
    return KOREKTA_BRW();
}

}

bool KOREKTA_PRE(byte request)
{
    const short called = DOKH.saveBuffer();
    GLOBALRESPONSE = cancelled;
    const bool marked = correctCommercial(request);
    DOKH.restoreBuffer(called);
    return marked;
}
