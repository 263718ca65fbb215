// A state given to an order, with its comment.
#pragma once
#include "platform/tables/record.hpp"

struct ZamowienieStatus : Group {
    static constexpr auto table = "ZAMOWIENIE_STATUS";
    COLUMN(ref,        ID_WPISU, "key");
    COLUMN(ref,        ID_ZAMOWIENIA);
    COLUMN(Text<1>,    LITERA);
    COLUMN(Text<1000>, KOMENTARZ);
    COLUMN(double,     DATA_CZAS);
    COLUMN(ref,        ID_UZYTKOWNIKA);
    static constexpr TableKey keys[] = {{"ZAMOWIENIE_STATUS_IDZAM", "ID_ZAMOWIENIA"}};
};
