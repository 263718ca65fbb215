// Positions of web-shop orders with the article's data.
#pragma once
#include "platform/tables/int_pozycja_zamowienia.hpp"

struct IntPozycjaZamowieniaV : IntPozycjaZamowienia {
    static constexpr auto table = "INT_POZYCJA_ZAMOWIENIA_V";
    static constexpr auto from = "from INT_POZYCJA_ZAMOWIENIA a"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU";
    COLUMN(Text<50>,   NAZWA,             "= b.NAZWA");
    COLUMN(Text<20>,   INDEKS_KATALOGOWY, "= b.INDEKS_KATALOGOWY");
    COLUMN(Text<20>,   INDEKS_HANDLOWY,   "= b.INDEKS_HANDLOWY");
    COLUMN(Decimal<6>, WARTOSC_NETTO,     "= round(a.CENA_NETTO * a.ILOSC, 2)");
    COLUMN(Decimal<6>, WARTOSC_BRUTTO,    "= round(a.CENA_BRUTTO * a.ILOSC, 2)");
};
extern thread_local Buffer<IntPozycjaZamowieniaV> IPV;
