// An extension slot (SLOTY_RUN); a code without rows answers true.
#pragma once
#include "platform/tables/record.hpp"

struct Gniazdo : Group {
    static constexpr auto table = "GNIAZDO";
    COLUMN(ref,         ID_GNIAZDA, "key");
    COLUMN(Text<100>,   KOD);  // 'XGALD1'
    COLUMN(int32,       KOLEJNOSC);
    COLUMN(Text<50>,    NAZWA);
    COLUMN(std::string, TRESC);  // SQL run with the published variables
    COLUMN(byte,        AKTYWNE);
    static constexpr TableKey keys[] = {{"GNIAZDO_KOD", "KOD, KOLEJNOSC"}};
};
