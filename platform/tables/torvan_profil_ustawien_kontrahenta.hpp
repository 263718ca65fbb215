// A contractor's profile.
#pragma once
#include "platform/tables/record.hpp"

struct TorvanProfilUstawienKontrahenta : Group {
    static constexpr auto table = "TORVAN_PROFIL_USTAWIEN_KONTRAHENTA";
    COLUMN(ref, ID_PROFILU);
    COLUMN(ref, ID_KONTRAHENTA);
    static constexpr TableKey keys[] = {
        {"PK_TORVAN_PROFIL_USTAWIEN_KONTRAHENTA", "ID_KONTRAHENTA, ID_PROFILU", TableKey::Unique},
    };
};
