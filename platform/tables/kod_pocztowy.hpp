// A postcode with its place.
#pragma once
#include "platform/tables/record.hpp"

struct KodPocztowy : Group {
    static constexpr auto table = "KOD_POCZTOWY";
    COLUMN(Text<20>, KOD);
    COLUMN(Text<50>, MIASTO);
    COLUMN(Text<30>, WOJEWODZTWO);
    COLUMN(Text<50>, POWIAT);
    static constexpr TableKey keys[] = {{"KOD_POCZTOWY_KOD", "KOD"}};
};
