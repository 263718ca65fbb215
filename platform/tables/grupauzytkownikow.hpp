// A group of users.
#pragma once
#include "platform/tables/record.hpp"

struct GrupaUzytkownikow : Group {
    static constexpr auto table = "GRUPAUZYTKOWNIKOW";
    COLUMN(ref,      ID_GRUPY, "key");
    COLUMN(Text<50>, NAZWA);
};
extern thread_local Buffer<GrupaUzytkownikow> GRUZ;
