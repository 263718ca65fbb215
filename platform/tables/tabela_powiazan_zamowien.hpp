// What an order position reserved on or took through a document position.
#pragma once
#include "platform/tables/record.hpp"

struct TabelaPowiazanZamowien : Group {
    static constexpr auto table = "TABELA_POWIAZAN_ZAMOWIEN";
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA);
    COLUMN(ref,        ID_POZ_DOK_MAG);
    enum Tie : byte { reservation = 1, realization = 2 };  // the first on a delivery
    COLUMN(byte,       REZ_REALIZ);
    COLUMN(Decimal<6>, ZAREZERWOWANO);
    COLUMN(Decimal<6>, ZREALIZOWANO);
    static constexpr TableKey keys[] = {
        {"PK_TABELA_POWIAZAN_ZAMOWIEN", "ID_POZYCJI_ZAMOWIENIA, ID_POZ_DOK_MAG, REZ_REALIZ", TableKey::Unique},
        {"TABPOWZAM_POZDOK", "ID_POZ_DOK_MAG"},
        {"TABPOWZAM_ZAM", "ID_ZAMOWIENIA"},
    };
};
