// A procedure that generates documents leaves them open and lists them in VAX: id, request for the form, message.
#include "dokument/commercial.hpp"
#include "dokument/retail.hpp"
#include "dokument/warehouse.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/vax.hpp"

namespace {

struct Generated {
    ref id;
    byte request;
    Text<999> message;
};

void openGenerated(FILEMANAGER& documents, void (*resume)())
{
    std::vector<Generated> all;  // read first: each form runs statements of its own
    while (nextRow()) all.push_back({fromValue<ref>(toValue(VAX.P1)), fromValue<byte>(toValue(VAX.P2)), text(VAX.P3)});
    for (const Generated& document : all) {
        if (!document.message.blank()) MSG_INFORMACJA(document.message);
        if (documents.read(document.id) != 0) continue;
        GLOBALREQUEST = document.request;
        resume();
    }
}

}

void ZATWIERDZENIEDOKMAG()
{
    openGenerated(DOKMAG, [] { POZYCJE_DOKUMENTU_MAGAZYNOWEGO_BRW(FormMode::resume); });
}

void ZATWIERDZENIEDOKHANDL()
{
    openGenerated(DOKH, [] { DOKUMENT_HANDLOWY_UPD(FormMode::resume); });
}

void ZATWIERDZENIEDOK(DocumentFamily kind)
{
    if (kind == DocumentFamily::warehouse) ZATWIERDZENIEDOKMAG();
    else ZATWIERDZENIEDOKHANDL();
}
