// A new name that has not reached all the rows that keep it for sorting; procedures/common/keptnames.cpp carries it there.
#pragma once
#include "platform/tables/record.hpp"

// clang-format off
#define ZMIANA_NAZWY_OF(TABLE, KEY, COLUMNS, CHANGED) \
    "ZMIANA_NAZWY_" TABLE " after update of " COLUMNS " on " TABLE " when " CHANGED " collate binary begin" \
    " delete from ZMIANA_NAZWY where KARTOTEKA = '" TABLE "' and ID = new." KEY ";" \
    " insert into ZMIANA_NAZWY (KARTOTEKA, ID) values ('" TABLE "', new." KEY "); end"

struct ZmianaNazwy : Group {
    static constexpr auto table = "ZMIANA_NAZWY";
    COLUMN(ref,      ID_ZMIANY, "key");
    COLUMN(Text<30>, KARTOTEKA);  // the table of the renamed row
    COLUMN(ref,      ID);
    COLUMN(int32,    ETAP);       // which of the tables that keep names is in hand, from 1; 0 = not begun
    COLUMN(ref,      OSTATNI);    // its row that was done last; the newest come first
    static constexpr TableKey keys[] = {{"ZMIANA_NAZWY_WIERSZ", "ID, KARTOTEKA", TableKey::Unique}};
    static constexpr const char* triggers[] = {
        ZMIANA_NAZWY_OF("KONTRAHENT", "ID_KONTRAHENTA", "NAZWA", "new.NAZWA <> old.NAZWA"),
        ZMIANA_NAZWY_OF("MAGAZYN", "ID_MAGAZYNU", "NAZWA", "new.NAZWA <> old.NAZWA"),
        ZMIANA_NAZWY_OF("PRACOWNIK", "ID_PRACOWNIKA", "NAZWISKO, IMIE_1",
                        "(new.NAZWISKO || ' ' || new.IMIE_1) <> (old.NAZWISKO || ' ' || old.IMIE_1)"),
    };
};
// clang-format on
