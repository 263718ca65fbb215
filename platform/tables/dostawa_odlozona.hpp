// The delivery data that an open document or order had with a former contractor of this edit, for when it goes back to him.
#pragma once
#include "platform/tables/dostawa.hpp"

struct PutOffId : Group {
    COLUMN(ref, ID_ODLOZONEJ, "key");
    COLUMN(ref, ID_DOSTAWY);
};
struct DostawaOdlozona : DeliveryData<PutOffId> {
    static constexpr auto table = "DOSTAWA_ODLOZONA";
};
