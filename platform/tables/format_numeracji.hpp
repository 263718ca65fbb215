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
    enum Mode : byte { automatic = 1, byHand = 2 };
    COLUMN(byte,     TRYB);
    enum Restart : byte { never = 0, yearly = 1, monthly = 2 };
    COLUMN(byte,     FLAGA3);
    static constexpr TableKey keys[] = {
        {"PK_FORMAT_NUMERACJI", "ID_FIRMY, RODZAJ, ID_TYPU, ID_MAGAZYNU", TableKey::Unique},
    };
};
