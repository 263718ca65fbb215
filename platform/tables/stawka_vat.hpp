// A VAT rate.
#pragma once
#include "platform/tables/record.hpp"

struct StawkaVat : Group {
    static constexpr auto table = "STAWKA_VAT";
    COLUMN(Text<3>,    KOD_VAT);    // '23', 'ZW', 'NP', '--'
    COLUMN(Decimal<2>, STAWKA);  // percent; 0 for word codes
    COLUMN(byte,       AKTYWNY);
    static constexpr TableKey keys[] = {{"PK_VAT", "KOD_VAT", TableKey::Unique}};
};
extern thread_local Buffer<StawkaVat> VAT;
