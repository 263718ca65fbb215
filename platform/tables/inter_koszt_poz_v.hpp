// Positions under a cost component, with their data.
#pragma once
#include "platform/tables/inter_koszt_poz.hpp"

struct InterKosztPozV : InterKosztPoz {
    static constexpr auto table = "INTER_KOSZT_POZ_V";
    static constexpr auto from = "from INTER_KOSZT_POZ a"
                                 " left join POZYCJA_DOKUMENTU_MAGAZYNOWEGO_V p on p.ID_POZ_DOK_MAG = a.ID_POZ_DOK_MAG";
    COLUMN(Text<40>,   NAZWA,             "= p.NAZWA");
    COLUMN(Text<20>,   INDEKS_KATALOGOWY, "= p.INDEKS_KATALOGOWY");
    COLUMN(Decimal<6>, ILOSC,             "= p.ILOSC");
    COLUMN(Text<10>,   JEDNOSTKA,         "= p.JEDNOSTKA");
    COLUMN(Decimal<4>, CENA_NETTO_WAL,    "= p.CENA_NETTO_WAL");
    COLUMN(Text<3>,    KOD_VAT,           "= p.KOD_VAT");
    COLUMN(Decimal<4>, CENA_BRUTTO_WAL,   "= p.CENA_BRUTTO_WAL");
};
extern thread_local Buffer<InterKosztPozV> INTPKV;
