// Clipboards with the article's data.
#pragma once
#include "platform/tables/torvan_schowek_pozycji_dokumentu.hpp"

struct TorvanSchowekPozycjiDokumentuV : TorvanSchowekPozycjiDokumentu {
    static constexpr auto table = "TORVAN_SCHOWEK_POZYCJI_DOKUMENTU_V";
    static constexpr auto from = "from TORVAN_SCHOWEK_POZYCJI_DOKUMENTU a"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ARTYKULU";
    COLUMN(Text<40>, NAZWA,             "= b.NAZWA");
    COLUMN(Text<40>, NAZWA2,            "= b.NAZWA2");
    COLUMN(Text<20>, INDEKS_KATALOGOWY, "= b.INDEKS_KATALOGOWY");
    COLUMN(Text<20>, INDEKS_HANDLOWY,   "= b.INDEKS_HANDLOWY");
    COLUMN(Text<30>, LOKALIZACJA,       "= b.LOKALIZACJA");
};
extern thread_local Buffer<TorvanSchowekPozycjiDokumentuV> SPD;
