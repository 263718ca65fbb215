#include "dokument/commercial_list/admission.hpp"
#include "dokument/commercial.hpp"
#include "dokument/corrections.hpp"
#include "platform/kadris/window.hpp"
#include "platform/services/command.hpp"
#include "platform/services/documentrights.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/tables/dokument_handlowy.hpp"

void viewCommercialDocument(text refusal)
{
    if (!may(Action::view, DocumentFamily::commercial, DOKH.ID_DOKUMENTU_HANDLOWEGO))
        return MSG_OSTRZEZENIE(withMissingRight(refusal, "ODokHandl"));
    if (DOKH.DOK_KOREKTY) {
        KOREKTA_PRE(viewRecord);
        return;
    }
    GLOBALREQUEST = changeRecord;
    DOKUMENT_HANDLOWY_UPD(FormMode::view);
    GLOBALREQUEST = 0;
}

bool mayAddCommercialDocument() { return mayOrWarned("DDokHandl", "Brak uprawnień na dodawanie dokumentów handlowych!", GLO::ID_MAGAZYNU); }
