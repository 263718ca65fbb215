// Documents of a collective correction and the documents they correct.
#pragma once
#include "platform/tables/record.hpp"

struct DokumentHandlowyKorektaZbiorczaV : Group {
    static constexpr auto table = "DOKUMENT_HANDLOWY_KOREKTA_ZBIORCZA_V";
    static constexpr auto from = "from DOKUMENT_HANDLOWY a where a.ID_KOREKTY_ZBIORCZEJ is not null";
    COLUMN(ref,      ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(ref,      ID_DOK_ORYGINALNEGO);
    COLUMN(Text<40>, NUMER);
    COLUMN(date,     DATA_WYSTAWIENIA);
    COLUMN(byte,     DOK_KOREKTY);
    COLUMN(ref,      ID_KOREKTY_ZBIORCZEJ);
    COLUMN(Text<3>,  DH_KOREKTA_ZBIORCZA,
        "= case when a.ID_KOREKTY_ZBIORCZEJ = a.ID_DOKUMENTU_HANDLOWEGO then 'KZ' else '' end");
};
extern thread_local Buffer<DokumentHandlowyKorektaZbiorczaV> DHKZV;
