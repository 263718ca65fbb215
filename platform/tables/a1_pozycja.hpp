// Positions with prices and values after both discounts.
#pragma once
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

struct A1Pozycja : PozycjaDokumentuMagazynowego {
    static constexpr auto table = "A1_POZYCJA";
    static constexpr auto from = "from (select *, case when RODZAJ_POZYCJI = 'P' and CENA_NETTO_WAL <> 0 then 4 else 2 end as MIEJSCA"
                                 " from POZYCJA_DOKUMENTU_MAGAZYNOWEGO) a";
    COLUMN(byte,       MIEJSCA);  // of its prices
    COLUMN(Decimal<4>, CENA_NETTO_R,      "= price_after_discounts(a.CENA_NETTO, a.RABAT, a.RABAT2, a.MIEJSCA)");
    COLUMN(Decimal<4>, CENA_BRUTTO_R,     "= price_after_discounts(a.CENA_BRUTTO, a.RABAT, a.RABAT2, a.MIEJSCA)");
    COLUMN(Decimal<4>, CENA_NETTO_WAL_R,  "= price_after_discounts(a.CENA_NETTO_WAL, a.RABAT, a.RABAT2, a.MIEJSCA)");
    COLUMN(Decimal<4>, CENA_BRUTTO_WAL_R, "= price_after_discounts(a.CENA_BRUTTO_WAL, a.RABAT, a.RABAT2, a.MIEJSCA)");
    COLUMN(Decimal<2>, WARTOSC_NETTO,     "= position_value(a.CENA_NETTO, a.RABAT, a.RABAT2, a.MIEJSCA, a.ILOSC, a.PRZELICZNIK)");
    COLUMN(Decimal<2>, WARTOSC_NETTO_WAL, "= position_value(a.CENA_NETTO_WAL, a.RABAT, a.RABAT2, a.MIEJSCA, a.ILOSC, a.PRZELICZNIK)");
};
