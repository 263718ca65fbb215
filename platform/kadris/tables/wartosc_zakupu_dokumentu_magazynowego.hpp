// Purchase value of what a warehouse document issued; a row for every document.
#pragma once
#include "platform/kadris/tables/record.hpp"

struct WartoscZakupuDokumentuMagazynowego : Group {
    static constexpr auto table = "WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO";
    static constexpr auto from = "from DOKUMENT_MAGAZYNOWY a";
    COLUMN(ref, ID_DOK_MAGAZYNOWEGO);
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_NETTO,
        "= (select coalesce(sum(z.NETTO), 0) from ZAKUP_WYDANIA z where z.ID_DOK_MAGAZYNOWEGO = a.ID_DOK_MAGAZYNOWEGO)");
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_BRUTTO,
        "= (select coalesce(sum(z.BRUTTO), 0) from ZAKUP_WYDANIA z where z.ID_DOK_MAGAZYNOWEGO = a.ID_DOK_MAGAZYNOWEGO)");
};
