// An employee.
#pragma once
#include "platform/tables/record.hpp"

struct Pracownik : Group {
    static constexpr auto table = "PRACOWNIK";
    COLUMN(ref,      ID_PRACOWNIKA, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_UZYTKOWNIKA);
    COLUMN(Text<40>, NAZWISKO);
    COLUMN(Text<30>, IMIE_1);
    COLUMN(Text<31>, TELEFON);
    static constexpr TableKey keys[] = {{"PRACOWNIK_IDFIRMY_NAZWISKO", "ID_FIRMY, NAZWISKO, IMIE_1"}};
};
extern thread_local Buffer<Pracownik> PRA, PRA1;
