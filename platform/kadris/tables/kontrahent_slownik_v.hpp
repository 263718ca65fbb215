// Names of a contractor's dictionary entries.
#pragma once
#include "platform/kadris/tables/record.hpp"

struct KontrahentSlownikV : Group {
    static constexpr auto table = "KONTRAHENT_SLOWNIK_V";
    static constexpr auto from =
        "from KONTRAHENT a"
        " left join KLASYFIKACJA_KONTRAHENTA k on k.ID_KLASYFIKACJI = a.ID_KLASYFIKACJI"
        " left join GRUPA_KONTRAHENTA g on g.ID_GRUPY = a.ID_GRUPY"
        " left join PRACOWNIK p on p.ID_PRACOWNIKA = a.ID_HANDLOWCA"
        " left join OCENA_WIARYGODNOSCI o on o.ID_KONTRAHENTA = a.ID_KONTRAHENTA";
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(Text<50>, NAZWA_KLASYFIKACJI,  "= coalesce(k.NAZWA, '')");
    COLUMN(Text<50>, NAZWA_GRUPY,         "= coalesce(g.NAZWA, '')");
    COLUMN(Text<71>, NAZWA_HANDLOWCA,     "= coalesce(p.NAZWISKO || ' ' || p.IMIE_1, '')");
    COLUMN(int32,    OCENA_WIARYGODNOSCI, "= coalesce(o.POZIOM, 0)");
};
extern thread_local Buffer<KontrahentSlownikV> KONSV;
