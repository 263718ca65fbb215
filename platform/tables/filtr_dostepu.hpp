// A condition that narrows what a user sees (FILTRYDOSTEPU).
#pragma once
#include "platform/tables/record.hpp"

struct FiltrDostepu : Group {
    static constexpr auto table = "FILTR_DOSTEPU";
    COLUMN(ref,        ID_UZYTKOWNIKA);
    COLUMN(Text<30>,   OBIEKT);     // 'DokMag', 'DokHandl', 'Zam', 'Rozr'
    COLUMN(Text<1000>, WARUNEK);  // SQL over alias A
    static constexpr TableKey keys[] = {{"PK_FILTR_DOSTEPU", "ID_UZYTKOWNIKA, OBIEKT", TableKey::Unique}};
};
