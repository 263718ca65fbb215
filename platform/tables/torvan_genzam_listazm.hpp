// A variable that the formula of the order generator may use.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanGenzamListaZm : Group {
    static constexpr auto table = "TORVAN_GENZAM_LISTAZM";
    COLUMN(Text<40>,  ZMIENNA);
    COLUMN(Text<255>, OPIS);
    static constexpr TableKey keys[] = {{"PK_TORVAN_GENZAM_LISTAZM", "ZMIENNA", TableKey::Unique}};
};
extern thread_local Buffer<TorvanGenzamListaZm> MLZ;
