// Price columns of categories with their names.
#pragma once
#include "platform/tables/cena_kategorii.hpp"

struct CenaKategoriiV : CenaKategorii {
    static constexpr auto table = "CENA_KATEGORII_V";
    static constexpr auto from = "from CENA_KATEGORII a left join CENA c on c.ID_CENY = a.ID_CENY";
    COLUMN(Text<50>, NAZWA,     "= c.NAZWA");
    COLUMN(int32,    KOLEJNOSC, "= c.KOLEJNOSC");
};
extern thread_local Buffer<CenaKategoriiV> CENKV;
