// A type of financial document; every company needs KP, KW, IW and IY.
#pragma once
#include "platform/tables/record.hpp"

struct TypDokumentuFinansowego : Group {
    static constexpr auto table = "TYP_DOKUMENTU_FINANSOWEGO";
    COLUMN(ref,      ID_TYPU, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(Text<50>, NAZWA);
    COLUMN(Text<4>,  SYGNATURA);
    COLUMN(Text<1>,  RODZAJ_OPERACJI);  // 'k' cash
    static constexpr TableKey keys[] = {{"TYPDF_IDFIRMY_SYGNATURA", "ID_FIRMY, SYGNATURA", TableKey::Unique}};
};
extern thread_local Buffer<TypDokumentuFinansowego> TYPDF;
