// Rows of stock-takings with the article's data.
#pragma once
#include "platform/tables/rem_artykul.hpp"

struct RemArtykulV : RemArtykul {
    static constexpr auto table = "REM_ARTYKUL_V";
    static constexpr auto from = "from REM_ARTYKUL a left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU";
    COLUMN(Text<40>, NAZWA,             "= b.NAZWA");
    COLUMN(Text<20>, INDEKS_KATALOGOWY, "= b.INDEKS_KATALOGOWY");
};
extern thread_local Buffer<RemArtykulV> REMAV;
