#include "dokument/commercial.hpp"
#include "dokument/frame.hpp"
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
    do {
        DOKH.clear();
        DOKMAG.clear();
        GLOBALREQUEST = 2;
        DOKUMENT_HANDLOWY_UPD(FormMode::create, CommercialPurpose::plain, kind);
    } while (GLOBALRESPONSE == 1);
    UstawieniaNowegoDokumentu = {};  // a form that did not open has not taken them
    SKASUJOKNO(kind == "s" ? "Sprzedaz" : "Zakup");
}
