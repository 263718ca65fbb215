// A web-shop order waiting to be accepted.
#pragma once
#include "platform/tables/record.hpp"

struct IntZamowienie : Group {
    static constexpr auto table = "INT_ZAMOWIENIE";
    COLUMN(ref,        ID_ZAMOWIENIA, "key");
    COLUMN(ref,        ID_FIRMY);
    COLUMN(ref,        ID_MAGAZYNU);
    COLUMN(ref,        ID_KONTRAHENTA);
    COLUMN(Text<30>,   NUMER);
    COLUMN(date,       DATA);
    COLUMN(Text<30>,   NR_ZAMOWIENIA_KLIENTA);
    COLUMN(Decimal<4>, WARTOSC_NETTO);
    COLUMN(Decimal<4>, WARTOSC_BRUTTO);
    COLUMN(Text<1000>, UWAGI);
    static constexpr const char* triggers[] = {
        "INT_ZAMOWIENIE_DELETED after delete on INT_ZAMOWIENIE begin"
        " delete from INT_POZYCJA_ZAMOWIENIA where ID_ZAMOWIENIA = old.ID_ZAMOWIENIA; end",
    };
};
extern thread_local Buffer<IntZamowienie> INZ;
