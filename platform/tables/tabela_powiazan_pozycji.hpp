// What an issue took from a delivery.
#pragma once
#include "platform/tables/record.hpp"

struct TabelaPowiazanPozycji : Group {
    static constexpr auto table = "TABELA_POWIAZAN_POZYCJI";
    COLUMN(ref,        ID_POZ_DOK_PRZYCH);
    COLUMN(ref,        ID_POZ_DOK_ROZCH);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Decimal<2>, KOSZT_NETTO,  "null");  // as it was taken; NULL in older files, where the delivery's price counts
    COLUMN(Decimal<2>, KOSZT_BRUTTO, "null");
    static constexpr TableKey keys[] = {
        {"PK_TABELA_POWIAZAN_POZYCJI", "ID_POZ_DOK_ROZCH, ID_POZ_DOK_PRZYCH", TableKey::Unique},
        {"TABPOW_PRZYCH", "ID_POZ_DOK_PRZYCH"},
    };
};
