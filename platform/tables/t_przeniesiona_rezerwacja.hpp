// What the pending edit of an order has moved between its positions and one of another order, as that wished for goods before.
#pragma once
#include "platform/tables/record.hpp"

struct TPrzeniesionaRezerwacja : Group {
    static constexpr auto table = "T_PRZENIESIONA_REZERWACJA";
    COLUMN(ref,        ID_ZAMOWIENIA);          // being edited
    COLUMN(ref,        ID_POZYCJI_ZAMOWIENIA);  // of the other
    COLUMN(ref,        ID_POZ_DOK_MAG);         // the delivery
    COLUMN(Decimal<6>, ILOSC);           // negative = the other got it
    COLUMN(Decimal<6>, DO_REZERWACJI);
    COLUMN(Decimal<6>, DO_REZ_USER);
    COLUMN(Decimal<6>, DO_REZ_POP);
};
