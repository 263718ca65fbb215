// A user's printer for a printout.
#pragma once
#include "platform/tables/record.hpp"

struct InterRaportUzytkownik : Group {
    static constexpr auto table = "INTER_RAPORT_UZYTKOWNIK";
    COLUMN(ref,      ID_RAPORTU);
    COLUMN(ref,      ID_UZYTKOWNIKA);
    COLUMN(Text<50>, DRUKARKA);
    COLUMN(int32,    IL_KOPII);
    static constexpr TableKey keys[] = {
        {"PK_INTER_RAPORT_UZYTKOWNIK", "ID_RAPORTU, ID_UZYTKOWNIKA", TableKey::Unique},
    };
};
