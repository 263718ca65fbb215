#include "dokument/corrections.hpp"
#include "dokument/corrections/windows.hpp"
#include "dokument/warehouse/documentstate.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/messages.hpp"

namespace {

bool correctWarehouse(byte request)
{
    const ref correction = DOKMAG.DOK_KOREKTY ? DOKMAG.ID_DOK_MAGAZYNOWEGO : ref();
    if (correction && DOKMAG.read(DOKMAG.ID_DOK_ORYGINALNEGO)) return refused("Błąd odczytu dokumentu oryginalnego!");
    if (DOKMAG.ID_SADU) return refused("Nie można korygować dokumentu pochodzącego z dokumentu SAD-u!");
    if (!ofKind(DOKMAG, {"WZ", "PZ"})) return refused("Korekty dotyczą tylko dokumentów WZ,PZ !");
    if (correction && (request == changeRecord || request == viewRecord)) return KOREKTADOKMAG2_UPD(request, correction), false;
    return KOREKTADOKMAG_BRW();
}

}

bool KOREKTADOKMAG_PRE(byte request)
{
    const short called = DOKMAG.saveBuffer();
    GLOBALREQUEST = 0;
    GLOBALRESPONSE = cancelled;
    const bool marked = correctWarehouse(request);
    DOKMAG.restoreBuffer(called);
    return marked;
}
