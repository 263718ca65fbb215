// Positions with prices and values after both discounts.
#pragma once
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

#define A1_TERMS(PRICE) "a." PRICE ", a.RABAT, a.RABAT2, case when a.RODZAJ_POZYCJI = 'P' and a.CENA_NETTO_WAL <> 0 then 4 else 2 end"
#define A1_EXACT "a.CENA_DOKLADNA <> 0 and round(a.CENA_DOKLADNA, 4) = a.CENA_NETTO and a.RABAT = 0 and a.RABAT2 = 0"
// Over its row `P`, a delivery: goods given for nothing or for a grosz, in their currency, say nothing about prices.
#define A1_IS_PRICED(P) "iif(" P ".CENA_NETTO_WAL <> 0, " P ".CENA_NETTO_WAL_R, " P ".CENA_NETTO_R) > 0.01"

struct A1Pozycja : PozycjaDokumentuMagazynowego {
    static constexpr auto table = "A1_POZYCJA";
    static constexpr auto from = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a";
    COLUMN(Decimal<4>, CENA_NETTO_R,      "= iif(" A1_EXACT ", a.CENA_DOKLADNA, price_after_discounts(" A1_TERMS("CENA_NETTO") "))");
    COLUMN(Decimal<4>, CENA_BRUTTO_R,     "= price_after_discounts(" A1_TERMS("CENA_BRUTTO") ")");
    COLUMN(Decimal<4>, CENA_NETTO_WAL_R,  "= price_after_discounts(" A1_TERMS("CENA_NETTO_WAL") ")");
    COLUMN(Decimal<4>, CENA_BRUTTO_WAL_R, "= price_after_discounts(" A1_TERMS("CENA_BRUTTO_WAL") ")");
    COLUMN(Decimal<2>, WARTOSC_NETTO,     "= iif(" A1_EXACT ", position_value(a.CENA_DOKLADNA, 0, 0, 8, a.ILOSC, a.PRZELICZNIK),"
                                          " position_value(" A1_TERMS("CENA_NETTO") ", a.ILOSC, a.PRZELICZNIK))");
    COLUMN(Decimal<2>, WARTOSC_NETTO_WAL, "= position_value(" A1_TERMS("CENA_NETTO_WAL") ", a.ILOSC, a.PRZELICZNIK)");
};
