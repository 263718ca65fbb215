// Linked articles with their names.
#pragma once
#include "platform/tables/artykul_wiazany.hpp"

struct ArtykulWiazanyV : ArtykulWiazany {
    static constexpr auto table = "ARTYKUL_WIAZANY_V";
    static constexpr auto from = "from ARTYKUL_WIAZANY a"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU_WIAZ"
                                 " left join MAGAZYN m on m.ID_MAGAZYNU = b.ID_MAGAZYNU";
    COLUMN(Text<50>, MAGAZYN,           "= m.NAZWA");
    COLUMN(Text<40>, NAZWA,             "= b.NAZWA");
    COLUMN(Text<20>, INDEKS_KATALOGOWY, "= b.INDEKS_KATALOGOWY");
};
extern thread_local Buffer<ArtykulWiazanyV> ARTWV;
