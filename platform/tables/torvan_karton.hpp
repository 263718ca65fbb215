// A cross-dock carton.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanKarton : Group {
    static constexpr auto table = "TORVAN_KARTON";
    COLUMN(ref,      ID_KARTONU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_MAGAZYNU);
    COLUMN(Text<20>, KOD_KRESKOWY);
    COLUMN(double,   DATA_IMPORTU);
    COLUMN(ref,      ID_UZYTKOWNIKA_I);
    COLUMN(double,   DATA_EKSPORTU, "null");  // NULL = never exported
    COLUMN(ref,      ID_UZYTKOWNIKA_E);
    static constexpr TableKey keys[] = {
        {"UIDX_FIRMA_KOD_KRESKOWY", "ID_FIRMY, KOD_KRESKOWY", TableKey::Unique},
        {"KARTON_IMPORT", "ID_MAGAZYNU, DATA_IMPORTU"},
    };
    static constexpr const char* triggers[] = {
        "TORVAN_KARTON_DELETED after delete on TORVAN_KARTON begin"
        " delete from TORVAN_KARTON_TOWAR where ID_KARTONU = old.ID_KARTONU; end",
    };
};
extern thread_local Buffer<TorvanKarton> MKRT;
