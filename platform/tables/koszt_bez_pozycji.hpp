// The article of a position that bore a cost and was deleted in this edit: the next position of it stands in for that one.
#pragma once
#include "platform/tables/record.hpp"

struct KosztBezPozycji : Group {
    static constexpr auto table = "KOSZT_BEZ_POZYCJI";
    COLUMN(ref, ID_KOSZTU);
    COLUMN(ref, ID_ARTYKULU);
};
