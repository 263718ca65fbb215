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
    // How many times the purchase price it was when it was set: more exact than the rounded prices, and kept while purchases leave them behind.
    // Whoever sets a price ends it, so what still holds is written after the price.
    COLUMN(Decimal<8>, KROTNOSC_ZAKUPU, "cleared");
    COLUMN(Text<50>,   UWAGI);
    static constexpr TableKey keys[] = {
        {"PK_CENA_ARTYKULU", "ID_CENY, ID_ARTYKULU", TableKey::Unique},
        {"CENA_ARTYKULU_IDART", "ID_ARTYKULU, ID_CENY"},
    };
    static constexpr const char* triggers[] = {
        "CENA_USTALONA_INACZEJ after update of CENA_NETTO, CENA_BRUTTO on CENA_ARTYKULU when old.KROTNOSC_ZAKUPU <> 0 begin"
        " update CENA_ARTYKULU set KROTNOSC_ZAKUPU = 0 where ID_CENY = new.ID_CENY and ID_ARTYKULU = new.ID_ARTYKULU"
        " and KROTNOSC_ZAKUPU = old.KROTNOSC_ZAKUPU and not exists (select 1 from ARTYKUL a"
        " where a.ID_ARTYKULU = new.ID_ARTYKULU and min(abs(a.CENA_ZAKUPU_NETTO * new.KROTNOSC_ZAKUPU - new.CENA_NETTO),"
        " abs(a.CENA_ZAKUPU_BRUTTO * new.KROTNOSC_ZAKUPU - new.CENA_BRUTTO),"
        " abs(a.C_ZAKUPU_NETTO_WAL * new.KROTNOSC_ZAKUPU - new.CENA_NETTO),"
        " abs(a.C_ZAKUPU_BRUTTO_WAL * new.KROTNOSC_ZAKUPU - new.CENA_BRUTTO)) < 0.006); end",
    };
};
extern thread_local Buffer<CenaArtykulu> CENART, CENART2;
