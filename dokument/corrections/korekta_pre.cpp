#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/corrections/windows.hpp"
#include "platform/kadris/window.hpp"
#include "platform/procedures/commercial/invoices.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

namespace {

void correctCommercial(byte request)
{
    if (!DOKH.ID_DOKUMENTU_HANDLOWEGO) return KOREKTA_BRW();
    if (DOKH.TRYBREJESTRACJI == invoices::pattern) return MSG_OSTRZEZENIE("Nie można korygować szablonu dokumentu seryjnego!");
    const Text<5> correcting =
        one<std::string>("select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU=dbo.HX_Func_PodajTypKorekty({})", DOKH.ID_TYPU);
    if (correcting.blank())
        return MSG_OSTRZEZENIE("Dla dokumentów typu "
                               + one<std::string>("select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", DOKH.ID_TYPU)
                               + " nie zdefiniowano typu korekty!");
    TrybKorektyFR = correcting == "FRk";
    if (DOKH.DOK_KOREKTY && (request == changeRecord || request == viewRecord)) return KOREKTA_UPD(request);
    if (DOKH.DOK_KOREKTY && DOKH.read(DOKH.ID_DOK_ORYGINALNEGO)) return MSG_OSTRZEZENIE("Błąd odczytu dokumentu oryginalnego!");
    KOREKTA_BRW();
}

}

void KOREKTA_PRE(byte request)
{
    const short called = DOKH.saveBuffer();
    GLOBALRESPONSE = cancelled;
    correctCommercial(request);
    TrybKorektyFR = 0;
    DOKH.restoreBuffer(called);
}
