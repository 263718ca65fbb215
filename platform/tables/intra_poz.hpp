// A position of an Intrastat declaration.
#pragma once
#include "platform/tables/record.hpp"

struct IntraPoz : Group {
    static constexpr auto table = "INTRA_POZ";
    COLUMN(ref,        ID_POZ, "key");
    COLUMN(ref,        ID_INTRASTATU);
    COLUMN(byte,       PODLEGA_DEKLARACJI);
    COLUMN(Text<3>,    KOD_KRAJU_PRZEZ_WYS);
    COLUMN(Text<10>,   KOD_DOSTAWY);
    COLUMN(Text<10>,   KOD_TRANSAKCJI);
    COLUMN(Text<10>,   KOD_CN);
    COLUMN(Text<10>,   KOD_TRANSPORTU);
    COLUMN(Text<3>,    KOD_KRAJU_POCH);
    COLUMN(Decimal<3>, MASA_NETTO);
};
