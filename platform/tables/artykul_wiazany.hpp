// An article sold or issued together with another.
#pragma once
#include "platform/tables/record.hpp"

struct ArtykulWiazany : Group {
    static constexpr auto table = "ARTYKUL_WIAZANY";
    COLUMN(ref,        ID_WIAZANIA, "key");
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_ARTYKULU_WIAZ);
    COLUMN(Decimal<6>, ILOSC);  // quantity of ID_ARTYKULU that the linked quantity belongs to
    COLUMN(Decimal<6>, ILOSC_MIN);
    COLUMN(Text<10>,   JEDNOSTKA_WIAZ);
    COLUMN(Decimal<6>, ILOSC_WIAZ);  // in the linked article's storage unit
    COLUMN(Decimal<6>, PRZELICZNIK_WIAZ);
    COLUMN(byte,       ZAOKRAGLENIE);  // 1 up, 2 down
    COLUMN(Text<1>,    RODZAJ);     // 'O' packaging, else first letter of the linked article's kind
    static constexpr TableKey keys[] = {{"ARTYKUL_WIAZANY_IDART", "ID_ARTYKULU"}};
};
extern thread_local Buffer<ArtykulWiazany> ARTW;
