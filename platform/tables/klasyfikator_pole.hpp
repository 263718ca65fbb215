// Definition of one additional field (POLE1..POLE10) of a table.
#pragma once
#include "platform/tables/record.hpp"

struct KlasyfikatorPole : Group {
    static constexpr auto table = "KLASYFIKATOR_POLE";
    COLUMN(Text<50>, KOD_KLAS_GRUPY);  // 'Artykul', 'Kontrahent', 'Dokument_magazynowy', 'Pozycja_zamowienia' …
    COLUMN(int32,    NUMER_POLA);         // 1 to 10
    COLUMN(Text<50>, NAZWA_POLA);
    COLUMN(Text<50>, MASKA_POLA);  // display picture
    COLUMN(Text<50>, NAZWA_POLA_MAP);
    COLUMN(byte,     CZY_AKTYWNE);
    COLUMN(byte,     WYMAGANE);  // tested by KLASYFIKATORY_WALIDUJ
    static constexpr TableKey keys[] = {
        {"PK_KLASYFIKATOR_POLE", "KOD_KLAS_GRUPY, NUMER_POLA", TableKey::Unique},
    };
};
