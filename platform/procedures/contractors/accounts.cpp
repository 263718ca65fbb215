#include "platform/procedures/contractors/accounts.hpp"
#include "platform/procedures/common/rows.hpp"
#include "platform/tables/rachunek_firmy.hpp"
#include <fmt/format.h>

std::string accountCheckDigits(text digits)
{
    constexpr int modulus = 97;
    constexpr text poland = "252100";  // "PL00" in digits
    int rest = 0;
    for (text part : {digits, poland})
        for (char digit : part) rest = (rest * 10 + digit - '0') % modulus;
    return fmt::format("{:02}", modulus + 1 - rest);
}

namespace {

struct Virtual : Group {
    COLUMN(ref, scheme);
    COLUMN(ref, contractor);
};

// The bank's and the company's half of the company's account, followed by the contractor's account in the books.
Rows addVirtualAccount(Server& db, const Virtual& a)
{
    constexpr std::size_t half = 12;
    const auto bases = db.records<RachunekFirmy>(
        "select r.* from RACHUNEK_WIRTUALNY_SCHEMAT s join RACHUNEK_FIRMY r on r.ID_RACHUNKU = s.ID_RACHUNKU_FIRMY where s.ID_SCHEMATU = {}",
        a.scheme);
    const std::string base = bases.empty() ? "" : replaced(bases[0].NUMER_RACHUNKU, " ", "");
    if (base.size() != 2 * half || base.find_first_not_of("0123456789") != base.npos)
        throw Refusal("Schemat rachunków wirtualnych nie wskazuje poprawnego rachunku firmy!");
    const auto code = db.value<int32>("select KOD_KONTRAHENTA from KONTRAHENT where ID_KONTRAHENTA = {}", a.contractor);
    if (code <= 0) throw Refusal("Kontrahent bez konta FK nie może dostać rachunku wirtualnego!");

    const std::string number = fmt::format("{}{:0{}}", base.substr(0, half), code, half);
    const ref account = insertRow(db, "RACHUNEK_KONTRAHENTA",
                                  {
                                      {"ID_KONTRAHENTA", a.contractor},
                                      {"ID_BANKU", bases[0].ID_BANKU},
                                      {"LK", accountCheckDigits(number)},
                                      {"NUMER_RACHUNKU", number},
                                      {"SYM_WAL", bases[0].SYM_WAL},
                                      {"OPIS", "Rachunek wirtualny"},
                                  });
    db.execute("update KONTRAHENT set ID_RACHUNKU = {} where ID_KONTRAHENTA = {}", account, a.contractor);
    return {};
}
const Procedure registered{"HX_RACHUNKI_WIRTUALNE", addVirtualAccount};

}
