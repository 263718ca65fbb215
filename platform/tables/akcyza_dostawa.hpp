// An excise delivery document.
#pragma once
#include "platform/tables/record.hpp"

struct AkcyzaDostawa : Group {
    static constexpr auto table = "AKCYZA_DOSTAWA";
    COLUMN(ref,      ID_DOK_DOSTAWY, "key");
    COLUMN(ref,      ID_FIRMY);
    COLUMN(ref,      ID_DOK_MAGAZYNOWEGO);
    COLUMN(Text<30>, NUMER);
    COLUMN(date,     DATA);
    COLUMN(ref,      ID_UZYTKOWNIKA);
    static constexpr TableKey keys[] = {{"AKCYZA_DOSTAWA_DOK", "ID_DOK_MAGAZYNOWEGO"}};
};
