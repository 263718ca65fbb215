// Components with their names.
#pragma once
#include "platform/tables/definicja_produktu.hpp"

struct DefinicjaProduktuV : DefinicjaProduktu {
    static constexpr auto table = "DEFINICJA_PRODUKTU_V";
    static constexpr auto from = "from DEFINICJA_PRODUKTU a"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_SKLADNIKA"
                                 " left join MAGAZYN m on m.ID_MAGAZYNU = b.ID_MAGAZYNU";
    COLUMN(Text<40>, NAZWA,             "= b.NAZWA");
    COLUMN(Text<20>, INDEKS_KATALOGOWY, "= b.INDEKS_KATALOGOWY");
    COLUMN(Text<50>, MAGAZYN,           "= m.NAZWA");
};
extern thread_local Buffer<DefinicjaProduktuV> DEFPV;
