// A position of a web-shop order.
#pragma once
#include "platform/tables/record.hpp"

struct IntPozycjaZamowienia : Group {
    static constexpr auto table = "INT_POZYCJA_ZAMOWIENIA";
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA, "key");
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(ref,        ID_ARTYKULU);
    COLUMN(Decimal<6>, ILOSC);
    COLUMN(Text<10>,   JEDNOSTKA);
    COLUMN(Decimal<4>, CENA_NETTO);
    COLUMN(Decimal<4>, CENA_BRUTTO);
    COLUMN(Text<3>,    KOD_VAT);
    static constexpr TableKey keys[] = {{"INT_POZYCJA_ZAMOWIENIA_IDZAM", "ID_ZAMOWIENIA"}};
};
