// A delivery place of a contractor.
#pragma once
#include "platform/tables/record.hpp"

struct MiejsceDostawy : Group {
    static constexpr auto table = "MIEJSCE_DOSTAWY";
    COLUMN(ref,       ID_MIEJSCA_DOSTAWY, "key");
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(Text<3>,   SYM_KRAJU);
    COLUMN(Text<20>,  KOD_POCZTOWY);
    COLUMN(Text<50>,  MIEJSCOWOSC);
    COLUMN(Text<50>,  ULICA_LOKAL);
    COLUMN(Text<100>, FIRMA);
    COLUMN(Text<50>,  ODBIORCA);
    COLUMN(Text<20>,  TEL);
    COLUMN(Text<500>, OPIS);
    COLUMN(int32,     TYP_ADRESU);  // 0 shipping address, 1 pick-up point
    static constexpr TableKey keys[] = {{"MIEJSCE_DOSTAWY_IDKONTRAHENTA", "ID_KONTRAHENTA"}};
    static constexpr const char* triggers[] = {
        "MIEJSCE_DOSTAWY_DELETED after delete on MIEJSCE_DOSTAWY begin update KONTRAHENT set ID_MIEJSCA_DOSTAWY_DOM = null"
        " where ID_KONTRAHENTA = old.ID_KONTRAHENTA and ID_MIEJSCA_DOSTAWY_DOM = old.ID_MIEJSCA_DOSTAWY; end",
    };
};
extern thread_local Buffer<MiejsceDostawy> MIED;
