// A remembered value of a window (POBIERZPARAMETROKNA).
#pragma once
#include "platform/tables/record.hpp"

struct ParametrOkna : Group {
    static constexpr auto table = "PARAMETR_OKNA";
    COLUMN(ref,         ID_UZYTKOWNIKA);
    COLUMN(Text<100>,   OKNO);
    COLUMN(Text<50>,    KLUCZ);
    COLUMN(std::string, WARTOSC);
    static constexpr TableKey keys[] = {{"PK_PARAMETR_OKNA", "ID_UZYTKOWNIKA, OKNO, KLUCZ", TableKey::Unique}};
};
