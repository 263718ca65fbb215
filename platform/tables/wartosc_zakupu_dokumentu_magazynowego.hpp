// Purchase value of what a warehouse document issued; a row for every document.
// In a chain of corrections the links all lie with the last one, so each document's share is read from its history.
#pragma once
#include "platform/tables/record.hpp"

struct WartoscZakupuDokumentuMagazynowego : Group {
    static constexpr auto table = "WARTOSC_ZAKUPU_DOKUMENTU_MAGAZYNOWEGO";
    static constexpr auto from = "from DOKUMENT_MAGAZYNOWY a";
    COLUMN(ref, ID_DOK_MAGAZYNOWEGO);
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_NETTO,
        "= case when a.KOSZT_NETTO is not null then a.KOSZT_NETTO"
        " when a.ID_OST_KOREKTY <> a.ID_DOK_ORYGINALNEGO then (select round(total(h.WARTOSC_ZAKUPU), 2) from HISTORIA_MAGAZYNU h"
        " where h.ID_DOKUMENTU = a.ID_DOK_MAGAZYNOWEGO and h.RODZAJ = 'R')"
        " else (select coalesce(sum(z.NETTO), 0) from ZAKUP_WYDANIA z where z.ID_DOK_MAGAZYNOWEGO = a.ID_DOK_MAGAZYNOWEGO) end");
    COLUMN(Decimal<2>, WARTOSC_ZAKUPU_BRUTTO,
        "= case when a.KOSZT_BRUTTO is not null then a.KOSZT_BRUTTO"
        " when a.ID_OST_KOREKTY <> a.ID_DOK_ORYGINALNEGO then (select round(total(h.WARTOSC_ZAKUPU * (1 + coalesce(v.STAWKA, 0)"
        " / 100.0)), 2) from HISTORIA_MAGAZYNU h join ARTYKUL r on r.ID_ARTYKULU = h.ID_ARTYKULU"
        " left join STAWKA_VAT v on v.KOD_VAT = r.VAT_ZAKUPU where h.ID_DOKUMENTU = a.ID_DOK_MAGAZYNOWEGO and h.RODZAJ = 'R')"
        " else (select coalesce(sum(z.BRUTTO), 0) from ZAKUP_WYDANIA z where z.ID_DOK_MAGAZYNOWEGO = a.ID_DOK_MAGAZYNOWEGO) end");
};
