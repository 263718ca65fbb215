// How virtual accounts are made from a company account.
#pragma once
#include "platform/tables/record.hpp"

struct RachunekWirtualnySchemat : Group {
    static constexpr auto table = "RACHUNEK_WIRTUALNY_SCHEMAT";
    COLUMN(ref,  ID_SCHEMATU, "key");
    COLUMN(ref,  ID_RACHUNKU_FIRMY);
    COLUMN(byte, CZY_DOMYSLNY);
};
