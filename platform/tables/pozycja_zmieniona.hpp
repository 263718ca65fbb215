// A position whose quantity or price has changed and which the stock has yet to follow. Empty between transactions.
#pragma once
#include "platform/tables/record.hpp"

struct PozycjaZmieniona : Group {
    static constexpr auto table = "POZYCJA_ZMIENIONA";
    COLUMN(ref, ID_POZ_DOK_MAG);
    static constexpr TableKey keys[] = {{"PK_POZYCJA_ZMIENIONA", "ID_POZ_DOK_MAG", TableKey::Unique}};
};
