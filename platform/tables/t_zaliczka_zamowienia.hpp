// An advance that was linked to an order before the pending change.
#pragma once
#include "platform/tables/record.hpp"

struct TZaliczkaZamowienia : Group {
    static constexpr auto table = "T_ZALICZKA_ZAMOWIENIA";
    COLUMN(ref, ID_ZAMOWIENIA);
    COLUMN(ref, ID_POWIAZANIA);
};
