// Orders realized or advanced on a commercial document.
#pragma once
#include "platform/tables/record.hpp"

struct RealizacjaZamowienDhV : Group {
    static constexpr auto table = "REALIZACJAZAMOWIENDH_V";
    static constexpr auto from = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a"
                                 " join POZYCJA_ZAMOWIENIA p on p.ID_POZYCJI_ZAMOWIENIA = coalesce(a.ID_POZ_ZAM, a.ID_POZ_ZAM_ZAL)"
                                 " join ZAMOWIENIE_V z on z.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA"
                                 " where a.ID_DOK_HANDLOWEGO is not null"
                                 " group by a.ID_DOK_HANDLOWEGO, z.ID_ZAMOWIENIA";
    COLUMN(ref,        ID_DOK_HANDLOWEGO);
    COLUMN(ref,        ID_ZAMOWIENIA,         "= z.ID_ZAMOWIENIA");
    COLUMN(Text<30>,   NUMER,                 "= z.NUMER");
    COLUMN(Text<1>,    STAN_ZAM,              "= z.STAN_ZAM");
    COLUMN(date,       DATA_ZAM,              "= z.DATA");
    COLUMN(Text<30>,   NR_ZAMOWIENIA_KLIENTA, "= z.NR_ZAMOWIENIA_KLIENTA");
    COLUMN(date,       DATA_REALIZACJI,       "= z.DATA_REALIZACJI");
    COLUMN(Text<6>,    PRIORYTET,             "= z.PRIORYTET");
    COLUMN(Decimal<4>, WARTOSC_NETTO,         "= z.WARTOSC_NETTO");
    COLUMN(Decimal<4>, WARTOSC_BRUTTO,        "= z.WARTOSC_BRUTTO");
    COLUMN(Text<3>,    SYM_WAL,               "= z.SYM_WAL");
    COLUMN(Text<50>,   FORMA_PLATNOSCI,       "= z.FORMA_PLATNOSCI");
    COLUMN(int32,      DNI_PLATNOSCI,         "= z.DNI_PLATNOSCI");
    COLUMN(Text<1000>, UWAGI,                 "= z.UWAGI");
};
extern thread_local Buffer<RealizacjaZamowienDhV> RZDHV;
