// A user-defined operation of a list.
#pragma once
#include "platform/tables/record.hpp"

struct OperacjaDodatkowa : Group {
    static constexpr auto table = "OPERACJA_DODATKOWA";
    COLUMN(ref,         ID_OPERACJI, "key");
    COLUMN(Text<30>,    KONTEKST);  // 'ART_BRW'
    COLUMN(Text<100>,   KOD);      // '1111_000_NAME'
    COLUMN(Text<50>,    NAZWA);
    COLUMN(int32,       KLAWISZ);
    COLUMN(std::string, TRESC);
    COLUMN(byte,        KASUJ_ZAZNACZENIE);
    COLUMN(byte,        ODSWIEZ_LISTE);
    static constexpr TableKey keys[] = {{"OPERACJA_DODATKOWA_KONTEKST", "KONTEKST, KOD"}};
};
