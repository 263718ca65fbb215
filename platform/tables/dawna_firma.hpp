// The firm as it was until a day, for the documents of its time.
#pragma once
#include "platform/tables/record.hpp"

// Who somebody was, for a paper.
template <class Id> struct FormerParty : Id {
    COLUMN(Text<200>, NAZWA_PELNA);
    COLUMN(Text<30>,  NIP);
    COLUMN(Text<3>,   SYM_KRAJU);
    COLUMN(Text<20>,  KOD_POCZTOWY);
    COLUMN(Text<50>,  MIEJSCOWOSC);
    COLUMN(Text<50>,  ULICA_LOKAL);
};
struct FirmUntil : Group {
    COLUMN(ref,      ID_FIRMY);
    COLUMN(date,     DATA_DO);
    COLUMN(Text<50>, NAZWA);
};
struct DawnaFirma : FormerParty<FirmUntil> {
    static constexpr auto table = "DAWNA_FIRMA";
    static constexpr TableKey keys[] = {{"PK_DAWNA_FIRMA", "ID_FIRMY, DATA_DO", TableKey::Unique}};
};
