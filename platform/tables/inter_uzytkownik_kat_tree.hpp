// A user's open and closed branches; a row for every branch and user.
#pragma once
#include "platform/tables/record.hpp"

struct InterUzytkownikKatTree : Group {
    static constexpr auto table = "INTER_UZYTKOWNIK_KAT_TREE";
    COLUMN(ref,   ID_UZYTKOWNIKA);
    COLUMN(ref,   ID_KATEGORII_TREE);
    COLUMN(int32, ROZWIN_ZWIN);
    static constexpr TableKey keys[] = {
        {"PK_INTER_UZYTKOWNIK_KAT_TREE", "ID_UZYTKOWNIKA, ID_KATEGORII_TREE", TableKey::Unique},
    };
};
