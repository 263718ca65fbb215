// A line of a transmission that the pending edit of a document or an order has settled, as it was before.
#pragma once
#include "platform/tables/record.hpp"

struct TBuforPozycja : Group {
    static constexpr auto table = "T_BUFOR_POZYCJA";
    COLUMN(Text<30>,    WLASCICIEL);  // the column with the id of what is edited
    COLUMN(ref,         ID_WLASCICIELA);
    COLUMN(ref,         ID_POZYCJI);
    COLUMN(Decimal<4>,  ILOSC);  // settled
    COLUMN(std::string, BYLO);  // columns and values as JSON
};
