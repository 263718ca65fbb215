// Last number used of one series.
#pragma once
#include "platform/tables/record.hpp"

struct Numeracja : Group {
    static constexpr auto table = "NUMERACJA";
    COLUMN(ref,    ID_FIRMY, "zero");
    COLUMN(ref,    ID_MAGAZYNU, "zero");
    // 1 warehouse document, 2 order, 4 commercial document, 5 catalogue index, 6 trade index, 8 barcode, 21 and 24 distinguishers,
    // 31 excise delivery
    COLUMN(int32,  RODZAJ);
    COLUMN(ref,    ID_TYPU, "zero");  // document type; article category for 5 and 6
    COLUMN(int32,  OKRES);          // year, or year * 100 + month; 0 = never restarts
    COLUMN(double, NUMER);
    static constexpr TableKey keys[] = {
        {"PK_NUMERACJA", "ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES", TableKey::Unique},
    };
};
extern thread_local Buffer<Numeracja> NUM;
