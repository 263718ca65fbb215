// Positions with prices after both discounts.
#pragma once
#include "platform/tables/pozycja_dokumentu_magazynowego.hpp"

struct A1Pozycja : PozycjaDokumentuMagazynowego {
    static constexpr auto table = "A1_POZYCJA";
    static constexpr auto from = "from POZYCJA_DOKUMENTU_MAGAZYNOWEGO a";
    COLUMN(Decimal<2>, CENA_NETTO_R,  "= round(round(a.CENA_NETTO * (1 + a.RABAT / 100.0), 2) * (1 + a.RABAT2 / 100.0), 2)");
    COLUMN(Decimal<2>, CENA_BRUTTO_R, "= round(round(a.CENA_BRUTTO * (1 + a.RABAT / 100.0), 2) * (1 + a.RABAT2 / 100.0), 2)");
};
