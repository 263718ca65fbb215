// Refuses a tax number that another contractor has, however it is written.
#include "platform/procedures/common/rows.hpp"
#include "platform/procedures/contractors/taxnumber.hpp"

namespace {

struct Arguments : Group {
    COLUMN(ref,         company);
    COLUMN(Text<30>,    number);
    COLUMN(ref,         row);
    COLUMN(std::string, table);
};

Rows check(Server& db, const Arguments& a)
{
    if (!same(a.table, "kontrahent")) throw Refusal("Nieznana kartoteka: " + a.table + "!");
    const std::string bare = bareTaxNumber(a.number);
    if (bare.empty()) return {};
    const auto others = db.select<std::string>(
        "select top 1 NAZWA from KONTRAHENT where ID_FIRMY = {} and SAM_NIP = {} and ID_KONTRAHENTA is not {}", a.company, bare, a.row);
    if (others.empty()) return {};
    throw Refusal("Numer NIP " + CLIP(a.number) + " ma już kontrahent " + CLIP(std::get<0>(others[0])) + ".");
}
const Procedure registered{"HX_CzyNipJestUnikalny", check};

}
