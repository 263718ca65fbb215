// A user who sees a named list.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanUzytkownikListyObiektow : Group {
    static constexpr auto table = "TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW";
    COLUMN(ref, ID_UZYTKOWNIKA);
    COLUMN(ref, ID_LISTY);
    static constexpr TableKey keys[] = {
        {"PK_TORVAN_UZYTKOWNIK_LISTY_OBIEKTOW", "ID_UZYTKOWNIKA, ID_LISTY", TableKey::Unique},
    };
};
