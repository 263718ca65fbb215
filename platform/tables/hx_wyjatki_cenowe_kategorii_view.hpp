// Price-group exceptions with names.
#pragma once
#include "platform/tables/cena_grupy.hpp"

struct HxWyjatkiCenoweKategoriiView : CenaGrupy {
    static constexpr auto table = "HX_WYJATKI_CENOWE_KATEGORII_VIEW";
    static constexpr auto from = "from CENA_GRUPY a"
                                 " left join KATEGORIA_ARTYKULU k on k.ID_KATEGORII = a.ID_KATEGORII"
                                 " left join GRUPA_KONTRAHENTA g on g.ID_GRUPY = a.ID_GRUPY"
                                 " left join CENA c on c.ID_CENY = a.ID_CENY";
    COLUMN(ref,      ID_MAGAZYNU,     "= k.ID_MAGAZYNU");
    COLUMN(Text<50>, NAZWA_KATEGORII, "= k.NAZWA");
    COLUMN(Text<50>, NAZWA_GRUPY,     "= g.NAZWA");
    COLUMN(Text<50>, NAZWA_CENY,      "= c.NAZWA");
};
extern thread_local Buffer<HxWyjatkiCenoweKategoriiView> WYJCV;
