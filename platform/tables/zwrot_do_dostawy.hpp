// What a corrected issue gives back to each delivery.
#pragma once
#include "platform/tables/record.hpp"

struct ZwrotDoDostawy : Group {
    static constexpr auto table = "ZWROT_DO_DOSTAWY";
    COLUMN(ref,        ID_ZWROTU, "key");
    COLUMN(ref,        ID_POZ_ROZCH_KOR);
    COLUMN(ref,        ID_POZ_PRZYCH);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Decimal<6>, ILOSC_ZWRACANA);
    static constexpr TableKey keys[] = {{"ZWROT_DO_DOSTAWY_ROZCH", "ID_POZ_ROZCH_KOR"}, {"ZWROT_DO_DOSTAWY_PRZYCH", "ID_POZ_PRZYCH"}};
};
