// A printout known to HALVETO; row 183 is the product definition.
#pragma once
#include "platform/tables/record.hpp"

struct Raport : Group {
    static constexpr auto table = "RAPORT";
    COLUMN(ref,       ID_RAPORTU, "key");
    COLUMN(Text<50>,  NAZWA);  // 'QZ_WZ_Dom'
    COLUMN(Text<50>,  GRUPA);
    COLUMN(Text<100>, OPIS);
    COLUMN(byte,      DOMYSLNY);
    static constexpr TableKey keys[] = {{"RAPORT_GRUPA", "GRUPA, NAZWA"}};
};
extern thread_local Buffer<Raport> RAP;
