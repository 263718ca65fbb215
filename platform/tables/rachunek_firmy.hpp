// A company bank account.
#pragma once
#include "platform/tables/record.hpp"

struct RachunekFirmy : Group {
    static constexpr auto table = "RACHUNEK_FIRMY";
    COLUMN(ref,      ID_RACHUNKU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_BANKU);
    COLUMN(Text<2>,  LK);  // check digits
    COLUMN(Text<50>, NUMER_RACHUNKU);
    COLUMN(Text<3>,  SYM_WAL);
    COLUMN(byte,     DOMYSLNY);
    static constexpr TableKey keys[] = {{"RACHUNEK_FIRMY_IDFIR", "ID_FIRMY, NUMER_RACHUNKU"}};
};
extern thread_local Buffer<RachunekFirmy> RACHFIR;
