#include "zelkorin/contractors/contractor.hpp"
#include "platform/services/vestran/messages.hpp"
#include "platform/services/vestran/sql.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent.hpp"

ref IdWezlaDrzewkaKontr;

namespace {

bool runUnlessHeld(text call, ref contractor)
{
    if (runSql(sqlText(call, contractor, GLO::ID_UZYTKOWNIKA))) return true;
    std::string failure = FILEERRORMSG();
    MSG_OSTRZEZENIE(failure.find("Lock") == std::string::npos ? failure : "Kontrahent jest aktualizowany przez innego użytkownika!");
    return false;
}

}

bool lockContractor(ref contractor) { return runUnlessHeld("call HXW_KartotekaSemaforUstaw('kontrahent', {}, {}, 2)", contractor); }
bool deleteContractor(ref contractor) { return runUnlessHeld("call HXW_KartotekaZapisSkasuj('kontrahent', {}, {})", contractor); }

bool unlockContractor(ref contractor)
{
    return runOrWarn("call HXW_KartotekaSemaforPoloz('kontrahent', {}, {})", contractor, GLO::ID_UZYTKOWNIKA);
}

void logContractor(const Kontrahent& contractor, byte request)
{
    runOrWarn("call HX_ZapiszDoLogu({}, 0, {}, {}, 'KONTRAHENT', {}, {}, 3)", GLO::ID_FIRMY, GLO::ID_UZYTKOWNIKA, contractor.ID_KONTRAHENTA,
              request, CLIP(contractor.NAZWA) + "-" + CLIP(contractor.NIP));
}
