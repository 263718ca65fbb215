// The latest delivery of an article, and the purchase price that it has without deliveries.
#pragma once
#include "platform/tables/record.hpp"

struct CenaZDostawy : Group {
    static constexpr auto table = "CENA_Z_DOSTAWY";
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_POZ_DOK_MAG);     // the first position of its chain of corrections; none while no delivery counts
    COLUMN(Decimal<4>, CENA_NETTO);  // what it says, of a storage unit
    COLUMN(byte,       PRZEJETA);          // 1 = the article has taken that price
    COLUMN(ref,        ID_POZ_WLASNEJ);     // the latest delivery when the article last had a price of its own, which was:
    COLUMN(Decimal<4>, WLASNA_NETTO);
    COLUMN(Decimal<4>, WLASNA_BRUTTO);
    COLUMN(Decimal<4>, WLASNA_NETTO_WAL);
    COLUMN(Decimal<4>, WLASNA_BRUTTO_WAL);
    static constexpr TableKey keys[] = {{"PK_CENA_Z_DOSTAWY", "ID_ARTYKULU", TableKey::Unique}};
};
