// A position of an order; quantities in storage units, prices per JEDNOSTKA.
#pragma once
#include "platform/tables/record.hpp"

// What the positions share with their view, which has other quantities under the same names.
struct PozycjaZamowieniaBase : Group {
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA, "key");
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(ref,        ID_WARIANTU);
    COLUMN(byte,       TYP);                // the order's
    COLUMN(byte,       TRYBREJESTRACJI);    // the order's
    COLUMN(Decimal<6>, DO_REZ_USER);  // quantity to reserve as the user set it
    COLUMN(Decimal<6>, DO_REZ_POP);   // the same before a realization began

    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<6>, PRZELICZNIK, "default 1");
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Decimal<4>, CENA_NETTO_WAL);
    COLUMN(Decimal<4>, CENA_BRUTTO_WAL);
    COLUMN(Decimal<4>, NARZUT);  // negative = discount
    COLUMN(Text<1>,    ZNACZNIK_CENY);

    COLUMN(Text<500>,  OPIS);

    COLUMN(Text<100>, POLE1);
    COLUMN(Text<100>, POLE2);
    COLUMN(Text<100>, POLE3);
    COLUMN(Text<100>, POLE4);
    COLUMN(Text<100>, POLE5);
    COLUMN(Text<100>, POLE6);
    COLUMN(Text<100>, POLE7);
    COLUMN(Text<100>, POLE8);
    COLUMN(Text<100>, POLE9);
    COLUMN(Text<100>, POLE10);
};

struct PozycjaZamowienia : PozycjaZamowieniaBase {
    static constexpr auto table = "POZYCJA_ZAMOWIENIA";
    COLUMN(Text<3>,    KOD_VAT);

    COLUMN(Decimal<6>, ZAMOWIONO);
    COLUMN(Decimal<6>, ZREALIZOWANO);
    COLUMN(Decimal<6>, ZAREZERWOWANO);
    COLUMN(Decimal<6>, DO_REZERWACJI);
    COLUMN(Decimal<6>, DO_REALIZACJI);

    static constexpr TableKey keys[] = {
        {"POZYCJA_ZAMOWIENIA_IDZAM", "ID_ZAMOWIENIA"},
        {"POZYCJA_ZAMOWIENIA_IDART", "ID_ARTYKULU, ID_ZAMOWIENIA"},
        {"POZYCJA_ZAMOWIENIA_IDWARIANTU", "ID_WARIANTU"},
    };
};
extern thread_local Buffer<PozycjaZamowienia> POZZ;
