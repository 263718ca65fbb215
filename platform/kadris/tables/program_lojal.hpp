// An entry of the loyalty register.
#pragma once
#include "platform/kadris/tables/record.hpp"

struct ProgramLojal : Group {
    static constexpr auto table = "PROGRAM_LOJAL";
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_PROGRAMU, "key");
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<50>,   KONTRAHENT, "kept");  // its name
    COLUMN(Text<1>,    RODZAJ);              // 'A' automatic, 'R' by hand
    COLUMN(ref,        ID_DOKUMENTU);        // commercial document of an automatic entry
    COLUMN(date,       DATA_DOK);
    COLUMN(Text<30>,   NR_DOK);
    COLUMN(int32,      ILOSC_PKT);           // negative = spent
    COLUMN(Decimal<2>, WARTOSC);
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(Text<50>,   UZYTKOWNIK, "kept");  // their name
    COLUMN(Text<500>,  OPIS);
    static constexpr TableKey keys[] = {
        {"PROGRAM_LOJAL_NR_DOK", "NR_DOK"},
        {"PROGRAM_LOJAL_DATA_DOK", "DATA_DOK"},
        {"PROGRAM_LOJAL_ILOSC_PKT", "ILOSC_PKT"},
        {"PROGRAM_LOJAL_KONTRAHENT", "KONTRAHENT"},
        {"PROGRAM_LOJAL_UZYTKOWNIK", "UZYTKOWNIK"},
    };
};
extern thread_local Buffer<ProgramLojal> PRGL;
