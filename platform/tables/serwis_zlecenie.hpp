// A service order; SMS mailings read its contractor.
#pragma once
#include "platform/tables/record.hpp"

struct SerwisZlecenie : Group {
    static constexpr auto table = "SERWIS_ZLECENIE";
    COLUMN(ref, ID_SERWIS_ZLECENIE, "key");
    COLUMN(ref, ID_KONTRAHENTA);
};
