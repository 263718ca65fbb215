// The same for the EU kinds, without currency.
#pragma once
#include "platform/tables/record.hpp"

struct InterDokhVatUe : Group {
    static constexpr auto table = "INTER_DOKH_VAT_UE";
    COLUMN(ref,        ID_DOKUMENTU_HANDLOWEGO);
    COLUMN(Text<3>,    KOD_VAT);
    COLUMN(Decimal<4>, NETTO);
    COLUMN(Decimal<4>, VAT);
    COLUMN(byte,       CZY_MODYFIKOWANO);
    static constexpr TableKey keys[] = {
        {"PK_INTER_DOKH_VAT_UE", "ID_DOKUMENTU_HANDLOWEGO, KOD_VAT", TableKey::Unique},
    };
};
extern thread_local Buffer<InterDokhVatUe> INTHVUE;
