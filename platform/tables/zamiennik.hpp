// A substitute of an article; rows may repeat.
#pragma once
#include "platform/tables/record.hpp"

struct Zamiennik : Group {
    static constexpr auto table = "ZAMIENNIK";
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_ZAMIENNIKA);  // an article
    COLUMN(int32,      KOLEJNOSC);    // 1 first
    COLUMN(Decimal<4>, ILOSC, "default 1");
    static constexpr TableKey keys[] = {{"ZAMIENNIK_KOLEJNOSC", "ID_ARTYKULU, ID_ZAMIENNIKA, KOLEJNOSC"},
                                        {"ZAMIENNIK_IDZAMIENNIKA", "ID_ZAMIENNIKA"}};
};
extern thread_local Buffer<Zamiennik> ZAMI;
