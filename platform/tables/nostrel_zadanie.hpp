// A task (NOSTREL_DODAJ_SRC).
#pragma once
#include "platform/tables/record.hpp"

struct NostrelZadanie : Group {
    static constexpr auto table = "NOSTREL_ZADANIE";
    COLUMN(ref,        ID_ZADANIA, "key");
    COLUMN(date,       DATA);
    COLUMN(timeOfDay,  GODZINA);
    COLUMN(ref,        ID_PRACOWNIKA);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<100>,  TEMAT);
    COLUMN(Text<1000>, OPIS);
    COLUMN(byte,       WYKONANE);
    static constexpr TableKey keys[] = {
        {"NOSTREL_ZADANIE_DATA", "DATA, GODZINA"},
        {"NOSTREL_ZADANIE_KONTRAHENT", "ID_KONTRAHENTA, DATA, GODZINA"},
    };
};
extern thread_local Buffer<NostrelZadanie> ZAD;
