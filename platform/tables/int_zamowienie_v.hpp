// Web-shop orders with the contractor's name.
#pragma once
#include "platform/tables/int_zamowienie.hpp"

struct IntZamowienieV : IntZamowienie {
    static constexpr auto table = "INT_ZAMOWIENIE_V";
    static constexpr auto from = "from INT_ZAMOWIENIE a"
                                 " left join KONTRAHENT k on k.ID_KONTRAHENTA = a.ID_KONTRAHENTA";
    COLUMN(Text<50>, NAZWA, "= coalesce(k.NAZWA, '')");
};
extern thread_local Buffer<IntZamowienieV> IZV;
