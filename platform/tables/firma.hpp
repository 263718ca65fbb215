// A company.
#pragma once
#include "platform/tables/record.hpp"

struct Firma : Group {
    static constexpr auto table = "FIRMA";
    COLUMN(ref,       ID_FIRMY, "key");
    COLUMN(Text<50>,  NAZWA);
    COLUMN(Text<200>, NAZWA_PELNA);
    COLUMN(Text<30>,  NIP);
    COLUMN(Text<3>,   SYM_KRAJU);
    COLUMN(Text<20>,  KOD_POCZTOWY);
    COLUMN(Text<50>,  MIEJSCOWOSC);
    COLUMN(Text<50>,  ULICA_LOKAL);
    COLUMN(int32,     NR_FK_PULA_OD);  // first and last account number free for contractors
    COLUMN(int32,     NR_FK_PULA_DO);
    COLUMN(byte,      MP);             // small taxpayer; new sales take both
    COLUMN(byte,      METODA_KASOWA);  // owes the VAT when it is paid
    static constexpr TableKey keys[] = {{"FIRMA_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<Firma> FIR, FIR2;
