// An article's individual price for a contractor.
#pragma once
#include "platform/tables/record.hpp"

struct CennikKontrahenta : Group {
    static constexpr auto table = "CENNIK_KONTRAHENTA";
    COLUMN(ref,        ID_CENNIKA, "key");
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(byte,       SPRZEDAZ_ZAKUP);      // 0 sale, 1 purchase
    COLUMN(Text<40>,   NAZWA_ARTYKULU);  // individual name
    COLUMN(Text<20>,   INDEKS);          // individual index
    COLUMN(byte,       TRYB);                // 0 none, 1 price column with discount, 2 fixed
    COLUMN(ref,        ID_CENY);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<2>, UPUST);
    COLUMN(Text<50>,   UWAGI);
    static constexpr TableKey keys[] = {
        {"CENNIK_KONTRAHENTA_ART", "ID_ARTYKULU, ID_KONTRAHENTA, SPRZEDAZ_ZAKUP", TableKey::Unique},
    };
};
extern thread_local Buffer<CennikKontrahenta> CENKON;
