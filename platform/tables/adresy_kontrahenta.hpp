// Name, NIP and address valid from a day.
#pragma once
#include "platform/tables/record.hpp"

struct AdresyKontrahenta : Group {
    static constexpr auto table = "ADRESY_KONTRAHENTA";
    COLUMN(ref,       ID_ADRESY_KONTRAHENTA, "key");
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(date,      DATA_OD);
    COLUMN(Text<200>, NAZWA_PELNA);
    COLUMN(Text<3>,   SYM_KRAJU);
    COLUMN(Text<20>,  KOD_POCZTOWY);
    COLUMN(Text<50>,  MIEJSCOWOSC);
    COLUMN(Text<50>,  ULICA_LOKAL);
    COLUMN(Text<30>,  WOJEWODZTWO);
    COLUMN(Text<30>,  NIP);
    COLUMN(Text<50>,  POWIAT);
    static constexpr TableKey keys[] = {
        {"ADRESY_KONTRAHENTA_IDKONTRAHENTA_DATA_OD", "ID_KONTRAHENTA, DATA_OD", TableKey::Unique},
    };
};
extern thread_local Buffer<AdresyKontrahenta> ADRKON;
