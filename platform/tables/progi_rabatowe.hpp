// Discount for sales from a value up.
#pragma once
#include "platform/tables/record.hpp"

struct ProgiRabatowe : Group {
    static constexpr auto table = "PROGI_RABATOWE";
    COLUMN(ref,        ID_PROGU, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(Decimal<2>, WARTOSC_OD);  // gross
    COLUMN(Decimal<2>, RABAT);       // negative = discount
    static constexpr TableKey keys[] = {{"PROGI_RABATOWE_WARTOSC", "ID_FIRMY, WARTOSC_OD"}};
};
extern thread_local Buffer<ProgiRabatowe> PROGI;
