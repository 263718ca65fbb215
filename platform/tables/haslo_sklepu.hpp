// A contractor's web-shop login (HASLO_INTER_0001_002_BRW).
#pragma once
#include "platform/tables/record.hpp"

struct HasloSklepu : Group {
    static constexpr auto table = "HASLO_SKLEPU";
    COLUMN(ref,       ID_KONTRAHENTA);
    COLUMN(Text<50>,  LOGIN);
    COLUMN(Text<200>, HASLO);   // salted hash
    COLUMN(double,    DATA_CZAS);  // last change
    static constexpr TableKey keys[] = {{"PK_HASLO_SKLEPU", "ID_KONTRAHENTA, LOGIN", TableKey::Unique}};
};
