#include "dokument/corrections.hpp"
#include "dokument/corrections/windows.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"

namespace {

void correctWarehouse(byte request)
{
    const ref correction = DOKMAG.DOK_KOREKTY ? DOKMAG.ID_DOK_MAGAZYNOWEGO : ref();
    if (correction && DOKMAG.read(DOKMAG.ID_DOK_ORYGINALNEGO)) return MSG_OSTRZEZENIE("Błąd odczytu dokumentu oryginalnego!");
    if (DOKMAG.ID_SADU) return MSG_OSTRZEZENIE("Nie można korygować dokumentu pochodzącego z dokumentu SAD-u!");
    if (!ofKind(DOKMAG, {"WZ", "PZ"})) return MSG_OSTRZEZENIE("Korekty dotyczą tylko dokumentów WZ,PZ !");
    if (correction && (request == changeRecord || request == viewRecord)) KOREKTADOKMAG2_UPD(request, correction);
    else KOREKTADOKMAG_BRW();
}

}

void KOREKTADOKMAG_PRE(byte request)
{
    const short called = DOKMAG.saveBuffer();
    GLOBALREQUEST = 0;
    GLOBALRESPONSE = cancelled;
    correctWarehouse(request);
    DOKMAG.restoreBuffer(called);
}
