// A status code and its filter group.
#pragma once
#include "platform/tables/record.hpp"

struct SmsStatusyWiadomosci : Group {
    static constexpr auto table = "SMS_STATUSY_WIADOMOSCI";
    COLUMN(int32,    KOD_STATUSU);
    COLUMN(Text<50>, OPIS_FILTR);  // 'Dostarczony', 'Nie dostarczony'
    COLUMN(int32,    KOLEJNOSC_FILTR);
    COLUMN(Text<2>,  JEZYK);  // 'PL'
    static constexpr TableKey keys[] = {{"PK_SMS_STATUSY_WIADOMOSCI", "KOD_STATUSU, JEZYK", TableKey::Unique}};
};
