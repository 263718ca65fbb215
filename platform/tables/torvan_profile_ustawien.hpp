// A settings profile for XML exchange.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanProfileUstawien : Group {
    static constexpr auto table = "TORVAN_PROFILE_USTAWIEN";
    COLUMN(ref,      ID_PROFILU, "key");
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<10>, RODZAJ);  // 'XML'
};
extern thread_local Buffer<TorvanProfileUstawien> PUX;
