// Prices with their columns.
#pragma once
#include "platform/tables/cena_artykulu.hpp"

struct CenaArtykuluV : CenaArtykulu {
    static constexpr auto table = "CENA_ARTYKULU_V";
    static constexpr auto from = "from CENA_ARTYKULU a left join CENA c on c.ID_CENY = a.ID_CENY";
    COLUMN(Text<50>, NAZWA,       "= c.NAZWA");
    COLUMN(int32,    KOLEJNOSC,   "= c.KOLEJNOSC");
    COLUMN(ref,      ID_CENY_ZAL, "= c.ID_CENY_ZAL");
};
extern thread_local Buffer<CenaArtykuluV> CENARTV;
