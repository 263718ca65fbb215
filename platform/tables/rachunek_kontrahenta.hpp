// A contractor's bank account.
#pragma once
#include "platform/tables/record.hpp"

struct RachunekKontrahenta : Group {
    static constexpr auto table = "RACHUNEK_KONTRAHENTA";
    COLUMN(ref,       ID_RACHUNKU, "key");
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(ref,       ID_BANKU);
    COLUMN(Text<2>,   LK);  // check digits
    COLUMN(Text<50>,  NUMER_RACHUNKU);
    COLUMN(Text<3>,   SYM_WAL);
    COLUMN(Text<100>, OPIS);
    static constexpr TableKey keys[] = {
        {"RACHUNEK_KONTRAHENTA_IDKONTRAHENTA_NUMER_RACHUNKU", "ID_KONTRAHENTA, NUMER_RACHUNKU"},
    };
};
extern thread_local Buffer<RachunekKontrahenta> RACHKON;
