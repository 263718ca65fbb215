// An element of a named list.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanElementyListyObiektow : Group {
    static constexpr auto table = "TORVAN_ELEMENTY_LISTY_OBIEKTOW";
    COLUMN(ref, ID_LISTY);
    COLUMN(ref, ID_ELEMENTU);
    static constexpr TableKey keys[] = {
        {"PK_TORVAN_ELEMENTY_LISTY_OBIEKTOW", "ID_LISTY, ID_ELEMENTU", TableKey::Unique},
    };
};
