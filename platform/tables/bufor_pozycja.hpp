// A line of a transmission.
#pragma once
#include "platform/tables/record.hpp"

struct BuforPozycja : Group {
    static constexpr auto table = "BUFOR_POZYCJA";
    COLUMN(Text<10>,   SYMBOL_MAGAZYNU);
    COLUMN(ref,        ID_POZYCJI, "key");
    COLUMN(ref,        ID_BUFORA);
    COLUMN(ref,        ID_ARTYKULU, "zero");
    COLUMN(Text<40>,   NAZWA_ARTYKULU);
    COLUMN(int32,      PLU);
    COLUMN(Text<20>,   KOD_KRESKOWY);
    COLUMN(Text<20>,   INDEKS_KATALOGOWY);

    COLUMN(Decimal<4>, ILOSC);           // storage units
    COLUMN(Decimal<4>, DO_ROZLICZENIA);  // not yet moved onto a document
    COLUMN(Decimal<2>, CENA_NETTO);
    COLUMN(Decimal<2>, CENA_BRUTTO);
    COLUMN(Decimal<2>, WARTOSC_NETTO);
    COLUMN(Decimal<2>, WARTOSC_BRUTTO);
    COLUMN(Decimal<2>, RABAT);
    COLUMN(Decimal<2>, RABAT2);

    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Text<20>,   RODZAJ_ARTYKULU);
    COLUMN(byte,       POZ_OK);
    COLUMN(Text<500>,  OPIS);
    COLUMN(Text<50>,   NR_SERII);
    COLUMN(date,       DATA_WAZNOSCI);

    static constexpr TableKey keys[] = {
        {"POZYCJA_BUFORA", "ID_BUFORA"},
        {"OTWARTE", "ID_BUFORA", TableKey::Index, "DO_ROZLICZENIA > 0"},
        {"RUSZONE", "ID_BUFORA", TableKey::Index, "DO_ROZLICZENIA < ILOSC"},
        {"BUFOR_POZYCJA_IDBUFORA_NAZWA_ARTYKULU", "ID_BUFORA, NAZWA_ARTYKULU"},
        {"BUFOR_POZYCJA_IDBUFORA_INDEKS_KATALOGOWY", "ID_BUFORA, INDEKS_KATALOGOWY"},
        {"BUFOR_POZYCJA_IDBUFORA_PLU", "ID_BUFORA, PLU"},
        {"BUFOR_POZYCJA_IDBUFORA_KOD_KRESKOWY", "ID_BUFORA, KOD_KRESKOWY"},
    };
};
extern thread_local Buffer<BuforPozycja> BUFP;
