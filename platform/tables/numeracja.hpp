// Last number used of one series.
#pragma once
#include "platform/tables/record.hpp"

struct Numeracja : Group {
    static constexpr auto table = "NUMERACJA";
    COLUMN(ref,    ID_FIRMY, "zero");
    COLUMN(ref,    ID_MAGAZYNU, "zero");
    enum Kind : byte {
        warehouseDocument = 1,
        order = 2,
        financialDocument = 3,
        commercialDocument = 4,
        catalogueIndex = 5,
        tradeIndex = 6,
        barcode = 8,
        warehouseDistinguisher = 21,
        distinguisher = 24,  // of commercial documents
        exciseDelivery = 31,
    };
    COLUMN(int32,  RODZAJ);
    COLUMN(ref,    ID_TYPU, "zero");  // document type; article category for 5 and 6
    COLUMN(int32,  OKRES);          // year, or year * 100 + month; 0 = never restarts
    COLUMN(double, NUMER);
    static constexpr TableKey keys[] = {
        {"PK_NUMERACJA", "ID_FIRMY, ID_MAGAZYNU, RODZAJ, ID_TYPU, OKRES", TableKey::Unique},
    };
};
extern thread_local Buffer<Numeracja> NUM;
