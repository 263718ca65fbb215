#include "zelkorin/contractors/contractor.hpp"
#include "platform/procedures/common/calls.hpp"
#include "platform/procedures/common/holders.hpp"
#include "platform/services/messages.hpp"
#include "platform/services/rights.hpp"
#include "platform/services/sql.hpp"
#include "platform/services/unsavedrows.hpp"
#include "platform/tables/globals.hpp"
#include "platform/tables/kontrahent.hpp"
#include "platform/values/pictures.hpp"
#include "zelkorin/contractors.hpp"
#include <fmt/format.h>

NewContractor ofNewContractor;

void tellHeldContractor(ref contractor)
{
    MSG_OSTRZEZENIE("Kontrahent jest aktualizowany przez innego użytkownika"
                    + heldBy(database(), one<ref>("select SEMAFOR from KONTRAHENT where ID_KONTRAHENTA={}", contractor)) + "!");
}

namespace {

bool runUnlessHeld(text call, ref contractor)
{
    if (runSql(sqlText(call, contractor, GLO::ID_UZYTKOWNIKA))) return true;
    if (refusalKind() == Refusal::held) tellHeldContractor(contractor);
    else MSG_OSTRZEZENIE(FILEERRORMSG());
    return false;
}

}

bool lockContractor(ref contractor) { return runUnlessHeld("call HXW_KartotekaSemaforUstaw('kontrahent', {}, {}, 2)", contractor); }
bool deleteContractor(ref contractor) { return runUnlessHeld("call HXW_KartotekaZapisSkasuj('kontrahent', {}, {})", contractor); }

void unlockContractor(ref contractor)
{
    giveUpLock(sqlText("call HXW_KartotekaSemaforPoloz('kontrahent', {}, {})", contractor, GLO::ID_UZYTKOWNIKA));
}

void logContractor(const Kontrahent& contractor, byte request)
{
    runOrWarn(call(HX_ZapiszDoLogu{.company = GLO::ID_FIRMY,
                                   .user = GLO::ID_UZYTKOWNIKA,
                                   .row = contractor.ID_KONTRAHENTA,
                                   .table = "KONTRAHENT",
                                   .request = request,
                                   .label = CLIP(contractor.NAZWA) + "-" + CLIP(contractor.NIP)}));
}

bool mayInCompany(text right, text refusal) { return ::mayOrWarned(right, refusal, GLO::ID_FIRMY); }
bool mayViewContractors() { return mayInCompany("OKontr", "Brak uprawnień na oglądanie kontrahentów!"); }
bool mayAddContractors() { return mayInCompany("DKontr", "Brak uprawnień na dodawanie kontrahentów!"); }
bool mayEditContractors() { return mayInCompany("EKontr", "Brak uprawnień na edytowanie kontrahentów!"); }
bool mayOpenLoyalty() { return mayInCompany("ProgLojal", "Brak uprawnień na dostęp do rejestru programu lojalnościowego!"); }

void showLoyaltyRegister(ref contractor)
{
    if (mayOpenLoyalty()) PRGLOJAL_BRW(contractor);
}

bool hasB2bShop() { return one<bool>("select 1 from TORVAN_V5N_SYSTEMY where TypSystemu='B2B' and ID_FIRMY={}", GLO::ID_FIRMY); }

// A long name gives way to the time.
std::string authorStamp()
{
    const int seconds = (CLOCK() - 1) / 100;
    const std::string moment =
        fmt::format(" {} {:02}:{:02}:{:02}", format(toValue(TODAY()), "@d17"), seconds / 3600, seconds / 60 % 60, seconds % 60);
    const std::string user = CLIP(one<std::string>("select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA={}", GLO::ID_UZYTKOWNIKA));
    return cut(user, decltype(Kontrahent::KTO_WPISAL)::maximum - moment.size()) + moment;
}
