// Marks.
#pragma once
#include "platform/tables/zaznaczone.hpp"

struct TorvanZaznaczoneV : Zaznaczone {
    static constexpr auto table = "TORVAN_ZAZNACZONE_V";
    static constexpr auto from = "from ZAZNACZONE a";
};
extern thread_local Buffer<TorvanZaznaczoneV> MZAZ;
