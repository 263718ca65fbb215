// Individual prices of contractors with names.
#pragma once
#include "platform/tables/cennik_kontrahenta.hpp"

struct HxCennikKontrahentaView : CennikKontrahenta {
    static constexpr auto table = "HX_CENNIK_KONTRAHENTA_VIEW";
    static constexpr auto from = "from CENNIK_KONTRAHENTA a"
                                 " left join KONTRAHENT k on k.ID_KONTRAHENTA = a.ID_KONTRAHENTA"
                                 " left join CENA c on c.ID_CENY = a.ID_CENY"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU";
    COLUMN(Text<50>, NAZWA_KONTRAHENTA,  "= k.NAZWA");
    COLUMN(Text<40>, NAZWA_INDYWIDUALNA, "= a.NAZWA_ARTYKULU");
    COLUMN(Text<50>, NAZWA_CENY,         "= c.NAZWA");
    COLUMN(Text<40>, NAZWA,              "= b.NAZWA");
    COLUMN(Text<20>, INDEKS_KATALOGOWY,  "= b.INDEKS_KATALOGOWY");
};
extern thread_local Buffer<HxCennikKontrahentaView> CENKONV;
