// A user in a group.
#pragma once
#include "platform/tables/record.hpp"

struct UzytkownikGrupy : Group {
    static constexpr auto table = "UZYTKOWNIKGRUPY";
    COLUMN(ref, ID_GRUPY);
    COLUMN(ref, ID_UZYTKOWNIKA);
    static constexpr TableKey keys[] = {{"PK_UZYTKOWNIKGRUPY", "ID_GRUPY, ID_UZYTKOWNIKA", TableKey::Unique}};
};
extern thread_local Buffer<UzytkownikGrupy> UZGR;
