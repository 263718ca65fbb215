// A slip of the fiscal printer; its id is the slip's number.
#pragma once
#include "platform/tables/record.hpp"

struct WydrukFiskalny : Group {
    static constexpr auto table = "WYDRUK_FISKALNY";
    COLUMN(ref,        ID_WYDRUKU, "key");
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(date,       DATA);
    COLUMN(Decimal<2>, BRUTTO);
};
