// Change of an article's stock and value on a day.
#pragma once
#include "platform/tables/record.hpp"

struct HistoriaMagazynuNaDzien : Group {
    static constexpr auto table = "HISTORIA_MAGAZYNU_NA_DZIEN";
    static constexpr auto from = "from HISTORIA_MAGAZYNU a group by a.ID_ARTYKULU, a.DATA";
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(date,       DATA);
    COLUMN(Decimal<6>, STAN_NA_DZIEN,    "= sum(case a.RODZAJ when 'P' then a.ILOSC2 else -a.ILOSC2 end)");
    COLUMN(Decimal<2>, WARTOSC_NA_DZIEN, "= sum(case a.RODZAJ when 'P'"
        " then a.WARTOSC - (a.KOREKTA = HistoriaMagazynu::ofIssuedPrice) * a.WARTOSC_ZAKUPU else -a.WARTOSC_ZAKUPU end)");
};
