// The buyer or payer of an invoice as he was when it was approved, kept once he has changed later on the same day. Whom it names on
// earlier days his dated history tells.
#pragma once
#include "platform/tables/record.hpp"

struct DawnyNabywca : Group {
    static constexpr auto table = "DAWNY_NABYWCA";
    COLUMN(ref,       ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(Text<200>, NAZWA_PELNA);
    COLUMN(Text<30>,  NIP);
    COLUMN(Text<3>,   SYM_KRAJU);
    COLUMN(Text<20>,  KOD_POCZTOWY);
    COLUMN(Text<50>,  MIEJSCOWOSC);
    COLUMN(Text<50>,  ULICA_LOKAL);
    static constexpr TableKey keys[] = {{"PK_DAWNY_NABYWCA", "ID_DOKUMENTU_HANDLOWEGO, ID_KONTRAHENTA", TableKey::Unique}};
    static constexpr const char* triggers[] = {
        "DAWNY_NABYWCA_DELETED after delete on DOKUMENT_HANDLOWY begin"
        " delete from DAWNY_NABYWCA where ID_DOKUMENTU_HANDLOWEGO = old.ID_DOKUMENTU_HANDLOWEGO; end",
    };
};
