// An entry of the loyalty register.
#pragma once
#include "platform/tables/record.hpp"

struct ProgramLojal : Group {
    static constexpr auto table = "PROGRAM_LOJAL";
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_PROGRAMU, "key");
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<50>,   KONTRAHENT, "kept");  // its name
    COLUMN(Text<1>,    RODZAJ);               // 'A' automatic, 'R' by hand
    COLUMN(ref,        ID_DOKUMENTU);             // commercial document of an automatic entry
    COLUMN(date,       DATA_DOK);
    COLUMN(Text<30>,   NR_DOK);
    COLUMN(int32,      ILOSC_PKT);  // negative = spent
    COLUMN(Decimal<2>, WARTOSC);
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(Text<50>,   UZYTKOWNIK, "kept");  // their name
    COLUMN(Text<500>,  OPIS);
    static constexpr TableKey keys[] = {
        {"PROGRAM_LOJAL_PO_NR", "ID_KONTRAHENTA, NR_DOK"},
        {"PROGRAM_LOJAL_PO_DACIE", "ID_KONTRAHENTA, DATA_DOK"},
        {"PROGRAM_LOJAL_PO_PKT", "ID_KONTRAHENTA, ILOSC_PKT"},
        {"PROGRAM_LOJAL_PO_KONTRAHENCIE", "ID_KONTRAHENTA, KONTRAHENT"},
        {"PROGRAM_LOJAL_PO_UZYTKOWNIKU", "ID_KONTRAHENTA, UZYTKOWNIK"},
        {"PROGRAM_LOJAL_IDDOK", "ID_DOKUMENTU"},
    };
    // The first two hold the rules; the next two, and ZMIANA_NAZWY, set them off by writing a column to itself.
    static constexpr const char* triggers[] = {
        "PROGRAM_LOJAL_NAMES after update of ID_KONTRAHENTA, ID_UZYTKOWNIKA on PROGRAM_LOJAL begin"
        " update PROGRAM_LOJAL set"
        " KONTRAHENT = ifnull((select NAZWA from KONTRAHENT where ID_KONTRAHENTA = new.ID_KONTRAHENTA), ''),"
        " UZYTKOWNIK = ifnull((select NAZWA from UZYTKOWNIK where ID_UZYTKOWNIKA = new.ID_UZYTKOWNIKA), '')"
        " where ID_PROGRAMU = new.ID_PROGRAMU; end",
        "PROGRAM_LOJAL_SUMS after update of ID_KONTRAHENTA, ILOSC_PKT, WARTOSC on PROGRAM_LOJAL begin"
        " update KONTRAHENT set (LOJAL_PKT, LOJAL_WARTOSC) = (select total(ILOSC_PKT), round(total(WARTOSC), 2) from PROGRAM_LOJAL"
        " where ID_KONTRAHENTA = KONTRAHENT.ID_KONTRAHENTA) where ID_KONTRAHENTA in (old.ID_KONTRAHENTA, new.ID_KONTRAHENTA); end",
        "PROGRAM_LOJAL_ADDED after insert on PROGRAM_LOJAL begin"
        " update PROGRAM_LOJAL set ID_KONTRAHENTA = ID_KONTRAHENTA where ID_PROGRAMU = new.ID_PROGRAMU; end",
        "PROGRAM_LOJAL_USER_RENAMED after update of NAZWA on UZYTKOWNIK when new.NAZWA <> old.NAZWA collate binary begin"
        " update PROGRAM_LOJAL set ID_UZYTKOWNIKA = ID_UZYTKOWNIKA"
        " where ID_UZYTKOWNIKA = new.ID_UZYTKOWNIKA; end",
        "PROGRAM_LOJAL_DELETED after delete on PROGRAM_LOJAL begin"
        " update KONTRAHENT set (LOJAL_PKT, LOJAL_WARTOSC) = (select total(ILOSC_PKT), round(total(WARTOSC), 2) from PROGRAM_LOJAL"
        " where ID_KONTRAHENTA = KONTRAHENT.ID_KONTRAHENTA) where ID_KONTRAHENTA in (old.ID_KONTRAHENTA); end",
    };
};
extern thread_local Buffer<ProgramLojal> PRGL;
