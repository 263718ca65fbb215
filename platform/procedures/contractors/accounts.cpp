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

static constexpr text virtualAccount = "Rachunek wirtualny";  // OPIS

std::string isOurAccount(text a)
{
    // The contractor may have got another number in the books since, and forms part the digits by blanks.
    return replaced("exists (select 1 from RACHUNEK_WIRTUALNY_SCHEMAT scheme"
                    " join RACHUNEK_FIRMY ours on ours.ID_RACHUNKU = scheme.ID_RACHUNKU_FIRMY"
                    " join KONTRAHENT holder on holder.ID_KONTRAHENTA = @.ID_KONTRAHENTA"
                    " where left(replace(@.NUMER_RACHUNKU, ' ', ''), 12) = left(replace(ours.NUMER_RACHUNKU, ' ', ''), 12)"
                    " and (@.OPIS = '"
                        + std::string(virtualAccount)
                        + "' or substr(replace(@.NUMER_RACHUNKU, ' ', ''), 13)"
                          " = substr('000000000000' || holder.KOD_KONTRAHENTA, -12)))",
                    "@", a);
}

namespace {

struct Virtual : Group {
    COLUMN(ref, scheme);
    COLUMN(ref, contractor);
};

// The bank's and the company's half of the company's account, followed by the contractor's account in the books. The money paid there is
// ours, so it never becomes the account to which we pay the contractor.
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
    insertRow(db, "RACHUNEK_KONTRAHENTA",
              {
                  {"ID_KONTRAHENTA", a.contractor},
                  {"ID_BANKU", bases[0].ID_BANKU},
                  {"LK", accountCheckDigits(number)},
                  {"NUMER_RACHUNKU", number},
                  {"SYM_WAL", bases[0].SYM_WAL},
                  {"OPIS", virtualAccount},
              });
    return {};
}
const Procedure registered{"HX_RACHUNKI_WIRTUALNE", addVirtualAccount};

}
