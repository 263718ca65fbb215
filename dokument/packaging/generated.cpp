#include "dokument/packaging/generated.hpp"
#include "dokument/retail.hpp"
#include "platform/kadris/keptbuffers.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/sql.hpp"
#include "platform/tables/dokument_handlowy.hpp"
#include "platform/tables/dokument_magazynowy.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/tables/typ_dokumentu_handlowego.hpp"
#include "platform/tables/typ_dokumentu_magazynowego.hpp"

bool generateAndOpen(text call, DocumentFamily kind)
{
    if (EXECSQL(call)) {
        MSG_OSTRZEZENIE(FILEERRORMSG());
        return false;
    }
    const KeptBuffers kept{DOKMAG, DOKH, TYPDMAG, TYPDH, KON};
    ZATWIERDZENIEDOK(kind);
    return true;
}
