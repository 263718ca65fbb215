// Purchase value of what a commercial document sold; a final invoice takes the issues of its advance chain.
#pragma once
#include "platform/tables/record.hpp"

struct WartoscZakupuDokumentuHandlowegoZal : Group {
    static constexpr auto table = "WARTOSC_ZAKUPU_DOKUMENTU_HANDLOWEGO_ZAL";
    static constexpr auto from = "from DOKUMENT_HANDLOWY a";
    COLUMN(ref, ID_DOK_HANDLOWEGO, "= a.ID_DOKUMENTU_HANDLOWEGO");
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_NETTO,
        "= (select coalesce(sum(z.NETTO), 0) from ZAKUP_WYDANIA z where z.ID_DOK_HANDLOWEGO = a.ID_DOKUMENTU_HANDLOWEGO"
        " or (a.ID_FZAL_ORG > 0 and a.TRYBREJESTRACJI = 0 and a.DOK_KOREKTY is null and z.ID_DOK_MAGAZYNOWEGO in"
        " (select w.ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY w where w.ID_FZAL_ORG = a.ID_FZAL_ORG)))");
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_BRUTTO,
        "= (select coalesce(sum(z.BRUTTO), 0) from ZAKUP_WYDANIA z where z.ID_DOK_HANDLOWEGO = a.ID_DOKUMENTU_HANDLOWEGO"
        " or (a.ID_FZAL_ORG > 0 and a.TRYBREJESTRACJI = 0 and a.DOK_KOREKTY is null and z.ID_DOK_MAGAZYNOWEGO in"
        " (select w.ID_DOK_MAGAZYNOWEGO from DOKUMENT_MAGAZYNOWY w where w.ID_FZAL_ORG = a.ID_FZAL_ORG)))");
};
