#include "dokument/commercial.hpp"
#include "dokument/commercial_list/admission.hpp"
#include "dokument/frame.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/desktop.hpp"
#include "platform/services/settings.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"

namespace {

void presetUsersType(text kind)
{
    UstawieniaNowegoDokumentu = {};
    Text<4> signature = POBIERZPARAMKONF("u", "DomTypDokHanDod");
    if (signature.blank()) return;
    if (one<bool>("select 1 from typ_dokumentu_handlowego where id_firmy={} and typ_dokumentu={} and sygnatura={}", GLO::ID_FIRMY, kind,
                  signature))
        UstawieniaNowegoDokumentu.SYGNATURA = signature;
}

}

void SPRZEDAZZAKUP(text kind)
{
    presetUsersType(kind);
    if (kind != "s" && kind != "z") return;
    for (bool again = mayAddCommercialDocument(); again; again = GLOBALRESPONSE == completed) {
        DOKH.clear();
        DOKMAG.clear();
        GLOBALREQUEST = changeRecord;
        DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, kind);
    }
    UstawieniaNowegoDokumentu = {};  // a form that did not open has not taken them
    SKASUJOKNO(kind == "s" ? "Sprzedaz" : "Zakup");
}
