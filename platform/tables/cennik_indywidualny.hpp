// An article's individual price for a price group.
#pragma once
#include "platform/tables/cennik_kontrahenta.hpp"

struct CennikIndywidualny : Group {
    static constexpr auto table = "CENNIK_INDYWIDUALNY";
    COLUMN(ref,        ID_CENNIKA, "key");
    COLUMN(ref,        ID_GRUPY);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(byte,       SPRZEDAZ_ZAKUP);
    COLUMN(Text<40>,   NAZWA_ARTYKULU);
    COLUMN(Text<20>,   INDEKS);
    COLUMN(byte,       TRYB);
    COLUMN(ref,        ID_CENY);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Text<3>,    SYM_WAL);
    COLUMN(Decimal<2>, UPUST);
    COLUMN(Text<50>,   UWAGI);
    static constexpr TableKey keys[] = {
        {"CENNIK_INDYWIDUALNY_ART", "ID_ARTYKULU, ID_GRUPY, SPRZEDAZ_ZAKUP", TableKey::Unique},
    };
    static constexpr const char* triggers[] = {CENNIK_FOLLOWS_VAT("CENNIK_INDYWIDUALNY")};
};
extern thread_local Buffer<CennikIndywidualny> CENIND;
