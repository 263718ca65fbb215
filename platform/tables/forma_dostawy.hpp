// A delivery form.
#pragma once
#include "platform/tables/record.hpp"

struct FormaDostawy : Group {
    static constexpr auto table = "FORMA_DOSTAWY";
    COLUMN(ref,       ID_FORMY_DOSTAWY, "key");
    COLUMN(ref,       ID_FIRMY);
    COLUMN(Text<100>, NAZWA);
    static constexpr TableKey keys[] = {{"FORMA_DOSTAWY_NAZWA", "ID_FIRMY, NAZWA"}};
};
extern thread_local Buffer<FormaDostawy> FORD;
