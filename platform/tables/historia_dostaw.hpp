// The receipts of the history, read through their own key alone.
#pragma once
#include "platform/tables/record.hpp"

struct HistoriaDostaw : Group {
    static constexpr auto table = "HISTORIA_DOSTAW";
    static constexpr auto from =
        "from HISTORIA_MAGAZYNU a indexed by HISTORIA_MAGAZYNU__HIS_DOSTAWY where a.RODZAJ = 'P' and not a.KOREKTA";
    COLUMN(ref,  ID_ARTYKULU);
    COLUMN(ref,  ID_KONTRAHENTA);
    COLUMN(date, DATA);
    COLUMN(ref,  ID_POZYCJI);
    COLUMN(ref,  ID_TYPU);
};
