// An old-style saved filter of a window.
#pragma once
#include "platform/tables/record.hpp"

struct FiltrF8 : Group {
    static constexpr auto table = "FILTR_F8";
    COLUMN(ref,        ID_FILTRU, "key");
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(ref,        ID_OKNA);
    COLUMN(Text<50>,   NAZWA);
    COLUMN(Text<1000>, STR_OVER_GROUP);
    static constexpr TableKey keys[] = {{"FILTR_F8_NAZWA", "NAZWA"}};
};
extern thread_local Buffer<FiltrF8> FIL;
