// An article's price in one column.
#pragma once
#include "platform/tables/record.hpp"

struct CenaArtykulu : Group {
    static constexpr auto table = "CENA_ARTYKULU";
    COLUMN(ref,        ID_CENY);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Text<3>,    SYM_WAL);  // '' = base
    COLUMN(Decimal<8>, PRZELICZNIK_WAL);
    COLUMN(byte,       OBL_WG_CEN_ZAK);
    COLUMN(byte,       AKT_CEN_PRZY_DOSTAWIE);  // 1 = deliveries change it
    // How many times the purchase price it is, as somebody has set it: more exact than the rounded prices, and void once they disagree.
    COLUMN(Decimal<8>, KROTNOSC_ZAKUPU);
    COLUMN(Text<50>,   UWAGI);
    static constexpr TableKey keys[] = {
        {"PK_CENA_ARTYKULU", "ID_CENY, ID_ARTYKULU", TableKey::Unique},
        {"CENA_ARTYKULU_IDART", "ID_ARTYKULU, ID_CENY"},
    };
};
extern thread_local Buffer<CenaArtykulu> CENART, CENART2;
