// Positions of orders, each with its order; quantities in storage units.
#pragma once
#include "platform/tables/zamowienie_v.hpp"

// An article has few of all the orders, so its positions are always read first.
struct PozycjeZamowienArtykuluV : ZamowienieV {
    static constexpr auto table = "POZYCJE_ZAMOWIEN_ARTYKULU_V";
    static constexpr auto from = "from POZYCJA_ZAMOWIENIA p"
                                 " cross join ZAMOWIENIE a on a.ID_ZAMOWIENIA = p.ID_ZAMOWIENIA"
                                 " left join MAGAZYN m on m.ID_MAGAZYNU = a.ID_MAGAZYNU"
                                 " left join ETYKIETA_DOKUMENTU e on e.ID_ETYKIETY = a.ID_ETYKIETY";
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA, "= p.ID_POZYCJI_ZAMOWIENIA");
    COLUMN(ref,        ID_ARTYKULU,           "= p.ID_ARTYKULU");
    COLUMN(Decimal<6>, ZAMOWIONO,             "= p.ZAMOWIONO");
    COLUMN(Decimal<6>, ZREALIZOWANO,          "= p.ZREALIZOWANO");
    COLUMN(Decimal<6>, ZAREZERWOWANO,         "= p.ZAREZERWOWANO");
    COLUMN(Decimal<6>, PRZELICZNIK,           "= p.PRZELICZNIK");
    COLUMN(Decimal<4>, CENA_NETTO,            "= p.CENA_NETTO");  // of the position's unit
    COLUMN(Decimal<4>, CENA_NETTO_WAL,        "= p.CENA_NETTO_WAL");
    COLUMN(Decimal<4>, NARZUT,                "= p.NARZUT");
    COLUMN(Text<500>,  OPIS,                  "= p.OPIS");
};
extern thread_local Buffer<PozycjeZamowienArtykuluV> PZAV;
