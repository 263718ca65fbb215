// Individual prices of price groups with names.
#pragma once
#include "platform/tables/cennik_indywidualny.hpp"

struct HxCennikIndywidualnyView : CennikIndywidualny {
    static constexpr auto table = "HX_CENNIK_INDYWIDUALNY_VIEW";
    static constexpr auto from = "from CENNIK_INDYWIDUALNY a"
                                 " left join GRUPA_KONTRAHENTA g on g.ID_GRUPY = a.ID_GRUPY"
                                 " left join CENA c on c.ID_CENY = a.ID_CENY"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU";
    COLUMN(Text<50>, NAZWA_GRUPY,        "= g.NAZWA");
    COLUMN(Text<40>, NAZWA_INDYWIDUALNA, "= a.NAZWA_ARTYKULU");
    COLUMN(Text<50>, NAZWA_CENY,         "= c.NAZWA");
    COLUMN(Text<40>, NAZWA,              "= b.NAZWA");
    COLUMN(Text<20>, INDEKS_KATALOGOWY,  "= b.INDEKS_KATALOGOWY");
};
extern thread_local Buffer<HxCennikIndywidualnyView> CENINDV;
