// A user's values for a definition.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanFiltrUzytkownika : Group {
    static constexpr auto table = "TORVAN_FILTR_UZYTKOWNIKA";
    COLUMN(ref,         ID_FILTRA);  // TORVAN_DEFINICJA_FILTRA
    COLUMN(ref,         ID_FIRMY);
    COLUMN(ref,         ID_UZYTKOWNIKA);
    COLUMN(Text<10000>, OPIS_DEFINICJI);
    COLUMN(Text<5000>,  DEFINICJA);
    static constexpr TableKey keys[] = {
        {"PK_TORVAN_FILTR_UZYTKOWNIKA", "ID_FILTRA, ID_FIRMY, ID_UZYTKOWNIKA", TableKey::Unique},
    };
};
extern thread_local Buffer<TorvanFiltrUzytkownika> MFU, MFU2;
