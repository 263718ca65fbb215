// A user; row 5204718 is the built-in administrator.
#pragma once
#include "platform/tables/record.hpp"

struct Uzytkownik : Group {
    static constexpr auto table = "UZYTKOWNIK";
    COLUMN(ref,       ID_UZYTKOWNIKA, "key");
    COLUMN(Text<50>,  NAZWA);
    COLUMN(Text<50>,  LOGIN, "null");
    COLUMN(Text<200>, HASLO);  // salted hash
    COLUMN(byte,      ZABLOKOWANY);
    COLUMN(ref,       ID_PRACOWNIKA);  // employee taken at login
    static constexpr TableKey keys[] = {
        {"UZYTKOWNIK_NAZWA", "NAZWA"},
        {"UZYTKOWNIK_LOGIN", "LOGIN", TableKey::Unique},
    };
};
extern thread_local Buffer<Uzytkownik> UZY, UZY1;
