#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "dokument/corrections/windows.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"

void KOREKTA_PRE(byte request)
{
    constexpr byte pattern = 4;  // TRYBREJESTRACJI
    GLOBALRESPONSE = cancelled;
    if (DOKH.TRYBREJESTRACJI == pattern) return MSG_OSTRZEZENIE("Nie można korygować szablonu dokumentu seryjnego!");
    const Text<5> own = FUNCSQL("select SYGNATURA from TYP_DOKUMENTU_HANDLOWEGO where ID_TYPU={}", DOKH.ID_TYPU);
    const Text<5> correcting = DOKH.DOK_KOREKTY ? CLIP(own) : CLIP(own) + "k";
    if (!one<bool>("select 1 from TYP_DOKUMENTU_HANDLOWEGO where ID_FIRMY={} and SYGNATURA={}", GLO::ID_FIRMY, correcting))
        return MSG_OSTRZEZENIE("Dla dokumentów typu " + CLIP(own) + " nie zdefiniowano typu korekty!");
    TrybKorektyFR = correcting == "FRk";
    if (request == changeRecord || request == viewRecord) KOREKTA_UPD(request);
    else KOREKTA_BRW();
    TrybKorektyFR = 0;
}
