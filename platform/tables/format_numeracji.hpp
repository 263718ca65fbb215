// How documents of a type are numbered (POBIERZFORMATNUMERACJI).
#pragma once
#include "platform/tables/record.hpp"

struct FormatNumeracji : Group {
    static constexpr auto table = "FORMAT_NUMERACJI";
    COLUMN(ref,      ID_FIRMY);
    COLUMN(int32,    RODZAJ);  // as NUMERACJA
    COLUMN(ref,      ID_TYPU, "zero");
    COLUMN(ref,      ID_MAGAZYNU, "zero");  // 0 = all
    COLUMN(Text<50>, FORMAT);
    COLUMN(byte,     FLAGA1);  // 1 = one series a warehouse
    COLUMN(byte,     TRYB);    // 1 automatic, 2 by hand
    COLUMN(byte,     FLAGA3);  // 0 never restarts, 1 yearly, 2 monthly
    static constexpr TableKey keys[] = {
        {"PK_FORMAT_NUMERACJI", "ID_FIRMY, RODZAJ, ID_TYPU, ID_MAGAZYNU", TableKey::Unique},
    };
};
