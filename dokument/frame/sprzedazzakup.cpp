#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/frame.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include <utility>

namespace {

std::string usersType(text kind)
{
    const std::string signature = CLIP(POBIERZPARAMKONF("u", "DomTypDokHanDod"));
    const bool fits = !signature.empty()
                      && one<bool>("select 1 from typ_dokumentu_handlowego where id_firmy={} and typ_dokumentu={} and sygnatura={}",
                                   GLO::ID_FIRMY, kind, signature);
    return fits ? signature : "";
}

}

void SPRZEDAZZAKUP(text kind)
{
    if (kind != "s" && kind != "z") return;
    NewDocument first{.type = usersType(kind)};
    for (bool again = mayAddCommercialDocument(); again; again = GLOBALRESPONSE == completed) {
        DOKH.clear();
        DOKMAG.clear();
        GLOBALREQUEST = changeRecord;
        DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, kind, std::exchange(first, {}));
    }
    SKASUJOKNO(kind == "s" ? "Sprzedaz" : "Zakup");
}
