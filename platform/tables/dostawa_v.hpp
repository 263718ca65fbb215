// Delivery data with form, place and contractor.
#pragma once
#include "platform/tables/dostawa.hpp"

struct DostawaV : Dostawa {
    static constexpr auto table = "DOSTAWA_V";
    static constexpr auto from = "from DOSTAWA a"
                                 " left join FORMA_DOSTAWY f on f.ID_FORMY_DOSTAWY = a.ID_FORMY_DOSTAWY"
                                 " left join MIEJSCE_DOSTAWY p on p.ID_MIEJSCA_DOSTAWY = a.ID_MIEJSCA_DOSTAWY"
                                 " left join KONTRAHENT k on k.ID_KONTRAHENTA = p.ID_KONTRAHENTA";
    COLUMN(Text<100>, NAZWA_FORMY,       "= f.NAZWA");
    COLUMN(ref,       ID_KONTRAHENTA,    "= p.ID_KONTRAHENTA");
    COLUMN(Text<50>,  NAZWA_KONTRAHENTA, "= k.NAZWA");
    COLUMN(Text<3>,   SYM_KRAJU,         "= p.SYM_KRAJU");
    COLUMN(Text<20>,  KOD_POCZTOWY,      "= p.KOD_POCZTOWY");
    COLUMN(Text<50>,  MIEJSCOWOSC,       "= p.MIEJSCOWOSC");
    COLUMN(Text<50>,  ULICA_LOKAL,       "= p.ULICA_LOKAL");
    COLUMN(Text<100>, FIRMA,             "= p.FIRMA");
    COLUMN(Text<50>,  ODBIORCA,          "= p.ODBIORCA");
    COLUMN(Text<20>,  TEL,               "= p.TEL");
    COLUMN(int32,     TYP_ADRESU,        "= coalesce(p.TYP_ADRESU, 0)");
    COLUMN(Text<500>, OPIS,              "= p.OPIS");
};
extern thread_local Buffer<DostawaV> DOSV;
