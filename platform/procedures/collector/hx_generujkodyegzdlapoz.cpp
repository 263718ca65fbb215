// The further instance codes of a run whose first one is stored. Its leading zeros stay, however long it is.
#include "platform/procedures/common/codes.hpp"
#include "platform/procedures/common/rows.hpp"

namespace {

struct Run : Group {
    COLUMN(ref,       position);
    COLUMN(int32,     kind);  // 1 and 3 a document's position, 2 an order's, 6 of customs, 7 of production
    COLUMN(int32,     mode);  // 1 = the owner is new
    COLUMN(Text<100>, first);
    COLUMN(int32,     count);
    COLUMN(int32,     step);
};

std::string advanced(std::string digits, std::int64_t carry)
{
    for (auto digit = digits.rbegin(); digit != digits.rend() && carry != 0; ++digit) {
        const std::int64_t sum = *digit - '0' + carry, rest = (sum % 10 + 10) % 10;
        *digit = char('0' + rest);
        carry = (sum - rest) / 10;
    }
    if (carry < 0) throw Refusal("Przy tym skoku kolejny kod byłby ujemny!");
    return carry > 0 ? std::to_string(carry) + digits : digits;
}

Rows generate(Server& db, const Run& a)
{
    const std::string owner = a.kind == 2   ? "ID_POZYCJI_ZAMOWIENIA"
                              : a.kind == 6 ? "ID_POZYCJI_SADU"
                              : a.kind == 7 ? "ID_POZYCJI_ZLECENIA"
                                            : "ID_POZYCJI_DOK_MAG";
    std::string code = CLIP(a.first);
    if (code.empty() || code.find_first_not_of("0123456789") != std::string::npos || a.step == 0)
        throw Refusal("Operację grupowego wprowadzenia można wykonać tylko dla kodu o wartości numerycznej!");
    for (int made = 1; made < a.count; ++made) {
        code = advanced(code, a.step);
        if (anyRow(db, "from KOD_EGZEMPLARZA where KOD_EGZEMPLARZA = {} and +" + owner + " = {} and FLAGA_STANU <> {}", code, a.position,
                   codes::deleted))
            throw Refusal("Kod egzemplarzowy " + code + " już istnieje na tej pozycji! Dalsze kody nie zostały dodane.");
        insertRow(db, "KOD_EGZEMPLARZA",
                  {{"KOD_EGZEMPLARZA", code}, {owner, a.position}, {"FLAGA_STANU", a.mode == 1 ? codes::atRest : codes::added}});
    }
    return {};
}
const Procedure registered{"HX_GenerujKodyEgzDlaPoz", generate};

}
