// Names of a contractor's dictionary entries.
#pragma once
#include "platform/tables/record.hpp"

// Without joins of its own: a list that joins such a view would have it computed for all contractors first.
struct KontrahentSlownikV : Group {
    static constexpr auto table = "KONTRAHENT_SLOWNIK_V";
    static constexpr auto from = "from KONTRAHENT a";
    COLUMN(ref,      ID_KONTRAHENTA);
    COLUMN(Text<50>, NAZWA_KLASYFIKACJI,
           "= coalesce((select k.NAZWA from KLASYFIKACJA_KONTRAHENTA k where k.ID_KLASYFIKACJI = a.ID_KLASYFIKACJI), '')");
    COLUMN(Text<50>, NAZWA_GRUPY, "= coalesce((select g.NAZWA from GRUPA_KONTRAHENTA g where g.ID_GRUPY = a.ID_GRUPY), '')");
    COLUMN(Text<71>, NAZWA_HANDLOWCA,
           "= coalesce((select p.NAZWISKO || ' ' || p.IMIE_1 from PRACOWNIK p where p.ID_PRACOWNIKA = a.ID_HANDLOWCA), '')");
    COLUMN(int32,    OCENA_WIARYGODNOSCI,
           "= coalesce((select o.POZIOM from OCENA_WIARYGODNOSCI o where o.ID_KONTRAHENTA = a.ID_KONTRAHENTA), 0)");
};
extern thread_local Buffer<KontrahentSlownikV> KONSV;
