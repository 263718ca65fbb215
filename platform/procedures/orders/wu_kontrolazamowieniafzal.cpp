// Answers 1 with a question when the order stands on an advance invoice that has no final one yet.
#include "platform/engine/server.hpp"

namespace {
struct Arguments : Group {
    COLUMN(ref,       order);
    COLUMN(ref,       document);
    COLUMN(int32,     family);
    COLUMN(Text<255>, question, "out");
};

Rows check(Server& db, Arguments& a)
{
    constexpr int commercial = 2;
    auto number = db.value<std::string>(
        "select h.NUMER from POZYCJA_ZAMOWIENIA o cross join POZYCJA_DOKUMENTU_MAGAZYNOWEGO p on p.ID_POZ_ZAM_ZAL = o.ID_POZYCJI_ZAMOWIENIA"
        " cross join DOKUMENT_HANDLOWY h on h.ID_DOKUMENTU_HANDLOWEGO = p.ID_DOK_HANDLOWEGO where o.ID_ZAMOWIENIA = {}"
        " and h.ID_DOKUMENTU_HANDLOWEGO <> {} and not exists (select 1 from DOKUMENT_HANDLOWY f"
        " where f.ID_DOKUMENTU_HANDLOWEGO = h.ID_FZAL_OST and f.TRYBREJESTRACJI = Registration::ordinary)",
        a.order, a.family == commercial ? a.document : ref());
    if (number.empty()) return {};
    a.question =
        "Do zamówienia wystawiono fakturę zaliczkową " + CLIP(number) + ", która nie ma faktury końcowej.|Czy kontynuować realizację?";
    return {.code = 1};
}
const Procedure registered{"WU_KontrolaZamowieniaFzal", check};
}
