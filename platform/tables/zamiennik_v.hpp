// Substitutes with names and prices.
#pragma once
#include "platform/tables/zamiennik.hpp"

struct ZamiennikV : Zamiennik {
    static constexpr auto table = "ZAMIENNIK_V";
    static constexpr auto from = "from ZAMIENNIK a"
                                 " left join ARTYKUL b on b.ID_ARTYKULU = a.ID_ZAMIENNIKA"
                                 " left join CENA_ARTYKULU c on c.ID_ARTYKULU = b.ID_ARTYKULU and c.ID_CENY = b.ID_CENY_DOM";
    COLUMN(Text<40>,   NAZWA,              "= b.NAZWA");
    COLUMN(Text<20>,   INDEKS_KATALOGOWY,  "= b.INDEKS_KATALOGOWY");
    COLUMN(Text<20>,   INDEKS_HANDLOWY,    "= b.INDEKS_HANDLOWY");
    COLUMN(Decimal<4>, CENA_ZAKUPU_NETTO,  "= b.CENA_ZAKUPU_NETTO");
    COLUMN(Text<3>,    VAT_ZAKUPU,         "= b.VAT_ZAKUPU");
    COLUMN(Decimal<4>, CENA_ZAKUPU_BRUTTO, "= b.CENA_ZAKUPU_BRUTTO");
    COLUMN(Text<3>,    SYM_WAL,            "= coalesce(c.SYM_WAL, '')");
    COLUMN(Decimal<4>, CENA_NETTO,         "= HX_Func_CenaNettoArtykulu(b.ID_ARTYKULU, b.ID_CENY_DOM)");
    COLUMN(Text<3>,    VAT_SPRZEDAZY,      "= b.VAT_SPRZEDAZY");
    COLUMN(Decimal<4>, CENA_BRUTTO,        "= HX_Func_CenaBruttoArtykulu(b.ID_ARTYKULU, b.ID_CENY_DOM)");
};
extern thread_local Buffer<ZamiennikV> ZAMIV;
