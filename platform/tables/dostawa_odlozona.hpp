// The delivery data that an open document or order had with a former contractor of this edit, for when it goes back to him.
#pragma once
#include "platform/tables/record.hpp"

struct DostawaOdlozona : Group {
    static constexpr auto table = "DOSTAWA_ODLOZONA";
    COLUMN(ref,       ID_ODLOZONEJ, "key");
    COLUMN(ref,       ID_DOSTAWY);
    COLUMN(ref,       ID_MIEJSCA_DOSTAWY);
    COLUMN(ref,       ID_DOK_MAGAZYNOWEGO);
    COLUMN(ref,       ID_ZAMOWIENIA);
    COLUMN(ref,       ID_FORMY_DOSTAWY);
    COLUMN(date,      DATA_PLANOWANA);
    COLUMN(date,      DATA_ODBIORU);
    COLUMN(timeOfDay, GODZINA_ODBIORU);
    COLUMN(byte,      ODEBRANO);
};
