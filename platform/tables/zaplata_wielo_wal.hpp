// A payment entered at approval.
#pragma once
#include "platform/tables/record.hpp"

struct ZaplataWieloWal : Group {
    static constexpr auto table = "ZAPLATA_WIELO_WAL";
    COLUMN(ref,        ID_ZAPLATY, "key");
    COLUMN(ref,        ID_ROZRACHUNKU);
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Decimal<2>, KWOTA_WAL);
    COLUMN(Text<3>,    SYM_WAL);  // '' = base
    COLUMN(Decimal<8>, PRZELICZNIK_WAL);
    COLUMN(Decimal<2>, KWOTA);
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(Text<50>,   FORMA_PLAT);
    static constexpr TableKey keys[] = {{"ZAPLATA_WIELO_WAL_KWOTA", "KWOTA"},
                                        {"ZAPLATA_WIELO_WAL_DOKUMENT", "ID_DOKUMENTU_HANDLOWEGO, KWOTA"},
                                        {"ZAPLATA_WIELO_WAL_ROZRACHUNEK", "ID_ROZRACHUNKU", TableKey::Index, "ID_ROZRACHUNKU is not null"}};
};
extern thread_local Buffer<ZaplataWieloWal> ZWW;
