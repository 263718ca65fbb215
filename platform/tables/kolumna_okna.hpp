// Layout of one list column (USTAWKOLUMNE).
#pragma once
#include "platform/tables/record.hpp"

struct KolumnaOkna : Group {
    static constexpr auto table = "KOLUMNA_OKNA";
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(Text<100>,  OKNO);
    COLUMN(int32,      KOLUMNA);
    COLUMN(Text<1000>, FORMAT);
    COLUMN(int32,      ROZMIAR);
    static constexpr TableKey keys[] = {
        {"PK_KOLUMNA_OKNA", "ID_UZYTKOWNIKA, OKNO, KOLUMNA", TableKey::Unique},
    };
};
