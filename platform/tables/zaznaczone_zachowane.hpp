// A mark that a user keeps for a company. Unlike those of ZAZNACZONE it outlives the program.
#pragma once
#include "platform/tables/record.hpp"

struct ZaznaczoneZachowane : Group {
    static constexpr auto table = "ZAZNACZONE_ZACHOWANE";
    COLUMN(int32, UZYCIE);
    COLUMN(ref,   ID_UZYTKOWNIKA);
    COLUMN(ref,   ID_FIRMY);
    COLUMN(ref,   ID);
    static constexpr TableKey keys[] = {{"ZAZNACZONE_ZACHOWANE_ID", "UZYCIE, ID_UZYTKOWNIKA, ID_FIRMY, ID", TableKey::UniqueIgnore}};
};
